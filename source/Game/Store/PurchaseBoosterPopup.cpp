/*
 * Sells one booster for coins in a popup, at a lower price during a happy hour. Setup picks the
 * data set for the booster, and RefreshDataBinding puts the current catalogue item into soldItem,
 * which supplies both the price shown and the id bought. Affirmative refreshes that item and then
 * starts the purchase. If coins are missing, OnInsufficientFunds prepares the store visit and
 * leaves an action there that tries the purchase again afterwards.
 */
#include "Game/Store/PurchaseBoosterPopup.h"

#include "Game/Configuration/Constants/StoreConstants.h"
#include "Game/Events/BoosterEvents.h"
#include "Game/Events/StoreEvents.h"
#include "Game/LiveEvents/HappyHour/IHappyHourHelper.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/LevelUtil.h"
#include "Game/Player/User.h"
#include "Game/Store/IPurchaseService.h"
#include "Game/Store/StoreContent.h"
#include "Game/UI/Text/LabelTextUtility.h"

#include "Engine/Services/EventService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// --- What the popup shows ---

bool PurchaseBoosterPopup::Setup() {
    boosterName = Config().BoosterName();
    // Cleared so that a booster without a data set can't be sold with the one from an earlier
    // Setup: FindStoreItemId then returns an empty id.
    activeDataSet = nullptr;
    const auto sellsIt = [this](const PurchaseBoosterPopupData &data) {
        const RewardModels &rewards = data.storeItem->TypedData.Rewards;
        // Only the first reward decides which data set is shown, and the test for an empty list
        // has to come before front().
        return !rewards.empty() && rewards.front().Key == boosterName;
    };
    if (const auto data = std::ranges::find_if(popupDataList, sellsIt); data != popupDataList.end())
        RefreshDataBinding(*data);
    return true;
}

// The item as the catalogue has it now.
static std::shared_ptr<const SoftStoreItem> Listed(const SoftStoreItem &item) {
    std::shared_ptr<SoftStoreItem> listed;
    return ServiceRef<IStoreItemProvider>()->TryGetItem(item.ProductId, listed) ? listed : item.Clone();
}

void PurchaseBoosterPopup::RefreshDataBinding(const PurchaseBoosterPopupData &data) {
    const ServiceRef<IHappyHourHelper> happyHour;
    // A sale needs the helper, a happy hour item in the data and a running sale for this booster.
    // If one is missing, the regular item is sold.
    const bool isOnSale = happyHour && data.happyHourStoreItem && happyHour->IsBoosterItemOnSale(boosterName);
    // Points into popupDataList, so that list must not change while the popup uses the data set.
    activeDataSet = &data;
    soldItem = Listed((isOnSale ? data.happyHourStoreItem : data.storeItem)->TypedData);
    const bool isNewGameplay = LevelUtil::IsInLevelNewGameplay();
    LabelTextUtility::SetKey(boosterNameText, data.boosterNameText);
    // The new gameplay has its own background and description, but each falls back to the regular
    // one where the data leaves it out.
    backgroundImage->SetSprite(
        (isNewGameplay && data.newMechanicsBackgroundSprite ? data.newMechanicsBackgroundSprite : data.backgroundSprite)
            .Get());
    LabelTextUtility::SetKey(descriptionText, isNewGameplay && !data.newMechanicsDescription.empty()
                                                  ? data.newMechanicsDescription
                                                  : data.description);
    if (!soldItem->Rewards.empty())
        boosterAmountText->SetText(Format("x{0}", soldItem->Rewards.front().Quantity));
    costText->SetText(Services::Translation()->Translate("buy_coin_value", soldItem->Cost));
    saleSection->SetActive(isOnSale);
    // This is the regular item's price even during a sale. With a regular cost of 100 and a sale
    // cost of 80, costText gets 80 and this label 100.
    preSaleCostText->SetText(ToText(Listed(data.storeItem->TypedData)->Cost));
}

// --- The purchase ---

std::string PurchaseBoosterPopup::FindStoreItemId() const {
    const auto grantsIt = [this](const PurchaseBoosterPopupData &data) {
        return std::ranges::count(data.storeItem->TypedData.Rewards, boosterName, &RewardModel::Key) > 0;
    };
    return activeDataSet && std::ranges::any_of(popupDataList, grantsIt) ? soldItem->ProductId : "";
}

void PurchaseBoosterPopup::PurchaseBooster() {
    // Set before the call, since the purchase service receives the popup itself as its context.
    productId = FindStoreItemId();
    HideRewardFlow = true;
    ServiceRef<IPurchaseService>()->Purchase(*this);
}

