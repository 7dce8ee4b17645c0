/*
 * Lets states of the game's flow show popups, and moves the flow on once they are done. Entering a
 * state runs the shared steps of BasePopupSequenceBehaviour, which end in OnComplete: it sets a
 * trigger on the animator and dispatches a PopupSequenceComplete event. The derived structs change
 * just whether the sequence may run, which trigger ends it, or what happens on leaving the state.
 * Two further behaviours stand apart from the sequencer: one switches a shared flag on
 * UnaskedPopups, the other hands over to the campaigns and waits for their answer.
 */
#include "Game/Flow/States/PopupSequenceBehaviours.h"

#include "Game/Campaigns/ICRMv3Manager.h"
#include "Game/Events/PopupEvents.h"
#include "Game/Flow/IGameController.h"
#include "Game/Flow/StateActions.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/User.h"
#include "Game/UI/RegisteredUIComponent.h"
#include "Game/UI/Sequences/UnaskedPopups.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/UI/Motion/Tweener.h"
#include "Engine/UI/Screens/IUserInterfaceService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using Norvex::ServiceRef;
using Norvex::Services;

// False without a player or without the progression component, so that sequences guarded by this
// are skipped rather than run against missing data.
bool IsOnMainline() {
    const ServiceRef<User> user;
    const auto *progression = user ? user->GetComponent<ILevelProgressionManager>() : nullptr;
    return progression && !progression->IsSideContentActive();
}

// The order matters: the animator is stored first because OnComplete, which can run before this
// method returns, sets its trigger on it.
void BasePopupSequenceBehaviour::OnStateEntered(Animator &flow, const AnimatorStateInfo &) {
    animator = &flow;
    // A trigger stays set until a transition uses it. One left from an earlier pass would make the
    // flow leave this state before the popups have been shown.
    flow.ResetTrigger(GameControllerState::POPUP_SEQUENCE_COMPLETE);
    // The running sequence still holds the callback from the first entry. Executing it again would
    // start it twice; when it ends, OnComplete uses the animator stored just above. CanExecute
    // isn't asked again, so a sequence under way isn't cut short.
    if (PopupSequencer() && PopupSequencer()->Running())
        return;
    // A skipped sequence completes like one that has run, with trigger and event, so the flow and
    // the event's listeners needn't tell them apart.
    if (!CanExecute())
        return OnComplete();
    try {
        Initialize();
        ExecuteSequence();
    } catch (...) {
        // An exception is logged and goes no further. Completing here keeps the flow from waiting
        // for a callback that may not come.
        Norvex::CaughtExceptionLogger::Error(std::current_exception(), Type::OfObject(*this));
        OnComplete();
    }
}

// Runs the sequence of popups. Without one, calls back at once: the loader has already reported that it is missing.
void BasePopupSequenceBehaviour::RunPopups(const Action &whenComplete, int32_t shownBefore,
                                           std::shared_ptr<std::vector<std::string>> shownOnce) const {
    // With no sequencer, whenComplete runs before this call returns, so the default
    // ExecuteSequence then reaches OnComplete while still inside OnStateEntered.
    if (ScriptablePopupSequencer *sequencer = PopupSequencer())
        sequencer->Execute(whenComplete, Context(), shownBefore, std::move(shownOnce));
    else
        whenComplete();
}

// The event goes out even if no animator is stored. Overrides that want the event must call this
// version, as GameStartBehaviour does.
void BasePopupSequenceBehaviour::OnComplete() {
    if (animator)
        animator->SetTrigger(GameControllerState::POPUP_SEQUENCE_COMPLETE);
    PopupSequenceComplete event;
    event.PopupSequenceId = PopupSequencer() ? PopupSequencer()->Id() : "";
    Services::Event()->Dispatch(event);
}

void BasePopupSequenceBehaviour::Describe(TypeDescription<BasePopupSequenceBehaviour> type) {
    // The animator isn't listed with the fields, since it is set anew on each entry.
    type.Base<AnimatorBehaviour>().Fields<&BasePopupSequenceBehaviour::popupSequencer>();
}
DESCRIBED_TYPE(BasePopupSequenceBehaviour, "Tarrowby.BasePopupSequenceBehaviour")

namespace {

// Self is the concrete behaviour, which inherits a Describe made for its own type. A new sequence
// therefore needs no body, just a struct and its DESCRIBED_TYPE line.
template <typename Self>
struct AnyWorldSequence : BasePopupSequenceBehaviour {
    static void Describe(TypeDescription<Self> type) { type.template Base<BasePopupSequenceBehaviour>(); }
};

// A sequence that doesn't run in the worlds of events.
template <typename Self>
struct MainlineSequence : AnyWorldSequence<Self> {
    // Asked on entry, before the sequence starts. When it is false, the state completes at once
    // and shows nothing.
    bool CanExecute() const override { return IsOnMainline(); }
};

}

