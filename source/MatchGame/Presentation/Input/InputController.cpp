/*
 * Keeps the list of input controllers, connects each one to its owner and to the updater that
 * drives its gestures, and guards changes of the shared input state.
 */
#include "MatchGame/Presentation/Input/InputController.h"

#include "MatchGame/Presentation/IBoardController.h"

#include "Engine/Services/Launch/RootProjectContext.h"
#include "Engine/UI/Layout/CameraService.h"
#include "Foundation/Describe.h"

namespace MatchGame {

bool InputController::TrySetInputState(int32_t state) {
    // Refused while disabled or resolving, so the way out of these two states is SetInputState,
    // which doesn't ask.
    if (!CanSetInputState())
        return false;
    SetInputState(state);
    return true;
}

void InputController::RegisterInput(AbstractInputController &controller) {
    controllers.emplace_back(&controller);
    controller.Initialize(*this, updater);
}

void AbstractInputController::Initialize(IInputController &owner, Norvex::IUpdater &frames) {
    // Both pointers are set before PostInit is signed up, so it can use them whenever it runs.
    inputController = &owner;
    updater = &frames;
    Norvex::RootProjectContext::OnAppInitialized().Add(Action(&owner, [this] { PostInit(); }));
}

BoardController *AbstractInputController::Board() const {
    IBoardController *level = levelManager ? levelManager->GetBoardController() : nullptr;
    return level ? level->CurrentBoard() : nullptr;
}

Camera *AbstractInputController::MainCamera() { return Norvex::ICameraService::Main(); }

void AbstractInputController::Describe(TypeDescription<AbstractInputController> type) { type.Base<DataAsset>(); }
DESCRIBED_TYPE(AbstractInputController, "MatchGame.AbstractInputController")

}
