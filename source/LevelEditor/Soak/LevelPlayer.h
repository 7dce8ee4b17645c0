#pragma once

#include "LevelEditor/MoveAI/QuietBoardServices.h"
#include "LevelEditor/Soak/ChosenLevel.h"
#include "LevelEditor/Soak/LiveGame.h"
#include "LevelEditor/Soak/PexlarConfigSoakTester.h"
#include "LevelEditor/Soak/SoakGame.h"

#include "Hostside/Scene/Component.h"
#include "MatchGame/Levels/LevelTuning.h"

namespace LevelEditor {

class UsualTuning;

// Plays levels, and reports the result of each game in order. A game is played on the screen, or "blind", without one.
// Several threads can play blind games in advance, unless their moves are logged.
class LevelPlayer final : public Component {
public:
    using PlayConfig = LevelEditor::PlayConfig;
    using EControllerState = LevelEditor::EControllerState;
    using MoveEventInfo = LevelEditor::MoveEventInfo;
    using Stats = std::shared_ptr<SoakGameStats>;
    using StopCallback = std::function<void(bool hasStopped)>;

    // Callbacks for a hook that may use a power. The hook calls one of them before it returns.
    struct PowerStatusHandlers {
        std::function<void()> OnNone;
        std::function<void(const std::string &power)> OnFire;
        std::function<void()> OnActive;
    };
    // Called once by the hook that sets up an ILevelTuningAdapter, when it has finished. The response isn't used.
    using TuningCallback = std::function<void(const Value &response)>;
    // The data that a hook returns for a level.
    struct LevelInitData {
        MatchGame::TuningDataList tuningData;
        std::string gameMode;
    };

    // --- Settings. If they are null, those of the board editor apply ---
    Ref<MoveAISettings> moveAISettings;
    Ref<MatchGame::AvailableBoardMovesHelperDefinition> availableBoardMovesHelperDefinition;
    // The number of threads that play games in advance; 0 means one for each core.
    int32_t threadCount = 0;

    // Begins a game, and returns its record, which is filled while the game is played. At the end, onComplete gets the
    // record. Returns null if the game can't begin; onComplete isn't called then. For many games of the same kind, pass
    // the same configuration object again.
    Stats PlayLevel(const std::shared_ptr<const PlayConfig> &config);
    // Ends the session, if need be by winning the level on the screen, and then calls the callback. Returns true if
    // this has to wait until the game can be stopped.
    bool StopSession(StopCallback callback = {});
    // Ends the session if StopSession had to wait; with checkState, only if a move can be made now. Returns whether it
    // has ended the session.
    bool CheckStopSession(bool checkState);
    void PauseSession(bool pause);
    // Called before the program restarts. Ends everything, and reports nothing.
    void PreDeviceReboot();
    // Ends all games without reporting them. Called before their level or the assets of the running game are unloaded,
    // as games use both until they end.
    void DropGames();
    // Interrupts the games that other threads play in advance. Called before a change of definitions that boards or the
    // AI use.
    void OnAssetsChanging();
    bool Paused() const { return isPaused; }

    EControllerState ControllerState() const { return controllerState; }
    bool IsGameOver() const { return LevelEditor::IsGameOver(controllerState); }
    std::string StatusString() const;
    // The AI's rating of each possible move; nullopt unless a move can be made now, or the session is paused.
    std::optional<std::vector<MoveAI::MoveQualityInfo>> GetMoveDebugInfo();
    // The board of the current game; null if there is none, or if other threads play the games in advance.
    MatchGame::Simulator *BoardSimulator();
    // The game on the screen; null if there is none.
    LiveGame *Live() const { return liveGame.get(); }
    const std::shared_ptr<const PlayConfig> &Config() const { return playConfig; }
    MoveAISettings::AIQuality DefaultAIQuality() const;
    // The tuning adapters that the workbench's configuration lists.
    const std::vector<Ref<MatchGame::LevelTuningAdapterDefinition>> &ValidTuningAdapterTypes();

