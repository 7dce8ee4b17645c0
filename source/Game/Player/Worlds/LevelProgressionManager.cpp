/*
 * Answers questions about the player's world through the current model, and records attempts and
 * results in that world's levels and in the shared stats. MarkLevelAttempted stores an attempt as
 * if it were already lost, and the pre-win, lose or quit event then settles it. A win arrives in
 * two steps: OnLevelPreWin stores the result, and OnLevelWin may raise it and then checks
 * competitions and quests. Unloading the level clears `play`, which links these steps.
 */
#include "Game/Player/Worlds/LevelProgressionManager.h"

#include "Game/Events/PlayerEvents.h"
#include "Game/Events/WorldEvents.h"
#include "Game/LiveEvents/SideContent/IFlexibleSideContentWorld.h"
#include "Game/Map/IIslandTransitions.h"
#include "Game/Player/AtStake.h"
#include "Game/Player/OtherDevice.h"
#include "Game/Player/RainbowRun.h"
#include "Game/Player/Stats.h"
#include "Game/Player/User.h"
#include "Game/Player/Worlds/EventStateCleanUpUtil.h"
#include "Game/Player/Worlds/WorldProgressions.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/LiveEvents/Pvp/IPVPController.h"
#include "Engine/LiveEvents/Quests/QuestStateController.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Lenient.h"

