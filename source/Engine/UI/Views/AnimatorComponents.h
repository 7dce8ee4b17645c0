#pragma once

#include "Engine/Services/EventBroker.h"
#include "Engine/UI/Views/AnimatorReference.h"
#include "Engine/UI/Views/AnimatorView.h"
#include "Engine/Utilities/Randomizer.h"
#include "Hostside/Drawing/ParticleSystem.h"

#include <optional>

// Views and small helpers around an animator, as designers put them into templates and controllers.
namespace Norvex {

// An animator view together with particles. It is never reported as shown or hidden: when all of them have ended, it
// discards itself. Particles that go on for ever end with the animator view.
class AsyncMultiView final : public View {
public:
    // Just before it discards itself.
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

// On a state: calls back every time that it is left.
class TriggeredStateExitBehavior final : public AnimatorBehaviour {
public:
    Signal<TriggeredStateExitBehavior> onExit;
    Ref<AnimatorViewParameter> trigger;
    static void Describe(TypeDescription<TriggeredStateExitBehavior> type);

private:
    void OnStateExited(Animator &, const AnimatorStateInfo &) override { onExit.Raise(); }
};

// On a state: draws a number, which chooses among the states that follow. An animator that starts from the same seed
// draws the same ones.
class RandomizerBehaviour final : public AnimatorBehaviour {
public:
    static void Describe(TypeDescription<RandomizerBehaviour> type);

private:
    void OnStateEntered(Animator &animator, const AnimatorStateInfo &state) override;

    // The parameter that gets the number.
    std::string stateValueParameter;
    std::vector<float> stateWeights;
    std::string randomSeedParameter;
    std::optional<Randomizer> randomizer;
};

// On a state: raises an event on the animator's object when it is entered, or left.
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

// Sets one parameter, as a call that designers wire.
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

// Hides its object, a button or a row of them, while none of its triggers leads on from where the animator stands: set
// there, it would wait, and act on a later page. While a state passes by itself, all stay as they were.
class WayOn final : public Component {
public:
    // For a button that is seen also where it leads nowhere, such as the tab that is open: there it sets nothing.
    void SetTrigger(std::string trigger);
    static void Describe(TypeDescription<WayOn> type);

protected:
    void OnLateUpdate() override;

private:
    std::optional<bool> Leads(std::string_view trigger) const;

    AnimatorReference animator;
    // Without any, it is always shown.
    std::vector<std::string> triggers;
};

// Sets the parameter of the first step that a progress has not passed.
class ProgressToAnimatorParameter final : public Component {
public:
    struct ProgressToParameter {
        float progress = 0;
        AnimatorParameterType type = AnimatorParameterType::Trigger;
        std::string parameter;
        // The one that fits the type counts.
        int32_t intValue = 0;
        float floatValue = 0;
        bool boolValue = false;

        void ApplyTo(IAnimator &animator) const;
        static void Describe(TypeDescription<ProgressToParameter> type);
    };

    void SetProgress(float value);
    // Once more, after the animator has begun anew.
    void ResetLastProgress() { SetProgress(lastProgress); }
    static void Describe(TypeDescription<ProgressToAnimatorParameter> type);

private:
    AnimatorReference animatorReference;
    std::vector<ProgressToParameter> progressToParameters;
    float lastProgress = 0;
};

}
