/*
 * Opens and closes two popups that show a stamp card in a slot, one for the dealt card and one for
 * the explanation. Display lets the base popup open first and then refreshes the slot, and Close
 * hides the slot again. The info popup also drives an animator, with one trigger to play the stamp
 * and another to put it back.
 */
#include "Game/LiveEvents/StampCard/StampCardEventPopups.h"

#include "Game/LiveEvents/StampCard/StampCardEventGemConstants.h"
#include "Game/LiveEvents/StampCard/StampCardEventGemModel.h"
#include "Game/UI/Binding/ModelBindableObjectManager.h"

#include "Foundation/Describe.h"
#include "Hostside/Animation/Animator.h"

namespace Tarrowby {

void StampCardEventFTUEPopup::Display() {
    if (auto *card = dynamic_cast<StampCardEventGemModel *>(Model()))
        card->CanShowFTUEScreen();
    BasePopup::Display();
    stampCardManager->RefreshObjectLayout();
}
void StampCardEventFTUEPopup::Close() {
    BasePopup::Close();
    stampCardManager->HideObjectLayout();
}

void StampCardEventInfoPopup::Display() {
    BasePopup::Display();
    stampAnimator->SetTrigger(StampCardEventGemConstants::STAMP_TRIGGER);
    stampCardManager->RefreshObjectLayout();
}
void StampCardEventInfoPopup::Close() {
    // Set before the base class closes the popup, so that the next Display starts from the reset
    // pose.
    stampAnimator->SetTrigger(StampCardEventGemConstants::RESET_TRIGGER);
    stampCardManager->HideObjectLayout();
    BasePopup::Close();
}

void StampCardEventFTUEPopup::Describe(TypeDescription<StampCardEventFTUEPopup> type) {
    type.Base<BasePopup>().Fields<&StampCardEventFTUEPopup::stampCardManager>();
}
void StampCardEventInfoPopup::Describe(TypeDescription<StampCardEventInfoPopup> type) {
    type.Base<BasePopup>()
        .Fields<&StampCardEventInfoPopup::stampCardManager, &StampCardEventInfoPopup::stampAnimator>();
}
DESCRIBED_TYPE(StampCardEventFTUEPopup, "Tarrowby.StampCardEventFTUEPopup")
DESCRIBED_TYPE(StampCardEventInfoPopup, "Tarrowby.StampCardEventInfoPopup")
DESCRIBED_EVENT_POPUP(StampCardEventFTUEPopupConfig)
DESCRIBED_EVENT_POPUP(StampCardEventInfoPopupConfig)

}
