/*
 * Draws a map badge in two steps. UpdateView draws the state that PresentedState gives, which may
 * lag behind the real one, and PlayMapAnimations then plays the clip of what has changed. At the
 * end of that clip, ProgressAnimationOver redraws the badge and returns it to an idle clip. Until
 * then, isPlayingProgressAnimation keeps UpdateProgress from drawing over the clip. UpdateTimer
 * keeps the banner's time and colour current between full draws.
 */
#include "Game/EventKit/Badges/LevelNewsBadge.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using enum Norvex::PlayerFacingStates;

// --- Map animations ---

void LevelNewsBadge::PlayMapAnimations() {
    if (!Event() || !CanTellNews())
        return;
    if (const Clip *news = NewsClip()) {
        Play(*news);
        isPlayingProgressAnimation = true;
    } else {
        PlayIdleClip(State());
    }
    // Must come after NewsClip has been asked, since it marks the changes as seen. The new state
    // isn't drawn here; that waits for ProgressAnimationOver.
    RememberShown();
}

void LevelNewsBadge::ProgressAnimationOver() {
    isPlayingProgressAnimation = false;
    if (!Event())
        return;
    UpdateView(false);
    // UpdateView has just started the idle clip of the presented state. This one goes by the real
    // state, in case the two still differ.
    PlayIdleClip(State());
}

float LevelNewsBadge::GetAnimationTimeInternal() const { return Event() && CanTellNews() && NewsClip() ? newsTime : 0; }

void LevelNewsBadge::Play(const Clip &clip) const {
    badgeAnimation->Stop();
    if (clip)
        badgeAnimation->Play(clip->Name());
}

void LevelNewsBadge::PlayIdleClip(PlayerFacingStates state) {
    isPlayingProgressAnimation = false;
    Play(IdleClip(state));
}

// --- Drawing ---

void LevelNewsBadge::UpdateProgress() {
    // A running news clip is left alone while the real state is the same as at the last draw. A
    // change of state, say from PROGRESS to CLAIM, is drawn at once, and ShowState then replaces
    // the clip with an idle one.
    if (Event() && !(isPlayingProgressAnimation && lastPresentedState == State()))
        UpdateView(HasRankChanged());
}

void LevelNewsBadge::UpdateView(bool willDisplayRankChangeAnimations) {
    const PlayerFacingStates presented = PresentedState();
    if (const auto layout = LayoutOf(presented))
        view->SetLayout(*layout);
    ShowIcon(presented, willDisplayRankChangeAnimations);
    ShowState(presented);
    // Holds the real state, not the drawn one, because UpdateProgress compares it with State().
    lastPresentedState = State();
}

void LevelNewsBadge::ShowState(PlayerFacingStates state) {
    lowTime = CanBeOnLowTime(state) && IsOnLowTime();
    view->SetBottomContainerImageTint(lowTime ? lowTimeBottomContainerColor : BannerColor(state));
    view->SetBottomContainerText(BannerText(state));
    if (state == CLAIM)
        view->SetRewardPipCount(1);
    PlayIdleClip(state);
}

void LevelNewsBadge::ShowOnClips(Sprite *sprite) const {
    if (progressAnimationImage)
        progressAnimationImage->SetSprite(sprite);
}

Color LevelNewsBadge::BannerColor(PlayerFacingStates state) const {
    return state == PROGRESS ? progressBottomContainerColor
           : state == CLAIM  ? claimBottomContainerColor
           : state == END    ? endBottomContainerColor
                             : startBottomContainerColor;
}

std::string LevelNewsBadge::BannerText(PlayerFacingStates state) const {
    if (CountsDown(state))
        return TimeText();
    return Norvex::Services::Translation()->Translate(state == CLAIM ? CLAIM_KEY : state == END ? END_KEY : START_KEY);
}

bool LevelNewsBadge::CanBeOnLowTime(PlayerFacingStates state) const { return state == START || state == PROGRESS; }

// --- Time ---

void LevelNewsBadge::OnDisabled() {
    secondsElapsed = 0;
    StandardizedEventBadge::OnDisabled();
}

void LevelNewsBadge::UpdateTimer(int64_t) {
    if (EventComplete()) {
        RemoveUpdateQuestBadgeTimer();
        UpdateView(false);
        return RefreshMapMarker();
    }
    // Counts the calls of this method: with an interval of 30, the 30th call updates the
    // leaderboard and the count starts again from 0. An interval of 0 turns this off.
    if (LeaderboardRefreshInterval() > 0 && ++secondsElapsed >= LeaderboardRefreshInterval()) {
        secondsElapsed = 0;
        UpdateLeaderboard();
        UpdateView(false);
    }
    if (!CountsDown(State()))
        return;
    if (!lowTime && IsOnLowTime()) {
        lowTime = true;
        view->SetBottomContainerImageTint(lowTimeBottomContainerColor);
    }
    view->SetBottomContainerText(TimeText());
}

void LevelNewsBadge::Describe(TypeDescription<LevelNewsBadge> type) {
    using Self = LevelNewsBadge;
    type.Base<StandardizedEventBadge>()
        .Abstract()
        .Fields<&Self::view, &Self::progressAnimationImage, &Self::badgeAnimation, &Self::startBottomContainerColor,
                &Self::progressBottomContainerColor, &Self::claimBottomContainerColor, &Self::endBottomContainerColor>()
        .Methods<&Self::ProgressAnimationOver>();
}

}
