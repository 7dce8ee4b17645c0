#pragma once

#include "MatchGame/Levels/BoardSimulatorComponent.h"

#include <memory>
#include <span>

namespace Norvex {
class MusicDefinition;
class TutorialDefinition;
}

namespace MatchGame {

class IBoardController;
class LevelController;

// The data of a level besides its boards. Each game derives a class with data of its own.
struct AbstractLevelModel {
    // A constant of the namespace LevelDifficulty.
    int32_t difficulty = 0;

    virtual ~AbstractLevelModel() = default;
    static void Describe(TypeDescription<AbstractLevelModel> type);
};

// A setting that must be a mistake, although the level can be played with it.
struct LevelDoubt {
    // The level or one of its boards. The path has the keys and indices that lead to the field.
    const DataAsset *asset = nullptr;
    std::vector<Value> path;
    std::string text;
};

// A level of one board or several.
class AbstractLevelDefinition : public NamedAsset {
public:
    int32_t levelHash = 0;
    Ref<Norvex::MusicDefinition> musicDefinition;
    Ref<BoardStateDefinition> activeBoardState;

    virtual std::shared_ptr<IBoardController> CreateBoardController(int32_t seed, const BoardInit &init) {
        return nullptr;
    }
    // Returns null if the level has no model of type T.
    template <typename T = AbstractLevelModel>
    const T *GetModel() const {
        return dynamic_cast<const T *>(Model());
    }
    virtual Norvex::TutorialDefinition *GetTutorial() const { return nullptr; }
    virtual bool IsBoosterAllowedInLevel(const std::string &boosterName) const { return true; }
    // The level's first board, or its only one.
    virtual Ref<BoardStateDefinition> ActiveBoardState() const { return activeBoardState; }
    virtual void SetActiveBoardState(const Ref<BoardStateDefinition> &state) { activeBoardState = state; }
    virtual int32_t MoveCount() const = 0;
    virtual void SetMoveCount(int32_t value) = 0;
    virtual std::string GameMode() const { return "default"; }
    bool IsGameMode(const std::string &gameMode) const { return GameMode() == gameMode; }
    // IsAnyGameMode: whether GameMode() contains one of the given texts. IsAllGameModes: whether it contains them all.
    bool IsAnyGameMode(std::span<const std::string> gameModes) const;
    bool IsAllGameModes(std::span<const std::string> gameModes) const;
    virtual int32_t GenerateHash() const = 0;

    // Whether the level can be played: its file and those of its boards are sound. Reports problems that only show once
    // all assets are loaded, with file and line.
    bool Check(AssetLoader &loader) const;
    // Returns the settings that must be mistakes, such as a goal that asks for nothing or a column that runs dry. Call
    // this only for a level that passes Check.
    virtual std::vector<LevelDoubt> FindDoubts() const;

    static void Describe(TypeDescription<AbstractLevelDefinition> type);

protected:
    virtual const AbstractLevelModel *Model() const { return nullptr; }
    virtual std::vector<Ref<BoardStateDefinition>> BoardStates() const { return {ActiveBoardState()}; }
    virtual void CheckSettings(AssetLoader &loader) const {}
};

// The settings that apply to all boards of a level together.
struct LevelSettings {
    Ref<DataAsset> levelGoalSetBindingKey;
    Ref<DataAsset> movesBindingKey;
    Ref<DataAsset> scoreBindingKey;
    // Whether the boards form one playing field.
    bool contiguous = false;
    float scoreMultiplier = 1;

    // Converts the points of a board to points of the level.
    int32_t ScoreFor(int32_t points) const;
    static void Describe(TypeDescription<LevelSettings> type);
};

// A level of several boards that are played one after the other.
class LevelDefinition : public AbstractLevelDefinition {
public:
    LevelSettings prototype;
    std::vector<BoardSimulatorComponent> boardSimulatorPrototypes;
    std::vector<IntGoal> intGoalPrototypes;

    // Creates the level's controller. The caller must still give it its views and assemble it.
    std::shared_ptr<LevelController> CreateLevelController(int32_t seed, BoardInit init) const;
    std::shared_ptr<IBoardController> CreateBoardController(int32_t seed, const BoardInit &init) override;
    // Creates the running boards, in order. In a contiguous level each one is refilled from the one before.
    std::vector<BoardSimulatorComponent> CreateBoards(BoardInit init) const;

    // Returns activeBoardState or, if that is null, the state of the first board.
    Ref<BoardStateDefinition> ActiveBoardState() const override;
    // The level's moves, which are stored as the count of one of its goals.
    int32_t MoveCount() const override;
    void SetMoveCount(int32_t value) override;
    int32_t GenerateHash() const override;
    // Creates the goals that are counted during play from intGoalPrototypes. Those with the same binding key become
    // one, with the sum of their counts.
    std::vector<IntGoal> CreateIntGoals() const;

    static void Describe(TypeDescription<LevelDefinition> type);

protected:
    std::vector<Ref<BoardStateDefinition>> BoardStates() const override;

private:
    const IntGoal *FindMovesGoal() const;
};

}
