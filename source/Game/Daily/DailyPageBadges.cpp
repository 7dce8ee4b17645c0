/*
 * Keeps the daily page's four badges up to date: the daily reward, two wheels and a returning
 * player's gifts. ShouldActivate asks the feature behind a badge whether it belongs on the page,
 * Setup draws it and starts its updates, and Cleanup ends those that run by the second. The badges
 * hold little state of their own, since a refresh reads the feature again and redraws from that.
 * SecondTicker drives the countdowns and notices changes that come with time alone, such as a new
 * period or a free spin. Show builds the popup's config and hands it to Open.
 */
#include "Game/Daily/DailyPageBadges.h"

#include "Game/Configuration/Constants/TimeboxNames.h"
#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/Daily/DailyRewardTimeLeftView.h"
#include "Game/Daily/IDailyRewardService.h"
#include "Game/DailySpinner/IDailySpinnerManager.h"
#include "Game/DailySpinner/IDailySpinnerV2Manager.h"
#include "Game/Retention/IRetentionModels.h"
#include "Game/Retention/RetentionPopupConfigs.h"
#include "Game/UI/CanvasViewType.h"
#include "Game/UI/PlainPopupConfigs.h"

#include "Engine/LiveEvents/ITimeboxService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/State/FinishUserStateChangeEvent.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Text/TranslationService.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/AddOnce.h"
#include "Foundation/Describe.h"
#include "Foundation/Text.h"
#include "Hostside/Animation/ClipPlayer.h"

