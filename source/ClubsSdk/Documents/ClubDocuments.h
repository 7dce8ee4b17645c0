#pragma once

#include "ClubsSdk/Documents/Club.h"
#include "ClubsSdk/Documents/JsonApi.h"

// Clubs and users as the service sends them, and the game's records made of them.
namespace Kelvane::ClubsSdk {

struct ClubIdentifier {
    std::string Id;
    std::string Type;

    static void Describe(TypeDescription<ClubIdentifier> type);
};

struct ClubMeta {
    std::string CreatedBy;
    int64_t CreatedAt = 0;
    int64_t UpdatedAt = 0;
    std::optional<std::string> Etag;

    static void Describe(TypeDescription<ClubMeta> type);
};

struct ClubRelationShipData {
    SelfLink Club;
    std::optional<ClubIdentifier> Data;

    static void Describe(TypeDescription<ClubRelationShipData> type);
};

struct ClubResource {
    std::string Type;
    std::string Id;
    std::optional<ClubMeta> Meta;
    std::optional<ClubRelationShipData> RelationShips;
    std::optional<ClubIdentifier> Data;

    static void Describe(TypeDescription<ClubResource> type);
};

// A resource of the type "club".
struct ClubData : ClubResource {
    std::optional<ClubAttributes> Attributes;

    static void Describe(TypeDescription<ClubData> type);
};

// A resource of the type "clubRef": the club of one of the user's invitations, requests or bans.
struct ClubRefData : ClubResource {
    std::optional<ClubInfoAttributes> Attributes;

    static void Describe(TypeDescription<ClubRefData> type);
};

using CreateClubResponse = LinkedDocument<ClubData>;
using ClubPatchResponse = CreateClubResponse;

struct ClubLinksContainer {
    SelfLink Links;

    static void Describe(TypeDescription<ClubLinksContainer> type);
};

struct ClubRelationShips {
    ClubLinksContainer Club;

    static void Describe(TypeDescription<ClubRelationShips> type);
};

struct FetchedClubData {
    std::string Type;
    std::string Id;
    ClubInfoAttributes InfoAttributes;
    ClubRelationShips Relationships;

    static void Describe(TypeDescription<FetchedClubData> type);
};

struct FetchClubsResponse {
    PaginationLinks Links;
    // A dictionary with the key "totalResult".
    Dictionary Meta = nullptr;
    std::vector<FetchedClubData> Data;

    static void Describe(TypeDescription<FetchClubsResponse> type);
};

using BasicClubData = LinkedDocument<ClubIdentifier>;

struct UserRelationships {
    BasicClubData Club;

    static void Describe(TypeDescription<UserRelationships> type);
};

struct UserAttributes {
    std::optional<ById<int64_t>> Bans;
    std::optional<ById<ClubInvite>> Invites;
    std::optional<ById<ClubRequest>> Requests;

    static void Describe(TypeDescription<UserAttributes> type);
};

struct UserData {
    std::string Id;
    std::string Type;
    UserRelationships Relationships;
    std::optional<UserAttributes> Attributes;

    static void Describe(TypeDescription<UserData> type);
};

struct GetUserResponse {
    SelfLink Links;
    UserData Data;
    List Included = nullptr;

    // Returns the user's club, which is the last one in Included; nullopt if there is none. Throws a FormatError for a
    // resource without a type.
    std::optional<ClubData> CurrentClub() const;
    static void Describe(TypeDescription<GetUserResponse> type);
};

struct ClubInfoUser {
    std::string Rank;
    int64_t JoinedAt = 0;
    Dictionary Data = nullptr;

    ClubInfoUser() = default;
    ClubInfoUser(std::string_view displayName, std::string rank, int64_t joinedAt);
    static void Describe(TypeDescription<ClubInfoUser> type);
};

// The attributes as they are sent, with each enumerator as its name.
struct ClubAttributesString : ClubAttributes {
    std::string Visibility;
    std::string JoinPermission;
    std::string Region;

    static void Describe(TypeDescription<ClubAttributesString> type);
};

struct ClubPost : IJsonApiData<ClubAttributesString> {
    // Leaves out the capacity, which the service sets.
    explicit ClubPost(const ClubAttributes &args);
    static void Describe(TypeDescription<ClubPost> type) { type.Base<IJsonApiData>(); }
};

struct ClubGet : IJsonApiData<ClubAttributes> {
    ClubGet() : IJsonApiData{"club", "clubId"} {}
    static void Describe(TypeDescription<ClubGet> type) { type.Base<IJsonApiData>(); }
};

struct UserGet : IJsonApiData<ClubUser> {
    UserGet() : IJsonApiData{"user"} {}
    static void Describe(TypeDescription<UserGet> type) { type.Base<IJsonApiData>(); }
};

using ClubPostApi = IJsonApi<ClubPost>;
using ClubGetApi = IJsonApi<ClubGet>;
using ClubUserApi = IJsonApi<UserGet>;

// Makes the game's records from the service's documents. A document that lacks a necessary value throws a FormatError.
namespace ClubBuilder {
Club CreateClub(const ClubData &resource);
// Leaves out invitations, requests and bans whose club is missing in document.Included.
ClubUser CreateUser(const GetUserResponse &document);
ClubSearchResult CreateSearchResult(const FetchClubsResponse &document);
}

}
