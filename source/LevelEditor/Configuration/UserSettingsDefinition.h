#pragma once

#include "LevelEditor/Configuration/PexlarConfigMain.h"

namespace LevelEditor {

// What one user of the workbench has set. It is kept with this machine's preferences.
class UserSettingsDefinition {
public:
    static UserSettingsDefinition &Instance();

    std::string name;
    // Names of UserRole.
    std::vector<std::string> userRoles;
    // The project's tree shows only workspaces.
    bool onlyShowWorkspaceDir = false;
    // "Default" or "1920x1080".
    std::string screenResolution = "Default";
    // From -100 to 100.
    int32_t canvasScale = 0;
    std::string pexlarLayoutToUse = "defaultPexlarLayout.wlt";
    std::string deviceSimulatorType;
    bool mouseScrollFlip = false;
    bool startGameAtStartup = false;
    bool bypassDialogWarnings = false;
    // The game's levels and settings stay as the files have them, whatever the backend says.
    bool disableConfigUpdates = true;
    // Relative to the user's own folder, as the next one.
    std::string customKeyMap;
    std::string customSearchSubRoots;
    std::string legacyProjectPath;
    std::string downloadsPath;
    std::string textToSpeechVoice = "<None>";
    std::map<std::string, int32_t> deviceRotationDict;
    std::map<std::string, float> deviceScale;
    bool doFTUE = true;
    int32_t releaseVersionShown = -1;
};

}
