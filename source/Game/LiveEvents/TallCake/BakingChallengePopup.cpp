/*
 * Takes the player from the invitation into the challenge and describes the popup and its config
 * to the type system. A tap ends the running popup sequence first, then closes this popup, and
 * only then asks for the challenge.
 */
#include "Game/LiveEvents/TallCake/BakingChallengePopup.h"

#include "Game/Events/PopupEvents.h"
#include "Game/LiveEvents/TallCake/TierChallengeFeature.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

void BakingChallengePopup::EnterChallenge() {
    // Only the first tap counts.
    if (!IsOpen() || Hiding())
        return;
    Services::Event()->Dispatch<TerminateCurrentPopupSequence>();
    Close();
    // Looked up after Close(), so it finds whatever popup is current by then; there may be none.
    if (AbstractPopup *current = Services::Popup()->CurrentPopup())
        current->Close();
    // If the feature isn't ready, the popups are closed all the same and nothing else opens.
    if (TierChallengeFeature *challenge = TierChallengeFeature::FindReady())
        challenge->Show();
}

void BakingChallengePopupConfig::Describe(TypeDescription<BakingChallengePopupConfig> type) {
    type.Base<EventPopupConfig>()
        .Fields<&BakingChallengePopupConfig::title, &BakingChallengePopupConfig::affirmativeKey,
                &BakingChallengePopupConfig::descriptionKey, &BakingChallengePopupConfig::showTimer>();
}
void BakingChallengePopup::Describe(TypeDescription<BakingChallengePopup> type) {
    type.Base<BasePopup>().Methods<&BakingChallengePopup::EnterChallenge>();
}
DESCRIBED_EVENT_POPUP(BakingChallengePopupConfig)
DESCRIBED_TYPE(BakingChallengePopup, "Tarrowby.BakingChallengePopup")

}
