/*
 * Moves the popup through its states: Setup() derives the state from the model, passes it to the
 * controllers, connects their buttons and grants the gift. Claiming then shows the reward and
 * continuing leads on, both ending in Close(), which disconnects the buttons.
 */
#include "Game/Retention/LapsedUserPopup.h"

#include "Game/Achievements/AchievementValidators.h"
#include "Game/Flow/RequestPlayLevelPopupComponent.h"
#include "Game/Retention/LapsedUserAchievementModel.h"

#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

bool LapsedUserPopup::Setup() {
    auto *model = FindFirstAchievement<LapsedUserAchievementModel>();
    if (!AutoRotatingPopup::Setup() || !model)
        return false;
    hasGoneBack = false;
    // The clock is checked first, because RewardEarnedToday() depends on it. The state has to be
    // settled before GrantReward(), which would turn RewardEarned into Waiting.
    popupState = !model->IsTimeValid()        ? State::NoConnection
                 : model->RewardEarnedToday() ? State::Waiting
                                              : State::RewardEarned;
    Wire(true);
    if (popupState == State::RewardEarned)
        model->GrantReward();
    return true;
}

void LapsedUserPopup::Wire(bool wires) {
    const Action claim(this, &LapsedUserPopup::OnClaimButton);
    const Action goOn(this, &LapsedUserPopup::OnContinueButton);
    for (const Ref<LapsedUserUIController> &controller : uiControllers) {
        controller->SetState(popupState);
        // Removing before adding keeps a handler from being connected twice if Setup() runs again.
        controller->OnClaim.Remove(claim);
        controller->OnContinue.Remove(goOn);
        if (!wires)
            continue;
        controller->OnClaim.Add(claim);
        controller->OnContinue.Add(goOn);
    }
}

void LapsedUserPopup::OnClaimButton() {
    auto *model = FindFirstAchievement<LapsedUserAchievementModel>();
    if (!model)
        return Close();
    // This popup stays open until the reward flow completes, and only then closes.
    ServiceRef<IRewardFlowManager>()->ShowPopup({model->RewardSource()},
                                                {.onComplete = Action(this, &LapsedUserPopup::Close)});
}

void LapsedUserPopup::OnContinueButton() {
    if (popupState == State::Waiting)
        requestPlayLevelPopupComponent->GameControllerPlayLevel();
    Close();
}

// A second press does nothing.
void LapsedUserPopup::OnAndroidBackButton() {
    if (std::exchange(hasGoneBack, true))
        return;
    // Back acts like the visible button: it shows a gift that was granted, and while waiting it
    // offers a level.
    if (popupState == State::RewardEarned)
        OnClaimButton();
    else
        OnContinueButton();
    DispatchAndroidBackButtonEvent();
}

void LapsedUserPopup::Close() {
    Wire(false);
    AutoRotatingPopup::Close();
}

void LapsedUserPopup::Describe(TypeDescription<LapsedUserPopup> type) {
    type.Base<AutoRotatingPopup>()
        .Fields<&LapsedUserPopup::requestPlayLevelPopupComponent, &LapsedUserPopup::uiControllers>();
}
DESCRIBED_TYPE(LapsedUserPopup, "Tarrowby.LapsedUserPopup")

}
