/*
 * Forwards the main map's progress to the user's state and books each round into the level's
 * record and the statistics. A round is entered as lost when it is marked, and a win then takes
 * that back, so a round that is broken off stays counted as failed. MarkLevelAttempted must
 * therefore run before the win events, because OnLevelPreWin relies on the counts and the streak
 * that it left.
 */
#include "Game/Player/LevelProgression.h"

#include "Game/Configuration/LevelMappingConfig.h"
#include "Game/Player/LevelUtil.h"
#include "Game/Player/Levels.h"
#include "Game/Player/Stats.h"
#include "Game/Player/User.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Utilities/DateTimeUtil.h"

namespace Tarrowby {

using namespace MatchGame;
using Norvex::DateTimeUtil;

namespace {

// The main map.
class DefaultLevelProgression final : public ILevelProgression {
public:
    // The Levels component must exist by now: it is dereferenced here and kept as a reference.
    explicit DefaultLevelProgression(User &user) : user(user), levels(*user.GetComponent<Tarrowby::Levels>()) {}

    int32_t CurrentLevel() const override { return user.CurrentLevel; }
    void SetCurrentLevel(int32_t value) override { user.CurrentLevel = value; }
    int32_t UnlockedLevel() const override { return user.UnlockedLevel(); }
    void SetUnlockedLevel(int32_t value) override { user.SetUnlockedLevel(value); }
    int32_t UnlockedEpisode() const override { return user.UnlockedEpisode(); }
    int32_t MaxLevel() const override { return user.MaxLevel(); }
    int32_t GetEpisodeFromLevel(int32_t level) const override { return LevelUtil::GetEpisodeFromLevel(level); }
    std::string GetLevelBundleMapping(int32_t level) const override {
        return Norvex::Services::Config()->Get<LevelMappingConfig>()->GetLevelBundleMapping(Type(),
                                                                                            std::to_string(level));
    }
    Tarrowby::Levels &Levels() const override { return levels; }

private:
    User &user;
    Tarrowby::Levels &levels;
};

}

// The user must already have its Stats and Levels components, since both are dereferenced during
// construction. The handlers are added last, when all members are ready.
LevelProgressionManager::LevelProgressionManager(User &user)
    : user(user), stats(*user.GetComponent<Stats>()), currentModel(std::make_unique<DefaultLevelProgression>(user)) {
    const auto events = Norvex::Services::Event();
    events->AddEventHandler<LevelPreWinEvent>(this, &LevelProgressionManager::OnLevelPreWin);
    events->AddEventHandler<LevelWinEvent>(this, &LevelProgressionManager::OnLevelWin);
    events->AddEventHandler<LevelLoseEvent>(this, &LevelProgressionManager::OnLevelLose);
    events->AddEventHandler<LevelUnloadComplete>(this, &LevelProgressionManager::OnLevelUnloadComplete);
}

void LevelProgressionManager::MarkLevelAttempted(int32_t level) {
    // Any number but 0 makes LevelAttempted true, until the unload event sets it back to 0.
    currentLevelId = level;
    const LevelData record = Levels()[level];
    const int64_t now = DateTimeUtil::GetUnixTime();
    record.SetAttempts(record.Attempts() + 1);
    record.SetLastAttemptAt(now);
    // 0 stands for no attempt yet, so later attempts leave the first time alone.
    if (record.FirstAttemptAt() == 0)
        record.SetFirstAttemptAt(now);
    record.SetFailedAttemptsToWin(record.FailedAttemptsToWin() + 1);
    record.SetFailedAttemptsSinceWin(record.FailedAttemptsSinceWin() + 1);

    stats.SetTotalRoundsPlayed(stats.TotalRoundsPlayed() + 1);
    // The streak must be saved before it is cleared. With a streak of 4, this keeps 4 and stores
    // 0; a win then writes 5, and a loss needs no further change to it.
    previousWinStreak = stats.CurrentWinStreak();
    stats.SetCurrentWinStreak(0);
    user.ApplyChanges();
}

void LevelProgressionManager::OnLevelPreWin(LevelPreWinEvent &event) {
    const LevelData record = Levels()[event.levelNumber];
    // Takes back the failure that MarkLevelAttempted entered in advance. On a first attempt the
    // count goes from 0 to 1 and here back to 0, which is what the check for a first-attempt win
    // below looks for.
    record.SetFailedAttemptsToWin(record.FailedAttemptsToWin() - 1);
    record.SetFailedAttemptsSinceWin(0);
    stats.SetCurrentWinStreak(previousWinStreak + 1);
    stats.UpdateWinLoseStreak("win");

    if (event.isLevelingUp)
        SetUnlockedLevel(UnlockedLevel() + 1);
    // The last level of all stays the highest unlocked one when it has been won, and counts only once.
    if (event.isLevelingUp && record.Score() == 0) {
        if (event.isUnlockingIsland)
            user.SetUnlockedEpisodeTimestamp(DateTimeUtil::GetUnixTime());
        stats.SetBeatenLevels(stats.BeatenLevels() + 1);
        if (record.FailedAttemptsToWin() < 1)
            stats.SetFirstAttemptWins(stats.FirstAttemptWins() + 1);
        // One star is booked at once. OnLevelWin adds only what exceeds the record, so a first win
        // with 3 stars adds 1 here and 2 there.
        stats.SetStars(stats.Stars() + 1);
        record.SetStars(1);
        record.SetScore(event.currentScore);
    }
    user.ApplyChanges();
}

void LevelProgressionManager::OnLevelWin(LevelWinEvent &event) {
    const LevelData record = Levels()[event.levelNumber];
    // Only an improvement counts: a replay with 2 stars on a record of 3 changes neither the
    // record nor the total.
    if (const int32_t gained = event.stars - record.Stars(); gained > 0) {
        stats.SetStars(stats.Stars() + gained);
        record.SetStars(event.stars);
    }
    record.SetScore(std::max(record.Score(), event.score));
    user.ApplyChanges();
}

// The failed attempt and the broken streak were already booked when the level was marked, so only
// the win and lose streak is updated.
void LevelProgressionManager::OnLevelLose() {
    stats.UpdateWinLoseStreak("lose");
    user.ApplyChanges();
}

}