namespace Tarrowby {

using namespace Norvex;

// Takes seconds, while the formatter wants milliseconds: 90 becomes 90000. A moment that has
// already passed, say -3, counts as 0, so callers may subtract the current time without checking
// the sign.
static std::string InDailyWords(int64_t seconds) {
    return TimeFormat::MillisecondsToStandardizedHumanReadable(std::max<int64_t>(0, seconds) * 1000);
}

// --- Daily reward ---

bool DailyRewardDailyPageBadge::ShouldActivate() const {
    const ServiceRef<IDailyRewardService> reward;
    return reward && reward->IsEnabledForUser();
}

// Expects the service to exist, which ShouldActivate has to confirm first.
void DailyRewardDailyPageBadge::Setup() {
    AbstractDailyPageBadge::Setup();
    RefreshDisplay();
    const ServiceRef<IDailyRewardService> reward;
    // Read once per Setup; RefreshDisplay doesn't touch this mark.
    doubleBadge->SetActive(reward->IsDailyDoubleRunning());
    dailyRewardTimeLeftView->Setup();
    dailyRewardTimeLeftView->OnShow();
    // The current period can end while the page is open, and the completed state then has to go.
    // The ticker catches that, while the claim event below shows a claim without waiting for the
    // next second.
    SecondTicker::Follow({this, &DailyRewardDailyPageBadge::RefreshDisplay});
    AddOnce(reward->RewardClaimed, {this, &DailyRewardDailyPageBadge::RefreshDisplay});
}

void DailyRewardDailyPageBadge::Cleanup() {
    AbstractDailyPageBadge::Cleanup();
    SecondTicker::Leave({this, &DailyRewardDailyPageBadge::RefreshDisplay});
    // The service is checked here, unlike in Setup, so that cleaning up also works when it is no
    // longer there.
    if (const ServiceRef<IDailyRewardService> reward; reward)
        reward->RewardClaimed.Remove(Delegate(this, &DailyRewardDailyPageBadge::RefreshDisplay));
    dailyRewardTimeLeftView->OnHide();
}

void DailyRewardDailyPageBadge::RefreshDisplay() {
    // Title and background are set again on every refresh, so a theme that finishes loading later
    // appears with a later refresh.
    theme.TryLoadAndAssignWhenLoaded();
    titleText->SetText(Services::Translation()->Translate(theme.GetThemedTitleKey("daily_reward_title")));
    backgroundThemedImage.BindSprite(theme.GetDailyPageBadgeSprite(nullptr));
    SetBadgeCompleted(ServiceRef<IDailyRewardService>()->DidRewardForCurrentPeriod());
}

void DailyRewardDailyPageBadge::Show() { Open(std::make_shared<DailyRewardPopupConfig>()); }

// --- The older wheel ---

void DailySpinnerBadge::OnCreated() {
    AbstractDailyPageBadge::OnCreated();
    // The spin text and the countdown are put together from translated texts, so a new language
    // means building them again.
    ServiceRef<TranslationService>()->LocaleChanged.Add(Delegate(this, &DailySpinnerBadge::RefreshAvailabilityState));
    Services::Event()->AddEventHandler<FinishUserStateChangeEvent>(this, &DailySpinnerBadge::RefreshAvailabilityState);
}

// Runs Cleanup itself, so a badge that is destroyed while still set up leaves the ticker. Cleanup
// may therefore run a second time and has to bear that.
void DailySpinnerBadge::OnDestroyed() {
    Cleanup();
    AbstractDailyPageBadge::OnDestroyed();
}

bool DailySpinnerBadge::ShouldActivate() const {
    const ServiceRef<IDailySpinnerManager> spinner;
    return spinner && spinner->SpinnerEnabled();
}

void DailySpinnerBadge::Setup() {
    AbstractDailyPageBadge::Setup();
    RefreshDisplay();
    SecondTicker::Follow({this, &DailySpinnerBadge::OnSecond});
}

void DailySpinnerBadge::Cleanup() {
    AbstractDailyPageBadge::Cleanup();
    SecondTicker::Leave({this, &DailySpinnerBadge::OnSecond});
}

void DailySpinnerBadge::Show() {
    // Asked again at the tap, because the wheel may have been switched off since Setup.
    if (!ShouldActivate())
        return;
    const auto popup = std::make_shared<GenericPopupConfig>();
    popup->type = CanvasViewType::DAILY_SPINNER_POPUP;
    Open(popup);
}

// Chooses between two looks. With a usable wheel and 1 daily spin left, the badge is open and has
// no timer. With 0 spins left, it shows the price, counts as completed and may show the cooldown.
// A wheel that is disabled or not valid takes the second look too, even if spins are left.
void DailySpinnerBadge::RefreshAvailabilityState() {
    const ServiceRef<IDailySpinnerManager> spinner;
    if (!spinner)
        return;
    const bool canSpin = spinner->SpinnerEnabled() && spinner->IsValid();
    SetSpinEnabled(canSpin);
    if (canSpin && spinner->DailySpins() > 0) {
        SetBadgeCompleted(false);
        return timerContainer->SetActive(false);
    }
    const std::shared_ptr<SoftStoreItem> item = spinner->StoreItem();
    // With the text "Spin" and a cost of 50, the label reads "Spin", the coin sprite, then 50.
    // Without a store item the price stays empty.
    spinCostText->SetText(Format("{0} <sprite name=\"coin\">{1}", Services::Translation()->Translate(SPIN_KEY),
                                 item ? ToText(item->Cost) : ""));
    SetBadgeCompleted(true);
    UpdateTimerContainer();
}

void DailySpinnerBadge::OnSecond() {
    const ServiceRef<IDailySpinnerManager> spinner;
    // A hidden badge skips the work of this second and catches up on the first tick after it is
    // shown again.
    if (!spinner || !Host()->IsActiveInHierarchy())
        return;
    // Stricter than RefreshAvailabilityState: once the daily spins are used up, the button also
    // needs an extra spin that can be bought.
    SetSpinEnabled((spinner->DailySpins() >= 1 || spinner->CanBuyExtraSpin()) && spinner->SpinnerEnabled() &&
                   spinner->IsValid());
    // When the cooldown ends, UpdateTimerContainer hides the container, and this check then stops
    // further updates. Only RefreshAvailabilityState brings the timer back.
    if (timerContainer->IsActiveInHierarchy())
        UpdateTimerContainer();
}

void DailySpinnerBadge::SetSpinEnabled(bool isSpinEnabled) {
    // Called every second, so an unchanged state must return early and leave the animation alone.
    // The first call gets through even with false, because an empty optional equals neither value.
    if (std::exchange(badgeEnabled, isSpinEnabled) == isSpinEnabled)
        return;
    spinAnimation->SetEnabled(isSpinEnabled);
    ctaButton->SetInteractable(isSpinEnabled);
    disabledOverlay->SetActive(!isSpinEnabled);
}

void DailySpinnerBadge::UpdateTimerContainer() {
    const auto cooldown = ServiceRef<ITimeboxService>()->GetEvent(TimeboxEventType::DAILY_SPINNER_COOLDOWN);
    // An end of 0 means that no cooldown runs and hides the timer. The text is still set then,
    // from a negative difference that InDailyWords raises to 0.
    const int64_t end = cooldown->IsActive() ? cooldown->EndTime() : 0;
    timerContainer->SetActive(end > 0);
    timerText->SetText(Replace(Services::Translation()->Translate("next_in_x"), "[x]",
                               InDailyWords(end - DateTimeUtil::GetUnixTime())));
}

// --- The wheel ---

bool DailySpinnerV2DailyPageBadge::ShouldActivate() const {
    const ServiceRef<IDailySpinnerV2Manager> spinner;
    return spinner && spinner->Enabled();
}

// Doesn't follow the ticker itself: RefreshDisplay decides that, depending on whether a spin is
// free.
void DailySpinnerV2DailyPageBadge::Setup() {
    AbstractDailyPageBadge::Setup();
    RefreshDisplay();
}

void DailySpinnerV2DailyPageBadge::Cleanup() {
    AbstractDailyPageBadge::Cleanup();
    SecondTicker::Leave({this, &DailySpinnerV2DailyPageBadge::OnSecond});
}

void DailySpinnerV2DailyPageBadge::RefreshDisplay() {
    const ServiceRef<IDailySpinnerV2Manager> spinner;
    if (!spinner)
        return;
    const bool isFree = spinner->FreeSpinAvailable();
    timerContainer->SetActive(!isFree);
    timerBanner->SetActive(!isFree);
    freeSpinPip->SetActive(isFree);
    buttonText->SetText(Services::Translation()->Translate(isFree ? freeSpinKey : spinKey));
    // Ticks are needed only while a countdown is shown, hence the flag. The direct call to
    // OnSecond below fills in the time now, so no old text stands there for the first second.
    SecondTicker::Follow({this, &DailySpinnerV2DailyPageBadge::OnSecond}, !isFree);
    if (!isFree)
        OnSecond();
}

void DailySpinnerV2DailyPageBadge::OnSecond() {
    const ServiceRef<IDailySpinnerV2Manager> spinner;
    // The countdown has ended, so the whole badge changes over. This can't go round in circles,
    // since RefreshDisplay calls back only while no spin is free.
    if (spinner->FreeSpinAvailable())
        return RefreshDisplay();
    timerText->SetText(InDailyWords(spinner->SecondsUntilNextFreeSpin()));
}

void DailySpinnerV2DailyPageBadge::Show() { Open(std::make_shared<DailySpinnerV2PopupConfig>()); }

// --- A returning player's gifts ---

static ILapsedPlayerV2AchievementModel *RunningGifts() {
    // Gives null both for a missing model and for one that isn't active. ShouldActivate,
    // RefreshDisplay and Show all ask here, so they agree on what counts as running.
    auto *gifts = FindFirstAchievement<ILapsedPlayerV2AchievementModel>();
    return gifts && gifts->IsActive() ? gifts : nullptr;
}

bool LapsedPlayerV2DailyPageBadge::ShouldActivate() const { return RunningGifts(); }

void LapsedPlayerV2DailyPageBadge::Setup() {
    AbstractDailyPageBadge::Setup();
    // Must come before RefreshDisplay, which calls Cleanup when the gifts are gone. The other way
    // round, the badge would be hidden and then join the ticker after all.
    SecondTicker::Follow({this, &LapsedPlayerV2DailyPageBadge::RefreshDisplay});
    RefreshDisplay();
}

void LapsedPlayerV2DailyPageBadge::Cleanup() {
    AbstractDailyPageBadge::Cleanup();
    SecondTicker::Leave({this, &LapsedPlayerV2DailyPageBadge::RefreshDisplay});
}

void LapsedPlayerV2DailyPageBadge::RefreshDisplay() {
    const ILapsedPlayerV2AchievementModel *gifts = RunningGifts();
    if (!gifts) {
        // The gifts can end while the page is open. The tick that notices it takes the badge off
        // the ticker and hides it.
        Cleanup();
        return Host()->SetActive(false);
    }
    const bool isEarned = gifts->RewardEarnedToday();
    SetBadgeCompleted(isEarned);
    // The time counts towards the next gift, so it appears only once today's has been earned.
    timerObj->SetActive(isEarned);
    if (isEarned)
        timerText->SetText(
            Services::Translation()->Translate(timerTextKey, InDailyWords(gifts->TimeUntilNextGiftSeconds())));
}

void LapsedPlayerV2DailyPageBadge::Show() {
    const ILapsedPlayerV2AchievementModel *gifts = RunningGifts();
    if (!gifts)
        return;
    const auto popup = std::make_shared<LapsedPlayerV2DailyPagePopupConfig>();
    popup->ID = gifts->Id();
    Open(popup);
}

// Lists the references that this class uses but never assigns. The theme is loaded at run time and
// stays out.
void DailyRewardDailyPageBadge::Describe(TypeDescription<DailyRewardDailyPageBadge> type) {
    using Self = DailyRewardDailyPageBadge;
    type.Base<AbstractDailyPageBadge>()
        .Fields<&Self::backgroundThemedImage, &Self::titleText, &Self::dailyRewardTimeLeftView, &Self::doubleBadge>()
        .Methods<&Self::Show>();
}
// The remembered badgeEnabled is working state and isn't listed.
void DailySpinnerBadge::Describe(TypeDescription<DailySpinnerBadge> type) {
    using Self = DailySpinnerBadge;
    type.Base<AbstractDailyPageBadge>()
        .Fields<&Self::spinAnimation, &Self::spinCostText, &Self::ctaButton, &Self::disabledOverlay, &Self::timerText,
                &Self::timerContainer>()
        .Methods<&Self::Show>();
}
// Lists OnSpinButton, which forwards to Show, where the other badges list Show itself. The two
// text keys are listed too, so their values in the header are only defaults.
void DailySpinnerV2DailyPageBadge::Describe(TypeDescription<DailySpinnerV2DailyPageBadge> type) {
    using Self = DailySpinnerV2DailyPageBadge;
    type.Base<AbstractDailyPageBadge>()
        .Fields<&Self::buttonText, &Self::freeSpinPip, &Self::timerText, &Self::timerContainer, &Self::timerBanner,
                &Self::freeSpinKey, &Self::spinKey>()
        .Methods<&Self::OnSpinButton>();
}
void LapsedPlayerV2DailyPageBadge::Describe(TypeDescription<LapsedPlayerV2DailyPageBadge> type) {
    using Self = LapsedPlayerV2DailyPageBadge;
    type.Base<AbstractDailyPageBadge>()
        .Fields<&Self::timerText, &Self::timerObj, &Self::timerTextKey>()
        .Methods<&Self::Show>();
}
DESCRIBED_TYPE(DailyRewardDailyPageBadge, "Tarrowby.DailyRewardDailyPageBadge")
DESCRIBED_TYPE(LapsedPlayerV2DailyPageBadge, "Tarrowby.LapsedPlayerV2DailyPageBadge")
DESCRIBED_TYPE(DailySpinnerBadge, "Tarrowby.DailySpinnerBadge")
DESCRIBED_TYPE(DailySpinnerV2DailyPageBadge, "Tarrowby.DailySpinnerV2DailyPageBadge")

}
