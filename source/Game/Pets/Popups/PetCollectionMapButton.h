#pragma once

#include "Game/Pets/Popups/PetCollectionDoor.h"

#include "Engine/Services/BusHandlers.h"
#include "Engine/UI/Binding/ComponentBinder.h"

namespace Norvex {
class CanvasView;
}

namespace Tarrowby {

struct PetNewWearableStateChange;

// Opens the collection of pets from the map. Visible once the player has a pet and pets may be dressed. It carries a
// mark while there are new clothes.
class PetCollectionMapButton final : public Norvex::AbstractBindableComponent {
public:
    void Bind() override;
    void Unbind() override;
    // Called by the button, as designers have wired it.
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
    // The mark for new clothes.
    Ref<SceneObject> notificationObject;

    PetCollectionDoor collection;
    Norvex::BusHandlers handlers;
};

}
