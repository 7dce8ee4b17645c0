/*
 * Keeps the state of a series of races in which the player's level wins compete with simulated
 * rivals. Each race is first opened by prerequisite wins and then scored by further ones; a rival
 * who reaches the goal first makes it a loss. Loading a level fixes whether a win will count,
 * OnLevelPreWin() books it, and UpdateLeaderboard() moves the rivals and detects a loss. Progress
 * is stored under string keys, so Initialize() can pick up a race that OpenRace() once created.
 * Displays compare resetIndex to notice that another race has taken the place of the last.
 */
#include "Game/LiveEvents/SugarSprint/VazedUreradV2QuestModel.h"

#include "Game/EventKit/EventSettings.h"
#include "Game/Events/LaunchEvents.h"
#include "Game/Events/MapEvents.h"
#include "Game/Player/FreshState.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Rewards/Tables/NestedPayoutUtil.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/UI/Views/View.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace Tarrowby {

using namespace Norvex;
using enum EventTaskState;

// --- Lifecycle ---

void VazedUreradV2QuestModel::Initialize(const std::string &id, gs::quest::QuestManager &questManager,
                                         QuestModelManager &questModelManager) {
    StandardizedTasksQuestModel::Initialize(id, questManager, questModelManager);
    // The model may be initialized more than once, so the checker and the rivals of an earlier run
    // are dropped first.
    TerminationChecker.reset();
    LeaderboardSimulator = {};
    ++resetIndex;
    canMakeProgressThisLevel = hasProgressed = false;
    // Must come before botProfiles is used, since it creates that object.
    RestoreFaces();
    if (State() >= QuestModelState::InProgress) {
        botProfiles->Initialize(false);
        TerminationChecker = std::make_unique<QuestTerminationControl>(*this);
    }
    if (TaskSequencer.TaskStarted() && PrerequisiteCompleted()) {
        // False picks up the stored rivals, while CreateBots() passes true for new ones. The
        // profiles come second because they need the number of rivals.
        LeaderboardSimulator.Initialize(*this, false);
        botProfiles->CreateBotProfiles(LeaderboardSimulator.NumBots(), false);
        // The rivals move once the player's state is up to date, and again once the servers' time is known.
        WhenStateIsFresh({this, [this] { UpdateLeaderboard(0); }});
        ServersTime::BecameKnown().Add({this, [this](TimeSpan) { UpdateLeaderboard(0); }});
    }
    SetLastCompletionTracked(Score());
    // Must come after the rivals have been set up, since they decide whether the player still has a prize to claim.
    if (TerminationChecker)
        TerminationChecker->CheckTermination();
}

void VazedUreradV2QuestModel::Activate() {
    StandardizedTasksQuestModel::Activate();
    RestoreFaces();
    // Draws new faces into the dictionary that RestoreFaces() handed over, which is why
    // StoreFaces() has to follow.
    botProfiles->Initialize(true);
    StoreFaces();
    ResetEventState();
    RaiseStateChanged();
    // Created after the reset, so that its first check sees the new event and not leftovers of the
    // last one.
    TerminationChecker = std::make_unique<QuestTerminationControl>(*this);
    TerminationChecker->CheckTermination();
}

void VazedUreradV2QuestModel::ResetEventState() {
    // Marks the start as already shown, so that nothing is announced until OpenRace() makes it
    // due.
    SetRaceStartShown(true);
    StandardizedTasksQuestModel::ResetEventState();
    ++resetIndex;
    SetStateData("score", 0);
    SetStateData("preLvlsWon", 0);
    LeaderboardSimulator.Clear();
    if (ShowFullRaceEndAnimation())
        SetStateData("playFullRaceEndAnim", false);
    RefreshMapMarker();
}

