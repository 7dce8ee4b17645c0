/*
 * Shows one member and, if the viewer outranks them, lets the viewer change their role or expel
 * them. Setup fills in what the row knows and keeps the role as plain text until the service has
 * delivered the viewer's own record. ShowRights then decides between the text and the drop-down
 * list, whose options match offeredRanks index by index. A choice goes through RoleDropdownChanged
 * to the service, and the stored team and the list are updated from its answer.
 */
#include "Game/Teams/Info/ClubsMemberInfoBindable.h"

#include "Game/Teams/ClubsBindable.h"
#include "Game/Teams/Info/ClubExpelBindable.h"
#include "Game/Teams/Info/ClubInfoBindable.h"

#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;
using ClubsSdk::UserRank;

// The ranks that can be given to a member.
static constexpr std::array availableRanks{UserRank::Leader, UserRank::Member};

// The rank's number is the index into the keys, so their order must follow the enum. Numbers from
// 6 up fall back to NameOf, as does a negative one, which the cast to size_t makes huge.
static std::string RoleName(UserRank rank) {
    constexpr std::array<std::string_view, 6> keys{"clubs_leader_key", "clubs_super_admin_key", "clubs_admin_key",
                                                   "clubs_member_key", "clubs_nonMember_key",   "clubs_other_key"};
    return size_t(rank) < keys.size() ? Services::Translation()->Translate(keys[size_t(rank)]) : NameOf(rank);
}

void ClubsMemberInfoBindable::OnCreated() {
    TeamSubPanel::OnCreated();
    expelBindable = GetComponent<ClubExpelBindable>();
    if (rollDropdown)
        rollDropdown->ValueChanged.Add(Delegate(this, &ClubsMemberInfoBindable::RoleDropdownChanged));
}

void ClubsMemberInfoBindable::Setup(ClubMember &member) {
    OnShown();
    // Hides the button that may be left from the member shown before; ShowRights brings it back
    // for a leader.
    expelButton->SetActive(false);
    nameText->SetText(member.DisplayedName());
    levelText->SetText(ToText(member.UnlockedLevel()));
    goldMedalText->SetText(ToText(member.GoldMedals()));
    // The role can't be changed until it is known what the viewer may do.
    ShowRole(false, RoleName(member.ClubRank()));
    shownMember = &member;
    // The answer can arrive after another row has been opened. It is used only if this row is
    // still the one asked for last, or else one member's panel would get the rights that apply to
    // another.
    const Ref<ClubMember> asked = &member;
    const Delegate<void(const ClubUserWrapper &)> onLoaded(this, [this, asked](const ClubUserWrapper &viewer) {
        if (asked && asked == shownMember)
            ShowRights(viewer, *asked);
    });
    ServiceRef<ClubsServiceWrapper>()->CurrentClubUser()->Then(onLoaded);
}

void ClubsMemberInfoBindable::ShowRights(const ClubUserWrapper &viewer, ClubMember &member) {
    if (!viewer.CurrentClub || viewer.UserId.empty())
        return;
    // The viewer's rank is read from the club's own user list, so a viewer who isn't in it gets no
    // controls.
    const auto own = viewer.CurrentClub->Users.find(viewer.UserId);
    if (own == viewer.CurrentClub->Users.end())
        return;
    selectedMember = &member;
    const UserRank rank = own->second.Rank;
    // A smaller value means a higher rank. Viewers can't edit themselves, their equals or anyone
    // above them, and ranks below Admin can't edit at all.
    if (member.UserID() == viewer.UserId || rank >= member.ClubRank() || rank > UserRank::Admin)
        return;
    ShowRole(true, "");
    expelButton->SetActive(rank == UserRank::Leader);
    ShowOptions(rank);
    ChooseOption(member.ClubRank());
}

void ClubsMemberInfoBindable::ShowRole(bool isEditable, const std::string &role) {
    rollDropdownObject->SetActive(isEditable);
    rollDropdown->SetEnabled(isEditable);
    rollTextObject->SetActive(!isEditable);
    rollText->SetEnabled(!isEditable);
    if (!isEditable)
        rollText->SetText(role);
}

