#pragma once

#include "Engine/Services/Launch/AssetTemplateInstaller.h"
#include "Engine/Utilities/StateActions.h"
#include "Game/Flow/IGameController.h"

namespace MatchGame {
class ILevelManager;
}

namespace Tarrowby {

class ILevelDataPayload;
struct StateMachineTrigger;

// Loads and leaves levels, and tells how they ended, as the flow asks for it: designers call its methods by their
// names.
class GameController final : public Norvex::SceneStateController, public IGameController {
public:
    Animator &StateAnimator() const override { return *animator; }
    bool IsInState(std::string_view stateName) const override;
    void QuitLevel() override;

    // The newest level, whichever is named: at once on the map at rest, else as soon as that is reached.
    void PlayLevel(int32_t levelNumber);
    void ExitGame();

    // Away from the level, to where the next one is chosen.
    void LoadMap();
    // Play goes on after an interruption. "Completed" when the board is ready for it.
    void ReEnterGame();
    // The moves that are left turn into effects. "Completed" when they are over.
    void ConsumeRemainingMoves();
    void DispatchWinEvent();
    void DispatchPostWinEvent();
    void DispatchPreLoseEvent();
    // Whoever leaves without having made a move has quit, and not lost.
    void DispatchLoseEvent();

    static void Describe(TypeDescription<GameController> type);

protected:
    void OnCreated() override;

private:
    void Initialize();
    void OnTrigger(StateMachineTrigger &event);
    void OnQuitApplication();
    void OnLoadLevel();
    void OnLevelLoaded();
    void OnRestartLevel();
    void OnLevelLoadComplete() { hasMadeFirstMove = false; }
    void OnMove() { hasMadeFirstMove = true; }
    // Sets a trigger of the flow.
    Action Answer(std::string_view trigger);
    // About the level that has ended.
    template <typename Event>
    Event EndEvent() const;

    Ref<Animator> animator;
    Norvex::ServiceRef<MatchGame::ILevelManager> levelManager;
    Norvex::ServiceRef<ILevelDataPayload> payload;
    bool hasMadeFirstMove = false;
};

class GameControllerInstaller final : public Norvex::AssetTemplateInstaller<IGameController, GameController> {
public:
    static void Describe(TypeDescription<GameControllerInstaller> type);

private:
    // At once, and also under its class.
    void LoadSceneObject(const Ref<SceneObject> &model) override;
};

}
