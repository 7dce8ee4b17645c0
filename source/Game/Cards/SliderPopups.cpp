/*
 * Builds a row of progress badges, animates them in turn and scrolls the row if it is wider than
 * its viewport. Setup creates and measures the badges, and OnShowComplete starts the routines that
 * play and scroll them. A run ends in the trigger ANIMS_COMPLETE, set either by AnimateBadges or
 * by a tap. badgeAnimators holds what is still to be played and destroyOnHide what has to be
 * destroyed, so a badge may be in the second list without being in the first. The pre-game variant
 * replaces the text and the choice of slider, and a flow step decides whether to open a popup at
 * all.
 */
#include "Game/Cards/SliderPopups.h"

#include "Game/Configuration/SmallFeatureConfig.h"
#include "Game/Levels/LevelStateManager.h"
#include "MatchGame/Presentation/ILevelManager.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/CanvasOverlay.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Canvas/CanvasGroup.h"
#include "Hostside/Canvas/Layout.h"
#include "Hostside/Frames/FrameTime.h"

namespace Tarrowby {

using Norvex::ServiceRef;
using Norvex::Services;

static constexpr std::string_view ANIMS_COMPLETE = "AnimsComplete";

// A badge plays until its animator is in the state "Wait" and, for a video badge, its own
// animation has finished too. A null or inactive animator counts as done, so AnimateBadges can't
// wait forever for a badge that has gone.
static bool IsBadgePlaying(const Animator *badge) {
    if (!badge || !badge->IsActiveAndEnabled())
        return false;
    const auto video = badge->GetComponent<IPostLevelVideoAdRewardBadge>();
    return badge->CurrentState().name != "Wait" || (video && !video->HasFinishedAnimating());
}

// --- Showing badges ---

bool AchievementsSliderPopup::Setup() {
    // Removes what a forced close has left.
    StopAnimating();
    DestroyBadges();
    // Activates the popup first: after an earlier showing it is inactive, and its badges could neither be found nor
    // measured.
    Host()->SetActive(true);
    GenerateBadges();
    SetText();
    if (badgeCount == 0)
        return true;
    // Takes only animators that sit on the same object as a badge; those of a badge's inner parts
    // are left out.
    for (Animator *animator : badgeContainer->GetComponentsInChildren<Animator>()) {
        if (animator->GetComponent<AbstractProgressBadge>())
            badgeAnimators.emplace_back(animator);
    }
    // Merging comes before the layout, so that the measured width no longer includes the badges it
    // switches off.
    CheckForMultipleTicketBadges();
    // The layout is needed now, since OnShowComplete and AnimateScroll read the width of the
    // container.
    Layout::RebuildImmediately(badgeContainer.Get());
    for (const Ref<Animator> &animator : badgeAnimators)
        animator->SetTrigger(HIDE_TRIGGER);
    return true;
}

void AchievementsSliderPopup::GenerateBadges() {
    // Without a manager destroyOnHide stays as DestroyBadges left it in Setup, which is empty, and
    // the count becomes 0.
    if (badgeManager)
        destroyOnHide = badgeManager->GenerateBadges(*badgeContainer, badgeContext);
    badgeCount = destroyOnHide.size();
}

void AchievementsSliderPopup::SetText() {
    auto *state = ServiceRef<MatchGame::ILevelManager>()->GetModule<LevelStateManager>();
    // Either the stored state or a fresh check is enough for a win. With no state or no loaded
    // level the fail text is used.
    const bool isWon =
        state && state->IsLevelLoaded() &&
        (state->State == MatchGame::LevelState::WON || state->CheckState() == MatchGame::LevelState::WON);
    sliderText->SetText(Services::Translation()->Translate(isWon ? "post_game_slider_text" : "post_game_fail_text"));
}

// With a shop badge for 3 tickets and a video badge for 2, the shop badge is destroyed and the
// video badge shows "5". If there are several video badges, the last one shows the total; the
// others are no longer played but stay in destroyOnHide, so they are destroyed with the rest.
void AchievementsSliderPopup::CheckForMultipleTicketBadges() {
    std::vector<Ref<Animator>> shopBadges, videoBadges;
    int32_t total = 0;
    for (const Ref<Animator> &badge : badgeAnimators) {
        const auto video = badge->GetComponent<IPostLevelVideoAdRewardBadge>();
        // Tested first, so a badge with both components counts once, as a shop badge.
        if (const auto shop = badge->GetComponent<IPrizeShopProgressBadge>()) {
            total += shop->GetTicketCount();
            shopBadges.push_back(badge);
        } else if (video && video->RewardKey() == "PrizeShopTickets") {
            total += video->GetQuantityIncrease();
            videoBadges.push_back(badge);
        }
    }
    // Shop badges alone are never merged, and a single video badge already shows its own number.
    if (videoBadges.empty() || shopBadges.size() + videoBadges.size() < 2)
        return;

    for (const Ref<Animator> &badge : shopBadges) {
        const Ref<AbstractProgressBadge> view = badge->GetComponent<AbstractProgressBadge>();
        std::erase(badgeAnimators, badge);
        // This badge is destroyed here, so it must not stay in the list that DestroyBadges works
        // through.
        std::erase(destroyOnHide, view);
        view->UnbindComponents();
        view->Host()->SetActive(false);
        Destroy(view->Host());
    }
    videoBadges.back()->GetComponent<IPostLevelVideoAdRewardBadge>()->SetQuantityIncreaseText(std::to_string(total));
    videoBadges.pop_back();
    for (const Ref<Animator> &badge : videoBadges)
        std::erase(badgeAnimators, badge);
}

void AchievementsSliderPopup::OnShowComplete() {
    BasePopup::OnShowComplete();
    GetComponent<CanvasGroup>()->SetInteractable(false);
    GetComponent<CanvasGroup>()->SetBlocksRaycasts(false);
    // A trigger left over from an earlier showing could otherwise end this one at once.
    GetComponent<Animator>()->ResetTrigger(ANIMS_COMPLETE);
    ServiceRef<Norvex::CanvasOverlay>()->OnClick.Add(Delegate(this, &AchievementsSliderPopup::OnCanvasOverlayClick));
    // The test of badgeCount also keeps AnimateScroll from dividing by zero.
    if (scrollRect && badgeCount > 0 && badgeContainer->Width() > scrollRect->Viewport()->Width())
        animateScroll = StartRoutine(AnimateScroll());
    animateBadges = StartRoutine(AnimateBadges());
}

Routine AchievementsSliderPopup::AnimateBadges() {
    // A copy, because the routine is suspended between frames and a change to badgeAnimators would
    // invalidate the loop. A badge may be destroyed meanwhile, hence the null check.
    const std::vector<Ref<Animator>> badges = badgeAnimators;
    for (const Ref<Animator> &badge : badges) {
        if (badge)
            badge->SetTrigger("Scale");
        while (IsBadgePlaying(badge.Get()))
            co_await NextFrame();
    }
    // Without badges the loop is skipped, but the pause still applies before the popup ends.
    co_await WaitForSeconds(pauseTime);
    GetComponent<Animator>()->SetTrigger(ANIMS_COMPLETE);
}

// Scrolls by four badges a second, after a pause for the badges that are seen at first.
Routine AchievementsSliderPopup::AnimateScroll() {
    const float scrollX = -badgeContainer->Rect().x;
    const float scrollWidth = badgeContainer->Width() - scrollRect->Viewport()->Width();
    const float itemWidth = badgeContainer->Width() / float(badgeCount);
    Vector3 place = badgeContainer->LocalPosition();
    // The offset starts one viewport width below zero and is clamped for the position, which makes
    // the initial pause. With a viewport of 800 and 6 badges in 1200, a badge is 200 wide and the
    // speed 800 a second: one second of rest, then half a second for the remaining 400.
    for (float offset = -scrollRect->Viewport()->Width();;) {
        place.x = scrollX - std::max(offset, 0.0f);
        badgeContainer->SetLocalPosition(place);
        if (offset >= scrollWidth)
            break;
        co_await NextFrame();
        // The limit makes the last step land exactly on scrollWidth, which ends the loop.
        offset = std::min(offset + FrameTime::Delta() * itemWidth * 4, scrollWidth);
    }
}

void AchievementsSliderPopup::OnCanvasOverlayClick() {
    if (!IsShowing())
        return;
    // Stops the routines first, so that AnimateBadges can't set the trigger a second time.
    StopAnimating();
    GetComponent<Animator>()->SetTrigger(ANIMS_COMPLETE);
}

void AchievementsSliderPopup::StopAnimating() {
    // Undoes what OnShowComplete has started. Setup calls this too, so it has to work when nothing
    // is running.
    ServiceRef<Norvex::CanvasOverlay>()->OnClick.Remove(Delegate(this, &AchievementsSliderPopup::OnCanvasOverlayClick));
    animateScroll.Stop();
    animateBadges.Stop();
}

void AchievementsSliderPopup::Close() {
    StopAnimating();
    BasePopup::Close();
}

void AchievementsSliderPopup::OnHideComplete() {
    // The badges are kept until the popup is hidden, not just until Close, so they don't vanish
    // while it is still on screen.
    DestroyBadges();
    BasePopup::OnHideComplete();
}

void AchievementsSliderPopup::DestroyBadges() {
    badgeAnimators.clear();
    // The exchange empties the list before the loop, so a second call finds nothing to destroy.
    for (const Ref<AbstractProgressBadge> &badge : std::exchange(destroyOnHide, {})) {
        if (!badge)
            continue;
        badge->Host()->SetActive(false);
        Destroy(badge->Host());
    }
}

// --- Good luck banner ---

void PreGameSliderPopup::OnCreated() {
    AchievementsSliderPopup::OnCreated();
    // Replaces the default context; GenerateBadges hands it to the badge manager.
    badgeContext = ProgressBadgeContext::PREGAME_SLIDER;
}

void PreGameSliderPopup::GenerateBadges() {
    // The base must run first, because it sets the badgeCount that chooses the slider.
    AchievementsSliderPopup::GenerateBadges();
    generalSlider->SetActive(badgeCount == 0);
    collectionSlider->SetActive(badgeCount > 0);
}

void PreGameSliderPopup::SetText() {
    sliderText->SetText(Services::Translation()->Translate("pregame_revamp_attempt"));
}

void PreLevelGoodLuckBannerCheck::PerformAction(Animator &animator) {
    // When switched off, the step sets its affirmative trigger itself, so the animator can move on
    // without a popup.
    if (Services::Config()->Get<SmallFeatureConfig>()->disablePreLevelGoodLuckBanner)
        animator.SetTrigger(AffirmativeTrigger());
    else
        DisplayPopup::PerformAction(animator);
}

void AchievementsSliderPopup::Describe(TypeDescription<AchievementsSliderPopup> type) {
    // Lists what has to be supplied from outside. The count, the badge lists and the routines are
    // filled anew at each showing.
    type.Base<BasePopup>()
        .Fields<&AchievementsSliderPopup::badgeContainer, &AchievementsSliderPopup::badgeManager,
                &AchievementsSliderPopup::scrollRect, &AchievementsSliderPopup::sliderText,
                &AchievementsSliderPopup::pauseTime, &AchievementsSliderPopup::badgeContext>();
}
void PreGameSliderPopup::Describe(TypeDescription<PreGameSliderPopup> type) {
    type.Base<AchievementsSliderPopup>()
        .Fields<&PreGameSliderPopup::generalSlider, &PreGameSliderPopup::collectionSlider>();
}
void PreLevelGoodLuckBannerCheck::Describe(TypeDescription<PreLevelGoodLuckBannerCheck> type) {
    type.Base<DisplayPopup>();
}
DESCRIBED_TYPE(AchievementsSliderPopup, "Tarrowby.AchievementsSliderPopup")
DESCRIBED_TYPE(PreGameSliderPopup, "Tarrowby.PreGameSliderPopup")
DESCRIBED_TYPE(PreLevelGoodLuckBannerCheck, "Tarrowby.PreLevelGoodLuckBannerCheck")

}
