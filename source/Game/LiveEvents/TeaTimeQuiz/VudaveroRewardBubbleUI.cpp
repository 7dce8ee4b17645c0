/*
 * Shows the bubble half a second after it has been asked for and the component is active,
 * whichever comes first.
 */
#include "Game/LiveEvents/TeaTimeQuiz/VudaveroRewardBubbleUI.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void VudaveroRewardBubbleUI::Bind(bool shouldShow) {
    // A request still waiting survives a later Bind(false).
    isDue = isDue || shouldShow;
    if (IsActiveAndEnabled())
        OnEnabled();
}

void VudaveroRewardBubbleUI::OnEnabled() {
    // Reading the flag also clears it, so enabling the component again starts no second wait.
    if (std::exchange(isDue, false))
        StartRoutine(ShowLater());
}

Routine VudaveroRewardBubbleUI::ShowLater() {
    co_await WaitForSeconds(0.5f);
    if (bubbleGO)
        bubbleGO->SetActive(true);
}

void VudaveroRewardBubbleUI::Describe(TypeDescription<VudaveroRewardBubbleUI> type) {
    type.Base<Component>().Fields<&VudaveroRewardBubbleUI::bubbleGO>();
}
DESCRIBED_TYPE(VudaveroRewardBubbleUI, "Tarrowby.VudaveroRewardBubbleUI")

}
