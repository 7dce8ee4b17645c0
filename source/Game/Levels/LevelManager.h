#pragma once

#include "Game/Events/LevelFlowEvents.h"
#include "Game/Events/ScoreEvents.h"
#include "Game/Levels/BlockScoreController.h"
#include "Game/Levels/GameMoves.h"
#include "Game/Levels/InputControllers.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/Levels/LevelLoadingFallbackStrategy.h"
#include "Game/Levels/LevelStateManager.h"
#include "Game/Levels/LevelView.h"
#include "MatchGame/Presentation/IBoardController.h"

#include "Engine/UI/Screens/PopupWatch.h"

#include <array>

namespace MatchGame {
class GenericAlert;
class IncrementMove;
class ResolveEnd;
class Simulator;
}

namespace Tarrowby {

class ILevelProgressionManager;
class PostWinBoardMechanics;
class User;

// Plays one level at a time. It chooses the level that the player has come to and commits it to the payload; the game's
// flow then has it loaded. After every turn it looks whether the level goes on, and tells the flow of its end.
class LevelManager final : public MatchGame::ILevelManager {
public:
    struct Config {
        Ref<LevelView> levelViewPrototype;
        Ref<Tarrowby::PostWinBoardMechanics> postWinBoardMechanics;
        static void Describe(TypeDescription<Config> type);
    };

    LevelManager(const Config &config, InputControllerService &input, User &user, ILevelDataPayload &payload);
    ~LevelManager() override;

    void LoadLevel(const Action &onComplete) override;

    SceneObject *LevelRoot() const override { return levelRoot.Get(); }
    MatchGame::IBoardController *GetBoardController() const override { return boardController.get(); }
    MatchGame::LevelState LevelStatus() const override { return levelStateManager.State; }
    const MatchGame::AbstractLevelDefinition *LoadedLevel() const override {
        return boardController ? payload.GetLevelDefinition() : nullptr;
    }
    const MatchGame::AbstractLevelDefinition *GetLevelDefinition() const override {
        return payload.GetLevelDefinition();
    }
    const MatchGame::AbstractLevelDefinition *UpcomingLevel() const override;

    // Of the level that is loaded, or the next one. 0 draws a new one.
    int32_t currentLevelSeed = 0;

    // Of the goal with that index: how much there was to do, how much is left, and the part that is done in percent.
    // Tools ask what is left on a board of their own.
    int32_t GoalStartingAmount(int32_t index) const;
    int32_t GoalCurrentAmount(int32_t index, const MatchGame::Simulator *simulator = nullptr) const;
    std::optional<float> GoalRatio(int32_t index, const MatchGame::Simulator *simulator = nullptr) const;
    int32_t GameStartGoalCount() const override { return gameStartGoalCount; }

    static void Describe(TypeDescription<LevelManager> type);

protected:
    std::span<Target *const> Modules() const override { return modules; }

private:
    MatchGame::BoardController &Board() const { return *boardController->CurrentBoard(); }

    // Choosing a level.
    // Without a number it is the highest that the player may play.
    void OnPlayLevel(Norvex::IGameEvent &event);
    static Ref<LevelDefinition> FindDefinition(const std::string &name);
    void CommitLevel(int32_t level, const Ref<LevelDefinition> &definition);
    void OfferToTryAgain();

    // Its life.
    void CreateBoard();
    void Unload();
    // What is heard only while a level is loaded.
    void ListenToEvents(bool listens);
    void ListenToBoard();
    void OnRestartLevel();
    void OnExitingLevel();
    void OnReEnterGame(ReEnterGame &event);
    void OnPostWinLevelFlow(PostWinLevelFlow &event);
    void OnDesperateBuyKeepPlaying(DesperateBuyKeepPlaying &event) { PlayLevelMusic(); }
    void PlayLevelMusic() const;

    // Moves, score and stars.
    void OnMove(MatchGame::IncrementMove &command);
    void OnIncrementScore(IncrementScoreEvent &event) { gameScore.AddValue(event.Value); }
    void OnIncrementScoreUI(IncrementScoreUIEvent &event) { gameScore.AddUIValue(event.Value); }
    void OnForceScore(ForceScoreEvent &event);
    void OnStarCountChanged(StarCountChanged &event);
    void OnAlert(MatchGame::GenericAlert &command);

    // Its end.
    void OnResolveEnd(MatchGame::ResolveEnd &command);
    void OnEnterPlay(MatchGame::EnterPlayGameBehaviour &event);
    void CheckForEnd();
    void EndHeldWin();
    void Win();
    void Lose();
    void OnWinLevel(WinLevel &event) { Win(); }
    void OnLoseLevelFlow(LoseLevelFlow &event) { Lose(); }
    void OnQuickWinLevel(MatchGame::QuickWinLevel &event);
    void OnWinLevelWithStars(WinLevelWithStars &event);
    void EndWon(std::string_view trigger);
    void DispatchPreWinEvent() const;

    const Ref<LevelView> levelViewPrototype;
    const Ref<PostWinBoardMechanics> postWinBoardMechanics;
    MatchGame::IInputController &inputController;
    ILevelDataPayload &payload;
    ILevelProgressionManager &levelProgression;
    LevelLoadingFallbackStrategy fallbackStrategy;
    Ref<SceneObject> levelRoot;

    std::shared_ptr<MatchGame::IBoardController> boardController;
    Ref<LevelView> levelView;
    std::optional<BlockScoreController> blockScoreController;
    GameMoves gameMoves;
    GameScore gameScore;
    LevelStateManager levelStateManager{*this};
    const std::array<Target *, 3> modules{&gameMoves, &gameScore, &levelStateManager};

    std::vector<int32_t> goalStartingAmounts;
    int32_t gameStartGoalCount = 0;
    int32_t currentStarCount = 0;
    // The flow knows that it is won.
    Norvex::PopupWatch offerWatch;
    bool isWinAnnounced = false;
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
