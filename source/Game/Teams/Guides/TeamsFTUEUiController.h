#pragma once

#include "Game/Teams/ClubsBindable.h"
#include "Game/UI/Pages/PagedNavigationManager.h"

namespace Norvex {
struct ConnectionChanged;
}

namespace Tarrowby {

struct TeamsFTUEPopupCloseEvent;

// The guide to the teams screen. It begins with the popup that invites there, and goes on once the player is in a team.
// Each step is an object with an explanation; a tap anywhere leads to the next.
class TeamsFTUEUiController final : public Component {
public:
    enum TeamsFTUEType : int32_t { NONE, JOIN, TEAM, INFO, LIVES, FRIENDS };
    static constexpr int32_t PROCESS_POPUP = 0;
    static constexpr int32_t PROCESS_JOIN = 1;
    static constexpr int32_t PROCESS_IN_TEAM = 2;

    // If the player has joined a team before the guide came to PROCESS_IN_TEAM, ends the guide and returns true.
    static bool TrySkipFTUE(const Teams &teamsState, const ClubsConfig &clubConfig);
    // Whether the guide may be shown at the stage `process`, which the player must not have passed yet.
    static bool IsFTUERequestValid(const Teams &teamsState, const ClubsConfig &clubConfig, int32_t process);

    void TryShowFTUE(TeamsFTUEType type);
    void ShowFTUE(TeamsFTUEType type);
    void HideCurrentFTUE();
    void Continue();

    // Used when joining a team is forced: lets the map go to another page only when the guide is over.
    bool OnClickTabLock(int locIndex);
    // Used when joining isn't forced. Returns whether the player leaves the teams page, and if so, lets the game's flow
    // go on.
    bool OnClickTabFilter(int locIndex);

    static void Describe(TypeDescription<TeamsFTUEUiController> type);

protected:
    void OnCreated() override;

private:
    void OnShowJoin();
    void OnConnectionChanged(Norvex::ConnectionChanged &event);
    void OnShowChatComplete() { TryShowFTUE(TEAM); }
    void OnTeamsFTUEPopupCloseEvent(TeamsFTUEPopupCloseEvent &event);
    void OnTeamsFTUEForceCompleteEvent();
    void OnClickContinue() { Continue(); }

    void Finish();
    void UnlockIfOver();
    bool IsOver() const;

    Ref<AbstractPagedNavigationManager> pageNavigationManager;
    Ref<ClubsBindable> clubsBindable;
    Ref<Button> continueOverlayButton;
    Ref<SceneObject> joinFTUEObject;
    Ref<SceneObject> teamFTUEObject;
    Ref<SceneObject> infoFTUEObject;
    Ref<SceneObject> livesFTUEObject;
    Ref<SceneObject> friendsFTUEObject;

    std::map<TeamsFTUEType, Ref<SceneObject>> sceneObjectAccessor;
    TeamsFTUEType currentStep = NONE;
};

}
