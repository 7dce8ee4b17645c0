/*
 * Gives the configuration a personal folder for the current user, placed inside the first active
 * workspace. It leaves the configuration untouched if there is no main configuration or no such
 * workspace.
 */
#include "LevelEditor/Workbench/UserSandbox.h"

#include "Foundation/ProcessState.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "LevelEditor/Configuration/UserSettingsDefinition.h"

#include <algorithm>

namespace LevelEditor::PexlarUtils {

// The configuration only gets a pointer to this, so it has to live on after the function returns.
static constinit ProcessWide<RootDirectoryInfo> ownFolder;

void TrySetupUserSandbox() {
    PexlarConfig *const config = PexlarConfig::Instance();
    const PexlarConfigMain *const main = config ? config->MainConfig() : nullptr;
    const std::string &user = UserSettingsDefinition::Instance().name;
    // A folder that is set but has an empty directoryName counts as not set, and is replaced.
    if (!main || user.empty() || (config->userSandboxFolder && !config->userSandboxFolder->directoryName.empty()))
        return;
    const auto workspace = std::ranges::find_if(
        main->rootDirectories, [](const RootDirectoryInfo &root) { return root.active && root.isWorkspace; });
    if (workspace == main->rootDirectories.end())
        return;
    RootDirectoryInfo &folder = ownFolder.Get();
    // Clears what an earlier call left, as only two fields are filled in below.
    folder = {};
    // With the workspace "Content" and the user "Ann", this gives "Content/Users/Ann".
    folder.directoryName = workspace->directoryName + "/Users/" + user;
    folder.folderIcon = workspace->folderIcon;
    config->userSandboxFolder = &folder;
}

}
