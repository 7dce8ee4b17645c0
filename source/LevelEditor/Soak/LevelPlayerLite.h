#pragma once

#include "LevelEditor/Soak/LiveMoves.h"
#include "LevelEditor/Soak/PlayConfig.h"

#include "Engine/Services/BusHandlers.h"
#include "Engine/Services/Configuration/ConfigRoot.h"
#include "Engine/Services/Launch/AssetInstaller.h"
#include "Game/Debug/ILevelTools.h"

namespace LevelEditor {

class LevelPlayerLiteConfig final : public Norvex::AbstractConfigRoot {
public:
    using AIQuality = MoveAISettings::AIQuality;

    // Whether each level plays itself from its beginning.
    bool AutoStart = false;
    AIQuality AiQuality = AIQuality::High;
    bool UseStrategy = true;
    bool AutoFirePowers = true;
    // Whether tutorials are completed as soon as they begin. Otherwise they go on step by step.
    bool ForceBypassTutorials = false;
    // The game's time scale while a level plays itself, from 0.1 to 10.
    float TimeScale = 1;
    // The wait before the first move, in seconds, up to 10.
    float ExtraWait = 2;

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<LevelPlayerLiteConfig> type);
};

// Installs the service that tells the level's screen whether levels play themselves.
class LevelPlayerLiteInstaller final : public Norvex::AbstractServiceInstaller<Tarrowby::ILevelPlayerLiteConfig> {
public:
    static void Describe(TypeDescription<LevelPlayerLiteInstaller> type);

protected:
    const Type *GetImplementationType() const override;
};

// Plays the level that is open in the game: makes a move as soon as the board accepts one, until the level is over or
// somebody stops it. Everything else happens as for a person.
class LevelPlayerLite final : public Component, public Tarrowby::ILevelPlayerLite {
public:
    using State = LevelEditor::EControllerState;

    bool Play(MatchGame::IBoardController &controller, const MatchGame::AbstractLevelDefinition &ld) override;
    void Stop(Tarrowby::ILevelPlayerLite::EControllerState newState) override { End(State(newState)); }
    bool IsGameOver() const override { return !levelController || LevelEditor::IsGameOver(controllerState); }

    State ControllerState() const { return controllerState; }
    void SetControllerState(State state) { controllerState = state; }
    // Null while no game runs.
    static const LevelPlayerLiteConfig *Config();
    // May only be called while a level is being played.
    MatchGame::Simulator &BoardSimulator() const { return moves->BoardSimulator(); }

    static void Describe(TypeDescription<LevelPlayerLite> type);

protected:
    void OnDestroyed() override { End(State::Exit); }

private:
    void OnUpdate() override;
    void OnLateUpdate() override;
    void BindServices();
    void OnLevelPreWon() { controllerState = State::GameOver; }
    void OnLevelWon() { End(State::GameWon); }
    void OnLevelLost() { End(State::GameLost); }
    void End(State newState);
    // Prepares the AI and the search for moves. Returns false if there are no settings for this game mode.
    bool LoadPexlarAssets(MatchGame::IBoardController &controller, const std::string &gameMode);
    Routine Begin(float extraWait);
    Routine MakeMoveRoutine();
    Routine MakeMove();

    WeakReference availableBoardMovesHelperDef;

    MatchGame::IBoardController *levelController = nullptr;
    State controllerState = State::Exit;
    MoveAI::LevelProgressInfo progressInfo;
    float cachedTimeScale = 1;
    std::unique_ptr<LiveMoves> moves;
    Norvex::BusHandlers handlers;
    // The routine that waits before the first move, or makes the current one.
    Routine playing;
};

}
