#pragma once

#include "Game/Pets/PetPopupConfigs.h"

#include "Engine/Services/BusHandlers.h"
#include "Engine/UI/Binding/ComponentBinder.h"
#include "Engine/UI/Screens/PopupWatch.h"

namespace Norvex {
class CanvasView;
}

namespace Tarrowby {

struct PetNewWearableStateChange;

// Opens the collection of pets from the map, once there is one and pets may be dressed. It carries a mark while there
// is something new to wear.
class PetCollectionMapButton final : public Norvex::AbstractBindableComponent {
public:
    void Bind() override;
    void Unbind() override;
    // As a call that designers wire.
    void OpenCollectionPopup();

    static void Describe(TypeDescription<PetCollectionMapButton> type);

protected:
    void OnCreated() override;

private:
    void UpdateViewState();
    void SetShown(bool isShown);
    void OnPetAwarded();
    void OnNewWearable(PetNewWearableStateChange &change);
    void OnPopupGone();

    Ref<Norvex::CanvasView> collectionButtonView;
    // The mark.
    Ref<SceneObject> notificationObject;

    const std::shared_ptr<PetCollectionPopupConfig> petCollectionPopupConfig =
        std::make_shared<PetCollectionPopupConfig>();
    Norvex::PopupWatch popup;
    Norvex::BusHandlers handlers;
};

}
