/*
 * Serves the clubs over HTTP and keeps them in two tables, one with each club as a JSON document
 * and one that tells which club a player is in. A handler reads a club through Find or All, which
 * bring it up to date in memory, changes that copy, and writes it back through Store, which keeps
 * both tables in step. Changes to an existing club go through StoreChanged, which also raises the
 * entity tag. The seeded teams are founded on the first access, so whatever reads or writes these
 * tables must have called FoundSeededTeams before.
 */
#include "StandIns/Backend/Clubs/Clubs.h"

#include "StandIns/Backend/Accounts/Accounts.h"
#include "StandIns/Backend/Accounts/People.h"
#include "StandIns/Backend/Clubs/ClubDocuments.h"
#include "StandIns/Backend/Clubs/ClubPatch.h"
#include "StandIns/Backend/Clubs/ClubRefusal.h"
#include "StandIns/Backend/Clubs/ClubSearch.h"
#include "StandIns/Backend/Clubs/MadeUpMembers.h"
#include "StandIns/Backend/Protocol/Trees.h"

#include "Foundation/Conversion.h"
#include "Foundation/Format.h"
#include "Foundation/Json.h"
#include "Foundation/Uri.h"

namespace StandIns {

using namespace ClubDocuments;

namespace {

// ClubPatch works on the shared attributes, so they are filled once Found returns. The tag starts
// at 1, and StoreChanged counts on from there.
Dictionary NewClub(const std::string &id, const std::string &founder, int64_t now, const Dictionary &wanted) {
    const Dictionary attributes = ClubPatch::NewAttributes();
    ClubPatch(attributes, founder, now).Found(wanted);
    return {{"type", "club"},
            {"id", id},
            {"meta", Dictionary{{"createdBy", founder}, {"createdAt", now}, {"updatedAt", now}, {"Etag", id + ".1"}}},
            {"attributes", attributes}};
}

Dictionary ListIn(const Dictionary &club, std::string_view key) {
    return club["attributes"].AsDictionary()[key].AsDictionary();
}

std::string TagOf(const Dictionary &club) { return RequiredText(club["meta"].AsDictionary(), "Etag"); }

Dictionary WithoutEndedBans(const Dictionary &club, int64_t now) {
    const Dictionary lasting;
    // A ban without an end counts as ending at INT64_MAX, so it stays. One that ends exactly now
    // is over.
    for (const auto &[player, ban] : ListIn(club, "banned"))
        if (Convert<std::optional<int64_t>>(ValueAt(ban.AsDictionary(), "bannedUntil")).value_or(INT64_MAX) > now)
            lasting.Set(player, ban);
    club["attributes"].AsDictionary().Set("banned", lasting);
    return club;
}

Dictionary JsonQueryOf(const Request &request, const std::string &key) {
    return OrEmpty(Json::Parse(request.Query(key).value_or("{}")));
}

Answer ListAnswer(const Dictionary &links, const List &clubs, size_t total) {
    return Answer::OfJson(
        Dictionary{{"links", links}, {"meta", Dictionary{{"totalResult", int32_t(total)}}}, {"data", clubs}});
}

}

Clubs::Clubs(Frame &frame) : Service(frame) {
    // Everybody who has ever been in a club, asked to join one or been invited is in clubUsers.
    database.Define("CREATE TABLE IF NOT EXISTS clubs(id TEXT PRIMARY KEY, name TEXT UNIQUE, resource JSON);"
                    "CREATE TABLE IF NOT EXISTS clubUsers(player TEXT PRIMARY KEY, club TEXT NOT NULL DEFAULT '')");
    // Registers a handler behind a step that finds the calling player. The handler is copied into
    // the route, since it must outlive the constructor. this->frame is spelled out because the
    // parameter of that name is not captured.
    const auto on = [this](std::string_view method, const std::string &path, auto handler) {
        this->frame.OnPath(method, "/clubs/v1/" + path, [this, handler](const Request &request) {
            return handler(this->frame.Get<Accounts>().Caller(request), request);
        });
    };
    on("POST", "clubs", [this](auto player, const Request &request) { return Create(player, request); });
    on("GET", "clubs", [this](auto, const Request &request) { return Search(request); });
    on("GET", "clubs/info", [this](auto, const Request &request) { return GetInfo(request); });
    on("GET", "clubs/{id}", [this](auto, const Request &request) {
        // Comes first, as it may store the club with new members and a new tag, which the answer
        // must then show.
        LetOthersJoin(request.arguments.at("id"));
        return AnswerWith(Required(request.arguments.at("id")));
    });
    on("PATCH", "clubs/{id}",
       [this](auto player, const Request &request) { return Patch(player, request.arguments.at("id"), request); });
    on("GET", "users/{id}", [this](auto player, const Request &request) { return GetUser(player, request); });
    on("PATCH", "users/{id}/club", [this](auto player, const Request &request) {
        RefuseIf(request.arguments.at("id") != player, ClubRules::NotOwned, "That is another player");
        return Patch(player, RequiredTeamOf(player), request);
    });
}

// Gives an empty text both for an unknown player and for one in no club; Knows tells them apart.
std::string Clubs::TeamOf(std::string_view player) {
    FoundSeededTeams();
    const Value team = database.Cell("SELECT club FROM clubUsers WHERE player = ?", {player});
    return team.IsNull() ? "" : std::string(team.AsText());
}

std::vector<std::string> Clubs::MembersOf(std::string_view team) {
    const Dictionary club = Find(team);
    std::vector<std::string> members;
    for (const auto &[player, member] : club ? ListIn(club, "users") : Dictionary())
        members.emplace_back(player);
    return members;
}

std::string Clubs::RequiredTeamOf(std::string_view player) {
    const std::string team = TeamOf(player);
    RefuseIf(!Knows(player), ClubRules::UserNotFound, "There is no such user");
    RefuseIf(team.empty(), ClubRules::ClubNotFound, "The player is in no club");
    return team;
}

Dictionary Clubs::Patch(const std::string &player, std::string_view team, const List &operations,
                        const std::optional<std::string> &ifMatch) {
    // This copy is read from the database, so if an operation is refused, nothing half done is
    // stored.
    const Dictionary club = Required(team);
    // Without a tag the change is made to whatever the club is now, but ClubPatch then refuses
    // changes of the club's data.
    RefuseIf(ifMatch && ifMatch != TagOf(club), ClubRules::TagMismatch, "The club has changed meanwhile");
    ClubPatch(club["attributes"].AsDictionary(), player, frame.Now().UnixMilliseconds(), ifMatch.has_value())
        .Apply(operations);
    // An empty club is about to be deleted by Store, so nobody may join it any more.
    if (!ListIn(club, "users").IsEmpty())
        frame.Get<MadeUpMembers>().Join(club);
    StoreChanged(club);
    return club;
}

void Clubs::StoreChanged(const Dictionary &club) {
    const Dictionary meta = club["meta"].AsDictionary();
    meta.Set("updatedAt", frame.Now().UnixMilliseconds());
    // Takes the number after the last dot, so a dot in the id does no harm: "a.b.7" becomes
    // "a.b.8".
    meta.Set("Etag", Format("{0}.{1}", RequiredText(club, "id"), Convert<int64_t>(Split(TagOf(club), '.').back()) + 1));
    Store(club);
}

// Stores only if somebody has joined. Otherwise mere reading would change the tag, and patches
// with the tag that a client holds would be refused.
void Clubs::LetOthersJoin(std::string_view team) {
    if (const Dictionary club = Find(team); club && frame.Get<MadeUpMembers>().Join(club))
        StoreChanged(club);
}

// --- Requests ---

Answer Clubs::Create(const std::string &player, const Request &request) {
    // Must come before Store, which adds the founder to clubUsers: with a player in there, the
    // seeded teams would count as founded and never be.
    FoundSeededTeams();
    const Dictionary club = NewClub(frame.NewId(), player, frame.Now().UnixMilliseconds(), AttributesOf(request));
    Store(club);
    return AnswerWith(club, 201);
}

Answer Clubs::GetUser(const std::string &player, const Request &request) {
    RefuseIf(request.arguments.at("id") != player, ClubRules::NotOwned, "That is another player");
    // Returned, not thrown: an exception would undo all that this request has changed, and Knows may just have created
    // the seeded teams.
    if (!Knows(player))
        return ClubRefusal(ClubRules::UserNotFound, "There is no such user").answer;

    LetOthersJoin(TeamOf(player));
    const Dictionary invites, requests, bans, relationships;
    const List included;
    // One pass over all clubs, since requests, invitations and bans are kept only in the clubs and
    // not by player.
    for (const Dictionary &club : All()) {
        const std::string id = RequiredText(club, "id");
        if (ListIn(club, "users").Has(player)) {
            included.Add(club);
            relationships.Set("club", Dictionary{{"data", Dictionary{{"id", id}, {"type", "club"}}}});
        }
        if (const Value invite = ValueAt(ListIn(club, "invites"), player); !invite.IsNull())
            invites.Set(id, invite);
        if (const Value asked = ValueAt(ListIn(club, "requests"), player); !asked.IsNull())
            requests.Set(id, asked);
        if (const Value ban = ValueAt(ListIn(club, "banned"), player); !ban.IsNull())
            bans.Set(id, ban.AsDictionary()["bannedAt"]);
        // The player may be no member of these clubs, so they go out in the short form, without
        // members.
        if (invites.Has(id) || requests.Has(id) || bans.Has(id))
            included.Add(ClubSearch::ShortFormOf(club, "clubRef"));
    }
    const Dictionary user{{"id", player},
                          {"type", "user"},
                          {"relationships", relationships},
                          {"attributes", Dictionary{{"invites", invites}, {"requests", requests}, {"bans", bans}}}};
    return Answer::OfJson(Dictionary{
        {"links", Dictionary{{"self", LinkTo(frame, "users/" + player)}}}, {"data", user}, {"included", included}});
}

Answer Clubs::GetInfo(const Request &request) {
    const List found;
    for (const std::string &id : SplitNonEmpty(request.Query("clubIds").value_or(""), ","))
        if (const Dictionary club = Find(id))
            found.Add(ClubSearch::ShortFormOf(club, "club"));
    return ListAnswer(Dictionary(), found, found.Count());
}

Answer Clubs::Search(const Request &request) {
    const Dictionary filter = JsonQueryOf(request, "filter"), order = JsonQueryOf(request, "sort");
    std::vector<Dictionary> found;
    for (const Dictionary &club : All())
        if (const Dictionary shortForm = ClubSearch::ShortFormOf(club, "club"); ClubSearch::Matches(shortForm, filter))
            found.push_back(shortForm);
    ClubSearch::Sort(found, order);

    const Dictionary wanted = JsonQueryOf(request, "page");
    const Page page(ValueAt(wanted, "offset"), ValueAt(wanted, "limit"));
    // Each link repeats filter and sort, so the next page is cut from the same search.
    const auto linkFrom = [&](size_t offset) {
        const auto escaped = [](const Value &tree) { return Uri::EscapeDataString(Json::Stringify(tree)); };
        return LinkTo(frame, Format("clubs?page={0}&filter={1}&sort={2}",
                                    escaped(Dictionary{{"offset", offset}, {"limit", page.limit}}), escaped(filter),
                                    escaped(order)));
    };
    // The offset of the last page that has entries: with a limit of 10, 25 clubs give 24 / 10 * 10
    // = 20, and 20 clubs give 10, not an empty page at 20.
    const size_t last = found.empty() ? 0 : (found.size() - 1) / page.limit * page.limit;
    const Dictionary links{{"self", linkFrom(page.offset)}, {"first", linkFrom(0)}, {"last", linkFrom(last)}};
    // Offsets are unsigned, so at most the offset itself is subtracted: 5 with a limit of 10 goes
    // back to 0.
    if (page.offset > 0)
        links.Set("prev", linkFrom(page.offset - std::min(page.offset, page.limit)));
    if (page.offset + page.limit < found.size())
        links.Set("next", linkFrom(page.offset + page.limit));
    return ListAnswer(links, page.Of(found), found.size());
}

Answer Clubs::Patch(const std::string &player, std::string_view team, const Request &request) {
    const auto ifMatch =
        request.headers.contains("If-Match") ? std::optional(request.Header("If-Match")) : std::nullopt;
    return AnswerWith(Patch(player, team, BodyOf(request).AsList(), ifMatch));
}

Answer Clubs::AnswerWith(const Dictionary &club, int status) const {
    Answer answer = AnswerOf(frame, "clubs/" + RequiredText(club, "id"), club, status);
    answer.headers["Etag"] = TagOf(club);
    return answer;
}

// --- Stored clubs ---

bool Clubs::Knows(std::string_view player) {
    FoundSeededTeams();
    return bool(database.Row("SELECT club FROM clubUsers WHERE player = ?", {player}));
}

Dictionary Clubs::Find(std::string_view id) {
    FoundSeededTeams();
    const Dictionary club = database.Cell("SELECT resource FROM clubs WHERE id = ?", {id}).AsDictionary();
    return club ? AsOfNow(club) : club;
}

// Ended bans go only from this copy. The database loses them when the club is next stored.
Dictionary Clubs::AsOfNow(const Dictionary &club) {
    frame.Get<MadeUpMembers>().Visit(club);
    return WithoutEndedBans(club, frame.Now().UnixMilliseconds());
}

Dictionary Clubs::Required(std::string_view id) {
    const Dictionary club = Find(id);
    RefuseIf(!club, ClubRules::ClubNotFound, "There is no such club");
    return club;
}

std::vector<Dictionary> Clubs::All() {
    FoundSeededTeams();
    std::vector<Dictionary> clubs;
    for (const Value &club : database.Column("SELECT resource FROM clubs ORDER BY name"))
        clubs.push_back(AsOfNow(club.AsDictionary()));
    return clubs;
}

// Replaces the club's rows in both tables. Checks may stand between the writes, because an
// exception undoes all that the request has changed.
void Clubs::Store(const Dictionary &club) {
    constexpr size_t mostBytes = 1024 * 1024;
    RefuseIf(Json::Stringify(club).size() > mostBytes, ClubRules::BadRequest, "The club holds too much");
    const std::string id = RequiredText(club, "id");
    const Dictionary attributes = club["attributes"].AsDictionary(), users = ListIn(club, "users");
    // Names that differ only in case or outer blanks count as the same, as " Wolves" and "wolves"
    // do. The document keeps the spelling.
    const std::string name = ToLower(Trim(attributes["name"].AsText()));

    // Players who have left keep their row with an empty club, so they stay known. This also frees
    // the present members, so the query below finds only those in another club.
    database.Run("UPDATE clubUsers SET club = '' WHERE club = ?", {id});
    for (const auto &[player, member] : users) {
        RefuseIf(bool(database.Row("SELECT club FROM clubUsers WHERE player = ? AND club != ''", {player})),
                 ClubRules::InAnotherClub, "The player is in another club");
        database.Run("REPLACE INTO clubUsers VALUES(?, ?)", {player, id});
    }
    // These players become known too. IGNORE leaves the row of one who is known already, with the
    // club they are in.
    for (const std::string_view key : {"requests", "invites"})
        for (const auto &[player, entry] : ListIn(club, key))
            database.Run("INSERT OR IGNORE INTO clubUsers(player) VALUES(?)", {player});

    // Deleted first, so that the club's own old name is not found below. For an empty club this is
    // the end.
    database.Run("DELETE FROM clubs WHERE id = ?", {id});
    if (users.IsEmpty())
        return;
    RefuseIf(bool(database.Row("SELECT id FROM clubs WHERE name = ?", {name})), ClubRules::NameTaken,
             "A club has this name already");
    database.Run("INSERT INTO clubs VALUES(?, ?, ?)", {id, name, club});
}

// Creates the teams at the first call only. Users are never deleted, so if there is any, the teams exist already.
void Clubs::FoundSeededTeams() {
    if (database.Row("SELECT player FROM clubUsers LIMIT 1"))
        return;
    const People &people = frame.Get<People>();
    const int64_t start = frame.FirstStart().UnixMilliseconds();
    for (const People::Team &team : people.Teams()) {
        std::vector<const People::Person *> members;
        // Players come before sign-ins, and the first match becomes the founder. People without an
        // id are passed over.
        for (const std::vector<People::Person> *persons : {&people.Players(), &people.SignIns()})
            for (const People::Person &person : *persons)
                if (person.team == team.id && !person.id.empty())
                    members.push_back(&person);
        // NewClub needs a founder, so a team with nobody in it is not founded.
        if (members.empty())
            continue;
        const Dictionary club = NewClub(team.id, members.front()->id, start,
                                        {{"name", team.name},
                                         {"image", team.icon},
                                         {"description", team.description},
                                         {"language", "en"},
                                         {"data", Dictionary{{"ml", 0}}}});
        // Writes straight into the members, as ClubPatch lets players join only by themselves. The
        // founder's entry from NewClub is replaced too.
        for (const People::Person *member : members)
            ListIn(club, "users")
                .Set(member->id, frame.Get<MadeUpMembers>().EntryOf(*member, member == members.front(), start));
        Store(club);
    }
}

BACKEND_SERVICE(Clubs)

}
