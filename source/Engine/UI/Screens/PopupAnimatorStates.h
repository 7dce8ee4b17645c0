#pragma once

#include "Engine/Utilities/DataId.h"
#include "Hostside/Animation/AnimatorBehaviour.h"
#include "Hostside/Scene/Component.h"

#include <vector>

// For popups with several pages: the states of their animator say which one is seen.
namespace Norvex {

class PopupAnimatorState final : public DataId {
public:
    static void Describe(TypeDescription<PopupAnimatorState> type);
};

// Beside the animator.
class PopupAnimatorStateTracker final : public Component {
public:
    // The top of the stack, or none.
    DataId *CurrentState() const { return animatorState.empty() ? nullptr : animatorState.back().Get(); }

    // In place of all others.
    void OnPopupAnimatorStateSet(DataId *message);
    void OnPopupAnimatorStatePush(DataId *message) { animatorState.emplace_back(message); }
    // Only if it is the top; none takes whatever is.
    void OnPopupAnimatorStatePop(const DataId *message);
    void Reset() { animatorState.clear(); }

    static void Describe(TypeDescription<PopupAnimatorStateTracker> type);

private:
    std::vector<Ref<DataId>> animatorState;
};

// Tells the trackers when its state is entered.
class PopupAnimatorStateMessageBehaviour final : public AnimatorBehaviour {
public:
    enum class ActionType : int32_t { Set, Push, Pop };

    static void Describe(TypeDescription<PopupAnimatorStateMessageBehaviour> type);

private:
    void OnStateEntered(Animator &animator, const AnimatorStateInfo &state) override;
    void Tell(PopupAnimatorStateTracker &tracker) const;

    Ref<PopupAnimatorState> message;
    ActionType action = ActionType::Set;
    // The page counts as a popup that is displayed.
    bool sendPopupShowedAnalytic = false;
};

}
