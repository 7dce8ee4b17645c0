/*
 * Lets the states of a popup's animation keep a stack of messages that tells which state the popup
 * is in. When the animator enters a state, the behaviour on it sets, pushes or pops its message on
 * each tracker beside the animator, and can then report the popup as displayed.
 */
#include "Engine/UI/Screens/PopupAnimatorStates.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/Popup.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Frames/Console.h"

namespace Norvex {

void PopupAnimatorStateTracker::OnPopupAnimatorStateSet(DataId *message) {
    Reset();
    OnPopupAnimatorStatePush(message);
}

// A null message removes the last entry whatever it is. Any other message must be the current one:
// if CurrentState() is B, popping A changes nothing, so a state that ends late cannot remove its
// successor's message.
void PopupAnimatorStateTracker::OnPopupAnimatorStatePop(const DataId *message) {
    if (animatorState.empty())
        Console::Warning("Popping an empty animator state message stack");
    else if (!message || message == CurrentState())
        animatorState.pop_back();
}

// The trackers and the popup must sit on the animator's own object. Trackers are told first, so
// handlers of the event already find the new state.
void PopupAnimatorStateMessageBehaviour::OnStateEntered(Animator &animator, const AnimatorStateInfo &) {
    for (PopupAnimatorStateTracker *tracker : animator.GetComponents<PopupAnimatorStateTracker>())
        Tell(*tracker);
    // Only the popup is passed, without the analytics name, source and data from its config, so
    // ItemID() gives the object's name.
    if (const auto popup = animator.GetComponent<AbstractPopup>(); popup && sendPopupShowedAnalytic)
        Services::Event()->Dispatch(PopupDisplayedEvent(popup));
}

void PopupAnimatorStateMessageBehaviour::Tell(PopupAnimatorStateTracker &tracker) const {
    switch (action) {
    case ActionType::Set:
        return tracker.OnPopupAnimatorStateSet(message.Get());
    case ActionType::Push:
        return tracker.OnPopupAnimatorStatePush(message.Get());
    case ActionType::Pop:
        return tracker.OnPopupAnimatorStatePop(message.Get());
    }
    // Each case returns, so this is reached only if action holds a number outside the enum.
    throw OutOfRangeError("action");
}

void PopupAnimatorState::Describe(TypeDescription<PopupAnimatorState> type) { type.Base<DataId>(); }
void PopupAnimatorStateTracker::Describe(TypeDescription<PopupAnimatorStateTracker> type) { type.Base<Component>(); }
void PopupAnimatorStateMessageBehaviour::Describe(TypeDescription<PopupAnimatorStateMessageBehaviour> type) {
    using Self = PopupAnimatorStateMessageBehaviour;
    // A behaviour carries one message and one action, so a state that must pop one message and
    // push another needs two behaviours.
    type.Base<AnimatorBehaviour>().Fields<&Self::message, &Self::action, &Self::sendPopupShowedAnalytic>();
}
DESCRIBED_TYPE(PopupAnimatorState, "Norvex.PopupAnimatorState")
DESCRIBED_TYPE(PopupAnimatorStateTracker, "Norvex.PopupAnimatorStateTracker")
DESCRIBED_TYPE(PopupAnimatorStateMessageBehaviour, "Norvex.PopupAnimatorStateMessageBehaviour")
DESCRIBED_ENUM(PopupAnimatorStateMessageBehaviour::ActionType, "Norvex.PopupAnimatorStateMessageBehaviour.ActionType",
               {"Set", PopupAnimatorStateMessageBehaviour::ActionType::Set},
               {"Push", PopupAnimatorStateMessageBehaviour::ActionType::Push},
               {"Pop", PopupAnimatorStateMessageBehaviour::ActionType::Pop})

}
