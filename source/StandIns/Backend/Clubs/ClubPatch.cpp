/*
 * Carries out one player's operations on a club's attributes, a tree of dictionaries shared with
 * the caller, so an accepted step shows there at once. Found fills a fresh tree, while Apply sends
 * each operation by its verb and path to a method that checks the rules and edits the tree. Both
 * end in Finish, which settles the lists against each other and checks the club as a whole.
 * Nothing is rolled back here: after a refusal the tree keeps the earlier steps, so a caller must
 * store it only if no exception came.
 */
#include "StandIns/Backend/Clubs/ClubPatch.h"

#include "StandIns/Backend/Clubs/ClubDocuments.h"
#include "StandIns/Backend/Clubs/ClubRefusal.h"
#include "StandIns/Backend/Clubs/Clubs.h"
#include "StandIns/Backend/Protocol/Trees.h"

#include "Foundation/Conversion.h"
#include "Foundation/Json.h"

namespace StandIns {

using ClubDocuments::OrEmpty;

namespace {

// The order must be that of Rank, since an index found here is cast to it. A text that is not in
// the table gives 4, which is NonMember.
constexpr std::string_view rankNames[] = {"Leader", "SuperAdmin", "Admin", "Member"};

struct TextAttribute {
    std::string_view key;
    // The allowed texts, of which a new club gets the first. If there are none, any text is allowed.
    std::vector<std::string_view> choices;
};

// Serves three methods: NewAttributes takes the defaults from it, Found the wishes it looks for,
// and SetAttribute what a patch may change. maxCapacity is not in it, so clients cannot set that.
const TextAttribute textAttributes[] = {
    {"name"},
    {"image"},
    {"motto"},
    {"description"},
    {"visibility", {"Public", "Private"}},
    {"joinPermission", {"Public", "Protected", "Private"}},
    {"language"},
    {"country"},
    {"region", {"NotAssigned", "NorthAmerica", "SouthAmerica", "Europe", "Africa", "Asia", "Oceania"}},
};

// Makes the entry of a request, an invitation or a ban: its time, and its data as texts.
Dictionary DatedEntry(std::string_view timeKey, int64_t time, const Dictionary &value) {
    const Dictionary texts;
    for (const auto &[key, item] : OrEmpty(ValueAt(value, "data")))
        texts.Set(key, item.IsText() ? item : Value(Json::Stringify(item)));
    return {{timeKey, time}, {"data", texts}};
}

// Sets or removes the value at a path below `owner`. The steps are the path's keys, of which the first is "data".
// Missing dictionaries on the way are created.
void ChangeFreeData(Dictionary owner, std::span<const std::string> steps, std::string_view verb, const Value &value) {
    // The count includes "data" itself, so at most seven keys may follow it. This bounds the
    // nesting that one path can create.
    constexpr size_t mostSteps = 8;
    RefuseIf(steps.size() > mostSteps, ClubRules::BadRequest, "The path is too long");
    // Walks to the dictionary that holds the last key. For data, a, b it passes data and a, then
    // sets or removes b. Callers pass at least two steps; with none, size() - 1 would wrap around.
    for (const std::string &step : steps.first(steps.size() - 1)) {
        owner.Set(step, OrEmpty(ValueAt(owner, step)));
        owner = owner[step].AsDictionary();
    }
    if (verb == "Remove")
        owner.Remove(steps.back());
    else
        owner.Set(steps.back(), value);
}

}

Dictionary ClubPatch::NewAttributes() {
    const Dictionary attributes{{"maxCapacity", Clubs::Capacity}};
    for (const auto &[key, choices] : textAttributes)
        attributes.Set(key, choices.empty() ? "" : choices.front());
    for (const std::string_view key : {"data", "metadata", "users", "requests", "invites", "banned"})
        attributes.Set(key, Dictionary());
    return attributes;
}

// The rank is read from the members before any change, so attributes and player must be declared
// ahead of it. It takes this->player because the parameter of that name has been moved from.
ClubPatch::ClubPatch(Dictionary attributes, std::string player, int64_t now, bool isGuarded)
    : attributes(std::move(attributes)), player(std::move(player)), now(now), isGuarded(isGuarded),
      rank(RankOf(this->player)) {}

void ClubPatch::Found(const Dictionary &wanted) {
    // Joins while joinPermission still has its default "Public". After the wishes below, a club
    // founded as "Private" would refuse its own founder.
    Join(player, Dictionary());
    // SetRank would refuse this, since the founder was no member when the constructor read the
    // rank.
    Member(player).Set("rank", "Leader");
    for (const TextAttribute &attribute : textAttributes)
        if (const Value value = ValueAt(wanted, attribute.key); !value.IsNull())
            SetAttribute(attribute.key, value);
    // A founder may choose any keys, while a patch can only replace the values of existing ones.
    for (const auto &[key, value] : OrEmpty(ValueAt(wanted, "metadata")))
        SetMetadata(key, value);
    attributes.Set("data", OrEmpty(ValueAt(wanted, "data")));
    Finish();
}

void ClubPatch::Apply(const List &operations) {
    RefuseIf(!operations || operations.IsEmpty(), ClubRules::BadRequest, "There is no operation");
    // Rules for the club as a whole wait for Finish, so a leader may leave first and name a
    // successor in a later operation of the same list.
    for (const Value &each : operations) {
        const Dictionary operation = OrEmpty(each);
        // "/users/7" becomes the steps users and 7, and "/" becomes no steps at all.
        Apply(RequiredText(operation, "operation"), SplitNonEmpty(RequiredText(operation, "path"), "/"),
              ValueAt(operation, "value"));
    }
    Finish();
}

// The paths handled above RequireRank have checks of their own for what the player may do.
// Whatever gets past it edits the club itself.
void ClubPatch::Apply(std::string_view verb, const Steps &path, const Value &value) {
    struct Membership {
        std::string_view list;
        void (ClubPatch::*add)(const std::string &id, const Dictionary &value);
        void (ClubPatch::*remove)(const std::string &id, const Dictionary &value);
    };
    static constexpr Membership memberships[] = {{"users", &ClubPatch::Join, &ClubPatch::Remove},
                                                 {"requests", &ClubPatch::Request, &ClubPatch::DropRequest},
                                                 {"invites", &ClubPatch::Invite, &ClubPatch::DropInvite},
                                                 {"banned", &ClubPatch::Ban, &ClubPatch::Unban}};

    RefuseIf(verb != "Add" && verb != "Replace" && verb != "Remove", ClubRules::BadRequest,
             "There is no such operation");
    if (path.empty())
        return ReplaceData(value);
    for (const auto &[list, add, remove] : memberships)
        if (path.size() == 2 && path[0] == list && verb != "Replace")
            return (this->*(verb == "Add" ? add : remove))(path[1], OrEmpty(value));
    if (path.size() == 3 && path[0] == "users" && path[2] == "rank" && verb == "Replace")
        return SetRank(path[1], value.AsText());
    // Cuts off users and the id, so for users/7/data/color the steps are data and color. The path
    // users/7/data alone does not get in here and is refused below.
    if (path.size() > 3 && path[0] == "users" && path[2] == "data") {
        RequireSelf(path[1]);
        return ChangeFreeData(Member(player), std::span(path).subspan(2), verb, value);
    }

    RequireRank(Rank::SuperAdmin);
    if (path.size() > 1 && path[0] == "data") {
        // Clubs::Patch has compared the tag already. What counts here is that one was sent.
        RefuseIf(!isGuarded, ClubRules::TagMismatch, "A change of the club's data needs its entity tag");
        return ChangeFreeData(attributes, path, verb, value);
    }
    if (path.size() == 2 && path[0] == "metadata" && verb == "Replace") {
        RefuseIf(!Entries("metadata").Has(path[1]), ClubRules::MissingMetadata, "The club has no such metadata");
        return SetMetadata(path[1], value);
    }
    RefuseIf(path.size() != 1 || verb != "Replace", ClubRules::BadRequest, "There is no such operation");
    SetAttribute(path[0], value);
}

// Ban only adds an entry; the first loop here takes banned players out of the members. That must
// precede the check for a leader, which counts just those who stay.
void ClubPatch::Finish() {
    const Dictionary users = Entries("users");
    for (const auto &[id, ban] : Entries("banned"))
        users.Remove(id);
    for (const std::string_view settled : {"users", "banned"})
        for (const auto &[id, entry] : Entries(settled)) {
            Entries("requests").Remove(id);
            Entries("invites").Remove(id);
        }
    // A club whose last member has left passes without a leader. Clubs::Store then deletes it.
    bool isLed = users.IsEmpty();
    for (const auto &[id, member] : users)
        isLed |= RankOf(id) == Rank::Leader;
    RefuseIf(!isLed, ClubRules::WithoutLeader, "The club needs a leader");
    RefuseIf(Trim(attributes["name"].AsText()).empty(), ClubRules::BadRequest, "The club needs a name");
}

// --- Members ---

void ClubPatch::Join(const std::string &id, const Dictionary &value) {
    RequireSelf(id);
    RefuseIf(Entries("users").Has(id), ClubRules::AlreadyMember, "The player is a member already");
    RefuseIf(Entries("banned").Has(id), ClubRules::BannedJoins, "The player is banned from this club");
    // A request alone does not let a player in. To accept one, an admin sends an invitation, with
    // which the player may then join a protected or private club.
    RefuseIf(!Admits("Public") && !Entries("invites").Has(id), ClubRules::NotPublic, "The club is not open to all");
    RefuseIf(Entries("users").Count() >= Clubs::Capacity, ClubRules::ClubFull, "The club is full");
    Entries("users").Set(id,
                         Dictionary{{"rank", "Member"}, {"joinedAt", now}, {"data", OrEmpty(ValueAt(value, "data"))}});
}

void ClubPatch::Remove(const std::string &id, const Dictionary &) {
    Member(id);
    if (id != player) {
        RefuseIf(rank > Rank::Admin, ClubRules::RemovesAnotherUser, "The player may not remove others");
        RequireBelow(id);
    }
    Entries("users").Remove(id);
}

void ClubPatch::Request(const std::string &id, const Dictionary &value) {
    RequireSelf(id);
    RefuseIf(Entries("users").Has(id), ClubRules::AlreadyMember, "The player is a member already");
    RefuseIf(Entries("banned").Has(id), ClubRules::BannedRequests, "The player is banned from this club");
    // A public club is joined directly and a private one only by invitation, so just "Protected"
    // takes requests.
    RefuseIf(!Admits("Protected"), ClubRules::NotProtected, "The club takes no requests");
    RefuseIf(Entries("requests").Has(id), ClubRules::AlreadyRequested, "The player has asked already");
    Entries("requests").Set(id, DatedEntry("requestedAt", now, value));
}

void ClubPatch::DropRequest(const std::string &id, const Dictionary &) {
    if (id != player)
        RequireRank(Rank::Admin);
    RefuseIf(!Entries("requests").Remove(id), ClubRules::MissingRequest, "There is no such request");
}

void ClubPatch::Invite(const std::string &id, const Dictionary &value) {
    RequireRank(Rank::Admin);
    RefuseIf(Entries("users").Has(id), ClubRules::AlreadyMember, "The player is a member already");
    RefuseIf(Entries("banned").Has(id), ClubRules::InvitesBanned, "The player is banned from this club");
    RefuseIf(Admits("Public"), ClubRules::NeedlessInPublicClub, "Everybody may join this club");
    RefuseIf(Entries("invites").Has(id), ClubRules::AlreadyInvited, "The player is invited already");
    Entries("invites").Set(id, DatedEntry("invitedAt", now, value));
}

void ClubPatch::DropInvite(const std::string &id, const Dictionary &) {
    RefuseIf(id != player && rank > Rank::Admin, ClubRules::RemovesAnothersInvite, "The invitation is another's");
    RefuseIf(!Entries("invites").Remove(id), ClubRules::MissingRequest, "There is no such invitation");
}

void ClubPatch::Ban(const std::string &id, const Dictionary &value) {
    constexpr int64_t nanosecondsInAMillisecond = 1'000'000;
    RequireRank(Rank::Admin);
    RefuseIf(Entries("banned").Has(id), ClubRules::AlreadyBanned, "The player is banned already");
    // A player who is no member may be banned too: RankOf gives NonMember, which is below every
    // other rank.
    RequireBelow(id);
    const Dictionary ban = DatedEntry("bannedAt", now, value);
    // The duration is in nanoseconds, but times are in milliseconds: 60,000,000,000 adds 60,000, a
    // minute. Without a positive duration there is no bannedUntil, and the ban lasts until it is
    // lifted.
    if (const int64_t duration = Convert<std::optional<int64_t>>(ValueAt(value, "duration")).value_or(-1); duration > 0)
        ban.Set("bannedUntil", now + duration / nanosecondsInAMillisecond);
    Entries("banned").Set(id, ban);
}

void ClubPatch::Unban(const std::string &id, const Dictionary &) {
    RequireRank(Rank::Admin);
    RefuseIf(!Entries("banned").Remove(id), ClubRules::MissingBan, "The player is not banned");
}

void ClubPatch::SetRank(const std::string &id, std::string_view name) {
    const Dictionary member = Member(id);
    const Rank wanted = Rank(std::ranges::find(rankNames, name) - rankNames);
    RefuseIf(wanted == Rank::NonMember, ClubRules::BadRequest, "No member has such a rank");
    RequireRank(Rank::Admin);
    if (id != player)
        RequireBelow(id);
    // A smaller value is a higher rank. An admin (2) may give Admin or Member, but 0 and 1 are
    // refused. This holds for the player's own entry too, so players can lower themselves but not
    // rise.
    RefuseIf(wanted < rank, ClubRules::RankAboveOwn, "The rank is above the player's own");
    member.Set("rank", name);
}

// --- Attributes ---

void ClubPatch::SetAttribute(std::string_view key, const Value &value) {
    const auto attribute = std::ranges::find(textAttributes, key, &TextAttribute::key);
    RefuseIf(attribute == std::end(textAttributes) || !value.IsText(), ClubRules::BadRequest,
             "There is no such attribute");
    RefuseIf(!attribute->choices.empty() && std::ranges::count(attribute->choices, value.AsText()) == 0,
             ClubRules::BadRequest, "The attribute has no such value");
    attributes.Set(key, value);
}

void ClubPatch::SetMetadata(std::string_view key, const Value &value) {
    RefuseIf(value.IsNull() || value.IsList() || value.IsDictionary(), ClubRules::IncompatibleMetadata,
             "Metadata are texts, numbers and flags");
    Entries("metadata").Set(key, value);
}

// Clients use the path "/" both for all data of the club and for all data of a member. They send the club's entity tag
// only for the club's data, so isGuarded tells which is meant.
void ClubPatch::ReplaceData(const Value &data) {
    RefuseIf(!data.IsDictionary(), ClubRules::BadRequest, "Data are an object");
    if (isGuarded)
        RequireRank(Rank::SuperAdmin);
    (isGuarded ? attributes : Member(player)).Set("data", data);
}

// --- Ranks ---

Dictionary ClubPatch::Member(std::string_view id) const {
    const Value member = ValueAt(Entries("users"), id);
    RefuseIf(member.IsNull(), ClubRules::MissingUser, "The player is no member of this club");
    return member.AsDictionary();
}

// Looks first, since Member throws for strangers. It reads the club as it is now, unlike the field
// rank.
ClubPatch::Rank ClubPatch::RankOf(std::string_view id) const {
    if (!Entries("users").Has(id))
        return Rank::NonMember;
    return Rank(std::ranges::find(rankNames, Member(id)["rank"].AsText()) - rankNames);
}

// Ranks get lower as their values grow, so a greater value than the lowest allowed one is refused.
void ClubPatch::RequireRank(Rank lowest) const {
    RefuseIf(rank > lowest, ClubRules::InsufficientPermission, "The player's rank does not allow this");
}

void ClubPatch::RequireSelf(std::string_view id) const {
    RefuseIf(id != player, ClubRules::InsufficientPermission, "Players do this only for themselves");
}

void ClubPatch::RequireBelow(std::string_view id) const {
    RefuseIf(RankOf(id) <= rank, ClubRules::SameOrHigherRank, "The other's rank is not below the player's");
}

}