void ClubsMemberInfoBindable::ShowOptions(UserRank viewer) {
    offeredRanks.clear();
    std::vector<DropdownOption> options;
    for (const UserRank rank : availableRanks) {
        // Nobody can hand out a rank above their own: a leader is offered Leader and Member, an
        // admin just Member.
        if (rank < viewer)
            continue;
        offeredRanks.push_back(rank);
        options.push_back({RoleName(rank), {}});
    }
    rollDropdown->SetOptions(std::move(options));
}

// Selects without notifying, since otherwise showing the present rank would send a rank change to
// the service. A rank that isn't offered gives -1: when a leader looks at an admin, the options
// are Leader and Member, so none is selected.
void ClubsMemberInfoBindable::ChooseOption(UserRank present) {
    const auto option = std::ranges::find(offeredRanks, present);
    rollDropdown->SetValueWithoutNotify(option == offeredRanks.end() ? -1 : int(option - offeredRanks.begin()));
}

void ClubsMemberInfoBindable::RoleDropdownChanged(int option) {
    // An option of -1 becomes a huge size_t and is turned away here together with indexes past the
    // end.
    if (size_t(option) >= offeredRanks.size() || !selectedMember)
        return;
    rollText->SetText(rollDropdown->Options()[size_t(option)].text);
    OnRoleChanged(selectedMember->UserID(), offeredRanks[size_t(option)]);
}

void ClubsMemberInfoBindable::OnRoleChanged(const std::string &userId, UserRank rank) {
    const Delegate<void(const ClubsSdk::Club &)> onChanged(this, [this, userId](const ClubsSdk::Club &club) {
        const auto member = club.Users.find(userId);
        if (member == club.Users.end())
            return;
        // Takes the rank that the service returned, not the one requested. The stored team is
        // changed only if it still has this user, as it may have been replaced in the meantime.
        const Teams::TeamInfo stored = Hub().TeamsState()->GetTeamInfo();
        if (stored.Users().Has(userId))
            stored.GetTeamMemberUser(userId).SetRank(int32_t(member->second.Rank));
        if (auto *info = GetComponent<ClubInfoBindable>())
            info->UpdateMemberRank(userId, member->second.Rank);
    });
    const Delegate<void(const std::exception_ptr &)> onFailed(this, [this, userId](const std::exception_ptr &) {
        // Puts the list back to the rank that the row still holds, unless another member has been
        // selected since the request began.
        if (selectedMember && selectedMember->UserID() == userId)
            ChooseOption(selectedMember->ClubRank());
        Hub().ShowMessageOperationFailed(1, true);
    });
    ServiceRef<ClubsServiceWrapper>()->UpdateUserRank(userId, rank)->Then(onChanged)->Catch(onFailed);
}

void ClubsMemberInfoBindable::OnExpelButtonClicked() {
    if (!selectedMember)
        return;
    expelBindable->SetToExpel(*selectedMember);
    Hub().SetAnimatorTrigger("MemberInfo_Hide");
    Hub().SetAnimatorTrigger("Expel_Show");
    ManualHideSubPopupAction.Add(Action(static_cast<TeamSubPanel *>(this), &TeamSubPanel::ManualHideSubPopup));
}

void ClubsMemberInfoBindable::OnXButtonClicked() {
    Hub().SetAnimatorTrigger("MemberInfo_Hide");
    // Takes off the handler that Setup added through OnShown, which would reset the animator on
    // Unbind.
    OnHidden();
}

void ClubsMemberInfoBindable::Describe(TypeDescription<ClubsMemberInfoBindable> type) {
    using Self = ClubsMemberInfoBindable;
    type.Base<TeamSubPanel>()
        .Fields<&Self::nameText, &Self::levelText, &Self::goldMedalText, &Self::rollDropdownObject, &Self::rollDropdown,
                &Self::rollTextObject, &Self::rollText, &Self::expelButton>()
        .Methods<&Self::RoleDropdownChanged, &Self::OnXButtonClicked, &Self::OnExpelButtonClicked>();
}
DESCRIBED_TYPE(ClubsMemberInfoBindable, "Tarrowby.ClubsMemberInfoBindable")

}
