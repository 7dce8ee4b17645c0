#include "LevelEditor/Soak/UserSettingsDefinitionSoakTester.h"

#include "Foundation/Describe.h"
#include "Foundation/ProcessState.h"
#include "LevelEditor/Configuration/LegacyUserSettings.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "LevelEditor/Configuration/SettingsForm.h"
#include "LevelEditor/Configuration/UserSettingsDefinition.h"
#include "LevelEditor/Plugins/Hooks.h"
#include "LevelEditor/Soak/WinrateRegressorModelRunner.h"

namespace LevelEditor {

using SoakTesterSettings = UserSettingsDefinitionSoakTester;

SoakTesterSettings &SoakTesterSettings::Instance() { return LoadedOnce<SoakTesterSettings>(); }

void SoakTesterSettings::FillIn() {
    if (deviceSimulatorType.empty())
        deviceSimulatorType = InitialDevice();
}

bool SoakTesterSettings::TryMigration() {
    const LegacyUserSettings older;
    if (!older)
        return false;
    levelTesterFolder = older.Read("levelTesterFolder", std::string());
    deviceSimulatorType = older.Read("deviceSimulatorType", InitialDevice());
    return true;
}

const DeviceSizeInfo *SoakTesterSettings::DeviceInfo() const {
    const PexlarConfigMain *const main = PexlarConfigMain::InUse();
    return main ? main->deviceSettings.FindDeviceSizeInfo(deviceSimulatorType) : nullptr;
}

// --- The form ---

SoakTesterSettings::Applied &SoakTesterSettings::OnAppliedSettings() {
    static constinit ProcessWide<Applied> applied;
    return applied.Get();
}

using ModelField = std::shared_ptr<Norvex::GenericDataField<std::string>>;

// Asks the service for its models, and offers them as choices. Called by the button beside the field.
static void RefreshModelOptions(const ModelField &field, const Ref<ListViewGenericData> &list) {
    const PexlarConfigSoakTester *const config = PexlarConfigSoakTester::Current();
    if (!config || !list)
        return;
    const auto show = [=](const std::vector<std::string> &models) {
        if (!list)
            return;
        std::vector<std::string> choices{std::string(SoakTesterSettings::None)};
        choices.insert(choices.end(), models.begin(), models.end());
        const auto newer = std::make_shared<Norvex::GenericDataField<std::string>>(
            SoakTesterSettings::Instance().winrateMachineLearningModel, field->Label(), choices, field->Options);
        newer->Options.OnComboOptionClick = [=, shown = std::weak_ptr(newer)](const std::string &) {
            if (const ModelField living = shown.lock())
                RefreshModelOptions(living, list);
        };
        list->DataSource()->Remove(field);
        list->DataSource()->Add(newer);
    };
    WinrateRegressorModelRunner::FetchModels(*config, show, [show] { show({}); });
}

void SoakTesterSettings::InitializePrefsDialogUI(Ref<ListViewGenericData> dataListView) {
    SoakTesterSettings &settings = Instance();
    settings.deviceSimulatorType = UserSettingsDefinition::Instance().deviceSimulatorType;
    SettingsForm form(PexlarConfigSoakTester::Current(), dataListView);
    form.Add(FIELD_DEVICE_TYPE, settings.deviceSimulatorType, PexlarConfigMain::AvailableDevices());
    std::vector<std::string> models = WinrateRegressorModelRunner::Models();
    if (!models.empty())
        models.insert(models.begin(), std::string(None));
    const ModelField model = models.empty()
                                 ? form.Add(WINRATE_REGRESSOR_MODEL, settings.winrateMachineLearningModel)
                                 : form.Add(WINRATE_REGRESSOR_MODEL, settings.winrateMachineLearningModel, models);
    model->Options.DisplayComboOption = true;
    model->Options.OnComboOptionClick = [=, shown = std::weak_ptr(model)](const std::string &) {
        if (const ModelField living = shown.lock())
            RefreshModelOptions(living, dataListView);
    };
    form.Add(WINRATE_MODEL_URL_OVERRIDE, settings.winrateMLModelOverrideURL);
    form.Show();
}

bool SoakTesterSettings::ApplySettings(Ref<ListViewGenericData> dataListView) {
    SoakTesterSettings &settings = Instance();
    const SoakTesterSettings before = settings;
    SettingsForm::Take(*dataListView, FIELD_DEVICE_TYPE, settings.deviceSimulatorType);
    SettingsForm::Take(*dataListView, WINRATE_REGRESSOR_MODEL, settings.winrateMachineLearningModel);
    SettingsForm::Take(*dataListView, WINRATE_MODEL_URL_OVERRIDE, settings.winrateMLModelOverrideURL);
    settings.SaveSettings();
    // The device is only set if it was changed here, as another page of the dialog can set it, too.
    if (settings.deviceSimulatorType != before.deviceSimulatorType)
        UserSettingsDefinition::Instance().ChooseDevice(settings.deviceSimulatorType);
    OnAppliedSettings().Raise(before, settings);
    return false;
}

void SoakTesterSettings::Describe(TypeDescription<SoakTesterSettings> type) {
    type.Base<AbstractUserSettingsDefinition>()
        .Fields<&SoakTesterSettings::deviceSimulatorType, &SoakTesterSettings::levelTesterFolder,
                &SoakTesterSettings::winrateMachineLearningModel, &SoakTesterSettings::winrateMLModelOverrideURL>()
        .Mark(Hooks<&SoakTesterSettings::InitializeSettings, &SoakTesterSettings::InitializePrefsDialogUI,
                    &SoakTesterSettings::ApplySettings>());
}
DESCRIBED_TYPE(UserSettingsDefinitionSoakTester, "LevelEditor.UserSettingsDefinitionSoakTester")

}
