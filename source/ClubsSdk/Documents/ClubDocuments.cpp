/*
 * Binds the members of the club and user documents to their JSON keys, and turns documents that
 * have been read into the records the game works with. A user document keeps invitations, requests
 * and bans in maps by club id, while the clubs themselves stand in a separate list of mixed
 * resources. CreateUser therefore picks the resources out of that list by type and joins them to
 * the maps by id. Values that a record cannot do without go through Needed, which throws a
 * FormatError when they are absent. In the other direction, ClubPost builds the resource sent for
 * a club from the game's attributes.
 */
#include "ClubsSdk/Documents/ClubDocuments.h"

#include "Foundation/Format.h"
#include "Foundation/Lenient.h"

namespace Kelvane::ClubsSdk {

// Returns a reference into the optional itself, so the document has to outlive whatever is bound
// to the result. The key serves only for the message of the error.
template <typename T>
static const T &Needed(const std::optional<T> &member, std::string_view key) {
    if (!member)
        throw FormatError(Format("The document lacks \"{0}\"", key));
    return *member;
}

// Reads the resources of one type out of the untyped list, in the order of the document. Resources
// of other types are passed over, but one whose type is absent or no text throws, even if it is
// not of the wanted kind.
template <typename Resource>
static std::vector<Resource> IncludedOfType(const GetUserResponse &document, std::string_view wanted) {
    std::vector<Resource> resources;
    // A null Included counts as an empty list, so a document without it yields no resources
    // instead of an error.
    for (const Value &each : document.Included ? document.Included : List()) {
        const Value *type = each.IsDictionary() ? each.AsDictionary().Find("type") : nullptr;
        if (!type || !type->IsText())
            throw FormatError("An included resource lacks its type");
        // The new element is appended first and then filled in place from the tree.
        if (type->AsText() == wanted)
            CommonSdk::PopulateFromTree(each, resources.emplace_back());
    }
    return resources;
}

// Copies the entries whose club is among the references and gives each copy the club's public
// profile. With entries for "a" and "b" but a reference to "a" alone, the result holds just "a". A
// reference without attributes still keeps its entry, with a default ClubInfoAttributes. If two
// references share an id, the first one counts.
template <typename Entry>
static ById<Entry> WithTheirClubs(const ById<Entry> &entries, const std::vector<ClubRefData> &references) {
    ById<Entry> joined;
    for (const auto &[clubId, entry] : entries)
        if (const auto found = std::ranges::find(references, clubId, &ClubRefData::Id); found != references.end())
            (joined[clubId] = entry).ClubInfoAttributes = found->Attributes.value_or(ClubInfoAttributes());
    return joined;
}

std::optional<ClubData> GetUserResponse::CurrentClub() const {
    const std::vector<ClubData> clubs = IncludedOfType<ClubData>(*this, "club");
    // The club is copied out, since the vector ends with this function.
    return clubs.empty() ? std::nullopt : std::optional(clubs.back());
}

// Attributes are required, but meta is not: without it the club has an empty CreatedBy and zero
// for both times.
Club ClubBuilder::CreateClub(const ClubData &resource) {
    const ClubMeta meta = resource.Meta.value_or(ClubMeta());
    // The values follow the order of declaration in Club, with the ClubAttributes base first.
    // Reordering the members there would shift them here; the two times, being of the same type,
    // could change places unnoticed by the compiler.
    return {Needed(resource.Attributes, "attributes"), resource.Id, meta.CreatedBy, meta.CreatedAt, meta.UpdatedAt};
}

ClubUser ClubBuilder::CreateUser(const GetUserResponse &document) {
    // This reference and the maps taken from it below point into the document; nothing is copied
    // until the joins.
    const UserAttributes &attributes = Needed(document.Data.Attributes, "attributes");
    const std::vector<ClubRefData> references = IncludedOfType<ClubRefData>(document, "clubRef");
    ById<ClubBan> bans;
    // Bans arrive as a bare time for each club id, unlike invitations and requests, which arrive
    // as records. Wrapping each time in a ClubBan lets the same join serve all three. An empty map
    // is accepted here, an absent one throws.
    for (const auto &[clubId, bannedAt] : Needed(attributes.Bans, "bans"))
        bans[clubId].BannedAt = bannedAt;

    ClubUser user{.UserId = document.Data.Id};
    // A player without a club is a normal case and leaves CurrentClub empty. A club that is
    // present but has no attributes makes CreateClub throw, and the whole user with it.
    if (const std::optional<ClubData> club = document.CurrentClub())
        user.CurrentClub = CreateClub(*club);
    user.Invites = WithTheirClubs(Needed(attributes.Invites, "invites"), references);
    user.Requests = WithTheirClubs(Needed(attributes.Requests, "requests"), references);
    user.Bans = WithTheirClubs(bans, references);
    return user;
}

ClubSearchResult ClubBuilder::CreateSearchResult(const FetchClubsResponse &document) {
    const PaginationLinks &links = document.Links;
    // Each URL is wrapped in its own ClubSearchLink, in the order in which
    // ClubSearchPaginationLinks declares them. The total comes from the document's meta, not from
    // counting Data, so it need not equal the size of Clubs.
    ClubSearchResult result{{{links.Self}, {links.Next}, {links.Prev}, {links.First}, {links.Last}},
                            Needed(Lenient<int32_t>(document.Meta, "totalResult"), "totalResult")};
    // With a total of 0 or less, Clubs stays empty whatever Data holds.
    if (result.TotalResult > 0)
        for (const FetchedClubData &club : document.Data)
            result.Clubs.push_back({club.Id, club.InfoAttributes});
    return result;
}

// The three names fill the text members of ClubAttributesString, which hide the enum members of
// the same names in the copied base.
ClubPost::ClubPost(const ClubAttributes &args)
    : IJsonApiData{
          "club", "clubId", {args, NameOf(args.Visibility), NameOf(args.JoinPermission), NameOf(args.Region)}} {
    // Overwrites the value copied from args, so a capacity of 50 there becomes 0 here; args itself
    // is unchanged.
    Attributes.MaxCapacity = 0;
}

// Nests the name two levels deep: for "Ann", Data is {"displayName": {"name": "Ann"}}.
ClubInfoUser::ClubInfoUser(std::string_view displayName, std::string rank, int64_t joinedAt)
    : Rank(std::move(rank)), JoinedAt(joinedAt), Data{{"displayName", Dictionary{{"name", displayName}}}} {}

void ClubIdentifier::Describe(TypeDescription<ClubIdentifier> type) {
    type.Field<&ClubIdentifier::Id>("id").Field<&ClubIdentifier::Type>("type");
}

void ClubMeta::Describe(TypeDescription<ClubMeta> type) {
    // "Etag" begins with a capital, unlike the other keys.
    type.Field<&ClubMeta::CreatedBy>("createdBy")
        .Field<&ClubMeta::CreatedAt>("createdAt")
        .Field<&ClubMeta::UpdatedAt>("updatedAt")
        .Field<&ClubMeta::Etag>("Etag");
}

void ClubRelationShipData::Describe(TypeDescription<ClubRelationShipData> type) {
    // The member Club is bound to "links", not to a key of its own name.
    type.Field<&ClubRelationShipData::Club>("links").Field<&ClubRelationShipData::Data>("data", CommonSdk::OmitNull());
}

void ClubResource::Describe(TypeDescription<ClubResource> type) {
    type.Field<&ClubResource::Type>("type")
        .Field<&ClubResource::Id>("id")
        .Field<&ClubResource::Meta>("meta", CommonSdk::OmitNull())
        .Field<&ClubResource::RelationShips>("relationships", CommonSdk::OmitNull())
        .Field<&ClubResource::Data>("data", CommonSdk::OmitNull());
}

void ClubData::Describe(TypeDescription<ClubData> type) {
    type.Base<ClubResource>().Field<&ClubData::Attributes>("attributes", CommonSdk::OmitNull());
}

void ClubRefData::Describe(TypeDescription<ClubRefData> type) {
    type.Base<ClubResource>().Field<&ClubRefData::Attributes>("attributes", CommonSdk::OmitNull());
}

void ClubLinksContainer::Describe(TypeDescription<ClubLinksContainer> type) {
    type.Field<&ClubLinksContainer::Links>("links");
}

void ClubRelationShips::Describe(TypeDescription<ClubRelationShips> type) {
    type.Field<&ClubRelationShips::Club>("club");
}

void FetchedClubData::Describe(TypeDescription<FetchedClubData> type) {
    // InfoAttributes is bound to "attributes" and, unlike the attributes of ClubData and
    // ClubRefData, is not optional.
    type.Field<&FetchedClubData::Type>("type")
        .Field<&FetchedClubData::Id>("id")
        .Field<&FetchedClubData::InfoAttributes>("attributes")
        .Field<&FetchedClubData::Relationships>("relationships");
}

void FetchClubsResponse::Describe(TypeDescription<FetchClubsResponse> type) {
    type.Field<&FetchClubsResponse::Links>("links")
        .Field<&FetchClubsResponse::Meta>("meta")
        .Field<&FetchClubsResponse::Data>("data");
}

void UserRelationships::Describe(TypeDescription<UserRelationships> type) {
    type.Field<&UserRelationships::Club>("club");
}

void UserAttributes::Describe(TypeDescription<UserAttributes> type) {
    // The maps are optional so that CreateUser can tell an absent map, which it refuses, from an
    // empty one.
    type.Field<&UserAttributes::Bans>("bans", CommonSdk::OmitNull())
        .Field<&UserAttributes::Invites>("invites", CommonSdk::OmitNull())
        .Field<&UserAttributes::Requests>("requests", CommonSdk::OmitNull());
}

void UserData::Describe(TypeDescription<UserData> type) {
    type.Field<&UserData::Id>("id")
        .Field<&UserData::Type>("type")
        .Field<&UserData::Relationships>("relationships")
        .Field<&UserData::Attributes>("attributes", CommonSdk::OmitNull());
}

void GetUserResponse::Describe(TypeDescription<GetUserResponse> type) {
    // Included stays an untyped list because its resources differ in type; IncludedOfType converts
    // them when they are needed.
    type.Field<&GetUserResponse::Links>("links")
        .Field<&GetUserResponse::Data>("data")
        .Field<&GetUserResponse::Included>("included");
}

void ClubInfoUser::Describe(TypeDescription<ClubInfoUser> type) {
    type.Field<&ClubInfoUser::Rank>("rank")
        .Field<&ClubInfoUser::JoinedAt>("joinedAt")
        .Field<&ClubInfoUser::Data>("data");
}

void ClubAttributesString::Describe(TypeDescription<ClubAttributesString> type) {
    // These keys are bound to the text members declared in this struct, not to the enum members
    // that they hide in ClubProfile.
    type.Base<ClubAttributes>()
        .Field<&ClubAttributesString::Visibility>("visibility")
        .Field<&ClubAttributesString::JoinPermission>("joinPermission")
        .Field<&ClubAttributesString::Region>("region");
}

}
