#pragma once

#include "Foundation/Signal.h"

#include <set>
#include <string>
#include <vector>

namespace LevelEditor {

// Reports all changes to the project's files: the workbench's own, and those that AssetStore finds on the disk. The
// live assets already have the changes then.
class PexlarAssetPostprocessor {
public:
    // Four lists of paths: new or changed files, deleted ones, the new paths of what was moved, and its old paths.
    using Paths = std::vector<std::vector<std::string>>;
    using AssetsChanged = Signal<PexlarAssetPostprocessor, const Paths &>;

    static AssetsChanged &PostProcessAllAssetsDelegate();
    // Returns the GUID that a file or folder has after these changes. It only differs if the file or folder itself, or
    // a folder around it, was moved.
    static std::string GuidAfter(std::string guid, const Paths &changes);
    // Updates the live assets from files that a tool, such as the converter, has written without AssetStore.
    static void FixupLevelMeta(const std::set<std::string> &filePaths);

private:
    friend class AssetStore;
    static void Tell(const Paths &paths);
};

}
