#pragma once

#include "Game/Flow/IGameController.h"

#include "Engine/Services/Launch/AssetTemplateInstaller.h"
#include "Engine/Utilities/StateActions.h"
#include "Hostside/Frames/Routine.h"

namespace MatchGame {
class ILevelManager;
}

namespace Tarrowby {

class ILevelDataPayload;
class ILevelProgressionManager;
class LevelDefinition;
struct StateMachineTrigger;
enum class LevelEndType : int32_t;

// Does the heavy steps of the game's flow: loads the map and the levels, and reports how a level has ended. Designers
// call its methods by name.
class GameController final : public Norvex::SceneStateController, public IGameController {
public:
    Animator &StateAnimator() const override { return *animator; }
    bool IsInState(std::string_view stateName) const override;

    // --- For buttons ---

    // Leads to the newest level, whatever levelNumber is: at once if the map is at rest, otherwise as soon as it is.
    void PlayLevel(int32_t levelNumber);
    void QuitLevel() override;
    void ExitGame();

    // --- For the flow ---

    // Called once after the launch. Sets the flow's trigger "Affirmative" when the map is there, or "FTUELevel1" for a
    // new player, who begins with the first level.
    void StartLoadingFirstMapEntry();
    // Leaves the level. Sets the flow's trigger "MapReady" when the map is back.
    void LoadMap();
    // Resumes play after an interruption. Sets the flow's trigger "Completed" when the board is ready for it.
    void ReEnterGame();
    // Turns the moves that are left into effects, then sets the flow's trigger "Completed".
    void ConsumeRemainingMoves();
    void DispatchWinEvent();
    void DispatchPostWinEvent();
    void DispatchPreLoseEvent();
    // Reports a quit instead of a loss if the player leaves without having made a move.
    void DispatchLoseEvent();

    // --- For tools ---

    void Pexlar_PlayLevel(const MatchGame::AbstractLevelDefinition *levelDefinition) override;
    void Pexlar_SetGameStateTrigger(const std::string &trigger) { animator->SetTrigger(trigger); }

    // Begins or ends a span of time that analytics measure.
    static void DispatchLoadingEvent(std::string eventName, bool isEnd);

    static void Describe(TypeDescription<GameController> type);

protected:
    void OnCreated() override;

private:
    void Initialize();
    void OnTrigger(StateMachineTrigger &event);
    void OnQuitApplication();
    void OnConfigChange();
    static ILevelProgressionManager &Progression();
    // Does nothing while a tutorial is running.
    static void ChooseTutorials();

    Routine FirstMapEntry();
    Routine LoadRootCanvases();
    // Prepares a new player's first level. If that fails, he begins on the map after all.
    Routine PrepareFirstLevel();
    void ChooseFirstWorld();
    void OnGameEventFinishedLoading();
    void OnGameEventFinishedLoadingFTUE();

    // Sets the flow's trigger "Affirmative" when the board is loaded, or "Negative" if that fails.
    void OnLoadLevel();
    void BuildLevel(bool hasCanvas, bool endsFtue);
    void OnLevelLoaded(bool endsFtue);
    void GoOnOnceLevelHasLoaded();
    void OnRestartLevel();
    void OnLevelLoadComplete();
    void OnLevelUnloadComplete() { hasMadeFirstMove = false; }
    void OnMove() { hasMadeFirstMove = true; }
    void ChooseWorldToReturnTo();
    void OnMapReady();

    // Creates an event about the level that has ended.
    template <typename Event>
    Event EndEvent() const;
    static void DispatchRoundEnd(LevelEndType result);

    Ref<Animator> animator;
    // The CanvasViewTypes of further root canvases to load at the launch.
    std::vector<int32_t> otherCanvasViewTypes{203};

    Norvex::ServiceRef<MatchGame::ILevelManager> levelManager;
    Norvex::ServiceRef<ILevelDataPayload> payload;
    int32_t waitForCanvasCount = 0;
    // Whether the launch leads a new player straight into the first level.
    bool shouldEnterFtue = false;
    bool hasMadeFirstMove = false;
};

class GameControllerInstaller final : public Norvex::AssetTemplateInstaller<IGameController, GameController> {
public:
    static void Describe(TypeDescription<GameControllerInstaller> type);

private:
    // Creates the controller at once. Binds it both as IGameController and as GameController.
    void LoadSceneObject(const Ref<SceneObject> &model) override;
};

}
