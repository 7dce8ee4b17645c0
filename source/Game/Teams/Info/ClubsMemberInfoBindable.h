#pragma once

#include "Game/Teams/Info/ClubMember.h"
#include "Game/Teams/Info/TeamSubPanel.h"

#include "Hostside/Canvas/Dropdown.h"

namespace Tarrowby {

class ClubExpelBindable;

// One member of the player's team. Whoever outranks them can change their role, and a leader can expel them.
class ClubsMemberInfoBindable final : public TeamSubPanel {
public:
    void Setup(ClubMember &member);
    void RoleDropdownChanged(int option);
    void OnRoleChanged(const std::string &userId, ClubsSdk::UserRank rank);
    void OnXButtonClicked();
    void OnExpelButtonClicked();

    static void Describe(TypeDescription<ClubsMemberInfoBindable> type);

protected:
    void OnCreated() override;

private:
    void ShowRights(const ClubsSdk::ClubUser &viewer, ClubMember &member);
    void ShowRole(bool isEditable, const std::string &role);
    void ShowOptions(ClubsSdk::UserRank viewer);
    void ChooseOption(ClubsSdk::UserRank present);

    Ref<Label> nameText;
    Ref<Label> levelText;
    Ref<Label> goldMedalText;
    Ref<SceneObject> rollDropdownObject;
    Ref<Dropdown> rollDropdown;
    Ref<SceneObject> rollTextObject;
    Ref<Label> rollText;
    Ref<SceneObject> expelButton;

    Ref<ClubMember> selectedMember;
    Ref<ClubExpelBindable> expelBindable;
    // The ranks that the options of the drop-down list stand for.
    std::vector<ClubsSdk::UserRank> offeredRanks;
    // The member whose information was asked for last.
    Ref<ClubMember> shownMember;
};

}
