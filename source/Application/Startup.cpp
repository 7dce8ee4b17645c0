#include "Application/Startup.h"

#include "Application/ContentCheck/ContentCheck.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Launch/RootProjectContext.h"
#include "Game/Debug/LevelShortcut.h"
#include "Game/Debug/QuietGame.h"
#include "Game/Debug/ScriptErrorConsole.h"
#include "Game/Events/GameControllerEvents.h"
#include "Game/Player/User.h"
#include "Game/UI/Sprites/SpriteService.h"
#include "Hostside/Device/ContentFolder.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Stage.h"
#include "LevelEditor/Files/ContentSlips.h"
#include "StandIns/Phone/NotificationShade.h"
#include "StandIns/Phone/OwnersAge.h"

#include <cstdlib>
#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

namespace Tarrowby {

namespace fs = std::filesystem;

fs::path FindInProject(const fs::path &name) {
    std::error_code ignored;
    for (fs::path place = fs::read_symlink("/proc/self/exe", ignored); place.has_relative_path();) {
        place = place.parent_path();
        if (exists(place / name, ignored))
            return place / name;
    }
    return exists(name, ignored) ? absolute(name) : fs::path();
}

void UseContent(const fs::path &folder) {
    const fs::path firstScene = "scenes/Start.json";
    const fs::path content =
        folder.empty() ? FindInProject("content" / firstScene).parent_path().parent_path() : absolute(folder);
    if (content.empty())
        throw StartError("The game's content is not beside the program; --content FOLDER says where it is");
    if (std::error_code ignored; !exists(content / firstScene, ignored))
        throw StartError("The game's content is not in " + content.string());
    ContentFolder() = content;
}

void RequireDisplay() {
    for (const char *name : {"DISPLAY", "WAYLAND_DISPLAY", "SDL_VIDEODRIVER"}) {
        if (const char *setting = std::getenv(name); setting && *setting)
            return;
    }
    throw StartError("There is no display to show the game on; --tour and --simulate need none");
}

// The folder itself is locked: that works on a full disk too, and leaves nothing behind after a crash. Where locks
// don't work at all, the game runs without.
DataFolderLock::DataFolderLock(const fs::path &lockedFolder)
    : folder(open(lockedFolder.c_str(), O_RDONLY | O_CLOEXEC)) {
    if (folder < 0 || flock(folder, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK)
        return;
    close(folder);
    throw StartError("Tarrowby is already running, with the saved files in " + lockedFolder.string());
}

DataFolderLock::~DataFolderLock() {
    if (folder >= 0)
        close(folder);
}

fs::path NewTemporaryFolder(const std::string &name) {
    std::error_code isMissing;
    std::string folder = fs::temp_directory_path(isMissing) / (name + "-XXXXXX");
    if (isMissing || !mkdtemp(folder.data()))
        throw StartError("There is no folder for temporary files, or no room in it; TMPDIR can name another one");
    return folder;
}

void LoadFirstScene(const std::string &demo) {
    ScriptErrorDebugGUI::AttachLogListener();
    SpriteService::InitializeAtlasTracking();
    if (demo.empty()) {
        // The game comes back to this scene when it restarts.
        Stage::Current().SetSceneOrder({"Start"});
        return StandIns::NotificationShade::Greet([] { Stage::Current().LoadScene(0); });
    }
    const std::string scene = "demos/" + demo;
    if (!ContentLoader::Current().HasAsset("scenes/" + scene))
        throw StartError("There is no demo " + demo);
    Stage::Current().LoadScene(scene);
}

void LoadEditor() {
    // Designers who try a level out are not asked for their age.
    StandIns::OwnersAge::Share(StandIns::OwnersAge::Adult);
    SpriteService::InitializeAtlasTracking();
    LevelEditor::FindContentSlips = &FindSlips;
    Stage::Current().LoadScene("Editor");
}

ThrowawayPlayer::ThrowawayPlayer(int32_t level) : folder(NewTemporaryFolder("tarrowby")) {
    Folders::SetRoot(folder);
    StandIns::OwnersAge::Share(StandIns::OwnersAge::Adult);
    Norvex::RootProjectContext::OnAppInitialized().Add([level] {
        Norvex::ServiceRef<User>()->SetUnlockedLevel(level);
        QuietGame::KeepQuiet();
        // Waits for the map: before, the level may not be found. A player at level 1 has to play it before he sees the
        // map, and may have unlocked level 2 by then.
        Norvex::Services::Event()->OnNextDispatch<WaitForInput>(
            [level] { ChooseAnyLevel(std::max(level, Norvex::ServiceRef<User>()->UnlockedLevel())); });
    });
}

ThrowawayPlayer::~ThrowawayPlayer() {
    std::error_code ignored;
    remove_all(folder, ignored);
}

}