    Signal<LevelPlayer, const MoveEventInfo &> madeMoveEvent;
    Signal<LevelPlayer, LevelPlayer &, EControllerState> statusChangeEvent;
    Signal<LevelPlayer, const MatchGame::AbstractLevelDefinition &> levelLoadedEvent;

    static void Describe(TypeDescription<LevelPlayer> type);

protected:
    void OnDestroyed() override;

private:
    void SetState(EControllerState state);
    void StopSessionInternal();
    void ClearGamesAhead();
    // Passes the record to the onComplete callback of the game.
    void Complete(bool wasStopped);
    Routine CompleteSoon(bool wasStopped);

    // --- Before a game ---
    Ref<MoveAISettings> SettingsFor(const std::string &gameMode) const;
    void SetupForGames();
    void ActivateTunings(const Action &onActivated);
    void PrepareGames();
    void TellOfTuning();
    LevelInitData GetLevelInitData() const;
    int32_t GetExtraMovesDB() const;
    std::vector<int32_t> CalculateMovesLeftScores(int32_t mostMoves) const;
    void ValidateBoards(const MatchGame::LevelSimulator &level);
    void StartGame();

    // --- Games without a screen ---
    bool RunsAhead() const;
    std::pair<int32_t, int32_t> DrawSeeds();
    std::shared_ptr<SoakGameInit> NextGame();
    void RenewDefinitions();
    void PlayAhead();
    void OnUpdate() override;
    void BookReadyGames();
    // Reports the result of the oldest game that other threads play in advance (gamesAhead). If that game isn't over
    // yet, either waits for it or, if waits is false, returns false.
    bool BookGame(bool waits);
    Routine PlayBlindMode();
    void EndBlindGame() const;
    // Runs one step of a game that the main thread plays without a screen. An exception ends the game.
    template <typename Step>
    void TryStep(Step step);
    void MakeBlindMove();

    // --- Games on the screen ---
    Routine PlayLiveMode();
    void EndLiveGame();

    // --- Sessions that only examine levels ---
    Routine ValidateLevel();
    Routine DoBlockUsageHistogram();
    Routine DoCustomSession();

    // The AI's settings for the level's game mode.
    Ref<MoveAISettings> aiSettings;
    std::vector<Ref<MatchGame::LevelTuningAdapterDefinition>> validTuningAdapterTypes;
    std::shared_ptr<const PlayConfig> playConfig;
    // The configuration for which the members below were set up.
    std::shared_ptr<const PlayConfig> preparedConfig;
    std::unique_ptr<QuietBoardServices> services;
    SoakGameInit prepared;
    std::optional<PexlarError> boardResults;
    // Draws the seeds for the games of preparedConfig, independently of all other random numbers.
    RandomGenerator seeds;
    int32_t begunCount = 0;
    // Restores the player's progress, world and chosen level when destroyed. Exists only while a game without a screen
    // is being set up.
    std::unique_ptr<ChosenLevel> chosenLevel;
    // Remembers how levels are usually tuned, as a game may change that. Its destructor restores the usual tuning.
    std::shared_ptr<UsualTuning> usualTuning;
    // Grows whenever a game is set up or dropped. A callback from an earlier count is outdated, and does nothing.
    int32_t setupCount = 0;
    bool isWaitingForGame = false;
    bool areDefinitionsOutdated = false;

    Stats gameStats;
    EControllerState controllerState = EControllerState::Idle;
    bool isPaused = false;
    bool stopSessionQueued = false;
    StopCallback stopSessionCB;
    std::shared_ptr<const SoakGameInit> blindGameInit;
    std::unique_ptr<SoakGame> blindGame;
    // The move that has won the game. It is reported at the end, with the final score.
    std::optional<MoveEventInfo> winningMove;
    std::unique_ptr<SoakGames> gamesAhead;
    std::unique_ptr<LiveGame> liveGame;
};

}
