/*
 * Reads the map's layout settings from a configuration value and keeps the list of pages usable
 * whatever that value holds. FromObject puts the default pages in place, then reads the fields in
 * order and calls ReadPages in the middle, which filters the listed pages and picks a start page
 * from those that are left. The defaults have to come first, because ReadPages falls back on them
 * and needs a list that is not empty. The display settings for islands are a nested record with a
 * reader of its own.
 */
#include "Game/Map/IslandCanvasLayoutConfig.h"

#include "Engine/Services/Configuration/ConfigRootHandler.h"

namespace Tarrowby {

using namespace Norvex;

void IslandCanvasLayoutConfig::IslandDisplayConfig::FromObject(const Value &value) {
    // Some keys differ from the members they fill: the three islandPosOffset keys each set one
    // coordinate of islandPositionOffset. The scale offset of map objects is accepted under two
    // spellings of its key.
    ConfigReader(value)
        .Read("islandScaleDefaultPortrait", islandScaleDefaultPortrait)
        .Read("minIslandScalePortrait", minIslandScalePortrait)
        .Read("maxIslandScalePortrait", maxIslandScalePortrait)
        .Read("islandScaleDefaultLandscape", islandScaleDefaultLandscape)
        .Read("minIslandScaleLandscape", minIslandScaleLandscape)
        .Read("maxIslandScaleLandscape", maxIslandScaleLandscape)
        .Read("islandScalePadding", islandScalePadding)
        .Read("forceIslandCenterX", forceIslandCenterX)
        .Read("islandPosOffsetX", islandPositionOffset.x)
        .Read("islandPosOffsetY", islandPositionOffset.y)
        .Read("islandPosOffsetZ", islandPositionOffset.z)
        .ReadEither("mapObjetcsScaleOffset", "mapObjectsScaleOffset", mapObjectsScaleOffset)
        .Read("airshipScaleOffset", airshipScaleOffset)
        .Read("airshipPosOffsetX", airshipPosOffsetX)
        .Read("airshipAltitude", airshipAltitude)
        .Read("loopingCloudsEnabled", loopingCloudsEnabled)
        .Read("uiVignetteEnabled", uiVignetteEnabled);
}

void IslandCanvasLayoutConfig::FromObject(const Value &value) {
    const ConfigReader reader(value);
    // The default pages stay if the reading fails before it comes to the pages.
    UseDefaultPages();
    // With a value that cannot be read, the pages, the lock and the replay setting go back to
    // their defaults. The other fields keep what they held before the call.
    if (!reader) {
        // A fresh object supplies the initial values from the header, so they are stated in one
        // place only.
        const IslandCanvasLayoutConfig defaults;
        IslandLock = defaults.IslandLock;
        IslandLevelsReplayEnabled = defaults.IslandLevelsReplayEnabled;
        return;
    }
    reader.Read("islandDisplayConfig", islandDisplayConfig)
        .Read("islandDisplayConfigVertical", islandDisplayConfigVertical)
        .Read("islandLock", IslandLock)
        .Read("islandLevelsReplayEnabled", IslandLevelsReplayEnabled);
    ReadPages(reader);
    reader.Read("islandPanZoom", islandPanZoom)
        .Read("islandPanZoomVertical", islandPanZoomVertical)
        .Read("islandForceFrameAll", islandForceFrameAll)
        .Read("islandAutoRefocus", islandAutoRefocus)
        .Read("islandAutoRefocusDelay", islandAutoRefocusDelay)
        .Read("islandAutoRefocusDuration", islandAutoRefocusDuration)
        .Read("levelButtonABTest", levelButtonABTest)
        .Read("airshipVfxABTest", airshipVfxABTest)
        .Read("airshipArtABTest", airshipArtABTest);
}

// Replaces both fields together, so that startPage is in pages: the default start page is "home",
// which is one of the five default pages.
void IslandCanvasLayoutConfig::UseDefaultPages() {
    pages.assign(DefaultPages.begin(), DefaultPages.end());
    startPage = DefaultStartPage;
}

void IslandCanvasLayoutConfig::ReadPages(const ConfigReader &reader) {
    std::vector<std::string> listed;
    std::string first;
    reader.Read("pages", listed).Read("startPage", first);
    // Drops names that are not in ValidValues. The comparison is exact, so "Home" is dropped while
    // "home" stays. A page that is listed twice stays twice.
    std::erase_if(listed,
                  [](const std::string &page) { return std::ranges::count(HudLayoutPages::ValidValues, page) == 0; });
    // If no valid name is left, pages keeps the defaults that FromObject has just put there.
    if (!listed.empty())
        pages = std::move(listed);
    // A start page outside the list gives way to the first page. With the pages "store", "foo" and
    // "home" and the start page "daily", "foo" is dropped, "daily" is not found, and startPage
    // becomes "store".
    startPage = std::ranges::count(pages, first) > 0 ? first : pages.front();
}

void IslandCanvasLayoutConfig::IslandDisplayConfig::Describe(TypeDescription<IslandDisplayConfig> type) {
    using Self = IslandDisplayConfig;
    type.Fields<&Self::islandScaleDefaultPortrait, &Self::minIslandScalePortrait, &Self::maxIslandScalePortrait,
                &Self::islandScaleDefaultLandscape, &Self::minIslandScaleLandscape, &Self::maxIslandScaleLandscape,
                &Self::islandScalePadding, &Self::islandPositionOffset, &Self::forceIslandCenterX,
                &Self::mapObjectsScaleOffset, &Self::airshipScaleOffset, &Self::airshipPosOffsetX,
                &Self::airshipAltitude, &Self::loopingCloudsEnabled, &Self::uiVignetteEnabled>();
}
void IslandCanvasLayoutConfig::Describe(TypeDescription<IslandCanvasLayoutConfig> type) {
    // Lists no fields, as FromObject reads them by key; only the name of the configuration root is
    // attached.
    type.Mark(ConfigRootAttribute{"islandCanvasLayout"});
}
DESCRIBED_TYPE(IslandCanvasLayoutConfig, "Tarrowby.IslandCanvasLayoutConfig")
DESCRIBED_TYPE(ConfigRootHandler<IslandCanvasLayoutConfig>, "Tarrowby.IslandCanvasLayoutConfigHandler")

}
