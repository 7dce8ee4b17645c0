#include "LevelEditor/Soak/UserSettingsDefinitionSoakTester.h"

#include "Foundation/ProcessState.h"
#include "LevelEditor/Configuration/LegacyUserSettings.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"

namespace LevelEditor {

using Settings = UserSettingsDefinitionSoakTester;

namespace {

const PexlarConfigMain *MainConfigInUse() {
    return PexlarConfig::Instance() ? PexlarConfig::Instance()->MainConfig() : nullptr;
}

}

Settings &Settings::Instance() { return LoadedOnce<Settings>(); }

void Settings::FillIn() {
    if (deviceSimulatorType.empty())
        deviceSimulatorType = InitialDevice();
}

bool Settings::TryMigration() {
    const LegacyUserSettings older;
    if (!older)
        return false;
    levelTesterFolder = older.Read("levelTesterFolder", std::string());
    deviceSimulatorType = older.Read("deviceSimulatorType", InitialDevice());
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
