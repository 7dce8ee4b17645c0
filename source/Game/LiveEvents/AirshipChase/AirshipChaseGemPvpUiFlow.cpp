/*
 * Chooses the popups by the state of the event's layer, and uses isRunning to tell whether a later
 * progress popup joins the running queue or is set as the next one.
 */
#include "Game/LiveEvents/AirshipChase/AirshipChaseGemPvpUiFlow.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

void AirshipChaseGemPvpUiFlow::AddProgressPopupUiFlow() {
    if (isRunning)
        EnqueueCopyOf(progressPopupConfig);
    else
        SetNextPopup(InstanceOf(progressPopupConfig));
}

void AirshipChaseGemPvpUiFlow::Reset() {
    EventPopupUIFlow::Reset();
    isRunning = false;
}

void AirshipChaseGemPvpUiFlow::CreateQueue() {
    // Set before the state is read, so it holds even if nothing is queued; Reset clears it.
    isRunning = true;
    using enum PlayerFacingStates;
    // Without a value no popup is queued and nothing is reported.
    const std::optional<PlayerFacingStates> state = StateOfLayer();
    if (state == START)
        EnqueueCopyOf(startPopupConfig);
    else if (state == PROGRESS || state == CLAIM || state == END)
        EnqueueCopyOf(progressPopupConfig);
    else if (state)
        ReportUnhandled(*state);
}

void AirshipChaseGemPvpUiFlow::Describe(TypeDescription<AirshipChaseGemPvpUiFlow> type) {
    type.Base<EventPopupUIFlow>()
        .Fields<&AirshipChaseGemPvpUiFlow::startPopupConfig, &AirshipChaseGemPvpUiFlow::progressPopupConfig>();
}
DESCRIBED_TYPE(AirshipChaseGemPvpUiFlow, "Tarrowby.AirshipChaseGemPvpUiFlow")

}
