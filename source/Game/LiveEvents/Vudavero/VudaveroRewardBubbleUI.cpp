/*
 * Shows a bubble half a second after Bind asks for it, by starting a routine that waits first.
 */
#include "Game/LiveEvents/Vudavero/VudaveroRewardBubbleUI.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void VudaveroRewardBubbleUI::Bind(bool shouldShow) {
    if (shouldShow && bubbleGO)
        StartRoutine(ShowLater());
}

Routine VudaveroRewardBubbleUI::ShowLater() {
    co_await WaitForSeconds(0.5f);
    // Checked again, because the object may have gone during the wait.
    if (bubbleGO)
        bubbleGO->SetActive(true);
}

void VudaveroRewardBubbleUI::Describe(TypeDescription<VudaveroRewardBubbleUI> type) {
    type.Base<Component>().Fields<&VudaveroRewardBubbleUI::bubbleGO>();
}
DESCRIBED_TYPE(VudaveroRewardBubbleUI, "Tarrowby.VudaveroRewardBubbleUI")

}
