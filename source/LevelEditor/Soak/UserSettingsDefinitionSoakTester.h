#pragma once

#include "LevelEditor/Configuration/AbstractUserSettingsDefinition.h"

#include "Foundation/Signal.h"

namespace LevelEditor {

class ListViewGenericData;

class UserSettingsDefinitionSoakTester final : public AbstractUserSettingsDefinition {
public:
    static constexpr int32_t VERSION = 1;
    static constexpr std::string_view PLAYERPREFS_KEY = "pexlar.user_settings.soakTester.v1";
    static constexpr std::string_view None = "None";
    static constexpr std::string_view FIELD_DEVICE_TYPE = "Device Type";
    static constexpr std::string_view WINRATE_REGRESSOR_MODEL = "Winrate regressor model";
    static constexpr std::string_view WINRATE_MODEL_URL_OVERRIDE = "Url to override winrate regressor model";

    using Applied = Signal<UserSettingsDefinitionSoakTester, const UserSettingsDefinitionSoakTester &,
                           const UserSettingsDefinitionSoakTester &>;
    // Raised with the former settings and the new ones.
    static Applied &OnAppliedSettings();

    static UserSettingsDefinitionSoakTester &Instance();

    // --- Hooks ---
    static void InitializeSettings() { Instance(); }
    static void InitializePrefsDialogUI(Ref<ListViewGenericData> dataListView);
    static bool ApplySettings(Ref<ListViewGenericData> dataListView);

    // The device whose frame is drawn around the game, as it was when the settings form was last opened.
    // UserSettingsDefinition has the current one.
    std::string deviceSimulatorType;
    // The folder of the level tester, relative to the workspace.
    std::string levelTesterFolder;
    // The model that predicts win rates. If it is empty or None, no predictions are made.
    std::string winrateMachineLearningModel;
    // Used instead of the configured address, unless it is empty.
    std::string winrateMLModelOverrideURL;

    bool HasModel() const { return !winrateMachineLearningModel.empty() && winrateMachineLearningModel != None; }
    std::string PlayerPrefsKey() const override { return std::string(PLAYERPREFS_KEY); }
    const DeviceSizeInfo *DeviceInfo() const override;

    static void Describe(TypeDescription<UserSettingsDefinitionSoakTester> type);

private:
    void FillIn() override;
    // Takes over the settings that an older version has saved.
    bool TryMigration() override;
};

}
