/*
 * Moves a player through the states of the stamp card and keeps the card's counts in step with the
 * event's saved data. The coordinators count wins, losses and the losing streak and call the
 * On...Updated handlers, which send the score and update the members. A handler doesn't end the
 * card; CheckIfEndCurrentStampCardGame and Initialize do that, by way of EndStampCardGameState and
 * SwitchToState. State, round, layout and claimed spots are held in the event's state data, with
 * copies of state and counts in members, which FollowEvent compares again on Refresh. Changing the
 * state has to be followed by InitializeProgressCoordinatorSelector, because the state decides
 * which scores are watched.
 */
#include "Game/LiveEvents/StampCard/StampCardEventGemModel.h"

#include "Game/EventKit/Coordinators/LevelResultProgressCoordinators.h"
#include "Game/EventKit/Coordinators/ProgressCoordinatorSelectorComponent.h"
#include "Game/EventKit/EventSettings.h"
#include "Game/EventKit/Gem/GemServiceWrapper.h"
#include "Game/Flow/Greeting.h"
#include "Game/Levels/Rounds/RoundInProgressComponent.h"
#include "Game/LiveEvents/StampCard/StampCardEventGemConstants.h"
#include "Game/LiveEvents/StampCard/StampCardEventGemCustomData.h"
#include "Game/LiveEvents/StampCard/StampCardEventGemTracking.h"
#include "Game/LiveEvents/StampCard/StampCardEventStandardizedEventLayer.h"
#include "Game/Player/Runs.h"

#include "Engine/LiveEvents/IEventModelManager.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"

#include <tuple>

