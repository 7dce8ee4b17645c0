#pragma once

#include "LevelEditor/Configuration/AbstractUserSettingsDefinition.h"
#include "LevelEditor/MoveAI/MoveAISettings.h"

#include "Foundation/Signal.h"

namespace LevelEditor {

class ListViewGenericData;

// The user's settings for the board editor, and how he has left it.
class UserSettingsDefinitionBoardEditing final : public AbstractUserSettingsDefinition {
public:
    static constexpr int32_t VERSION = 1;
    static constexpr std::string_view PLAYERPREFS_KEY = "pexlar.user_settings.boardEditing.v1";
    static constexpr std::string_view FIELD_BOARD_SEED = "Board Seed";
    static constexpr std::string_view FIELD_AI_QUALITY = "AI Quality";
    static constexpr std::string_view FIELD_HIDE_LAYER_ALPHA = "Hide Layer Alpha";
    static constexpr std::string_view FIELD_DEVICE_TYPE = "Device Type";
    static constexpr std::string_view FIELD_ABSTRACTS_DEFINITION_FOLDER = "Abstracts Definition Folder";
    static constexpr std::string_view FIELD_RESTORE_STATE = "Restore State";
    static constexpr std::string_view FIELD_USE_RUNTIME_COLORS = "Use Runtime Colors (Playmode)";

    struct BoardInspectorSettings {
        std::vector<std::string> enabledOverlays;
        std::vector<int32_t> hideLayers;
        // -1 until the user has zoomed.
        float boardCameraSize = -1;
        bool openResizer = false;
        static void Describe(TypeDescription<BoardInspectorSettings> type);
    };

    static UserSettingsDefinitionBoardEditing &Instance();

    // -1 for a random seed each time.
    int32_t boardInspectorSeedOverride = RANDOM_SEED_SENTINEL;
    // The device whose frame is shown around the game. Copied from the UserSettingsDefinition when the form is shown.
    std::string deviceSimulatorType;
    float hideLayerAlpha = 0;
    // A path below the staging folder.
    std::string abstractsDefinitionPath;
    // The editor opens with the tab and mode that were chosen last.
    bool restoreState = false;
    MoveAISettings::AIQuality AIQuality = MoveAISettings::AIQuality::Medium;
    bool useRuntimeColorsPlayMode = false;
    BoardInspectorSettings boardInspectorSettings;

    std::string PlayerPrefsKey() const override { return std::string(PLAYERPREFS_KEY); }
    int32_t GetRandomSeed(int32_t defaultVal = RANDOM_SEED_SENTINEL, bool forceRandom = false) const override;
    const DeviceSizeInfo *DeviceInfo() const override;

    // Passes the settings before and after the user has changed them.
    using Applied = Signal<UserSettingsDefinitionBoardEditing, const UserSettingsDefinitionBoardEditing &,
                           const UserSettingsDefinitionBoardEditing &>;
    static Applied &OnAppliedSettings();

    // --- Hooks of the settings' dialog ---
    static void InitializeSettings() { Instance(); }
    static void InitializePrefsDialogUI(Ref<ListViewGenericData> dataListView);
    static bool ApplySettings(Ref<ListViewGenericData> dataListView);

    static void Describe(TypeDescription<UserSettingsDefinitionBoardEditing> type);

private:
    void FillIn() override;
    // Takes over the settings of an older version.
    bool TryMigration() override;
};

}
