#pragma once

#include "Game/Player/StateComponent.h"

#include <cstdint>
#include <memory>
#include <string>

namespace MatchGame {
struct LevelPreWinEvent;
struct LevelWinEvent;
}

namespace Tarrowby {

class Levels;
class Stats;
class User;

// The worlds of levels: the main map, and those beside it.
struct WorldType {
    enum Id : int32_t {
        DEFAULT = 0,
        BISCANE_WALK = 100,
        RAINBOW_RUN = 101,
        TIER_CHALLENGE = 102,
        FLEXIBLE_SIDE_CONTENT = 103
    };
};

// How far the player has come in one world of levels. Levels and episodes are numbered from 1.
class ILevelProgression {
public:
    virtual ~ILevelProgression() = default;

    // See WorldType.
    virtual int32_t Type() const { return WorldType::DEFAULT; }
    // The one that is played, or was last.
    virtual int32_t CurrentLevel() const = 0;
    virtual void SetCurrentLevel(int32_t value) = 0;
    // The highest that the player may play.
    virtual int32_t UnlockedLevel() const = 0;
    virtual void SetUnlockedLevel(int32_t value) = 0;
    virtual int32_t UnlockedEpisode() const = 0;
    virtual int32_t MaxLevel() const = 0;
    virtual int32_t GetEpisodeFromLevel(int32_t level) const = 0;
    // The asset of the level's definition.
    virtual std::string GetLevelBundleMapping(int32_t level) const = 0;
    // The results.
    virtual Tarrowby::Levels &Levels() const = 0;
};

// The progression of the world that the player is in. It also keeps the books: it enters the result of every level that
// is played into the level's record and the statistics.
class ILevelProgressionManager : public ILevelProgression {
public:
    virtual ILevelProgression &CurrentModel() const = 0;
    // The player is in a world other than the main map.
    bool IsSideContentActive() const { return Type() != WorldType::DEFAULT; }
    // Whether the level that is loaded has been marked.
    virtual bool LevelAttempted() const = 0;
    // Whoever loads a level tells, before the event that it is there.
    virtual void MarkLevelAttempted(int32_t level) = 0;
};

class LevelProgressionManager final : public ILevelProgressionManager, public IUserComponent, public Target {
public:
    explicit LevelProgressionManager(User &user);

    ILevelProgression &CurrentModel() const override { return *currentModel; }
    int32_t Type() const override { return currentModel->Type(); }
    int32_t CurrentLevel() const override { return currentModel->CurrentLevel(); }
    void SetCurrentLevel(int32_t value) override { currentModel->SetCurrentLevel(value); }
    int32_t UnlockedLevel() const override { return currentModel->UnlockedLevel(); }
    void SetUnlockedLevel(int32_t value) override { currentModel->SetUnlockedLevel(value); }
    int32_t UnlockedEpisode() const override { return currentModel->UnlockedEpisode(); }
    int32_t MaxLevel() const override { return currentModel->MaxLevel(); }
    int32_t GetEpisodeFromLevel(int32_t level) const override { return currentModel->GetEpisodeFromLevel(level); }
    std::string GetLevelBundleMapping(int32_t level) const override {
        return currentModel->GetLevelBundleMapping(level);
    }
    Tarrowby::Levels &Levels() const override { return currentModel->Levels(); }

    bool LevelAttempted() const override { return currentLevelId != 0; }
    void MarkLevelAttempted(int32_t level) override;

private:
    void OnLevelPreWin(MatchGame::LevelPreWinEvent &event);
    void OnLevelWin(MatchGame::LevelWinEvent &event);
    void OnLevelLose();
    void OnLevelUnloadComplete() { currentLevelId = 0; }

    User &user;
    Stats &stats;
    const std::unique_ptr<ILevelProgression> currentModel;
    // The one that is loaded, or 0.
    int32_t currentLevelId = 0;
    int32_t previousWinStreak = 0;
};

}