namespace Tarrowby {

using namespace Norvex;
using Names = StampCardEventGemConstants;
using enum StampCardEventState;

// The same id names a coordinator and its score in the user event, so a count and its saved value
// are found under one key.
static constexpr std::string_view LEVEL_WIN = ProgressCoordinatorIds::LEVEL_WIN;
static constexpr std::string_view LEVEL_LOSE = ProgressCoordinatorIds::LEVEL_LOSE;
static constexpr std::string_view LOSE_STREAK = ProgressCoordinatorIds::LOSE_STREAK;

// Null if the service is missing, there is no such event, it isn't active, or it is between cards.
// Only the first event of this type is looked at.
StampCardEventGemModel *StampCardEventGemModel::InProgress() {
    const ServiceRef<IEventModelManager> events;
    auto *model = events ? events->GetFirstEventByType<StampCardEventGemModel>() : nullptr;
    return model && model->IsActive() && model->StampCardGameInProgress() ? model : nullptr;
}

const IStampCardEventGemModel *IStampCardEventGemModel::InProgress() { return StampCardEventGemModel::InProgress(); }

// --- Lifecycle ---

void StampCardEventGemModel::Initialize(UserEvent userEvent) {
    // Fetched before the base class gets control, since InitializeComponents and the methods it
    // calls read these pointers. They stay null if the component is missing, which the users of
    // each pointer have to allow for.
    progressCoordinatorSelector = GetComponent<ProgressCoordinatorSelectorComponent>();
    layoutModel = GetComponent<StampCardEventLayoutModel>();
    roundInProgress = GetComponent<RoundInProgressComponent>();
    AbstractGemModel::Initialize(std::move(userEvent));

    currentRound = GetStateData<int32_t>(Names::CURRENT_ROUND, 1);
    // A saved Complete leaves nothing to play, so the ending is run again, including the move to
    // Rewarded.
    if (CurrentState() == Complete)
        return TerminateStampCardEvent();
    if (CurrentState() != InGame)
        return;
    // The counts have to be loaded before CheckProgressLoss below, which adds an interrupted level
    // to currentLoseCount.
    currentWinCount = Score(LEVEL_WIN);
    currentLoseCount = Score(LEVEL_LOSE);
    // Here even the newest stamp is paid at once: the flag that would have animated it was lost
    // with the last session.
    ClaimMissedRewards(currentWinCount);
    Greeting::GoOn();
    const bool hasLostLevel = CheckProgressLoss();
    // A full card stays until its grand prize is paid. A level lost just now doesn't end the card, even if it took the
    // last heart: the player has to see that first.
    if (!HasGrandPriceRewardFlow() && CheckIfTransitionToPreGame(hasLostLevel))
        EndStampCardGameState();
}

// Runs its body once; a further call returns at the exchange, so nothing is loaded or scheduled
// twice.
void StampCardEventGemModel::InitializeComponents() {
    if (std::exchange(initializedComponents, true))
        return;
    AbstractGemModel::InitializeComponents();
    if (layoutModel) {
        // The saved layout has to be loaded first, because SettleStart corrects the StartTime
        // found in it. SettleStart uses layoutModel without a check and relies on being scheduled
        // only inside this condition.
        layoutModel->Initialize();
        WhenTimeIsKnown(Delegate(this, &StampCardEventGemModel::SettleStart));
    }
    InitializeProgressCoordinatorSelector();
}

void StampCardEventGemModel::Activate() {
    AbstractGemModel::Activate();
    // Writes the state down even if it is only the fallback: a new event has none saved, so
    // CurrentState gives PreGame and 0 is stored.
    SetStateData(Names::STATE, int32_t(CurrentState()));
    if (auto *layer = GetComponent<StampCardEventStandardizedEventLayer>())
        layer->StartEvent();
    // Registers again because the losing streak is watched only while the event is InProgress,
    // which may not have been so when the components were initialized.
    InitializeProgressCoordinatorSelector();
}

// After the event's time the current card can still be finished, but no other one is dealt.
void StampCardEventGemModel::Refresh() {
    AbstractGemModel::Refresh();
    // Has to come before the check below, so that a card dealt or finished elsewhere is already
    // reflected in CurrentState.
    FollowEvent();
    if (GemUserEvent()->State == GemUserEventState::Completed && CurrentState() == PreGame)
        TerminateStampCardEvent();
}

// Takes over wins and losses from another device.
void StampCardEventGemModel::FollowEvent() {
    const auto state = StampCardEventState(GetStateData<int32_t>(Names::STATE, int32_t(PreGame)));
    const auto round = GetStateData<int32_t>(Names::CURRENT_ROUND, 1);
    // Outside a card both counts are taken as 0, just as ResetByOldState leaves them.
    const int32_t wins = state == InGame ? Score(LEVEL_WIN) : 0, losses = state == InGame ? Score(LEVEL_LOSE) : 0;
    // If all these values are the same, nothing has changed. That isn't certain in PreGame: the losing streak may have
    // changed, which only the coordinator knows.
    if (state != PreGame && std::tie(state, round, wins, losses) ==
                                std::forward_as_tuple(CurrentState(), currentRound, currentWinCount, currentLoseCount))
        return;
    currentState = state;
    currentRound = round;
    currentWinCount = wins;
    currentLoseCount = losses;
    // The other device may have dealt a different card, so its layout is loaded as well. Outside
    // InGame this call does nothing.
    if (layoutModel)
        layoutModel->Initialize();
    // Subscribes anew, so that the coordinators go on from the scores just taken over and not from
    // their old counts.
    InitializeProgressCoordinatorSelector();
}

void StampCardEventGemModel::Dispose() {
    AbstractGemModel::Dispose();
    // The subscriptions hold delegates to this object, so they have to go before it does.
    if (progressCoordinatorSelector)
        progressCoordinatorSelector->UnsubscribeFromScoreUpdates();
    StopWatchingRounds();
}

// --- The card ---

StampCardEventState StampCardEventGemModel::CurrentState() const {
    // Default means that the saved state hasn't been read. The first call caches it, and from then
    // on changes made elsewhere arrive only through FollowEvent.
    if (currentState == Default)
        currentState = StampCardEventState(GetStateData<int32_t>(Names::STATE, int32_t(PreGame)));
    return currentState;
}

int64_t StampCardEventGemModel::TimeLeft() const {
    if (!layoutModel)
        return 0;
    // Both values are in milliseconds. A card started at 10000 with a duration of 5000 has 3000
    // left at 12000, and 0 from 15000 on. Without a configured duration the card is out of time as
    // soon as it is dealt.
    return std::max<int64_t>(0, MillisecondsLeft(layoutModel->StartTime + layoutModel->Duration()));
}

const StampCardEventLayoutModel::Rewards &StampCardEventGemModel::RewardMap() const {
    // A reference is returned, so the empty map has to outlive the call; a temporary would dangle.
    static const StampCardEventLayoutModel::Rewards none;
    return layoutModel ? layoutModel->RewardMap() : none;
}
const RewardModel *StampCardEventGemModel::GetReward(int32_t spotIndex) const {
    return layoutModel ? layoutModel->GetRewardBySpotIndex(spotIndex) : nullptr;
}

bool StampCardEventGemModel::HasLastXHeartsLeft() const {
    // With a limit of 2 this is true at 2, 1 and 0 hearts. Without a setting the limit is 0, so it
    // is true only when no heart is left.
    return ConfigData<int32_t>(Names::DB_LAST_X_HEARTS, 0) >= CurrentHeartsLeft();
}
bool StampCardEventGemModel::HasXStampsAwayFromWin() const {
    // With a limit of 2 and 10 spots this becomes true at 8 wins, since 10 - 8 = 2. Without a
    // setting it is true only for a full card.
    return ConfigData<int32_t>(Names::DB_X_STAMP_AWAY_FROM_WIN, 0) >= StampSpotCount() - currentWinCount;
}
bool StampCardEventGemModel::HasGrandPriceRewardFlow() const {
    // Without the first condition, a model with no layout would count as full, because 0 wins
    // reach 0 spots.
    return StampSpotCount() > 0 && currentWinCount >= StampSpotCount() && !isGrandPriceClaimed;
}

void StampCardEventGemModel::SetCurrentRound(int32_t round) {
    currentRound = round;
    SetStateData(Names::CURRENT_ROUND, round);
}
int32_t StampCardEventGemModel::CurrentLoseStreak() const { return Score(LOSE_STREAK); }
Dictionary StampCardEventGemModel::ProgressCoordinatorConfig() const {
    return ConfigData<Dictionary>(Names::PROGRESS_COORDINATOR_CONFIG, nullptr);
}
// Created on first use and owned by the model, so the pointer is valid only as long as the model
// is.
IRewardSource *StampCardEventGemModel::RewardSource() {
    if (!rewardSource)
        rewardSource = std::make_unique<StampCardEventGemRewardSource>();
    return rewardSource.get();
}

// --- Scores ---

void StampCardEventGemModel::InitializeProgressCoordinatorSelector() {
    // Drops the old subscriptions before adding those of the current state, so this can be called
    // repeatedly without handlers piling up. In Complete, and in PreGame once the event is no
    // longer InProgress, nothing is registered.
    StopWatchingRounds();
    if (progressCoordinatorSelector)
        progressCoordinatorSelector->UnsubscribeFromScoreUpdates();
    if (CurrentState() == InGame) {
        RegisterProgressCoordinator(LEVEL_LOSE, &StampCardEventGemModel::OnLevelLoseUpdated);
        RegisterProgressCoordinator(LEVEL_WIN, &StampCardEventGemModel::OnLevelWinUpdated);
        // CanLoseProgress is asked whether the level being played is one that can cost a heart.
        if (roundInProgress)
            roundInProgress->SubscribeToProgressLoss({this, &StampCardEventGemModel::CanLoseProgress});
    } else if (CurrentState() == PreGame && GemUserEvent()->State == GemUserEventState::InProgress)
        RegisterProgressCoordinator(LOSE_STREAK, &StampCardEventGemModel::OnLoseStreakUpdated);
}

void StampCardEventGemModel::RegisterProgressCoordinator(std::string_view scoreName, ScoreHandler handler) {
    if (!progressCoordinatorSelector)
        return;
    progressCoordinatorSelector->SetProgressCoordinatorData(
        scoreName, *CreateProgressCoordinatorDataContext(scoreName, ProgressCoordinatorConfig()));
    // An event that has no scores yet may have no map either, so one is created before the entry
    // is added.
    auto &scores = GemUserEvent()->Scores;
    if (!scores)
        scores = std::make_shared<Kelvane::GemSdk::ScoreMap>();
    // Adds the score with the value 0 if it doesn't exist yet.
    const int32_t score = (*scores)[std::string(scoreName)];
    progressCoordinatorSelector->SubscribeToScoreUpdates(scoreName, score, Delegate(this, handler));
}

// A missing map and a missing entry both read as 0. Unlike RegisterProgressCoordinator, this adds
// nothing.
int32_t StampCardEventGemModel::Score(std::string_view scoreName) const {
    const auto &scores = GemUserEvent()->Scores;
    const int32_t *score = scores ? scores->Find(scoreName) : nullptr;
    return score ? *score : 0;
}

// Nobody waits for the answer: the callers update their members right away, and a failure is only
// logged.
void StampCardEventGemModel::SendScore(std::string_view scoreName, int32_t value) {
    Client().UpdateScore({this, std::string(scoreName), value}, {},
                         {this, [this] { TypedLogger().Info("StampCardEventGemModel OnUpdateScore Fail"); }});
}

// With a required streak of 3, updates to 1 and 2 are only sent, and 3 deals the card. A streak
// that jumps past the limit deals one too.
void StampCardEventGemModel::OnLoseStreakUpdated(int32_t streak) {
    SendScore(LOSE_STREAK, streak);
    // If sending the score has ended the event, no card is dealt any more.
    if (GemUserEvent()->State == GemUserEventState::InProgress &&
        streak >= GetGemEventData<StampCardEventGemCustomData>().Prerequisite.LoseStreak)
        CheckAndTransitionState();
}

// Also called after a lost level, with the same number of wins as before.
void StampCardEventGemModel::OnLevelWinUpdated(int32_t wins) {
    SendScore(LEVEL_WIN, wins);
    // Pays what the screens left unpaid up to the previous stamp. Going from 3 wins to 4, it
    // covers spots up to 3 and leaves spot 4 to the screen that stamps it.
    if (wins > currentWinCount)
        ClaimMissedRewards(currentWinCount);
    // Compares with the old count, so it has to come before the assignment below.
    CanPlayStampAnimation = wins > currentWinCount;
    currentWinCount = wins;
    if (CanPlayStampAnimation) {
        Track(Names::LEVEL_WIN_EVENT);
        ++CurrentStreak;
    }
    if (wins >= StampSpotCount())
        Track(Names::EVENT_WIN_EVENT);
    // Set even without a new stamp, so that the call after a lost level also makes the screens
    // show the card.
    ShouldShowProgress = true;
}

void StampCardEventGemModel::OnLevelLoseUpdated(int32_t losses) {
    SendScore(LEVEL_LOSE, losses);
    CanPlayHeartBreakingAnimation = true;
    // Updated before tracking, because the report derives the hearts left from it. With 3 hearts,
    // the third loss reports 0 left and also sends HEART_OUT_EVENT. The card isn't ended here.
    currentLoseCount = losses;
    Track(Names::LEVEL_LOSE_EVENT);
    --CurrentStreak;
    if (CurrentHeartsLeft() <= 0)
        Track(Names::HEART_OUT_EVENT);
}

// --- A level that never came to its end ---

bool StampCardEventGemModel::CanLoseProgress() const {
    // Asks the win coordinator, so that a level costs a heart only if winning it could have given
    // a stamp. False if that coordinator is missing or of another type.
    const auto *wins = progressCoordinatorSelector
                           ? dynamic_cast<const SimpleLevelWinProgressCoordinator *>(
                                 progressCoordinatorSelector->TryGetProgressCoordinatorComponent(LEVEL_WIN))
                           : nullptr;
    return wins && wins->CanMakeProgressOnLevelWin();
}

bool StampCardEventGemModel::CheckProgressLoss() {
    return roundInProgress &&
           roundInProgress->CheckProgressLoss({this, [this] {
                                                   // The coordinator hasn't counted this level, so the
                                                   // new total is made from the member: 1 lost level
                                                   // becomes 2.
                                                   OnLevelLoseUpdated(currentLoseCount + 1);
                                                   // Registers the coordinator again, so that it goes on counting from
                                                   // the new score.
                                                   RegisterProgressCoordinator(
                                                       LEVEL_LOSE, &StampCardEventGemModel::OnLevelLoseUpdated);
                                               }});
}

void StampCardEventGemModel::StopWatchingRounds() const {
    if (roundInProgress)
        roundInProgress->UnsubscribeToProgressLoss();
}

// --- Rewards ---

void StampCardEventGemModel::ClaimReward(int32_t spotIndex, const Action &success, const Action &fail) {
    const bool isGrandPrice = spotIndex == StampSpotCount();
    // Set before paying, so HasGrandPriceRewardFlow is already false while Pay and the callbacks
    // run. It stays set if the spot has no reward, which lets such a card end.
    isGrandPriceClaimed |= isGrandPrice;
    const RewardModel *found = GetReward(spotIndex);
    if (!found)
        return fail();
    // The pointer leads into the layout's map, which is cleared when a layout is loaded or dealt.
    // The copy stays valid whatever the calls below lead to.
    const RewardModel reward = *found;
    // The round is part of the id, so spot 5 of card 2, "card-2/spot-5", differs from spot 5 of
    // any other card.
    if (!Pay(Format("card-{0}/spot-{1}", currentRound, spotIndex), {reward})) {
        // Reopens the grand prize if its own payment failed. A failure at another spot leaves the
        // flag as it was.
        isGrandPriceClaimed &= !isGrandPrice;
        return fail();
    }
    // One number records the progress of the claims: the spot paid last. The grand prize isn't
    // recorded in it.
    if (!isGrandPrice)
        SetStateData(Names::CLAIMED_SPOTS, spotIndex);
    success();
    if (isGrandPrice)
        Track(Names::GRAND_REWARD_EVENT, &reward);
    else if (spotIndex < StampSpotCount())
        Track(Names::RANDOM_REWARD_EVENT, &reward);
}

void StampCardEventGemModel::ClaimMissedRewards(int32_t lastSpot) {
    // Stops before the last spot, which holds the grand prize and is claimed on its own. With 2
    // claimed, 5 wins and 5 spots, it tries spots 3 and 4.
    const int32_t last = std::min(lastSpot, StampSpotCount() - 1);
    for (int32_t spot = GetStateData<int32_t>(Names::CLAIMED_SPOTS, 0) + 1; spot <= last; ++spot)
        if (GetReward(spot))
            ClaimReward(spot);
}

// --- State transitions ---

void StampCardEventGemModel::CheckAndTransitionState() {
    const auto settings = GetGemEventData<StampCardEventGemCustomData>();
    switch (CurrentState()) {
    case PreGame:
        // The layout is made first, because it is saved below and SwitchToState reports it to
        // tracking. CLAIMED_SPOTS goes back to 0, or the new card's first rewards would pass for
        // paid.
        if (layoutModel)
            layoutModel->Setup(settings);
        SetStateData(EarlyStart::STARTED_AFTER, cardStart.Begin());
        SetStampCardLayoutStateData();
        SetStateData(Names::CLAIMED_SPOTS, 0);
        SwitchToState(InGame);
        canShowFTUEScreen = true;
        CanPlayStampAnimation = CanPlayHeartBreakingAnimation = false;
        break;
    case InGame:
        // EndStampCardGameState has already raised the round. With a cap of 3, ending card 2 gives
        // round 3 and goes to PreGame; ending card 3 gives round 4 and completes the event.
        SwitchToState(currentRound > settings.Prerequisite.DailyTriggerCap ||
                              GemUserEvent()->State == GemUserEventState::Completed
                          ? Complete
                          : PreGame);
        break;
    case Complete:
        TerminateStampCardEvent();
        break;
    case Default:
        break;
    }
}

void StampCardEventGemModel::SettleStart(TimeSpan ahead) {
    // cardStart works in seconds and StartTime in milliseconds. If the start is confirmed,
    // StartTime keeps its fraction; otherwise it is replaced by whole seconds and the layout is
    // saved again.
    const int64_t start = layoutModel->StartTime / 1000;
    const int64_t settled = cardStart.Settled(start, GetStateData<int64_t>(EarlyStart::STARTED_AFTER, 0), ahead);
    if (settled == start)
        return;
    layoutModel->StartTime = settled * 1000;
    SetStampCardLayoutStateData();
}

void StampCardEventGemModel::SetStampCardLayoutStateData() {
    if (layoutModel)
        SetStateData(Names::CARD_LAYOUT_DATA, layoutModel->ToDictionary());
    else
        TypedLogger().Warn("StampCardEventGemModel SetStampCardLayoutStateData, layoutModel is null");
}

void StampCardEventGemModel::SwitchToState(StampCardEventState newState) {
    // Has to run before currentState changes, since the old state decides which scores are set to
    // 0.
    ResetByOldState();
    BeginRun(*this);
    currentState = newState;
    SetStateData(Names::STATE, int32_t(newState));
    InitializeProgressCoordinatorSelector();
    if (newState == InGame) {
        // Usually 0. If another device has finished the previous card, wins left over from it count for this one.
        currentWinCount = Score(LEVEL_WIN);
        if (auto *tracking = GetComponent<StampCardEventGemTracking>())
            tracking->StartTracking(*this);
    } else if (newState == Complete)
        TerminateStampCardEvent();
}

void StampCardEventGemModel::ResetByOldState() {
    currentWinCount = currentLoseCount = CurrentStreak = 0;
    isGrandPriceClaimed = false;
    // Each state clears just the scores it watches. In Complete nothing is sent, so a second call
    // on the way out does no more than clear the members.
    if (CurrentState() == InGame) {
        SendScore(LEVEL_WIN, 0);
        SendScore(LEVEL_LOSE, 0);
    } else if (CurrentState() == PreGame) {
        SendScore(LOSE_STREAK, 0);
    }
}

bool StampCardEventGemModel::CheckIfTransitionToPreGame(bool skipsHearts) {
    // The timeout is tracked right here, so this should be asked only when a true result will end
    // the card. Time comes first: a card that is also full or out of hearts still reports the
    // timeout.
    if (TimeLeft() < 1) {
        Track(Names::TIMER_OUT_EVENT);
        return true;
    }
    return currentWinCount >= StampSpotCount() || (!skipsHearts && currentLoseCount >= HeartCount());
}

void StampCardEventGemModel::CheckIfEndCurrentStampCardGame() {
    // The grand prize is checked before the time, so a full, unpaid card neither ends nor reports
    // a timeout.
    if (StampCardGameInProgress() && !HasGrandPriceRewardFlow() && CheckIfTransitionToPreGame(false))
        EndStampCardGameState();
}

void StampCardEventGemModel::EndStampCardGameState() {
    // Rewards come first: the payment id contains the current round, and the transition sets the
    // win count to 0.
    ClaimMissedRewards(currentWinCount);
    SetCurrentRound(currentRound + 1);
    CheckAndTransitionState();
}

void StampCardEventGemModel::TerminateStampCardEvent() {
    ResetByOldState();
    // Sets the state directly, because SwitchToState calls this method for Complete and would call
    // it again.
    currentState = Complete;
    SetStateData(Names::STATE, int32_t(Complete));
    InitializeProgressCoordinatorSelector();
    MoveTo(GemUserEventState::Rewarded, "StampCardEventGemModel TerminateStampCardEvent Fail");
}

void StampCardEventGemModel::Track(std::string_view eventType, const RewardModel *reward) {
    if (auto *tracking = GetComponent<StampCardEventGemTracking>())
        tracking->TrackProgress(*this, eventType, reward);
}

// --- For testers ---

void StampCardEventGemModel::DebugRecalculateSpotCount(float averageWins) {
    if (layoutModel)
        layoutModel->DebugRecalculateSpotCount(averageWins);
}
void StampCardEventGemModel::DebugCalculateHeartCountAndGrandPrice(int32_t centsSpent) {
    if (layoutModel)
        layoutModel->DebugCalculateHeartCountAndGrandPrice(centsSpent);
}

void StampCardEventGemRewardSource::Describe(TypeDescription<StampCardEventGemRewardSource> type) {
    type.Interface<IRewardSource>();
}
DESCRIBED_TYPE(StampCardEventGemRewardSource, "Tarrowby.StampCardEventGemRewardSource")

void StampCardEventGemModel::Describe(TypeDescription<StampCardEventGemModel> type) {
    // Declares the settings read from the definition, with the types that the ConfigData calls ask
    // for. The duration is read by the layout model, through this model.
    type.Base<AbstractGemModel>().Mark(EventSettings()
                                           .Reads<StampCardEventGemCustomData>()
                                           .Has<int32_t>("DB_last_x_hearts", "DB_x_stamp_away_from_win")
                                           .Has<Dictionary>("progressCoordinatorConfig", ProgressCoordinatorSettings())
                                           .Has<int64_t>("duration"));
}
DESCRIBED_TYPE(StampCardEventGemModel, "Tarrowby.StampCardEventGemModel")

}
