#pragma once

#include "Game/Player/ILevelProgression.h"
#include "Game/Player/Levels.h"

namespace Norvex {
struct QuestModelActivated;
}

// The progressions of the four worlds that every player has.
namespace Tarrowby {

class ISideWorldQuestModel;
class RainbowRun;
class User;
struct IslandTransitionStartEvent;

class GoldMedalLevelProgressionData final : public IGoldMedalData {
public:
    GoldMedalLevelProgressionData(User &user, const ILevelProgression &levelProgression)
        : user(user), levelProgression(levelProgression) {}

    GoldMedalStateEnum GetCurrentGoldMedalState(std::optional<int32_t> levelId) const override;
    void ChangeState(GoldMedalStateEnum value, std::optional<int32_t> levelId) override;
    bool HasGoldMedal(std::optional<int32_t> levelId) const override;
    int32_t GoldMedalCount() const override;
    void SetGoldMedalCount(int32_t value) override;
    bool IsGoldMedalActive() const override;

private:
    LevelData RecordOf(std::optional<int32_t> levelId) const;

    User &user;
    const ILevelProgression &levelProgression;
};

// The player's progress on the main map.
class DefaultLevelProgression final : public ILevelProgression, public IGoldMedalProgression {
public:
    explicit DefaultLevelProgression(User &user) : user(user), medals(user, *this) {}

    int32_t Type() const override { return WorldType::DEFAULT; }
    int32_t CurrentLevel() const override;
    void SetCurrentLevel(int32_t value) override;
    int32_t UnlockedLevel() const override;
    void SetUnlockedLevel(int32_t value) override;
    int32_t UnlockedEpisode() const override;
    int32_t MaxLevel() const override;
    int32_t MaxEpisode() const override;
    int32_t GetEpisodeFromLevel(int32_t level) const override;
    std::pair<int32_t, int32_t> GetEpisodeLevelRange(int32_t episode) const override;
    std::string GetLevelBundleMapping(int32_t level) const override;
    ILevels &Levels() const override;
    IGoldMedalData &GoldMedalData() override { return medals; }

private:
    User &user;
    GoldMedalLevelProgressionData medals;
};

// The rainbow run has no last level, and repeats its configured levels.
class RainbowRunLevelProgression final : public ILevelProgression, public IGoldMedalProgression {
public:
    explicit RainbowRunLevelProgression(User &user);

    int32_t Type() const override { return WorldType::RAINBOW_RUN; }
    int32_t CurrentLevel() const override;
    void SetCurrentLevel(int32_t value) override;
    int32_t LevelId() const override;
    int32_t UnlockedLevel() const override;
    void SetUnlockedLevel(int32_t value) override;
    int32_t MaxLevel() const override { return std::max(CurrentLevel(), UnlockedLevel()) + 1; }
    std::string GetLevelBundleMapping(int32_t level) const override;
    ILevels &Levels() const override;
    IGoldMedalData &GoldMedalData() override { return medals; }

private:
    RainbowRun &run;
    GoldMedalLevelProgressionData medals;
};

// The progress in a quest's world, stored by the quest. MaxLevel is one above the last level, and stands for the goal.
// The quest is chosen when the player sets out for the world. Without a quest, there is a single level, and setters do
// nothing.
class QuestLevelProgression : public ILevelProgression, public Target {
public:
    int32_t CurrentLevel() const override;
    void SetCurrentLevel(int32_t value) override;
    int32_t UnlockedLevel() const override;
    void SetUnlockedLevel(int32_t value) override;
    int32_t UnlockedEpisode() const override { return MinEpisode(); }
    int32_t MaxLevel() const override;
    int32_t MinEpisode() const override;
    std::string GetLevelBundleMapping(int32_t level) const override;
    ILevels &Levels() const override { return levels; }

protected:
    QuestLevelProgression();

    // Null if no quest was chosen, or if the chosen one no longer exists.
    ISideWorldQuestModel *Quest() const;
    void Choose(const ISideWorldQuestModel *quest);
    virtual void ChooseQuest() = 0;

private:
    void OnIslandTransitionStartEvent(IslandTransitionStartEvent &event);

    std::optional<std::string> questId;
    mutable UnstoredLevels levels;
};

class BiscaneWalkLevelProgression final : public QuestLevelProgression {
public:
    int32_t Type() const override { return WorldType::BISCANE_WALK; }
    ISideWorldQuestModel *CurrentBiscaneWalkQuestModel() const { return Quest(); }

private:
    // Chooses the running quest. If there is none, keeps the quest chosen before, but only if its rewards have been
    // granted.
    void ChooseQuest() override;
};

class TierChallengeLevelProgression final : public QuestLevelProgression {
public:
    TierChallengeLevelProgression();
    int32_t Type() const override { return WorldType::TIER_CHALLENGE; }

private:
    void ChooseQuest() override;
    void OnQuestModelActivated(Norvex::QuestModelActivated &event);
};

}
