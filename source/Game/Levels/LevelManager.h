#pragma once

#include "Game/Events/LevelFlowEvents.h"
#include "Game/Events/ScoreEvents.h"
#include "Game/Levels/BlockScoreController.h"
#include "Game/Levels/GameMoves.h"
#include "Game/Levels/InputControllers.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/Levels/LevelStateManager.h"
#include "Game/Levels/Sources/LevelChooser.h"
#include "MatchGame/Levels/LevelEvents.h"
#include "MatchGame/Presentation/IBoardController.h"

#include "Engine/Services/BusHandlers.h"

#include <array>

namespace MatchGame {
class GenericAlert;
class IncrementMove;
class LevelController;
class ResolveEnd;
class Simulator;
}

namespace Tarrowby {

class ILevelProgressionManager;
class IPrototypeLevel;
class LevelView;
class PostWinBoardMechanics;
class User;

// Plays one level at a time. It chooses the level that the player has come to, and stores it in the ILevelDataPayload;
// the game's flow then has it loaded. After every turn it checks whether the level goes on, and tells the flow when the
// level ends.
class LevelManager final : public MatchGame::ILevelManager {
public:
    struct Config {
        Ref<LevelView> levelViewPrototype;
        Ref<Tarrowby::PostWinBoardMechanics> postWinBoardMechanics;
        // An EventProgressBadgeManager. Without one there are no badges.
        WeakReference eventProgressBadgeManager;
        static void Describe(TypeDescription<Config> type);
    };

    LevelManager(const Config &config, InputControllerService &input, User &user, ILevelDataPayload &payload);
    ~LevelManager() override;

    void LoadLevel(const Action &onComplete) override;

    SceneObject *LevelRoot() const override { return levelRoot.Get(); }
    MatchGame::IBoardController *GetBoardController() const override { return boardController.get(); }
    // Always null, as the levels of this game have one board.
    MatchGame::LevelController *LevelController() const { return nullptr; }
    MatchGame::LevelType GetLevelType() const override {
        return prototypeLevel ? MatchGame::LevelType::NEW_ENGINE : MatchGame::LevelType::ORIGINAL;
    }
    MatchGame::LevelState LevelStatus() const override { return levelStateManager.State; }
    const MatchGame::AbstractLevelDefinition *LoadedLevel() const override {
        return boardController ? payload.GetLevelDefinition() : nullptr;
    }
    const MatchGame::AbstractLevelDefinition *GetLevelDefinition() const override {
        return payload.GetLevelDefinition();
    }
    const MatchGame::AbstractLevelDefinition *UpcomingLevel() const override;

    // These functions ask the board that the player sees, whichever engine plays it.
    bool HasTileAt(const Vector2Int &cell) const;
    int32_t CountBlocks(std::string_view kind) const;

    // The board's seed. While there is no board, a seed for the next one can be set here. 0 stands for a random one.
    Norvex::Seed &CurrentLevelSeed() { return currentLevelSeed; }

    // For live events that change the goals of levels.
    void AddLevelBlockGoalSetRemapDefinition(LevelBlockGoalRemapDefinition &remap) { chooser.AddRemap(remap); }
    void RemoveLevelBlockGoalSetRemapDefinitions(LevelBlockGoalRemapDefinition &remap) { chooser.RemoveRemap(remap); }
    bool hasAchievementSliderToShow() const;

    // A goal's amount at the start, what is left of it, and the part that is done in percent. Tools can pass goals, a
    // board and a level of their own; by default, those that are played count.
    int32_t GoalStartingAmount(int32_t index, const MatchGame::Simulator *simulator = nullptr,
                               const MatchGame::AbstractLevelDefinition *level = nullptr) const;
    int32_t GoalCurrentAmount(int32_t index, const MatchGame::BlockGoalSet *goals = nullptr,
                              const MatchGame::Simulator *simulator = nullptr) const;
    std::optional<float> GoalRatio(int32_t index, const MatchGame::BlockGoalSet *goals = nullptr,
                                   const MatchGame::Simulator *simulator = nullptr,
                                   const MatchGame::AbstractLevelDefinition *level = nullptr) const override;
    int32_t GameStartGoalCount() const override { return gameStartGoalCount; }

    static void Describe(TypeDescription<LevelManager> type);

protected:
    std::span<Target *const> Modules() const override { return modules; }

private:
    MatchGame::BoardController &Board() const { return *boardController->CurrentBoard(); }
    const MatchGame::Simulator *SimulatorOr(const MatchGame::Simulator *given) const;

    // --- Loading and unloading ---
    void Load(const Action &onComplete);
    // Null if the level is no prototype, or what it needs is missing: then the usual board is played.
    std::unique_ptr<IPrototypeLevel> CreatePrototypeLevel() const;
    void CreateBoard();
    void CompleteLoad(const Action &onComplete);
    void OnNextFrameOfLoad(const std::function<void()> &step);
    void ActivatePowers();
    void ShowBoard();
    void PrepareFlow();
    void Unload();
    void DiscardBoard();
    // Adds or removes the handlers of events that matter only while a level is loaded.
    void ListenToEvents(bool listens);
    void ListenToBoard();
    void OnRestartLevel();
    void OrBackToMap(const Action &load);
    void OnExitingLevel();
    void OnReEnterGame(ReEnterGame &event);
    void OnPostWinLevelFlow(PostWinLevelFlow &event);
    void OnDesperateBuyKeepPlaying(DesperateBuyKeepPlaying &event) { PlayLevelMusic(); }
    void PlayLevelMusic() const;

    // --- Moves, score and stars ---
    void OnMove(MatchGame::IncrementMove &command);
    void OnIncrementScore(IncrementScoreEvent &event) { gameScore.AddValue(event.Value); }
    void OnIncrementScoreUI(IncrementScoreUIEvent &event) { gameScore.AddUIValue(event.Value); }
    void OnForceScore(ForceScoreEvent &event);
    void OnStarCountChanged(StarCountChanged &event);
    void OnAlert(MatchGame::GenericAlert &command);

    // --- The end of the level ---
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
    void OnLevelPostWin(MatchGame::LevelPostWinEvent &event);
    void OnLevelLose(MatchGame::LevelLoseEvent &event);

    const Ref<LevelView> levelViewPrototype;
    const Ref<PostWinBoardMechanics> postWinBoardMechanics;
    const WeakReference eventProgressBadgeManager;
    MatchGame::IInputController &inputController;
    ILevelDataPayload &payload;
    ILevelProgressionManager &levelProgression;
    LevelChooser chooser;
    Ref<SceneObject> levelRoot;

    std::shared_ptr<MatchGame::IBoardController> boardController;
    std::unique_ptr<IPrototypeLevel> prototypeLevel;
    // Changes whenever a level begins or ends, so that late steps of an earlier load are dropped.
    int32_t levelLoadToken = 0;
    Norvex::Seed currentLevelSeed;
    Ref<LevelView> levelView;
    std::optional<BlockScoreController> blockScoreController;
    GameMoves gameMoves;
    GameScore gameScore;
    LevelStateManager levelStateManager{*this};
    const std::array<Target *, 3> modules{&gameMoves, &gameScore, &levelStateManager};

    int32_t gameStartGoalCount = 0;
    int32_t currentStarCount = 0;
    // Whether the flow has been told that the level is won.
    bool isWinAnnounced = false;
    Norvex::BusHandlers handlers;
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
