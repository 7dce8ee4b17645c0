#pragma once

#include "Game/Player/Records/Teams.h"
#include "Game/Teams/ClubsServiceWrapper.h"
#include "Game/Teams/Info/TeamSubPanel.h"

#include "ClubsSdk/Documents/Club.h"
#include "Hostside/Canvas/Dropdown.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

class LeaveClubAction;

// Asks whether the player wants to leave the team. Its only leader first has to choose another one.
class ClubLeaveBindable final : public TeamSubPanel {
public:
    enum class Content : int32_t { leaveContent, ownerContent };

    void Setup(const Action &onCompleted, const Delegate<void(const std::exception_ptr &)> &onFailed);
    void SwitchContent(Content content);
    void MemberDropdownChanged(int option);
    void OnPromoteLeaderConfirmButton();
    void OnRoleChange(const std::string &userId, ClubsSdk::UserRank rank);

    void OnButtonYesLeave();
    void OnButtonClose();
    void OnButtonNewOwnerConfirmLeave() { OnPromoteLeaderConfirmButton(); }
    void ShowLoadingIcon(bool show, Transform *parent = nullptr);

    void Unbind() override;

    static void Describe(TypeDescription<ClubLeaveBindable> type);

protected:
    void OnCreated() override;

private:
    // Lists the other members who could become leader. Leaves out admins unless withAdmins is true.
    void ListCandidates(bool withAdmins);
    void OnPromoted();
    void OnPromotionFailed(const std::exception_ptr &error);
    void OnLeaveTeamCompleted();
    void OnLeaveTeamFailed(const std::exception_ptr &error);
    Transform *LoadingPlace(size_t number) const;

    Ref<SceneObject> leaveContent;
    Ref<SceneObject> ownerContent;
    Ref<Dropdown> memberDropdown;
    Ref<Label> memberText;
    Ref<Button> newOwnerConfirmLeaveButton;
    Ref<Button> closeButton;
    Ref<Button> xButton;
    Ref<Button> yesLeaveButton;
    Ref<Button> noLeaveButton;
    Ref<Transform> loadingIcon;
    // The parents of the loading icon: one for leaving the team, one for the choice of a new leader.
    std::vector<Ref<Transform>> loadingIconParent;

    // The members who could lead the team.
    std::vector<std::pair<std::string, Teams::TeamMemberUser>> memberUsers;
    int32_t selectedMemberIndex = -1;
    bool areOtherLeaders = false;
    Ref<LeaveClubAction> leaveClubAction;
};

}
