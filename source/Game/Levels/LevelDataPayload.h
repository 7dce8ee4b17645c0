#pragma once

#include "Engine/Services/Launch/AssetInstaller.h"
#include "Game/Levels/LevelDefinition.h"

#include <memory>

namespace Tarrowby {

class ILevelProgressionManager;
class User;

// The level to play, from when it is chosen until another one is: its number, its definition, and its goals as they
// stand when it begins. The board plays with a copy of these.
class ILevelDataPayload {
public:
    virtual ~ILevelDataPayload() = default;

    // The highest unlocked one when the level was chosen.
    virtual int32_t UnlockedLevel() const = 0;
    // Also that of the player's progression.
    virtual int32_t CurrentLevel() const = 0;
    virtual void SetCurrentLevel(int32_t level) = 0;
    // None before the first choice, or after a reset.
    virtual LevelDefinition *GetLevelDefinition() const = 0;
    virtual void SetLevelDefinition(const Ref<LevelDefinition> &definition) = 0;
    virtual std::shared_ptr<const MatchGame::BlockGoalSet> GetBlockGoalSet() const = 0;
    virtual void SetBlockGoalSet(std::shared_ptr<const MatchGame::BlockGoalSet> goals) = 0;
    // Forgets the definition only.
    virtual void Reset() = 0;

    // How hard the level counts as: what the configuration says, else what its designer did. 0 is normal.
    int32_t DifficultyIndicator() const;
};

class LevelDataPayload final : public ILevelDataPayload {
public:
    explicit LevelDataPayload(User &user);
    static void Describe(TypeDescription<LevelDataPayload> type);

    int32_t UnlockedLevel() const override { return unlockedLevel; }
    int32_t CurrentLevel() const override;
    void SetCurrentLevel(int32_t level) override;
    LevelDefinition *GetLevelDefinition() const override { return definition.Get(); }
    void SetLevelDefinition(const Ref<LevelDefinition> &newDefinition) override { definition = newDefinition; }
    std::shared_ptr<const MatchGame::BlockGoalSet> GetBlockGoalSet() const override { return blockGoalSet; }
    void SetBlockGoalSet(std::shared_ptr<const MatchGame::BlockGoalSet> goals) override {
        blockGoalSet = std::move(goals);
    }
    void Reset() override { definition = nullptr; }

private:
    ILevelProgressionManager &levelProgressionManager;
    int32_t unlockedLevel = 0;
    Ref<LevelDefinition> definition;
    std::shared_ptr<const MatchGame::BlockGoalSet> blockGoalSet;
};

class LevelDataPayloadInstaller final : public Norvex::AbstractServiceInstaller<ILevelDataPayload, LevelDataPayload> {
public:
    static void Describe(TypeDescription<LevelDataPayloadInstaller> type);
};

}
