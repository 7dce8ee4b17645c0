/*
 * Describes the club types to the JSON layer by pairing each field or enum value with its name in
 * a document. Types that extend another one name it with Base, so shared fields are listed once
 * and show up in each type built on them. Invites, requests and bans instead hold the club's
 * details as a nested object. The names are written out as strings, so renaming a C++ member
 * leaves the documents unchanged, while editing a string changes them.
 */
#include "ClubsSdk/Documents/Club.h"

#include "CommonSdk/Utils/JsonExtensions.h"

namespace Kelvane::ClubsSdk {

// The strings stand apart from the enumerators. A new enumerator needs its own pair here to have a
// name.
DESCRIBED_ENUM(Visibility, "Kelvane.ClubsSdk.Visibility", {"Private", Visibility::Private},
               {"Public", Visibility::Public})
DESCRIBED_ENUM(JoinPermissionType, "Kelvane.ClubsSdk.JoinPermissionType", {"Public", JoinPermissionType::Public},
               {"Protected", JoinPermissionType::Protected}, {"Private", JoinPermissionType::Private})
DESCRIBED_ENUM(Region, "Kelvane.ClubsSdk.Region", {"NotAssigned", Region::NotAssigned},
               {"NorthAmerica", Region::NorthAmerica}, {"SouthAmerica", Region::SouthAmerica},
               {"Europe", Region::Europe}, {"Africa", Region::Africa}, {"Asia", Region::Asia},
               {"Oceania", Region::Oceania})
DESCRIBED_ENUM(UserRank, "Kelvane.ClubsSdk.UserRank", {"Leader", UserRank::Leader},
               {"SuperAdmin", UserRank::SuperAdmin}, {"Admin", UserRank::Admin}, {"Member", UserRank::Member},
               {"NonMember", UserRank::NonMember}, {"Other", UserRank::Other})

void MemberUser::Describe(TypeDescription<MemberUser> type) {
    type.Field<&MemberUser::Rank>("rank").Field<&MemberUser::JoinedAt>("joinedAt").Field<&MemberUser::Data>("data");
}

void OperationDateData::Describe(TypeDescription<OperationDateData> type) {
    // The four dates are left out of the document when null, so an entry shows just the dates that
    // apply to it. Data has no such option.
    type.Field<&OperationDateData::RequestedAt>("requestedAt", CommonSdk::OmitNull())
        .Field<&OperationDateData::InvitedAt>("invitedAt", CommonSdk::OmitNull())
        .Field<&OperationDateData::BannedAt>("bannedAt", CommonSdk::OmitNull())
        .Field<&OperationDateData::BannedUntil>("bannedUntil", CommonSdk::OmitNull())
        .Field<&OperationDateData::Data>("data");
}

void ClubProfile::Describe(TypeDescription<ClubProfile> type) {
    // A field added here also reaches ClubAttributes, Club and ClubInfoAttributes, which build on
    // this description.
    type.Field<&ClubProfile::Name>("name")
        .Field<&ClubProfile::Image>("image")
        .Field<&ClubProfile::Motto>("motto")
        .Field<&ClubProfile::Description>("description")
        .Field<&ClubProfile::Visibility>("visibility")
        .Field<&ClubProfile::JoinPermission>("joinPermission")
        .Field<&ClubProfile::Language>("language")
        .Field<&ClubProfile::Country>("country")
        .Field<&ClubProfile::Region>("region")
        .Field<&ClubProfile::MaxCapacity>("maxCapacity")
        .Field<&ClubProfile::Metadata>("metadata");
}

void ClubAttributes::Describe(TypeDescription<ClubAttributes> type) {
    // The profile's fields stand beside these on the same level, not in an object of their own.
    type.Base<ClubProfile>()
        .Field<&ClubAttributes::Data>("data")
        .Field<&ClubAttributes::Users>("users")
        .Field<&ClubAttributes::Requests>("requests")
        .Field<&ClubAttributes::Invites>("invites")
        .Field<&ClubAttributes::Banned>("banned");
}

void ClubInfoAttributes::Describe(TypeDescription<ClubInfoAttributes> type) {
    // The short form of a club: the 11 profile fields plus the number of users, 12 in all, without
    // the member lists.
    type.Base<ClubProfile>().Field<&ClubInfoAttributes::NumUsers>("numUsers");
}

void Club::Describe(TypeDescription<Club> type) {
    // Bases add up: 11 fields from ClubProfile, 5 from ClubAttributes and 4 here give a club 20
    // fields on one level.
    type.Base<ClubAttributes>()
        .Field<&Club::Id>("id")
        .Field<&Club::CreatedBy>("createdBy")
        .Field<&Club::CreatedAt>("createdAt")
        .Field<&Club::UpdatedAt>("updatedAt");
}

void ClubInvite::Describe(TypeDescription<ClubInvite> type) {
    // The club's details sit under displayInfo, so their names can't clash with those of the
    // invite. ClubRequest and ClubBan follow the same shape and differ in the name of the date.
    type.Field<&ClubInvite::ClubInfoAttributes>("displayInfo")
        .Field<&ClubInvite::InvitedAt>("invitedAt")
        .Field<&ClubInvite::Data>("data");
}

void ClubRequest::Describe(TypeDescription<ClubRequest> type) {
    type.Field<&ClubRequest::ClubInfoAttributes>("displayInfo")
        .Field<&ClubRequest::RequestedAt>("requestedAt")
        .Field<&ClubRequest::Data>("data");
}

void ClubBan::Describe(TypeDescription<ClubBan> type) {
    type.Field<&ClubBan::ClubInfoAttributes>("displayInfo")
        .Field<&ClubBan::BannedAt>("bannedAt")
        .Field<&ClubBan::Data>("data");
}

void ClubUser::Describe(TypeDescription<ClubUser> type) {
    // These names start with a capital, unlike those of Club, and JSON names are case-sensitive.
    // GetUser doesn't read the service's answer into this type directly; ClubBuilder makes it from
    // a GetUserResponse.
    type.Field<&ClubUser::UserId>("UserId")
        .Field<&ClubUser::CurrentClub>("CurrentClub")
        .Field<&ClubUser::Invites>("Invites")
        .Field<&ClubUser::Requests>("Requests")
        .Field<&ClubUser::Bans>("Bans");
}

void ClubInfo::Describe(TypeDescription<ClubInfo> type) {
    // Id is capitalised here but lower-case in Club, so the two aren't interchangeable.
    type.Field<&ClubInfo::Id>("Id").Field<&ClubInfo::InfoAttributes>("InfoAttributes");
}

// A link is described as an object with one field, not as a bare string.
void ClubSearchLink::Describe(TypeDescription<ClubSearchLink> type) { type.Field<&ClubSearchLink::Link>("Link"); }

void ClubSearchPaginationLinks::Describe(TypeDescription<ClubSearchPaginationLinks> type) {
    type.Field<&ClubSearchPaginationLinks::Self>("self")
        .Field<&ClubSearchPaginationLinks::Next>("next")
        .Field<&ClubSearchPaginationLinks::Prev>("prev")
        .Field<&ClubSearchPaginationLinks::First>("first")
        .Field<&ClubSearchPaginationLinks::Last>("last");
}

void ClubSearchResult::Describe(TypeDescription<ClubSearchResult> type) {
    // FetchClubs gets this from ClubBuilder, which makes it from the service's FetchClubsResponse.
    type.Field<&ClubSearchResult::Links>("links")
        .Field<&ClubSearchResult::TotalResult>("totalResult")
        .Field<&ClubSearchResult::Clubs>("clubs");
}

}
