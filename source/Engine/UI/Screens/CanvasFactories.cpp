#include "Engine/UI/Screens/CanvasFactories.h"

#include "Foundation/Describe.h"

namespace Norvex {

void CanvasViewContainer::Describe(TypeDescription<CanvasViewContainer> type) { type.Base<Component>(); }
void PopupContainer::Describe(TypeDescription<PopupContainer> type) { type.Base<Component>(); }
void CanvasEffectContainer::Describe(TypeDescription<CanvasEffectContainer> type) { type.Base<Component>(); }
void CanvasDefinition::Describe(TypeDescription<CanvasDefinition> type) {
    type.Base<DataAsset>().Field<&CanvasDefinition::id>("id").Field<&CanvasDefinition::prototype>("template");
}
void PopupDefinition::Describe(TypeDescription<PopupDefinition> type) {
    type.Base<CanvasDefinition>().Field<&PopupDefinition::toast>("toast");
}

DESCRIBED_TYPE(CanvasViewContainer, "Norvex.CanvasViewContainer")
DESCRIBED_TYPE(PopupContainer, "Norvex.PopupContainer")
DESCRIBED_TYPE(CanvasEffectContainer, "Norvex.CanvasEffectContainer")
DESCRIBED_TYPE(CanvasDefinition, "Norvex.CanvasDefinition")
DESCRIBED_TYPE(PopupDefinition, "Norvex.PopupDefinition")
DESCRIBED_TYPE(CanvasViewFactory, "Norvex.CanvasViewFactory")
DESCRIBED_TYPE(PopupFactory, "Norvex.PopupFactory")
DESCRIBED_TYPE(CanvasEffectFactory, "Norvex.CanvasEffectFactory")

}
