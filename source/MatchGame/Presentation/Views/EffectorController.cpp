/*
 * Creates the view of a fired effector from the template of the block's variant and wraps it in a
 * controller that can start it. Views made of several parts get their own controller, because
 * their end is reported through onComplete and not through the callback of Show.
 */
#include "MatchGame/Presentation/Views/EffectorController.h"

#include "MatchGame/Presentation/Handlers/Handler.h"

#include "Engine/UI/Views/AnimatorComponents.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/Instantiate.h"

namespace MatchGame {

namespace {

// Shows a view of several parts, and calls back when all of them have ended.
class MultiViewEffectorController final : public EffectorController {
public:
    explicit MultiViewEffectorController(Norvex::AsyncMultiView &view) : EffectorController(view) {}

    void Show(const Action &onShown) override {
        // The callback is set before the view starts, so that it is in place even if the parts end
        // at once. The cast holds because the constructor takes nothing but an AsyncMultiView.
        static_cast<Norvex::AsyncMultiView &>(*view).onComplete.Set(onShown);
        view->Show();
    }
};

}

template <typename V>
std::shared_ptr<EffectorController>
ViewEffectorControllerDefinition<V>::CreateEffectorView(const EffectorPlace &place) const {
    const V *prototype = EntryAt(variantPrototypes, place.variantIndex);
    using Controller =
        std::conditional_t<std::same_as<V, Norvex::AsyncMultiView>, MultiViewEffectorController, EffectorController>;
    // A null template gives no controller, so callers must expect null.
    return prototype ? std::make_shared<Controller>(*Instantiate(prototype)) : nullptr;
}
DESCRIBED_TYPE(ViewEffectorControllerDefinition<Norvex::AnimatorView>,
               "MatchGame.AnimatorViewEffectorControllerDefinition")
DESCRIBED_TYPE(ViewEffectorControllerDefinition<Norvex::AsyncMultiView>,
               "MatchGame.MultiViewEffectorControllerDefinition")

void BlockViewForEffectorComponent::Describe(TypeDescription<BlockViewForEffectorComponent> type) {
    type.Base<Component>()
        .Fields<&BlockViewForEffectorComponent::parent, &BlockViewForEffectorComponent::sortingLayerName>();
}
DESCRIBED_TYPE(BlockViewForEffectorComponent, "MatchGame.BlockViewForEffectorComponent")

}
