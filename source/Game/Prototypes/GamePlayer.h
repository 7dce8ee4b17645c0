#pragma once

#include "Engine/Services/BusHandlers.h"
#include "Foundation/Asset.h"
#include "SecondEngine/Presentation/BoardController.h"

namespace Tarrowby {

class LevelView;

// Brings the scene of a board of the second engine into the game, and takes it away again.
class GamePlayer final : public Component {
public:
    // The first call comes when the board stands, or can't be made, the second when it has gone.
    void Play(const Ref<PuzzleGame::BoardState> &state, const Action &onLoaded, const Action &onUnloaded);
    void Unload();
    // None until then.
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

// Hides the usual board of a level, which stands idle below the other one, and shows it again.
class LevelManagerBridge final : public Target {
public:
    void SetLevelView(LevelView *view);

    // The board is hidden once the level has loaded.
    void AddEventHandlers();
    void RemoveEventHandlers() { handlers.Remove(); }
    void HideAll();
    void DisableAllRenderers();
    // They stay off.
    void DisableAllColliders();
    void EnableRenderers();

private:
    Ref<LevelView> levelView;
    std::vector<Ref<Renderer>> disabledRenderers;
    Norvex::BusHandlers handlers;
};

// The usual board no longer decides the end of the level.
struct WinFlowSkipBridge {
    static void SkipWinFlow();
};

}