namespace Tarrowby {

using namespace Norvex;

// The default argument is evaluated where this function is called, so the log names the place of
// the failure and not this helper.
static void LogProgressionError(const std::string &message, CallSite site = std::source_location::current()) {
    Services::GetLogger<LevelProgressionManager>().Error({message, site});
}

static void CheckCompetitions() {
    if (const ServiceRef<IPVPController> competitions; competitions)
        competitions->Check();
}

// `currentModel` is taken from `models`, so `models` must stay declared before it in the class.
// The user's Stats must exist by now, as the pointer is dereferenced here.
LevelProgressionManager::LevelProgressionManager(User &user)
    : user(user), stats(*user.GetComponent<Stats>()),
      models{{WorldType::DEFAULT, std::make_shared<DefaultLevelProgression>(user)},
             {WorldType::BISCANE_WALK, std::make_shared<BiscaneWalkLevelProgression>()},
             {WorldType::RAINBOW_RUN, std::make_shared<RainbowRunLevelProgression>(user)},
             {WorldType::TIER_CHALLENGE, std::make_shared<TierChallengeLevelProgression>()}},
      currentModel(models.at(WorldType::DEFAULT)) {
    const auto events = Services::Event();
    events->AddEventHandler<MatchGame::LevelPreWinEvent>(this, &LevelProgressionManager::OnLevelPreWin);
    events->AddEventHandler<MatchGame::LevelWinEvent>(this, &LevelProgressionManager::OnLevelWin);
    events->AddEventHandler<MatchGame::LevelLoseEvent>(this, &LevelProgressionManager::OnLevelLose);
    events->AddEventHandler<MatchGame::LevelQuitEvent>(this, &LevelProgressionManager::OnLevelQuit);
    events->AddEventHandler<MatchGame::LevelLoadComplete>(this, &LevelProgressionManager::OnLevelLoadComplete);
    events->AddEventHandler<MatchGame::LevelUnloadComplete>(this, &LevelProgressionManager::OnLevelUnloadComplete);
}

// --- Worlds ---

ILevelProgression *LevelProgressionManager::GetModel(int32_t type) const {
    // Gives null for a type without an entry. Flexible side content has none, as its models come
    // from the transition service by event id.
    return models.contains(type) ? models.at(type).get() : nullptr;
}

void LevelProgressionManager::SwitchModel(int32_t type, bool firstLoad, bool withIslandTransition) {
    // On the first load the switch goes on even if the type is already current, so that the island
    // transition can still run. An unknown type leaves the current model in place.
    if ((type == Type() && !firstLoad) || !models.contains(type))
        return;
    // The model changes before any event goes out, so listeners that ask this manager already see
    // the new world. `left` keeps the old type for the event's name: going from the main map to
    // the rainbow run sends "MapScene", the way back "SideContent".
    const int32_t left = std::exchange(currentModel, models.at(type))->Type();
    if (!firstLoad) {
        LoadingEvent loading;
        loading.LoadingEventName = left == WorldType::DEFAULT ? "MapScene" : "SideContent";
        Services::Event()->Dispatch(loading);
    }
    if (const ServiceRef<IIslandTransitions> islands; islands && withIslandTransition)
        islands->TransitionToIsland(type);
}

void LevelProgressionManager::Reset() {
    // If the chosen world is already the current one, SwitchModel returns at once and no
    // transition runs.
    SwitchModel(user.IsEOC() ? WorldType::RAINBOW_RUN : WorldType::DEFAULT, false, true);
}

void LevelProgressionManager::SwitchToFlexibleSideContent(const std::string &eventId, bool firstLoad,
                                                          bool showLoading) {
    if (eventId.empty())
        return LogProgressionError("SwitchToFlexibleSideContent: eventId is null or empty");
    const ServiceRef<IFlexibleSideContentTransitionFlowService> flow;
    const std::shared_ptr<ILevelProgression> model = flow ? flow->GetModel(eventId) : nullptr;
    if (!model)
        return LogProgressionError("SwitchToFlexibleSideContent: No progression model found for eventId " + eventId);
    // Set only after a model was found, so a failed switch leaves both the event id and the
    // current model as they were.
    flexibleEventId = eventId;
    const std::shared_ptr<ILevelProgression> left = std::exchange(currentModel, model);
    // On the first load, or if the model stays the same, only the fields change and the flow isn't
    // asked to switch.
    if (!firstLoad && left != model)
        flow->ExecuteSwitch(eventId, left->Type(), showLoading);
}

void LevelProgressionManager::ReturnToFlexibleSideContentCanvas() {
    if (Type() != WorldType::FLEXIBLE_SIDE_CONTENT)
        return;
    const ServiceRef<IFlexibleSideContentTransitionFlowService> flow;
    if (flow->GetModel(flexibleEventId))
        return flow->ReturnToFlexibleSideContent(flexibleEventId);
    LogProgressionError("ReturnToFlexibleSideContentCanvas: No eventId found");
    // The event has gone during the level, so the player can't return to its world.
    Reset();
}

// --- Recording attempts and results ---
//
// Attempts and results are saved at once, so that the player can't undo them by ending the game. Other devices count an
// attempt only once it has ended.

static constexpr std::string_view winStreak = "currentWinStreak";

static void GiveUp(const Dictionary &state, std::initializer_list<std::string_view> names) {
    StateRecord record(state);
    for (const std::string_view name : names)
        AtStake::GiveUp(record, name);
}

// These are the values of a level that an attempt can put at stake. MarkLevelAttempted puts the
// attempts there, and a medal state of Attempted gets there through
// GoldMedalLevelProgressionData::ChangeState.
static void EndAttemptOf(const Dictionary &level) {
    GiveUp(level, {LevelData::ATTEMPTS, LevelData::FAILED_ATTEMPTS_TO_WIN, LevelData::FAILED_ATTEMPTS_SINCE_WIN,
                   LevelData::GOLD_MEDAL_STATE});
}

// If the last run ended in the middle of a level, what was at stake in it is lost now.
void LevelProgressionManager::Initialize() {
    // `play` lives only in memory, so after a restart nothing tells which level was running.
    // Therefore all stored levels of the main map and the rainbow run are settled.
    for (const Dictionary &levels :
         {user.GetComponent<Tarrowby::Levels>()->StateData(), user.GetComponent<RainbowRun>()->Levels().StateData()})
        for (const std::string &level : StoredKeysOf(levels))
            EndAttemptOf(DictionaryAt(levels, level));
    GiveUp(stats.StateData(), {winStreak});
}

void LevelProgressionManager::EndAttempt() const {
    // Looks the level up in the current model, so the world must not change between
    // MarkLevelAttempted and this call. The save below happens even without an attempt, because
    // the callers have already changed the stats.
    if (play.levelAttempted)
        EndAttemptOf(Levels()[play.currentLevelId].StateData());
    user.ApplyChanges();
}

void LevelProgressionManager::MarkLevelAttempted(int32_t level) {
    // Sent before anything is counted, so that listeners still find the numbers from before this
    // attempt.
    LevelLoadedPreAttemptIncrement loaded;
    loaded.levelId = level;
    Services::Event()->Dispatch(loaded);

    play.currentLevelId = level;
    play.levelAttempted = true;
    const LevelData record = Levels()[level];
    const int64_t now = DateTimeUtil::GetUnixTime();
    StateRecord attempt(record.StateData()), all(stats.StateData());
    AtStake::Put(attempt, LevelData::ATTEMPTS, record.Attempts() + 1);
    record.SetLastAttemptAt(now);
    // 0 means that the level was never attempted. Later attempts keep the first time.
    if (record.FirstAttemptAt() == 0)
        record.SetFirstAttemptAt(now);
    // The attempt counts as failed from its start, so ending the game can't hide a loss.
    // OnLevelPreWin takes it back after a win.
    record.IncrementFailedAttemptsToWin();

    stats.SetTotalRoundsPlayed(stats.TotalRoundsPlayed() + 1);
    stats.StateData().Set(OtherDevice::ROUNDS_WITH_RUNS, stats.TotalRoundsPlayed());
    // Must be read before the next line stores 0, or the win would have no streak to restore.
    previousWinStreak = stats.CurrentWinStreak();
    AtStake::Put(all, winStreak, 0);
    user.ApplyChanges();
}

void LevelProgressionManager::OnLevelLoadComplete() {
    // The round starts at the end of the frame and not inside this handler, so the flags below are
    // set by then.
    Services::Async()->AtEndOfFrame(Action(this, [] { Services::Event()->Dispatch<RoundStartEvent>(); }));
    CheckCompetitions();
    // Each flag allows one check per loaded level. The check clears its own flag, so a second end
    // event doesn't repeat it.
    play.checkPVPEventProgress = play.checkQuestEventProgress = true;
}

void LevelProgressionManager::OnLevelPreWin(MatchGame::LevelPreWinEvent &event) {
    // Takes back the failure that MarkLevelAttempted counted in advance. Without a marked attempt
    // there is nothing to take back.
    if (play.levelAttempted)
        Levels()[play.currentLevelId].DecrementFailedAttemptsToWin();
    Levels()[event.levelNumber].SetFailedAttemptsSinceWin(0);
    // Adds this win to the streak from before the level, or to that of another device if it has changed the streak
    // since.
    const bool isHere = AtStake::IsHere(StateRecord(stats.StateData()), winStreak);
    // With a streak of 4 before the attempt, the win stores 5. If another device has stored 2
    // since, it stores 3.
    stats.SetCurrentWinStreak((isHere ? previousWinStreak : stats.CurrentWinStreak()) + 1);
    stats.UpdateWinLoseStreak("win");

    if (event.isLevelingUp) {
        // The model may refuse to go past its last level, so the old value is kept to see whether
        // the level really rose. Only then is the time of a new episode stored.
        const int32_t unlockedBefore = UnlockedLevel();
        SetUnlockedLevel(unlockedBefore + 1);
        if (Type() == WorldType::DEFAULT && event.isUnlockingIsland && UnlockedLevel() > unlockedBefore)
            user.SetUnlockedEpisodeTimestamp(DateTimeUtil::GetUnixTime());
        // The last level of all stays the highest unlocked one after it was won. So only its score tells whether this
        // is the first win.
        if (!IsSideContentActive() && Levels()[event.levelNumber].Score() == 0)
            CountFirstWin(event);
    }
    // Saves the result already now. OnLevelWin saves the score again, which the celebration may have raised.
    if (!IsSideContentActive())
        RaiseRecord(event.levelNumber, event.stars, event.currentScore);
    // Comes after all results are written, so that its save covers them too.
    EndAttempt();
    CheckCompetitions();
}

// Must run before RaiseRecord stores the score, as the caller takes a score of 0 as the sign of a
// first win.
void LevelProgressionManager::CountFirstWin(const MatchGame::LevelPreWinEvent &event) {
    const LevelData record = Levels()[event.levelNumber];
    stats.SetBeatenLevels(stats.BeatenLevels() + 1);
    // The failure of this attempt has already been taken back. A win at the first try went from 0
    // to 1 and back to 0, so it counts. After one loss the counter goes from 1 to 2 and back to 1,
    // so it doesn't.
    if (record.FailedAttemptsToWin() < 1)
        stats.SetFirstAttemptWins(stats.FirstAttemptWins() + 1);
    stats.SetCurrentReturningPlayerWins(stats.CurrentReturningPlayerWins() + 1);
}

// Stars and score never fall here, and the total grows only by the gain: from 1 star to 3 it adds
// 2. A second call with the same values adds nothing, so both win events can call this.
void LevelProgressionManager::RaiseRecord(int32_t level, int32_t stars, int32_t score) {
    const LevelData record = Levels()[level];
    if (const int32_t gained = stars - record.Stars(); gained > 0) {
        stats.SetStars(stats.Stars() + gained);
        record.SetStars(stars);
    }
    record.SetScore(std::max(record.Score(), score));
}

void LevelProgressionManager::OnLevelWin(MatchGame::LevelWinEvent &event) {
    if (!IsSideContentActive()) {
        RaiseRecord(event.levelNumber, event.stars, event.score);
        Levels()[event.levelNumber].SetFailedAttemptsSinceWin(0);
        user.ApplyChanges();
    }
    CheckPVPEventProgress(true);
    CheckQuestEventProgress();
}

// The level's failure counters need no change here, as the attempt was counted as failed when it
// began.
void LevelProgressionManager::OnLevelLose() {
    stats.UpdateWinLoseStreak("lose");
    stats.SetCurrentWinStreak(0);
    EndAttempt();
    CheckPVPEventProgress(false);
    CheckQuestEventProgress();
}

// Quitting breaks the streak as a loss does, but it leaves the win and lose streak of
// UpdateWinLoseStreak alone and checks no quests.
void LevelProgressionManager::OnLevelQuit() {
    stats.SetCurrentWinStreak(0);
    EndAttempt();
    CheckPVPEventProgress(false);
}

void LevelProgressionManager::CheckPVPEventProgress(bool updateScore) {
    // Cleared in either case, so a win that updates the score uses up the check as well. The score
    // update itself doesn't depend on the flag.
    const bool isDue = std::exchange(play.checkPVPEventProgress, false);
    if (const ServiceRef<IPVPController> competitions; competitions && updateScore)
        competitions->UpdateScore();
    else if (isDue)
        CheckCompetitions();
}

void LevelProgressionManager::CheckQuestEventProgress() {
    if (!std::exchange(play.checkQuestEventProgress, false))
        return;
    stats.Purchase().SnapshotPayerType();
    if (const ServiceRef<QuestStateController> quests; quests)
        quests->Check();
    // Runs after the quests' own check and is tried at most once per loaded level. Execute itself
    // makes sure that the work happens once in a run of the game.
    EventStateCleanUpUtil::Execute();
}

}
