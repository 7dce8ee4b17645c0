#pragma once

#include "Engine/Utilities/DataId.h"
#include "Hostside/Animation/AnimatorBehaviour.h"
#include "Hostside/Scene/Component.h"

#include <vector>

// For popups with several pages: tracks which page is visible by the states of the popup's animator.
namespace Norvex {

class PopupAnimatorState final : public DataId {
public:
    static void Describe(TypeDescription<PopupAnimatorState> type);
};

// Knows which page is visible. Must be on the animator's object.
class PopupAnimatorStateTracker final : public Component {
public:
    DataId *CurrentState() const { return animatorState.empty() ? nullptr : animatorState.back().Get(); }

    // Replaces all states on the stack by this one.
    void OnPopupAnimatorStateSet(DataId *message);
    void OnPopupAnimatorStatePush(DataId *message) { animatorState.emplace_back(message); }
    // Removes the top state if it is `message`, or if `message` is null.
    void OnPopupAnimatorStatePop(const DataId *message);
    void Reset() { animatorState.clear(); }

    static void Describe(TypeDescription<PopupAnimatorStateTracker> type);

private:
    std::vector<Ref<DataId>> animatorState;
};

// Belongs to a state of the popup's animator, and tells the trackers when that state is entered.
class PopupAnimatorStateMessageBehaviour final : public AnimatorBehaviour {
public:
    enum class ActionType : int32_t { Set, Push, Pop };

    static void Describe(TypeDescription<PopupAnimatorStateMessageBehaviour> type);

private:
    void OnStateEntered(Animator &animator, const AnimatorStateInfo &state) override;
    void Tell(PopupAnimatorStateTracker &tracker) const;

    Ref<PopupAnimatorState> message;
    ActionType action = ActionType::Set;
    // Whether analytics count the page as a displayed popup.
    bool sendPopupShowedAnalytic = false;
};

}
