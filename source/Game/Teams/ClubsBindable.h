#pragma once

#include "Game/Player/Records/Teams.h"
#include "Game/Teams/ClubsActions.h"
#include "Game/UI/Motion/RisingMessage.h"

#include "Engine/Services/BusHandlers.h"
#include "Engine/UI/Binding/ComponentBinder.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Canvas/LayoutGroup.h"
#include "Hostside/Canvas/ScrollView.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Text/Label.h"

namespace Norvex {
struct OnButtonPressedEvent;
}

namespace Tarrowby {

class ILeaguesModel;
class RecommendClubsAction;
class SearchClubsAction;
class TeamsLeaguesFTUEUiController;
struct EnterGameControllerState;
struct MapHudNavDragTowardContext;

// The hub of the teams screen. It chooses what is seen, and gives the panels what they share: messages, the animator,
// scrolling and names.
//
// All panels, widgets and guides are components on its object and find each other there by type. Only the leagues have
// an object of their own. Each view is a state of the animator, with a trigger that shows it:
// content/teams/hub/README.md lists them.
class ClubsBindable final : public Norvex::AbstractBindableComponent, public ITeamsHub {
public:
    static constexpr float SHOW_MSG_3S = 3;
    static constexpr std::string_view DEFAULT_LANGUAGE = "en";
    static constexpr int64_t MinGetUserSeasonsCoolDown = 30000;

    // --- Signals ---

    Signal<ClubsBindable> OnShowJoin;
    Signal<ClubsBindable> OnShowChatComplete;
    Signal<ClubsBindable> OnAboutToShowLeagues;
    Signal<ClubsBindable> OnShowLeagues;
    void RaiseShowChatComplete() { OnShowChatComplete.Raise(); }
    void RaiseAboutToShowLeagues() { OnAboutToShowLeagues.Raise(); }

    // --- The choice of the view ---

    void Bind() override;
    void Unbind() override;
    // Chooses the view by the player's age, level and team.
    void BindSetup();
    // Called when the page comes into view. Chooses the view like BindSetup, but with fewer requests to the service.
    void Setup();
    void ProcessClubUser(const ClubUserWrapper &user);
    // Called when the connection is back, or the player has asked for another try.
    void RetryFailed();
    // Chooses between chat and search after the player's team has changed.
    void ReprocessClubUser();

    void ShowJoin();
    // Shows the team's chat. With showWelcomeMsg, it greets a player who has just joined.
    void ShowChat(bool showWelcomeMsg);
    void ShowUnderage();
    void ShowComingSoon();
    void ShowPostJoinTabs(bool showTabs);
    void ShowPostJoinLeaguesTab(bool show);

    // --- Buttons of the screen ---
    void OnShowChatTabClicked(bool showWelcomeMsg);
    void OnSearchTabPress();
    void OnSearchTab_SearchButtonPress();
    void OnSearchTab_ShowButtonPress();
    void CreateTabShow();
    void EditTeamShow();
    void ShowEnterTeamName();

    void OnInfoTabClicked();
    void OnShowLeaguesTabClicked();
    void OnForceLeaguesRefresh();

    // --- The animator ---

    void SetAnimatorTrigger(std::string_view trigger);
    void ResetAnimatorTrigger(std::string_view trigger);
    bool IsCurrentOrNextStateName(std::string_view stateName) const;
    bool IsChatInView() const { return binded && IsCurrentOrNextStateName("Chat_Show"); }
    void AnimatorReset();

    // --- Messages. While one is shown, others are dropped. Durations are seconds. The overlay is above the panels. ---

    void ShowMessage(std::string_view message, float duration, bool overlay);
    void ShowOverlayMessage(std::string_view message, float duration) { ShowMessage(message, duration, true); }
    void ShowMessageOperationFailed(float duration, bool overlay);
    void CheckConnectionShowMessage(bool overlay);
    // After a timeout, says that the operation failed. For any other exception, asks the player to check the
    // connection.
    void ShowExceptionMessage(const std::exception_ptr &ex, bool overlay);
    void ClubsExceptionShowMessage(const std::string &exMsg) { ShowMessage(exMsg, SHOW_MSG_3S, false); }
    void ShowServerConnectMessage();
    void CancelMessage();

    // --- Finding a team. Without an action, recommending uses the one on this object. ---

    void ExecuteSearchClubAction(SearchClubsAction *action);
    void ExecuteRecommendClubAction(RecommendClubsAction *action);

    // --- Team data ---

    void UpdateTeamInfo(const ClubUserWrapper &user) { UpdateTeamInfo(user.CurrentClub, user.UserId); }
    void UpdateTeamInfo(const std::optional<ClubsSdk::Club> &club, const std::string &userId);
    void ClearAllTeamsUserData() override;
    // Makes a record of any team, which GetClubToTeamInfo() returns until the next call.
    void ClubToTeamInfo(const ClubsSdk::Club &club, const std::string &userId);
    Teams::TeamInfo GetClubToTeamInfo() const { return Teams::TeamInfo(teamInfoDict, "teamInfo"); }

