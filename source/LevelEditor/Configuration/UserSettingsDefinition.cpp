#include "LevelEditor/Configuration/UserSettingsDefinition.h"

#include "Foundation/Describe.h"
#include "Foundation/ProcessState.h"
#include "LevelEditor/Configuration/LegacyUserSettings.h"
#include "LevelEditor/Fields/ListViewGenericData.h"
#include "LevelEditor/Plugins/Hooks.h"

namespace LevelEditor {

UserSettingsDefinition &UserSettingsDefinition::Instance() { return LoadedOnce<UserSettingsDefinition>(); }

void UserSettingsDefinition::FillIn() {
    if (userRoles.empty())
        userRoles.push_back("LevelDesigner");
    if (deviceSimulatorType.empty())
        deviceSimulatorType = InitialDevice();
}

bool UserSettingsDefinition::TryMigration() {
    const LegacyUserSettings older;
    if (!older)
        return false;
    const auto read = [&](std::string_view key, auto fallback) { return older.Read(key, std::move(fallback)); };
    const auto readIfThere = [&]<typename T>(std::string_view key, T &setting) {
        const Value *const value = older.Find(key);
        if (!value)
            return;
        setting.clear();
        try {
            FieldType::Of<T>().Set(&setting, *value);
        } catch (const Error &) {
            // The stored value isn't a list or map of the right type, so the setting stays empty.
        }
    };
    name = read("name", std::string());
    readIfThere("userRoles", userRoles);
    onlyShowWorkspaceDir = read("onlyShowWorkspaceDir", false);
    mouseScrollFlip = read("mouseScrollFlip", false);
    startGameAtStartup = read("startGameAtStartup", false);
    bypassDialogWarnings = read("bypassDialogWarnings", false);
    screenResolution = read("screenResolution", std::string("Default"));
    pexlarLayoutToUse = read("pexlarLayoutToUse", std::string(DEFAULT_EDITOR_LAYOUT));
    customKeyMap = read("customKeyMap", std::string());
    legacyProjectPath = read("legacyProjectPath", std::string());
    downloadsPath = read("downloadsPath", std::string());
    canvasScale = read("canvasScale", 0);
    deviceSimulatorType = read("deviceSimulatorType", std::string());
    if (deviceSimulatorType.empty())
        deviceSimulatorType = InitialDevice();
    readIfThere("deviceRotationDict", deviceRotationDict);
    readIfThere("deviceScale", deviceScale);
    return true;
}

const DeviceSizeInfo *UserSettingsDefinition::DeviceInfo() const {
    const PexlarConfigMain *const main = PexlarConfigMain::InUse();
    return main ? main->deviceSettings.FindDeviceSizeInfo(deviceSimulatorType) : nullptr;
}

void UserSettingsDefinition::ChooseDevice(const std::string &deviceName) {
    deviceSimulatorType = deviceName;
    SaveSettings();
}

using Settings = UserSettingsDefinition;
void Settings::Describe(TypeDescription<UserSettingsDefinition> type) {
    type.Base<AbstractUserSettingsDefinition>()
        .Fields<&Settings::name, &Settings::userRoles, &Settings::onlyShowWorkspaceDir, &Settings::screenResolution,
                &Settings::canvasScale, &Settings::pexlarLayoutToUse, &Settings::deviceSimulatorType,
                &Settings::mouseScrollFlip, &Settings::startGameAtStartup, &Settings::bypassDialogWarnings,
                &Settings::disableConfigUpdates, &Settings::customKeyMap, &Settings::customSearchSubRoots,
                &Settings::legacyProjectPath, &Settings::downloadsPath, &Settings::textToSpeechVoice,
                &Settings::deviceRotationDict, &Settings::deviceScale, &Settings::doFTUE,
                &Settings::releaseVersionShown>()
        .Mark(Hooks<&Settings::LoadSettings, &Settings::InitializePrefsDialogUI, &Settings::ApplySettings>());
}
DESCRIBED_TYPE(UserSettingsDefinition, "LevelEditor.UserSettingsDefinition")

}
