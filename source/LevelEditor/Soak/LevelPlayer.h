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

// Plays one game of a level after the other, and tells how each went: on the screen of the running game, or blind.
// Blind games run ahead on all cores where nobody wants to look into them; they are told of in their order.
class LevelPlayer final : public Component {
public:
    using PlayConfig = LevelEditor::PlayConfig;
    using EControllerState = LevelEditor::EControllerState;
    using MoveEventInfo = LevelEditor::MoveEventInfo;
    using Stats = std::shared_ptr<SoakGameStats>;
    using StopCallback = std::function<void(bool hasStopped)>;

    // What a hook answers that may use a power: it calls one of them, at once.
    struct PowerStatusHandlers {
        std::function<void()> OnNone;
        std::function<void(const std::string &power)> OnFire;
        std::function<void()> OnActive;
    };
    // What a hook calls once when an adapter is set up.
    using TuningCallback = std::function<void(const Value &response)>;
    // What a hook says of a level.
    struct LevelInitData {
        MatchGame::TuningDataList tuningData;
        std::string gameMode;
    };

    // --- Settings. Those of the board editor count where none are given ---
    Ref<MoveAISettings> moveAISettings;
    Ref<MatchGame::AvailableBoardMovesHelperDefinition> availableBoardMovesHelperDefinition;
    // Of the games that run ahead; 0 is one for each core.
    int32_t threadCount = 0;

    // Begins a game. Its record fills while it is played, and comes once more when it is over. None where it can't
    // begin; then nothing more comes. Who wants many alike gives the same configuration again.
    Stats PlayLevel(const std::shared_ptr<const PlayConfig> &config);
    // Ends the session, at once where a move may be made, and else as soon as one may. True when it has to wait. A game
    // on the screen is won by that, and the callback comes when it has left the level.
    bool StopSession(StopCallback callback = {});
    // Does what was asked for meanwhile, if anything was.
    bool CheckStopSession(bool checkState);
    void PauseSession(bool pause);
    // Whoever is about to restart the program has it forget everything.
    void PreDeviceReboot();
    // Before their level goes, or what the running game has loaded: they use both until they end. Nobody hears of them.
    void DropGames();
    // Definitions that boards and players go by are about to change.
    void OnAssetsChanging();
    bool Paused() const { return isPaused; }

    EControllerState ControllerState() const { return controllerState; }
    bool IsGameOver() const { return LevelEditor::IsGameOver(controllerState); }
    std::string StatusString() const;
    // What the AI thinks of each move; none while there is no time to think.
    std::optional<std::vector<MoveAI::MoveQualityInfo>> GetMoveDebugInfo();
    // Of the game that is played one move after the other; none for games that run ahead.
    MatchGame::Simulator *BoardSimulator();
    // The one on the screen, if any.
    LiveGame *Live() const { return liveGame.get(); }
    const std::shared_ptr<const PlayConfig> &Config() const { return playConfig; }
    MoveAISettings::AIQuality DefaultAIQuality() const;
    // What the workbench's configuration lists for the tuning of levels.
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
    // The record as it is, to whoever began the game.
    void Complete(bool wasStopped);
    Routine CompleteSoon(bool wasStopped);

    // Before a game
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

    // Blind games
    bool RunsAhead() const;
    std::pair<int32_t, int32_t> DrawSeeds();
    std::shared_ptr<SoakGameInit> NextGame();
    void RenewDefinitions();
    void PlayAhead();
    void OnUpdate() override;
    void BookReadyGames();
    // Of the oldest one, if that is over or may be waited for: whether there was one.
    bool BookGame(bool waits);
    Routine PlayBlindMode();
    void EndBlindGame() const;
    // One by one; what goes wrong ends the game.
    template <typename Step>
    void TryStep(Step step);
    void MakeBlindMove();

    // On the screen
    Routine PlayLiveMode();
    void EndLiveGame();

    // What only looks at levels
    Routine ValidateLevel();
    Routine DoBlockUsageHistogram();
    Routine DoCustomSession();

    // Of the level's game mode.
    Ref<MoveAISettings> aiSettings;
    std::vector<Ref<MatchGame::LevelTuningAdapterDefinition>> validTuningAdapterTypes;
    std::shared_ptr<const PlayConfig> playConfig;
    // For which all below was set up.
    std::shared_ptr<const PlayConfig> preparedConfig;
    std::unique_ptr<QuietBoardServices> services;
    SoakGameInit prepared;
    std::optional<PexlarError> boardResults;
    // The seeds of these games, whatever the others drew.
    RandomGenerator seeds;
    int32_t begunCount = 0;
    // While a game is set up that needs no screen.
    std::unique_ptr<ChosenLevel> chosenLevel;
    // The same, or until a game on the screen has ended.
    std::shared_ptr<UsualTuning> usualTuning;
    // How often a game was set up, or given up.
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
    // What has won the game is told of with the score that it ends with.
    std::optional<MoveEventInfo> winningMove;
    std::unique_ptr<SoakGames> gamesAhead;
    std::unique_ptr<LiveGame> liveGame;
};

}
