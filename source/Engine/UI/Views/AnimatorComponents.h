#pragma once

#include "Engine/Services/EventBroker.h"
#include "Engine/UI/Views/AnimatorReference.h"
#include "Engine/UI/Views/AnimatorView.h"
#include "Engine/Utilities/Randomizer.h"
#include "Hostside/Drawing/ParticleSystem.h"

#include <optional>

// Views and small helpers for animators, which designers add to templates and animator controllers.
namespace Norvex {

// An animator view together with particles. Discards itself when all parts have ended, without calling OnShown or
// OnHidden. Looping particles stop with the animator view.
class AsyncMultiView final : public View {
public:
    // Called just before the view discards itself.
    OneShotAction<> onComplete;

    static void Describe(TypeDescription<AsyncMultiView> type);

protected:
    void DoShow() override;

private:
    void OnAnimatorViewComplete();
    void OnViewComplete();

    int activeViews = 0;
    std::vector<Ref<ParticleSystem>> loopingViews;
};

// Calls back every time the animator leaves the state to which this behaviour belongs.
class TriggeredStateExitBehavior final : public AnimatorBehaviour {
public:
    Signal<TriggeredStateExitBehavior> onExit;
    Ref<AnimatorViewParameter> trigger;
    static void Describe(TypeDescription<TriggeredStateExitBehavior> type);

private:
    void OnStateExited(Animator &, const AnimatorStateInfo &) override { onExit.Raise(); }
};

// Draws a random number when its state is entered, to choose among the following states. Animators with the same seed
// draw the same numbers.
class RandomizerBehaviour final : public AnimatorBehaviour {
public:
    static void Describe(TypeDescription<RandomizerBehaviour> type);

private:
    void OnStateEntered(Animator &animator, const AnimatorStateInfo &state) override;

    // The animator parameter that receives the number.
    std::string stateValueParameter;
    std::vector<float> stateWeights;
    std::string randomSeedParameter;
    std::optional<Randomizer> randomizer;
};

// Sends an event to the animator's object. The subclasses do so when their state is entered, or when it is left.
class BroadcastEventBehaviour : public AnimatorBehaviour {
public:
    static void Describe(TypeDescription<BroadcastEventBehaviour> type);

protected:
    void SendEvent(const Animator &animator) const;

private:
    Ref<EventDefinition> eventName;
};
class BroadcastEventOnEnterBehaviour final : public BroadcastEventBehaviour {
public:
    static void Describe(TypeDescription<BroadcastEventOnEnterBehaviour> type);

private:
    void OnStateEntered(Animator &animator, const AnimatorStateInfo &) override { SendEvent(animator); }
};
class BroadcastEventOnExitBehaviour final : public BroadcastEventBehaviour {
public:
    static void Describe(TypeDescription<BroadcastEventOnExitBehaviour> type);

private:
    void OnStateExited(Animator &animator, const AnimatorStateInfo &) override { SendEvent(animator); }
};

// Sets an animator parameter. Designers wire calls to it.
class SetAnimatorParameter final : public Component {
public:
    void SetInteger(int32_t value) { animator.SetInteger(NameHash(parameter), value); }
    void SetBool(bool value) { animator.SetBool(NameHash(parameter), value); }
    void SetFloat(float value) { animator.SetFloat(NameHash(parameter), value); }
    void SetTrigger() { animator.SetTrigger(NameHash(parameter)); }
    static void Describe(TypeDescription<SetAnimatorParameter> type);

private:
    AnimatorReference animator;
    std::string parameter;
};

// Shows its object, such as a button, only while one of its triggers would change the animator's state. At other times,
// a tap would leave a trigger pending for a later state. In states that end by themselves, the object's visibility
// doesn't change.
class WayOn final : public Component {
public:
    // Sets the trigger only if it would change the animator's state. So a tap on the open tab's button, for example,
    // has no effect.
    void SetTrigger(std::string trigger);
    static void Describe(TypeDescription<WayOn> type);

protected:
    void OnLateUpdate() override;

private:
    std::optional<bool> Leads(std::string_view trigger) const;

    AnimatorReference animator;
    // If empty, the object is always shown.
    std::vector<std::string> triggers;
};

// Sets one of several animator parameters: the first in the list whose limit the progress doesn't exceed.
class ProgressToAnimatorParameter final : public Component {
public:
    struct ProgressToParameter {
        float progress = 0;
        AnimatorParameterType type = AnimatorParameterType::Trigger;
        std::string parameter;
        // Only the value for the parameter's type is used.
        int32_t intValue = 0;
        float floatValue = 0;
        bool boolValue = false;

        void ApplyTo(IAnimator &animator) const;
        static void Describe(TypeDescription<ProgressToParameter> type);
    };

    void SetProgress(float value);
    // Applies the last progress again, after the animator was reset.
    void ResetLastProgress() { SetProgress(lastProgress); }
    static void Describe(TypeDescription<ProgressToAnimatorParameter> type);

private:
    AnimatorReference animatorReference;
    std::vector<ProgressToParameter> progressToParameters;
    float lastProgress = 0;
};

}
