/*
 * Turns tutorial commands into events. BaseTutorialCommand::Execute calls Run with the event
 * service, the screen orientation and the callback that reports completion. Run fills an event
 * from the command's fields, picking the portrait or landscape variant where there are two, and
 * dispatches it. Commands for components and board hints report completion themselves right after
 * that, while those for popups and the overlay hand the callback to the event, so the step goes on
 * when a handler calls it.
 */
#include "Engine/UI/Tutorials/TutorialCommands.h"

#include "Engine/Services/EventService.h"
#include "Engine/UI/Tutorials/TutorialEvents.h"
#include "Engine/UI/Views/AnimatorViewParameter.h"
#include "Foundation/Describe.h"

namespace Norvex {

// Completes as soon as the event is dispatched, so the next command doesn't wait for an animation
// that the trigger starts.
void ShowComponentTutorialCommand::Run(const Call &call) {
    ShowTutorialComponent event;
    // Choose takes the landscape id for LandscapeLeft and LandscapeRight, and the portrait id for
    // every other orientation.
    event.componentId = call.Choose(portraitComponentId, landscapeComponentId);
    event.animTrigger = animTrigger;
    call.eventService.Dispatch(event);
    call.onComplete();
}

void HideComponentTutorialCommand::Run(const Call &call) {
    HideTutorialComponent event;
    event.componentId = call.Choose(portraitComponentId, landscapeComponentId);
    call.eventService.Dispatch(event);
    call.onComplete();
}

// Doesn't call onComplete itself. A handler of the event has to, or the step's commands never
// count as finished.
void ShowPopupTutorialCommand::Run(const Call &call) {
    ShowTutorialPopup event;
    event.data = call.Choose(portrait, landscape);
    // Used in both orientations, unlike the popup's data.
    event.parentComponent = parentComponent;
    event.onComplete = call.onComplete;
    call.eventService.Dispatch(event);
}

void HidePopupTutorialCommand::Run(const Call &call) {
    HideTutorialPopup event;
    event.onComplete = call.onComplete;
    call.eventService.Dispatch(event);
}

// Completes when the event's handler says so, which lets the handler finish its work before the
// next command runs.
void HideOverlayTutorialCommand::Run(const Call &call) {
    HideTutorialOverlay event;
    event.onComplete = call.onComplete;
    call.eventService.Dispatch(event);
}

// Sends the same keys in every orientation and doesn't wait for the hint to end.
void ShowTutorialBoardHintCommand::Run(const Call &call) {
    ShowTutorialBoardHint event;
    event.TileGridKeys = tileGridKeys;
    call.eventService.Dispatch(event);
    call.onComplete();
}

void ShowComponentTutorialCommand::Describe(TypeDescription<ShowComponentTutorialCommand> type) {
    type.Base<BaseTutorialCommand>()
        .Fields<&ShowComponentTutorialCommand::portraitComponentId, &ShowComponentTutorialCommand::landscapeComponentId,
                &ShowComponentTutorialCommand::animTrigger>();
}
void HideComponentTutorialCommand::Describe(TypeDescription<HideComponentTutorialCommand> type) {
    using Self = HideComponentTutorialCommand;
    type.Base<BaseTutorialCommand>().Fields<&Self::portraitComponentId, &Self::landscapeComponentId>();
}
void ShowPopupTutorialCommand::Describe(TypeDescription<ShowPopupTutorialCommand> type) {
    using Self = ShowPopupTutorialCommand;
    type.Base<BaseTutorialCommand>().Fields<&Self::portrait, &Self::landscape, &Self::parentComponent>();
}
// Has no fields of its own: the event carries nothing but the callback.
void HidePopupTutorialCommand::Describe(TypeDescription<HidePopupTutorialCommand> type) {
    type.Base<BaseTutorialCommand>();
}
void HideOverlayTutorialCommand::Describe(TypeDescription<HideOverlayTutorialCommand> type) {
    type.Base<BaseTutorialCommand>();
}
void ShowTutorialBoardHintCommand::Describe(TypeDescription<ShowTutorialBoardHintCommand> type) {
    type.Base<BaseTutorialCommand>().Fields<&ShowTutorialBoardHintCommand::tileGridKeys>();
}
DESCRIBED_TYPE(ShowComponentTutorialCommand, "Norvex.ShowComponentTutorialCommand")
DESCRIBED_TYPE(HideComponentTutorialCommand, "Norvex.HideComponentTutorialCommand")
DESCRIBED_TYPE(ShowPopupTutorialCommand, "Norvex.ShowPopupTutorialCommand")
DESCRIBED_TYPE(HidePopupTutorialCommand, "Norvex.HidePopupTutorialCommand")
DESCRIBED_TYPE(HideOverlayTutorialCommand, "Norvex.HideOverlayTutorialCommand")
DESCRIBED_TYPE(ShowTutorialBoardHintCommand, "Norvex.ShowTutorialBoardHintCommand")

}
