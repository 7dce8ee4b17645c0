#pragma once

#include "Foundation/Signal.h"

#include <array>
#include <cstdint>
#include <string>

namespace Tarrowby {

class RainbowRunManager;

// Takes the player to any place of the map, for both menus of the testers. Nothing is counted beyond the last level,
// and a level below the first one changes nothing.
struct LevelCheats {
    // At once, and in place of the popup that lies over the map. Where a level is being played, that is won first, and
    // the change follows two seconds later.
    static void AfterLevel(const Action &change);

    // Of the present world; the rainbow run is left for the main map. It may also go down there: then the records of
    // the levels that are locked again are gone, that of the new one too.
    static void ProcessNewUnlockedLevel(int32_t value);
    // Of the main map, whatever it was before. The records stay.
    static void WriteUnlockedLevel(int32_t level);
    static void EnterRainbowRun(int32_t level);
    // For the main map, which is shown only with ShowCurrentWorld().
    static void LeaveRainbowRun();
    // The end of the content: into the rainbow run, or back.
    static void ToggleRainbowRun();
    static bool IsInRainbowRun();
    // The last level of the main map.
    static int32_t MaxLevel();

    // As if the player had never seen its introduction.
    static void ResetIslandTutorial();
    // Takes the map to the world that the player is in.
    static void ShowCurrentWorld();
    static RainbowRunManager *RainbowRun();

    // --- The worlds by their names ---

    struct World {
        std::string_view label;
        int32_t type;
    };
    static const std::array<World, 5> worlds;
    // Another text is no world, and gives -1.
    static int32_t TryGetWorldTypeFromString(std::string_view label);
    // The place in the list of the world that the player is in.
    static int32_t GetWorldTypeDropdownSelectedIndex();
    static void SwitchWorld(int32_t type);
};

}
