#pragma once

#include "Game/Pets/Popups/PetCollectionDoor.h"

#include "Engine/Services/BusHandlers.h"
#include "Engine/UI/Binding/ComponentBinder.h"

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

    Ref<Norvex::CanvasView> collectionButtonView;
    // The mark.
    Ref<SceneObject> notificationObject;

    PetCollectionDoor collection;
    Norvex::BusHandlers handlers;
};

}
