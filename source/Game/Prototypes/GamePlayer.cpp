/*
 * Plays a board of the second engine inside a level of the usual one. GamePlayer loads a scene
 * template, makes the board from it and takes it down again, while LevelManagerBridge hides the
 * usual board and can show its renderers again. WinFlowSkipBridge keeps the usual board from
 * ending the level. Loading takes time, so boardState doubles as the sign that a board is still
 * wanted.
 */
#include "Game/Prototypes/GamePlayer.h"

#include "Game/Levels/LevelView.h"
#include "MatchGame/Levels/LevelEvents.h"
#include "MatchGame/Mechanics/Turn/InputLogic.h"
#include "MatchGame/Presentation/BoardController.h"
#include "MatchGame/Presentation/ILevelManager.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Drawing/SpriteMask.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Physics/BoxCollider.h"
#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {

using Norvex::Services;

// --- The board ---

void GamePlayer::Play(const Ref<PuzzleGame::BoardState> &state, const Action &onLoaded, const Action &onUnloaded) {
    // The state is set before the request, because OnTemplateLoaded gives up when it finds none.
    boardState = state;
    unloaded.push_back(onUnloaded);
    // The lambda copies onLoaded, since it may run long after Play has returned.
    const auto onTemplateLoaded = [=, this](const Ref<SceneObject> &scene) { OnTemplateLoaded(scene, onLoaded); };
    Services::Asset()
        ->Load<SceneObject>(gameTemplate, Norvex::AssetService::Priority::High)
        ->WithValue({this, onTemplateLoaded});
}

void GamePlayer::OnTemplateLoaded(const Ref<SceneObject> &scene, const Action &onLoaded) {
    // The level may have been left meanwhile.
    if (!boardState)
        return;
    try {
        // A failure ends here and onLoaded is still called. The caller can tell the cases apart by
        // GetBoardController, which is null after a failure. The message reads the name of the
        // state first, because Unload clears it.
        MakeBoard(scene.Get());
    } catch (const std::exception &error) {
        Console::Error("There is no board to play " + boardState->Name() + " on: " + error.what());
        Unload();
    }
    onLoaded();
}

void GamePlayer::MakeBoard(SceneObject *scene) {
    if (!scene)
        throw InvalidOperationError("its scene is missing");
    handlers.Add<MatchGame::LevelUnloadComplete>(this, &GamePlayer::Unload);
    WinFlowSkipBridge::SkipWinFlow();
    // The board is stored before it is searched for its controller, so that Unload can destroy it
    // if the search fails.
    board = Instantiate(scene);
    boardController = board->GetComponentInChildren<PuzzleGame::Reference::BoardController>(true);
    if (!boardController)
        throw InvalidOperationError("its scene has no BoardController");
    boardController->Load(*boardState);
}

void GamePlayer::Unload() {
    // Clearing the state is all that is needed while the template is still on its way. With no
    // board, a repeated call ends at the test below, so Unload may come from the event, from a
    // failure and from OnDestroyed.
    boardState = nullptr;
    if (!board)
        return;
    handlers.Remove();
    // The board is destroyed at the end of the frame. Until then it must not be heard, nor seen beside the next one.
    board->SetActive(false);
    Destroy(board);
    board = nullptr;
    boardController = nullptr;
    // The list is emptied before the actions run. Each is called once, and an action that starts
    // the next Play can add to the list without disturbing this loop.
    for (const Action &action : std::exchange(unloaded, {}))
        action.TryCall();
}

void GamePlayer::Describe(TypeDescription<GamePlayer> type) {
    type.Base<Component>().Fields<&GamePlayer::gameTemplate>();
}
DESCRIBED_TYPE(GamePlayer, "Tarrowby.GamePlayer")

// --- Disabling the usual board ---

void LevelManagerBridge::SetLevelView(LevelView *view) { levelView = view; }

void LevelManagerBridge::AddEventHandlers() {
    handlers.Add<MatchGame::LevelLoadComplete>(this, &LevelManagerBridge::HideAll);
}

void LevelManagerBridge::HideAll() {
    DisableAllRenderers();
    DisableAllColliders();
}

void LevelManagerBridge::DisableAllRenderers() {
    if (!levelView)
        return;
    for (Renderer *renderer : levelView->GetComponentsInChildren<Renderer>(true)) {
        // Only renderers that were enabled are remembered, so EnableRenderers doesn't reveal what
        // the level itself had hidden. A second call finds them disabled and leaves the list as it
        // was.
        if (!renderer->IsEnabled())
            continue;
        disabledRenderers.emplace_back(renderer);
        renderer->SetEnabled(false);
    }
}

void LevelManagerBridge::DisableAllColliders() {
    if (!levelView)
        return;
    for (BoxCollider *collider : levelView->GetComponentsInChildren<BoxCollider>())
        collider->SetEnabled(false);
}

void LevelManagerBridge::EnableRenderers() {
    for (const Ref<Renderer> &renderer : std::exchange(disabledRenderers, {})) {
        // A renderer may have been destroyed since it was hidden.
        if (renderer)
            renderer->SetEnabled(true);
    }
}

void WinFlowSkipBridge::SkipWinFlow() {
    const Norvex::ServiceRef<MatchGame::ILevelManager> levels;
    MatchGame::IBoardController *board = levels ? levels->GetBoardController() : nullptr;
    if (!board)
        return;
    for (const auto &mechanic : board->CurrentBoard()->GetSimulator().Mechanics().Mechanics()) {
        // The mechanics are searched by type, and each LevelEndLogic is switched off. Nothing here
        // switches it on again.
        if (auto *end = dynamic_cast<MatchGame::LevelEndLogic *>(mechanic.get()))
            end->isEnabled = false;
    }
}

}
