/*
 * Chooses what the sprint's badge shows in each player-facing state and which clip tells of a
 * change. The rank, score and prerequisite wins last remembered are the yardstick for news:
 * RememberShown() stores them, and NewsClip() picks a clip by how the race differs from them.
 * PresentedState() can hold back a new state, so that the badge still has its old look when the
 * clip begins. ShowIcon() does the same for the rank, which UpdateRankText() later brings up to
 * date.
 */
#include "Game/LiveEvents/SugarSprint/VazedUreradV2Badge.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

using enum Norvex::PlayerFacingStates;

// Has to run before the base class looks for news. If the stored index is 1 and the race's is 2,
// the exchange stores 2 and returns 1, so the values are remembered once; on the next call both
// are 2.
void VazedUreradV2Badge::UpdateProgress() {
    // Treats the values of a new race as already seen, so that they don't count as news.
    if (const auto *race = EventModel(); race && std::exchange(resetIndex, race->ResetIndex()) != race->ResetIndex())
        RememberShown();
    LevelNewsBadge::UpdateProgress();
}

// --- News ---

bool VazedUreradV2Badge::CanTellNews() const { return State() == PROGRESS || (State() == CLAIM && HasScored()); }

// The first match wins: the opening of the race goes before any change of rank, and a change of
// rank before a mere score. A negative delta is a climb, as a smaller rank is better. Null means
// that there is nothing to tell.
const VazedUreradV2Badge::Clip *VazedUreradV2Badge::NewsClip() const {
    if (State() == PROGRESS && HasJustOpened())
        return &unlockAnimationClip;
    if (RankDelta() < 0)
        return &progressRankUpAnimationClip;
    if (RankDelta() > 0)
        return HasScored() ? &progressScoreRankDownAnimationClip : &progressRankDownAnimationClip;
    return HasScored() ? &progressScoreAnimationClip : nullptr;
}

// Needs an event model; UpdateProgress() checks for one before it calls this.
void VazedUreradV2Badge::RememberShown() {
    previousRank = EventModel()->GetPlayerLeaderboardRank(0);
    previousScore = EventModel()->Score();
    previousPreLevelsWon = EventModel()->PrerequisiteLevelsWon();
}

// Holds the old state only if it was the last one presented. A badge that last showed something
// else goes straight to the real state, as there is no old look to start from.
VazedUreradV2Badge::PlayerFacingStates VazedUreradV2Badge::PresentedState() const {
    const PlayerFacingStates state = State();
    if (state == PROGRESS && HasJustOpened() && LastPresentedState() == LOCKED)
        return LOCKED;
    if (state == CLAIM && HasScored() && LastPresentedState() == PROGRESS)
        return PROGRESS;
    return state;
}

// --- Appearance ---

bool VazedUreradV2Badge::IsWaiting() const {
    const EventTaskState task = EventModel()->TaskState();
    return task == EventTaskState::NotStarted || task == EventTaskState::Prerequisite;
}

std::optional<StandardBadgeView::LayoutSetup> VazedUreradV2Badge::LayoutOf(PlayerFacingStates state) const {
    // A goal of a single win has no partial progress to show, so the radial bar needs a goal above
    // 1. ShowIcon() fills the bar under the same condition.
    const bool countsWins = EventModel()->PrerequisiteLevelGoal() > 1 && (state == START || state == LOCKED);
    return StandardBadgeView::LayoutSetup{
        .HasPip = state == START, .HasRewardPip = state == CLAIM, .HasRadialProgressBar = countsWins};
}

void VazedUreradV2Badge::ShowIcon(PlayerFacingStates state, bool willDisplayRankChangeAnimations) {
    const VazedUreradV2QuestModel &race = *EventModel();
    if (backingImage)
        backingImage->SetColor(vazedUreradV2SharedAssets->CurrentTierColor(race));
    if (state == START || state == LOCKED)
        View().SetMainIconTextText("");
    else if (state == PROGRESS && willDisplayRankChangeAnimations)
        View().SetMainIconTextText(ToText(previousRank));
    else
        UpdateRankText();

    Sprite *const trophy = vazedUreradV2SharedAssets->CurrentTrophySprite(race);
    View().SetMainIconSprite(trophy);
    // Clips may have moved the icon and its container, so both go back to their neutral pose
    // before the next one plays.
    View().ResetMainIconScale();
    View().ResetMainIconRotation();
    iconContainer->SetLocalRotation(Quaternion::Identity);
    iconContainer->SetLocalScale(Vector3::One);
    // An ended event whose task is still waiting for its start or its prerequisite shows no
    // trophy. IdleClip() treats this case as locked, too.
    View().SetMainIconActive(state == PROGRESS || state == CLAIM || (state == END && !IsWaiting()));
    if (flags.size() > 1) {
        flags[0]->SetLocalEulerAngles({0, 0, -flagRotation});
        flags[1]->SetLocalEulerAngles({0, 0, flagRotation});
    }
    ShowOnClips(trophy);
    // The goal above 1 also rules out a division by zero; 1 win of 4 fills a quarter.
    if ((state == START || state == LOCKED) && race.PrerequisiteLevelGoal() > 1)
        View().SetInnerRadialProgressBarProgress(float(race.PrerequisiteLevelsWon()) /
                                                 float(race.PrerequisiteLevelGoal()));
}

// Also listed among the methods in Describe(), so it can be called from outside while a clip
// plays, to replace the previous rank that ShowIcon() left in the text. The model may be gone by
// then.
void VazedUreradV2Badge::UpdateRankText() {
    if (EventModel())
        View().SetMainIconTextText(ToText(EventModel()->GetPlayerLeaderboardRank(0)));
}

const VazedUreradV2Badge::Clip &VazedUreradV2Badge::IdleClip(PlayerFacingStates state) const {
    switch (state) {
    case PROGRESS:
        return inProgressIdleAnimationClip;
    case CLAIM:
        return claimIdleAnimationClip;
    case END:
        return IsWaiting() ? lockedIdleAnimationClip : endIdleAnimationClip;
    default:
        return lockedIdleAnimationClip;
    }
}

// Only the locked state has a colour of its own here; the base class decides the others.
Color VazedUreradV2Badge::BannerColor(PlayerFacingStates state) const {
    return state == LOCKED ? lockedBottomContainerColor : LevelNewsBadge::BannerColor(state);
}
bool VazedUreradV2Badge::CountsDown(PlayerFacingStates state) const {
    return state == START || state == PROGRESS || state == LOCKED;
}

void VazedUreradV2Badge::Describe(TypeDescription<VazedUreradV2Badge> type) {
    using Self = VazedUreradV2Badge;
    type.Base<StandardEventModelBadge>()
        .Fields<&Self::leaderboardRefreshIntervalInSeconds, &Self::vazedUreradV2SharedAssets, &Self::backingImage,
                &Self::iconContainer, &Self::flags, &Self::lockedBottomContainerColor,
                &Self::lowTimeBottomContainerColor, &Self::lockedIdleAnimationClip, &Self::inProgressIdleAnimationClip,
                &Self::claimIdleAnimationClip, &Self::endIdleAnimationClip, &Self::progressRankUpAnimationClip,
                &Self::progressRankDownAnimationClip, &Self::progressScoreAnimationClip,
                &Self::progressScoreRankDownAnimationClip, &Self::unlockAnimationClip>()
        .Methods<&Self::UpdateRankText>();
}
DESCRIBED_TYPE(VazedUreradV2Badge, "Tarrowby.VazedUreradV2Badge")

}
