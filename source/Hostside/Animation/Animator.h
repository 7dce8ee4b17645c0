#pragma once

#include "Hostside/Animation/AnimationLoop.h"
#include "Hostside/Animation/AnimatorController.h"
#include "Hostside/Animation/ClipRig.h"
#include "Hostside/Scene/Component.h"

#include <memory>
#include <string>
#include <vector>

namespace Hostside {

// Runs a controller's state machine: plays clips on its object, and calls the states' behaviours. The object needs
// nothing to show, so the flow of a whole game can be such a machine.
//
// The machine advances once a frame, after the routines, and whenever Advance() is called. It then follows transitions
// until none is possible, but at most 32 on each layer. Time that a state doesn't use goes to the next one.
//
// A disabled animator stands still. When its object is deactivated, the machine leaves its states and starts again the
// next time, unless the animator keeps its state.
class Animator final : public Component, public Animated {
public:
    Animator();
    ~Animator() override;

    AnimatorController *Controller() const { return controller.Get(); }
    // Restarts the animator, unless the new controller has the same state machine: then only the clips change.
    void SetController(AnimatorController *newController);

    float Speed() const { return speed; }
    void SetSpeed(float newSpeed) { speed = newSpeed; }
    bool KeepsState() const { return keepsState; }
    void SetKeepsState(bool keeps) { keepsState = keeps; }

    // --- Parameters: unknown ones are ignored, and read as 0 ---

    const std::vector<AnimatorParameter> &Parameters() const;
    float GetFloat(NameHash parameter) const { return float(Get(parameter, AnimatorParameterType::Float)); }
    int GetInteger(NameHash parameter) const { return int(Get(parameter, AnimatorParameterType::Int)); }
    bool GetBool(NameHash parameter) const { return Get(parameter, AnimatorParameterType::Bool) != 0; }
    void SetFloat(NameHash parameter, float value) { Set(parameter, AnimatorParameterType::Float, value); }
    void SetInteger(NameHash parameter, int value) { Set(parameter, AnimatorParameterType::Int, value); }
    void SetBool(NameHash parameter, bool value) { Set(parameter, AnimatorParameterType::Bool, value); }
    // The trigger stays pending until a transition uses it.
    void SetTrigger(NameHash parameter) { Set(parameter, AnimatorParameterType::Trigger, 1); }
    void ResetTrigger(NameHash parameter) { Set(parameter, AnimatorParameterType::Trigger, 0); }
    std::vector<std::string> PendingTriggers() const;

    // --- States ---

    int LayerCount() const;
    const std::string &LayerName(int layer) const;
    bool HasState(NameHash state, int layer = 0) const;
    // The state that plays now; during a fade, the new one.
    AnimatorStateInfo CurrentState(int layer = 0) const;
    bool IsInTransition(int layer = 0) const;

    // Goes to the state in the next advance, even if it is the current one. A state that the controller lacks is
    // reported.
    void Play(NameHash state, int layer = 0, float normalizedTime = 0) { CrossFade(state, 0, layer, normalizedTime); }
    void CrossFade(NameHash state, float seconds, int layer = 0, float normalizedTime = 0);
    // Leaves all states and starts again, with the initial values of all parameters. The objects that the clips move
    // are looked up again.
    void Rebind();
    // Advances the machine at once. With 0 seconds it only follows the transitions that are possible now. An inactive
    // object does not advance.
    void Advance(float seconds);

    // --- Behaviours, in the order of layers and states ---

    template <typename T>
    T *GetBehaviour() const {
        const std::vector<T *> all = GetBehaviours<T>();
        return all.empty() ? nullptr : all.front();
    }
    template <typename T>
    std::vector<T *> GetBehaviours() const {
        std::vector<T *> found;
        for (AnimatorBehaviour *behaviour : AllBehaviours()) {
            if (T *fitting = dynamic_cast<T *>(behaviour))
                found.push_back(fitting);
        }
        return found;
    }

    static void Describe(TypeDescription<Animator> type);

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    struct Layer;
    struct Machine;
    struct Parameter;
    struct Move;

    void Animate(float deltaTime) override;

    // Made at the first use; null without a controller.
    Machine *GetMachine() const;
    Parameter *Find(NameHash parameter, AnimatorParameterType type) const;
    double Get(NameHash parameter, AnimatorParameterType type) const;
    void Set(NameHash parameter, AnimatorParameterType type, double value);
    Layer *FindLayer(int layer) const;
    AnimationClip *ClipOf(const Machine &of, size_t state) const;
    AnimatorStateInfo InfoOf(const Machine &of, size_t state, double time) const;

    using Hook = void (AnimatorBehaviour::*)(Animator &animator, const AnimatorStateInfo &state);
    std::vector<AnimatorBehaviour *> AllBehaviours() const;
    void TellEnabled(Machine &of, bool isEnabled);
    void Call(const Machine &of, Hook hook, size_t state, double time);

    void Run(float seconds, bool isFrame);
    // False once a callback has destroyed the animator or restarted its machine. Then the running advance must stop.
    bool IsCurrent(const Machine &running, int beginning) const;
    // Whether the machine may go on running: IsCurrent() is true, and the object is active.
    bool GoesOn(const Machine &running, int beginning) const;
    void Follow(Machine &running, Layer &layer, double seconds, bool isFrame);
    void Pass(Machine &running, Layer &layer, double &seconds);
    void Pose(Machine &running, Layer &layer, const AnimationClip *clip);
    void Update(Machine &running, Layer &layer);

    bool Holds(const Machine &running, const Layer &layer, const AnimatorGraph::Transition &transition) const;
    bool IsAtExit(const Machine &running, const Layer &layer, const AnimatorGraph::Transition &transition) const;
    std::optional<Move> FindMove(const Machine &running, const Layer &layer) const;
    void Take(Machine &running, Layer &layer, const Move &move);
    void UseTriggers(Machine &running, const Layer &layer, const AnimatorGraph::Transition &transition);
    void Enter(Machine &running, Layer &layer);
    void EndFade(Machine &running, Layer &layer);
    void LeaveAll(Machine &running);

    Ref<AnimatorController> controller;
    float speed = 1;
    bool keepsState = false;

    // Shared, since Run still uses a machine that a callback has just replaced.
    mutable std::shared_ptr<Machine> machine;
};

}

using namespace Hostside;