void VazedUreradV2QuestModel::AddEventListeners() {
    StandardizedTasksQuestModel::AddEventListeners();
    handlers.Add<MatchGame::LevelLoadComplete>(this, &VazedUreradV2QuestModel::OnLevelLoadComplete);
    handlers.Add<MatchGame::LevelPreWinEvent>(this, &VazedUreradV2QuestModel::OnLevelPreWin);
    handlers.Add<NewSessionDataEvent>(this, &VazedUreradV2QuestModel::OnNewSession);
}
void VazedUreradV2QuestModel::RemoveEventListeners() { StandardizedTasksQuestModel::RemoveEventListeners(); }

// --- The current race ---

bool VazedUreradV2QuestModel::TaskWonInternal() const { return TaskSequencer.TaskStarted() && Score() >= Goal(); }
bool VazedUreradV2QuestModel::TaskLostInternal() const {
    // Only whole points count: with a goal of 10, a rival at 9.9 hasn't finished yet. Without
    // rivals the race can't be lost.
    return std::ranges::any_of(GetLeaderboardBots(),
                               [goal = Goal()](const auto &bot) { return bot->ScoreRoundedDown() >= goal; });
}

void VazedUreradV2QuestModel::TryStartTask() {
    // Makes repeated calls harmless: a race that has begun, or an event that is over, is left
    // alone.
    if (TaskState() == NotStarted && !EventComplete())
        StartTask();
}

void VazedUreradV2QuestModel::OnStartTask() {
    // A race without open prerequisites starts at once, as a repeated one does. Otherwise the old
    // rivals are cleared, and new ones come when the last required win calls OpenRace().
    if (PrerequisiteCompleted())
        return OpenRace();
    LeaderboardSimulator.Clear();
    if (prerequisiteTracking)
        prerequisiteTracking->Activate(*this);
}

void VazedUreradV2QuestModel::OpenRace() {
    CreateBots();
    SetRaceStartShown(false);
    SetActivationAutoPopReady(false);
    TrackActivation();
}

void VazedUreradV2QuestModel::SetRaceStartShown(bool isShown) {
    // The stored flags mean "still due", the opposite of the parameter.
    SetStateData("showUnlockPopup", !isShown);
    SetStateData("showRaceStartAnim", !isShown);
}

// Reads and clears the mark in one step, so the start animation plays once per opened race even if
// the popup is opened again.
bool VazedUreradV2QuestModel::ConsumeRaceStartAnimation() {
    const bool isDue = ShowRaceStartAnimation();
    if (isDue)
        SetStateData("showRaceStartAnim", false);
    return isDue;
}

void VazedUreradV2QuestModel::CreateBots() {
    LeaderboardSimulator.Initialize(*this, true);
    botProfiles->CreateBotProfiles(LeaderboardSimulator.NumBots(), true);
    // Must follow the creation of the profiles, so that the same faces come back after a restart.
    StoreFaces();
}

void VazedUreradV2QuestModel::OnPrepareForNextTask(bool won) {
    ++resetIndex;
    SetStateData("score", 0);
    // After a won race the next one must be opened by new wins. A lost race is run again without any.
    if (won)
        SetStateData("preLvlsWon", 0);
    else if (!EventComplete())
        SetStateData("preLvlsWon", PrerequisiteLevelGoal());
    // After a loss the line above has just filled the prerequisites, so the race starts again here
    // with new rivals. After a win this happens only if the next race asks for no wins beforehand.
    if (PrerequisiteCompleted())
        TryStartTask();
    RefreshMapMarker();
}

// --- Levels ---

bool VazedUreradV2QuestModel::CanMakeProgressOnLevelWin() const {
    const EventTaskState state = TaskState();
    // Wins count both for opening a race and within it, but not between the end of a race and the
    // claiming of its result.
    return (state == Prerequisite || state == InProgress) && !EventComplete() &&
           StandardizedTasksQuestModel::CanMakeProgressOnLevelWin();
}
bool VazedUreradV2QuestModel::WillLoseProgressOnLoss() const {
    return StandardizedTasksQuestModel::WillLoseProgressOnLoss() && TaskState() == InProgress;
}

