#pragma once

#include "Engine/UI/Binding/Bindings.h"
#include "Engine/UI/Views/AnimatorViewParameter.h"
#include "Engine/UI/Views/View.h"

#include <memory>

namespace Norvex {

class TransientViewHider;

// Calls back once when the animator leaves its state.
class StateExitBehavior : public AnimatorBehaviour {
public:
    OneShotAction<> onExit;
    static void Describe(TypeDescription<StateExitBehavior> type);

private:
    void OnStateExited(Animator &animator, const AnimatorStateInfo &state) override { onExit.Invoke(); }
};
// Marks the state in which an AnimatorView appears. HideStateExitBehavior marks the state in which it disappears.
class ShowStateExitBehavior : public StateExitBehavior {
public:
    static void Describe(TypeDescription<ShowStateExitBehavior> type);
};
class HideStateExitBehavior final : public StateExitBehavior {
public:
    static void Describe(TypeDescription<HideStateExitBehavior> type);
};

// A view that its animator shows and hides, with the triggers "Show" and "Hide". It reports that it is shown when the
// animator leaves the state with the ShowStateExitBehavior; likewise for hiding:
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
    // Sets the parameter on the animator. Null resets the animator.
    void SetParameter(const AnimatorViewParameter *parameter);
    void Apply(const AnimatorViewParameter &parameter) { SetParameter(&parameter); }
    void Reset() { SetParameter(nullptr); }

    OneShotAction<> &OnShown() override;
    OneShotAction<> &OnHidden() override;

    static void Describe(TypeDescription<AnimatorView> type);

protected:
    void OnCreated() override;
    void OnDestroyed() override;
    // Starts the show animation. Doesn't activate the object.
    void DoShow() override;
    // Starts the hide animation. After it, particles and trails fade out.
    void DoHide() override;

private:
    void HideTransientViews();

    // Passes this view the parameters to set on its animator; may be null.
    Ref<AnimatorViewParameterEventBinding> eventBinding;
    Connection subscription;
    std::unique_ptr<TransientViewHider> transientViewHider;
};

}