    // --- Helpers ---

    // Measures a list anew and scrolls to its top. Hides it until that is done.
    void RefreshScrollContainer() { RefreshScrollContainer(_verticalLayoutGroup.Get(), scrollRect.Get()); }
    void RefreshScrollContainer(LayoutGroup *group, ScrollView *scroll);
    static void ShowLoadingIcon(Transform *icon, bool show, Transform *parent);
    std::string StripSpacesForValidation(std::string_view input) const;
    // Whether the player can take this amount as a gift. Only hearts may be refused: while lives are unlimited, or if
    // the player has some left and there is no room for all the new ones.
    static bool CanRedeemCurrency(std::string_view currencyType, int32_t amount = 1);
    // Whether the guide to teams is due.
    bool CanShowTeamsFtue() const;
    // Reports clicks on buttons that were created after their screen.
    static void OnAdHocButtonClickedForTracking(const Button &button);
    // Two letters, such as "en".
    static std::string GetDeviceLanguage();
    static bool IsTimeoutOnlyException(const std::exception_ptr &ex);

    // Tells the team that the player has logged in today.
    void SetClubsLoginTimestamp();
    // Sets the team's language to that of the device, if the player is the leader.
    void CheckLanguage();

    // May be null.
    static ILeaguesModel *LeaguesModel();
    Teams *TeamsState() const;
    static const ClubsConfig &Config();
    const std::string &CheckConnectionKey() const { return checkConnectionKey; }
    TeamsLeaguesFTUEUiController *LeaguesFtueController() const { return leaguesFtueController.Get(); }
    // A label that is never seen: it is only asked what its fonts can show.
    Label *DummyText() const { return dummyText.Get(); }
    static int64_t CurrentTsMilliseconds();

    static void Describe(TypeDescription<ClubsBindable> type);

protected:
    void OnCreated() override;
    void OnStart() override;
    void OnDisabled() override;

private:
    void OnDragTowardPage(MapHudNavDragTowardContext &event);
    void OnEnterState(EnterGameControllerState &event);
    void OnMapEntered();
    void OnActionButton(Norvex::OnButtonPressedEvent &event);

    void ShowUnavailable();
    void ShowChatOrJoin(bool hasClub, bool isLate);
    void RecommendTeams();
    void SetUpChat(bool showWelcomeMsg);
    void CloseChat();
    void EnterView(std::string_view state);
    void LeaveLeagues();
    void LeaguesLeaderboardCleanUp();
    void StampVisit();

    void OnExceptionRetryGetUser();
    bool IsAtEntrance() const;
    // Whether an answer may change the view. A late one leaves the view that the player has chosen meanwhile.
    bool MayChangeView(bool isLate) const { return !isLate || IsAtEntrance(); }
    Routine RetryGetUser(float wait);

    void OnRecommendClubActionComplete(const std::vector<ClubsSdk::ClubInfo> &clubs);
    void OnRecommendClubActionFail(const std::exception_ptr &ex);
    void OnSearchClubActionComplete(const std::vector<ClubsSdk::ClubInfo> &clubs);
    void OnSearchClubActionFail(const std::exception_ptr &ex);

    Ref<Hostside::Animator> animator;
    Ref<VerticalLayoutGroup> _verticalLayoutGroup;
    Ref<ScrollView> scrollRect;
    Ref<Transform> preJoinScrollContainer;
    std::vector<Ref<Transform>> postJoinTabs;
    Ref<RectTransform> teamInfoTransform;
    Ref<Transform> leaguesComponents;
    Ref<Transform> postJoinLeaguesTabs;
    Ref<TeamsLeaguesFTUEUiController> leaguesFtueController;

    Ref<Label> messageText;
    Ref<Label> overlayMessageText;
    Ref<Label> comingSoonText;
    Ref<Label> dummyText;
    float messageTweenY = 85;

    std::string checkConnectionKey = "clubs_check_connection";
    std::string serverConnectKey = "no_server_try_again";
    std::string comingSoonKey = "clubs_comingsoon_title";
    std::string opFailedKey = "clubs_operation_failed";

    int32_t teamsContextIndex = 3;
    std::string mapEntryStateName = "Map Entry";
    float timedOutGetUserRetryDuration = 30;

    bool binded = false;
    RisingMessage messageToast, overlayMessageToast;

    Routine retryGetUser;
    bool retryingGetUser = false;
    // When a failed request for the player's club data may be repeated, in Unix milliseconds.
    int64_t getUserSeasonsCoolDown = 0;

    Ref<SearchClubsAction> searchClubsAction;
    Ref<RecommendClubsAction> recommendClubsAction;
    Dictionary teamInfoDict;
    Norvex::BusHandlers handlers;
};

}
