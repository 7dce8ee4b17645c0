#pragma once

#include "Engine/Services/Launch/AssetInstaller.h"
#include "Game/Levels/LevelDefinition.h"

#include <memory>

namespace Tarrowby {

class ILevelProgressionManager;
class User;

// The chosen level, until another one is chosen: its number, its definition, and the goals with which it begins. The
// board plays with a copy of the goals.
class ILevelDataPayload {
public:
    virtual ~ILevelDataPayload() = default;

    // The highest unlocked level, as it was when the level to play was chosen.
    virtual int32_t UnlockedLevel() const = 0;
    // The number of the chosen level, which is stored in the player's progression.
    virtual int32_t CurrentLevel() const = 0;
    virtual void SetCurrentLevel(int32_t level) = 0;
    // The rules for a board that is made without a level.
    virtual MatchGame::BoardDefinition *DefaultBoardDefinition() const = 0;
    // Null before the first choice, or after a reset.
    virtual LevelDefinition *GetLevelDefinition() const = 0;
    // Ignores null.
    virtual void SetLevelDefinition(const Ref<LevelDefinition> &definition) = 0;
    virtual std::shared_ptr<const MatchGame::BlockGoalSet> GetBlockGoalSet() const = 0;
    virtual void SetBlockGoalSet(std::shared_ptr<const MatchGame::BlockGoalSet> goals) = 0;
    // Forgets the level's definition, but not its number.
    virtual void Reset() = 0;

    // The level's difficulty, by the configuration or else by its designer. 0 is normal.
    int32_t DifficultyIndicator() const;
};

// Tells which pets the chosen level suggests. Pets are given as AvatarDefinitions. Both functions ignore levelId.
class IAvatarLevelSuggestionData {
public:
    virtual ~IAvatarLevelSuggestionData() = default;
    // Appends the suggested pets; if unlocked is true, only those that the player has and can take along.
    virtual void GetSuggestedAvatars(int32_t levelId, std::vector<Ref<DataAsset>> &avatars,
                                     bool unlocked = true) const = 0;
    // Returns the avatar's score as a suggestion for the chosen level, or -1 if the level doesn't suggest it.
    virtual float GetLevelRanking(int32_t levelId, const DataAsset *avatar) const = 0;
};

class LevelDataPayload : public ILevelDataPayload, public IAvatarLevelSuggestionData {
public:
    struct Config {
        Ref<MatchGame::BoardDefinition> defaultBoardDefinition;
        static void Describe(TypeDescription<Config> type);
    };

    LevelDataPayload(const Config &config, User &user);
    static void Describe(TypeDescription<LevelDataPayload> type);

    int32_t UnlockedLevel() const override { return unlockedLevel; }
    int32_t CurrentLevel() const override;
    void SetCurrentLevel(int32_t level) override;
    MatchGame::BoardDefinition *DefaultBoardDefinition() const override { return defaultBoardDefinition.Get(); }
    LevelDefinition *GetLevelDefinition() const override { return definition.Get(); }
    void SetLevelDefinition(const Ref<LevelDefinition> &newDefinition) override;
    std::shared_ptr<const MatchGame::BlockGoalSet> GetBlockGoalSet() const override { return blockGoalSet; }
    void SetBlockGoalSet(std::shared_ptr<const MatchGame::BlockGoalSet> goals) override {
        blockGoalSet = std::move(goals);
    }
    void Reset() override { definition = nullptr; }

    void GetSuggestedAvatars(int32_t levelId, std::vector<Ref<DataAsset>> &avatars, bool unlocked) const override;
    float GetLevelRanking(int32_t levelId, const DataAsset *avatar) const override;

private:
    std::span<const SuggestedPet::PetData> Suggestions() const;

    const Ref<MatchGame::BoardDefinition> defaultBoardDefinition;
    ILevelProgressionManager &levelProgressionManager;
    int32_t unlockedLevel = 0;
    Ref<LevelDefinition> definition;
    std::shared_ptr<const MatchGame::BlockGoalSet> blockGoalSet;
};

class LevelDataPayloadInstaller final : public Norvex::AbstractServiceInstaller<ILevelDataPayload, LevelDataPayload> {
public:
    static void Describe(TypeDescription<LevelDataPayloadInstaller> type);

protected:
    const Type *GetImplementationType() const override;
    void SetConfigurationObject() override;

private:
    LevelDataPayload::Config config;
};

}
