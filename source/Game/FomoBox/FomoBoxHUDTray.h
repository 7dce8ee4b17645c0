#pragma once

#include "Game/FomoBox/FomoBoxSlots.h"

#include "Engine/Services/BusHandlers.h"
#include "Engine/UI/Binding/ModelBindableObject.h"

namespace Tarrowby {

// On the map: the player's boxes, with a pip while no box runs its timer.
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
