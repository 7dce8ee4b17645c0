#pragma once

#include "LevelEditor/Configuration/AbstractUserSettingsDefinition.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"

namespace LevelEditor {

class ListViewGenericData;

// The settings of the workbench itself.
class UserSettingsDefinition final : public AbstractUserSettingsDefinition {
public:
    static constexpr int32_t VERSION = 1;
    static constexpr std::string_view PLAYERPREFS_KEY = "pexlar.user_settings.core.v1";
    static constexpr std::string_view DEFAULT_EDITOR_LAYOUT = "defaultPexlarLayout.wlt";
    static constexpr Vector2Int CANVAS_SCALE_RANGE{-100, 100};
    // The range of the board editor's setting for the opacity of hidden layers.
    static constexpr Vector2Int HIDE_LAYER_ALPHA_RANGE{0, 50};
    static constexpr std::string_view ScreenResolutions[] = {"Default",   "1280x720",  "1600x900",
                                                             "1920x1080", "2560x1440", "3840x2160"};

    // The first call loads the settings, and takes over those that an older version has stored.
    static UserSettingsDefinition &Instance();

    std::string PlayerPrefsKey() const override { return std::string(PLAYERPREFS_KEY); }
    const DeviceSizeInfo *DeviceInfo() const override;
    // Sets the simulated device, and changes the frame around the game.
    void ChooseDevice(const std::string &deviceName);

    std::string name;
    // Names of UserRole.
    std::vector<std::string> userRoles;
    // Whether the project's tree shows only workspaces.
    bool onlyShowWorkspaceDir = false;
    // "Default" or "1920x1080".
    std::string screenResolution = "Default";
    // The size of the workbench, from -100 (smallest) to 100 (largest).
    int32_t canvasScale = 0;
    std::string pexlarLayoutToUse{DEFAULT_EDITOR_LAYOUT};
    std::string deviceSimulatorType;
    bool mouseScrollFlip = false;
    bool startGameAtStartup = false;
    bool bypassDialogWarnings = false;
    // Whether the game's levels and settings stay as the files have them, whatever the backend says.
    bool disableConfigUpdates = true;
    // Paths relative to the user's own folder.
    std::string customKeyMap;
    std::string customSearchSubRoots;
    std::string legacyProjectPath;
    std::string downloadsPath;
    std::string textToSpeechVoice = "<None>";
    std::map<std::string, int32_t> deviceRotationDict;
    std::map<std::string, float> deviceScale;
    // True until the settings dialog has shown the notes for the first use.
    bool doFTUE = true;
    int32_t releaseVersionShown = -1;

    // --- Hooks of the settings dialog ---

    static void LoadSettings() { Instance(); }
    // Fills the dialog's list of fields with the settings.
    static void InitializePrefsDialogUI(Ref<ListViewGenericData> dataListView);
    // Applies the values of the form. Returns true if the layout has changed.
    static bool ApplySettings(Ref<ListViewGenericData> dataListView);

    static void Describe(TypeDescription<UserSettingsDefinition> type);

private:
    void FillIn() override;
    bool TryMigration() override;
};

}
