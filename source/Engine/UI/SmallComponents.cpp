/*
 * Holds the behaviour of four independent components. Three of them filter repeated input: state
 * changes and pauses are compared with a stored value, and clicks with the time of the last
 * accepted one. The fourth applies its sorting values once, at the start.
 */
#include "Engine/UI/SmallComponents.h"

#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Drawing/Mesh.h"
#include "Hostside/Frames/FrameTime.h"

namespace Norvex {

void ToggleOnStateChange::OnStart() { WhenAppIsInitialized(Delegate(this, &ToggleOnStateChange::Initialize)); }

void ToggleOnStateChange::ProcessNewStateChange(bool newState) {
    // The state begins as false, so a first call with false does nothing. ProcessStateChange skips
    // this test and invokes the list even for an unchanged state.
    if (newState != currentState)
        ProcessStateChange(newState);
}

void ToggleOnStateChange::ProcessStateChange(bool state) {
    currentState = state;
    (state ? onEnable : onDisable).Invoke();
}

void PauseDispatcher::OnApplicationPause(bool isPaused) {
    // Stores the new state and compares the old one in a single step, so the state is kept even if
    // there is no event service to tell.
    if (std::exchange(currentPauseState, isPaused) == isPaused)
        return;
    ApplicationPauseEvent event;
    event.paused = isPaused;
    if (const auto events = Services::Event())
        events->Dispatch(event);
}

void SortOrderSetter::OnStart() {
    if (auto *renderer = GetComponent<Renderer>()) {
        renderer->SetSortingLayer(SortingLayerName.number);
        renderer->SetSortingOrder(SortingOrder);
    }
}

// Whole milliseconds, cut off: 1.2345 seconds give 1234.
static int32_t Now() { return static_cast<int32_t>(FrameTime::SinceSceneLoad() * 1000); }

void SpamClickProtectedButton::ActivateProtection() { lastTimeClicked = Now(); }

void SpamClickProtectedButton::OnPointerClick(PointerEvent &event) {
    // A click in an earlier scene doesn't count.
    const int32_t last = Now() < lastTimeClicked ? 0 : lastTimeClicked;
    // Rejected clicks don't restart the interval. With 200 ms, clicks at 1000 and 1210 pass, while
    // one at 1150 is dropped. After a scene change with 50000 stored, a click at 300 is measured
    // from 0 and passes.
    if (Now() - last < nonInteractableTime)
        return;
    ActivateProtection();
    Button::OnPointerClick(event);
}

void ToggleOnStateChange::Describe(TypeDescription<ToggleOnStateChange> type) {
    type.Base<CoreBehaviour>()
        .Field<&ToggleOnStateChange::onEnable>("onEnable")
        .Field<&ToggleOnStateChange::onDisable>("onDisable")
        .Method<&ToggleOnStateChange::ProcessNewStateChange>("ProcessNewStateChange");
}
void PauseDispatcher::Describe(TypeDescription<PauseDispatcher> type) { type.Base<Component>(); }
void SortOrderSetter::Describe(TypeDescription<SortOrderSetter> type) {
    type.Base<Component>()
        .Field<&SortOrderSetter::SortingLayerName>("SortingLayerName")
        .Field<&SortOrderSetter::SortingOrder>("SortingOrder");
}
void SpamClickProtectedButton::Describe(TypeDescription<SpamClickProtectedButton> type) {
    type.Base<Button>()
        .Field<&SpamClickProtectedButton::nonInteractableTime>("nonInteractableTime")
        .Method<&SpamClickProtectedButton::ActivateProtection>("ActivateProtection");
}

DESCRIBED_TYPE(ToggleOnStateChange, "Norvex.ToggleOnStateChange")
DESCRIBED_TYPE(PauseDispatcher, "Norvex.PauseDispatcher")
DESCRIBED_TYPE(SortOrderSetter, "Norvex.SortOrderSetter")
DESCRIBED_TYPE(SpamClickProtectedButton, "Norvex.SpamClickProtectedButton")

}
