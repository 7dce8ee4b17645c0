#include "MatchGame/Presentation/Views/EffectorController.h"

#include "MatchGame/Presentation/Handlers/Handler.h"

#include "Engine/UI/Views/AnimatorComponents.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/Instantiate.h"

namespace MatchGame {

template <typename V>
std::shared_ptr<EffectorController>
ViewEffectorControllerDefinition<V>::CreateEffectorView(const EffectorPlace &place) const {
    const V *prototype = EntryAt(variantPrototypes, place.variantIndex);
    return prototype ? std::make_shared<EffectorController>(*Instantiate(prototype)) : nullptr;
}
DESCRIBED_TYPE(ViewEffectorControllerDefinition<Norvex::AnimatorView>,
               "MatchGame.AnimatorViewEffectorControllerDefinition")
DESCRIBED_TYPE(ViewEffectorControllerDefinition<Norvex::AsyncMultiView>,
               "MatchGame.MultiViewEffectorControllerDefinition")

void BlockViewForEffectorComponent::Describe(TypeDescription<BlockViewForEffectorComponent> type) {
    type.Base<Component>()
        .Field<&BlockViewForEffectorComponent::parent>("parent")
        .Field<&BlockViewForEffectorComponent::sortingLayerName>("sortingLayerName");
}
DESCRIBED_TYPE(BlockViewForEffectorComponent, "MatchGame.BlockViewForEffectorComponent")

}
