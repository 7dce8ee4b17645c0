/*
 * Moves a tutorial on when certain events arrive. A trigger type is just a list of event types:
 * registering it adds one handler per type, and these handlers lead to TriggerNextStep.
 */
#pragma once

#include "Engine/Services/EventService.h"
#include "Engine/UI/Tutorials/TutorialDefinition.h"

namespace Norvex {

struct AppItemClickedEvent;
struct NextTutorialStep;
struct PopupClickEvent;
struct TutorialPopupHidden;

// A trigger that fires on each of these events.
template <typename... Events>
class EventTutorialTrigger final : public BaseTutorialTrigger {
public:
    void Register(ITutorialManager &manager) override {
        // After the base class has registered, the fold expression below runs once per type in
        // Events.
        BaseTutorialTrigger::Register(manager);
        (eventService->AddEventHandler<Events>(this, &BaseTutorialTrigger::TriggerNextStep), ...);
    }
    static void Describe(TypeDescription<EventTutorialTrigger> type) { type.template Base<BaseTutorialTrigger>(); }
};

using AppItemClickedTrigger = EventTutorialTrigger<AppItemClickedEvent>;
using NextButtonTrigger = EventTutorialTrigger<NextTutorialStep>;
using PopupClickedTrigger = EventTutorialTrigger<PopupClickEvent>;
using TutorialPopupHiddenTrigger = EventTutorialTrigger<TutorialPopupHidden>;

}
