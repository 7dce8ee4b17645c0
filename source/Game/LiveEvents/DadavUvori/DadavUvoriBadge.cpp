/*
 * Draws the event's badge and chooses the clips that tell the player of a changed rank or an
 * unseen streak. While such a clip is pending, the badge keeps its old look: the last displayed
 * rank, and the progress state even if the event has moved on to claiming. RememberShown then
 * tells the model that the rank and streak were displayed.
 */
#include "Game/LiveEvents/DadavUvori/DadavUvoriBadge.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using enum Norvex::PlayerFacingStates;

// --- News ---

bool DadavUvoriBadge::CanTellNews() const { return State() == PROGRESS || (State() == CLAIM && HasUnseenStreak()); }

// A negative RankDelta wins over a streak: at -2 the rank-up clip plays whether or not a streak is
// unseen. At +1 the streak decides between two clips, and at 0 only a streak gives a clip. Null
// means there is nothing to play.
const DadavUvoriBadge::Clip *DadavUvoriBadge::NewsClip() const {
    const Clips &own = CurrentClips();
    if (RankDelta() < 0)
        return &own.progressRankUpAnimationClip;
    if (RankDelta() > 0)
        return HasUnseenStreak() ? &own.progressScoreRankDownAnimationClip : &own.progressRankDownAnimationClip;
    return HasUnseenStreak() ? &own.progressScoreAnimationClip : nullptr;
}

// Confirms both at once, since one clip can tell of rank and streak together. Needs a bound model.
void DadavUvoriBadge::RememberShown() {
    EventModel()->RankDisplayed();
    EventModel()->StreakEarnedDisplayed();
}

// Despite being const, this query has an effect, so it isn't free to call at will. A streak
// without a change of rank doesn't mark anything.
float DadavUvoriBadge::GetAnimationTimeInternal() const {
    // Keeps UpdateProgress from redrawing the badge before the clip begins: until then, it shows the old rank.
    if (EventModel() && CanTellNews() && HasRankChanged())
        MarkNewsAsPlaying();
    return LevelNewsBadge::GetAnimationTimeInternal();
}

// Holds back the claim look so that the streak is still told in the progress look. This applies
// only if progress was presented last; a badge that goes from START straight to CLAIM shows CLAIM
// at once.
DadavUvoriBadge::PlayerFacingStates DadavUvoriBadge::PresentedState() const {
    return State() == CLAIM && HasUnseenStreak() && LastPresentedState() == PROGRESS ? PROGRESS : State();
}

// --- Layout ---

std::optional<StandardBadgeView::LayoutSetup> DadavUvoriBadge::LayoutOf(PlayerFacingStates state) const {
    // A locked badge has no layout.
    if (state == LOCKED)
        return std::nullopt;
    return StandardBadgeView::LayoutSetup{.HasPip = state == START, .HasRewardPip = state == CLAIM};
}

// If the player was last shown rank 5 and now has rank 3, a pending animation makes this write 5,
// so that the clip can start from the old rank. Otherwise the current rank is written.
void DadavUvoriBadge::ShowIcon(PlayerFacingStates state, bool willDisplayRankChangeAnimations) {
    const DadavUvoriQuestModel &race = *EventModel();
    Sprite *const donut = dadavUvoriSharedAssets->CurrentRepaintDonutSprite(race);
    View().SetMainIconSprite(race.DonutDuelEnabled() ? donutDuelBadgeIcon.Get() : donut);
    // The clips get the donut even in a duel, when the main icon is the duel's own.
    ShowOnClips(donut);
    if (donutDuelBadgeBacking)
        donutDuelBadgeBacking->SetActive(race.DonutDuelEnabled());
    if (state == START)
        View().SetMainIconTextText("");
    else if (state == PROGRESS && willDisplayRankChangeAnimations)
        View().SetMainIconTextText(ToText(race.LastDisplayedRank()));
    else
        UpdateRankText();
}

// Tests for a model itself, because it is also listed among the described methods and so isn't
// tied to ShowIcon, which needs one.
void DadavUvoriBadge::UpdateRankText() {
    if (EventModel())
        View().SetMainIconTextText(ToText(EventModel()->GetPlayerLeaderboardRank()));
}

const DadavUvoriBadge::Clip &DadavUvoriBadge::IdleClip(PlayerFacingStates state) const {
    const Clips &own = CurrentClips();
    switch (state) {
    case START:
        return own.defaultIdleAnimationClip;
    case PROGRESS:
        return own.optedInIdleAnimationClip;
    case CLAIM:
        return own.claimIdleAnimationClip;
    case END:
        return own.endIdleAnimationClip;
    // LOCKED ends up here too, as it has no idle clip of its own.
    default:
        Norvex::Services::GetLogger<DadavUvoriBadge>().Warn("DadavUvoriBadge - unknown state {0}", NameOf(state));
        return own.defaultIdleAnimationClip;
    }
}

Color DadavUvoriBadge::BannerColor(PlayerFacingStates state) const {
    // In START and CLAIM a duel keeps the usual colours.
    const bool isOfDuel = EventModel()->DonutDuelEnabled() && (state == PROGRESS || state == END);
    return isOfDuel ? donutDuelProgressEndBottomContainerColor : LevelNewsBadge::BannerColor(state);
}

void DadavUvoriBadge::Clips::Describe(TypeDescription<Clips> type) {
    type.Fields<&Clips::defaultIdleAnimationClip, &Clips::optedInIdleAnimationClip, &Clips::claimIdleAnimationClip,
                &Clips::endIdleAnimationClip, &Clips::progressRankUpAnimationClip,
                &Clips::progressRankDownAnimationClip, &Clips::progressScoreAnimationClip,
                &Clips::progressScoreRankDownAnimationClip>();
}
void DadavUvoriBadge::Describe(TypeDescription<DadavUvoriBadge> type) {
    using Self = DadavUvoriBadge;
    // The low-time colour is described under a name that differs from its member, so renaming the
    // member must leave that text alone.
    type.Base<StandardEventModelBadge>()
        .Fields<&Self::leaderboardRefreshIntervalInSeconds, &Self::dadavUvoriSharedAssets, &Self::clips,
                &Self::donutDuelClips, &Self::donutDuelBadgeIcon, &Self::donutDuelBadgeBacking,
                &Self::donutDuelProgressEndBottomContainerColor>()
        .Field<&Self::lowTimeBottomContainerColor>("progressBottomContainerColorOnLowTime")
        .Methods<&Self::UpdateRankText>();
}
DESCRIBED_TYPE(DadavUvoriBadge, "Tarrowby.DadavUvoriBadge")

}
