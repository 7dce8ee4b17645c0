/*
 * Shows the price, the value and up to three airships of the paid track, and carries one purchase
 * through to its answer. Setup takes the model, fills the texts and pictures once, then follows
 * the second ticker and the model's purchase event; OnHideComplete undoes both. PurchasePremium
 * raises a flag that blocks a second purchase and holds Close back, and OnPurchaseComplete lowers
 * it. The model may go while the popup is open, so OnSecond, Close and OnHideComplete test it
 * before use.
 */
#include "Game/LiveEvents/IslandPass/BattlePassPremiumPurchasePopup.h"

#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/EventKit/Quests/PaidSeasons.h"
#include "Game/LiveEvents/AirshipChase/AirshipChaseAssets.h"
#include "Game/LiveEvents/IslandPass/BattlePassMainQuestModel.h"
#include "Game/Store/IPurchaseService.h"
#include "Game/UI/Text/PriceText.h"

#include "Engine/Services/SecondTicker.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/AddOnce.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

bool BattlePassPremiumPurchasePopup::Setup() {
    if (!BasePopup::Setup())
        return false;
    battlePassModel = dynamic_cast<BattlePassMainQuestModel *>(Model());
    if (!battlePassModel || !battlePassModel->HasQuestConfig())
        return false;
    // A popup that is set up again must not start out blocked by an earlier purchase.
    premiumPurchaseInProgress = false;
    SetupPremiumInfo();
    SetupAirship();
    SecondTicker::Follow({this, &BattlePassPremiumPurchasePopup::OnSecond});
    // Fills in the time and the button's state at once instead of at the first tick.
    OnSecond();
    AddOnce(battlePassModel->onPurchaseComplete, {this, &BattlePassPremiumPurchasePopup::OnPurchaseComplete});
    battlePassModel->SetPPLastShownTimestamp();
    return true;
}

void BattlePassPremiumPurchasePopup::SetupPremiumInfo() {
    std::shared_ptr<HardStoreItem> item;
    // If the store item isn't found, the label keeps the text it has.
    if (HardPurchasableItemUiAccessor::TryGetHardPurchasableItem(battlePassModel->ProductId(), item))
        PriceText::Show(*buyButtonText, *item, PURCHASE_BUTTON_TEXT_KEY);
    upToXTimesText->SetText(
        Services::Translation()->Translate(UP_TO_X_TIMES_VALUE_KEY, ToText(battlePassModel->premiumValue(), "F1")));
}

void BattlePassPremiumPurchasePopup::SetupAirship() {
    const std::vector<std::string> ids = battlePassModel->GetFirstThreeAirshipRewardIds();
    if (ids.empty())
        return;
    // With two ids, for example, only the double container is shown, and the ids go to its two
    // images in order.
    singleAirshipContainer->SetActive(ids.size() == 1);
    doubleAirshipContainer->SetActive(ids.size() == 2);
    tripleAirshipContainer->SetActive(ids.size() == 3);
    airshipOverlay->SetActive(true);
    if (ids.size() == 1)
        LoadAirshipSprites(ids, {&singleAirshipImage});
    else if (ids.size() == 2)
        LoadAirshipSprites(ids, {&doubleAirshipImage1, &doubleAirshipImage2});
    else
        LoadAirshipSprites(ids, {&tripleAirshipImage1, &tripleAirshipImage2, &tripleAirshipImage3});
}
// Pairs ids and images by position. The ids aren't counted here, so callers must pass at least as
// many as there are images.
void BattlePassPremiumPurchasePopup::LoadAirshipSprites(const std::vector<std::string> &airshipIds,
                                                        std::initializer_list<WeakReferenceImage *> images) {
    auto id = airshipIds.begin();
    for (WeakReferenceImage *image : images)
        image->LoadAndSetSprite(airshipSpriteTable->GetSpriteWeakReference(*id++));
}

void BattlePassPremiumPurchasePopup::OnSecond() {
    if (!battlePassModel)
        return;
    if (infoTimerText_premium)
        infoTimerText_premium->SetText(
            TimeFormat::MillisecondsToStdHumanReadableWithEnded(battlePassModel->TimeLeft()));
    // The button is reached through its label. Set on each tick, so it goes dead if the sale ends
    // while the popup is open.
    if (Button *const buy = buyButtonText->GetComponentInParent<Button>())
        buy->SetInteractable(battlePassModel->IsForSale());
}

// --- The purchase ---

void BattlePassPremiumPurchasePopup::PurchasePremium() {
    if (premiumPurchaseInProgress || !battlePassModel)
        return;
    // Raised before the call, so that an answer that comes within Purchase lowers it for good.
    premiumPurchaseInProgress = true;
    battlePassModel->Purchase();
}
void BattlePassPremiumPurchasePopup::OnPurchaseComplete(bool success) {
    // Must come before Close, which does nothing while the flag is raised and the model exists. A
    // failure with nothing waiting leaves the popup open, ready for another try.
    premiumPurchaseInProgress = false;
    if (success || PaidSeasons::IsWaiting(battlePassModel->Id()))
        Close();
}

void BattlePassPremiumPurchasePopup::Close() {
    // Stays open until the store has answered. Once the season has left the calendar, no answer comes any more.
    if (premiumPurchaseInProgress && battlePassModel)
        return;
    if (battlePassModel)
        battlePassModel->DoRefreshBadge();
    BasePopup::Close();
}
// The delegates name the same object and methods as in Setup, so that they match what was added
// there.
void BattlePassPremiumPurchasePopup::OnHideComplete() {
    SecondTicker::Leave({this, &BattlePassPremiumPurchasePopup::OnSecond});
    if (battlePassModel)
        battlePassModel->onPurchaseComplete.Remove({this, &BattlePassPremiumPurchasePopup::OnPurchaseComplete});
    BasePopup::OnHideComplete();
}

// --- For analytics ---

std::string BattlePassPremiumPurchasePopup::GetPopupCd(std::string_view) const {
    // The key is ignored. With a model, its track type follows the name after an underscore.
    const std::string name = "PastryPass_PremiumPurchaseScreen";
    return battlePassModel ? name + "_" + battlePassModel->AnalyticsTrackType() : name;
}
Value BattlePassPremiumPurchasePopup::GetStoreItems() const {
    return List{Dictionary{{"sku", battlePassModel ? battlePassModel->ProductId() : ""}}};
}

void BattlePassPremiumPurchasePopup::Describe(TypeDescription<BattlePassPremiumPurchasePopup> type) {
    using Self = BattlePassPremiumPurchasePopup;
    type.Base<BasePopup>()
        .Fields<&Self::buyButtonText, &Self::infoTimerText_premium, &Self::upToXTimesText,
                &Self::singleAirshipContainer, &Self::doubleAirshipContainer, &Self::tripleAirshipContainer,
                &Self::singleAirshipImage, &Self::doubleAirshipImage1, &Self::doubleAirshipImage2,
                &Self::tripleAirshipImage1, &Self::tripleAirshipImage2, &Self::tripleAirshipImage3,
                &Self::airshipSpriteTable, &Self::airshipOverlay>()
        .Methods<&Self::PurchasePremium>();
}
DESCRIBED_TYPE(BattlePassPremiumPurchasePopup, "Tarrowby.BattlePassPremiumPurchasePopup")

}
