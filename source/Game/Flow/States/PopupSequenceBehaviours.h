#pragma once

#include "Game/UI/Sequences/ScriptablePopupSequencer.h"

#include "Hostside/Animation/Animator.h"

namespace Tarrowby {

// Runs a sequence of popups in its state, then sets the trigger "PopupSequenceComplete". If the state is entered again
// before that, as after a visit to the store, it goes on waiting for the same sequence.
class BasePopupSequenceBehaviour : public AnimatorBehaviour {
public:
    static void Describe(TypeDescription<BasePopupSequenceBehaviour> type);

protected:
    // The sequence to run. If it is null, the state is complete at once.
    virtual ScriptablePopupSequencer *PopupSequencer() const { return popupSequencer.Get(); }
    virtual SequenceContext Context() const { return nullptr; }
    virtual void OnComplete();
    virtual bool CanExecute() const { return true; }
    virtual void Initialize() {}
    virtual void ExecuteSequence() { RunPopups(Delegate(this, &BasePopupSequenceBehaviour::OnComplete)); }
    void RunPopups(const Action &whenComplete, int32_t shownBefore = 0,
                   std::shared_ptr<std::vector<std::string>> shownOnce = nullptr) const;

    // The animator that last entered this state.
    Ref<Animator> animator;

private:
    void OnStateEntered(Animator &flow, const AnimatorStateInfo &state) final;

    Ref<ScriptablePopupSequencer> popupSequencer;
};

// Whether there is a player, and he is not in the world of an event.
bool IsOnMainline();

}
