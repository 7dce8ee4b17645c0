#pragma once

#include "Game/FomoBox/FomoBoxSlots.h"

#include "Engine/Services/BusHandlers.h"
#include "Engine/UI/Binding/ModelBindableObject.h"

namespace Tarrowby {

// Shows the player's boxes on the map. A pip reminds him to start a box's timer if he has started none.
class FomoBoxHUDTray final : public Norvex::AbstractModelBindableObject<IFomoBoxService> {
public:
    // Whether a tap on the tray may cut short what the map is showing.
    static bool BadgeSkipEnabled();

    void Activate() override;
    void Deactivate() override;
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
