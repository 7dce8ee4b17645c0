/*
 * Runs the course of a guessing event: won levels add tokens, solved stages release rewards, and
 * the event is closed once nothing is left to do. Progress lives in the saved state, while the
 * pattern and the guess are mirrored in members that Refresh rebuilds from it. Gains come from the
 * progress coordinator and end in UpdateProgress. Solved stages that lie after the last claimed
 * index wait for TryClaimRewards. TryCompleteEvent decides whether to start a last chance, keep
 * waiting or close the event, so whatever may end the event has to lead there.
 */
#include "Game/LiveEvents/Cupcakes/ColorScrambleGemModel.h"

#include "Game/EventKit/EventSettings.h"
#include "Game/EventKit/Flow/IEventControllers.h"
#include "Game/EventKit/Gem/GemServiceWrapper.h"
#include "Game/EventKit/Gem/GrantedPrizes.h"
#include "Game/LiveEvents/Cupcakes/ColorScrambleTracking.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/Levels.h"
#include "Game/Player/User.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/Utilities/Randomizer.h"
#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"

#include <cmath>

namespace Tarrowby {

using namespace Norvex;

// Stages count from zero, so 1 is added for the text: index 0 of 6 gives "1/6".
ColorScrambleGemModel::ColorScrambleRewardSource::ColorScrambleRewardSource(int32_t stageIndex, int32_t stageCount)
    : EventPrizeSource(std::string(EVENT_NAME), {{"puzzle", Format("{0}/{1}", stageIndex + 1, stageCount)}}) {}

// --- Life cycle ---

void ColorScrambleGemModel::Initialize(UserEvent userEvent) {
    SmallGameGemModel::Initialize(std::move(userEvent));
    // The components must be fetched before Refresh. With a null palette the saved pattern would
    // decode as empty, and SyncDataFromState would then erase it from the state.
    palette = GetComponent<ColorScramblePaletteComponent>();
    progressCoordinator = GetComponent<BonusLevelWinProgressCoordinator>();
    timedBonuses = GetComponent<MultiTimedEventBonusComponent>();
    handlers.Add<MatchGame::LevelLoadComplete>(this, &ColorScrambleGemModel::OnLevelLoadComplete);
    Refresh();
}

void ColorScrambleGemModel::Activate() {
    SmallGameGemModel::Activate();
    // A player who hasn't finished the intro guide starts with at least one token, because
    // CanShowFTUE holds the intro back below that.
    SetTokens(IsFTUECompleted(FTUE::Intro) ? 0 : FTUEStartingTokens());
    InitializeProgressCoordinator();
    if (tracking)
        tracking->Activate(*this);
}

void ColorScrambleGemModel::Refresh() {
    SmallGameGemModel::Refresh();
    InitializeProgressCoordinator();
    // The order matters. The members are read first, so that TryGenerateCurrentPattern finds a
    // saved pattern and keeps it. TryCompleteEvent comes last, because the last chance depends on
    // the pattern and the guess.
    SyncDataFromState();
    TryGenerateCurrentPattern();
    TryCompleteEvent();
}

void ColorScrambleGemModel::Dispose() {
    // Listeners go first, so that no level event or gain reaches the model while its base is being
    // disposed.
    RemoveListeners();
    SmallGameGemModel::Dispose();
}

void ColorScrambleGemModel::RemoveListeners() {
    handlers.Remove();
    StopProgress();
}

bool ColorScrambleGemModel::IsActive() const {
    return SmallGameGemModel::IsActive() && (HasCurrentPattern() || HasUnclaimedRewards());
}

PlayerFacingStates ColorScrambleGemModel::CurrentState() const {
    const GemUserEventState state = GemUserEvent()->State;
    // Waiting rewards go before the end: a Completed event still shows CLAIM until they are
    // claimed, and only then END.
    if (HasUnclaimedRewards() && state != GemUserEventState::Rewarded)
        return PlayerFacingStates::CLAIM;
    if (state == GemUserEventState::Completed || state == GemUserEventState::Rewarded)
        return PlayerFacingStates::END;
    return InStartState() ? PlayerFacingStates::START : PlayerFacingStates::PROGRESS;
}

const ColorScrambleGemCustomData &ColorScrambleGemModel::CustomData() const {
    // The settings are read again only when the event object changes. Holding the old object by
    // shared pointer keeps its address from being reused, so the comparison can't mistake a new
    // event for the old one. The returned reference is to the cached member, whose content changes
    // with the event.
    if (GemUserEvent()->Event != customDataSource) {
        customDataSource = GemUserEvent()->Event;
        customData = GetGemEventData<ColorScrambleGemCustomData>();
    }
    return customData;
}

int64_t ColorScrambleGemModel::EventStartTimeSeconds() const {
    return GemUserEvent()->StartsAt ? GemUserEvent()->StartsAt->UnixSeconds() : 0;
}

// --- Tokens from levels ---

std::optional<int32_t> ColorScrambleGemModel::TryGetActivatedAnyTryBonus() const {
    return timedBonuses
               ? timedBonuses->TryGetActivatedBonusValue<int32_t>(ColorScrambleGemConstants::TOKENS_PER_WIN_ANY_ATTEMPT)
               : std::nullopt;
}
std::optional<int32_t> ColorScrambleGemModel::TryGetActivatedFirstTryBonus() const {
    return timedBonuses ? timedBonuses->TryGetActivatedBonusValue<int32_t>(
                              ColorScrambleGemConstants::TOKENS_PER_WIN_FIRST_ATTEMPT)
                        : std::nullopt;
}

// Without a user or level manager there is no value, and the callers differ in what they make of
// that: TokensPerNextWin takes it as 0 attempts, IsFirstTryBonusAppliedOnCurrentLevel as a no.
std::optional<int32_t> ColorScrambleGemModel::AttemptsAtUnlockedLevel() const {
    const ServiceRef<User> user;
    const auto *levels = user ? user->GetComponent<ILevelProgressionManager>() : nullptr;
    return levels ? std::optional(levels->CurrentModel().Levels()[levels->UnlockedLevel()].Attempts()) : std::nullopt;
}

bool ColorScrambleGemModel::IsFirstTryBonusAppliedOnCurrentLevel() const {
    const std::optional<int32_t> attempts = AttemptsAtUnlockedLevel(), bonus = TryGetActivatedFirstTryBonus();
    // The bonus must also match what the coordinator would pay now. A bonus that was activated
    // after the coordinator got its amounts doesn't count until they are refreshed.
    return attempts && *attempts <= 1 && bonus && *bonus > DefaultTokensPerWin() && progressCoordinator &&
           progressCoordinator->PotentialScoreDelta() == *bonus;
}

int32_t ColorScrambleGemModel::TokensPerNextWin() const {
    if (GemUserEvent()->State != GemUserEventState::InProgress || !HasTimeLeft())
        return 0;
    // The first-try bonus falls back to the any-try bonus, and that to the default. With a default
    // of 2, an any-try bonus of 4 and a first-try bonus of 6, a level with no attempts gives 6 and
    // a level with one attempt gives 4.
    const int32_t any = TryGetActivatedAnyTryBonus().value_or(DefaultTokensPerWin());
    return AttemptsAtUnlockedLevel().value_or(0) < 1 ? TryGetActivatedFirstTryBonus().value_or(any) : any;
}

ISmallGame::Standing ColorScrambleGemModel::CurrentStanding() const {
    // While rewards wait, the oldest unclaimed stage is shown instead of the one being played.
    // With 0 as the last claimed index and 2 as the current stage, that is stage 1.
    const RewardModels *prize =
        TryGetRewardsForStage(HasUnclaimedRewards() ? LastClaimedStageRewardsIndex() + 1 : CurrentStageIndex());
    return {ToText(Tokens()), TokensPerNextWin(), prize ? *prize : RewardModels()};
}

void ColorScrambleGemModel::StopProgress() const {
    if (progressCoordinator)
        progressCoordinator->UnsubscribeFromScoreUpdates();
}

void ColorScrambleGemModel::InitializeProgressCoordinator() {
    // Each Refresh comes through here, so the old subscription is dropped first; otherwise one win
    // could be counted twice. Outside InProgress the model stays unsubscribed.
    StopProgress();
    if (!progressCoordinator || GemUserEvent()->State != GemUserEventState::InProgress)
        return;
    RefreshProgressCoordinatorData();
    CountGains(*progressCoordinator, Delegate(this, &ColorScrambleGemModel::UpdateProgress));
}

// Needs a progressCoordinator; both callers check for it. Without bonuses the two entries hold the
// same default amount.
void ColorScrambleGemModel::RefreshProgressCoordinatorData() const {
    const int32_t any = TryGetActivatedAnyTryBonus().value_or(DefaultTokensPerWin());
    const int32_t first = TryGetActivatedFirstTryBonus().value_or(any);
    progressCoordinator->SetData(BaseProgressCoordinatorDataContext(Dictionary{{"default", any}, {"1", first}}));
}

// A bonus may have started or run out since the amounts were last set, so they are set again for
// each loaded level.
void ColorScrambleGemModel::OnLevelLoadComplete() {
    if (progressCoordinator)
        RefreshProgressCoordinatorData();
}

void ColorScrambleGemModel::UpdateProgress(int32_t gain) {
    // The event can end while the subscription is still alive. A late gain then adds nothing and
    // ends the subscription.
    if (GemUserEvent()->State != GemUserEventState::InProgress || !HasTimeLeft())
        return StopProgress();
    // Levels that were lost or left are reported with a gain of 0.
    if (gain == 0)
        return;
    SetLastProgress(gain);
    SetTokens(Tokens() + gain);
    // Tracking is told of a first-try bonus only if the gain equals it and it beats the default.
    // With a default of 2 and a bonus of 5, a gain of 5 is flagged and a gain of 2 is not.
    const std::optional<int32_t> bonus = TryGetActivatedFirstTryBonus();
    if (tracking)
        tracking->TrackTokensEarned(*this, gain, bonus && *bonus > DefaultTokensPerWin() && *bonus == gain);
}

// --- Rewards ---

const std::vector<RewardModels> &ColorScrambleGemModel::StageRewards() const {
    // An empty list stands for "not drawn yet". Once filled it isn't changed, so the pointers that
    // TryGetRewardsForStage returns stay valid.
    if (stageRewards.empty())
        TryGenerateStageRewards();
    return stageRewards;
}

// Only the seed is saved, not the rewards: the same seed and settings give the same list after a
// restart. Each stage that draws from a pool uses up one random number, so a change to one stage
// or pool can alter the rewards of the stages after it.
void ColorScrambleGemModel::TryGenerateStageRewards() const {
    const Value seed = GetStateData<Value>(REWARD_SEED, nullptr);
    Randomizer randomizer(seed.IsNull() ? Randomizer::RandomSeed() : Convert<int32_t>(seed));
    // Saved, so that the rewards are drawn only once for the event.
    if (seed.IsNull())
        const_cast<ColorScrambleGemModel &>(*this).SetStateData(REWARD_SEED, randomizer.Seed());
    for (const ColorScrambleStage &stage : CustomData().Stages) {
        const auto difficulty = CustomData().Difficulties.find(stage.difficulty);
        // Manual rewards win over the pool and use no random number. A stage with neither still
        // gets an empty entry, so that an index in stageRewards is also the stage index. The upper
        // bound of the draw is exclusive: a pool of 3 gives 0 to 2.
        if (!stage.ManualRewards.empty())
            stageRewards.push_back(stage.ManualRewards);
        else if (difficulty != CustomData().Difficulties.end() && !difficulty->second.RewardPool.empty())
            stageRewards.push_back(
                difficulty->second
                    .RewardPool[size_t(randomizer.CreateInt(0, int32_t(difficulty->second.RewardPool.size())))]);
        else
            stageRewards.emplace_back();
    }
}

const RewardModels *ColorScrambleGemModel::TryGetRewardsForStage(int32_t stageIndex) const {
    const std::vector<RewardModels> &all = StageRewards();
    // An index past the end is normal here: once the last stage is solved, CurrentStageIndex()
    // equals StageCount().
    if (stageIndex < 0 || stageIndex >= int32_t(all.size()) || all[size_t(stageIndex)].empty())
        return nullptr;
    return &all[size_t(stageIndex)];
}

// Counts single rewards, not stages: two unclaimed stages with 2 and 3 rewards give 5.
int32_t ColorScrambleGemModel::RewardPipCount() const {
    int32_t count = 0;
    for (int32_t stage = LastClaimedStageRewardsIndex() + 1; stage < CurrentStageIndex(); ++stage)
        if (const RewardModels *rewards = TryGetRewardsForStage(stage))
            count += int32_t(rewards->size());
    return count;
}

ColorScrambleGemModel::RewardSources ColorScrambleGemModel::TryClaimRewards() {
    RewardSources sources;
    if (!HasUnclaimedRewards())
        return sources;
    for (int32_t stage = LastClaimedStageRewardsIndex() + 1; stage < CurrentStageIndex(); ++stage) {
        if (const RewardModels *rewards = TryGetRewardsForStage(stage)) {
            const auto source = std::make_shared<ColorScrambleRewardSource>(stage, StageCount());
            // A failed payment ends the loop before the index moves on, so this stage and the
            // later ones stay unclaimed and the next call starts here again.
            if (!Pay(Format("stage-{0}", stage), *rewards, StageRewardSeed(stage), source.get()))
                break;
            sources.push_back(source);
        }
        // Also moves past a stage without rewards, which would otherwise count as unclaimed and
        // keep the event open.
        SetLastClaimedStageRewardsIndex(stage);
    }
    TellBadge();
    return sources;
}

// --- Last chance and end ---

bool ColorScrambleGemModel::CanEnterLastChance() const {
    // The chance needs a guess that the player can finish with the tokens at hand or with those of
    // a valid offer. The saved flag bars a second chance after a restart; the two members bar it
    // while the first one runs.
    return CustomData().LastChanceEnabled && !GetStateData<bool>("lastChanceEntered", false) && !usesLastChance &&
           !IsInLastChance && HasCurrentPattern() && !HasTimeLeft() && CurrentStageIndex() < StageCount() &&
           (CanCompleteCurrentGuess() || IsLastChancePopupValid());
}

bool ColorScrambleGemModel::TryEnterLastChance() {
    if (!CanEnterLastChance())
        return false;
    IsInLastChance = true;
    // If the main popup is open already, the chance counts as used from now on. Otherwise
    // MarkMainPopupSeen notes it when the popup opens.
    usesLastChance = isMainPopupOpen;
    TellBadge();
    return true;
}

void ColorScrambleGemModel::TryExitLastChance() {
    if (IsInLastChance && !CanCompleteCurrentGuess() && !IsLastChancePopupValid())
        IsInLastChance = false;
}

std::optional<ColorScrambleGemModel::LastChanceOffer> ColorScrambleGemModel::IsLastChancePopupValid() const {
    const int32_t missing = MissingTokens(), cost = CustomData().CoinCostPerToken * missing;
    // The percentage is divided as a float, since whole numbers would give 0 for anything below
    // 100. At 50 percent a pattern of 5 allows ceil(2.5), so up to 3 missing tokens; 3 of them at
    // 10 coins each cost 30. Nothing missing or a cost of 0 makes no offer.
    const float share = float(CustomData().LastChancePopupMaxTokenPercentLeft) / 100;
    const bool isValid = CustomData().LastChancePopupEnabled && HasCurrentPattern() &&
                         !GetStateData<bool>("lastChancePopupSeen", false) && missing >= 1 &&
                         missing <= int32_t(std::ceil(share * float(currentPattern.size()))) && cost > 0;
    return isValid ? std::optional(LastChanceOffer{missing, cost}) : std::nullopt;
}

std::optional<ColorScrambleGemModel::LastChanceOffer> ColorScrambleGemModel::CanShowLastChancePopup() const {
    // CanEnterLastChance tests the offer before the chance begins, but it is shown only during the
    // chance.
    return IsInLastChance ? IsLastChancePopupValid() : std::nullopt;
}

// Marks the last chance to guess as used, unless the player still has pots from its offer to place. Waits until the
// popup closes, so that he keeps the chance if the game ends before.
void ColorScrambleGemModel::OnMainPopupClosed() {
    const bool hasOfferedPots = GetStateData<bool>("lastChancePopupSeen", false) && CanCompleteCurrentGuess();
    // The flag must be saved before TryCompleteEvent runs, or that would start the same chance
    // again. If offered pots are left it isn't saved, and TryCompleteEvent does start the chance
    // again.
    if (std::exchange(usesLastChance, false) && !hasOfferedPots)
        SetStateData("lastChanceEntered", true);
    IsInLastChance = isMainPopupOpen = false;
    TryCompleteEvent();
}

void ColorScrambleGemModel::OnTimerComplete() {
    SmallGameGemModel::OnTimerComplete();
    TryCompleteEvent();
}

void ColorScrambleGemModel::TryCompleteEvent() {
    const GemUserEventState state = GemUserEvent()->State;
    // TryEnterLastChance changes state: if it succeeds, the chance has begun and the event stays
    // open.
    if (state == GemUserEventState::Rewarded || IsInLastChance || TryEnterLastChance())
        return;
    // Goes on only if the time is up or all stages are solved, and no rewards wait to be claimed.
    if ((HasTimeLeft() && CurrentStageIndex() < StageCount()) || HasUnclaimedRewards())
        return;
    // An event that hasn't begun can't be closed.
    if (state != GemUserEventState::InProgress && state != GemUserEventState::Completed)
        return;
    // Done before the request, so that no further win is counted once closing has begun.
    RemoveListeners();
    Client().ForceRewarded(*this,
                           [] {
                               if (const ServiceRef<IEventModelInstanceManager> events; events)
                                   events->RefreshEventModelInstanceManagers();
                           },
                           {this, [this] { TypedLogger().Warn("OnForceRewardedFail"); }});
}

// --- Popups, notices and guides ---

void ColorScrambleGemModel::MarkMainPopupSeen() {
    SetBonusActivationAllowed();
    isMainPopupOpen = true;
    // Covers a popup that opens after the chance has begun. An earlier true is kept.
    usesLastChance |= IsInLastChance;
}

void ColorScrambleGemModel::MarkStartPopupSeen() {
    SetBonusActivationAllowed();
    StartPopupShown();
}

bool ColorScrambleGemModel::CanShowBonusEndingSlider() const {
    const auto time = timedBonuses ? timedBonuses->TryGetActivatedBonusTimeInfo() : std::nullopt;
    // A time is only there if timedBonuses is, so the later uses need no check. The saved index
    // limits the slider to once per bonus: after it was shown for bonus 0, it can come again for
    // bonus 1. The seconds are turned into milliseconds for the low-time test.
    return time && GetStateData<int32_t>("bonusTimeLowSliderShown", -1) < timedBonuses->ActivatedBonusIndex() &&
           ILowTimeProvider::IsOnLowTime(time->secondsLeft * 1000, time->durationSeconds * 1000);
}
void ColorScrambleGemModel::MarkBonusEndingSliderShown() {
    // Call this only when timedBonuses is set, as it is whenever CanShowBonusEndingSlider returned
    // true.
    SetStateData("bonusTimeLowSliderShown", timedBonuses->ActivatedBonusIndex());
}

bool ColorScrambleGemModel::CanShowBonusEndedSlider() const {
    if (!timedBonuses)
        return false;
    const std::optional<int32_t> available = timedBonuses->TryGetAvailableBonusIndex();
    const int32_t activated = timedBonuses->ActivatedBonusIndex();
    // A bonus has ended once it is no longer the available one. With bonus 0 activated, an
    // available index of 0 means that it still runs; an index of 1 or none means that it is over.
    return !(available && activated >= *available) && GetStateData<int32_t>("bonusEndSliderShown", -1) < activated;
}
void ColorScrambleGemModel::MarkBonusEndedSliderShown() {
    SetStateData("bonusEndSliderShown", timedBonuses->ActivatedBonusIndex());
}

bool ColorScrambleGemModel::CanShowFTUE(std::string_view ftueId) const {
    // The intro needs a token to place and a stage that hasn't been started.
    if (!CustomData().FTUEEnabled || !HasTimeLeft() ||
        (ftueId == FTUE::Intro && (Tokens() < 1 || IsCurrentStageStarted())))
        return false;
    const PlayerFacingStates state = CurrentState();
    return (state == PlayerFacingStates::START || state == PlayerFacingStates::PROGRESS) && !IsFTUECompleted(ftueId);
}

// --- For testers ---

void ColorScrambleGemModel::DebugSetTokens(int32_t value) {
    SetTokens(value);
    TellBadge();
}

void ColorScrambleGemModel::DebugRegenerateCurrentPattern() {
    // The old pattern has to go first, since TryGenerateCurrentPattern does nothing while there is
    // one.
    ClearCurrentPattern();
    TryGenerateCurrentPattern();
}

void ColorScrambleGemModel::DebugAddFakePreviousGuesses() {
    while (HasCurrentPattern() && previousGuesses.size() < MAX_PREVIOUS_GUESSES_HISTORY) {
        // SavePreviousGuess records currentGuess, so the scramble stands in for it during the call
        // and the real guess is put back afterwards.
        const Indices kept = std::exchange(currentGuess, startingScramble);
        SavePreviousGuess();
        currentGuess = kept;
    }
}

void ColorScrambleGemModel::DebugSetCurrentStageIndex(int32_t value) {
    if (value == CurrentStageIndex())
        return;
    GrantedPrizes::Forget(Id());
    ClearCurrentPattern();
    SetCurrentStageIndex(value);
    // Marks all earlier stages as claimed, so that the jump leaves no rewards waiting: a value of
    // 3 sets 2, and 2 is not below 3 - 1.
    SetLastClaimedStageRewardsIndex(value - 1);
    TryGenerateCurrentPattern();
}

void ColorScrambleGemModel::DebugResetFtue(std::string_view ftueId) {
    MarkFTUEComplete(ftueId, false);
    // Without a token the reset intro couldn't be shown.
    if (ftueId == FTUE::Intro && Tokens() < FTUEStartingTokens())
        DebugSetTokens(FTUEStartingTokens());
}

void ColorScrambleGemModel::Describe(TypeDescription<ColorScrambleGemModel> type) {
    type.Base<SmallGameGemModel>().Interface<IColorScrambleGemModel>().Fields<&ColorScrambleGemModel::tracking>().Mark(
        EventSettings().Reads<ColorScrambleGemCustomData>().Has<List>(
            "bonuses", EventSettings().Has<int32_t>(ColorScrambleGemConstants::TOKENS_PER_WIN_ANY_ATTEMPT,
                                                    ColorScrambleGemConstants::TOKENS_PER_WIN_FIRST_ATTEMPT)));
}
DESCRIBED_TYPE(ColorScrambleGemModel, "Tarrowby.ColorScrambleGemModel")

}
