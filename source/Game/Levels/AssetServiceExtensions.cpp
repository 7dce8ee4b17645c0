/*
 * Finds the bundle behind a level name and loads bundles for the templates in the header.
 * LoadBundle reports through onDone whether the bundle arrived; only a level's bundle gets a
 * forced download and a second request after a failure.
 */
#include "Game/Levels/AssetServiceExtensions.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Foundation/Format.h"

namespace Tarrowby {

using namespace Norvex;

bool AssetServiceExtensions::LevelBundleExists(std::string_view levelName) {
    return Services::Asset()->IsValidAssetGuid(levelName) || Services::Asset()->DoesManifestKnowAboutBundle(levelName);
}

std::string AssetServiceExtensions::SourceOfLevel(const std::string &levelName) {
    // If "forest-2" isn't known itself, "forest" is used; a name without a dash stays whole. A
    // leading dash is kept, since cutting there would leave an empty name.
    return LevelBundleExists(levelName) || levelName.starts_with('-') ? levelName
                                                                      : levelName.substr(0, levelName.find('-'));
}

void AssetServiceExtensions::LoadBundle(const std::string &name, Source source,
                                        const std::function<void(bool)> &onDone) {
    const auto onDownloaded = [=](bool hasSucceeded) {
        if (hasSucceeded)
            LoadBundle(name, Source::DownloadedLevelBundle, onDone);
        else
            onDone(false);
    };
    const auto onAnswer = [=](AssetBundle *bundle) {
        // A bundle requested after its download ends here even on failure, which prevents a second
        // download. It also keeps DownloadedLevelBundle from being used as an index below, where
        // operations has no entry for it.
        if (bundle || source == Source::DownloadedLevelBundle)
            return onDone(bundle != nullptr);
        const bool triesAgain = source == Source::LevelBundle;
        // Names of the operations for the log, by Source.
        static constexpr std::string_view operations[] = {"LoadAssetInBundle", "LoadAssetInTransientBundle",
                                                          "LoadLevelBoardState", "LoadLevelDefinition"};
        Services::GetLogger<AssetServiceExtensions>().Error(
            {Format("Bundle {0} failed to load{1}", name, triesAgain ? ". Attempting forced download" : ""),
             CallSite(operations[static_cast<size_t>(source)], std::source_location::current())});
        // Once a download has started, onDownloaded takes over the duty to call onDone. Otherwise
        // it is called here.
        if (!triesAgain || !Services::Asset()->DownloadPotentiallyUnknownBundle(name, onDownloaded))
            onDone(false);
    };
    if (source != Source::Transient)
        return Services::Asset()->GetBundleAsync(name, onAnswer);
    try {
        Services::Asset()->LoadBundleWithoutManifestAsync(name, onAnswer);
    } catch (const NotImplementedError &) {
        // A service that doesn't support this kind of load counts as a failed one, so it is logged
        // and the caller still gets an answer.
        onAnswer(nullptr);
    }
}

}
