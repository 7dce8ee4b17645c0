/*
 * Gives the events between the title screen and the welcome screen their described names, each
 * being "Tarrowby." plus the type's own name. Nothing is sent or handled here.
 */
#include "Game/Events/LaunchEvents.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// Of these events only NewSessionDataEvent carries data: IsFromSetup, which is false unless its
// sender sets it.
DESCRIBED_TYPE(FinishedLoadingTitleScreen, "Tarrowby.FinishedLoadingTitleScreen")
DESCRIBED_TYPE(TitlePlayButtonClicked, "Tarrowby.TitlePlayButtonClicked")
DESCRIBED_TYPE(PlayTitleIntroEvent, "Tarrowby.PlayTitleIntroEvent")
DESCRIBED_TYPE(IntroVideoStartEvent, "Tarrowby.IntroVideoStartEvent")
DESCRIBED_TYPE(IntroVideoEndEvent, "Tarrowby.IntroVideoEndEvent")
DESCRIBED_TYPE(StartWarmingPopupsEvent, "Tarrowby.StartWarmingPopupsEvent")
DESCRIBED_TYPE(NewSessionDataEvent, "Tarrowby.NewSessionDataEvent")
DESCRIBED_TYPE(WelcomeScreenStartEvent, "Tarrowby.WelcomeScreenStartEvent")
DESCRIBED_TYPE(StartWelcomeScreenUIFlow, "Tarrowby.StartWelcomeScreenUIFlow")
DESCRIBED_TYPE(CompleteWelcomeScreenUIFlow, "Tarrowby.CompleteWelcomeScreenUIFlow")

}
