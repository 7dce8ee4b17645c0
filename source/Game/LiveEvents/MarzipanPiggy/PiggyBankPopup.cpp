/*
 * Runs the piggy bank's popup from its opening to the purchase, along with the smaller info popup.
 * Setup finds the event's model; if coins have come in since the last showing, it first displays
 * the earlier amount and then lets the meter and the banner catch up. Until that is over,
 * awaitingAnimation holds back buying and tapping. A purchase sets awaitingPurchaseResult, which
 * keeps the popup open until EndPurchase clears it. Meanwhile a ticker refreshes the remaining
 * time and closes the popup once the event is completed.
 */
#include "Game/LiveEvents/MarzipanPiggy/PiggyBankPopup.h"

#include "Game/Accounts/IAgeGateService.h"
#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/EventKit/Popups/CloseWithEvent.h"
#include "Game/EventKit/Popups/PriceSlots.h"
#include "Game/Events/CatalogueEvents.h"
#include "Game/UI/Controls/ButtonStateController.h"
#include "Game/UI/Controls/ProgressBarWithFillAnimation.h"
#include "Game/UI/Controls/ScreenOverlays.h"
#include "Game/UI/Text/NumberTexts.h"
#include "Game/UI/Text/PriceText.h"

#include "Engine/Analytics/ClickEvents.h"
#include "Engine/LiveEvents/IQuestModelManager.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/Store/StoreFrontEvents.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/EndedText.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/LastHeardTime.h"
#include "Foundation/Text.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Canvas/CanvasGroup.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

static std::string Say(std::string_view key) { return Services::Translation()->Translate(key); }
static std::string PercentOff(int32_t percent) {
    return Services::Translation()->Translate("store_badge_percent_off", percent);
}

// --- What both popups share ---

template <typename TConfig>
void PiggyBankPopupBase<TConfig>::FindModel() {
    // An empty ID means the first piggy bank event; otherwise the event with that ID must be a
    // piggy bank, or the model stays null, as it does without a quest manager.
    const ServiceRef<IQuestModelManager> quests;
    const std::string &id = this->Config().ID;
    model = !quests      ? nullptr
            : id.empty() ? quests->GetFirstQuest<PiggyBankQuestModel>()
                         : dynamic_cast<PiggyBankQuestModel *>(quests->GetById(id));
}
template <typename TConfig>
void PiggyBankPopupBase<TConfig>::Display() {
    BasePopup<TConfig>::Display();
    CloseWithEvent(*this, model.Get());
}
template <typename TConfig>
template <typename Event>
void PiggyBankPopupBase<TConfig>::Tell(Event event) {
    // The event is passed by value, so these fields are filled in on a copy of its own. A popup
    // without a model reports the default state.
    event.Category = PiggyBankQuestModel::AnalyticCategory;
    event.State = model ? model->GetAnalyticState() : std::string(PiggyBankQuestModel::DefaultAnalyticState);
    event.Source = this->Config().AnalyticsSource;
    Services::Event()->Dispatch(event);
}
template <typename TConfig>
void PiggyBankPopupBase<TConfig>::DispatchPopupDisplayedEvent() {
    Tell(PopupDisplayedEvent(this));
}
template <typename TConfig>
void PiggyBankPopupBase<TConfig>::OnButtonClickedForTracking(Button &button) {
    // Tell reads the source from the configuration, so a click without one isn't tracked.
    if (AbstractPopup::Config())
        Tell(PopupClickEvent(*this, ClickIdentifierOf(button)));
}
template <typename TConfig>
void PiggyBankPopupBase<TConfig>::DispatchAndroidBackButtonEvent() {
    Tell(PopupClickEvent(*this, "AndroidBackButtonClose"));
}

// --- The meter ---

