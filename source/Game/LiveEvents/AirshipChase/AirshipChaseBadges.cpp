/*
 * Shows the airship race's state, place and time left on a badge, for a day race and a night race.
 * Both share AnyBadge, which draws the face and plays the clips. A refresh that may animate first
 * draws the old place; PlayMapAnimations then compares the old and new standing and chooses a clip
 * for rank, score or neither. The day badge remembers the last standing itself, while the night
 * badge takes both standings from the leaderboard and remembers which move it has celebrated.
 */
#include "Game/LiveEvents/AirshipChase/AirshipChaseBadges.h"

#include "Game/LiveEvents/AirshipChase/AirshipChaseAssets.h"

#include "Engine/LiveEvents/Pvp/PVPEvents.h"
#include "Engine/Services/Connection/IConnectionService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/ClipPlayer.h"

namespace Tarrowby {

using namespace Norvex;
using enum PlayerFacingStates;
using AnyBadge = AirshipChaseAnyBadge;
using DayBadge = AirshipChaseBadge;
using NightBadge = AirshipChaseGemPvpBadge;

// --- Both badges ---

const AirshipChaseAssets *AnyBadge::Assets() const {
    return Event() ? Event()->GetComponent<AirshipChaseAssets>() : nullptr;
}

// Places count from 1, so 3 is shown as "3" and 0 clears the text.
void AnyBadge::ShowPlace(int32_t place) const { view->SetMainIconTextText(place >= 1 ? ToText(place) : ""); }

Color AnyBadge::ProgressColor(bool isLowTime) const {
    // Until the assets are found, the day colours are used.
    if (Assets() && Assets()->shouldUseNightColors)
        return isLowTime ? progressBottomNightContainerColorOnLowTime : progressBottomNightContainerColor;
    return isLowTime ? progressBottomContainerColorOnLowTime : progressBottomContainerColor;
}

// The time left, as text. Once it is over, this is "ended", which stays until the servers have told the result.
std::string AnyBadge::TimeText(int64_t timeLeft) { return GetTimerText(timeLeft); }

void AnyBadge::ShowFace(PlayerFacingStates state, int32_t place, const std::string &text) {
    const AirshipChaseAssets *assets = Assets();
    if (!assets)
        return Warn("SetupView airshipChaseAssets failed");
    const bool isNight = assets->shouldUseNightColors;
    const auto translated = [](std::string_view key) { return Services::Translation()->Translate(key); };
    if (assets->LoadedBadgeBackgroundSprite)
        view->SetBackgroundImageSprite(assets->LoadedBadgeBackgroundSprite.Get());
    view->SetLayout({.HasPip = state == START, .HasRewardPip = state == CLAIM});
    // Before the start no place is shown, whatever the caller passes.
    ShowPlace(state == START ? 0 : place);
    // The text passed in is used only for START and PROGRESS; the other banners have fixed,
    // translated texts. The last branch takes any remaining state, so both callers keep LOCKED
    // out.
    if (state == START)
        ShowBanner(text, isNight ? startBottomNightContainerColor : startBottomContainerColor);
    else if (state == PROGRESS)
        ShowBanner(text, ProgressColor(IsOnLowTime()));
    else if (state == CLAIM)
        ShowBanner(translated(CLAIM_KEY), isNight ? claimBottomNightContainerColor : claimBottomContainerColor);
    else
        ShowBanner(translated(END_KEY), isNight ? endBottomNightContainerColor : endBottomContainerColor);
    if (state == CLAIM)
        view->SetRewardPipCount(1);
}

void AnyBadge::PlayIdleClip(PlayerFacingStates state) {
    // Stopping the badge's animation below also cuts off a news clip, so the flag that marks one
    // as running must fall with it.
    isPlayingProgressAnimation = false;
    const Clip &clip = state == CLAIM ? claimIdleAnimationClip
                       : state == END ? endIdleAnimationClip
                                      : defaultIdleAnimationClip;
    badgeAnimation->Stop();
    if (clip)
        badgeAnimation->Play(clip->Name());
}

void AnyBadge::PlayNews(const Clip &clip) {
    // Keeps Play's result, so that a clip that didn't start doesn't count as running. Without a
    // clip the flag stays as it is.
    if (clip)
        isPlayingProgressAnimation = badgeAnimation->Play(clip->Name());
}

// START merely selects the default idle clip, which PROGRESS shares. News is played only in
// PROGRESS, so this is the right clip to return to.
void AnyBadge::ProgressAnimationOver() { PlayIdleClip(START); }

// --- Day race ---

DayBadge::Standing DayBadge::Current() const {
    AirshipChasePVPModel *race = EventModel();
    return race ? Standing{race->CurrentAirshipChasePosition(), race->LocalPlayerScore()} : Standing();
}

void DayBadge::Initialize() {
    StandardEventModelBadge::Initialize();
    // Removing first keeps a repeated Initialize from registering the handler twice.
    groupHandlers.Remove();
    groupHandlers.Add<PVPControllerGetGroupComplete>(this, &DayBadge::OnGetGroupComplete);
}
void DayBadge::OnGetGroupComplete() {
    // Redraws with the current place but leaves lastShown alone, so the next UpdateProgress can
    // still animate the change.
    if (EventModel() && State() == PROGRESS)
        SetupView(false);
}

void DayBadge::UpdateProgressOnInitialize() {
    cachedPlayerFacingState = State();
    SetupView(false);
    // What has just been drawn becomes the baseline, so the first UpdateProgress animates only
    // later changes.
    lastShown = Current();
}

void DayBadge::UpdateProgress() {
    // A refresh would stop the running news clip through PlayIdleClip. That is accepted only when
    // the state has changed, as from PROGRESS to CLAIM.
    if (IsPlayingNews() && cachedPlayerFacingState == State())
        return;
    cachedPlayerFacingState = State();
    SetupView(true);
}

void DayBadge::SetupView(bool willDisplayAnimations) {
    AirshipChasePVPModel *race = EventModel();
    if (!race)
        return;
    // Comes before Current(), so that the place is read after the list has been generated.
    race->GenerateLeaderboardList();
    hasAnimationToPlay = willDisplayAnimations;
    const PlayerFacingStates state = State();
    if (state == LOCKED)
        return;
    // If time is already low, ShowFace picks the matching colour, and UpdateTimer needn't change
    // the tint again.
    wasOnLowTime = state == PROGRESS && IsOnLowTime();
    // Shows the old place if a clip is about to bring the new one.
    const bool showsLast = willDisplayAnimations && state == PROGRESS;
    ShowFace(state, showsLast ? lastShown.place : Current().place, TimeText(race->TimeLeft()));
    PlayIdleClip(state);
}

// Brings in the new place where SetupView(true) has left the old one.
void DayBadge::UpdateRankText() { ShowPlace(Current().place); }

void DayBadge::UpdateTimer(int64_t timeLeft) {
    // The banners for claim and end hold fixed texts, which a tick must not overwrite.
    if (State() != START && State() != PROGRESS)
        return;
    view->SetBottomContainerText(TimeText(timeLeft));
    // The tint changes once, at the first tick with low time; later ticks update only the text.
    if (State() != PROGRESS || wasOnLowTime || !IsOnLowTime())
        return;
    wasOnLowTime = true;
    view->SetBottomContainerImageTint(ProgressColor(true));
}

float DayBadge::GetAnimationTimeInternal() const {
    if (!hasAnimationToPlay || State() != PROGRESS)
        return 0;
    // Compares without updating lastShown, so PlayMapAnimations still finds the change afterwards.
    // Going from place 5 to 3 gives 1.7, as does a higher score at the same place; a lower score
    // at the same place gives 0.
    const Standing now = Current();
    return now.place != lastShown.place || now.score > lastShown.score ? 1.7f : 0;
}

void DayBadge::PlayMapAnimations() {
    if (!hasAnimationToPlay || State() != PROGRESS)
        return;
    // The new standing becomes the baseline at once, so a second call without further change just
    // plays the idle clip.
    const Standing before = std::exchange(lastShown, Current());
    // 0 means no place yet, so gaining one counts as a rise: 0 to 7 and 5 to 3 pass true, 3 to 5
    // passes false.
    if (before.place != lastShown.place)
        PlayRankClip(before.place == 0 || lastShown.place < before.place);
    else if (lastShown.score > before.score)
        PlayScoreClip();
    else
        PlayIdleClip(PROGRESS);
}

// --- Night race ---

AirshipChaseGemPvpLeaderboardComponent *NightBadge::Leaderboard(std::string_view operation) const {
    const AirshipChaseGemPvpModel *race = EventModel();
    auto *leaderboard = race ? race->Leaderboard() : nullptr;
    // The warning tells a missing event model from a model without a leaderboard, and names the
    // calling step.
    if (!leaderboard)
        Warn(std::string(operation) +
             (race ? " airshipChaseGemPvpLeaderboardComponent failed" : " TryGetEventModel failed"));
    return leaderboard;
}

std::optional<NightBadge::Move> NightBadge::LastMove() const {
    // Looks up the leaderboard without the warning in Leaderboard(), as callers have checked it
    // before. The result is empty if the player has no entry.
    const auto *leaderboard = EventModel() ? EventModel()->Leaderboard() : nullptr;
    const auto own = leaderboard ? leaderboard->GetLocalUserWrapperData() : std::nullopt;
    if (!own)
        return std::nullopt;
    return Move{own->prevData.rank, own->curData.rank, own->prevData.progress, own->curData.progress};
}

void NightBadge::UpdateProgressOnInitialize() {
    const auto *leaderboard = Leaderboard("UpdateProgressOnInitialize");
    if (!leaderboard)
        return;
    BeginRefresh();
    lastLeaderboardVersion = leaderboard->LeaderboardVersion();
    // A move made before the badge appeared counts as celebrated, so it isn't animated later.
    lastCelebrated = LastMove();
    SetupView(false);
}

void NightBadge::UpdateProgress() {
    const auto *leaderboard = Leaderboard("UpdateProgress");
    if (!leaderboard)
        return;
    BeginRefresh();
    const bool isNewVersion =
        std::exchange(lastLeaderboardVersion, leaderboard->LeaderboardVersion()) != lastLeaderboardVersion;
    // The version also rises when others move, but only a new move of the player is animated.
    canAnimateInMapProgress = isNewVersion && LastMove() != lastCelebrated;
    SetupView(canAnimateInMapProgress);
}

void NightBadge::SetupView(bool animationsEnabled) {
    if (!Leaderboard("SetupView"))
        return;
    const PlayerFacingStates state = cachedPlayerFacingState;
    const Move move = LastMove().value_or(Move());
    // With a clip to come, the old rank is drawn first and UpdateRankText can replace it. LOCKED
    // draws no face but still gets an idle clip.
    if (state != LOCKED)
        ShowFace(state, animationsEnabled && state == PROGRESS ? move.rankBefore : move.rank,
                 state == START ? Services::Translation()->Translate(START_KEY) : TimeText(EventModel()->TimeLeft()));
    PlayIdleClip(state);
}

void NightBadge::UpdateRankText() {
    if (Leaderboard("UpdateRankText"))
        ShowPlace(LastMove().value_or(Move()).rank);
}

void NightBadge::PlayMapAnimations() {
    // The permission is used up even if a later condition refuses, so one refresh animates at most
    // once.
    if (!std::exchange(canAnimateInMapProgress, false) || cachedPlayerFacingState != PROGRESS ||
        !Leaderboard("PlayMapAnimations"))
        return;
    // Recorded before the clip is chosen, so that the next UpdateProgress doesn't announce the
    // same move again.
    lastCelebrated = LastMove();
    const Move move = lastCelebrated.value_or(Move());
    // Rank goes before score: a player who rises from 4 to 2 with more points gets only the rank
    // clip.
    if (!lastCelebrated || move.rank != move.rankBefore)
        PlayRankClip(move.rank < move.rankBefore);
    else if (move.score > move.scoreBefore)
        PlayScoreClip();
    else
        PlayIdleClip(PROGRESS);
}

void NightBadge::UpdateTimer(int64_t timeLeft) {
    // The banner shows the start text here instead of a time, so there is nothing to update.
    if (cachedPlayerFacingState == START)
        return;
    if (cachedPlayerFacingState == PROGRESS)
        view->SetBottomContainerText(TimeText(timeLeft));
    if (cachedPlayerFacingState == PROGRESS && IsOnLowTime())
        view->SetBottomContainerImageTint(progressBottomContainerColorOnLowTime);
    if (!MustFetchFinalEvent(timeLeft))
        return;
    // The timer keeps running without a connection, so a later tick can try again.
    if (!ServiceRef<IConnectionService>()->Connected())
        return ShowInternetTooltip();
    // Removed before fetching, so that further ticks don't request the final event again.
    RemoveUpdateQuestBadgeTimer();
    if (AirshipChaseGemPvpModel *race = EventModel())
        FetchFinalEvent(*race);
    else
        Warn("OnConnectionPinged TryGetEventModel failed");
}

void NightBadge::OnFinalEventFetched(IGemModel &) {
    // The event passed in isn't needed, because the leaderboard is reached through the badge's own
    // model.
    if (auto *leaderboard = Leaderboard("OnGetUserEventSuccess"))
        leaderboard->GenerateAndSortNewLeaderboard();
}

void AnyBadge::Describe(TypeDescription<AirshipChaseAnyBadge> type) {
    type.Base<ServerRankingBadge>()
        .Abstract()
        .Fields<&AnyBadge::startBottomNightContainerColor, &AnyBadge::progressBottomNightContainerColor,
                &AnyBadge::progressBottomNightContainerColorOnLowTime, &AnyBadge::claimBottomNightContainerColor,
                &AnyBadge::endBottomNightContainerColor, &AnyBadge::badgeAnimation, &AnyBadge::defaultIdleAnimationClip,
                &AnyBadge::claimIdleAnimationClip, &AnyBadge::endIdleAnimationClip,
                &AnyBadge::progressRankUpAnimationClip, &AnyBadge::progressRankDownAnimationClip,
                &AnyBadge::progressScoreAnimationClip>()
        .Methods<&AnyBadge::UpdateRankText, &AnyBadge::ProgressAnimationOver>();
}
void DayBadge::Describe(TypeDescription<AirshipChaseBadge> type) { type.Base<StandardEventModelBadge>(); }
void NightBadge::Describe(TypeDescription<AirshipChaseGemPvpBadge> type) { type.Base<StandardEventModelBadge>(); }
DESCRIBED_TYPE(AirshipChaseBadge, "Tarrowby.AirshipChaseBadge")
DESCRIBED_TYPE(AirshipChaseGemPvpBadge, "Tarrowby.AirshipChaseGemPvpBadge")

}
