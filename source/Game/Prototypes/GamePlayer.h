#pragma once

#include "Engine/Services/BusHandlers.h"
#include "Foundation/Asset.h"
#include "SecondEngine/Presentation/BoardController.h"

namespace Tarrowby {

class LevelView;

// Brings the scene of a board of the second engine into the game, and takes it away again.
class GamePlayer final : public Component {
public:
    // onLoaded is called when the board has been made, or can't be made, and onUnloaded when it has gone.
    void Play(const Ref<PuzzleGame::BoardState> &state, const Action &onLoaded, const Action &onUnloaded);
    void Unload();
    // Null until the board has been made.
    PuzzleGame::Reference::BoardController *GetBoardController() const { return boardController.Get(); }

    static void Describe(TypeDescription<GamePlayer> type);

protected:
    void OnDestroyed() override { Unload(); }

private:
    void OnTemplateLoaded(const Ref<SceneObject> &scene, const Action &onLoaded);
    void MakeBoard(SceneObject *scene);

    WeakReference gameTemplate;

    std::vector<Action> unloaded;
    Ref<PuzzleGame::BoardState> boardState;
    Ref<SceneObject> board;
    Ref<PuzzleGame::Reference::BoardController> boardController;
    Norvex::BusHandlers handlers;
};

// Hides the usual board of a level, which stands idle below the board of the second engine, and shows it again.
class LevelManagerBridge final : public Target {
public:
    void SetLevelView(LevelView *view);

    // Calls HideAll whenever a level has loaded.
    void AddEventHandlers();
    void RemoveEventHandlers() { handlers.Remove(); }
    void HideAll();
    void DisableAllRenderers();
    // Disables the colliders for good: no function enables them again.
    void DisableAllColliders();
    void EnableRenderers();

private:
    Ref<LevelView> levelView;
    std::vector<Ref<Renderer>> disabledRenderers;
    Norvex::BusHandlers handlers;
};

// Switches off the rule by which the usual board decides the end of the level.
struct WinFlowSkipBridge {
    static void SkipWinFlow();
};

}
