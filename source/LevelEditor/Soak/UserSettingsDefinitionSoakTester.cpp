#include "LevelEditor/Soak/UserSettingsDefinitionSoakTester.h"

#include "Foundation/Json.h"
#include "Foundation/Preferences.h"
#include "Foundation/ProcessState.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"

namespace LevelEditor {

using Settings = UserSettingsDefinitionSoakTester;

namespace {

const PexlarConfigMain *MainConfigInUse() {
    return PexlarConfig::Instance() ? PexlarConfig::Instance()->MainConfig() : nullptr;
}
std::string FirstDevice() {
    const PexlarConfigMain *const main = MainConfigInUse();
    return main ? main->deviceSettings.initialDevice : "";
}

}

Settings &Settings::Instance() {
    struct Loaded {
        Loaded() { settings.LoadOnce(); }
        Settings settings;
    };
    static constinit ProcessWide<Loaded> loaded;
    return loaded.Get().settings;
}

void Settings::LoadOnce() {
    const bool wasStored = Load();
    if (!wasStored)
        version = VERSION;
    if (deviceSimulatorType.empty())
        deviceSimulatorType = FirstDevice();
    if (TryMigration() || !wasStored)
        Store();
}

bool Settings::TryMigration() {
    const Preferences &stored = Preferences::Current();
    if (!stored.Has(LEGACY_PLAYERPREFS_KEY) || stored.Has(LEGACY_MIGRATED_KEY))
        return false;
    Value older;
    try {
        older = Json::Parse(stored.GetText(LEGACY_PLAYERPREFS_KEY));
    } catch (const JsonError &) {
    }
    if (!older.IsDictionary())
        return false;
    const Dictionary members = older.AsDictionary();
    const auto read = [&](std::string_view key, const std::string &fallback) {
        const Value *const value = members.Find(key);
        return value && value->IsText() ? std::string(value->AsText()) : fallback;
    };
    levelTesterFolder = read("levelTesterFolder", "");
    deviceSimulatorType = read("deviceSimulatorType", FirstDevice());
    return true;
}

const DeviceSizeInfo *Settings::DeviceInfo() const {
    const PexlarConfigMain *const main = MainConfigInUse();
    return main ? main->deviceSettings.FindDeviceSizeInfo(deviceSimulatorType) : nullptr;
}

void Settings::Describe(TypeDescription<Settings> type) {
    type.Base<AbstractUserSettingsDefinition>()
        .Fields<&Settings::deviceSimulatorType, &Settings::levelTesterFolder, &Settings::winrateMachineLearningModel,
                &Settings::winrateMLModelOverrideURL>();
}
DESCRIBED_TYPE(UserSettingsDefinitionSoakTester, "LevelEditor.UserSettingsDefinitionSoakTester")

}
