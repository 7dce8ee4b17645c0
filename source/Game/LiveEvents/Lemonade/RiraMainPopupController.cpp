/*
 * Ties the sale's offers, countdown and animations to the life of the popup. Display sets the
 * callbacks and sets up the bundles; a purchase then creates blockadeToken, and its result
 * releases the token and, on success, ends the sale and starts the purchase animation. Once a
 * bundle reports that its rewards are complete, the drinking animation plays, and its end leads to
 * Close. Close does nothing while StoreProductInput is blocked, so the token has to be released
 * before the popup can go.
 */
#include "Game/LiveEvents/Lemonade/RiraMainPopupController.h"

#include "Game/Events/GameSpecificBlockadeType.h"
#include "Game/LiveEvents/Lemonade/RiraAnimationController.h"
#include "Game/LiveEvents/Lemonade/RiraBuyAllProductBundle.h"
#include "Game/LiveEvents/Lemonade/RiraBuyOneProductBundle.h"

#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/Services/Services.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// --- Opening and closing ---

void RiraMainPopupController::Display() {
    // Without a sale model, the popup is displayed but neither the offers nor the timer are bound.
    BasePopup::Display();
    if (Sale())
        Bind();
}

void RiraMainPopupController::Hide(Action onHideComplete) {
    BasePopup::Hide(std::move(onHideComplete));
    Unbind();
}

void RiraMainPopupController::Hide(bool questComplete) {
    if (questComplete)
        return Close();
    // Refused during a purchase, whose result the popup still has to show.
    if (blockadeToken || Hiding())
        return;
    // Keeps the player from starting a purchase while the drinks are leaving.
    offers->SetBlocksRaycasts(false);
    animationController->PlayHideAnimation(Delegate(this, &RiraMainPopupController::Close));
}

void RiraMainPopupController::Close() {
    // Asks the service and not blockadeToken, so a block of this type that was added elsewhere
    // keeps the popup open too.
    if (Services::Blockade()->IsBlocked(int(GameSpecificBlockadeType::StoreProductInput)))
        return;
    const auto group = GetComponent<CanvasGroup>();
    group->SetBlocksRaycasts(false);
    group->SetInteractable(false);
    BasePopup::Close();
}

void RiraMainPopupController::Bind() {
    using Self = RiraMainPopupController;
    // Clears what an earlier Bind left, above all the sum of the single prices, which the Setup
    // calls below build up again.
    Unbind();
    SecondTicker::Follow({this, &RiraMainPopupController::OnSecond});
    offers->SetBlocksRaycasts(true);
    // The single drinks are set up before the offer for all, because each adds its price to the
    // sum from which that offer's discount is worked out.
    for (const Ref<RiraBuyOneProductBundle> &bundle : buyOneBundles) {
        bundle->PurchaseBeginCallback = Delegate(this, &Self::OnPurchaseStarted);
        bundle->PurchaseCompleteCallback = Delegate(this, &Self::OnPurchaseOneComplete);
        bundle->RewardsCompleteCallback = Delegate(this, &Self::OnPurchaseOneRewardsComplete);
        bundle->FinalRewardAnimationCompleteCallback = Delegate(this, &Self::OnBuyOneFinalRewardAnimationComplete);
        bundle->Setup(Sale());
    }
    buyAllRiraBundle->PurchaseBeginCallback = Delegate(this, &Self::OnPurchaseStarted);
    buyAllRiraBundle->PurchaseCompleteCallback = Delegate(this, &Self::OnPurchaseAllComplete);
    buyAllRiraBundle->RewardsCompleteCallback = Delegate(this, &Self::OnPurchaseAllRewardsComplete);
    buyAllRiraBundle->Setup(Sale());
    // Has to be set before OnSecond, which reads it. With 5000 ms left it is true, and the popup
    // closes when the time runs out; with 0 left it is false, and OnSecond leaves the popup open.
    closesAtEnd = Sale()->TimeLeft() > 0;
    OnSecond();
    animationController->ResetRiraDrinks();
}

