/*
 * Chooses the template for a popup, switches on the popup overlay, and describes the containers,
 * definitions and factories under their type names. PopupFactory looks in the current override
 * group first and otherwise creates the popup from its own definitions.
 */
#include "Engine/UI/Screens/CanvasFactories.h"

#include "Engine/UI/Screens/Popup.h"
#include "Foundation/Describe.h"

namespace Norvex {

// A missing image counts as inactive, and so does one whose parent object is switched off.
// ShowOverlay makes no such check and needs the image to be set.
bool PopupContainer::IsActive() const { return popupOverlayImage && popupOverlayImage->Host()->IsActiveInHierarchy(); }

void PopupContainer::ShowOverlay() {
    Block();
    popupOverlayImage->SetColor(overlayColor);
    popupOverlayImage->Host()->SetActive(true);
}

AssetService::Loaded<SceneObject> PopupFactory::Create(const PopupConfig &config) {
    if (!currentGroup)
        return CreateByType(config.type);
    // The first matching entry wins, and entries without a default definition are skipped. With
    // entries for 90 and 117, type 117 loads the second entry's template. Type 5 matches neither
    // and goes to CreateByType, whose result is null if no definition has that id.
    for (const PopupOverrideDefinition &entry : currentGroup->overrideGroup) {
        if (entry.defaultPopupDefinition && entry.defaultPopupDefinition->Type() == config.type)
            return CreateFrom(Services::Asset()->Load<SceneObject>(entry.OverrideTemplate));
    }
    return CreateByType(config.type);
}

void CanvasViewContainer::Describe(TypeDescription<CanvasViewContainer> type) { type.Base<Component>(); }
void PopupContainer::Describe(TypeDescription<PopupContainer> type) {
    type.Base<Blocker>()
        .Fields<&PopupContainer::popupOverlayImage, &PopupContainer::overlayColor, &PopupContainer::fadeTime>();
}
void CanvasEffectContainer::Describe(TypeDescription<CanvasEffectContainer> type) { type.Base<Component>(); }
void CanvasDefinition::Describe(TypeDescription<CanvasDefinition> type) {
    // The data calls this field "template", which is a keyword in C++ and cannot name the member.
    type.Base<DataAsset>().Fields<&CanvasDefinition::id>().Field<&CanvasDefinition::prototype>("template");
}
void PopupDefinition::Describe(TypeDescription<PopupDefinition> type) {
    type.Base<CanvasDefinition>().Fields<&PopupDefinition::toast, &PopupDefinition::requiresConnectivity>();
}
void PopupOverrideDefinition::Describe(TypeDescription<PopupOverrideDefinition> type) {
    using Self = PopupOverrideDefinition;
    type.Fields<&Self::defaultPopupDefinition>().Field<&Self::OverrideTemplate>("overrideTemplate");
}
void PopupOverrideGroup::Describe(TypeDescription<PopupOverrideGroup> type) {
    type.Base<DataAsset>().Fields<&PopupOverrideGroup::overrideGroup>();
}
void PopupFactory::Describe(TypeDescription<PopupFactory> type) {
    type.Base<CanvasFactory<PopupContainer, PopupDefinition>>();
}

DESCRIBED_TYPE(CanvasViewContainer, "Norvex.CanvasViewContainer")
DESCRIBED_TYPE(PopupContainer, "Norvex.PopupContainer")
DESCRIBED_TYPE(CanvasEffectContainer, "Norvex.CanvasEffectContainer")
DESCRIBED_TYPE(CanvasDefinition, "Norvex.CanvasDefinition")
DESCRIBED_TYPE(PopupDefinition, "Norvex.PopupDefinition")
DESCRIBED_TYPE(PopupOverrideGroup, "Norvex.PopupOverrideGroup")
DESCRIBED_TYPE(CanvasViewFactory, "Norvex.CanvasViewFactory")
DESCRIBED_TYPE(PopupFactory, "Norvex.PopupFactory")
DESCRIBED_TYPE(CanvasEffectFactory, "Norvex.CanvasEffectFactory")

}
