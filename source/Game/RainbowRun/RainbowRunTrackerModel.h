#pragma once

#include "Game/Achievements/BaseAchievementModel.h"
#include "Game/RainbowRun/IRainbowRunTrackerModel.h"

namespace MatchGame {
struct LevelPreWinEvent;
}

namespace Tarrowby {

// Counts the player's wins in one rainbow run, which lasts until the main map has new levels for him. After a win,
// flags such as ScoreIncremented tell the tracker on the map what it still has to show.
//
// High scores expire after some weeks, but never during a run: their age is counted up to CurrentWeekStartTime, not up
// to today.
class RainbowRunTrackerModel final : public BaseAchievementModel, public IRainbowRunTrackerModel {
public:
    static constexpr std::string_view SCORE = "score";
    static constexpr std::string_view TIMESTAMP = "timestamp";

    struct WeeklyHighScore {
        int32_t Score = 0;
        // The CurrentWeekStartTime of the run that reached this score.
        int32_t Timestamp = 0;
    };

    void Initialize(std::string id, Entry config, StateData state) override;

    bool IsActive() const override;
    bool CanShowComponents() const override;
    bool ConfigIsActive() const override { return IsBaseActive(); }

    // --- Settings ---

    int32_t WeeksForHighScore() const override { return ConfigData<int32_t>("weeksForHighScore", 0); }
    // There is a fanfare each time the player has won this many more levels; below 1 none.
    int32_t FanfareLevelThreshold() const { return ConfigData<int32_t>("fanfareLevelThreshold", 0); }
    int32_t NotifThreshold() const override { return ConfigData<int32_t>("notifThreshold", 0); }
    List PopupThresholds() const { return ConfigData<List>("popupThresholds", nullptr); }

    // --- Stored state ---

    int32_t CurrentScore() const override { return Stored("currentScore"); }
    void SetCurrentScore(int32_t value) override { SetStateData("currentScore", value); }
    int32_t GoldCurrentScore() const { return Stored("goldCurrentScore"); }
    void SetGoldCurrentScore(int32_t value) { SetStateData("goldCurrentScore", value); }
    int32_t LastScore() const { return Stored("lastScore"); }
    void SetLastScore(int32_t value) { SetStateData("lastScore", value); }
    int32_t AllTimeHighScore() const { return Stored("allTimeHighScore"); }
    void SetAllTimeHighScore(int32_t value) override { SetStateData("allTimeHighScore", value); }
    int32_t GoldAllTimeHighScore() const { return Stored("goldAllTimeHighScore"); }
    void SetGoldAllTimeHighScore(int32_t value) { SetStateData("goldAllTimeHighScore", value); }
    // When the current run's part of the main map was opened, in Unix seconds; 0 before the first run.
    int32_t CurrentWeekStartTime() const { return Stored("currentWeekStartTime"); }
    void SetCurrentWeekStartTime(int32_t value) { SetStateData("currentWeekStartTime", value); }
    // The number of runs in a row that were no better than the best of all time.
    int32_t ConsecutiveFailures() const { return Stored("consecutiveFailures"); }
    void SetConsecutiveFailures(int32_t value) { SetStateData("consecutiveFailures", value); }
    bool WeeklyIntroShown() const { return GetStateData<bool>("weeklyIntroShown", false); }
    void SetWeeklyIntroShown(bool value) { SetStateData("weeklyIntroShown", value); }
    // Whether the current run still has to end before the next one can begin.
    bool EndNeeded() const { return GetStateData<bool>("endNeeded", false); }
    void SetEndNeeded(bool value) { SetStateData("endNeeded", value); }
    // The index of the next text for the tracker's fanfare.
    int32_t ThresholdTextIndex() const { return Stored("thresholdTextIndex"); }
    void SetThresholdTextIndex(int32_t value) { SetStateData("thresholdTextIndex", value); }
    int32_t BestTextIndex() const { return Stored("bestTextIndex"); }
    void SetBestTextIndex(int32_t value) { SetStateData("bestTextIndex", value); }

    // --- Records ---

    // When the newest part of the main map was opened, in Unix seconds.
    static int32_t LastReset();
    int32_t CurrentHighScore() const override { return HighScore(weeklyHighScores, AllTimeHighScore()); }
    int32_t GoldCurrentHighScore() const { return HighScore(goldWeeklyHighScores, GoldAllTimeHighScore()); }
    bool GoldNewHighScore() const { return GoldCurrentHighScore() > 0 && GoldCurrentScore() > GoldCurrentHighScore(); }
    bool WeeklyScoreValid(const WeeklyHighScore &entry) const;
    void CSForceWeeklyHighScore(int32_t value) override;

    // --- A run ---

    // Starts a run, unless the last one has yet to end.
    void TryStart();
    void OnEnd() override;

    bool ScoreIncremented = false;
    // Whether the last win has beaten the record. Later wins of the same run don't set this again.
    bool NewHighScoreJustReached = false;
    bool FanfareThresholdReached = false;

    static void Describe(TypeDescription<RainbowRunTrackerModel> type);

protected:
    void AddEventListeners() override;
    void OnAchievementUpdated(AchievementUpdatedEvent &event) override;

private:
    using WeeklyHighScores = std::vector<WeeklyHighScore>;

    int32_t Stored(std::string_view key) const { return GetStateData<int32_t>(key, 0); }
    int32_t HighScore(const WeeklyHighScores &weekly, int32_t allTime) const;
    void InitializeWeeklyScores();
    WeeklyHighScores ReadWeeklyScores(std::string_view key) const;
    void PurgeOldScores(WeeklyHighScores &scores) const;
    void SaveWeeklyScores();

    void OnStart();
    void OnLevelPreWin();
    void OnWin();
    void OnGoldWin();

    WeeklyHighScores weeklyHighScores;
    WeeklyHighScores goldWeeklyHighScores;
};

}
