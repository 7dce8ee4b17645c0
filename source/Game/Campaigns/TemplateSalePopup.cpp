/*
 * Fills the popup from the sale in its config, counts down the time and passes the player's clicks
 * on to the sale. Setup runs at each showing and has to undo what the last one left behind, since
 * the popup is reused. A click on the purchase button locks it and listens to the store until
 * success, failure or a pending payment is reported. Cancelling sets a flag, and only when the
 * popup is hidden does that flag let the game go on.
 */
#include "Game/Campaigns/TemplateSalePopup.h"

#include "Game/Accounts/IAgeGateService.h"
#include "Game/Campaigns/TemplateSaleAction.h"
#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/UI/Sprites/ISpriteService.h"
#include "Game/UI/Text/PriceText.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/Store/StoreFrontEvents.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Text.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {

using namespace Norvex;

static void Write(const Ref<Label> &label, const std::string &text) {
    if (label)
        label->SetText(text);
}

// Accepts colours with or without "#" and with a stray ";": "#ff0000;" is trimmed to "ff0000" and
// parsed as "#ff0000". With a digit count other than 3, 6 or 8, as for an empty text, the image
// keeps its colour.
static void Paint(const Ref<Image> &image, const std::string &hexadecimal) {
    const std::string digits(Trim(hexadecimal, "#;"));
    const bool isKnown = digits.size() == 3 || digits.size() == 6 || digits.size() == 8;
    if (const auto color = isKnown ? Color::TryParse("#" + digits) : std::nullopt; image && color)
        image->SetColor(*color);
}

bool TemplateSalePopupConfig::Valid() const { return !IAgeGateService::IsKnownToBeUnderAge(); }

bool TemplateSalePopup::Setup() {
    // The last showing may have ended with the button locked, by a purchase or by the sale's end.
    // SetupTimer below locks it again if this sale has ended.
    purchaseButton->SetInteractable(true);
    templateSaleAction = Config().TemplateSaleAction;
    cancelButtonClicked = false;
    if (!templateSaleAction)
        return false;
    // Set before the rewards are bound, and cleared again in Close.
    HardStoreItem::timeWhichAllElementsAreBound.Get() = DateTimeUtil::GetUnixTime();
    SetupRewards();
    SetupTexts();
    SetupTimer();
    SetupColors();
    SetupPictures();
    return true;
}

void TemplateSalePopup::SetupTexts() {
    const auto translation = Services::Translation();
    const TemplateSaleAction &sale = *templateSaleAction;
    if (price)
        PriceText::Show(*price, sale.StorekitSku(),
                        ServiceRef<IStoreItemProvider>()->GetLocalizedPriceStringForSKU(sale.StorekitSku()));
    Write(title, translation->Translate(sale.PopupTitle()));
    Write(subtext, translation->Translate(sale.PopupSubtext()));
    const std::string badgeKey = sale.PopupBadgeText();
    // A badge text that is a number becomes a discount, so "30" shows as "-30%". Anything else is
    // taken as a translation key.
    const auto percentage = TryConvert<int32_t>(Value(badgeKey));
    Write(badgeText, percentage ? Format("-{0}%", *percentage) : translation->Translate(badgeKey));
    if (!purchaseAvailabilityText)
        return;
    // A limit of 0 or less hides the line. Otherwise the text gets the remaining count first and
    // the limit second.
    const int32_t limit = sale.GetPurchaseCountLimit();
    purchaseAvailabilityText->Host()->SetActive(limit > 0);
    if (limit > 0)
        Write(purchaseAvailabilityText,
              translation->Translate(availableLocKey, sale.GetPurchaseCountRemaining(), limit));
}

