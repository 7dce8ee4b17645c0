/*
 * Draws the hunt's map badge and holds back newly won score until an animation reveals it.
 * previousScore is what the ring has shown last. While the model's score is higher in PROGRESS or
 * CLAIM, CanTellNews() holds and the ring stays at the old value. A clip then calls
 * AnimationRadialInEvent(), which fills the ring up to the present score and saves it, and that
 * ends the news.
 */
#include "Game/EventKit/Badges/LevelNewsBadge.h"
#include "Game/LiveEvents/TreasureHunt/ITreasureHuntModels.h"
#include "Game/LiveEvents/TreasureHunt/TreasureHuntV2SharedAssets.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

using enum Norvex::PlayerFacingStates;

// The badge of the chest hunt: the current chest, in a ring that fills with the won levels.
class TreasureHuntV2Badge final : public StandardEventModelBadge<ITreasureHuntV2GemModel, LevelNewsBadge> {
    using Self = TreasureHuntV2Badge;

public:
    void PlayMapAnimations() override {
        LevelNewsBadge::PlayMapAnimations();
        // A score that rose in a state without news, such as START, is saved without an animation.
        // Otherwise it would be told as news in a later state.
        if (EventModel() && EventModel()->Score() > previousScore && !CanTellNews())
            SaveScore();
    }

    // Called by clips when the progress ring should fill.
    void AnimationRadialInEvent() {
        if (!EventModel())
            return;
        // The score may only be saved after this call. Saved earlier, both ends of the fill would
        // be equal and the ring would not move.
        View().AnimateInnerRadialProgressBarProgress(PartOf(previousScore), PartOf(EventModel()->Score()), 1);
        SaveScore();
    }

    static void Describe(TypeDescription<Self> type) {
        type.Base<StandardEventModelBadge>()
            .Fields<&Self::sharedAssets, &Self::badgeAltIconImage, &Self::lowTimeBottomContainerColor,
                    &Self::startIdleAnimationClip, &Self::inProgressIdleAnimationClip, &Self::claimIdleAnimationClip,
                    &Self::endIdleAnimationClip, &Self::progressScoreAnimationClip,
                    &Self::progressToClaimAnimationClip>()
            .Methods<&Self::AnimationRadialInEvent>();
    }

protected:
    void UpdateProgress() override {
        const auto *hunt = EventModel();
        // The exchange stores the new index and returns the old one, so a reset is noticed once.
        // The score found then counts as already shown, and the base class updates with that.
        if (hunt && std::exchange(resetIndex, hunt->ResetIndex()) != hunt->ResetIndex())
            SaveScore();
        LevelNewsBadge::UpdateProgress();
    }
    void UpdateTimer(int64_t timeLeft) override {
        LevelNewsBadge::UpdateTimer(timeLeft);
        // Time can run out while the badge is on display. The view was last drawn as PROGRESS but
        // the task is now lost, so view and marker are redrawn here.
        if (LastPresentedState() == PROGRESS && EventModel()->TaskState() == EventTaskState::Lost) {
            UpdateView(false);
            RefreshMapMarker();
        }
    }

    bool EventComplete() const override { return EventModel()->EventComplete(); }
    bool CanTellNews() const override {
        return previousScore < EventModel()->Score() && (State() == PROGRESS || State() == CLAIM);
    }
    const Clip *NewsClip() const override {
        return State() == CLAIM ? &progressToClaimAnimationClip : &progressScoreAnimationClip;
    }
    // Does nothing, since the score is saved once the progress ring has filled.
    void RememberShown() override {}

    PlayerFacingStates PresentedState() const override {
        // A win that completes the chest is first presented as PROGRESS, so that the clip leading
        // to the claim starts from the look the player saw last. Once the score is saved there is
        // no news left, and CLAIM itself is presented.
        return State() == CLAIM && CanTellNews() && LastPresentedState() == PROGRESS ? PROGRESS : State();
    }
    std::optional<StandardBadgeView::LayoutSetup> LayoutOf(PlayerFacingStates state) const override {
        if (state == LOCKED)
            return std::nullopt;
        return StandardBadgeView::LayoutSetup{
            .HasPip = state == START, .HasRewardPip = state == CLAIM, .HasRadialProgressBar = true};
    }
    void ShowIcon(PlayerFacingStates, bool) override {
        const int32_t chest = EventModel()->ChestIndex();
        View().SetMainIconSprite(sharedAssets->ChestSprite(chest, false));
        ShowOnClips(sharedAssets->ChestSprite(chest, false));
        if (badgeAltIconImage)
            badgeAltIconImage->SetSprite(sharedAssets->ChestSprite(chest, true));
        // With a goal of 10, a previous score of 3 and a present one of 5, the ring rests at 0.3
        // until the animation takes it to 0.5.
        View().SetInnerRadialProgressBarProgress(PartOf(CanTellNews() ? previousScore : EventModel()->Score()));
    }
    const Clip &IdleClip(PlayerFacingStates state) const override {
        // States not named here, LOCKED among them, use the start clip.
        return state == PROGRESS ? inProgressIdleAnimationClip
               : state == CLAIM  ? claimIdleAnimationClip
               : state == END    ? endIdleAnimationClip
                                 : startIdleAnimationClip;
    }
    std::string TimeText() const override { return EventModel()->TaskTimerText(); }
    void RefreshMapMarker() const override { EventModel()->RefreshMapMarker(); }

private:
    // A goal of 0 or less counts as 1, which avoids a division by zero.
    float PartOf(int32_t score) const { return float(score) / float(std::max(1, EventModel()->Goal())); }
    void SaveScore() { previousScore = EventModel()->Score(); }

    Ref<TreasureHuntV2SharedAssets> sharedAssets;
    Ref<Image> badgeAltIconImage;
    Clip startIdleAnimationClip, inProgressIdleAnimationClip, claimIdleAnimationClip, endIdleAnimationClip;
    Clip progressScoreAnimationClip, progressToClaimAnimationClip;

    // The score that the progress ring has shown last, and the hunt's ResetIndex() at that time, or -1 if nothing was
    // shown yet.
    int32_t previousScore = 0;
    int32_t resetIndex = -1;
};
DESCRIBED_TYPE(TreasureHuntV2Badge, "Tarrowby.TreasureHuntV2Badge")

}
