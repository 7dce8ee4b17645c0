#pragma once

#include "Game/Teams/ClubsServiceWrapper.h"
#include "Game/Teams/HubPanels.h"
#include "Game/Teams/Info/ClubMember.h"

#include "Engine/UI/Binding/ComponentBinder.h"

namespace Tarrowby {

class ClubsBindable;
class ClubsMemberInfoBindable;

// Shows a team, the player's own or one that was found, with its members, the highest level first.
class ClubInfoBindable final : public Norvex::AbstractBindableComponent, public IClubInfoPanel {
public:
    using MemberUser = Teams::TeamMemberUser;

    // Orders the members of one team: by level, and on the same one the leader first.
    class MemberUserUnlockedLevelComparer {
    public:
        bool operator()(const MemberUser &left, const MemberUser &right) const;
    };

    // Fetches and shows a team that the player has picked from the search results.
    void Setup(const ClubsSdk::ClubInfo &info, Action onCompleted, Action onFailed, bool showTabs);
    void Setup(const Teams::TeamInfo &team);
    void Setup(const Teams::TeamInfo &team, const Dictionary &members);
    void Setup(const MemberUser &member, const std::string &id, int32_t position);

    // Shows the player's own team.
    void OnInfoTabClicked();
    // Fills the panel with the data of the player's own team, if he has one.
    void RefreshClubInfo();
    // Updates the buttons for what the player can do with the team.
    void Refresh();
    void ProcessClubUser(const ClubUserWrapper &user);
    void ProcessClubUser(const Teams::TeamInfo &team);

    void OnClubMemberClicked(int32_t position);
    void UpdateMemberRank(const std::string &id, ClubsSdk::UserRank rank);
    void CleanUp() override;

    void OnBackButton();
    void OnLeaveButton();
    void OnButtonClicked_CantJoin();
    void OnChatOrLeagueTabClicked() { CleanUp(); }
    void ShowLoadingIcon(bool show);

    void Bind() override {}
    void Unbind() override { CleanUp(); }

    static void Describe(TypeDescription<ClubInfoBindable> type);

protected:
    void OnCreated() override;

private:
    ClubsBindable &Hub() const { return *clubsBindable; }
    void ShowClub(const ClubsSdk::Club &shown, const std::string &viewer);
    void ShowStoredTeam(const std::exception_ptr &error);
    void ShowOwner(const Teams::TeamInfo &team, const Dictionary &members);
    std::string Activity(const Dictionary &members) const;
    void MarkLocalPlayer(const ClubUserWrapper &user);
    void ShowButtons(bool isMember, bool mayEdit);

    void OnJoined();
    void OnJoinFailed(const std::exception_ptr &error);
    void OnLeaveFailed(const std::exception_ptr &error);
    void OnIconChanged();
    void OnNameChanged();
    void OnDescriptionChanged();
    void OnDailyMessageChanged();

    Ref<Label> nameText;
    Ref<PlayerNameComponent> ownerName;
    Ref<Label> memberCount;
    Ref<Label> privacy;
    Ref<Label> description;
    Ref<Label> activityLevel;
    Ref<Label> dailyMessage;
    Ref<Image> teamIcon;
    Ref<SceneObject> memberTemplate;
    Ref<Transform> scrollContainer;
    Ref<Transform> preJoinScrollContainer;
    std::string ownerTranslateKey = "teams_owner";
    Ref<Transform> editButton;
    Ref<Transform> cantJoinButton;
    Ref<Transform> joinButton;
    Ref<Transform> leaveButton;
    Ref<Transform> backButton;
    Ref<ClubsMemberInfoBindable> memberInfoPopup;
    float banJoinMessageDuration = 3;
    std::string banJoinMessageTranslateKey = "clubs_banned_join";
    std::string cantJoinMaxCapTranslateKey = "clubs_cant_join_limit";
    std::string cantJoinPrivateTranslateKey = "clubs_cant_join_private";
    Ref<Transform> loadingIcon;

    Ref<ClubsBindable> clubsBindable;
    std::vector<Ref<ClubMember>> clubMembers;
    Routine makingRows;
    // The shown team; nullopt if it couldn't be loaded, and the panel shows the stored TeamInfo instead.
    std::optional<ClubsSdk::Club> club;
    std::string cantJoinTranslateKey;
    bool onLeaveButtonPressed = false;
    std::string myUserId;
    // Raised whenever the panel is asked to show something, so that late answers for something earlier are ignored.
    uint32_t viewNumber = 0;
};

}
