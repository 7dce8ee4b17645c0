#pragma once

#include "Game/Levels/GameMoves.h"
#include "Game/Levels/InputControllers.h"
#include "Game/Levels/LevelDefinition.h"
#include "Game/Levels/LevelStateManager.h"
#include "Game/Levels/LevelView.h"

#include "Engine/Utilities/Randomizer.h"

namespace MatchGame {
class GenericAlert;
class IncrementMove;
class MatchedBlocks;
class ResolveEnd;
}

namespace Tarrowby {

// Plays one level at a time. A level is committed first and loaded then; a restart loads it again with other pieces.
// Wins and losses go to the flow as triggers.
class LevelManager final : public MatchGame::ILevelManager {
public:
    static constexpr int32_t ScorePerMove = 300;

    struct Config {
        Ref<LevelView> levelViewPrototype;
        static void Describe(TypeDescription<Config> type);
    };

    LevelManager(const Config &config, InputControllerService &input);
    ~LevelManager() override;

    // The level that is loaded next.
    void CommitLevel(int32_t number, const Ref<LevelDefinition> &newDefinition);
    int32_t CurrentLevel() const { return currentLevel; }
    const LevelDefinition &Definition() const { return *definition; }

    void LoadLevel(const Action &onComplete) override;
    void UnloadLevel();
    // On the next frame, with a seed of its own.
    void RestartLevel();

    // Of the next level to be loaded, or the present one. 0 draws a new one.
    int32_t currentLevelSeed = 0;

    SceneObject *LevelRoot() const override { return levelRoot.Get(); }
    MatchGame::IBoardController *GetBoardController() const override { return boardController.get(); }
    MatchGame::LevelState LevelStatus() const override { return levelStateManager.State; }
    const MatchGame::AbstractLevelDefinition *LoadedLevel() const override {
        return boardController ? definition.Get() : nullptr;
    }
    GameMoves &Moves() { return gameMoves; }
    GameScore &Score() { return gameScore; }
    LevelView *View() const { return levelView.Get(); }

    // Of the goal with that index: how many were asked for, how many are left, and the part that is done in percent.
    int32_t GoalStartingAmount(int32_t index) const;
    int32_t GoalCurrentAmount(int32_t index) const;
    std::optional<float> GoalRatio(int32_t index) const;
    int32_t GameStartGoalCount() const { return gameStartGoalCount; }

    static void Describe(TypeDescription<LevelManager> type);

private:
    MatchGame::BoardController &Board() const { return *boardController->CurrentBoard(); }
    void ListenToBoard();

    void OnScore(int32_t points, MatchGame::Queue &queue) { gameScore.AddValue(points); }
    void OnMatched(MatchGame::MatchedBlocks &command);
    void OnMove(MatchGame::IncrementMove &command);
    void OnAlert(MatchGame::GenericAlert &command);
    void OnResolveEnd(MatchGame::ResolveEnd &command);
    void ShowWholeScore();
    void Win();
    void Lose();
    static void Trigger(std::string_view name);

    const Ref<LevelView> levelViewPrototype;
    MatchGame::IInputController &inputController;
    const TBInputController &playState;
    Ref<SceneObject> levelRoot;

    int32_t currentLevel = 0;
    Ref<LevelDefinition> definition;

    std::shared_ptr<MatchGame::IBoardController> boardController;
    Ref<LevelView> levelView;
    GameMoves gameMoves;
    GameScore gameScore;
    // What the shown score counts up to.
    int32_t announcedScore = 0;
    LevelStateManager levelStateManager{*this};
    int32_t gameStartGoalCount = 0;
};

class LevelManagerInstaller final : public Norvex::AbstractServiceInstaller<MatchGame::ILevelManager, LevelManager> {
public:
    static void Describe(TypeDescription<LevelManagerInstaller> type);

protected:
    void SetConfigurationObject() override;

private:
    LevelManager::Config config;
};

}
