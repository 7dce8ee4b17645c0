#include "LevelEditor/Files/PexlarAssetPostprocessor.h"

#include "Foundation/ProcessState.h"
#include "LevelEditor/Files/PexlarAssetDatabase.h"

namespace LevelEditor {

static constinit ProcessWide<PexlarAssetPostprocessor::AssetsChanged> assetsChanged;

PexlarAssetPostprocessor::AssetsChanged &PexlarAssetPostprocessor::PostProcessAllAssetsDelegate() {
    return assetsChanged.Get();
}

void PexlarAssetPostprocessor::FixupLevelMeta(const std::set<std::string> &filePaths) {
    PexlarAssetDatabase::StartAssetEditing();
    for (const std::string &path : filePaths)
        PexlarAssetDatabase::ImportAsset(path);
    PexlarAssetDatabase::StopAssetEditing();
}

void PexlarAssetPostprocessor::Tell(const Paths &paths) { assetsChanged.Get().Raise(paths); }

}