void PiggyBankProgressMeter::SetupFromModel(const PiggyBankQuestModel *questModel) {
    model = questModel;
    if (!model)
        return;
    // An empty bank size yields 0 instead of a division by zero.
    const auto part = [this](int32_t coins) {
        return model->MaxCoins() >= 1 ? float(coins) / float(model->MaxCoins()) : 0;
    };
    const Rect bar = progressBarRect->Rect();
    Vector3 place = thresholdObject->GetTransform()->LocalPosition();
    // bar.x is the bar's left edge relative to its pivot. On a bar of width 200 with its edge at
    // -100, a minimum of 150 out of 250 coins stands at 0.6 * 200 - 100 = 20.
    place.x = part(model->MinCoins()) * bar.width + bar.x;
    thresholdObject->GetTransform()->SetLocalPosition(place);
    // Starts at the earlier amount, from which PlayCoinAddAnimation then fills the bar; so this
    // has to run first.
    progressBarFill->SetFillAmount(part(model->PreviousCoins()));
    thresholdCoinsText->SetText(ToText(model->MinCoins()));
    maxCoinsText->SetText(ToText(model->MaxCoins()));
}

void PiggyBankProgressMeter::PlayCoinAddAnimation(const Action &onComplete) {
    // Ends an earlier run, since two routines would fight over the same bar.
    StopCoinAddAnimation();
    const float from = progressBarFill->FillAmount();
    const float to = model && model->MaxCoins() > 0 ? float(model->CurrentCoins()) / float(model->MaxCoins()) : 0;
    // With nothing to fill, onComplete runs at once, before this method returns, so the caller
    // must have its state ready beforehand.
    if (from < to)
        // The popup may still be inactive, so it can't run the routine itself.
        tweenFillProgressBarCo = Services::Async()->StartRoutine(Fill(from, to, onComplete));
    else
        onComplete();
}
Routine PiggyBankProgressMeter::Fill(float from, float to, Action onComplete) {
    for (float elapsed = 0; elapsed < fillBarTime;) {
        elapsed += FrameTime::Delta();
        // The time is advanced before the curve is read, so the last step reads it at its end or
        // beyond. The clamp keeps the bar between both amounts even if the curve swings past them:
        // from 0.2 to 0.6, a part of 0.5 gives 0.4.
        const float part = std::clamp(fillTweenCurve.Evaluate(elapsed / fillBarTime), 0.f, 1.f);
        progressBarFill->SetFillAmount(from + (to - from) * part);
        co_await NextFrame();
    }
    onComplete();
}

// --- The bank's state ---

void PiggyBankPopup::Trigger(std::string_view name) { piggyAnimator->SetTrigger(name); }

bool PiggyBankPopup::Setup() {
    if (!PiggyBankPopupBase::Setup())
        return false;
    awaitingAnimation = false;
    awaitingPurchaseResult = false;
    ShowBuyButtonLoading(false);
    FindModel();
    // 0 stands for an unknown end, which IsOver treats as not over.
    endsAt = model ? model->EndTime() : 0;
    // Following the ticker before the model is checked does no harm: without a model,
    // UpdateTimerText shows the ended text and leaves the ticker again. The direct call below
    // spares the player a wait for the first tick.
    SecondTicker::Follow({this, &PiggyBankPopup::UpdateTimerText});
    UpdateTimerText();
    if (!model)
        return false;
    if (!model->HardItem())
        Services::GetLogger<PiggyBankPopup>().Error("Trying to display PiggyBank popup without store item for SKU: " +
                                                    model->Sku());
    // A bank that holds less than when last shown must not count as growing: with 120 before and
    // 30 now, the earlier amount becomes 30. This has to precede SetupFromModel, which fills the
    // meter from it.
    model->SetPreviousCoins(std::min(model->CurrentCoins(), model->PreviousCoins()));
    progressBar->SetupFromModel(model.Get());
    piggyAnimator->SetEnabled(true);
    Trigger("reset");
    // Growth is shown from the earlier amount onwards. Without growth, the current state appears
    // directly, and the banner moves only in the last-chance period.
    if (model->PreviousCoins() < model->CurrentCoins())
        SetupWithPreviousCoins();
    else
        SetupWithCurrentCoins(model->IsPastLastChanceStart());
    prices.Add<HardStoreItemPricesUpdatedEvent>(this, &PiggyBankPopup::OnPricesUpdated);
    return true;
}

