#pragma once

#include "MatchGame/Presentation/ILevelManager.h"

#include "Engine/Services/Services.h"
#include "Engine/Services/Updater.h"
#include "Foundation/Asset.h"

namespace Hostside {
class Camera;
}

// Decides which kind of input may use the board: each kind has its own controller, and one shared state says which is
// active.
namespace MatchGame {

class AbstractInputController;
class BoardController;

// The values of IInputController::InputState: which input is active. Boosters add further ones, from 100 on.
struct InputState {
    static constexpr int32_t DISABLED = 0;
    static constexpr int32_t RESOLVING = 1;
    static constexpr int32_t SWAP = 2;
    // A power waits until the player chooses its target.
    static constexpr int32_t POWER = 3;
};

class IInputController : public Target {
public:
    virtual int32_t InputState() const = 0;
    virtual void OnLoadLevel() = 0;
    virtual void OnUnloadLevel() = 0;
    // Called when a turn begins and ends. OnResolveComplete returns whether the player may go on.
    virtual void OnResolveStart() = 0;
    virtual bool OnResolveComplete() = 0;
    // False while the input is disabled or a turn is running. Only when this is true can a booster take over the board.
    virtual bool CanSetInputState() const = 0;
    virtual bool TrySetInputState(int32_t state) = 0;
};

// Lets views read the state of the input.
class IInputControllerService {
public:
    virtual ~IInputControllerService() = default;
    virtual IInputController &InputController() = 0;
};

class InputController : public IInputController {
public:
    int32_t InputState() const override { return inputState; }
    bool CanSetInputState() const override {
        return inputState != MatchGame::InputState::DISABLED && inputState != MatchGame::InputState::RESOLVING;
    }
    bool TrySetInputState(int32_t state) override;

    void RegisterInput(AbstractInputController &controller);

protected:
    virtual void SetInputState(int32_t state) { inputState = state; }

    // In the order of registration.
    std::vector<Ref<AbstractInputController>> controllers;

private:
    int32_t inputState = MatchGame::InputState::DISABLED;
    Norvex::Updater updater;
};

// The base of one kind of input, as an asset with designers' settings.
class AbstractInputController : public DataAsset {
public:
    // Called when the controller is registered. PostInit follows when the app is initialised.
    void Initialize(IInputController &owner, Norvex::IUpdater &frames);
    virtual void OnPlayStateChanged(bool inPlayState, const std::string &context) {}

    static void Describe(TypeDescription<AbstractInputController> type);

protected:
    virtual void PostInit() = 0;

    // Null between levels.
    BoardController *Board() const;
    static Hostside::Camera *MainCamera();

    IInputController *inputController = nullptr;
    // Updates the gestures.
    Norvex::IUpdater *updater = nullptr;
    Norvex::ServiceRef<ILevelManager> levelManager;
};

}