// At the end, sets the flow's trigger "Affirmative"; the other sequences set "PopupSequenceComplete".
struct GameStartBehaviour final : AnyWorldSequence<GameStartBehaviour> {
    void OnComplete() override {
        BasePopupSequenceBehaviour::OnComplete();
        // Takes back the trigger that the base call has just set, so that "Affirmative" alone is
        // left. It must follow the base call, which is still needed for its event.
        animator->ResetTrigger(GameControllerState::POPUP_SEQUENCE_COMPLETE);
        animator->SetTrigger(GameControllerState::AFFIRMATIVE);
    }
};
struct ForcedNavigationPopupBehavior final : MainlineSequence<ForcedNavigationPopupBehavior> {};
struct TierChallengePopupBehavior final : AnyWorldSequence<TierChallengePopupBehavior> {};
struct OutOfLivesSequenceBehavior final : AnyWorldSequence<OutOfLivesSequenceBehavior> {};
struct PrePlayLevelSequenceBehaviour final : MainlineSequence<PrePlayLevelSequenceBehaviour> {};
// When its state is left, also ends the doobers that still fly from the board to the goals.
struct PostGameSequenceBehaviour final : MainlineSequence<PostGameSequenceBehaviour> {
    void OnStateExited(Animator &, const AnimatorStateInfo &) override {
        const auto &registry = ServiceRef<Norvex::IUserInterfaceService>()->ComponentRegistry();
        if (auto *tweener =
                registry.Get<Norvex::Tweener>(ScreenOrientation::AutoRotation, UIComponentRegistryKey::ConsumerTweener))
            tweener->KillAll();
    }
};
DESCRIBED_TYPE(GameStartBehaviour, "Tarrowby.GameStartBehaviour")
DESCRIBED_TYPE(ForcedNavigationPopupBehavior, "Tarrowby.ForcedNavigationPopupBehavior")
DESCRIBED_TYPE(TierChallengePopupBehavior, "Tarrowby.TierChallengePopupBehavior")
DESCRIBED_TYPE(OutOfLivesSequenceBehavior, "Tarrowby.OutOfLivesSequenceBehavior")
DESCRIBED_TYPE(PrePlayLevelSequenceBehaviour, "Tarrowby.PrePlayLevelSequenceBehaviour")
DESCRIBED_TYPE(PostGameSequenceBehaviour, "Tarrowby.PostGameSequenceBehaviour")

// While its state lasts, popups that open count as coming by themselves, not as asked for by the player.
struct UnaskedPopupsBehaviour final : PlainStateBehaviour<UnaskedPopupsBehaviour> {
    void OnStateEntered(Animator &, const AnimatorStateInfo &) override { Tell(true); }
    void OnStateExited(Animator &, const AnimatorStateInfo &) override { Tell(false); }
    // The flag is a plain bool, not a count: it holds whatever the last call said, even if two
    // such states overlap. Without the UnaskedPopups service, nothing happens.
    static void Tell(bool areComing) {
        if (const ServiceRef<UnaskedPopups> popups; popups)
            popups->areComing = areComing;
    }
};
DESCRIBED_TYPE(UnaskedPopupsBehaviour, "Tarrowby.UnaskedPopupsBehaviour")

// Shows what the campaigns have for crmTrigger, then sets the flow's trigger "CRMPopupClosed".
class CRMPopupBehavior final : public AnimatorBehaviour {
public:
    static void Describe(TypeDescription<CRMPopupBehavior> type) {
        type.Base<AnimatorBehaviour>().Fields<&CRMPopupBehavior::crmTrigger>();
    }

private:
    void OnStateEntered(Animator &animator, const AnimatorStateInfo &) override {
        const Action answer = AnswerWith(animator, Norvex::GameControllerTriggers::CRM_POPUP_CLOSED);
        // Without a campaign manager the answer is given at once; otherwise the flow would wait
        // here for a trigger that nobody sets.
        if (const ServiceRef<ICRMv3Manager> campaigns; campaigns)
            campaigns->CheckTrigger(crmTrigger, answer);
        else
            answer();
    }

    // Nothing in this class assigns it. It is listed in Describe, so its value is set from
    // outside.
    std::string crmTrigger;
};
DESCRIBED_TYPE(CRMPopupBehavior, "Tarrowby.CRMPopupBehavior")

}