void PiggyBankPopup::SetupWithPreviousCoins() {
    const int32_t before = model->PreviousCoins();
    SetupWithCoinAmount(before, false);
    // Set before the meter starts, because its callback may come at once.
    awaitingAnimation = true;
    Trigger("coins");
    // Both compare the earlier amount with the current one, so a trigger fires only when a limit
    // is crossed. With limits of 150 and 250, going from 100 to 250 crosses both, from 100 to 160
    // one, and from 100 to 120 none.
    const bool isNowFull = model->HasMetMaxCoins() && before < model->MaxCoins();
    const bool isNowForSale = model->HasMetMinCoins() && before < model->MinCoins();
    if (isNowFull && isNowForSale)
        Trigger("doubleIncrease");
    else if (isNowFull || isNowForSale)
        Trigger("increase");
    progressBar->PlayCoinAddAnimation({this, &PiggyBankPopup::OnCoinAddAnimationComplete});
}
void PiggyBankPopup::SetupWithCurrentCoins(bool animatePriceBanner) {
    SetupWithCoinAmount(model->CurrentCoins(), animatePriceBanner);
}

bool PiggyBankPopup::IsOver() const { return endsAt > 0 && LastHeardTime::MillisecondsLeft(endsAt) < 1; }

std::string PiggyBankPopup::Description(int32_t coins) const {
    // The first match wins: an ended event hides the amount, and a bank at its maximum counts as
    // full even if the minimum were higher. The endings add up, so a full bank in its last chance
    // reads "pb_body_full_last_age" for a child.
    if (IsOver())
        return Say("pb_body_over");
    if (coins < model->MinCoins() && coins < model->MaxCoins())
        return Services::Translation()->Translate("pb_body_start", model->FirstAttemptMultiplier(), model->MinCoins());
    std::string key = coins >= model->MaxCoins() ? "pb_body_full" : "pb_body_threshold";
    if (model->IsPastLastChanceStart())
        key += "_last";
    if (IAgeGateService::IsKnownToBeUnderAge())
        key += "_age";
    return Say(key);
}
void PiggyBankPopup::SetupWithCoinAmount(int32_t coins, bool animatePriceBanner) {
    purchaseButtonText->SetText(Say("buy"));
    ShowOffer(coins);
    // The text shows the current number of coins, even while the meter still shows the earlier number.
    speechBubbleText->SetText(ToText(model->CurrentCoins()));
    // Full is tested first, so a bank whose minimum equals its maximum goes straight from small to
    // large.
    piggyAnimator->SetInteger("size", coins >= model->MaxCoins()  ? LARGE_PIGGY
                                      : coins < model->MinCoins() ? SMALL_PIGGY
                                                                  : MEDIUM_PIGGY);
    UpdatePriceBanner(coins, animatePriceBanner);
}

void PiggyBankPopup::ShowOffer(int32_t coins) {
    // Uses the amount on display rather than the model's, so the button doesn't unlock before the
    // meter has caught up.
    SetBuyButtonEnabled(model->HardItem() && coins >= model->MinCoins() && !IsOver());
    descriptionText->SetText(Description(coins));
}

// --- The price ---

// The number of digits before the decimal point.
static int32_t DigitsOf(double price) { return price > 0 ? int32_t(std::log10(price)) + 1 : 1; }

