/*
 * Counts wins and gold wins while the player is in the rainbow run, and turns them into records
 * when the run ends. The weekly records live in two lists in memory that are copies of the state
 * data: they are read at the start and after a change of configuration, and written back after
 * each change. A run is identified by CurrentWeekStartTime, which TryStart or OnEnd sets to the
 * last reset. OnEnd has to enter the scores under the old start time before it moves on to the new
 * one.
 */
#include "Game/RainbowRun/RainbowRunTrackerModel.h"

#include "Game/Configuration/GameConfig.h"
#include "Game/Map/Worlds/IIslandManager.h"
#include "Game/Player/IGoldMedalProgression.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/User.h"
#include "Game/RainbowRun/IRainbowRunManager.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Lenient.h"

namespace Tarrowby {

using namespace Norvex;

static constexpr int32_t secondsInWeek = 7 * 24 * 60 * 60;
static constexpr std::string_view weeklyKey = "weeklyHighScores";
static constexpr std::string_view goldWeeklyKey = "goldWeeklyHighScores";

void RainbowRunTrackerModel::Initialize(std::string id, Entry config, StateData state) {
    // The base goes first, since reading the records needs the configuration and the state.
    BaseAchievementModel::Initialize(std::move(id), std::move(config), std::move(state));
    InitializeWeeklyScores();
}

void RainbowRunTrackerModel::AddEventListeners() {
    BaseAchievementModel::AddEventListeners();
    handlers.Add<MatchGame::LevelPreWinEvent>(this, &RainbowRunTrackerModel::OnLevelPreWin);
}

void RainbowRunTrackerModel::OnAchievementUpdated(AchievementUpdatedEvent &event) {
    BaseAchievementModel::OnAchievementUpdated(event);
    // The new configuration may count a different number of weeks, so the lists are read and
    // purged again.
    if (IsEventConfigUpdate(event))
        InitializeWeeklyScores();
}

bool RainbowRunTrackerModel::IsActive() const {
    return IsBaseActive() && CurrentWorld::Type() == WorldType::RAINBOW_RUN;
}

bool RainbowRunTrackerModel::CanShowComponents() const {
    // Unlike IsActive this doesn't ask for the current world, so the components can also show on
    // the main map.
    const ServiceRef<IRainbowRunManager> run;
    return IsBaseActive() && run && run->IsActive();
}

// --- Records ---

int32_t RainbowRunTrackerModel::LastReset() {
    const auto *game = Services::Config()->Get<GameConfig>();
    return game ? game->MaxEpisodesUnlockedTimestamp() : 0;
}

bool RainbowRunTrackerModel::WeeklyScoreValid(const WeeklyHighScore &entry) const {
    // The age is counted from the start of the current run, in whole weeks rounded down. With a
    // limit of 4, a record from 34 days before counts as 4 weeks and stays, while one from 35 days
    // before counts as 5 and goes. The subtraction is done in 64 bits so that it can't overflow.
    return (CurrentWeekStartTime() - int64_t(entry.Timestamp)) / secondsInWeek <= WeeksForHighScore();
}

int32_t RainbowRunTrackerModel::HighScore(const WeeklyHighScores &weekly, int32_t allTime) const {
    if (WeeksForHighScore() == 0)
        return allTime;
    int32_t best = 0;
    for (const WeeklyHighScore &entry : weekly) {
        // The lists are purged only when they are read and when a run ends, so an entry may have
        // grown too old in between.
        if (WeeklyScoreValid(entry))
            best = std::max(best, entry.Score);
    }
    return best;
}

void RainbowRunTrackerModel::InitializeWeeklyScores() {
    if (WeeksForHighScore() <= 0)
        return;
    weeklyHighScores = ReadWeeklyScores(weeklyKey);
    goldWeeklyHighScores = ReadWeeklyScores(goldWeeklyKey);
    // Writes the purged lists back, so that old and damaged records leave the state data too.
    SaveWeeklyScores();
}

RainbowRunTrackerModel::WeeklyHighScores RainbowRunTrackerModel::ReadWeeklyScores(std::string_view key) const {
    WeeklyHighScores scores;
    const List stored = GetStateData<List>(key, List());
    for (size_t i = 0; stored && i < stored.Count(); ++i) {
        const Dictionary entry = stored[i].IsDictionary() ? stored[i].AsDictionary() : nullptr;
        const auto score = Lenient<int32_t>(entry, SCORE);
        const auto timestamp = Lenient<int32_t>(entry, TIMESTAMP);
        // An entry needs both numbers: without a timestamp its age can't be told.
        if (score && timestamp)
            scores.push_back({*score, *timestamp});
        else
            Services::GetLogger<RainbowRunTrackerModel>().Error("A damaged record of \"{0}\" is dropped", key);
    }
    PurgeOldScores(scores);
    return scores;
}

void RainbowRunTrackerModel::PurgeOldScores(WeeklyHighScores &scores) const {
    std::erase_if(scores, [this](const WeeklyHighScore &entry) { return !WeeklyScoreValid(entry); });
}

void RainbowRunTrackerModel::SaveWeeklyScores() {
    for (const auto &[key, scores] :
         {std::pair(weeklyKey, &weeklyHighScores), {goldWeeklyKey, &goldWeeklyHighScores}}) {
        const List list;
        for (const WeeklyHighScore &entry : *scores)
            list.Add(Dictionary{{SCORE, entry.Score}, {TIMESTAMP, entry.Timestamp}});
        SetStateData(key, list);
    }
}

void RainbowRunTrackerModel::CSForceWeeklyHighScore(int32_t value) {
    if (WeeksForHighScore() == 0 || weeklyHighScores.empty())
        return;
    // OnEnd appends to the list, so the last entry is the newest.
    weeklyHighScores.back().Score = value;
    SaveWeeklyScores();
}

// --- A run ---

void RainbowRunTrackerModel::TryStart() {
    const int32_t start = CurrentWeekStartTime();
    // A start time of 0 means that no run has begun. After a new reset the run moves to the new
    // start time and keeps its score, but not if its end is pending: then OnEnd must still enter
    // the score under the old time.
    if (start == 0 || (start != LastReset() && !EndNeeded()))
        OnStart();
}

void RainbowRunTrackerModel::OnStart() {
    TrackStart();
    SetCurrentWeekStartTime(LastReset());
    ServiceRef<User>()->ApplyChanges();
}

void RainbowRunTrackerModel::OnEnd() {
    SetEndNeeded(false);
    if (WeeksForHighScore() > 0 && CurrentScore() > 0) {
        PurgeOldScores(weeklyHighScores);
        PurgeOldScores(goldWeeklyHighScores);
        // The gold list gets an entry for each such run as well, even if the gold score is 0.
        weeklyHighScores.push_back({CurrentScore(), CurrentWeekStartTime()});
        goldWeeklyHighScores.push_back({GoldCurrentScore(), CurrentWeekStartTime()});
        SaveWeeklyScores();
    }
    SetLastScore(CurrentScore());
    // Must come before the record is raised below, or no run could beat it. With a record of 30, a
    // score of 31 resets the failures, while 30 counts as one more.
    SetConsecutiveFailures(CurrentScore() > AllTimeHighScore() ? 0 : ConsecutiveFailures() + 1);
    SetAllTimeHighScore(std::max(AllTimeHighScore(), CurrentScore()));
    SetGoldAllTimeHighScore(std::max(GoldAllTimeHighScore(), GoldCurrentScore()));

    // From here on the values belong to the next run, so all the records have to be entered by
    // now.
    SetCurrentWeekStartTime(LastReset());
    SetCurrentScore(0);
    SetGoldCurrentScore(0);
    SetWeeklyIntroShown(false);
    ServiceRef<User>()->ApplyChanges();
}

void RainbowRunTrackerModel::OnLevelPreWin() {
    // Keeps wins on the main map out of the score.
    if (!IsActive())
        return;
    OnWin();
    OnGoldWin();
    TrackProgress();
    ServiceRef<User>()->ApplyChanges();
}

void RainbowRunTrackerModel::OnWin() {
    ScoreIncremented = true;
    const int32_t score = CurrentScore() + 1;
    SetCurrentScore(score);
    const int32_t threshold = FanfareLevelThreshold();
    // True for a single win per record. With a record of 20 and a threshold of 5, the scores 5,
    // 10, 15 and 20 bring the fanfare, 21 the new high score, and 25 neither. Without a record the
    // fanfare goes on at every fifth win.
    if (CurrentHighScore() > 0 && score == CurrentHighScore() + 1)
        NewHighScoreJustReached = true;
    else if (threshold >= 1 && score >= 1 && score % threshold == 0 && !NewHighScore())
        FanfareThresholdReached = true;
}

void RainbowRunTrackerModel::OnGoldWin() {
    const auto *worlds = ServiceRef<User>()->GetComponent<ILevelProgressionManager>();
    auto *medals = dynamic_cast<IGoldMedalProgression *>(&worlds->CurrentModel());
    // The cast gives null if the current world's progression has no gold medals, and the gold
    // score then stays as it is.
    if (medals && medals->GoldMedalData().GetCurrentGoldMedalState() != GoldMedalStateEnum::Failed)
        SetGoldCurrentScore(GoldCurrentScore() + 1);
}

void RainbowRunTrackerModel::Describe(TypeDescription<RainbowRunTrackerModel> type) {
    type.Base<BaseAchievementModel>();
}
DESCRIBED_TYPE(RainbowRunTrackerModel, "Tarrowby.RainbowRunTrackerModel")

}
