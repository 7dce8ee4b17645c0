/*
 * Prepares the folder for generated levels and keeps the project quiet while they are written.
 * Open returns a Future that already has its value if the folder was missing or held no files;
 * otherwise the value has to wait for the user's consent. QuietProject pairs the start of asset
 * editing with a single stop, and holds back the reload of the trees meanwhile.
 */
#include "LevelEditor/Generators/GeneratedFolder.h"

#include "Engine/UI/Desktop/DesktopDialog.h"
#include "Hostside/Scene/ContentLoader.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Files/AssetStore.h"
#include "LevelEditor/Project/IProjectInspectorManager.h"
#include "LevelEditor/Workbench/Dialogs.h"

#include <algorithm>

namespace LevelEditor::GeneratedFolder {

namespace fs = std::filesystem;
using Database = PexlarAssetDatabase;

static fs::path OnDisk(const std::string &path) {
    return ContentLoader::Current().Root() / AssetStore::Below(path).value_or("");
}

// Searches nested folders too, and empty ones don't count as content. The folder must exist, or
// the iterator throws; Open checks that first.
static bool HasFiles(const fs::path &folder) {
    return std::ranges::any_of(fs::recursive_directory_iterator(folder),
                               [](const fs::directory_entry &entry) { return !entry.is_directory(); });
}

std::shared_ptr<Norvex::Future<bool>> Open(const std::string &path, const Transform *asker) {
    auto isReady = std::make_shared<Norvex::Future<bool>>();
    if (!Database::IsValidFolder(path)) {
        const std::string problem = AssetStore::Current().CreateFolder(AssetStore::Below(path).value_or(""));
        if (!problem.empty())
            PexlarConfig::Instance()->ShowNotifyAutohide("Can't create output directory: " + problem);
        isReady->SetValue(problem.empty());
    } else if (!HasFiles(OnDisk(path)))
        isReady->SetValue(true);
    else
        PexlarUtils::ShowOKCancelDialog(
            asker, "Non-Empty Destination",
            "This will erase existing data in the destination folder (" + path + "). Continue?", [path, isReady] {
                AssetStore &store = AssetStore::Current();
                const std::string folder = AssetStore::Below(path).value_or("");
                // The folder is made anew only once the old one is in the trash. If the move
                // fails, its message is the one that is shown.
                std::string problem = store.MoveToTrash(folder);
                if (problem.empty())
                    problem = store.CreateFolder(folder);
                PexlarConfig::Instance()->ShowNotifyAutohide(
                    problem.empty() ? "What was there lies in " + store.LastTrash().string()
                                    : "Can't empty the destination folder: " + problem,
                    8);
                isReady->SetValue(problem.empty());
                return true;
            });
    return isReady;
}

static IProjectInspectorManager *Trees() {
    const PexlarConfig *const workbench = PexlarConfig::Instance();
    return workbench ? workbench->ProjectInspectorMgr.Get() : nullptr;
}

QuietProject::QuietProject() {
    if (IProjectInspectorManager *const trees = Trees())
        trees->DisableHierarchyReload();
    Database::StartAssetEditing();
}

void QuietProject::TellChanges() {
    // After an early report, the destructor calls this again, and editing must not be stopped
    // twice for one start.
    if (!std::exchange(isTold, true))
        Database::StopAssetEditing();
}

QuietProject::~QuietProject() {
    // Reverses the order of the constructor, so the changes are reported before the trees may
    // reload.
    TellChanges();
    if (IProjectInspectorManager *const trees = Trees())
        trees->EnableHierarchyReload(true);
}

}