void VazedUreradV2QuestModel::OnLevelLoadComplete() {
    // Starting the race can change its state, so this must come before the decision below.
    if (State() >= QuestModelState::InProgress)
        TryStartTask();
    hasProgressed = false;
    // Decided at the level's start, so that nothing that happens during the level changes it.
    canMakeProgressThisLevel = CanMakeProgressOnLevelWin();
}

void VazedUreradV2QuestModel::OnLevelPreWin() {
    // Such a win earns nothing, but the rivals may still move.
    if (!canMakeProgressThisLevel)
        return UpdateLeaderboard(0);
    if (PrerequisiteCompleted()) {
        hasProgressed = true;
        // Raised before the leaderboard is updated, since the score passed on there must include
        // the new point. At 9 of 10 this win makes 10, the race is won, and UpdateLeaderboard()
        // returns at its first check, so no rival can move any more.
        SetStateData("score", Score() + 1);
        if (TaskState() == Won)
            SetStateData("playFullRaceEndAnim", true);
        return UpdateLeaderboard(1);
    }
    SetStateData("preLvlsWon", PrerequisiteLevelsWon() + 1);
    if (prerequisiteTracking)
        prerequisiteTracking->Progress(*this);
    // The win that opens the race isn't also a point in it: with 3 required wins, the third
    // creates the rivals and the score stays at 0.
    if (PrerequisiteCompleted())
        OpenRace();
}

void VazedUreradV2QuestModel::OnNewSession(NewSessionDataEvent &event) {
    // A session reported during setup is skipped; Initialize() arranges its own update.
    if (!IsActive() || !LeaderboardSimulator.Initialized() || event.IsFromSetup)
        return;
    LeaderboardSimulator.OnNewSessionDataEvent();
    WhenStateIsFresh({this, [this] { UpdateLeaderboard(0); }});
}

void VazedUreradV2QuestModel::UpdateLeaderboard(int32_t noOfPointsPlayerEarned) {
    if (!LeaderboardSimulator.Initialized() || TaskState() != InProgress)
        return;
    // The player's rank no longer changes once he has been told that the sprint is over.
    if (EventComplete() && !PendingAutoPopOnEndState())
        return;
    // Without new points, a state that may be outdated is left alone: the race may already have ended on another
    // device.
    if (noOfPointsPlayerEarned == 0 && !IsStateFresh())
        return;
    // The score already contains the delta: after a win that leads from 6 to 7, the simulator gets
    // a delta of 1 and a score of 7. The score is capped at the goal.
    LeaderboardSimulator.UpdateLeaderboard({{LeaderboardUpdateKeys::PLAYER_SCORE_DELTA, noOfPointsPlayerEarned},
                                            {LeaderboardUpdateKeys::PLAYER_SCORE, std::min(Score(), Goal())},
                                            {LeaderboardUpdateKeys::GOAL, Goal()}});
    // Asked again after the move, because a rival may just have reached the goal.
    if (TaskState() == Lost)
        SetStateData("playFullRaceEndAnim", true);
    RaiseStateChanged();
}

// --- Ranks and rewards ---

int32_t VazedUreradV2QuestModel::GetPlayerLeaderboardRank(int32_t playerScoreDelta) const {
    // The delta ranks the player as if he had more points: a score of 4 with a delta of 1 is
    // ranked as 5. The stored score doesn't change.
    return LeaderboardSimulator.GetPlayerRank(float(Score() + playerScoreDelta), Goal(), TIE_BREAK_RULE, 0);
}
std::vector<int32_t> VazedUreradV2QuestModel::GetBotRanks() const {
    // Uses the same goal and tie-break rule as the player's rank, so that the two fit together.
    return LeaderboardSimulator.GetBotRanks(float(Score()), Goal(), TIE_BREAK_RULE, 0);
}

