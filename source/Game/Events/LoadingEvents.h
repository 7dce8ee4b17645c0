#pragma once

#include "Game/Events/FlowEvent.h"

#include <string>

// The events to and from the loading screen.
namespace Tarrowby {

enum class LoadingType : int32_t { Generic, Map, Popup, FlexibleSideContent };

struct GameEventLoadingStarted : FlowEvent<GameEventLoadingStarted> {
    LoadingType Type = LoadingType::Generic;
    // The live event whose own loading screen is wanted, if any.
    std::string EventId;
};
// Sent a frame after the loading screen was shown.
struct GameEventLoadingDisplayed : FlowEvent<GameEventLoadingDisplayed> {};
struct GameEventFinishedLoading : FlowEvent<GameEventFinishedLoading> {};
// The loading screen listens from now on.
struct GameLoadingScreenInitialized : FlowEvent<GameLoadingScreenInitialized> {};
struct HideLoadingTooltip : FlowEvent<HideLoadingTooltip> {};
struct RemoveTitleScreen : FlowEvent<RemoveTitleScreen> {};
// A new player is led straight into the first level, and the loading screen stays up until then.
struct EnterFirstSeesionFTUE : FlowEvent<EnterFirstSeesionFTUE> {};
struct ExitFirstSeesionFTUE : FlowEvent<ExitFirstSeesionFTUE> {};
struct GameEventTransitionAllowed : FlowEvent<GameEventTransitionAllowed> {};

}
