/*
 * Describes the events to and from the loading screen, and the enum that tells which kind of
 * loading is wanted.
 */
#include "Game/Events/LoadingEvents.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// Pairs the text of each enumerator with its value. A new LoadingType needs a pair here as well,
// as the list is written by hand. A GameEventLoadingStarted whose Type isn't set asks for Generic.
DESCRIBED_ENUM(LoadingType, "Tarrowby.LoadingType", {"Generic", LoadingType::Generic}, {"Map", LoadingType::Map},
               {"Popup", LoadingType::Popup}, {"FlexibleSideContent", LoadingType::FlexibleSideContent})

DESCRIBED_TYPE(GameEventLoadingStarted, "Tarrowby.GameEventLoadingStarted")
DESCRIBED_TYPE(GameEventLoadingDisplayed, "Tarrowby.GameEventLoadingDisplayed")
DESCRIBED_TYPE(GameEventFinishedLoading, "Tarrowby.GameEventFinishedLoading")
DESCRIBED_TYPE(GameLoadingScreenInitialized, "Tarrowby.GameLoadingScreenInitialized")
DESCRIBED_TYPE(HideLoadingTooltip, "Tarrowby.HideLoadingTooltip")
DESCRIBED_TYPE(RemoveTitleScreen, "Tarrowby.RemoveTitleScreen")
DESCRIBED_TYPE(EnterFirstSeesionFTUE, "Tarrowby.EnterFirstSeesionFTUE")
DESCRIBED_TYPE(ExitFirstSeesionFTUE, "Tarrowby.ExitFirstSeesionFTUE")
DESCRIBED_TYPE(GameEventTransitionAllowed, "Tarrowby.GameEventTransitionAllowed")

}
