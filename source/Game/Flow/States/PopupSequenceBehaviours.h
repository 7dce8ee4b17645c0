#pragma once

#include "Game/UI/Sequences/ScriptablePopupSequencer.h"

#include "Hostside/Animation/Animator.h"

namespace Tarrowby {

// On a state in which a sequence of popups runs. "PopupSequenceComplete" when that is over. A state that is entered
// again meanwhile, as after a visit to the store, goes on waiting for it.
class BasePopupSequenceBehaviour : public AnimatorBehaviour {
public:
    static void Describe(TypeDescription<BasePopupSequenceBehaviour> type);

protected:
    // May be none.
    virtual ScriptablePopupSequencer *PopupSequencer() const { return popupSequencer.Get(); }
    virtual SequenceContext Context() const { return nullptr; }
    virtual void OnComplete();
    virtual bool CanExecute() const { return true; }
    virtual void Initialize() {}
    virtual void ExecuteSequence() { RunPopups(Delegate(this, &BasePopupSequenceBehaviour::OnComplete)); }
    void RunPopups(const Action &whenComplete, int32_t shownBefore = 0,
                   std::shared_ptr<std::vector<std::string>> shownOnce = nullptr) const;

    // Of the last entry.
    Ref<Animator> animator;

private:
    void OnStateEntered(Animator &flow, const AnimatorStateInfo &state) final;

    Ref<ScriptablePopupSequencer> popupSequencer;
};

// There is a player, who is not in the world of an event.
bool IsOnMainline();

}
