#pragma once

#include "Engine/UI/Binding/Bindings.h"
#include "Engine/UI/Views/AnimatorViewParameter.h"
#include "Engine/UI/Views/View.h"

#include <memory>

namespace Norvex {

class TransientViewHider;

// On a state of an animator: calls back once when the animator leaves it.
class StateExitBehavior : public AnimatorBehaviour {
public:
    OneShotAction<> onExit;
    static void Describe(TypeDescription<StateExitBehavior> type);

private:
    void OnStateExited(Animator &animator, const AnimatorStateInfo &state) override { onExit.Invoke(); }
};
// The states in which an AnimatorView appears and goes.
class ShowStateExitBehavior : public StateExitBehavior {
public:
    static void Describe(TypeDescription<ShowStateExitBehavior> type);
};
class HideStateExitBehavior final : public StateExitBehavior {
public:
    static void Describe(TypeDescription<HideStateExitBehavior> type);
};

// A view that its animator shows and hides, with the triggers "Show" and "Hide". The states they lead to carry a
// ShowStateExitBehavior and a HideStateExitBehavior; leaving those is what is reported as shown and hidden:
//
//     "states": [
//         { "name": "Hidden", "to": { "Showing": "Show" } },
//         { "name": "Showing", "clip": "effects/Show", "to": { "Shown": "end" },
//           "behaviours": [{ "type": "Norvex.ShowStateExitBehavior" }] },
//         { "name": "Shown", "to": { "Hiding": "Hide" } },
//         { "name": "Hiding", "clip": "effects/Hide", "to": { "Hidden": "end" },
//           "behaviours": [{ "type": "Norvex.HideStateExitBehavior" }] }
//     ]
class AnimatorView : public View {
public:
    AnimatorView();
    ~AnimatorView() override;

    virtual Hostside::Animator *Animator() const { return GetComponent<Hostside::Animator>(); }
    // None takes the animator back to its beginning.
    void SetParameter(const AnimatorViewParameter *parameter);
    void Apply(const AnimatorViewParameter &parameter) { SetParameter(&parameter); }
    void Reset() { SetParameter(nullptr); }

    OneShotAction<> &OnShown() override;
    OneShotAction<> &OnHidden() override;

    static void Describe(TypeDescription<AnimatorView> type);

protected:
    void OnCreated() override;
    void OnDestroyed() override;
    // The object stays as it is, active or not.
    void DoShow() override;
    // Particles and trails end softly afterwards.
    void DoHide() override;

private:
    void HideTransientViews();

    // Parameters that are raised there are set here.
    Ref<AnimatorViewParameterEventBinding> eventBinding;
    Connection subscription;
    std::unique_ptr<TransientViewHider> transientViewHider;
};

}
