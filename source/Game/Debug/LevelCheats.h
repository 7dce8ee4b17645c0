#pragma once

#include "Foundation/Signal.h"

#include <array>
#include <cstdint>
#include <string>

namespace Tarrowby {

class RainbowRunManager;

// Takes the player to any place of the map, for both menus of the testers. On the main map, a level beyond the last one
// counts as the last. A level below the first one changes nothing.
struct LevelCheats {
    // Closes the popup that lies over the map, and runs the change. If a level is being played, that is won first, and
    // the change follows two seconds later.
    static void AfterLevel(const Action &change);

    // Sets the player's level in the current world. A player in the rainbow run first goes back to the main map. On the
    // main map, a lower level also removes the records of the new level and of all later ones.
    static void ProcessNewUnlockedLevel(int32_t value);
    // Sets the player's level on the main map, up or down. The stars and scores of the levels stay.
    static void WriteUnlockedLevel(int32_t level);
    static void EnterRainbowRun(int32_t level);
    // Puts the player back on the main map. The screen still shows the rainbow run until ShowCurrentWorld() is called.
    static void LeaveRainbowRun();
    // Takes the player to the end of the content, which is the rainbow run, or back from there.
    static void ToggleRainbowRun();
    static bool IsInRainbowRun();
    // The last level of the main map.
    static int32_t MaxLevel();

    // Has the island's introduction shown as if the player had never seen it.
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
    // -1 for a text that is no world.
    static int32_t TryGetWorldTypeFromString(std::string_view label);
    // The index of the player's world in the list.
    static int32_t GetWorldTypeDropdownSelectedIndex();
    static void SwitchWorld(int32_t type);
};

}
