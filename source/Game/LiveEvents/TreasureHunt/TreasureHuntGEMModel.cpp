/*
 * Keeps the rules and the saved progress of a hunt in which the player wins levels within timed
 * windows, to fill pips and open chests. A won level reaches CountWin, which raises the counters
 * and calls SetState; that decides the state and, for a full window, claims the reward and may
 * move on to the next chest. The methods work on copies of the user data, so a change lasts only
 * once UpdateCustomData has stored it. The chest methods turn the settings per tier into numbers
 * of levels, on which the map and reward methods build.
 */
#include "Game/LiveEvents/TreasureHunt/TreasureHuntGEMModel.h"

#include "Game/EventKit/EventScores.h"
#include "Game/EventKit/EventSettings.h"
#include "Game/EventKit/Gem/GemServiceWrapper.h"
#include "Game/Events/MapEvents.h"
#include "Game/LiveEvents/TreasureHunt/TreasureHuntOptInUIFlow.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/Runs.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/Assets/FeatureService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Views/View.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Describe.h"
#include "Foundation/Text.h"

namespace Tarrowby {

using namespace Norvex;

// These two stand in for a tier that has no entry in the event's settings. Together they make a
// chest of 4 * 5 = 20 levels.
static constexpr int32_t DEFAULT_PIPS = 4;
static constexpr int32_t DEFAULT_LEVELS_PER_PIP = 5;

// --- Lifecycle ---

void TreasureHuntGEMModel::InitializeServices() {
    BaseTBGemModel::InitializeServices();
    // Called directly, so that the sequential rewards exist from the start.
    OnGemUserEventSet();
    viewData = GetComponent<TreasureHuntViewData>();
    // A window may have been started before the time was known for certain, so its end is checked
    // again once it is.
    WhenTimeIsKnown(Delegate(this, &TreasureHuntGEMModel::SettleGoalWindow));
    if (const auto features = ServiceRef<FeatureService>())
        features->LoadBundleOnlyFeature(std::string(FEATURE_NAME));
}

void TreasureHuntGEMModel::OnGemUserEventSet() {
    // The rewards are built from one user event, so they have to be built anew whenever that event
    // is replaced.
    gemEventSequentialRewards =
        std::make_shared<TreasureHuntGemEventSequentialRewards>(GemUserEvent(), std::string(SCORE_NAME));
}

void TreasureHuntGEMModel::AddEventListeners() {
    BaseTBGemModel::AddEventListeners();
    handlers.Add<MatchGame::LevelPreWinEvent>(this, &TreasureHuntGEMModel::OnLevelWon);
    // This class has no timer for the end of a window. After a lost or abandoned level it
    // therefore checks whether the time has run out meanwhile.
    handlers.Add<MatchGame::LevelLoseEvent>(this, &TreasureHuntGEMModel::SetState);
    handlers.Add<MatchGame::LevelQuitEvent>(this, &TreasureHuntGEMModel::SetState);
}

void TreasureHuntGEMModel::Refresh() {
    BaseTBGemModel::Refresh();
    // New data may show a full window without a call of CountWin. SetState clears isOptedIn, which
    // makes this condition false the next time, so the same win isn't handled again.
    if (IsWindowFull(GetMostRecentDataOrDefault()))
        SetState();
}

bool TreasureHuntGEMModel::IsActive() const {
    return BaseTBGemModel::IsActive() || (HasWon() && FeatureServiceReady());
}

// --- Data ---

TreasureHuntUserData TreasureHuntGEMModel::GetMostRecentDataOrDefault() const {
    return GemUserEvent()->Data ? GemUserEvent()->GetData<TreasureHuntUserData>() : TreasureHuntUserData::Default();
}

// Saves the player's data. All other data of the event stay, even those that are still to be sent.
void TreasureHuntGEMModel::UpdateCustomData(const TreasureHuntUserData &data) {
    // Starts from the payload that still waits, if there is one. Starting from the event's data
    // would drop the changes in that payload.
    ObjectDataWrapper state = stateDataPayload.value_or(ObjectDataWrapper(GemUserEvent()->Data));
    for (const auto &[key, value] : Kelvane::GemSdk::GemUserEvent::MakeData(data))
        state.SetData(key, value);
    // The waiting payload needs the new values too, or the next call would start from the old
    // ones.
    if (stateDataPayload)
        stateDataPayload = state;
    SaveState(state);
}

int32_t TreasureHuntGEMModel::CurrentPipsCleared() const {
    const TreasureHuntUserData data = GetMostRecentDataOrDefault();
    const int32_t levelsPerPip = NumOfLevelsPerPipAtTier(data.currentChestTierIndex);
    // Whole pips only: 12 won levels at 5 per pip give 2. Settings with 0 levels per pip give 0
    // instead of a division by zero.
    return levelsPerPip ? data.currentChestLevelsCleared / levelsPerPip : 0;
}

int64_t TreasureHuntGEMModel::GetTimeLeftInGoalWindow() const {
    // A window can't outlast the hunt. TimeLeft is in milliseconds, so with 7200 seconds left in
    // the window and 1800000 ms in the hunt, the result is 1800.
    return std::min(SecondsLeft(GetMostRecentDataOrDefault().goalEndTimestamp), TimeLeft() / 1000);
}

// --- Chests ---

int32_t TreasureHuntGEMModel::ValueOfTier(const Dictionary &values, int32_t tier, int32_t defaultValue) const {
    // The keys count from 1 and tiers from 0, so tier 0 reads "tier1". With 5 chests, tier 7 is
    // cut to 4 and reads "tier5", which lets the last chest repeat with its own settings.
    const std::string key = std::string(TIER_PREFIX) + ToText(std::min(tier, NumberOfChests() - 1) + 1);
    return ObjectDataWrapper(values).GetData<int32_t>(key, defaultValue);
}
int32_t TreasureHuntGEMModel::NumOfPipsAtTier(int32_t tier) const {
    return ValueOfTier(Settings().PipsPerTier, tier, DEFAULT_PIPS);
}
int32_t TreasureHuntGEMModel::NumOfLevelsPerPipAtTier(int32_t tier) const {
    return ValueOfTier(Settings().LevelsPerPipTier, tier, DEFAULT_LEVELS_PER_PIP);
}

int32_t TreasureHuntGEMModel::TierForLevel(int32_t level) const {
    const int32_t chests = NumberOfChests();
    // The number of wins since the hunt began with which the player reaches this level. With
    // chests of 20 levels and a start at level 100, level 120 needs 20 wins and belongs to tier 0,
    // while level 121 needs 21 and belongs to tier 1.
    const int32_t wins = level + TotalLevelsCleared() - GetUserLevel();
    for (int32_t tier = 0, sum = 0; tier < chests - 1; ++tier)
        if ((sum += LevelsOfChest(tier)) >= wins)
            return tier;
    return chests;
}

int32_t TreasureHuntGEMModel::WonLevelToChestIndex(int32_t wonLevels) const {
    const int32_t chests = NumberOfChests();
    // Compares with > where TierForLevel has >=, since these levels are already won: with chests
    // of 20 levels, 19 wins are still in chest 0, but after 20 the next one is chest 1.
    for (int32_t tier = 0, sum = 0; tier < chests; ++tier)
        if ((sum += LevelsOfChest(tier)) > wonLevels)
            return tier;
    return chests;
}

// Returns the index of the chest that was just won, or of the current one if none was. After a restart of the app it
// has to guess from the number of won levels, and may confuse the last two chests.
int32_t TreasureHuntGEMModel::WonChestIndex() const {
    const TreasureHuntUserData data = GetMostRecentDataOrDefault();
    const int32_t tier = data.currentChestTierIndex;
    if (!data.hasWonChestReward)
        return tier;
    // Known for certain only if the chest was won in this run of the app.
    if (wonChestIndex)
        return *wonChestIndex;
    // The tier has already moved on after a win, except at the last chest. With 3 chests of 20
    // levels, 40 wins leave tier 2, but win number 40 was made in chest 1, so the result is 1.
    // After 60 wins the tier is still 2 and the last win was made in chest 2, so the result is 2.
    const bool isLast = tier + 1 == NumberOfChests() && WonLevelToChestIndex(data.totalLevelsCleared - 1) >= tier;
    return isLast ? tier : std::max(0, tier - 1);
}

// --- Rewards ---

TreasureHuntGEMModel::ItemMap TreasureHuntGEMModel::GetRewardsForTier(int32_t tier) const {
    // The list has one entry for each pip, through the chests in order. With 4 pips per chest,
    // tier 2 begins at index 8. Past the end of the list, the result is empty.
    int32_t index = 0;
    for (int32_t earlier = 0; earlier < tier; ++earlier)
        index += NumOfPipsAtTier(earlier);
    const auto &tiers = gemEventSequentialRewards->OrderedLinkedList;
    return index < std::ssize(tiers) ? tiers[size_t(index)]->Config.ItemAmountByItemId : ItemMap();
}

TreasureHuntGEMModel::ItemMap TreasureHuntGEMModel::CurrentRewards() const {
    const auto &tier = gemEventSequentialRewards->CurrentRewardTier;
    return tier ? tier->Config.ItemAmountByItemId : ItemMap();
}

int32_t TreasureHuntGEMModel::RoundScoreDownToNearestGoal(int32_t score) const {
    const std::vector<int32_t> goals = gemEventSequentialRewards->GetAllTargetScores();
    if (score <= 0 || goals.size() < 2 || score < goals.front())
        return 0;
    // Needs goals in ascending order. The search leaves out the last goal: with goals 5, 10, 15
    // and 20, a score of 12 gives 10, and a score of 20 gives 15.
    const auto above = std::upper_bound(goals.begin(), goals.end() - 1, score);
    const int32_t found = above == goals.begin() ? 0 : *std::prev(above);
    if (found == 0)
        TypedLogger().Error("RoundDownToNearestGoal failed to find correct score for input {0}. Returning 0", score);
    return found;
}

// --- The map ---

int32_t TreasureHuntGEMModel::GetUserLevel() const { return levelProgressionManager->UnlockedLevel(); }
int32_t TreasureHuntGEMModel::GetCurrentLevel() const { return levelProgressionManager->CurrentLevel(); }

int32_t TreasureHuntGEMModel::GetRewardLevel() const {
    // Reads the main map itself, even while the player is in another world.
    const ILevelProgression &map = *levelProgressionManager->GetModel(WorldType::DEFAULT);
    const TreasureHuntUserData data = GetMostRecentDataOrDefault();
    // With level 103 unlocked, 5 levels per pip and 3 of them won, the reward waits at level 105.
    const int32_t level =
        map.UnlockedLevel() + NumOfLevelsPerPipAtTier(data.currentChestTierIndex) - data.currentPipLevelsCleared;
    // Set as a side effect, so IsRewardInEOC must be asked after this method and not before.
    isRewardInEOC = level > map.MaxLevel();
    if (!isRewardInEOC)
        return level;
    const ILevelProgression *rainbowRun = levelProgressionManager->GetModel(WorldType::RAINBOW_RUN);
    // What exceeds the main map is counted on from the rainbow run's unlocked level. If the main
    // map ends at 100 and the level would be 103, the result is 3 above that unlocked level.
    return level - map.MaxLevel() + (rainbowRun ? rainbowRun->UnlockedLevel() : 0);
}

bool TreasureHuntGEMModel::CanShowForLevel(int32_t level, bool) const {
    // The second parameter makes no difference here: only the level that completes the current pip
    // counts, and only while a window is running.
    return IsActive() && GetMostRecentDataOrDefault().isOptedIn && level == GetRewardLevel() &&
           GetTimeLeftInGoalWindow() > 0;
}

bool TreasureHuntGEMModel::CanShowForIsland(int32_t island, bool includeCurrentLevel) const {
    if (!IsActive() || levelProgressionManager->Type() != WorldType::DEFAULT)
        return false;
    const auto isOnIsland = [&](int32_t level) {
        return levelProgressionManager->GetEpisodeFromLevel(level) == island;
    };
    // Once the last chest is reached, only the goal of the current pip is looked at, and no longer
    // the list of goals.
    if (InEndlessMode())
        return (includeCurrentLevel && CanShowForLevel(GetCurrentLevel(), true)) || isOnIsland(GetRewardLevel());
    const int32_t start = StartingLevel();
    // The goals are scores, counted from the level at which the hunt began. With a start at 100,
    // goals 5, 10 and 15 and the player at level 107, level 105 is passed, while 110 and 115 can
    // still show on their islands.
    return std::ranges::any_of(gemEventSequentialRewards->GetAllTargetScores(), [&](int32_t target) {
        return start + target > GetUserLevel() && isOnIsland(start + target);
    });
}

View *TreasureHuntGEMModel::MapView() const { return viewData ? viewData->mapView.Get() : nullptr; }

WeakReference TreasureHuntGEMModel::GetMapSpriteByTier(int32_t tier, bool clamp) const {
    // Without view data or sprites the count is 0. The clamped tier is then 0, fails the check
    // below and gives an empty reference.
    const int32_t count = viewData ? int32_t(viewData->boxSprites.size()) : 0;
    if (clamp)
        tier = std::clamp(tier, 0, std::max(0, count - 1));
    return tier >= 0 && tier < count ? viewData->boxSprites[size_t(tier)] : WeakReference();
}

void TreasureHuntGEMModel::RefreshMapProgression() { Services::Event()->Dispatch<MapProgressionRefresh>(); }

// --- Goal windows ---

void TreasureHuntGEMModel::StartEvent() {
    TreasureHuntUserData data = GetMostRecentDataOrDefault();
    // Must be set before the window starts, because SetState puts a hunt without it back to
    // NotOptedIn.
    data.hasStartedEvent = true;
    StartGoalWindow(data);
}

void TreasureHuntGEMModel::StartGoalWindow(TreasureHuntUserData &data) {
    data.state = TreasureHuntState::InProgress;
    // Only the pip begins anew. The chest's counter stays, so levels from a lost window still
    // count towards the chest.
    data.currentPipLevelsCleared = 0;
    data.goalEndTimestamp = DateTimeUtil::GetUnixTime() + Settings().ChestTimer;
    data.isOptedIn = true;
    data.hasWonChestReward = false;
    // Kept with the data, as SettleGoalWindow needs it to correct the start later, perhaps after a
    // restart of the app.
    data.goalStartedAfter = windowStart.Begin();
    UpdateCustomData(data);
    RefreshMapProgression();
}

void TreasureHuntGEMModel::SettleGoalWindow(TimeSpan ahead) {
    TreasureHuntUserData data = GetMostRecentDataOrDefault();
    if (!data.isOptedIn)
        return;
    // Only the end is stored, so the start is worked out from it: an end at 10800 with a timer of
    // 7200 means a start at 3600. If that settles at 3000, the new end is 10200.
    const int64_t start = data.goalEndTimestamp - Settings().ChestTimer;
    const int64_t settled = windowStart.Settled(start, data.goalStartedAfter, ahead);
    if (settled == start)
        return;
    data.goalEndTimestamp = settled + Settings().ChestTimer;
    UpdateCustomData(data);
}

bool TreasureHuntGEMModel::IsWindowFull(const TreasureHuntUserData &data) const {
    return data.isOptedIn && data.currentPipLevelsCleared >= NumOfLevelsPerPipAtTier(data.currentChestTierIndex);
}

void TreasureHuntGEMModel::SetState() {
    TreasureHuntUserData data = GetMostRecentDataOrDefault();
    if (!data.hasStartedEvent) {
        // Nothing has begun yet, so the map isn't refreshed either.
        data.state = TreasureHuntState::NotOptedIn;
        return UpdateCustomData(data);
    }
    // A goal that was reached in time stays won, even if the servers confirm it late, or levels that were won on
    // another device are added later.
    if (data.state == TreasureHuntState::Win || IsWindowFull(data)) {
        data.state = TreasureHuntState::Win;
        // Must come before WinCurrentGoalWindow, which sets the chest's counter back to 0. Later
        // calls in the state Win find that 0, and |= keeps the flag from being lost.
        data.hasWonChestReward |= data.currentChestLevelsCleared >= LevelsOfChest(data.currentChestTierIndex);
        // Ends the window, so that IsWindowFull no longer reports it.
        data.isOptedIn = false;
        WinCurrentGoalWindow(data);
    } else if (data.isOptedIn && GetTimeLeftInGoalWindow() < 1 && TimeLeft() > 0) {
        data.state = TreasureHuntState::Lose;
    } else if (data.isOptedIn) {
        data.state = TreasureHuntState::InProgress;
    } else {
        data.state = TreasureHuntState::ActionState;
        return UpdateCustomData(data);
    }
    // Saved only now, so that the state and the move to the next chest are stored together.
    UpdateCustomData(data);
    RefreshMapProgression();
}

void TreasureHuntGEMModel::OnRewardsReceived() {
    TreasureHuntUserData data = GetMostRecentDataOrDefault();
    // SetState never leaves Win by itself. Without this step, the popup would show the same reward
    // again.
    data.state = TreasureHuntState::ActionState;
    data.currentPipLevelsCleared = 0;
    UpdateCustomData(data);
}

void TreasureHuntGEMModel::WinCurrentGoalWindow(TreasureHuntUserData &data) {
    // Claims the pip's reward and, if the chest is full as well, moves on to the next chest.
    // Changes only 'data' for that, which the caller has to store.
    BeginRun(*this);
    CollectPendingReward({this,
                          [this](const std::vector<std::string> &ids) {
                              if (ILogProvider *log = TypedLogger().Info())
                                  log->Log("Successfully Collected Rewards" + Join(", ", ids));
                              // The last reward may arrive after the hunt's end, and then the
                              // event can be cleaned up.
                              if (TimeLeft() <= 0)
                                  CleanupInProgressState();
                          }},
                         {this, [this] { TypedLogger().Warn("Failed to collect rewards."); }});
    if (data.currentChestLevelsCleared < LevelsOfChest(data.currentChestTierIndex))
        return;
    // Remembered before the tier moves on, because the popup still has to open this chest. With 3
    // chests, a win in tier 1 leaves 1 here and goes on with tier 2; a win in tier 2 stays there.
    wonChestIndex = data.currentChestTierIndex;
    if (data.currentChestTierIndex + 1 < NumberOfChests())
        ++data.currentChestTierIndex;
    data.currentChestLevelsCleared = 0;
}

// --- Wins ---

void TreasureHuntGEMModel::OnLevelWon(MatchGame::LevelPreWinEvent &event) {
    const int32_t world = levelProgressionManager->Type();
    // Only levels that move the player forward count, on the main map or in the rainbow run.
    // Replayed levels don't.
    if (event.isLevelingUp && (world == WorldType::DEFAULT || world == WorldType::RAINBOW_RUN))
        CountWin();
}

void TreasureHuntGEMModel::CountWin() {
    // In ActionState a win still counts as long as the time of the latest window is running. After
    // a loss, or before the start, it doesn't.
    const TreasureHuntState state = State();
    if ((state != TreasureHuntState::ActionState && state != TreasureHuntState::InProgress) ||
        GetTimeLeftInGoalWindow() <= 0 || !IsActive())
        return;
    // A failure is only logged; the count below is not taken back.
    IncrementScore(1, std::string(SCORE_NAME), {}, {this, [this] { TypedLogger().Warn("Failed to increment score"); }});
    // Counts the win without waiting for the servers' answer, since the game may be closed before it comes.
    TreasureHuntUserData data = GetMostRecentDataOrDefault();
    ++data.currentPipLevelsCleared;
    ++data.currentChestLevelsCleared;
    ++data.totalLevelsCleared;
    ++data.lossProgressFrom;
    // Stored before SetState, which reads the data anew.
    UpdateCustomData(data);
    SetState();
}

// --- Popups ---

void TreasureHuntGEMModel::ShowUIFlow(const Action &onValidated, Action onComplete) {
    IUIFlow *flow = GetComponent<IDefaultPopupFlow>();
    if (State() == TreasureHuntState::NotOptedIn)
        flow = GetComponent<TreasureHuntOptInUIFlow>();
    // Leaves before onValidated, since the badge locks itself in that callback, and without a flow
    // onComplete would never follow.
    if (!flow)
        return;
    onValidated();
    flow->Begin(std::move(onComplete));
}

// --- For testers ---

void TreasureHuntGEMModel::DebugWinPip() {
    // The number of wins is fixed before the first one, because a win may change the tier.
    // DebugWinLevel has the same conditions as a real win, so nothing is counted outside a window.
    for (int32_t left = NumOfLevelsPerPipAtTier(CurrentTierIndex()) - CurrentPipLevelsCleared(); left > 0; --left)
        DebugWinLevel();
    RefreshMapProgression();
}

void TreasureHuntGEMModel::DebugLosePip() {
    TreasureHuntUserData data = GetMostRecentDataOrDefault();
    if (data.state != TreasureHuntState::InProgress)
        return;
    // With an end in the past, SetState finds the window lost, unless it is full or the hunt
    // itself is over.
    data.goalEndTimestamp = DateTimeUtil::GetUnixTime() - 1000;
    UpdateCustomData(data);
    SetState();
}

void TreasureHuntGEMModel::DebugBeginEndlessMode() {
    TreasureHuntUserData data = GetMostRecentDataOrDefault();
    const int32_t last = std::max(0, NumberOfChests() - 1);
    // Fills the last chest completely, so that WinCurrentGoalWindow below treats it as won and
    // stays on that tier.
    data.currentChestTierIndex = last;
    data.currentPipLevelsCleared = NumOfLevelsPerPipAtTier(last);
    data.currentChestLevelsCleared = LevelsOfChest(last);
    data.totalLevelsCleared = 0;
    // Adds up the levels of the chests as if each had been won once: 3 chests with 4 pips of 5
    // levels give 60. The event's score gets the same number at the end.
    for (int32_t tier = 0; tier <= last; ++tier)
        data.totalLevelsCleared += ValueOfTier(Settings().PipsPerTier, tier, 0) * NumOfLevelsPerPipAtTier(tier);
    WinCurrentGoalWindow(data);
    UpdateCustomData(data);
    SetState();
    (*GemUserEvent()->Scores)[SCORE_NAME] = data.totalLevelsCleared;
}

// Declares the settings and the score that the hunt uses. Both dictionaries take an integer under
// each key, as ValueOfTier expects.
void TreasureHuntGEMModel::Describe(TypeDescription<TreasureHuntGEMModel> type) {
    type.Base<BaseTBGemModel>()
        .Mark(EventSettings()
                  .Reads<TreasureHuntConfigData>()
                  .Has<Dictionary>("PipsPerTier", EventSettings().Has<int32_t>("*"))
                  .Has<Dictionary>("LevelsPerPipTier", EventSettings().Has<int32_t>("*")))
        .Mark(EventScores{{std::string(SCORE_NAME)}});
}
DESCRIBED_TYPE(TreasureHuntGEMModel, "Tarrowby.TreasureHuntGEMModel")

}
