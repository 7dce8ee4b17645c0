#pragma once

#include "Game/LiveEvents/IslandStroll/BiscaneWalkQuestModel.h"
#include "Game/Map/Island/BaseLevelIsland.h"
#include "Game/Player/ILevelProgression.h"

namespace MatchGame {
struct LevelPreWinEvent;
struct LevelWinEvent;
}

namespace Tarrowby {

class IslandPlayerIconComponent;
struct LevelButtonClicked;

// A short path with an icon of the player. A win takes the icon to the next button, a loss back to the start. The
// island always fills the screen, so it can't be zoomed.
class IslandBiscaneWalk final : public BaseLevelIsland {
public:
    int32_t Type() const override { return WorldType::BISCANE_WALK; }
    std::string MapAssetBundlePrefix() const override { return "mapbiscanewalk"; }
    // Null once the event has gone.
    Tarrowby::BiscaneWalkQuestModel *BiscaneWalkQuestModel() const { return currentBiscaneWalkQuestModel.Get(); }

    Routine Load(int32_t theId) override;
    // One less than the level that the player has reached, until the icon has moved on.
    int32_t UnlockedLevel() const override;

    // Shows what the last level has changed.
    Routine EnterFlow() override;
    Routine LevelUp(int32_t completedLevel);
    // Moves the icon back to the start, button by button.
    Routine FlowReset(int32_t currentLevel);
    // Asks whether the player wants to walk once more.
    Routine ShowResetPopup();
    // The move takes a third of 'time', or no time with 'skip'.
    Routine TweenLocalPlayerIcon(Ref<LevelButton> startTarget, Ref<LevelButton> endTarget, TimeSpan time, bool skip);

    static void Describe(TypeDescription<IslandBiscaneWalk> type);

protected:
    void OnCreated() override;
    Routine LoadLevels() override;
    void PopulateLevelLists() override;
    Routine AddUserDataToIslandObjects() override;
    void OnEnteringLevel() override;
    void OnOrientationChange() override;
    void OnResolutionChange() override;

    virtual void OnPreWinLevel(MatchGame::LevelPreWinEvent &event);
    virtual void OnWinLevel(MatchGame::LevelWinEvent &event);
    virtual void OnLevelLose();
    void OnLevelQuit();
    virtual void OnPointerFlow() { wantPointerFlow = true; }
    virtual void OnMapReady();

private:
    void OnLevelLoad();
    void OnBiscaneWalkResetProgression();
    void OnResetPopupConfirmed();
    void ShowFtueCheck(LevelButtonClicked &event);
    void ShowFTUEPopup(int32_t levelNum);
    void SetRoundInProgress(bool isInProgress);
    // True if the event has ended or has left the calendar.
    bool IsQuestModelInactive() const;
    void ExitOnQuestModelInactive();
    // Tells a player on this map when the time is over, and leads him back. If the event has left the calendar, he is
    // led back at once.
    void OnSecond();

    void SetBackgroundScale();
    void FillScreen();
    Vector3 IconPlaceAt(const LevelButton &button) const;

    Ref<IslandPlayerIconComponent> localPlayerIconTemplate;
    // The icon's position beside a button and its size there, both relative to the button's size.
    Ref<Transform> localPlayerIconOffset;
    // Moving parts, hidden during a level. May be null.
    Ref<SceneObject> scenery;
    // The scales at which the island fills the screen.
    float fixedScalePortrait = 0.13333f;
    float fixedScaleLandscape = 0.215f;

    // What EnterFlow has yet to show of the last level's result.
    bool wantPointerFlow = false;
    bool isLevelingUp = false;
    bool showFlowResetPopup = false;

    Ref<IslandPlayerIconComponent> localPlayerIcon;
    Ref<Tarrowby::BiscaneWalkQuestModel> currentBiscaneWalkQuestModel;
};

}
