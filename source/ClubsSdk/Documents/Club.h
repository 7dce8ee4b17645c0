#pragma once

#include "Foundation/Types.h"
#include "Foundation/Value.h"

#include <map>
#include <optional>

// Clubs, and the player's place among them, as the game sees them. Times are in the units of the service. Values that
// it leaves out are an empty text or map, or a null Dictionary.
namespace Kelvane::ClubsSdk {

enum class Visibility : int32_t { Private, Public };
enum class JoinPermissionType : int32_t { Public, Protected, Private };
enum class Region : int32_t { NotAssigned, NorthAmerica, SouthAmerica, Europe, Africa, Asia, Oceania };
// A lower number is a higher rank.
enum class UserRank : int32_t { Leader, SuperAdmin, Admin, Member, NonMember, Other };

// A map whose keys are the ids of players or clubs.
template <typename T>
using ById = std::map<std::string, T>;
using TextMap = std::map<std::string, std::string>;

struct MemberUser {
    UserRank Rank{};
    int64_t JoinedAt = 0;
    // Values that the member's game has set with UpdateUserData, such as their level.
    Dictionary Data = nullptr;

    static void Describe(TypeDescription<MemberUser> type);
};

// A player's request to join a club, invitation to it, or ban from it.
struct OperationDateData {
    std::optional<int64_t> RequestedAt;
    std::optional<int64_t> InvitedAt;
    std::optional<int64_t> BannedAt;
    std::optional<int64_t> BannedUntil;
    TextMap Data;

    static void Describe(TypeDescription<OperationDateData> type);
};

// What a club says of itself to everybody.
struct ClubProfile {
    std::string Name;
    std::string Image;
    std::string Motto;
    std::string Description;
    ClubsSdk::Visibility Visibility{};
    JoinPermissionType JoinPermission{};
    std::string Language;
    std::string Country;
    ClubsSdk::Region Region{};
    int32_t MaxCapacity = 0;
    // The values by which the club can be searched.
    Dictionary Metadata = nullptr;

    static void Describe(TypeDescription<ClubProfile> type);
};

// The whole content of a club, and what a new one is made of.
struct ClubAttributes : ClubProfile {
    Value Data;
    ById<MemberUser> Users;
    ById<OperationDateData> Requests;
    ById<OperationDateData> Invites;
    ById<OperationDateData> Banned;

    static void Describe(TypeDescription<ClubAttributes> type);
};

// The short form of a club in lists.
struct ClubInfoAttributes : ClubProfile {
    int32_t NumUsers = 0;

    static void Describe(TypeDescription<ClubInfoAttributes> type);
};

struct Club : ClubAttributes {
    std::string Id;
    std::string CreatedBy;
    int64_t CreatedAt = 0;
    int64_t UpdatedAt = 0;

    static void Describe(TypeDescription<Club> type);
};

struct ClubInvite {
    ClubsSdk::ClubInfoAttributes ClubInfoAttributes;
    int64_t InvitedAt = 0;
    Dictionary Data = nullptr;

    static void Describe(TypeDescription<ClubInvite> type);
};

struct ClubRequest {
    ClubsSdk::ClubInfoAttributes ClubInfoAttributes;
    int64_t RequestedAt = 0;
    Dictionary Data = nullptr;

    static void Describe(TypeDescription<ClubRequest> type);
};

struct ClubBan {
    ClubsSdk::ClubInfoAttributes ClubInfoAttributes;
    int64_t BannedAt = 0;
    Dictionary Data = nullptr;

    static void Describe(TypeDescription<ClubBan> type);
};

struct ClubUser {
    std::string UserId;
    std::optional<Club> CurrentClub;
    ById<ClubInvite> Invites;
    ById<ClubRequest> Requests;
    ById<ClubBan> Bans;

    static void Describe(TypeDescription<ClubUser> type);
};

struct ClubInfo {
    std::string Id;
    ClubInfoAttributes InfoAttributes;

    static void Describe(TypeDescription<ClubInfo> type);
};

// The URL of a page of results; empty if there is no such page.
struct ClubSearchLink {
    std::string Link;

    static void Describe(TypeDescription<ClubSearchLink> type);
};

struct ClubSearchPaginationLinks {
    ClubSearchLink Self;
    ClubSearchLink Next;
    ClubSearchLink Prev;
    ClubSearchLink First;
    ClubSearchLink Last;

    static void Describe(TypeDescription<ClubSearchPaginationLinks> type);
};

struct ClubSearchResult {
    ClubSearchPaginationLinks Links;
    int32_t TotalResult = 0;
    std::vector<ClubInfo> Clubs;

    static void Describe(TypeDescription<ClubSearchResult> type);
};

struct ClubEventArgs {
    Value Data;
};

}