// Shows the price before the discount, the price to pay and the discount badge. Without animation,
// a price or discount that has risen since it was last seen is held at its old value, so that a
// later animated call can show the rise.
void PiggyBankPopup::UpdatePriceBanner(int32_t coins, bool animate) {
    const HardStoreItem *item = model->HardItem();
    const float now = model->PreDiscountPrice();
    const float before = model->PreviousPreDiscountPrice();
    const int32_t discountNow = model->CurrentPriceDiscount();
    const int32_t discountBefore = model->PreviousPriceDiscount();
    const bool animatesPrice = animate && (now > before || model->IsPastLastChanceStart());
    const bool animatesDiscount = animate && (discountNow > discountBefore || model->IsPastLastChanceStart());
    const bool showsOldPrice = !animate && now > before;
    // If the discount has grown from 20 to 30 percent, a still banner keeps 20 and an animated one
    // works with 30.
    const int32_t discount = !animate && discountNow > discountBefore ? discountBefore : discountNow;
    const bool hasDiscount = item && discount >= 1;
    float price = showsOldPrice ? before : now;

    const std::string priceText = item ? item->StorekitPrice : "";
    discountedPriceText->SetText(priceText);
    float charged = 0;
    if (item && StorekitUtil::TryParseStringPrice(priceText, charged)) {
        // Parsing only proves that the store's text holds a readable price; the amount used from
        // here on comes from the item.
        charged = PriceText::AmountOf(*item);
        // The bank's price is in dollars, but the player may pay in another currency.
        const float ratio = item->Price() > 0 ? charged / item->Price() : 1;
        // A ratio within 1 percent of 1 leaves the dollar price as it is. Otherwise, say at 4.99
        // dollars and a charge of 9.98, the ratio is 2: without a discount a bank price of 6
        // becomes 12, while a discount of 50 percent gives 9.98 / 0.5 = 19.96, so that price,
        // badge and charge agree.
        if (std::abs(ratio - 1) > 0.01f)
            price = hasDiscount ? charged / (1 - float(discount) / 100) : price * ratio;
        // While the old price is held, the last argument tells the banner how many digits the new
        // one has: 2 when 9.99 is to become 12.99. Otherwise it is 0.
        priceSlotBanner->Setup(price, item->GetCurrencySymbol(), animatesPrice,
                               showsOldPrice ? DigitsOf(double(ratio) * now) : 0);
        // Only logs, as the banner is already set up. The 5 cents leave room for rounding.
        if (hasDiscount && coins >= model->MinCoins() && charged > price + 0.05f)
            Services::GetLogger<PiggyBankPopup>().Error(Format(
                "Discounted Price ({0}) is greater than Price ({1}). SKU: {2} StorekitSKU: {3} StorekitPrice: {4} "
                "Price: {5} ItemPrice: {6} ValueMult: {7} PreDiscountPrice: {8} Coins: {9}",
                priceText, price, model->Sku(), item->StorekitSku(), item->StorekitPrice, model->AnalyticPrice(),
                item->Price(), model->CurrentValueMultiplier(), now, model->CurrentCoins()));
    } else {
        if (item)
            Services::GetLogger<PiggyBankPopup>().Error("Unable to parse price from string: " + priceText);
        // Without a product or a readable price, the model's dollar price is shown unconverted.
        priceSlotBanner->Setup(price, "$", animatesPrice, showsOldPrice ? DigitsOf(now) : 0);
    }

    // The first text holds the discount that the animation starts from;
    // Update1stDiscountPercentage later switches it to the current one.
    discountPercentText1->SetText(PercentOff(discountBefore));
    discountPercentText2->SetText(PercentOff(discountNow));
    Trigger(BannerTrigger(coins, hasDiscount, animatesDiscount));
    // With the current coins on display and no larger discount to present, there is no banner
    // animation to wait for, so its end is reported here. While the earlier amount is shown this
    // must not happen, or the rise would be marked as seen too early.
    if (coins == model->CurrentCoins() && (coins < model->MinCoins() || discountNow <= discountBefore))
        OnPriceBannerAnimationComplete();
}

void PiggyBankPopup::OnPricesUpdated() {
    // A redraw during the animation would jump to the current coins and cut it short; the banner
    // is redrawn only when nothing is moving.
    if (model && IsShowing() && !awaitingAnimation)
        UpdatePriceBanner(model->CurrentCoins(), false);
}

