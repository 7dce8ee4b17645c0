#pragma once

#include "Engine/Utilities/StateActions.h"

// What designers have the states of the game's flow do. Actions happen when their state is entered, left, or both.
namespace Tarrowby {

// Sets triggers, and switches on.
class SetTriggers final : public Norvex::AbstractStateAction {
public:
    static void Describe(TypeDescription<SetTriggers> type);

protected:
    void PerformAction(Animator &animator) override;

private:
    std::vector<std::string> triggers;
    std::vector<std::string> bools;
};

// Takes back triggers that nobody has used, and sets switches off. A state that waits for an answer begins with this,
// or an answer to an earlier state could end it.
class ResetTriggers final : public Norvex::AbstractStateAction {
public:
    static void Describe(TypeDescription<ResetTriggers> type);

protected:
    void PerformAction(Animator &animator) override;

private:
    std::vector<std::string> triggers;
    std::vector<std::string> bools;
};

// Plays a show over the whole screen. "Completed" when it is over, or at once for a state that doesn't wait for it.
class PlayEffectAction final : public Norvex::AbstractStateAction {
public:
    static void Describe(TypeDescription<PlayEffectAction> type);

protected:
    void PerformAction(Animator &animator) override;

private:
    void Play(Animator &animator) const;

    // See WendalCanvasEffectType.
    int32_t effectType = 0;
    // In seconds.
    float delay = 0;
    bool waitForCompletion = true;
};

// Tells everybody that its state was entered.
class CurrentStateBehaviour final : public AnimatorBehaviour {
public:
    static void Describe(TypeDescription<CurrentStateBehaviour> type);

private:
    void OnStateEntered(Animator &animator, const AnimatorStateInfo &state) override;
};

}
