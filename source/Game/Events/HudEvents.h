#pragma once

#include "Game/Events/FlowEvent.h"

// Events about the screens around the board and over the map.
namespace Tarrowby {

// The settings menu of a level was opened, or closed.
struct LevelHudOpenedEvent : FlowEvent<LevelHudOpenedEvent> {};
struct LevelHudClosedEvent : FlowEvent<LevelHudClosedEvent> {};
// The player has been in the settings. The signs that led him to the switch for vibration can vanish.
struct HapticsReintegrationCompletedEvent : FlowEvent<HapticsReintegrationCompletedEvent> {};

// The island asks to show or hide what lies over it.
struct IslandCanvasShowEvent : FlowEvent<IslandCanvasShowEvent> {
    bool Enable = true;
    bool Fade = false;
};

struct ShowIslandCanvasEvent : FlowEvent<ShowIslandCanvasEvent> {};
struct HideIslandCanvasEvent : FlowEvent<HideIslandCanvasEvent> {};
// Shows or hides the lower part of the map's HUD, which is away while the unlocking of an island is shown.
struct IslandHudUnlockEvent : FlowEvent<IslandHudUnlockEvent> {
    enum class IslandCanvasState : int32_t { ShowBottomHud, HideBottomHud, TransInBottomHud };

    IslandCanvasState PlayState = IslandCanvasState::ShowBottomHud;
};

// Whether the buttons around the board can be used now.
struct InLevelButtonInteractable : FlowEvent<InLevelButtonInteractable> {
    bool Value = false;
};
// The events of the pet beside the board, and of the timers of live events that take its place.
struct GameboardAvatarPreviousIdleEvent : FlowEvent<GameboardAvatarPreviousIdleEvent> {};
struct GameboardUIAvatarEntranceComplete : FlowEvent<GameboardUIAvatarEntranceComplete> {};
struct EventInLevelTimerShownEvent : FlowEvent<EventInLevelTimerShownEvent> {};
struct EventInLevelTimerRemovedEvent : FlowEvent<EventInLevelTimerRemovedEvent> {};

}
