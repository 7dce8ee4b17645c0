/*
 * Draws the player's boxes into the slots on the map and opens their popup on a tap. SetupUI
 * rebuilds the tray from the model; start, activation and FomoBoxesUpdated all lead to it, so it
 * has to bear repeated runs. A tap goes through OnButtonClicked to ShowPopup, either directly or
 * as the callback of a skip to the map's input state.
 */
#include "Game/FomoBox/FomoBoxHUDTray.h"

#include "Game/Configuration/WendalSmallFeatureConfig.h"
#include "Game/Events/DailyEvents.h"
#include "Game/Flow/GameControllerUtils.h"
#include "Game/Flow/IGameController.h"
#include "Game/FomoBox/FomoBoxPopupConfigs.h"

#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

bool FomoBoxHUDTray::BadgeSkipEnabled() {
    return Services::Config()->Get<WendalSmallFeatureConfig>()->badgeShowSkipMapIdleAnimations;
}

void FomoBoxHUDTray::Activate() {
    AbstractModelBindableObject::Activate();
    handlers.Add<FomoBoxesUpdated>(this, &FomoBoxHUDTray::SetupUI);
    SetupUI();
}

void FomoBoxHUDTray::Deactivate() {
    AbstractModelBindableObject::Deactivate();
    // Undoes the Add in Activate, so that a later update doesn't redraw an inactive tray.
    handlers.Remove();
}

void FomoBoxHUDTray::SetupUI() {
    if (!Model)
        return;
    const std::vector<const FomoBox *> boxes = Model->OwnedBoxes();
    pip->SetActive(!boxes.empty() && !Model->CurrentBox());
    for (int32_t index = 0; index < std::ssize(smallSlots); ++index) {
        FomoBoxSmallSlot *slot = smallSlots[size_t(index)].Get();
        if (!slot)
            continue;
        slot->Initialize();
        slot->SetShowTimerIfBoxInactive(false);
        // With two boxes and four slots, slots 0 and 1 get a box, and 2 and 3 get null instead of
        // keeping an old one.
        slot->SetupWithBox(index < std::ssize(boxes) ? boxes[size_t(index)] : nullptr, index);
        index == Model->CurrentBoxIndex() ? slot->SetSelected() : slot->SetDeselected();
    }
}

void FomoBoxHUDTray::OnButtonClicked() {
    AppItemClickedEvent click;
    click.itemID = "FOMO Badge";
    Services::Event()->Dispatch(click);
    // Without the skip, a tap while input is blocked or the map is busy is dropped, not kept for
    // later.
    if (BadgeSkipEnabled())
        GameControllerUtils::SkipToWaitForInputState(Delegate(this, &FomoBoxHUDTray::ShowPopup));
    else if (!Services::Blockade()->IsBlocked(BlockadeType::Input) &&
             ServiceRef<IGameController>()->IsInState(GameControllerState::WAIT_FOR_INPUT_STATE))
        ShowPopup();
}

void FomoBoxHUDTray::ShowPopup() { Services::Popup()->DisplayImmediate(std::make_shared<FomoBoxMainPopupConfig>()); }

void FomoBoxHUDTray::Describe(TypeDescription<FomoBoxHUDTray> type) {
    type.Base<Norvex::AbstractModelBindableObject<>>()
        .Fields<&FomoBoxHUDTray::pip, &FomoBoxHUDTray::smallSlots>()
        .Methods<&FomoBoxHUDTray::OnButtonClicked>();
}
DESCRIBED_TYPE(FomoBoxHUDTray, "Tarrowby.FomoBoxHUDTray")

}
