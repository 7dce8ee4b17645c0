#pragma once

#include "MatchGame/Presentation/ILevelManager.h"

#include "Engine/Services/Services.h"
#include "Engine/Services/Updater.h"
#include "Foundation/Asset.h"

namespace Hostside {
class Camera;
}

// Who may use the board: every kind of input is a controller of its own, and one state says which of them counts.
namespace MatchGame {

class AbstractInputController;
class BoardController;

// Boosters have further states, from 100 on.
struct InputState {
    static constexpr int32_t DISABLED = 0;
    static constexpr int32_t RESOLVING = 1;
    static constexpr int32_t SWAP = 2;
    // A power waits for its target.
    static constexpr int32_t POWER = 3;
};

class IInputController : public Target {
public:
    virtual int32_t InputState() const = 0;
    virtual void OnLoadLevel() = 0;
    virtual void OnUnloadLevel() = 0;
    // A turn begins, and ends. The end tells whether the player may go on.
    virtual void OnResolveStart() = 0;
    virtual bool OnResolveComplete() = 0;
    // Neither switched off nor busy: only then can a booster take the board for itself.
    virtual bool CanSetInputState() const = 0;
    virtual bool TrySetInputState(int32_t state) = 0;
};

// The service by which views learn the state of the input.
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

    // In the order in which they were registered.
    std::vector<Ref<AbstractInputController>> controllers;

private:
    int32_t inputState = MatchGame::InputState::DISABLED;
    Norvex::Updater updater;
};

// One kind of input, with its settings as designers write them.
class AbstractInputController : public DataAsset {
public:
    // Everything else follows when the app is initialised.
    void Initialize(IInputController &owner, Norvex::IUpdater &frames);
    virtual void OnPlayStateChanged(bool inPlayState, const std::string &context) {}

    static void Describe(TypeDescription<AbstractInputController> type);

protected:
    virtual void PostInit() = 0;

    // None between levels.
    BoardController *Board() const;
    static Hostside::Camera *MainCamera();

    IInputController *inputController = nullptr;
    // Drives the gestures.
    Norvex::IUpdater *updater = nullptr;
    Norvex::ServiceRef<ILevelManager> levelManager;
};

}
