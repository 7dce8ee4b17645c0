/*
 * Guides the player out of a team, by way of naming a new leader if he is the last one. Setup
 * lists the candidates from the stored team and picks one of two contents: the choice of a leader
 * or the question whether to leave. A promotion only leads on to that question, which still has to
 * be answered. If the service refuses because the team would have no leader, the choice comes back
 * with admins included. Answers that show an earlier try went through are treated as success.
 */
#include "Game/Teams/Info/ClubLeaveBindable.h"

#include "Game/Configuration/ClubsConfig.h"
#include "Game/Player/User.h"
#include "Game/Teams/ClubsBindable.h"
#include "Game/Teams/ClubsNameUtil.h"
#include "Game/Teams/Widgets/ClubsWidgets.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"
#include "Foundation/Text.h"
#include "Hostside/Frames/Console.h"

namespace Tarrowby {

using namespace Norvex;
using ClubsSdk::UserRank;

void ClubLeaveBindable::OnCreated() {
    TeamSubPanel::OnCreated();
    leaveClubAction = GetComponent<LeaveClubAction>();
    // The action and the dropdown are used without a check and must exist. The buttons are
    // optional, and connect passes over those that aren't assigned.
    leaveClubAction->ActionCompleteCB.Add(Action(this, &ClubLeaveBindable::OnLeaveTeamCompleted));
    leaveClubAction->ActionFailCB.Add(Delegate(this, &ClubLeaveBindable::OnLeaveTeamFailed));
    memberDropdown->ValueChanged.Add(Delegate(this, &ClubLeaveBindable::MemberDropdownChanged));
    const auto connect = [](const Ref<Button> &button, const Action &call) {
        if (button)
            button->Clicked.Add(call);
    };
    connect(newOwnerConfirmLeaveButton, Action(this, &ClubLeaveBindable::OnButtonNewOwnerConfirmLeave));
    connect(yesLeaveButton, Action(this, &ClubLeaveBindable::OnButtonYesLeave));
    for (const Ref<Button> &button : {closeButton, xButton, noLeaveButton})
        connect(button, Action(this, &ClubLeaveBindable::OnButtonClose));
}

void ClubLeaveBindable::Unbind() {
    ShowLoadingIcon(false);
    TeamSubPanel::Unbind();
}

// --- Candidates for next leader ---

void ClubLeaveBindable::Setup(const Action &onCompleted, const Delegate<void(const std::exception_ptr &)> &onFailed) {
    OnShown();
    if (!Hub().TeamsState()->GetTeamInfo().HasClub())
        return onFailed(std::make_exception_ptr(Error("There is no team to leave")));
    ListCandidates(false);
    // A new leader is needed only if nobody else leads. An ordinary member sees the leader among
    // the others and goes straight to the question. So does a last leader who has only admins
    // beside him, because they aren't listed on this first pass.
    SwitchContent(!areOtherLeaders && !memberUsers.empty() ? Content::ownerContent : Content::leaveContent);
    onCompleted();
}

// Rebuilds both the candidates and areOtherLeaders from the stored team, leaving out the player
// himself. For a leader with one admin and two members, the list holds two entries without admins
// and three with them. Other leaders are never candidates.
void ClubLeaveBindable::ListCandidates(bool withAdmins) {
    areOtherLeaders = false;
    memberUsers.clear();
    const Teams::TeamInfo team = Hub().TeamsState()->GetTeamInfo();
    const std::string viewer = team.UserId();
    for (const auto &[id, entry] : team.Users()) {
        const Teams::TeamMemberUser member = team.GetTeamMemberUser(std::string(id));
        if (id == viewer)
            continue;
        if (member.Rank() == int32_t(UserRank::Leader))
            areOtherLeaders = true;
        else if (withAdmins || member.Rank() >= int32_t(UserRank::Member))
            memberUsers.emplace_back(id, member);
    }
}

void ClubLeaveBindable::SwitchContent(Content content) {
    if (content == Content::ownerContent) {
        std::vector<DropdownOption> options;
        // The options follow the order of memberUsers, so the index of an option is also the index
        // of its member. Filtering or sorting just one of them would promote the wrong person.
        for (const auto &[id, member] : memberUsers) {
            const Value *chosen = member.Data().Find(ClubsServiceWrapper::NameKey);
            std::string name(chosen && chosen->IsText() ? chosen->AsText() : "");
            // A name made of blanks alone is treated like a missing one.
            if (Trim(name).empty())
                name.clear();
            options.push_back({ClubsNameUtil::SetPlayerName(Hub().DummyText(), name, id), {}});
        }
        // The first candidate is preselected, matching the dropdown's value of 0 below; -1 means
        // that there is nobody to choose. The text has to be read from the options before they are
        // moved away.
        selectedMemberIndex = options.empty() ? -1 : 0;
        if (memberText)
            memberText->SetText(options.empty() ? "" : options.front().text);
        memberDropdown->SetOptions(std::move(options));
        // Index and text are already set above, so the change needn't be reported to
        // MemberDropdownChanged.
        memberDropdown->SetValueWithoutNotify(0);
    }
    leaveContent->SetActive(content == Content::leaveContent);
    ownerContent->SetActive(content == Content::ownerContent);
}

void ClubLeaveBindable::MemberDropdownChanged(int option) {
    const std::vector<DropdownOption> &options = memberDropdown->Options();
    // The cast turns a negative option into a huge number, which is refused as well.
    if (size_t(option) >= options.size())
        return;
    if (memberText)
        memberText->SetText(options[size_t(option)].text);
    selectedMemberIndex = option;
}

// --- Promoting the next leader ---

void ClubLeaveBindable::OnPromoteLeaderConfirmButton() {
    // With no selection, -1 becomes the largest size_t and the press has no effect.
    if (size_t(selectedMemberIndex) < memberUsers.size())
        OnRoleChange(memberUsers[size_t(selectedMemberIndex)].first, UserRank::Leader);
}

// Starts the promotion, with the loading icon in the second place of the list; leaving uses the
// first. Both outcomes hide the icon again.
void ClubLeaveBindable::OnRoleChange(const std::string &userId, UserRank rank) {
    if (Transform *place = LoadingPlace(1))
        ShowLoadingIcon(true, place);
    const auto answer = ServiceRef<ClubsServiceWrapper>()->UpdateUserRank(userId, rank);
    answer->Then(Action(this, &ClubLeaveBindable::OnPromoted));
    answer->Catch(Delegate(this, &ClubLeaveBindable::OnPromotionFailed));
}

void ClubLeaveBindable::OnPromoted() {
    SwitchContent(Content::leaveContent);
    ShowLoadingIcon(false);
}

void ClubLeaveBindable::OnPromotionFailed(const std::exception_ptr &error) {
    using enum ClubsSdk::SubtypeEnum;
    ShowLoadingIcon(false);
    const auto refusal = ClubsSdk::ClubException::In(error);
    // If the chosen member is gone and was the only candidate, nobody is left to promote and the
    // player can go on to leave. With two or more candidates the error is shown, and he can choose
    // another.
    const bool hasOnlyOneGone = refusal && refusal->Subtype() == MissingUserError && memberUsers.size() == 1;
    // An earlier promotion may have succeeded, although its answer was lost.
    const bool leadsAlready = refusal && refusal->Subtype() == ModificationOnSameOrHigherRankError;
    if (hasOnlyOneGone || leadsAlready)
        SwitchContent(Content::leaveContent);
    else
        Hub().ShowExceptionMessage(error, true);
}

// --- Leaving ---

void ClubLeaveBindable::OnButtonYesLeave() {
    // The visible icon also serves as the sign that a request is running, and further presses are
    // ignored meanwhile. Each answer must therefore hide it, or the button would stay dead.
    if (loadingIcon && loadingIcon->Host()->IsActiveInHierarchy())
        return;
    if (Transform *place = LoadingPlace(0))
        ShowLoadingIcon(true, place);
    leaveClubAction->OnStartButtonClicked();
}

// Also runs when a repeated try finds that the club no longer exists, so the counters are reset
// and the hub updated in that case too.
void ClubLeaveBindable::OnLeaveTeamCompleted() {
    const ClubsConfig &config = *Services::Config()->Get<ClubsConfig>();
    if (Teams *teams = Hub().TeamsState(); teams && config.resetFtueOnTeamLeave) {
        teams->SetFTUERequestTrackNumber(0);
        teams->SetFTUEProcessTrackNumber(0);
        teams->SetFTUESurfaceCount(0);
        teams->SetFTUELastShownTs(0);
    }
    ShowLoadingIcon(false);
    Hub().ReprocessClubUser();
    OnHidden();
}

void ClubLeaveBindable::OnLeaveTeamFailed(const std::exception_ptr &error) {
    using enum ClubsSdk::SubtypeEnum;
    ShowLoadingIcon(false);
    Console::Error(MessageOf(error));
    const auto refusal = ClubsSdk::ClubException::In(error);
    // An earlier try has succeeded, but its answer was lost.
    if (refusal && refusal->Subtype() == ClubNotFoundError)
        return OnLeaveTeamCompleted();
    // The team needs a new leader, and only admins are left to choose from.
    if (refusal && refusal->Subtype() == ClubWithoutLeaderError) {
        ListCandidates(true);
        // If even the admins give no candidate, there is nothing to choose and the general message
        // below is shown.
        if (!memberUsers.empty())
            return SwitchContent(Content::ownerContent);
    }
    Hub().CheckConnectionShowMessage(true);
}

void ClubLeaveBindable::OnButtonClose() {
    Hub().SetAnimatorTrigger("Leave_Hide");
    Hub().SetAnimatorTrigger("Info_Show");
    OnHidden();
}

// Gives null if the list is too short or the entry isn't set, and the callers then show no icon.
Transform *ClubLeaveBindable::LoadingPlace(size_t number) const {
    return number < loadingIconParent.size() ? loadingIconParent[number].Get() : nullptr;
}

void ClubLeaveBindable::ShowLoadingIcon(bool show, Transform *parent) {
    Hub().ShowLoadingIcon(loadingIcon.Get(), show, parent);
}

void ClubLeaveBindable::Describe(TypeDescription<ClubLeaveBindable> type) {
    using Self = ClubLeaveBindable;
    type.Base<TeamSubPanel>()
        .Fields<&Self::leaveContent, &Self::ownerContent, &Self::memberDropdown, &Self::memberText,
                &Self::newOwnerConfirmLeaveButton, &Self::closeButton, &Self::xButton, &Self::yesLeaveButton,
                &Self::noLeaveButton, &Self::loadingIcon, &Self::loadingIconParent>()
        .Methods<&Self::OnPromoteLeaderConfirmButton, &Self::OnButtonYesLeave, &Self::OnButtonClose>();
}
DESCRIBED_TYPE(ClubLeaveBindable, "Tarrowby.ClubLeaveBindable")

}
