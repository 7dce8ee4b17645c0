#pragma once

#include "MatchGame/Effects/EffectorDefinition.h"
#include "MatchGame/Presentation/Views/BlockView.h"

#include "Engine/UI/Views/AnimatorView.h"
#include "Hostside/Drawing/SortingLayerName.h"

namespace MatchGame {

// What an effector shows when it is fired: its view, and what sets it going once it has been placed.
class EffectorController {
public:
    explicit EffectorController(Norvex::View &view) : view(&view) {}
    virtual ~EffectorController() = default;

    // None once it has gone.
    Norvex::View *View() const { return view.Get(); }
    // Calls back when it has done its work.
    virtual void Show(const Action &onShown) { view->Show(onShown); }
    void Dispose() {
        if (view)
            view->Discard();
    }

protected:
    const Ref<Norvex::View> view;
};

// Shows one of several templates, by the variant of the block that fires.
template <typename V>
class ViewEffectorControllerDefinition final : public EffectorControllerDefinition {
public:
    std::vector<Ref<V>> variantPrototypes;

    std::shared_ptr<EffectorController> CreateEffectorView(const EffectorPlace &place) const override;
    static void Describe(TypeDescription<ViewEffectorControllerDefinition> type) {
        type.template Base<EffectorControllerDefinition>()
            .template Field<&ViewEffectorControllerDefinition::variantPrototypes>("variantPrototypes");
    }
};

// In the template of an effector's view: where the look of a block is shown.
class BlockViewForEffectorComponent final : public Component {
public:
    Ref<Transform> parent;
    // Empty keeps that of the block's view.
    SortingLayerName sortingLayerName;
    static void Describe(TypeDescription<BlockViewForEffectorComponent> type);
};

}
