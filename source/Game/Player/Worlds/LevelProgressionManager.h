#pragma once

#include "Game/Player/ILevelProgression.h"
#include "Game/Player/StateComponent.h"

#include <map>

namespace MatchGame {
struct LevelPreWinEvent;
struct LevelWinEvent;
}

namespace Tarrowby {

class Stats;
class User;

// Records the results of all worlds. Must be the first to hear that a level is won, so that the other listeners find
// the new results.
class LevelProgressionManager final : public ILevelProgressionManager, public IUserComponent, public Target {
public:
    using ModelMap = std::map<int32_t, std::shared_ptr<ILevelProgression>>;

    explicit LevelProgressionManager(User &user);

    int32_t Type() const override { return currentModel->Type(); }
    int32_t CurrentLevel() const override { return currentModel->CurrentLevel(); }
    void SetCurrentLevel(int32_t value) override { currentModel->SetCurrentLevel(value); }
    int32_t LevelId() const override { return currentModel->LevelId(); }
    int32_t UnlockedLevel() const override { return currentModel->UnlockedLevel(); }
    void SetUnlockedLevel(int32_t value) override { currentModel->SetUnlockedLevel(value); }
    int32_t UnlockedEpisode() const override { return currentModel->UnlockedEpisode(); }
    int32_t MinLevel() const override { return currentModel->MinLevel(); }
    int32_t MaxLevel() const override { return currentModel->MaxLevel(); }
    int32_t MinEpisode() const override { return currentModel->MinEpisode(); }
    int32_t MaxEpisode() const override { return currentModel->MaxEpisode(); }
    int32_t GetEpisodeFromLevel(int32_t level) const override { return currentModel->GetEpisodeFromLevel(level); }
    std::pair<int32_t, int32_t> GetEpisodeLevelRange(int32_t episode) const override {
        return currentModel->GetEpisodeLevelRange(episode);
    }
    std::string GetLevelBundleMapping(int32_t level) const override {
        return currentModel->GetLevelBundleMapping(level);
    }
    ILevels &Levels() const override { return currentModel->Levels(); }

    const ModelMap &Models() const { return models; }
    ILevelProgression &CurrentModel() const override { return *currentModel; }
    ILevelProgression *GetModel(int32_t type) const override;
    void SwitchModel(int32_t type, bool firstLoad, bool withIslandTransition) override;
    void SwitchToFlexibleSideContent(const std::string &eventId, bool firstLoad, bool showLoading) override;
    void ReturnToFlexibleSideContentCanvas() override;
    void Reset() override;

    bool LevelAttempted() const override { return play.levelAttempted; }
    void MarkLevelAttempted(int32_t level) override;

    void Initialize() override;

private:
    // The loaded level: whether it was attempted, and whether competitions and quests are still to be checked at its
    // end.
    struct Play {
        bool levelAttempted = false;
        int32_t currentLevelId = 0;
        bool checkPVPEventProgress = false;
        bool checkQuestEventProgress = false;
    };

    void OnLevelLoadComplete();
    void OnLevelPreWin(MatchGame::LevelPreWinEvent &event);
    void CountFirstWin(const MatchGame::LevelPreWinEvent &event);
    void RaiseRecord(int32_t level, int32_t stars, int32_t score);
    void OnLevelWin(MatchGame::LevelWinEvent &event);
    void OnLevelLose();
    void OnLevelQuit();
    void EndAttempt() const;
    void OnLevelUnloadComplete() { play = {}; }
    void CheckPVPEventProgress(bool updateScore);
    void CheckQuestEventProgress();

    User &user;
    Stats &stats;
    const ModelMap models;
    std::shared_ptr<ILevelProgression> currentModel;
    // The event to whose world the player has switched.
    std::string flexibleEventId;
    Play play;
    // The win streak from before the attempt. The attempt breaks the streak, and a win restores it.
    int32_t previousWinStreak = 0;
};

}