RewardModels VazedUreradV2QuestModel::RankRewards(int32_t rank, int32_t taskIndex, bool expandRewards) const {
    const List byRank = TaskData<List>(taskIndex, "rewards", nullptr);
    // The list is ordered by rank, starting at entry 0 for rank 1. With 3 entries, rank 2 reads
    // entry 1, while ranks 0 and 4 pay nothing.
    if (!byRank || rank < 1 || size_t(rank) > byRank.Count() || !byRank[size_t(rank - 1)].IsList())
        return {};
    RewardModels rewards;
    for (const Value &reward : byRank[size_t(rank - 1)].AsList())
        rewards.emplace_back().FromObject(reward);
    // The seed is built from the race's index alone, so neither the rank nor the score affects it.
    return expandRewards ? NestedPayoutUtil::ExpandRewards(rewards, RewardSeed({ToText(taskIndex)})) : rewards;
}
RewardModels VazedUreradV2QuestModel::TaskRewards(int32_t taskIndex, bool, bool expandRewards) const {
    return RankRewards(GetPlayerLeaderboardRank(0), taskIndex, expandRewards);
}

// --- What is shown ---

std::string VazedUreradV2QuestModel::RaceText() const {
    return Format(Services::Translation()->Translate("sugar_sprint_v2_race_x"), DisplayTaskNumber());
}

void VazedUreradV2QuestModel::PopupShown() {
    StandardizedTasksQuestModel::PopupShown();
    // Whoever needs these marks must read them before this call. The start animation has its own,
    // cleared by ConsumeRaceStartAnimation().
    SetStateData("showUnlockPopup", false);
    if (ShowFullRaceEndAnimation())
        SetStateData("playFullRaceEndAnim", false);
}

bool VazedUreradV2QuestModel::CanShowContextPreGameSlider() const {
    return canMakeProgressThisLevel && TaskState() == InProgress;
}

int32_t VazedUreradV2QuestModel::TargetLevelId() const {
    // The level at which the player would reach the goal by winning every level from now on: with
    // level 50 unlocked, a goal of 10 and a score of 3, it is 57.
    return levelProgressionManager->UnlockedLevel() + Goal() - Score();
}

bool VazedUreradV2QuestModel::CanShowForLevel(int32_t level, bool allowCurrent) const {
    if (!IsActive() || EventComplete() || level != TargetLevelId())
        return false;
    if (TaskState() == InProgress)
        return allowCurrent || level != levelProgressionManager->UnlockedLevel();
    // A won race stays on the map only until the popup has shown its end.
    return TaskState() == Won && ShowFullRaceEndAnimation();
}

void VazedUreradV2QuestModel::RefreshMapMarker() {
    // A listener that throws must not interrupt the caller, which may be in the middle of a reset
    // or of preparing the next race.
    try {
        Services::Event()->Dispatch<MapProgressionRefresh>();
    } catch (...) {
        CaughtExceptionLogger::Error<VazedUreradV2QuestModel>();
    }
}

// --- For the simulated rivals ---

Value VazedUreradV2QuestModel::LeaderboardConfigData(std::string_view key, const Value &defaultValue) const {
    return TaskData<Value>(key, defaultValue);
}
Value VazedUreradV2QuestModel::GetLeaderboardStateData(std::string_view key, const Value &defaultValue) const {
    return GetStateData(key, defaultValue);
}
Value VazedUreradV2QuestModel::BotConfigData(int32_t botIndex, std::string_view key, const Value &defaultValue) const {
    return LeaderboardConfigHelper::BotConfigData<Value>(BotData(), botIndex, key, defaultValue);
}

// Each rival has a section of its own in the stored state, such as "botState2" for index 2.
static std::string BotStateKey(int32_t botIndex) { return "botState" + ToText(botIndex); }

