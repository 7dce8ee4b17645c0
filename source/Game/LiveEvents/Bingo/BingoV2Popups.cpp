/*
 * Handles the start popup's way into the game and fills in the info popup's text. Both get what
 * they need from the event: the first its id, the second its points per bingo.
 */
#include "Game/LiveEvents/Bingo/BingoV2Popups.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

void BingoV2StartPopup::OnContinueButton() {
    // Queued before closing, so that the main popup is already known as the next one when this
    // popup goes.
    Services::Popup()->SetNextPopup(mainPopupConfig->InstanceFor(EventId()));
    Close();
}

bool BingoV2InfoPopup::Setup() {
    // The cast gives null for a missing model or one of another type. The text then stays as it
    // is, and the popup still opens.
    const auto *bingo = dynamic_cast<const BingoV2GemModel *>(Config().Model.Get());
    if (bingo)
        pointInfoText->SetText(Services::Translation()->Translate(pointInfoKey, bingo->RewardPointsPerBingo()));
    return true;
}

void BingoV2StartPopup::Describe(TypeDescription<BingoV2StartPopup> type) {
    type.Base<BingoV2Popup>()
        .Fields<&BingoV2StartPopup::mainPopupConfig>()
        .Methods<&BingoV2StartPopup::OnContinueButton>();
}
void BingoV2InfoPopup::Describe(TypeDescription<BingoV2InfoPopup> type) {
    type.Base<BasePopup>().Fields<&BingoV2InfoPopup::pointInfoText>();
}
DESCRIBED_TYPE(BingoV2StartPopup, "Tarrowby.BingoV2StartPopup")
DESCRIBED_TYPE(BingoV2InfoPopup, "Tarrowby.BingoV2InfoPopup")

}