void TemplateSalePopup::SetupRewards() {
    std::shared_ptr<HardStoreItem> item;
    if (!templateSaleAction->TryGetTemplateSaleHardStoreItem(item))
        return;
    // Clears all slots first, as an earlier sale may have filled more of them than this one does.
    for (const Ref<SceneObject> &container : rewardContainers)
        container->SetActive(false);
    for (const Ref<RewardItem> &slot : rewardItems)
        slot->Host()->SetActive(false);
    // The shortest list decides: 5 rewards with 4 items and 3 containers show 3, and the rest are
    // left out. This keeps the index valid for all three lists.
    const size_t shown = std::min({item->Rewards.size(), rewardItems.size(), rewardContainers.size()});
    for (size_t i = 0; i < shown; ++i) {
        const RewardModel &reward = item->Rewards[i];
        rewardContainers[i]->SetActive(true);
        rewardItems[i]->Host()->SetActive(true);
        rewardItems[i]->SetupAndAutoDetectRewardType(reward);
        rewardItems[i]->UpdateView(true, RewardHolderView::RewardTextFormat::GenericRewardToolTipRewardTable);
        const bool isHighlighted = reward.Key == templateSaleAction->HighlightReward();
        // The list of bursts may be shorter than the slots, so a highlighted reward beyond its end
        // is shown without one.
        if (!isHighlighted || i >= rewardStarBurst.size())
            continue;
        // A reused popup already has the burst from its last showing.
        Transform &place = *rewardStarBurst[i]->Host()->GetTransform()->Parent();
        // The burst itself is one child of this place, so a count of 1 means that the effect has
        // not been added yet.
        if (rewardStarBurstVfx && place.ChildCount() <= 1)
            Instantiate(rewardStarBurstVfx, &place);
        rewardStarBurst[i]->SetEnabled(true);
    }
}

void TemplateSalePopup::SetupColors() const {
    Paint(badge, templateSaleAction->PopupBadgeColor());
    Paint(banner, templateSaleAction->PopupBannerColor());
    Paint(border, templateSaleAction->PopupBorderColor());
    Paint(background, templateSaleAction->PopupBackgroundColor());
}

void TemplateSalePopup::SetupPictures() {
    const ServiceRef<ISpriteService> sprites;
    const std::pair<Ref<Image>, std::string> pictures[] = {
        {character, templateSaleAction->PopupCharacter()},
        {characterBackground, templateSaleAction->PopupBackgroundImg()},
    };
    for (const auto &[image, key] : pictures) {
        // An empty key, or one for which no loading starts, leaves the picture as it is.
        if (const auto loading = key.empty() ? nullptr : sprites->TryLoadSprite(key, false))
            ImageExtensions::SafeSetSpriteFuture(image.Get(), loading);
    }
}

// --- The time left ---

void TemplateSalePopup::SetupTimer() {
    if (timerParentObj)
        timerParentObj->SetActive(templateSaleAction->GetTimeRemaining() > 0);
    // Followed before the first update, because that update leaves the tick if the sale has
    // already ended. In the reverse order the tick would go on after the end.
    SecondTicker::Follow({this, &TemplateSalePopup::UpdateBadgeTimer});
    UpdateBadgeTimer();
}

void TemplateSalePopup::UpdateBadgeTimer() {
    Write(timer, TimeFormat::MillisecondsToStdHumanReadableWithEnded(templateSaleAction->GetTimeRemaining()));
    if (!templateSaleAction->HasEnded())
        return;
    SecondTicker::Leave({this, &TemplateSalePopup::UpdateBadgeTimer});
    // Reads the sale's texts anew, including the number of purchases left, before the button is
    // locked for good.
    SetupTexts();
    purchaseButton->SetInteractable(false);
}

// --- Closing ---

void TemplateSalePopup::Close() {
    // A second call does nothing, so the shared time is not cleared and the base class not closed
    // twice.
    if (!IsOpen())
        return;
    HardStoreItem::timeWhichAllElementsAreBound.Get().reset();
    ListenToStore(false);
    SecondTicker::Leave({this, &TemplateSalePopup::UpdateBadgeTimer});
    BasePopup::Close();
}

void TemplateSalePopup::OnHideComplete() {
    // Both values are read before the base call, so nothing it does to this popup's fields can
    // change the decision below.
    const std::shared_ptr<TemplateSaleAction> sale = templateSaleAction;
    const bool wasCancelled = cancelButtonClicked;
    BasePopup::OnHideComplete();
    // Only a cancelled popup continues the game from here. The callback comes after hiding, so
    // whatever the game opens next does not meet this popup.
    if (wasCancelled && sale)
        sale->FireOnTriggerFlowComplete();
}

void TemplateSalePopup::OnCancelButtonClicked() {
    if (!xButtonTransform || !templateSaleAction)
        return;
    templateSaleAction->OnCancelledButtonClicked(xButtonTransform->Host()->Name());
    // Must be set before Close, as OnHideComplete reads it. The Android back button takes this
    // path too.
    cancelButtonClicked = true;
    Close();
}

