#pragma once

#include "Game/FomoBox/FomoBoxSlots.h"

#include "Engine/Services/BusHandlers.h"
#include "Engine/UI/Binding/ModelBindableObject.h"

namespace Tarrowby {

// On the map: the player's boxes, with a pip while one waits for its time to be started.
class FomoBoxHUDTray final : public Norvex::AbstractModelBindableObject<IFomoBoxService> {
public:
    // A tap may cut short whatever the map is showing.
    static bool BadgeSkipEnabled();

    void Activate() override;
    void Deactivate() override;
    // For its button.
    void OnButtonClicked();

    static void Describe(TypeDescription<FomoBoxHUDTray> type);

protected:
    void OnStart() override { SetupUI(); }

private:
    void SetupUI();
    void ShowPopup();

    Ref<SceneObject> pip;
    std::vector<Ref<FomoBoxSmallSlot>> smallSlots;
    Norvex::BusHandlers handlers;
};

}
