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

// Does the heavy steps of the game's flow: the first way to the map, into a level and out of it. It also tells how a
// level has ended. Designers call its methods by their names.
class GameController final : public Norvex::SceneStateController, public IGameController {
public:
    Animator &StateAnimator() const override { return *animator; }
    bool IsInState(std::string_view stateName) const override;

    // --- For buttons ---

    // The newest level, whichever is named: at once on the map at rest, else as soon as that is reached.
    void PlayLevel(int32_t levelNumber);
    void QuitLevel() override;
    void ExitGame();

    // --- For the flow ---

    // Once after the launch. "Affirmative" when the map is there, or "FTUELevel1" for a new player, who begins with the
    // first level.
    void StartLoadingFirstMapEntry();
    // Away from the level. "MapReady" when the map is back.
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
    // Unless one is running.
    static void ChooseTutorials();

    Routine FirstMapEntry();
    Routine LoadRootCanvases();
    // Where that fails, the player begins on the map after all.
    Routine PrepareFirstLevel();
    void ChooseFirstWorld();
    void OnGameEventFinishedLoading();
    void OnGameEventFinishedLoadingFTUE();

    // "Affirmative" when the board is there, "Negative" where it cannot be.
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

    // About the level that has ended.
    template <typename Event>
    Event EndEvent() const;
    static void DispatchRoundEnd(LevelEndType result);

    Ref<Animator> animator;
    // Further root screens that are loaded ahead.
    std::vector<int32_t> otherCanvasViewTypes{203};

    Norvex::ServiceRef<MatchGame::ILevelManager> levelManager;
    Norvex::ServiceRef<ILevelDataPayload> payload;
    int32_t waitForCanvasCount = 0;
    // From the launch of a new player until the first level is loaded.
    bool shouldEnterFtue = false;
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