void RiraMainPopupController::Unbind() {
    SecondTicker::Leave({this, &RiraMainPopupController::OnSecond});
    for (const Ref<RiraBuyOneProductBundle> &bundle : buyOneBundles) {
        bundle->PurchaseBeginCallback = {};
        bundle->PurchaseCompleteCallback = {};
        bundle->RewardsCompleteCallback = {};
        bundle->FinalRewardAnimationCompleteCallback = {};
    }
    buyAllRiraBundle->PurchaseBeginCallback = {};
    buyAllRiraBundle->PurchaseCompleteCallback = {};
    buyAllRiraBundle->RewardsCompleteCallback = {};
    // The popup won't hear of the purchase's end any more, so its blockade ends here.
    blockadeToken.reset();
    if (Sale())
        Sale()->ResetBuyAllPrice();
}

// --- Time left ---

void RiraMainPopupController::OnSecond() {
    // The event may have been removed meanwhile.
    const int64_t left = Sale() ? Sale()->TimeLeft() : 0;
    timerText->SetText(TimeFormat::MillisecondsToStdHumanReadableWithEnded(left));
    // Stays open while something is being paid.
    const bool isOver = left < 1 || !Sale()->IsActive();
    // Without a model, left is 0, so isOver is already true before Sale()->IsActive() could be
    // called on a null pointer.
    if (isOver && closesAtEnd && !blockadeToken)
        Close();
}

// --- A purchase ---

void RiraMainPopupController::OnPurchaseStarted() {
    // Lasts until the result arrives or the popup is unbound. Until then Close, Hide(false) and
    // the end of the countdown can't close the popup.
    blockadeToken = std::make_unique<BlockadeToken>(this, int(GameSpecificBlockadeType::StoreProductInput));
    Services::Blockade()->Add(*blockadeToken);
}

void RiraMainPopupController::OnPurchaseOneComplete(bool success, RiraBuyOneProductBundle &bundle) {
    // Released on failure too, since the player must be able to try again or leave.
    blockadeToken.reset();
    if (!success)
        return;
    EndSale();
    animationController->PlayBuyOnePurchaseAnimation(bundle);
}

void RiraMainPopupController::OnPurchaseAllComplete(bool success) {
    blockadeToken.reset();
    if (!success)
        return;
    EndSale();
    animationController->PlayBuyAllAnimation();
}

// Ends the event, but keeps the popup open until the purchase has been shown.
void RiraMainPopupController::EndSale() {
    // The timer stops before the quest is completed. Otherwise the next OnSecond would find the
    // sale over and close the popup in the middle of the animation.
    SecondTicker::Leave({this, &RiraMainPopupController::OnSecond});
    offers->SetBlocksRaycasts(false);
    if (Sale())
        Sale()->CompleteQuest();
}

void RiraMainPopupController::OnPurchaseOneRewardsComplete(RiraBuyOneProductBundle &bundle) {
    // No callback is passed here, unlike for all drinks: the clip calls the bundle's
    // OnDrinkAnimationComplete, which leads to Close through FinalRewardAnimationCompleteCallback.
    animationController->PlayBuyOneDrinkAnimation(bundle);
}

void RiraMainPopupController::OnPurchaseAllRewardsComplete() {
    animationController->PlayDrinkAllAnimation(Delegate(this, &RiraMainPopupController::Close));
}

void RiraMainPopupController::Describe(TypeDescription<RiraMainPopupController> type) {
    using Self = RiraMainPopupController;
    // The cast picks the overload that takes a bool, as the name Hide alone would be ambiguous.
    type.Base<BaseEventPopup<RiraMainPopupConfig>>()
        .Fields<&Self::buyOneBundles, &Self::buyAllRiraBundle, &Self::animationController, &Self::timerText,
                &Self::offers>()
        .Method<static_cast<void (Self::*)(bool)>(&Self::Hide)>("Hide");
}
DESCRIBED_TYPE(RiraMainPopupController, "Tarrowby.RiraMainPopupController")
DESCRIBED_EVENT_POPUP(RiraMainPopupConfig)

}
