#pragma once

#include "Game/EventKit/Gem/IGemModel.h"
#include "Game/Map/Badges/StandardBadgeView.h"
#include "Game/Map/Badges/StandardEventModelBadge.h"
#include "Game/Map/Badges/StandardizedBadgeTweens.h"

namespace Hostside {
class Animator;
class Material;
}

// Common parts of the badges of rankings, whose template is content/events/shared/contests/RankingBadge.json.
namespace Tarrowby {

class SimpleTooltip;

// The part of a badge whose animator slides notices out and has points fly in. A badge derives from this in addition to
// its usual base class, and describes these members with DescribeNotices.
class BadgeWithRankingNotices : public IBadgeWithSlider, public IStandardizedBadgeTweenController {
public:
    static constexpr std::string_view DEFAULT_IDLE_STATE = "DefaultIdle";
    static constexpr std::string_view CLAIM_IDLE_TRIGGER = "ClaimIdle";
    static constexpr std::string_view CLAIM_IDLE_COMPLETE_TRIGGER = "ClaimIdleComplete";
    static constexpr std::string_view STARTED_TRIGGER = "Started";
    static constexpr std::string_view GAIN_STARS_TRIGGER = "GainStars";
    static constexpr std::string_view RANK_UP_TRIGGER = "RankUp";
    static constexpr std::string_view RANK_DOWN_TRIGGER = "RankDown";
    static constexpr std::string_view HIDE_SLIDER_TRIGGER = "HideSlider";
    static constexpr std::string_view PROGRESSION_BAR_FLY_OUT_TRIGGER = "ProgressionBarFlyOut";

    void PlaySlideIn(Action onComplete) override;
    void CleanupSlider() override;
    std::string DebugInfoString() const override;

    Tarrowby::StandardizedBadgeTweenController *StandardizedBadgeTweenController() const override {
        return standardizedBadgeTweenController.Get();
    }
    int32_t ScoreDeltaToTween() const override { return scoreDeltaToTween; }

    // These three functions are called by the animator's clips: when a notice has slid out, when it has slid back, and
    // when the new rank is to be shown.
    void OnSliderShowComplete();
    void OnSliderHideComplete();
    virtual void UpdateBadgeRankText() = 0;

protected:
    template <typename Badge>
    static void DescribeNotices(TypeDescription<Badge> &type) {
        type.template Fields<
                &BadgeWithRankingNotices::rankChangeLabel, &BadgeWithRankingNotices::startedTextMaterial,
                &BadgeWithRankingNotices::rankUpTextMaterial, &BadgeWithRankingNotices::rankDownTextMaterial,
                &BadgeWithRankingNotices::standardizedBadgeTweenController, &BadgeWithRankingNotices::badgeAnimator>()
            .template Method<&Badge::OnSliderShowComplete>("OnSliderShowComplete")
            .template Method<&Badge::OnSliderHideComplete>("OnSliderHideComplete")
            .template Method<&Badge::UpdateBadgeRankText>("UpdateBadgeRankText");
    }

    // Puts the animator back into its idle state. Called each time that the badge is enabled.
    void ResetAnimator() const;
    void Trigger(std::string_view trigger) const;
    void FlyIn(int32_t points);

    // Prepares the next notice. The callback gets whether it was shown.
    void BeginNotice(Delegate<void(bool isShown)> onComplete);
    void SlideOutStarted() const { SlideOut("all_started", startedTextMaterial, STARTED_TRIGGER); }
    void SlideOutRankUp() const { SlideOut("all_rankup", rankUpTextMaterial, RANK_UP_TRIGGER); }
    void SlideOutRankDown() const { SlideOut("all_rankdown", rankDownTextMaterial, RANK_DOWN_TRIGGER); }

    Action onSliderHideComplete;

private:
    void ResetTriggers() const;
    void SlideOut(std::string_view textKey, const Ref<Material> &material, std::string_view trigger) const;

    Ref<Label> rankChangeLabel;
    Ref<Material> startedTextMaterial, rankUpTextMaterial, rankDownTextMaterial;
    Ref<Tarrowby::StandardizedBadgeTweenController> standardizedBadgeTweenController;
    Ref<Animator> badgeAnimator;

    int32_t scoreDeltaToTween = 0;
    Delegate<void(bool isShown)> onSliderShowComplete;
};

// The base of badges for user events with a ranking. Only the servers know the final ranking, so when the time is over,
// the badge asks them; if they can't be reached, it tells the player. Derive from StandardEventModelBadge<TModel,
// ServerRankingBadge>.
class ServerRankingBadge : public StandardizedEventBadge {
public:
    void Deactivate() override;

    static void Describe(TypeDescription<ServerRankingBadge> type);

protected:
    // Draws the badge for cachedPlayerFacingState. With hasNewsToCome, it still shows the player's old place, as the
    // new one is about to be announced.
    virtual void SetupView(bool hasNewsToCome) = 0;
    // Called when the servers have sent the final ranking.
    virtual void OnFinalEventFetched(IGemModel &model) {}

    // Called at each refresh, before anything is drawn.
    void BeginRefresh();
    void FetchFinalEvent(IGemModel &model);
    // Whether to fetch the final ranking: the time is over, and no missing connection has been reported since the last
    // refresh.
    bool MustFetchFinalEvent(int64_t timeLeft) const { return timeLeft < 1 && canShowConnectionTooltip; }
    void OnGetUserEventFail();
    // Tells the player that the connection is missing, once for each refresh.
    void ShowInternetTooltip();
    void ShowTooltip(std::string_view textKey) const;
    void ShowBanner(const std::string &text, const Color &color) const;
    void Warn(std::string_view what) const;

    Ref<StandardBadgeView> view;
    Color startBottomContainerColor, progressBottomContainerColor, progressBottomContainerColorOnLowTime;
    Color claimBottomContainerColor, endBottomContainerColor;

    Norvex::PlayerFacingStates cachedPlayerFacingState = Norvex::PlayerFacingStates::START;
    // Whether the ranking has changed, and the badge hasn't shown the change yet.
    bool canAnimateInMapProgress = false;
    int32_t lastLeaderboardVersion = 0;

private:
    void OnGetUserEventSuccess(IGemModel &model);

    Ref<SimpleTooltip> simpleTooltip;
    Ref<Label> simpleTooltipLabel;
    bool canShowConnectionTooltip = false;
    bool connectionTooltipShown = false;
};

}
