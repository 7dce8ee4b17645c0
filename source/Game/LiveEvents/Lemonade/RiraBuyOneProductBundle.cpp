/*
 * Runs the offer of one drink, from its price and rewards to the end of its drinking clip. Bind
 * fills a new purchase context from the offer at buyOneOfferIndex and adds the price to the sum
 * that the offer for all drinks is compared with. A press leads to OnPurchaseConfirmed, directly
 * or by way of a yes/no popup, and only a yes reaches Buy. OnRewardsComplete marks the drink as
 * drunk alone, which lets the end of the clip call the final callback.
 */
#include "Game/LiveEvents/Lemonade/RiraBuyOneProductBundle.h"

#include "Game/Rewards/RewardHolderView.h"
#include "Game/UI/Text/PriceText.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// Prepares the question once, and each press reuses it. Both answers go to OnPurchaseConfirmed, so
// that a no also takes the loading icon away.
RiraBuyOneProductBundle::RiraBuyOneProductBundle() {
    BasicYesNoPopupConfig &question = *areYouSurePopupConfig;
    question.type = CanvasViewType::BASIC_YES_NO;
    question.showTitleBanner = true;
    question.title = "tb_rira_title";
    question.mainText = "tb_rira_areyousure";
    question.affirmativeText = "rateapp_button_green";
    question.negativeText = "rateapp_button_red";
    question.affirmativeActions = {{this, [this] { OnPurchaseConfirmed(true); }}};
    question.SetNegativeActions({{this, [this] { OnPurchaseConfirmed(false); }}});
}

void RiraBuyOneProductBundle::Bind() {
    // Forgets a drink whose clip was still awaited, so that its late end can't call the final
    // callback after a new Bind.
    isDrunkAlone = false;
    // The index counts from 0 but the suffix from 1: with the id "rira", offer 0 gets the
    // placement ID "rira_1".
    RiraPurchaseContext &context = NewPurchaseContext(ToText(buyOneOfferIndex + 1));
    RiraQuestModel *sale = QuestModel();
    const bool isSold = sale && sale->TrySetBuyOnePurchaseContext(buyOneOfferIndex, &context) && Item();
    buyButton->SetInteractable(isSold);
    priceText->Host()->SetActive(isSold);
    if (!isSold) {
        Services::GetLogger<RiraBuyOneProductBundle>().Info("No purchasable item found for Rira buy-one offer {0}",
                                                            buyOneOfferIndex);
        return;
    }
    // Runs on each Bind, which is why the popup calls ResetBuyAllPrice between two rounds: a price
    // counted twice would make the discount for all drinks look too large.
    sale->AddToBuyAllSum(PriceText::AmountOf(*Item()));
    PriceText::Show(*priceText, *Item());
    BindRewards(context.Rewards);
    // Also ends a loading state left by an earlier purchase, since NewPurchaseContext has removed
    // the handlers that would have ended it.
    ShowLoadingIcon(false);
}

// With 3 slots and 2 rewards, the third slot is dismissed. Rewards beyond the last slot aren't
// shown.
void RiraBuyOneProductBundle::BindRewards(const RewardModels &rewards) const {
    for (size_t i = 0; i < rewardHolderViews.size(); ++i) {
        if (i >= rewards.size()) {
            rewardHolderViews[i]->Dismiss();
            continue;
        }
        rewardHolderViews[i]->Display();
        rewardHolderViews[i]->UpdateViewData(&rewards[i],
                                             RewardHolderView::RewardTextFormat::GenericRewardToolTipRewardTable, true);
    }
}

void RiraBuyOneProductBundle::ShowLoadingIcon(bool isLoading) const {
    loadingIcon->SetActive(isLoading);
    priceText->Host()->SetActive(!isLoading);
    buyButton->SetEnabled(!isLoading);
    buyButton->SetInteractable(!isLoading);
}

void RiraBuyOneProductBundle::OnPurchaseButtonPressed() {
    if (!Item())
        return;
    ShowLoadingIcon(true);
    // Without a model, or if the model doesn't want the question, the purchase begins at once. If
    // the popup can't be displayed, that counts as a no, because no answer would come to end the
    // loading state.
    if (!QuestModel() || !QuestModel()->ShowAreYouSure())
        OnPurchaseConfirmed(true);
    else if (!Services::Popup()->DisplayImmediate(areYouSurePopupConfig))
        OnPurchaseConfirmed(false);
}

void RiraBuyOneProductBundle::OnPurchaseConfirmed(bool confirmed) {
    if (confirmed)
        Buy();
    else
        ShowLoadingIcon(false);
}

void RiraBuyOneProductBundle::OnPurchaseAttempt(bool success) {
    PurchaseCompleteCallback(success, *this);
    ShowLoadingIcon(false);
}

void RiraBuyOneProductBundle::OnRewardsComplete() {
    isDrunkAlone = true;
    RewardsCompleteCallback(*this);
}

void RiraBuyOneProductBundle::OnDrinkAnimationComplete() {
    // The exchange clears the flag, so the final callback runs at most once for each
    // OnRewardsComplete, even if the clip reports its end again.
    if (std::exchange(isDrunkAlone, false))
        FinalRewardAnimationCompleteCallback();
}

Delegate<void(bool success)> RiraBuyOneProductBundle::OnComplete() const {
    return PurchaseContext() ? PurchaseContext()->onComplete : Delegate<void(bool success)>();
}

void RiraBuyOneProductBundle::Describe(TypeDescription<RiraBuyOneProductBundle> type) {
    using Self = RiraBuyOneProductBundle;
    type.Base<RiraProductBundle>()
        .Fields<&Self::buyOneOfferIndex, &Self::buyButton, &Self::rewardHolderViews, &Self::loadingIcon,
                &Self::priceText, &Self::animationComponent, &Self::hideRewardFlow, &Self::animator>()
        .Methods<&Self::OnPurchaseButtonPressed, &Self::OnDrinkAnimationComplete>();
}
DESCRIBED_TYPE(RiraBuyOneProductBundle, "Tarrowby.RiraBuyOneProductBundle")

}