std::string_view PiggyBankPopup::BannerTrigger(int32_t coins, bool hasDiscount, bool animates) const {
    if (!hasDiscount)
        return "bannerInactive";
    if (coins >= model->MaxCoins())
        return animates ? "maxBannerPlay" : "maxBannerActive";
    if (coins < model->MinCoins())
        return "bannerInactive";
    if (!animates)
        return "bannerActive";
    // The banner is replayed if the player already had a discount at the earlier amount, and makes
    // its first entrance if the bank has only now reached the minimum or gained a discount.
    const bool wasShown = model->PreviousCoins() >= model->MinCoins() && model->PreviousPriceDiscount() >= 1;
    return wasShown ? "bannerReplay" : "bannerPlay";
}

void PiggyBankPopup::OnPriceBannerAnimationComplete() {
    if (model)
        model->MarkPriceBannerAnimationSeen();
    // Cleared even without a model, since the buttons wait for it.
    awaitingAnimation = false;
}
void PiggyBankPopup::Update1stDiscountPercentage() {
    if (model)
        discountPercentText1->SetText(PercentOff(model->CurrentPriceDiscount()));
}

// --- Time left ---

void PiggyBankPopup::UpdateTimerText() {
    const std::string ended = ToUpper(EndedText("Badge_end"));
    if (!model) {
        timerText->SetText(ended);
        SecondTicker::Leave({this, &PiggyBankPopup::UpdateTimerText});
        return;
    }
    // Closes the popup if the event has ended, which a late payment may have caused.
    if (model->State() == QuestModelState::Completed || model->State() == QuestModelState::RewardsGranted)
        return Close();
    // Once time is up, each tick locks the buy button and shows the closing text, but not during a
    // payment, whose result is still to come.
    if (IsOver() && !awaitingPurchaseResult)
        ShowOffer(model->CurrentCoins());
    lastChanceIcon->SetActive(!IsOver() && model->IsPastLastChanceStart() && !IAgeGateService::IsKnownToBeUnderAge() &&
                              !model->HasFailed());
    const bool isLow = model->IsOnLowTime();
    timerBackground->SetColor(isLow ? timerColorOnLowTime : timerColorDefault);
    timerText->SetSharedMaterial((isLow ? timerTextMaterialOnLowTime : timerTextMaterialDefault).Get());
    const int64_t left = IsOver() ? 0 : model->TimeUntilLastChance();
    timerText->SetText(TimeFormat::HasEnded(left) ? ended : TimeFormat::MillisecondsToStandardizedHumanReadable(left));
}

void PiggyBankPopup::OnShowComplete() {
    PiggyBankPopupBase::OnShowComplete();
    // Counts as seen only after it has been shown completely, not when Setup runs.
    if (model)
        model->MarkMainPopupSeen(Config().OpenedFromBadge);
    else
        Close();
}

void PiggyBankPopup::Close() {
    // Returning before the ticker is left matters: if the event completes during a payment, a
    // later tick tries again to close the popup.
    if (awaitingPurchaseResult)
        return;
    SecondTicker::Leave({this, &PiggyBankPopup::UpdateTimerText});
    purchaseHandlers.Remove();
    progressBar->StopCoinAddAnimation();
    piggyAnimator->SetEnabled(false);
    // Stops the closing popup from catching further taps.
    if (CanvasGroup *group = GetComponent<CanvasGroup>())
        group->SetBlocksRaycasts(false);
    PiggyBankPopupBase::Close();
}

// --- Buttons ---

void PiggyBankPopup::SetBuyButtonEnabled(bool value) {
    // Two objects stand for the two states, so exactly one of them has to be in effect at a time.
    purchaseButton->SetInteractable(value);
    disabledPurchaseButton->SetActive(!value);
}
void PiggyBankPopup::ShowBuyButtonLoading(bool loading) {
    purchaseButtonText->Host()->SetActive(!loading);
    purchaseButtonLoadingIcon->SetActive(loading);
}

