#pragma once

#include "MatchGame/Effects/EffectorDefinition.h"
#include "MatchGame/Presentation/Views/BlockView.h"

#include "Engine/UI/Views/AnimatorView.h"
#include "Hostside/Drawing/SortingLayerName.h"

namespace MatchGame {

// Controls the view of an effector that is fired: the view is created and placed first, and then started.
class EffectorController {
public:
    explicit EffectorController(Norvex::View &view) : view(&view) {}
    virtual ~EffectorController() = default;

    // Null if the view has been destroyed.
    Norvex::View *View() const { return view.Get(); }
    // Starts the view, and calls back when it has done its work.
    virtual void Show(const Action &onShown) { view->Show(onShown); }
    void Dispose() {
        if (view)
            view->Discard();
    }

protected:
    const Ref<Norvex::View> view;
};

// Creates the view from a list of templates, one for each variant of the block that fires.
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

// A component of an effector view's template: marks where the look of a block is shown.
class BlockViewForEffectorComponent final : public Component {
public:
    Ref<Transform> parent;
    // Empty for the block view's own sorting layer.
    SortingLayerName sortingLayerName;
    static void Describe(TypeDescription<BlockViewForEffectorComponent> type);
};

}
