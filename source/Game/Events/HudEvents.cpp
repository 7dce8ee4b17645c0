/*
 * Names the events about the level's HUD, the island's canvas and HUD, the avatar on the game
 * board and the timer shown in a level. As with the other topics, the lines only register types
 * and send nothing.
 */
#include "Game/Events/HudEvents.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// IslandCanvasShowEvent and ShowIslandCanvasEvent are two separate events whose names differ only
// in the order of words. Check which one is meant before sending or handling either.
DESCRIBED_TYPE(LevelHudOpenedEvent, "Tarrowby.LevelHudOpenedEvent")
DESCRIBED_TYPE(LevelHudClosedEvent, "Tarrowby.LevelHudClosedEvent")
DESCRIBED_TYPE(HapticsReintegrationCompletedEvent, "Tarrowby.HapticsReintegrationCompletedEvent")
DESCRIBED_TYPE(IslandCanvasShowEvent, "Tarrowby.IslandCanvasShowEvent")
DESCRIBED_TYPE(ShowIslandCanvasEvent, "Tarrowby.ShowIslandCanvasEvent")
DESCRIBED_TYPE(HideIslandCanvasEvent, "Tarrowby.HideIslandCanvasEvent")
DESCRIBED_TYPE(IslandHudUnlockEvent, "Tarrowby.IslandHudUnlockEvent")
DESCRIBED_TYPE(InLevelButtonInteractable, "Tarrowby.InLevelButtonInteractable")
DESCRIBED_TYPE(GameboardAvatarPreviousIdleEvent, "Tarrowby.GameboardAvatarPreviousIdleEvent")
DESCRIBED_TYPE(GameboardUIAvatarEntranceComplete, "Tarrowby.GameboardUIAvatarEntranceComplete")
DESCRIBED_TYPE(EventInLevelTimerShownEvent, "Tarrowby.EventInLevelTimerShownEvent")
DESCRIBED_TYPE(EventInLevelTimerRemovedEvent, "Tarrowby.EventInLevelTimerRemovedEvent")

}
