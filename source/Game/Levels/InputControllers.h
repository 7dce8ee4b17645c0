#pragma once

#include "Game/Levels/TutorialInputLock.h"
#include "MatchGame/Board/BlockDefinition.h"
#include "MatchGame/Levels/LevelEvents.h"
#include "MatchGame/Presentation/Input/Gestures.h"
#include "MatchGame/Presentation/Input/InputController.h"

#include "Engine/Services/BusHandlers.h"
#include "Engine/Services/Launch/AssetInstaller.h"

#include <optional>

// How the player's gestures reach the board of a level.
namespace Tarrowby {

struct PowerChangeInputEvent;

// Adds the states in which a booster waits for the cells that it is to be used on.
struct InputState : MatchGame::InputState {
    static constexpr int32_t PASTRY_BAG = 100;
    static constexpr int32_t WOODEN_SPOON = 101;
    static constexpr int32_t ROLLING_PIN = 102;
    static constexpr int32_t OVEN_MITT = 103;
};

// Whether a menu lies over the board, or something else keeps the player's input for itself.
bool IsPlayPaused();

class TBInputController final : public MatchGame::InputController {
public:
    void OnLoadLevel() override;
    void OnUnloadLevel() override;
    void OnResolveStart() override;
    bool OnResolveComplete() override;

protected:
    // Sends the event about the change first, so its listeners still see the old state. While a power has the board,
    // SWAP becomes POWER.
    void SetInputState(int32_t state) override;

private:
    void OnEnterPlay(MatchGame::EnterPlayGameBehaviour &event);
    void OnExitPlay();
    void OnDebugMenuOpen();
    void OnDebugMenuClose();
    void OnPowerChangeInput(PowerChangeInputEvent &event);
    void ChangePlayState(bool isPlaying, const std::string &context);

    // True between the events that enter and leave the play state of a level.
    bool inPlayState = false;
    bool isHeldByPower = false;
    Norvex::BusHandlers handlers;
};

class InputControllerService final : public Target, public MatchGame::IInputControllerService {
public:
    struct Config {
        std::vector<Ref<MatchGame::AbstractInputController>> controllers;
        static void Describe(TypeDescription<Config> type);
    };

    explicit InputControllerService(const Config &config);

    TBInputController &InputController() override { return inputController; }

    static void Describe(TypeDescription<InputControllerService> type);

private:
    TBInputController inputController;
};

class InputControllerServiceInstaller final : public Norvex::AbstractServiceInstaller<InputControllerService> {
public:
    static void Describe(TypeDescription<InputControllerServiceInstaller> type);

protected:
    void BindDependencies() override;
    void SetConfigurationObject() override;

private:
    InputControllerService::Config config;
};

// Swaps, and taps on pieces that break by a tap. Every ordinary turn starts here.
class SwapBlockController final : public MatchGame::AbstractInputController {
public:
    // Whether gestures are detected. Off while a tool plays the level by itself.
    static bool &ENABLE_DETECTION();

    void OnPlayStateChanged(bool inPlayState, const std::string &context) override;

    static void Describe(TypeDescription<SwapBlockController> type);

protected:
    void PostInit() override;

private:
    void OnLevelLoadComplete();
    void OnLevelUnloadComplete();
    void OnBoosterInputEnable();
    void OnBoosterEnd();

    void OnDetected(const MatchGame::DualVector2 &cells);
    void OnTapDetected(const MatchGame::DualVector2 &cells, int32_t count);
    bool GestureIsValid(MatchGame::TileView &tile) const;
    bool TapIsValid(const Vector2Int &gridKey);
    bool MeetsSwapRequirements(const Vector2Int &gridKey) const;
    // Whether the player's gesture counts now. Logs an error if a turn is still being shown.
    bool IsReady(std::string_view caller) const;
    void SelectTile(const std::optional<Vector2Int> &gridKey) const;
    void EnableHandler(bool isEnabled);
    void DoResolve(const MatchGame::DualVector2 &cells);

    // How far a finger has to move for a swap, in pixels of the screen.
    float reqMagnitudeForSwap = 20;
    Ref<MatchGame::BoardDepthId> depthId;

    std::unique_ptr<MatchGame::SwapBlocks> handler;
    bool isInPlayState = false;
    // What led to the current state, for reports.
    std::string swapContext;
    bool isTapBlock = false;
    TutorialInputLock tutorialLock;
};

// Plays the entrance of the board.
class GameEntranceInputController final : public MatchGame::AbstractInputController {
public:
    static void Describe(TypeDescription<GameEntranceInputController> type);

protected:
    void PostInit() override;

private:
    void OnShowGameEntrance();
};

}
