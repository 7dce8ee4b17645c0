/*
 * Fills one row of the member list from a stored record and keeps the level, medals, rank and id
 * that other panels read back from the row. Initialize has to come first, because a click goes to
 * the panel that was handed over there. UpdateRole can run again on its own later, as it touches
 * just the rank and its label.
 */
#include "Game/Teams/Info/ClubMember.h"

#include "Game/Profile/PlayerIconComponent.h"
#include "Game/Teams/ClubsBindable.h"
#include "Game/Teams/Info/ClubInfoBindable.h"

#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"

namespace Tarrowby {

// A value that Lenient can't deliver counts as 0, so a row can be built from an incomplete record.
int32_t MemberNumber(const Teams::TeamMemberUser &member, std::string_view key) {
    return Lenient<int32_t>(member.Data(), key).value_or(0);
}

void ClubMember::Initialize(const Teams::TeamMemberUser &member, ClubInfoBindable &panel, const std::string &id,
                            int32_t position) {
    playerIcon->SetupWithPlayerId(id);
    playerName->SetupWithPlayerId(id);
    index = position;
    userID = id;
    unlockedLevel = MemberNumber(member, ClubsServiceWrapper::UnlockedLevelKey);
    goldMedals = MemberNumber(member, ClubsServiceWrapper::GoldMedalsKey);
    clubInfoBindable = &panel;
    levelText->SetText(ToText(unlockedLevel));
    // Positions count from 0 but the list shows places from 1: position 0 reads "1", while a click
    // still reports 0.
    rankText->SetText(ToText(position + 1));
    UpdateRole(ClubsSdk::UserRank(member.Rank()));
}

void ClubMember::UpdateRole(ClubsSdk::UserRank rank) {
    clubRank = rank;
    const bool isLeader = rank == ClubsSdk::UserRank::Leader;
    roleText->SetText(isLeader ? Norvex::Services::Translation()->Translate("clubs_leader_key") : "");
    // Shows this line only for the leader, since an empty line would push the name up.
    roleText->Host()->SetActive(isLeader);
}

// Call this after Initialize, which would otherwise tie the icon and the name to the player id
// again.
void ClubMember::LocalPlayerSetup() {
    memberBgImg->SetEnabled(false);
    memberMeBgImg->SetEnabled(true);
    playerIcon->SetupWithLocalPlayer();
    playerName->SetupWithLocalPlayer();
}

void ClubMember::OnClicked() {
    clubInfoBindable->OnClubMemberClicked(index);
    ClubsBindable::OnAdHocButtonClickedForTracking(*Button());
}

void ClubMember::Describe(TypeDescription<ClubMember> type) {
    type.Base<Component>()
        .Fields<&ClubMember::playerIcon, &ClubMember::playerName, &ClubMember::nameText, &ClubMember::rankText,
                &ClubMember::levelText, &ClubMember::roleText, &ClubMember::memberBgImg, &ClubMember::memberMeBgImg>()
        .Methods<&ClubMember::OnClicked>();
}
DESCRIBED_TYPE(ClubMember, "Tarrowby.ClubMember")

}
