/*
 * Runs the daily reward popup from opening to claim. Setup makes fresh theme and character
 * helpers, Display draws the popup, and UpdateUI picks one state from the reward service: a
 * pending claim, an already claimed day or a missed day. Without the daily double offer, Display
 * claims as soon as the popup is drawn, and the claim button then only animates and closes. With
 * the offer, an ordinary claim waits for the continue button. Keeping or ending a streak leads
 * back through UpdateUI and on to a claim. The states share one delayed action, so a newer wait
 * replaces an older one.
 */
#include "Game/Daily/DailyRewardPopup.h"

#include "Game/Configuration/Constants/Currencies.h"
#include "Game/Events/PurchaseEvents.h"
#include "Game/Events/StoreEvents.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/User.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/AddOnce.h"
#include "Foundation/Describe.h"
#include "Foundation/Text.h"

namespace Tarrowby {

using namespace Norvex;

static std::string Translated(std::string_view key) { return Services::Translation()->Translate(key); }

bool DailyRewardPopup::CanShowDailyDouble() {
    return Services::Config()->Get<DailyRewardConfig>()->DailyDoubleEnabled();
}

float DailyRewardPopup::CtaButtonDelay() { return Services::Config()->Get<DailyRewardConfig>()->CtaButtonDelay; }

// --- Opening and closing ---

void DailyRewardPopup::OnCreated() {
    BasePopup::OnCreated();
    toClaimButton->Clicked.Add(Delegate(this, &DailyRewardPopup::OnClaimButtonClick));
    continueStreakButton->Clicked.Add(Delegate(this, &DailyRewardPopup::OnContinueStreakButtonClick));
    endStreakButtonButton->Clicked.Add(Delegate(this, &DailyRewardPopup::OnEndStreakButtonButtonClick));
    // Taken before BindThemeData first recolours these parts. Each redraw passes these originals
    // to the theme; reading the current colours there instead would carry one theme's colours over
    // into the next.
    defaultBaseRibbonImageColor = baseRibbonImage->Color();
    defaultLineRibbonImageColor = lineRibbonImage->Color();
    defaultRewardGroundBackgroundImageColor = rewardGroundBackgroundImage->Color();
    defaultStreakTextColor = streakTitleText->Color();
}

bool DailyRewardPopup::Setup() {
    // If the base refuses, nothing below has been registered or created yet, so there is nothing
    // to undo.
    if (!BasePopup::Setup())
        return false;
    // OnClaimButtonClick turns the button off, and this is where it comes back on for the next
    // opening.
    toClaimButton->SetInteractable(true);
    purchasedDailyDouble = false;
    // The expression keeps a pointer to the accessor, so the accessor has to be made first. Making
    // both anew also drops the kept and ended streak flags of the previous opening.
    dailyRewardThemeDataAccessor.emplace();
    dailyRewardJuniorExpression.emplace(*dailyRewardThemeDataAccessor);
    handlers.Add<DailyDoubleRewardPurchasedEvent>(this, &DailyRewardPopup::OnDailyDoublePurchased);
    handlers.Add<CoinBalanceChanged>(this, &DailyRewardPopup::UpdateCoins);
    dailyRewardThemeDataAccessor->TryLoadAndAssignWhenLoaded();
    return true;
}

// Clips and waits are started here, not in Setup, since they need an active object.
void DailyRewardPopup::Display() {
    BasePopup::Display();
    dailyRewardTimeLeftView->Setup();
    // Comes first, since UpdateUI may replace this clip by another one.
    dailyRewardPopupAnimations->PlayPopupEnterAnimation();
    UpdateUI(false);
    // Runs after UpdateUI, so the day is first drawn as pending and the claim animation still has
    // something to change. With the offer, the claim is left to OnContinueButtonClicked, which
    // gives the player time to buy the double first.
    if (!CanShowDailyDouble())
        TryClaim();
    dailyRewardTimeLeftView->OnShow();
    // Removes the handler first, since it is still there if the popup was closed without OnHideComplete.
    AddOnce(dailyRewardService->StreakContinued, {this, &DailyRewardPopup::OnStreakContinued});
    dailyRewardPopupAnimations->PlayCharacterAnimationAndPrepareBubbleOne();
}

void DailyRewardPopup::OnHideComplete() {
    // Stopped first, so that no delayed action starts a clip or ends a streak while the rest is
    // being taken down.
    waiting.Stop();
    dailyRewardTimeLeftView->OnHide();
    dailyRewardService->StreakContinued.Remove(Delegate(this, &DailyRewardPopup::OnStreakContinued));
    // Undoes the event registrations made in Setup, which adds them again at the next opening.
    handlers.Remove();
    bubbleTransform->SetLocalScale({0, 0, 0});
    dailyRewardPopupRewardSlotsPresentation->ClearListenersFromOnEndAnimations();
    dailyRewardPopupAnimations->ResetCharacterAndButtonAnimations();
    BasePopup::OnHideComplete();
}

void DailyRewardPopup::OnAndroidBackButton() {
    // The back button does nothing while a reward is waiting or a missed day is undecided, so the
    // player can't skip that choice with it.
    if (!dailyRewardService->CanClaimReward() && !dailyRewardService->HasMissedADay())
        BasePopup::OnAndroidBackButton();
}

void DailyRewardPopup::After(float seconds, Action action) {
    // There is only one wait at a time. If a redraw comes during the button delay, the old wait is
    // dropped and the delay starts again, so an action from the previous state can't run in the
    // new one.
    waiting.Stop();
    waiting = StartRoutine(WaitAndDo(seconds, std::move(action)));
}

Routine DailyRewardPopup::WaitAndDo(float seconds, Action action) {
    co_await WaitForSeconds(seconds);
    // The popup may have closed, or begun to hide, during the wait. The action is then dropped,
    // since it would show buttons or play clips on a popup that is leaving.
    if (IsOpen() && !Hiding())
        action();
}

// --- The popup's three states ---

void DailyRewardPopup::UpdateUI(bool streakContinued) {
    BindThemeData();
    streakTitleText->SetText(Translated("streak_colon"));
    UpdateCoins();
    UpdateStreakCountText();
    dailyRewardPopupAnimations->PlayBubbleCloseOpenAnimation();
    const bool hasOffer = CanShowDailyDouble();
    dailyDoublePopupButton->Host()->SetActive(hasOffer);
    continueButton->Host()->SetActive(hasOffer);
    regularClaimButtonsContainer->SetActive(!hasOffer);
    // Reads the streak flags and purchasedDailyDouble, so callers have to set those before they
    // call UpdateUI.
    SetJuniorExpression();

    // The order decides when several conditions hold: a claimable reward comes before a claimed
    // period, and a missed day is looked at only after both.
    if (dailyRewardService->CanClaimReward())
        ShowPendingClaim(streakContinued);
    else if (dailyRewardService->DidRewardForCurrentPeriod() || dailyRewardService->IsWaitingForNextReward())
        ShowAlreadyClaimed();
    else if (dailyRewardService->HasMissedADay())
        ShowMissedDay();
    else
        ShowUnexpected();
}

void DailyRewardPopup::ShowParts(bool isNormalDay, bool isMissedDay, bool hasCloseButton) {
    normalDayContainer->SetActive(isNormalDay);
    missedDayContainer->SetActive(isMissedDay);
    missedDayCheck->SetActive(isMissedDay);
    closeButtonObject->SetActive(hasCloseButton);
    // The countdown is hidden only for a missed day; ShowUnexpected, which passes false for both
    // containers, still shows it.
    dailyRewardTimeLeftView->Host()->SetActive(!isMissedDay);
}

void DailyRewardPopup::ShowPendingClaim(bool streakContinued) {
    ShowParts(true, false, false);
    toClaimButtonObject->SetActive(false);
    alreadyClaimedButtonObject->SetActive(false);
    dailyRewardPopupAnimations->PlayStreakCountTextAnimation();
    // False draws the day as not yet claimed. This has to come before the claim below, whose
    // animation then marks the day.
    dailyRewardPopupRewardSlotsPresentation->DisplayPopupWithStreakOnViewState(false);
    dailyRewardPopupAnimations->CrossFadePlayingRibbonAnimation();
    // Normally the claim button appears after a delay. A player who has just kept the streak has
    // already made a choice, so the claim and its animation follow at once, without another tap.
    if (!streakContinued)
        return After(CtaButtonDelay(), Delegate(this, &DailyRewardPopup::OfferClaim));
    // The claim goes first because OnClaimButtonClick claims nothing itself: it animates the day
    // view that was collected last.
    TryClaim();
    OnClaimButtonClick();
}

void DailyRewardPopup::OfferClaim() {
    toClaimButtonObject->SetActive(true);
    dailyRewardPopupAnimations->PlayButtonAnimation();
}

void DailyRewardPopup::ShowAlreadyClaimed() {
    // With the offer the continue button closes the popup, so the close button is shown only
    // without it.
    ShowParts(true, false, !CanShowDailyDouble());
    toClaimButtonObject->SetActive(false);
    alreadyClaimedButtonObject->SetActive(true);
    const bool endsWeek = dailyRewardService->IsLastRewardOfTheWeek();
    // After the week's last reward the finished week is shown until SwapToNextWeekRewards has run
    // once. From then on a redraw goes straight to next week, and the button animation is told
    // that no swap is due.
    if (endsWeek && hasDisplayed7thRewardSwapAnimation)
        dailyRewardPopupRewardSlotsPresentation->DisplayNextWeekRewards();
    else
        dailyRewardPopupRewardSlotsPresentation->DisplayPopupWithStreakOnViewState(true);
    dailyRewardPopupAnimations->CrossFadePlayingRibbonAnimation();
    dailyRewardPopupAnimations->PlayAlreadyRewardedButtonAnimation(endsWeek && !hasDisplayed7thRewardSwapAnimation);
}

void DailyRewardPopup::ShowMissedDay() {
    ShowParts(false, true, false);
    endButtonText->SetText(Translated("biscane_calendar_end_streak"));
    ShowKeepStreakCost();
    continueStreakText->SetText(
        Replace(Translated("daily_reward_continue_streak"), "[x]", ToText(dailyRewardService->CurrentStreak())));
    dailyRewardPopupAnimations->PlayStreakCountTextWithoutSparksAnimation();
    dailyRewardPopupRewardSlotsPresentation->DisplayPopupWithDayMissedViewState();
    dailyRewardPopupAnimations->PlayMissedDayRibbonAnimation();
    // If the streak can be kept, the buttons come in after the delay and the player decides. If
    // not, there is nothing to choose: the streak ends by itself after one second, through the
    // same handler as the end button.
    if (dailyRewardService->EnableKeepStreakAliveOption())
        return After(CtaButtonDelay(),
                     Delegate(&*dailyRewardPopupAnimations, &DailyRewardPopupAnimations::PlayButtonAnimation));
    const auto end = [this] {
        missedDayContainer->SetActive(false);
        OnEndStreakButtonButtonClick();
    };
    After(1, {this, end});
}

void DailyRewardPopup::ShowKeepStreakCost() {
    // Remembered so that OnContinueStreakButtonClick can tell whether the player saw the current
    // price. If 50 is shown and the cost is now 60, the first tap only redraws the label with 60
    // and the second one buys.
    shownKeepStreakCost = dailyRewardService->KeepStreakCost();
    keepStreakButtonText->SetText(
        Format("{0}\n<sprite name=\"coin\">{1}", Translated("all_reclaim"), shownKeepStreakCost));
}

void DailyRewardPopup::ShowUnexpected() {
    Services::GetLogger<DailyRewardPopup>().Info("Non-expected case on Daily Reward Presentation. No pending rewards, "
                                                 "no already claimed reward, no missed day.");
    dailyRewardPopupRewardSlotsPresentation->DisplayPopupWithDayMissedViewState();
    // Neither container is shown, so the close button is turned on to give the player a way out.
    ShowParts(false, false, true);
}

// --- Texts and pictures ---

void DailyRewardPopup::UpdateStreakCountText() {
    // With the offer, today's reward is still unclaimed while the popup is open, so today is added
    // in advance: a streak of 4 shows 5, and a streak of 0 shows 1 with the singular word.
    // Otherwise the service's own number is shown.
    const bool countsToday = CanShowDailyDouble() && dailyRewardService->CanClaimReward();
    const int32_t days = dailyRewardService->CurrentStreak() + (countsToday ? 1 : 0);
    streakCountText->SetText(ToText(days));
    streakDayText->SetText(Translated(days == 1 ? "day" : "days"));
}

void DailyRewardPopup::UpdateCoins() {
    const ICurrency *coins = ServiceRef<User>()->GetComponent<Inventory>()->GetCurrency(Store::Currencies::COINS);
    // Without a coin currency in the inventory the label is left empty rather than showing 0.
    coinAmountText->SetText(coins ? ToText(coins->Quantity()) : "");
}

void DailyRewardPopup::BindThemeData() {
    const DailyRewardThemeDataAccessor &theme = *dailyRewardThemeDataAccessor;
    titleText->SetText(Translated(theme.GetThemedTitleKey("daily_reward_title")));
    topBackgroundThemedImage.BindSprite(theme.GetTopBackgroundSprite(nullptr));
    leftStreakRibbonThemedImage.BindSprite(theme.GetLeftRibbonSprite(nullptr), true);
    rightStreakRibbonThemedImage.BindSprite(theme.GetRightRibbonSprite(nullptr), true);
    baseRibbonImage->SetColor(theme.GetBaseRibbonColor(defaultBaseRibbonImageColor));
    lineRibbonImage->SetColor(theme.GetBaseRibbonColor(defaultLineRibbonImageColor));
    streakTitleText->SetColor(theme.GetStreakTextColor(defaultStreakTextColor));
    rewardGroundBackgroundImage->SetColor(theme.GetRewardGroupBackgroundColor(defaultRewardGroundBackgroundImageColor));
    // Unlike the colours, the outlines have no stored default: without a material from the theme,
    // the label keeps the one it has.
    if (Material *outline = theme.TryGetDayNumberTextOutlineMaterial())
        streakCountText->SetSharedMaterial(outline);
    if (Material *outline = theme.TryGetDaysWordTextOutlineMaterial())
        streakDayText->SetSharedMaterial(outline);
}

void DailyRewardPopup::SetJuniorExpression() {
    // The phrase is chosen anew at each redraw, and some phrases are picked at random, so it can
    // change while the popup stays open.
    const auto [pose, text] = dailyRewardJuniorExpression->GetJuniorExpression(purchasedDailyDouble);
    characterText->SetText(text);
    characterImage->SetSprite(PictureOf(pose));
}

Sprite *DailyRewardPopup::PictureOf(DailyRewardJuniorExpression::Pose pose) const {
    const DailyRewardThemeDataAccessor &theme = *dailyRewardThemeDataAccessor;
    switch (pose) {
    case DailyRewardJuniorExpression::Pose::Mixing:
        return theme.GetJuniorChefSpriteMixing(juniorMixing.Get());
    case DailyRewardJuniorExpression::Pose::Celebrating:
        return theme.GetJuniorChefSpriteCelebrate(juniorCelebrate.Get());
    case DailyRewardJuniorExpression::Pose::Sad:
        return theme.GetJuniorChefSpriteSad(juniorSad.Get());
    default:
        return theme.GetJuniorChefSpriteIdle(juniorReady.Get());
    }
}

// --- The claim ---

void DailyRewardPopup::TryClaim() {
    // The reward is claimed only while the service is healthy. In any other state the player gets
    // the connection popup, this one closes, and no claim is made.
    if (dailyRewardService->ServiceState() == DailyRewardServiceState::Healthy)
        return dailyRewardService->ClaimReward();
    Services::Popup()->DisplayImmediate(std::make_shared<ConnectionIssuePopupConfig>());
    Close();
}

void DailyRewardPopup::OnClaimButtonClick() {
    const auto day = dailyRewardPopupRewardSlotsPresentation->GetLastCollectedRewardDayItemView();
    // Without a collected day there is nothing to animate, so the popup closes at once.
    if (!day)
        return Close();
    // Keeps a second tap from starting the animation again while the first still runs. Close is
    // called when the animation is complete.
    toClaimButton->SetInteractable(false);
    day->PlayCheckAndRewardAnimation(Delegate(this, &DailyRewardPopup::Close));
}

void DailyRewardPopup::SwapToNextWeekRewards() {
    // Stays set for later redraws, and Setup doesn't clear it, so ShowAlreadyClaimed goes on
    // showing next week's rewards at the end of a week.
    hasDisplayed7thRewardSwapAnimation = true;
    dailyRewardPopupRewardSlotsPresentation->DisplayNextWeekRewards();
}

// --- A missed day ---

void DailyRewardPopup::OnContinueStreakButtonClick() {
    // The configuration may have changed the price since it was shown.
    if (dailyRewardService->KeepStreakCost() == shownKeepStreakCost)
        dailyRewardService->BuyBackStreak();
    else
        ShowKeepStreakCost();
}

void DailyRewardPopup::OnStreakContinued() {
    // Has to come before UpdateUI, which asks for the phrase. This handler runs on the service's
    // signal, not on the tap, so nothing changes on screen until the streak has really been
    // continued.
    dailyRewardJuniorExpression->ContinuedStreak();
    dailyRewardPopupAnimations->PlayButtonHideAnimation();
    dailyRewardPopupAnimations->PlayCharacterSwapAnimation();
    UpdateUI(true);
}

void DailyRewardPopup::OnEndStreakButtonButtonClick() {
    // The button can still be tapped while it moves out, after the player has kept or ended the streak.
    if (!dailyRewardService->HasMissedADay())
        return;
    dailyRewardService->EndStreak();
    dailyRewardJuniorExpression->EndedStreak();
    dailyRewardPopupAnimations->PlayButtonHideAnimation();
    // Nothing is redrawn or claimed here. That is left to EndStreakSwapToNewRewards, which
    // Describe lists so that it can be called from outside the code.
    dailyRewardPopupAnimations->PlayEndStreakRewardSwapAnimation();
}

void DailyRewardPopup::EndStreakSwapToNewRewards() {
    dailyRewardPopupAnimations->PlayCharacterSwapAnimation();
    // Draws the new streak's first day as pending before it is claimed. The claim is made here
    // even when the daily double is on offer.
    UpdateUI(false);
    TryClaim();
}

// --- The daily double ---

void DailyRewardPopup::OnDailyDoubleButtonClicked() {
    Services::Popup()->DisplayImmediate(std::make_shared<DailyDoublePurchasePopupConfig>());
}

void DailyRewardPopup::OnDailyDoublePurchased() {
    // Set before the redraw, so that the character can tell the player about the double. It lasts
    // until the next Setup.
    purchasedDailyDouble = true;
    UpdateUI(false);
}

void DailyRewardPopup::OnContinueButtonClicked() {
    // The reward may already have been claimed, for instance after a streak was ended, so this is
    // checked to avoid a second claim. The popup then closes without the claim animation.
    if (dailyRewardService->CanClaimReward())
        TryClaim();
    Close();
}

void DailyRewardPopup::Describe(TypeDescription<DailyRewardPopup> type) {
    using Self = DailyRewardPopup;
    // Apart from UpdateStreakCountText, the methods listed here have no caller in the class, so
    // renaming or removing one breaks whatever calls it through this description. The claim and
    // streak buttons aren't listed, because OnCreated connects them directly.
    type.Base<BasePopup>()
        .Fields<&Self::juniorReady, &Self::juniorSad, &Self::juniorMixing, &Self::juniorCelebrate,
                &Self::characterImage, &Self::characterText, &Self::bubbleTransform, &Self::normalDayContainer,
                &Self::missedDayContainer, &Self::missedDayCheck, &Self::regularClaimButtonsContainer,
                &Self::closeButtonObject, &Self::toClaimButton, &Self::toClaimButtonObject,
                &Self::alreadyClaimedButtonObject, &Self::continueStreakButton, &Self::endStreakButtonButton,
                &Self::dailyDoublePopupButton, &Self::continueButton, &Self::endButtonText, &Self::keepStreakButtonText,
                &Self::continueStreakText, &Self::coinAmountText, &Self::titleText, &Self::topBackgroundThemedImage,
                &Self::baseRibbonImage, &Self::lineRibbonImage, &Self::streakTitleText, &Self::streakCountText,
                &Self::streakDayText, &Self::leftStreakRibbonThemedImage, &Self::rightStreakRibbonThemedImage,
                &Self::rewardGroundBackgroundImage, &Self::dailyRewardTimeLeftView, &Self::dailyRewardPopupAnimations,
                &Self::dailyRewardPopupRewardSlotsPresentation>()
        .Methods<&Self::OnDailyDoubleButtonClicked, &Self::OnContinueButtonClicked, &Self::SwapToNextWeekRewards,
                 &Self::EndStreakSwapToNewRewards, &Self::UpdateStreakCountText>();
}
DESCRIBED_TYPE(DailyRewardPopup, "Tarrowby.DailyRewardPopup")

}
