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

// The island of the walk: a short path, on which the player's own picture stands. After a win it goes on to the next
// button; after a loss it walks back to the start. The picture always fills the screen, so it can't be zoomed.
class IslandBiscaneWalk final : public BaseLevelIsland {
public:
    int32_t Type() const override { return WorldType::BISCANE_WALK; }
    std::string MapAssetBundlePrefix() const override { return "mapbiscanewalk"; }
    // None once it is over.
    Tarrowby::BiscaneWalkQuestModel *BiscaneWalkQuestModel() const { return currentBiscaneWalkQuestModel.Get(); }

    Routine Load(int32_t theId) override;
    // One less than the player has reached, until the icon has gone there.
    int32_t UnlockedLevel() const override;

    // Shows what the last level has changed.
    Routine EnterFlow() override;
    Routine LevelUp(int32_t completedLevel);
    // Back to the start, button by button.
    Routine FlowReset(int32_t currentLevel);
    // Asks whether to walk it once more.
    Routine ShowResetPopup();
    // It takes a third of the time, or none.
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
    // It has ended, or is gone.
    bool IsQuestModelInactive() const;
    void ExitOnQuestModelInactive();
    // Tells a player who rests here when the time is over, and leads back; at once where the event has left the
    // calendar.
    void OnSecond();

    void SetBackgroundScale();
    void FillScreen();
    Vector3 IconPlaceAt(const LevelButton &button) const;

    Ref<IslandPlayerIconComponent> localPlayerIconTemplate;
    // Where the icon stands beside a button, and how large it is there: both in parts of the button.
    Ref<Transform> localPlayerIconOffset;
    // What moves there, and is not seen behind a board. There may be none.
    Ref<SceneObject> scenery;
    // At which the picture fills the screen.
    float fixedScalePortrait = 0.13333f;
    float fixedScaleLandscape = 0.215f;

    // What the last level has changed, until EnterFlow has shown it.
    bool wantPointerFlow = false;
    bool isLevelingUp = false;
    bool showFlowResetPopup = false;

    Ref<IslandPlayerIconComponent> localPlayerIcon;
    Ref<Tarrowby::BiscaneWalkQuestModel> currentBiscaneWalkQuestModel;
};

}
