/*
 * Shows one airship's model for an index into the shared list. A new index sets the key and
 * requests the model, which is accepted on arrival only if the key still matches. Its images are
 * then greyed if the airship can't be selected.
 */
#include "Game/Airships/AirshipVirtualCarouselItemContainer.h"

#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Drawing/Material.h"
#include "Hostside/Scene/Transform.h"

namespace Tarrowby {

// Looked up at each call, so it turns null once the page clears the list, even if the index stays.
const AirshipVirtualCarouselItemContainer::DataModel *AirshipVirtualCarouselItemContainer::Model() const {
    return models && dataIndex >= 0 && dataIndex < std::ssize(*models) ? &(*models)[size_t(dataIndex)] : nullptr;
}

void AirshipVirtualCarouselItemContainer::SetDataIndex(int index) {
    // The same index doesn't reload the model, but the list may have changed whether it is
    // interactable.
    if (index == dataIndex)
        return CheckInteractive();
    dataIndex = index;
    airshipKey = Model() ? Model()->airship->AirshipKey() : "";
    // For a valid index the old model stays visible until the new one arrives.
    if (airshipKey.empty())
        SetContent(nullptr);
    Bind();
}

void AirshipVirtualCarouselItemContainer::Bind() {
    if (!airshipKey.empty())
        Norvex::ServiceRef<IAirshipService>()->InstantiateAirship(
            airshipKey, Delegate(this, &AirshipVirtualCarouselItemContainer::HandleAirshipInstantiatedIntoContainer),
            *GetTransform());
}

// Keeps the index and the key, so a later Bind() requests the same airship.
void AirshipVirtualCarouselItemContainer::Unbind() {
    if (!airship)
        return;
    airship->SetActive(false);
    Destroy(std::exchange(airship, nullptr).Get());
}

void AirshipVirtualCarouselItemContainer::HandleAirshipInstantiatedIntoContainer(const std::string &key,
                                                                                 SceneObject &view) {
    // The item shows another airship by now, so this model is dropped.
    if (key != airshipKey)
        return Destroy(&view);
    // Must come before CheckInteractive(), since it resets the state to coloured.
    SetContent(&view);
    CheckInteractive();
}

void AirshipVirtualCarouselItemContainer::SetContent(SceneObject *newContent) {
    // Without this check, setting the same object again would destroy it.
    if (newContent == airship.Get())
        return;
    if (airship)
        Destroy(airship.Get());
    airship = newContent;
    // A new airship still has its colours. CheckInteractive turns it grey if needed.
    isInteractable = true;
    if (!airship)
        return;
    airship->GetTransform()->SetParent(GetTransform(), false);
    airship->GetTransform()->SetLocalPosition({});
}

void AirshipVirtualCarouselItemContainer::CheckInteractive() {
    const bool wanted = !Model() || Model()->interactable;
    if (!airship || wanted == isInteractable)
        return;
    isInteractable = wanted;
    // Without a material of its own, an image goes back to the default one and so to its colours.
    for (Image *image : airship->GetComponentsInChildren<Image>())
        image->SetSharedMaterial(wanted ? nullptr : gray.Get());
}

void AirshipVirtualCarouselItemContainer::Describe(TypeDescription<AirshipVirtualCarouselItemContainer> type) {
    type.Base<CarouselItemContainer>().Fields<&AirshipVirtualCarouselItemContainer::gray>();
}
DESCRIBED_TYPE(AirshipVirtualCarouselItemContainer, "Tarrowby.AirshipVirtualCarouselItemContainer")

}