void PiggyBankPopup::OnDisabledBuyButtonClicked() {
    // The hint is about missing coins, so it stays away when the event is over or the display is
    // still catching up.
    if (!awaitingAnimation && model && !IsOver() && !model->HasMetMinCoins())
        overlayMessage->ShowMessage(Say("pb_error_text"));
}
void PiggyBankPopup::OnInfoButtonClicked() {
    if (!model)
        return;
    const auto config =
        std::make_shared<PiggyBankInfoPopupConfig>(model->CoinsPerWinBase(), model->FirstAttemptMultiplier());
    // Passes the ID on so that the info popup finds the same event; an empty one makes both take
    // the first.
    config->ID = Config().ID;
    Services::Popup()->DisplayImmediate(config);
}
void PiggyBankPopup::PiggyTap() {
    if (!awaitingAnimation && !awaitingPurchaseResult)
        Trigger("Tap");
}

// --- The purchase ---

std::shared_ptr<RewardSetData> PiggyBankPopup::MakeRewardSetData() const {
    // Works on a copy, so the template keeps its values for the next purchase. Two sizes are
    // enough, since a bank below its minimum can't be bought.
    const auto shown = std::make_shared<RewardSetData>(*templateRewardSetData);
    const bool isFull = model->HasMetMaxCoins();
    shown->useContainerTween = true;
    shown->containerTweenReferenceTransform = isFull ? largePiggyTweenReference : mediumPiggyTweenReference;
    shown->customContainerTemplate = isFull ? largeContainerTemplate : mediumContainerTemplate;
    shown->customContainerPoolingId = isFull ? "PiggyBankLarge" : "PiggyBankMedium";
    return shown;
}

void PiggyBankPopup::OnBuyButtonClicked() {
    // Also stops a second tap from starting another purchase while the first one is unanswered.
    if (awaitingAnimation || awaitingPurchaseResult || !model)
        return;
    ShowBuyButtonLoading(true);
    awaitingPurchaseResult = true;
    // Remembers what was ordered, so the success event is compared with this and not with whatever
    // the model offers by then.
    awaitedSku = model->Sku();
    using Self = PiggyBankPopup;
    // The handlers and the flag must be in place before Purchase, which may report back before it
    // returns.
    purchaseHandlers.Add<PurchaseSuccessEvent>(this, &Self::OnPurchaseSuccess);
    purchaseHandlers.Add<PurchasePendingEvent>(this, &Self::OnPurchasePending);
    purchaseHandlers.Add<PurchaseFailureEvent>(this, &Self::OnPurchaseFailed);
    purchaseHandlers.Add<UninitializedStoreEvent>(this, &Self::OnPurchaseFailure);
    purchaseHandlers.Add<UninitializedStorePurchaseEvent>(this, &Self::OnPurchaseFailure);
    try {
        model->Purchase(MakeRewardSetData(), {this, &Self::OnPurchaseAbort});
    } catch (const std::exception &error) {
        Services::GetLogger<PiggyBankPopup>().Error(std::string(error.what()));
        // An exception is treated like an abort, or the loading icon would stay and the popup
        // could no longer be closed.
        OnPurchaseAbort();
    }
}
void PiggyBankPopup::EndPurchase() {
    ShowBuyButtonLoading(false);
    awaitingPurchaseResult = false;
    // From here on, results of other purchases no longer reach this popup.
    purchaseHandlers.Remove();
}
// Ignores payments for other products.
void PiggyBankPopup::OnPurchaseSuccess(PurchaseSuccessEvent &event) {
    if (!event.storeItem || event.storeItem->ProductId != awaitedSku)
        return;
    // Must come before Close, which does nothing while a result is awaited.
    EndPurchase();
    Close();
}
void PiggyBankPopup::OnPurchaseFailed(PurchaseFailureEvent &event) {
    // Without a product there is nothing to compare the SKU with, so the failure is taken as this
    // popup's own; waiting on could leave it stuck.
    if (!model || !model->HardItem() || model->HardItem()->IsSoldAs(event.productSku))
        EndPurchase();
}
void PiggyBankPopup::OnPurchasePending(PurchasePendingEvent &event) {
    // A pending payment ends the waiting but leaves the popup open. If it goes through later and
    // completes the event, UpdateTimerText closes the popup.
    if (!model || !model->HardItem() || model->HardItem()->IsSoldAs(event.productSku))
        EndPurchase();
}
void PiggyBankPopup::OnPurchaseAbort() {
    EndPurchase();
    overlayMessage->ShowMessage(Say("errorpopup_body"));
}

