/*
 * Keeps the pass's map badge up to date and animates the gain of a won level. Display and
 * animation share the first view event in the model's queue: while a win's event is there, Refresh
 * draws the state before the win, and AnimateProgressBar takes it off and fills the ring to the
 * new state. A skipped airship flow or a quick win drops the event, so that Refresh draws the
 * state after the win at once. Initialize adds the handlers for these cases and OnDestroyed
 * removes them.
 */
#include "Game/LiveEvents/IslandPass/BattlePassQuestBadge.h"

#include "Game/Events/MapEvents.h"
#include "Game/LiveEvents/AirshipChase/AirshipChaseAssets.h"
#include "Game/LiveEvents/IslandPass/BattlePassMainQuestModel.h"
#include "Game/Map/Badges/StandardBadgeView.h"

#include "ComplianceSdk/ComplianceService.h"
#include "Engine/Services/Yielders.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/AddOnce.h"
#include "Foundation/Describe.h"
#include "Foundation/Text.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Canvas/CanvasGroup.h"
#include "MatchGame/Levels/LevelEvents.h"

namespace Tarrowby {

using namespace Norvex;

BattlePassMainQuestModel *BattlePassQuestBadge::Pass() const {
    return dynamic_cast<BattlePassMainQuestModel *>(EventModel());
}
std::shared_ptr<BattlePassViewProgressEvent> BattlePassQuestBadge::FirstProgress() const {
    return Pass() ? std::dynamic_pointer_cast<BattlePassViewProgressEvent>(Pass()->PeekViewEvent()) : nullptr;
}
void BattlePassQuestBadge::DropFirstProgress() const {
    if (const auto progress = FirstProgress())
        Pass()->RemoveViewEvent(progress);
}

// --- Setup ---

void BattlePassQuestBadge::OnCreated() {
    BaseEventBadge::OnCreated();
    if (const auto compliance = Kelvane::ComplianceSdk::ComplianceService::Service())
        compliance->OnComplianceStateChanged.Add({this, [this](const auto &) { HideFromChildren(); }});
}
void BattlePassQuestBadge::OnStart() {
    BaseEventBadge::OnStart();
    HideFromChildren();
}
// Whether the badge has something to show: during the season, and after it as long as something can be claimed.
bool BattlePassQuestBadge::IsReady() const { return Pass() && Pass()->IsActive(); }
// Hides the whole badge, and doesn't show it again itself. Events that don't implement
// IUnderAgeSafe are left alone.
void BattlePassQuestBadge::HideFromChildren() const {
    const auto *event = dynamic_cast<const IUnderAgeSafe *>(EventModel());
    if (event && !event->IsUnderAgeSafe())
        Host()->SetActive(false);
}

void BattlePassQuestBadge::Initialize() {
    BaseEventBadge::Initialize();
    if (!Pass())
        return;
    // Clears the handlers of an earlier run, so that a second Initialize doesn't register them
    // twice.
    winHandlers.Remove();
    winHandlers.Add<SkipAirShipFlow>(this, &BattlePassQuestBadge::OnSkipAirshipFlow);
    winHandlers.Add<MatchGame::QuickWinLevel>(this, &BattlePassQuestBadge::OnQuickWin);
    AddOnce(Pass()->RefreshBadge, {this, &BattlePassQuestBadge::Refresh});
    UpdateProgress();
}
void BattlePassQuestBadge::OnDestroyed() {
    winHandlers.Remove();
    if (Pass())
        Pass()->RefreshBadge.Remove({this, &BattlePassQuestBadge::Refresh});
    BaseEventBadge::OnDestroyed();
}

// --- Display ---

// Updates the ring and the rewards. The items of the last win count only once they have flown in.
void BattlePassQuestBadge::Refresh() {
    BattlePassMainQuestModel *pass = Pass();
    if (!pass || !pass->IsQuestValid())
        return;
    // Reads and clears the flag in one go, so that a quick win doesn't also drop the event of a
    // later win.
    if (std::exchange(quickWin, false))
        DropFirstProgress();
    const auto gained = FirstProgress();
    // With 25 items now, 10 of them from the last win, the ring is drawn for 15.
    const int32_t progress = gained ? gained->CurrentProgress - gained->GrantedProgress : pass->SafeProgress();
    // Compares the rewards to claim with the tiers just gained: 3 against 2 means one was there
    // before the win, so the pip shows; 2 against 2 keeps it hidden until the animation.
    ShowRewards(*pass, gained ? gained->GrantedTier < pass->NumUnclaimedRewards() : pass->HasUnclaimedReward());
    if (!view)
        return;
    const auto [tier, inTier, goal] = pass->GetCurrentTier(progress, true);
    view->SetInnerRadialProgressBarProgress(goal > 0 ? float(inTier) / float(goal) : 0);
}

void BattlePassQuestBadge::ShowRewards(const BattlePassMainQuestModel &pass, bool wantsPip) {
    const int32_t unclaimed = pass.NumUnclaimedRewards();
    if (pipCanvas)
        pipCanvas->SetAlpha(wantsPip && unclaimed > 0 ? 1 : 0);
    if (view)
        view->SetRewardPipCount(unclaimed);
    // Set before the timer is updated, since the override below does nothing while it is true.
    pauseTimer = unclaimed > 0;
    bottomBanner->SetColor(pauseTimer ? bannerGreenColor : bannerBlueColor);
    if (pauseTimer && TimerLabel())
        TimerLabel()->SetText(ToUpper(Services::Translation()->Translate(CLAIM_KEY)));
    else
        UpdateQuestBadgeTimer();
    RewardVfxOuter->SetActive(unclaimed > 0);
    RewardVfxInner->SetActive(unclaimed > 0);
}

// Without this test the remaining time would overwrite the claim text.
void BattlePassQuestBadge::UpdateQuestBadgeTimer() {
    if (!pauseTimer)
        BaseEventBadge::UpdateQuestBadgeTimer();
}

void BattlePassQuestBadge::OnSkipAirshipFlow() {
    DropFirstProgress();
    Refresh();
}

Routine BattlePassQuestBadge::AnimateProgressBar() {
    const auto gained = FirstProgress();
    if (!gained || !Pass()->IsQuestValid())
        co_return;
    // Removed even if it has no progress to show, or it would block all later events.
    Pass()->RemoveViewEvent(gained);
    if (gained->GrantedProgress <= 0 || !view)
        co_return;
    const int32_t unclaimed = Pass()->NumUnclaimedRewards();
    // A win that gains 2 tiers takes up to three passes: two fill the ring to the end, the last
    // stops at the progress within the new tier. The view and the pass are tested anew each time,
    // as either may go during a wait.
    for (int32_t filled = 0; view && Pass(); ++filled) {
        const bool isLast = filled >= gained->GrantedTier;
        float target = 1;
        if (isLast) {
            const auto now = Pass()->GetCurrentTier(gained->CurrentProgress, true);
            target = now.goal > 0 ? std::min(float(now.progress) / float(now.goal), 1.f) : 0;
        }
        // Keeps the speed even: with a tweenDuration of 1, going from 0.25 to 1 takes 0.75
        // seconds. A target behind the ring's position takes no time rather than a negative one.
        const float duration = std::max(0.f, (target - view->GetCurrentNormalizedProgress()) * tweenDuration);
        view->AnimateInnerRadialProgressBarProgress(target, duration);
        co_await WaitForSeconds(duration);
        if (isLast)
            co_return;
        badgeAnimation->Play(rankUpAnimClip->Name());
        if (unclaimed > 0)
            pipAnimation->Play((pipCanvas->Alpha() == 0 ? pipPulseClip : pipPulseClipNoAlpha)->Name());
        co_await WaitForSeconds(1);
        // Leaves the ring full at the last tier instead of emptying it for a next one. With
        // CurrentTier 8 and a maximum of 10, that happens when filled is 1, since 1 + 8 + 1
        // reaches 10.
        if (!Pass() || filled + gained->CurrentTier + 1 >= Pass()->MaxPossibleTier())
            co_return;
        if (view)
            view->SetInnerRadialProgressBarProgress(0);
    }
}

// --- Airship notice ---

bool BattlePassQuestBadge::IsSliderPlayable(std::string_view sliderId) const {
    if (sliderId != AIRSHIP || !Pass())
        return false;
    // The check also prepares the notice's picture, or hides its container if there is no next
    // airship.
    ShowAirship();
    return !Pass()->GetNextAirshipRewardId().id.empty();
}
void BattlePassQuestBadge::ShowAirship() const {
    const std::string airship = Pass()->GetNextAirshipRewardId().id;
    airShipPromoContainer->SetActive(!airship.empty());
    if (!airship.empty())
        airshipWeakReferenceImage.LoadAndSetSprite(airshipSpriteTable->GetSpriteWeakReference(airship));
}
void BattlePassQuestBadge::PlaySlideOut(const std::string &sliderId, Delegate<void(bool isShown)> onComplete) {
    const std::string text = sliderId == AIRSHIP ? Services::Translation()->Translate(EARN_AIRSHIP_KEY) : "";
    sliderController->SlideOut(text, BadgeSliderSkin::GREEN, hudArea == HudArea::RIGHT, std::move(onComplete));
}

void BattlePassQuestBadge::Describe(TypeDescription<BattlePassQuestBadge> type) {
    using Self = BattlePassQuestBadge;
    type.Base<BaseEventBadge>()
        .Fields<&Self::view, &Self::pipCanvas, &Self::RewardVfxOuter, &Self::RewardVfxInner,
                &Self::airShipPromoContainer, &Self::airshipWeakReferenceImage, &Self::airshipSpriteTable,
                &Self::sliderController, &Self::badgeAnimation, &Self::rankUpAnimClip, &Self::pipAnimation,
                &Self::pipPulseClip, &Self::pipPulseClipNoAlpha, &Self::tweenDuration, &Self::bottomBanner,
                &Self::bannerBlueColor, &Self::bannerGreenColor>();
}
DESCRIBED_TYPE(BattlePassQuestBadge, "Tarrowby.BattlePassQuestBadge")

}
