/*
 * Closes the social panel at a click and opens the how-to-play popup, and describes these
 * components and a third that passes on presses. Both actions reach the engine through its
 * services: one asks whether input is blocked, the other hands over a popup config that names the
 * view to show.
 */
#include "Game/UI/Controls/PointerActions.h"

#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Describe.h"
#include "Game/Map/ISocialPanel.h"
#include "Game/UI/CanvasViewType.h"

namespace Tarrowby {

void CloseSocialPanelOnBackgroundClick::OnPointerClick(PointerEvent &) {
    // With no panel set, a click does nothing. The blockade is asked at each click, so a block
    // that begins or ends while the panel is open counts at once.
    if (socialPanel && !Norvex::Services::Blockade()->IsBlocked(Norvex::BlockadeType::Input))
        socialPanel->ClosePanel();
}

void HowToPlayButton::ShowPopup() {
    const auto config = std::make_shared<Norvex::GenericPopupConfig>();
    config->type = CanvasViewType::HOW_TO_PLAY;
    Norvex::Services::Popup()->DisplayImmediate(config);
}

void OnClickForMouseDown::Describe(TypeDescription<OnClickForMouseDown> type) {
    type.Base<Component>().Fields<&OnClickForMouseDown::OnPress>();
}
void CloseSocialPanelOnBackgroundClick::Describe(TypeDescription<CloseSocialPanelOnBackgroundClick> type) {
    type.Base<Component>().Fields<&CloseSocialPanelOnBackgroundClick::socialPanel>();
}
void HowToPlayButton::Describe(TypeDescription<HowToPlayButton> type) {
    type.Base<Component>().Methods<&HowToPlayButton::ShowPopup>();
}

DESCRIBED_TYPE(OnClickForMouseDown, "Tarrowby.OnClickForMouseDown")
DESCRIBED_TYPE(CloseSocialPanelOnBackgroundClick, "Tarrowby.CloseSocialPanelOnBackgroundClick")
DESCRIBED_TYPE(HowToPlayButton, "Tarrowby.HowToPlayButton")

}
