#pragma once

#include "Foundation/Signal.h"

#include <set>
#include <string>
#include <vector>

namespace LevelEditor {

// Tells of all changes to the project's files: those made here, and those that the store finds. The live assets already
// have the changes then.
class PexlarAssetPostprocessor {
public:
    // Paths: what is new or has another content, what was deleted, where things have moved to, and from where.
    using Paths = std::vector<std::vector<std::string>>;
    using AssetsChanged = Signal<PexlarAssetPostprocessor, const Paths &>;

    static AssetsChanged &PostProcessAllAssetsDelegate();
    // The GUID that a file or folder has after these changes: another one where it was moved, or a folder around it.
    static std::string GuidAfter(std::string guid, const Paths &changes);
    // Called by tools that have written levels without the store, such as the converter.
    static void FixupLevelMeta(const std::set<std::string> &filePaths);

private:
    friend class AssetStore;
    static void Tell(const Paths &paths);
};

}
