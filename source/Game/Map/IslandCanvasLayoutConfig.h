#pragma once

#include "Engine/Services/Configuration/ConfigRoot.h"
#include "Foundation/Geometry.h"

#include <array>

namespace Tarrowby {

// How the map shows an island, and which pages lie beside it.
class IslandCanvasLayoutConfig final : public Norvex::AbstractConfigRoot {
public:
    struct HudLayoutPages {
        static constexpr std::string_view HOME = "home", STORE = "store", PROFILE = "profile", EVENTS = "events",
                                          MASTERY = "mastery", TEAMS = "teams", SETTINGS = "settings", DAILY = "daily";
        static constexpr std::array ValidValues{HOME, STORE, PROFILE, EVENTS, MASTERY, TEAMS, SETTINGS, DAILY};
    };
    static constexpr std::array DefaultPages{HudLayoutPages::PROFILE, HudLayoutPages::DAILY, HudLayoutPages::HOME,
                                             HudLayoutPages::TEAMS, HudLayoutPages::STORE};
    static constexpr std::string_view DefaultStartPage = HudLayoutPages::HOME;

    struct IslandDisplayConfig {
        float islandScaleDefaultPortrait = 0.12f;
        float minIslandScalePortrait = 0.052f;
        float maxIslandScalePortrait = 0.12f;
        float islandScaleDefaultLandscape = 0.15f;
        float minIslandScaleLandscape = 0.052f;
        float maxIslandScaleLandscape = 0.15f;
        // Multiplies the scale of the main map's islands.
        float islandScalePadding = 1;
        Vector3 islandPositionOffset;
        bool forceIslandCenterX = false;
        float mapObjectsScaleOffset = 1;
        float airshipScaleOffset = 1;
        float airshipPosOffsetX = 0;
        float airshipAltitude = 12;
        bool loopingCloudsEnabled = false;
        bool uiVignetteEnabled = false;

        void FromObject(const Value &value);
        // Lets files describe a display configuration, such as for the islands of other worlds.
        static void Describe(TypeDescription<IslandDisplayConfig> type);
    };

    std::optional<IslandDisplayConfig> islandDisplayConfig;
    std::optional<IslandDisplayConfig> islandDisplayConfigVertical;
    bool IslandLock = false;
    bool IslandLevelsReplayEnabled = true;

    // Settings of the camera. With islandAutoRefocus, it returns to its focus islandAutoRefocusDelay seconds after the
    // player has let go.
    bool islandPanZoom = false;
    bool islandPanZoomVertical = false;
    bool islandForceFrameAll = false;
    bool islandAutoRefocus = false;
    float islandAutoRefocusDelay = 3;
    float islandAutoRefocusDuration = 1;

    // After the configuration has been read, pages is never empty, and contains startPage.
    std::vector<std::string> pages;
    std::string startPage;

    // These choose alternative looks that are being tested.
    bool levelButtonABTest = false;
    bool airshipVfxABTest = false;
    bool airshipArtABTest = false;

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<IslandCanvasLayoutConfig> type);

private:
    void UseDefaultPages();
    void ReadPages(const Norvex::ConfigReader &reader);
};

}