void PurchaseBoosterPopup::Affirmative() {
    if (!IsOpen() || Hiding())
        return;
    // After a happy hour, the first tap only shows the new price.
    if (const auto shown = soldItem; activeDataSet) {
        RefreshDataBinding(*activeDataSet);
        if (soldItem->Cost != shown->Cost)
            return;
    }
    PurchaseBooster();
    BasePopup::Affirmative();
}

// A failed purchase leaves the store flow as it is. After a successful one the booster is
// announced first, and then the flow is cancelled.
void PurchaseBoosterPopup::OnComplete(bool success) {
    if (!success)
        return;
    PurchaseBoosterFromPopup event;
    event.BoosterName = boosterName;
    Services::Event()->Dispatch(event);
    if (IStoreContext *visit = Config().StoreContext())
        visit->SetCancelStoreFlow(true);
}

std::string PurchaseBoosterPopup::PlacementID() const {
    return Boosters::IsInGameBooster(boosterName) ? "in_game_boosters" : "pre_level_popup";
}

void PurchaseBoosterPopup::CloseButton() {
    // The flow is marked as cancelled before Close, so the mark is already there when the popup
    // starts to go.
    if (IStoreContext *visit = Config().StoreContext())
        visit->SetCancelStoreFlow(true);
    boosterInventoryCount = 0;
    Close();
}

// --- Coins are missing ---

// Listens for missing coins at once, since the player can tap while the popup still moves in.
void PurchaseBoosterPopup::Display() {
    BasePopup::Display();
    handlers.Add<InsufficientFundsEvent>(this, &PurchaseBoosterPopup::OnInsufficientFunds);
}

void PurchaseBoosterPopup::OnHideComplete() {
    // Removed only when the popup is fully hidden, so missing coins reported while it moves out
    // are still noticed.
    handlers.Remove();
    BasePopup::OnHideComplete();
}

int32_t PurchaseBoosterPopup::BoosterCount() const {
    const IBooster *booster = ServiceRef<User>()->GetComponent<Inventory>()->Boosters()[boosterName];
    // A booster that the inventory has no entry for counts as 0.
    return booster ? booster->Quantity() : 0;
}

// Prepares the store, which follows this popup, to sell the missing coins.
void PurchaseBoosterPopup::OnInsufficientFunds() {
    IStoreContext *visit = Config().StoreContext();
    if (!visit)
        return;
    // Remembered so that PurchaseBoosterWithContext can tell whether the player got the booster
    // during the visit.
    boosterInventoryCount = BoosterCount();
    // The target is the whole cost, not the difference: for a cost of 100 it is 100, even if the
    // player already has 30 coins.
    visit->SetTargetReward(std::make_shared<RewardModel>(std::string(Store::Currencies::COINS), soldItem->Cost));
    visit->SetEntryPoint(std::string(Store::StoreEntryPoints::COINS));
    visit->SetInsufficientFundsTargetName(boosterName);
    visit->ContextCompleteActions().push_back(Delegate(this, &PurchaseBoosterPopup::PurchaseBoosterWithContext));
}

// Buys after the visit to the store, unless the player has got the booster there or its price has changed.
void PurchaseBoosterPopup::PurchaseBoosterWithContext() {
    const IStoreContext *visit = Config().StoreContext();
    // With 2 boosters before the visit and 3 after it, 2 >= 3 fails and nothing is bought. With 2
    // still there, the purchase goes ahead if the coins were bought and the price is the same.
    if (visit && visit->TargetRewardBought() && boosterInventoryCount >= BoosterCount() &&
        !StoreContentContext::HasNewPrice(soldItem.get()))
        PurchaseBooster();
}

void PurchaseBoosterPopupConfig::Describe(TypeDescription<PurchaseBoosterPopupConfig> type) {
    type.Base<PopupConfig>();
}
void PurchaseBoosterPopup::PurchaseBoosterPopupData::Describe(TypeDescription<PurchaseBoosterPopupData> type) {
    using Self = PurchaseBoosterPopupData;
    type.Fields<&Self::storeItem, &Self::happyHourStoreItem, &Self::boosterNameText, &Self::backgroundSprite,
                &Self::newMechanicsBackgroundSprite, &Self::description, &Self::newMechanicsDescription>();
}
void PurchaseBoosterPopup::Describe(TypeDescription<PurchaseBoosterPopup> type) {
    using Self = PurchaseBoosterPopup;
    type.Base<BasePopup>()
        .Fields<&Self::popupDataList, &Self::boosterNameText, &Self::boosterAmountText, &Self::descriptionText,
                &Self::costText, &Self::preSaleCostText, &Self::backgroundImage, &Self::saleSection>()
        .Methods<&Self::CloseButton>();
}
DESCRIBED_TYPE(PurchaseBoosterPopupConfig, "Tarrowby.PurchaseBoosterPopupConfig")
DESCRIBED_TYPE(PurchaseBoosterPopup, "Tarrowby.PurchaseBoosterPopup")

}