// --- The purchase ---

void TemplateSalePopup::ListenToStore(bool listens) {
    // Removing first means that repeated calls never register a handler twice.
    handlers.Remove();
    if (!listens)
        return;
    handlers.Add<PurchaseSuccessEvent>(this, &TemplateSalePopup::OnTemplateSalePurchaseSuccessEvent);
    handlers.Add<PurchasePendingEvent>(this, &TemplateSalePopup::OnPurchasePending);
    handlers.Add<PurchaseFailureEvent>(this, &TemplateSalePopup::OnPurchaseFailed);
    handlers.Add<UninitializedStorePurchaseEvent>(this, &TemplateSalePopup::OnTemplateSalePurchaseFailureEvent);
}

void TemplateSalePopup::OnPurchaseButtonClicked() {
    if (!purchaseButtonTransform || !purchaseButton->IsInteractable() || !templateSaleAction)
        return;
    // Listening and locking come before the sale is told. If the store answers during that call,
    // the answer is heard, and a failure can unlock the button without being overruled afterwards.
    ListenToStore(true);
    purchaseButton->SetInteractable(false);
    templateSaleAction->OnPurchaseButtonClicked(purchaseButtonTransform->Host()->Name());
}

void TemplateSalePopup::OnTemplateSalePurchaseSuccessEvent(PurchaseSuccessEvent &event) {
    // Other items may be bought meanwhile, so the SKU is compared. The button stays locked after a
    // success.
    if (event.storeItem && event.storeItem->Sku == templateSaleAction->StorekitSku())
        ListenToStore(false);
}

void TemplateSalePopup::OnPurchasePending(PurchasePendingEvent &event) {
    // An event without a SKU is taken to be about this sale. A pending payment is handled like a
    // failure: the button is released and the popup no longer waits.
    if (event.productSku.empty() || event.productSku == templateSaleAction->StorekitSku())
        OnTemplateSalePurchaseFailureEvent();
}

void TemplateSalePopup::OnPurchaseFailed(PurchaseFailureEvent &event) {
    if (event.productSku.empty() || event.productSku == templateSaleAction->StorekitSku())
        OnTemplateSalePurchaseFailureEvent();
}

void TemplateSalePopup::OnTemplateSalePurchaseFailureEvent() {
    ListenToStore(false);
    // A sale that ran out during the payment keeps its button locked.
    purchaseButton->SetInteractable(!templateSaleAction->HasEnded());
}

void TemplateSalePopupConfig::Describe(TypeDescription<TemplateSalePopupConfig> type) { type.Base<PopupConfig>(); }
DESCRIBED_TYPE(TemplateSalePopupConfig, "Tarrowby.TemplateSalePopupConfig")
void BrokenGlassTemplateSalePopupConfig::Describe(TypeDescription<BrokenGlassTemplateSalePopupConfig> type) {
    type.Base<TemplateSalePopupConfig>();
}
DESCRIBED_TYPE(BrokenGlassTemplateSalePopupConfig, "Tarrowby.BrokenGlassTemplateSalePopupConfig")

void TemplateSalePopup::Describe(TypeDescription<TemplateSalePopup> type) {
    using Self = TemplateSalePopup;
    // The sale, the cancel flag and the handlers are not listed: they belong to a single showing
    // and are set in code.
    type.Base<BasePopup>()
        .Fields<&Self::title, &Self::subtext, &Self::price, &Self::badgeText, &Self::purchaseAvailabilityText,
                &Self::timer, &Self::badge, &Self::banner, &Self::border, &Self::background, &Self::character,
                &Self::characterBackground, &Self::timerParentObj, &Self::purchaseButtonTransform,
                &Self::xButtonTransform, &Self::purchaseButton, &Self::rewardContainers, &Self::rewardItems,
                &Self::rewardStarBurst, &Self::rewardStarBurstVfx, &Self::availableLocKey>()
        .Methods<&Self::OnCancelButtonClicked, &Self::OnPurchaseButtonClicked>();
}
DESCRIBED_TYPE(TemplateSalePopup, "Tarrowby.TemplateSalePopup")

}
