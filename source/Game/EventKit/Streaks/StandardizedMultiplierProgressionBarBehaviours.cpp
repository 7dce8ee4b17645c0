/*
 * Connects three states of a badge's animator to the bar that flies out of it. Entering the
 * fly-out state prepares the bar with the fill it had last, and that state's updates show it and
 * set the trigger that reports the end of the flight. The fill state then animates to the streak's
 * current fill and tells the owner when it is left, and leaving the fly-in state cleans the bar
 * up. The fly-out has to come first, because the bar gets its coordinator there and the fill reads
 * it.
 */
#include "Game/EventKit/Coordinators/MultiplierWinStreakProgressCoordinator.h"
#include "Game/EventKit/Streaks/StandardizedMultiplierProgressionBarView.h"

#include "Foundation/Describe.h"
#include "Hostside/Animation/Animator.h"

// Behaviours for the animator of a badge: the bar of a streak flies out of it, fills up, and flies back.
namespace Tarrowby {

// The bar that flies out of a badge, and its streak. Both are null if the animator's object has no such bar.
struct FlyingBar {
    explicit FlyingBar(const Animator &animator)
        : owner(animator.GetComponent<IStandardizedMultiplierProgressionBar>()) {
        if (owner) {
            view = owner->StandardizedMultiplierProgressionBarView();
            streak = owner->MultiplierWinStreakProgressCoordinator();
        }
    }
    // The owner can exist while its view or its streak is null, so this asks for both, and code
    // that needs just the owner tests that field itself.
    explicit operator bool() const { return view && streak; }

    IStandardizedMultiplierProgressionBar *owner;
    StandardizedMultiplierProgressionBarView *view = nullptr;
    MultiplierWinStreakProgressCoordinator *streak = nullptr;
};

class StandardizedMultiplierProgressionBarBehavior final : public AnimatorBehaviour {
public:
    static void Describe(TypeDescription<StandardizedMultiplierProgressionBarBehavior> type) {
        type.Base<AnimatorBehaviour>();
    }

private:
    void OnStateEntered(Animator &animator, const AnimatorStateInfo &) override {
        // The call returns the target at once, while the bar is still moving. With a last fill of
        // 0.25 and a target of 0.5, 0.5 is stored right away, and the next fill starts there.
        if (const FlyingBar bar(animator); bar)
            bar.streak->SetLastBadgeFill(bar.view->AnimateProgressBarFillRoutine(bar.streak->LastBadgeFill()));
    }
    void OnStateExited(Animator &animator, const AnimatorStateInfo &) override {
        // Tests the owner alone, so the owner hears of the end even if there was no bar to fill.
        if (const FlyingBar bar(animator); bar.owner)
            bar.owner->AnimateProgressInBehaviorComplete();
    }
};

class StandardizedMultiplierProgressionBarFlyOutBehavior final : public AnimatorBehaviour {
public:
    static constexpr float NORMALIZED_TIME_TILL_FLY_OUT_READY = 0.1f;

    static void Describe(TypeDescription<StandardizedMultiplierProgressionBarFlyOutBehavior> type) {
        type.Base<AnimatorBehaviour>();
    }

private:
    void OnStateEntered(Animator &animator, const AnimatorStateInfo &) override {
        // The flags last from one entry to the next, so they are cleared here for the state to
        // show the bar and set its trigger again.
        isShown = isComplete = false;
        if (const FlyingBar bar(animator); bar) {
            bar.view->Initialize(*bar.streak);
            // Has to follow Initialize, which makes the bar visible.
            bar.view->Hide();
            bar.view->SetSlicedFillImageFillAmount(bar.streak->LastBadgeFill());
        }
    }
    void OnStateUpdated(Animator &animator, const AnimatorStateInfo &state) override {
        const FlyingBar bar(animator);
        if (!bar || animator.IsInTransition(state.layer))
            return;
        // A frame can step past the exact time, hence the comparison with >=. The exchange lets
        // Show run once per entry.
        if (state.normalizedTime >= NORMALIZED_TIME_TILL_FLY_OUT_READY && !std::exchange(isShown, true))
            bar.view->Show();
        if (state.normalizedTime >= 1 && !std::exchange(isComplete, true))
            animator.SetTrigger("ProgressionBarFlyOutComplete");
    }

    bool isShown = false;
    bool isComplete = false;
};

class StandardizedMultiplierProgressionBarFlyInBehavior final : public AnimatorBehaviour {
public:
    static void Describe(TypeDescription<StandardizedMultiplierProgressionBarFlyInBehavior> type) {
        type.Base<AnimatorBehaviour>();
    }

private:
    void OnStateExited(Animator &animator, const AnimatorStateInfo &) override {
        if (const FlyingBar bar(animator); bar)
            bar.view->Cleanup();
    }
};

DESCRIBED_TYPE(StandardizedMultiplierProgressionBarBehavior, "Tarrowby.StandardizedMultiplierProgressionBarBehavior")
DESCRIBED_TYPE(StandardizedMultiplierProgressionBarFlyOutBehavior,
               "Tarrowby.StandardizedMultiplierProgressionBarFlyOutBehavior")
DESCRIBED_TYPE(StandardizedMultiplierProgressionBarFlyInBehavior,
               "Tarrowby.StandardizedMultiplierProgressionBarFlyInBehavior")

}