Value VazedUreradV2QuestModel::GetBotStateData(int32_t botIndex, std::string_view key,
                                               const Value &defaultValue) const {
    // An index without a rival yields the default here, and SetBotStateData() ignores it, so no
    // stray sections are stored.
    const bool isThere = botIndex >= 0 && botIndex < LeaderboardSimulator.NumBots();
    return isThere ? GetStateDataAtPath<Value>(key, defaultValue, {BotStateKey(botIndex)}) : defaultValue;
}
void VazedUreradV2QuestModel::SetBotStateData(int32_t botIndex, std::string_view key, const Value &value) {
    if (botIndex >= 0 && botIndex < LeaderboardSimulator.NumBots())
        SetStateDataAtPath(key, value, {BotStateKey(botIndex)});
}

// --- The rivals' faces ---

static constexpr std::string_view faceKeys[] = {"botProfileSeed", "numBotProfiles", "botProfilePos"};

// Values never stored before become 0. All three keys are set here, which StoreFaces() relies on
// when it dereferences what it finds.
void VazedUreradV2QuestModel::RestoreFaces() {
    faces = Dictionary();
    for (const std::string_view key : faceKeys)
        faces.Set(key, GetStateData<int32_t>(key, 0));
    botProfiles.emplace(faces);
}
void VazedUreradV2QuestModel::StoreFaces() {
    for (const std::string_view key : faceKeys)
        SetStateData(key, *faces.Find(key));
}
std::shared_ptr<IBotProfile> VazedUreradV2QuestModel::GetBotProfile(int32_t botIndex) const {
    // Null until RestoreFaces() has run once.
    return botProfiles ? botProfiles->GetBotProfile(botIndex) : nullptr;
}

// --- For testers ---

void VazedUreradV2QuestModel::DebugRegenerateBots() {
    if (TaskState() != InProgress)
        return;
    // The player's score is kept; only the rivals, their faces and the marks stored with them
    // change.
    CreateBots();
    RaiseStateChanged();
}
void VazedUreradV2QuestModel::DebugSetScore(int32_t score) {
    // Limits the score to the race: with a goal of 10, 15 becomes 10. The mark for the full end
    // animation isn't set, so a win made this way shows as one already seen.
    SetStateData("score", std::clamp(score, 0, Goal()));
    RaiseStateChanged();
}
void VazedUreradV2QuestModel::DebugSetPrerequisiteLevelsWon(int32_t levelsWon) {
    // Remembered so that only crossing the threshold has an effect: going up opens the race, going
    // down removes the rivals, and staying on one side does neither.
    const bool wasOpen = PrerequisiteCompleted();
    SetStateData("preLvlsWon", std::clamp(levelsWon, 0, PrerequisiteLevelGoal()));
    if (PrerequisiteCompleted() && !wasOpen)
        OpenRace();
    else if (!PrerequisiteCompleted() && wasOpen)
        LeaderboardSimulator.Clear();
    RaiseStateChanged();
}

void VazedUreradV2QuestModel::Describe(TypeDescription<VazedUreradV2QuestModel> type) {
    using Self = VazedUreradV2QuestModel;
    // Declares the settings the event may carry: each entry of "tasks" is one race, with its goal,
    // its rewards by rank and its rivals' data.
    type.Base<StandardizedTasksQuestModel>().Fields<&Self::prerequisiteTracking, &Self::mapViewTemplate>().Mark(
        EventSettings()
            .Has<bool>("skipFullscreenWin", "skipFullscreenLose")
            .Has<List>("tasks", EventSettings()
                                    .Has<int32_t>("goal", "preLevels", "shadowBotCeil")
                                    .Has<List>("rewards")
                                    .Has<List>("botData", EventSettings().Has<std::string>("botType").Has<int32_t>(
                                                              "sessionOffset", "floorLevels", "floorSeconds"))));
}
DESCRIBED_TYPE(VazedUreradV2QuestModel, "Tarrowby.VazedUreradV2QuestModel")

}
