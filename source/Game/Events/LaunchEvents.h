#pragma once

#include "Game/Events/FlowEvent.h"

namespace Tarrowby {

// The title screen can be seen and used.
struct FinishedLoadingTitleScreen : FlowEvent<FinishedLoadingTitleScreen> {};
struct TitlePlayButtonClicked : FlowEvent<TitlePlayButtonClicked> {};

struct PlayTitleIntroEvent : FlowEvent<PlayTitleIntroEvent> {};
struct IntroVideoStartEvent : FlowEvent<IntroVideoStartEvent> {};
struct IntroVideoEndEvent : FlowEvent<IntroVideoEndEvent> {};
struct StartWarmingPopupsEvent : FlowEvent<StartWarmingPopupsEvent> {};
struct NewSessionDataEvent : FlowEvent<NewSessionDataEvent> {
    bool IsFromSetup = false;
};

struct WelcomeScreenStartEvent : FlowEvent<WelcomeScreenStartEvent> {};
// Sent before and after the flow of an item of the welcome screen.
struct StartWelcomeScreenUIFlow : FlowEvent<StartWelcomeScreenUIFlow> {};
struct CompleteWelcomeScreenUIFlow : FlowEvent<CompleteWelcomeScreenUIFlow> {};

}
