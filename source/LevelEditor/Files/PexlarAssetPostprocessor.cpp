/*
 * Passes lists of changed files to the subscribers of one process-wide signal, and carries GUIDs
 * across the moves in such lists.
 */
#include "LevelEditor/Files/PexlarAssetPostprocessor.h"

#include "Foundation/ProcessState.h"
#include "LevelEditor/Files/AssetStore.h"
#include "LevelEditor/Files/PexlarAssetDatabase.h"

namespace LevelEditor {

static constinit ProcessWide<PexlarAssetPostprocessor::AssetsChanged> assetsChanged;

PexlarAssetPostprocessor::AssetsChanged &PexlarAssetPostprocessor::PostProcessAllAssetsDelegate() {
    return assetsChanged.Get();
}

// Returns the GUID for a path, whose file may be gone by now.
static std::string GuidOf(const std::string &path, bool isFolder) {
    const std::string below = AssetStore::Below(path).value_or("");
    return isFolder ? below + "/" : std::string(ContentIndex::IdentifierOf(below));
}

// Applies the moves one after another, so a later move sees the GUID that an earlier one produced.
// If content/levels became content/old, "levels/057" starts with "levels/" and turns into
// "old/057"; the slash keeps "levels2/057" from matching.
std::string PexlarAssetPostprocessor::GuidAfter(std::string guid, const Paths &changes) {
    constexpr size_t movedTo = 2, movedFrom = 3;
    for (size_t i = 0; changes.size() > movedFrom && i < changes[movedTo].size(); ++i) {
        // The new path is asked, because the old one may be gone after the move.
        const bool isFolder = PexlarAssetDatabase::IsValidFolder(changes[movedTo][i]);
        const std::string from = GuidOf(changes[movedFrom][i], isFolder);
        if (guid == from || (isFolder && guid.starts_with(from)))
            guid.replace(0, from.size(), GuidOf(changes[movedTo][i], isFolder));
    }
    return guid;
}

void PexlarAssetPostprocessor::FixupLevelMeta(const std::set<std::string> &filePaths) {
    PexlarAssetDatabase::StartAssetEditing();
    for (const std::string &path : filePaths)
        PexlarAssetDatabase::ImportAsset(path);
    PexlarAssetDatabase::StopAssetEditing();
}

void PexlarAssetPostprocessor::Tell(const Paths &paths) { assetsChanged.Get().Raise(paths); }

}