// --- The info popup ---

class PiggyBankInfoPopup final : public PiggyBankPopupBase<PiggyBankInfoPopupConfig> {
public:
    std::string GetPopupCd(std::string_view) const override { return "PiggyBank_Ui_Info_PopUp"; }

    static void Describe(TypeDescription<PiggyBankInfoPopup> type) {
        type.Base<PiggyBankPopupBase>().Fields<&PiggyBankInfoPopup::coinsPerWinText>();
    }

protected:
    bool Setup() override {
        if (!PiggyBankPopupBase::Setup())
            return false;
        // The texts below need only the configuration, so a missing model doesn't stop this popup;
        // Display and the tracking events use the model.
        FindModel();
        const auto texts = Services::Translation();
        coinsPerWinText->SetText(texts->Translate("pb_coins_per_win", Config().CoinsPerWinBase) + "\n" +
                                 texts->Translate("pb_zauv_multiplier", Config().FirstAttemptMultiplier));
        return true;
    }

private:
    Ref<Label> coinsPerWinText;
};
DESCRIBED_TYPE(PiggyBankInfoPopup, "Tarrowby.PiggyBankInfoPopup")

void PiggyBankProgressMeter::Describe(TypeDescription<PiggyBankProgressMeter> type) {
    using Self = PiggyBankProgressMeter;
    type.Base<Component>()
        .Fields<&Self::progressBarRect, &Self::thresholdObject, &Self::thresholdCoinsText, &Self::maxCoinsText,
                &Self::progressBarFill, &Self::fillBarTime, &Self::fillTweenCurve>();
}
void PiggyBankPopup::Describe(TypeDescription<PiggyBankPopup> type) {
    using Self = PiggyBankPopup;
    // Working state such as endsAt and awaitedSku isn't described here; Setup and
    // OnBuyButtonClicked set it afresh.
    type.Base<PiggyBankPopupBase>()
        .Fields<&Self::lastChanceIcon, &Self::timerText, &Self::timerBackground, &Self::timerColorDefault,
                &Self::timerColorOnLowTime, &Self::timerTextMaterialDefault, &Self::timerTextMaterialOnLowTime,
                &Self::descriptionText, &Self::speechBubbleText, &Self::priceSlotBanner, &Self::purchaseButtonText,
                &Self::purchaseButton, &Self::disabledPurchaseButton, &Self::purchaseButtonLoadingIcon,
                &Self::overlayMessage, &Self::progressBar, &Self::piggyAnimator, &Self::discountedPriceText,
                &Self::discountPercentText1, &Self::discountPercentText2, &Self::mediumPiggyTweenReference,
                &Self::largePiggyTweenReference, &Self::mediumContainerTemplate, &Self::largeContainerTemplate,
                &Self::templateRewardSetData>()
        .Methods<&Self::OnBuyButtonClicked, &Self::OnDisabledBuyButtonClicked, &Self::OnInfoButtonClicked,
                 &Self::PiggyTap>();
}
DESCRIBED_TYPE(PiggyBankProgressMeter, "Tarrowby.PiggyBankProgressMeter")
DESCRIBED_TYPE(PiggyBankPopup, "Tarrowby.PiggyBankPopup")

}
