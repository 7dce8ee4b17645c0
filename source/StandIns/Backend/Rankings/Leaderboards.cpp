/*
 * Keeps scores in one database table, keyed by leaderboard, event, type, segment and id, and
 * answers requests with ranked slices of it. Player routes first look up the caller, and tool
 * routes first compare an authorization header. Handlers for one event find it through EventOf,
 * which also brings the scores of made-up rivals up to date, so rankings read afterwards include
 * them. Posted scores pass through AddScore and add up, while rivals' scores are computed from the
 * clock and overwritten in SetRivalScores. Ranks are never stored: Entries and EntryFor derive
 * them from the same sort order, which must stay identical in both.
 */
#include "StandIns/Backend/Rankings/Leaderboards.h"

#include "StandIns/Backend/Accounts/Accounts.h"
#include "StandIns/Backend/Clubs/Clubs.h"
#include "StandIns/Backend/LiveEvents/Rivals.h"
#include "StandIns/Backend/Protocol/Trees.h"

#include "Foundation/Conversion.h"
#include "Foundation/Json.h"
#include "Foundation/Numbers.h"

#include <algorithm>

namespace StandIns {

namespace {

// Entries applies this to each read, so a number in a calendar entry's "survivors" above 1000 also
// counts as 1000 there.
constexpr int64_t LONGEST_LEADERBOARD_PAGE = 1000;
constexpr int64_t TOP_ENTRY_COUNT = 10;
// The highest score, so that any two scores add up within 64 bits.
constexpr int64_t HIGHEST_LEADERBOARD_SCORE = INT64_MAX / 2;
// AddFakePlayers builds ids from this and SetFakeScore accepts only ids that start with it, so
// both must use the same text.
constexpr std::string_view FAKE_PLAYER_PREFIX = "fake-";

// The uint32_t keeps the result from 0 to 4294967295. A negative LIMIT means "no limit" to SQLite,
// and sums of such counts stay far inside 64 bits.
int64_t CountIn(const Request &request, const std::string &key) {
    return Parse<uint32_t>(request.Query(key).value_or(""));
}

// Falls back to the same segment as TableOf does for queries, so a score posted without a segment
// is found by a read without one.
std::string SegmentIn(const Dictionary &body) {
    return ValueAt(body, "segment").IsNull() ? "global" : RequiredText(body, "segment");
}

// Zero and negative points are refused here because AddScore itself does not check them; a
// negative number there would lower the score.
int64_t PointsIn(const Dictionary &body) {
    const int64_t points = Convert<int64_t>(body["score"]);
    if (points <= 0)
        throw Refusal(400, "A score is above 0");
    return points;
}

}

// REPLACE deletes the old row and inserts a new one, which SQLite numbers above the highest rowid
// in the table. Whoever reaches a score later therefore sorts behind those who already had it.
Leaderboards::Leaderboards(Frame &frame) : Service(frame) {
    // A row is written anew when its score changes, so its rowid tells who was earlier.
    database.Define(
        "CREATE TABLE IF NOT EXISTS leaderboardScores(leaderboard TEXT, event TEXT, type TEXT, segment TEXT, "
        "id TEXT, score INTEGER, UNIQUE(leaderboard, event, type, segment, id));"
        // rivals: the made-up players who can still score. steps: how many eliminations are over. The calendar entry's
        // list "survivors" says how many players remain after each.
        "CREATE TABLE IF NOT EXISTS leaderboardRivals(leaderboard TEXT, event TEXT, rivals JSON, steps INTEGER, "
        "PRIMARY KEY(leaderboard, event))");
    // Every player route goes through this wrapper, so the caller is looked up before the handler
    // runs. Handlers that need no player take it as an unnamed argument.
    const auto forPlayers = [this](std::string_view method, const std::string &path, auto handler) {
        this->frame.OnPath(method, "/leaderboards/v1/client/leaderboards" + path,
                           [this, handler](const Request &request) {
                               return handler(this->frame.Get<Accounts>().Caller(request), request);
                           });
    };
    const std::string event = "/{leaderboard}/events/{event}/";
    forPlayers("GET", "", [this](auto, const Request &) { return GetEvents(); });
    forPlayers("GET", "/{leaderboard}/tops", [this](auto, const Request &request) { return GetTops(request); });
    forPlayers("GET", event + "players", [this](auto player, const Request &request) {
        return GetPage(TableOf(request, "players"), player, request);
    });
    // The "current" entry of a club page is the club that the query names, not one derived from
    // the caller.
    forPlayers("GET", event + "clubs", [this](auto, const Request &request) {
        return GetPage(TableOf(request, "clubs"), request.Query("clubId").value_or(""), request);
    });
    // The rank is parsed as a signed number, so a negative one can arrive; GetWindow refuses it.
    forPlayers("GET", event + "players/rank/{rank}", [this](auto, const Request &request) {
        return GetWindow(TableOf(request, "players"), Parse<int32_t>(request.arguments.at("rank")), request);
    });
    forPlayers("GET", event + "players/current", std::bind_front(&Leaderboards::GetWindowAround, this));
    forPlayers("POST", event + "scores", std::bind_front(&Leaderboards::PostScore, this));

    // Capturing by reference is enough here because this lambda runs only within the constructor.
    // The inner one outlives it as a route, so it copies what it needs.
    const auto forTools = [&](const std::string &path, Answer (Leaderboards::*handler)(const Request &)) {
        frame.OnPath("POST", "/leaderboards/v1/admin/leaderboards" + event + path,
                     [this, handler](const Request &request) {
                         // The whole header is compared, "Bearer " included, in a time that does
                         // not tell how many characters fit.
                         if (!EqualInConstantTime(request.Header("Authorization"), AdminAuthorization()))
                             throw Refusal(401, "The token is not valid");
                         return (this->*handler)(request);
                     });
    };
    forTools("fakePlayers", &Leaderboards::AddFakePlayers);
    forTools("fakePlayers/{player}/scores", &Leaderboards::SetFakeScore);
    forTools("players/{player}", &Leaderboards::RemovePlayer);
}

// The token is made once and kept under its name, so later calls return the same text.
std::string Leaderboards::AdminAuthorization() {
    if (frame.Kept("leaderboardsAdminToken").IsNull())
        frame.Keep("leaderboardsAdminToken", frame.NewId());
    return "Bearer " + Convert<std::string>(frame.Kept("leaderboardsAdminToken"));
}

// --- Events ---

// Also returns the events of the last 90 days, whose best players are still shown.
std::vector<Leaderboards::Event> Leaderboards::EventsOf(const Calendar::Entry &entry) {
    const DateTime now = frame.Now();
    // Each event points to the calendar's entry instead of copying it, so an event must not
    // outlive that entry.
    std::vector<Event> events;
    // For an entry that repeats weekly, the range runs from 90 days ago to 7 days ahead. Without a
    // repetition, the entry's own "ahead" sets the far end.
    for (const Calendar::Occurrence &occurrence :
         entry.Between(now.AddDays(-90), now + entry.repetition.value_or(entry.ahead)))
        events.push_back({&entry, entry.name, entry.IdOf(occurrence), occurrence.number,
                          occurrence.start.UnixMilliseconds(), occurrence.end.UnixMilliseconds(),
                          entry.Single(occurrence).Definition()});
    return events;
}

// Searches only the range that EventsOf covers, so an older event gets a 404 even if its scores
// are still stored.
Leaderboards::Event Leaderboards::EventOf(const Request &request) {
    if (const Calendar::Entry *entry = EntryNamedIn(request))
        for (const Event &event : EventsOf(*entry)) {
            if (event.id == request.arguments.at("event")) {
                // Done before the event is handed out, so a ranking read next has the rivals'
                // scores of this moment.
                LetRivalsScore(event);
                return event;
            }
        }
    throw Refusal(404, "There is no such event");
}

// Returns null for a leaderboard that is not found; EventOf and GetTops turn that into a 404.
const Calendar::Entry *Leaderboards::EntryNamedIn(const Request &request) {
    return frame.Get<Calendar>().Find(Calendar::Kind::Leaderboard, request.arguments.at("leaderboard"));
}

// Takes the segment from the query, unlike PostScore, which takes it from the body.
Leaderboards::Table Leaderboards::TableOf(const Request &request, std::string type) {
    const Event event = EventOf(request);
    return {event.leaderboard, event.id, std::move(type), request.Query("segment").value_or("global")};
}

// The start belongs to the event and the end does not: at exactly event.end the state is
// "finished", and PostScore refuses scores.
std::string_view Leaderboards::StateOf(const Event &event) {
    const int64_t now = frame.Now().UnixMilliseconds();
    return now < event.start ? "upcoming" : now < event.end ? "in-progress" : "finished";
}

Answer Leaderboards::GetEvents() {
    const Dictionary all;
    for (const Calendar::Entry *entry : frame.Get<Calendar>().Entries(Calendar::Kind::Leaderboard)) {
        // The list is set as the last step, so an entry that throws on the way adds nothing rather
        // than half of its events.
        frame.Get<Calendar>().Try(*entry, [&] {
            const List events;
            for (const Event &event : EventsOf(*entry))
                events.Add(Dictionary{{"id", event.leaderboard},
                                      {"eventId", event.id},
                                      {"state", StateOf(event)},
                                      {"startDate", event.start},
                                      {"endDate", event.end},
                                      {"data", event.data}});
            all.Set(entry->name, events);
        });
    }
    return Answer::OfJson(all);
}

// --- Rivals ---

int32_t Leaderboards::RivalCount(const Event &event) {
    // The list "winners" is used in turn and starts over at its end: with [3, 5], the events
    // numbered 1, 2 and 3 have 3, 5 and 3 rivals. Without it, the number "rivals" holds for every
    // event, or 0 if that is missing too.
    const List winners = ValueAt(event.entry->tree, "winners").AsList();
    return winners && !winners.IsEmpty() ? Convert<int32_t>(winners[size_t(event.number - 1) % winners.Count()])
                                         : Data::Opt<int32_t>(event.entry->tree, "rivals", 0);
}

// Catches up on all that happened since the last call: each elimination that is over is settled in
// order, then the remaining rivals get their scores of now. Nothing runs in between, so the result
// must depend on the event's times rather than on how often this is called.
void Leaderboards::LetRivalsScore(const Event &event) {
    const int32_t count = RivalCount(event);
    const int64_t now = frame.Now().UnixMilliseconds();
    if (count <= 0 || now < event.start)
        return;
    const Dictionary record = database.Row("SELECT rivals, steps FROM leaderboardRivals WHERE (leaderboard, event) = "
                                           "(?, ?)",
                                           {event.leaderboard, event.id});
    // Rivals are drawn once, at the first call after the start. From then on the stored list
    // counts, and a changed number in the calendar neither adds nor removes rivals as long as it
    // stays above 0.
    List rivals = record ? record["rivals"].AsList() : List();
    if (!record)
        for (const std::string &id : frame.Get<Rivals>().Draw(size_t(count), ""))
            rivals.Add(id);

    const List survivors = ValueAt(event.entry->tree, "survivors").AsList();
    const size_t lastStep = survivors ? survivors.Count() : 0;
    // Steps settled by earlier calls are skipped; running them again would eliminate by scores
    // that have changed since.
    size_t step = record ? Convert<size_t>(record["steps"]) : 0;
    for (; step < lastStep; ++step) {
        // The eliminations cut the event into equal stretches, one more than there are steps. With
        // three survivor counts in a four-day event they fall after days 1, 2 and 3, and the last
        // day is played to the end.
        const int64_t end = event.start + (event.end - event.start) / int64_t(lastStep + 1) * int64_t(step + 1);
        if (now < end)
            break;
        // Rivals are judged by their scores at the end of the step, not by those of now, even if
        // this runs much later.
        SetRivalScores(event, rivals, end);
        const List through;
        // Real players take up places as well. If the step keeps 20 and two of the first 20 are
        // real, at most 18 rivals go through.
        for (const Value &entry : Entries({event.leaderboard, event.id}, 0, Convert<int64_t>(survivors[step])))
            if (const Value id = entry.AsDictionary()["id"]; std::ranges::count(rivals, id) > 0)
                through.Add(id);
        // Eliminated rivals keep their rows and stay in the ranking with their last score; they
        // only stop scoring.
        rivals = through;
    }
    SetRivalScores(event, rivals, now);
    // Stores the remaining rivals and the step reached together, since the next call continues
    // from both.
    database.Run("REPLACE INTO leaderboardRivals VALUES(?, ?, ?, ?)",
                 {event.leaderboard, event.id, rivals, int64_t(step)});
}

// Writes a row only if the rival's score differs from the stored one. Replacing it with an equal
// score would give it a new rowid and move it behind others with that score.
void Leaderboards::SetRivalScores(const Event &event, const List &rivals, int64_t time) {
    // The part of the event that is over at the given time: 0.25 after one day of four.
    const double share = double(time - event.start) / double(event.end - event.start);
    const int32_t highest = Data::Opt<int32_t>(event.entry->tree, "rivalScore", 100);
    // With "winners", each rival has a score of 1 throughout, so the rivals tie and rank in the
    // order in which their rows were written.
    const bool areWinners = event.entry->tree.Has("winners");
    for (const Value &id : rivals)
        database.Run(
            "REPLACE INTO leaderboardScores SELECT ?1, ?2, 'players', 'global', ?3, ?4 WHERE NOT EXISTS "
            "(SELECT * FROM leaderboardScores WHERE (leaderboard, event, type, segment, id, score) = "
            "(?1, ?2, 'players', 'global', ?3, ?4))",
            {event.leaderboard, event.id, id, areWinners ? 1 : Rivals::ScoreAfter(share, highest, List{event.id, id})});
}

// --- Rankings ---

void Leaderboards::AddScore(const Table &table, const std::string &id, int64_t points) {
    // Somebody without an entry starts from 0, so the first score and later ones take the same
    // path.
    const Dictionary entry = EntryFor(table, id);
    const int64_t before = entry ? Convert<int64_t>(entry["score"]) : 0;
    // Adds only as much as fits below the highest score: if 5 points are left and 20 come in, 5
    // are added. The sum is never computed beyond the limit, so it cannot overflow.
    database.Run("REPLACE INTO leaderboardScores VALUES(?, ?, ?, ?, ?, ?)",
                 {table.leaderboard, table.event, table.type, table.segment, id,
                  before + std::min(points, HIGHEST_LEADERBOARD_SCORE - before)});
}

List Leaderboards::Entries(const Table &table, int64_t offset, int64_t limit) {
    List entries;
    for (const Dictionary &entry : database.Rows(
             "SELECT id, score FROM leaderboardScores WHERE (leaderboard, event, type, segment) = (?, ?, ?, ?) "
             "ORDER BY score DESC, rowid LIMIT ? OFFSET ?",
             {table.leaderboard, table.event, table.type, table.segment, std::min(limit, LONGEST_LEADERBOARD_PAGE),
              offset})) {
        // The first row of the slice has as many entries before it as were skipped, so with an
        // offset of 20 the ranks are 20, 21 and so on.
        entry.Set("rank", offset++);
        entries.Add(entry);
    }
    return entries;
}

Dictionary Leaderboards::EntryFor(const Table &table, const std::string &id) {
    // The inner query numbers the whole ranking before the outer one picks the id. With the id in
    // the inner condition, everybody would get rank 0.
    return database.Row("SELECT * FROM (SELECT id, score, ROW_NUMBER() OVER (ORDER BY score DESC, rowid) - 1 AS rank "
                        "FROM leaderboardScores WHERE (leaderboard, event, type, segment) = (?, ?, ?, ?)) WHERE id = ?",
                        {table.leaderboard, table.event, table.type, table.segment, id});
}

Value Leaderboards::Total(const Table &table) {
    return database.Cell(
        "SELECT COUNT(*) FROM leaderboardScores WHERE (leaderboard, event, type, segment) = (?, ?, ?, ?)",
        {table.leaderboard, table.event, table.type, table.segment});
}

// The limit is capped here as well as in Entries, so that "pagination" reports the limit that was
// really applied. "current" is left out if that player or club has no score.
Answer Leaderboards::GetPage(const Table &table, const std::string &current, const Request &request) {
    const int64_t offset = CountIn(request, "offset"),
                  limit = std::min(CountIn(request, "limit"), LONGEST_LEADERBOARD_PAGE);
    const Dictionary page{{"entries", Entries(table, offset, limit)},
                          {"pagination", Dictionary{{"offset", offset}, {"limit", limit}, {"total", Total(table)}}}};
    if (const Dictionary entry = EntryFor(table, current))
        page.Set("current", entry);
    return Answer::OfJson(page);
}

// Returns the entries around a rank, with "window" ranks to either side.
Answer Leaderboards::GetWindow(const Table &table, int64_t rank, const Request &request) {
    // Near the top the window is cut off at rank 0 and not shifted: rank 3 with a window of 5
    // gives ranks 0 to 8, which is 9 entries. Rank 10 gives ranks 5 to 15.
    const int64_t window = CountIn(request, "window"), first = std::max<int64_t>(rank - window, 0);
    // At most 101 entries can be asked for, well below the page limit. A rank beyond the last
    // entry is not refused; its window may just be empty.
    if (rank < 0 || window < 1 || window > 50)
        throw Refusal(400, "There is no such window");
    return Answer::OfJson(Dictionary{{"eventId", table.event},
                                     {"segment", table.segment},
                                     {"rank", rank},
                                     {"window", window},
                                     {"total", Total(table)},
                                     {"entries", Entries(table, first, rank + window + 1 - first)}});
}

Answer Leaderboards::GetWindowAround(const std::string &player, const Request &request) {
    // Rivals score within this call, so the rank has to be read after it; an earlier rank could be
    // out of date by the time the window is built.
    const Table table = TableOf(request, "players");
    const Dictionary entry = EntryFor(table, player);
    if (!entry)
        throw Refusal(404, "The player has no score");
    return GetWindow(table, Convert<int64_t>(entry["rank"]), request);
}

Answer Leaderboards::PostScore(const std::string &player, const Request &request) {
    const Event event = EventOf(request);
    if (StateOf(event) != "in-progress")
        throw Refusal(400, "The event is not in progress");
    const Dictionary body = request.JsonBody();
    AddScore({event.leaderboard, event.id, "players", SegmentIn(body)}, player, PointsIn(body));
    if (const Value club = ValueAt(body, "club"); !club.IsNull()) {
        const std::string id = RequiredText(club.AsDictionary(), "id");
        // Points count for a club only if it is the one the player belongs to, whatever the body
        // says.
        if (id != frame.Get<Clubs>().TeamOf(player))
            throw Refusal(403, "The player is not in that club");
        // The club gets the same points as the player, but its segment comes from the "club"
        // object, so the two can differ.
        AddScore({event.leaderboard, event.id, "clubs", SegmentIn(club.AsDictionary())}, id, PointsIn(body));
    }
    return Answer::OfStatus(204);
}

// Returns the best entries of the global segment, for each event that is over.
List Leaderboards::TopsOf(const Calendar::Entry &leaderboard, const std::string &type) {
    List tops;
    for (const Event &event : EventsOf(leaderboard)) {
        if (StateOf(event) != "finished")
            continue;
        // These events do not come from EventOf, so rivals must be brought up to date here.
        // Otherwise an event that nobody opened since its end would show old scores or no rivals.
        LetRivalsScore(event);
        // The segment is left out and so takes the default of Table, "global".
        const List entries = Entries({event.leaderboard, event.id, type}, 0, TOP_ENTRY_COUNT);
        for (const Value &each : entries) {
            const Dictionary entry = each.AsDictionary();
            entry.Set(type == "clubs" ? "clubId" : "playerId", ValueAt(entry, "id"));
            entry.Remove("id");
        }
        tops.Add(Dictionary{{"startDate", event.start}, {"entries", entries}});
    }
    return tops;
}

Answer Leaderboards::GetTops(const Request &request) {
    const Calendar::Entry *leaderboard = EntryNamedIn(request);
    if (!leaderboard)
        throw Refusal(404, "There is no such leaderboard");
    const Dictionary tops;
    // Without a "type" in the query, each type equals its own default and both are returned. An
    // unknown type matches neither and gives an empty answer.
    for (const char *type : {"players", "clubs"})
        if (request.Query("type").value_or(type) == type)
            tops.Set(type, TopsOf(*leaderboard, type));
    return Answer::OfJson(tops);
}

// --- Requests of tools ---

// Makes up players with the scores in the body: {"scores": [{"score": 40, "segment": "global"}]}
// Their ids are "fake-1", "fake-2" and so on, so that tools can name them.
Answer Leaderboards::AddFakePlayers(const Request &request) {
    const Event event = EventOf(request);
    // Finds the highest number in use in any segment of the event, or 0 if there is none: after
    // "fake-1" and "fake-3" comes "fake-4". SUBSTR counts from 1, so the digits begin at the
    // prefix's length plus 1. The cast compares numbers; as text, "9" would come after "10".
    auto number = Convert<int64_t>(database.Cell(
        "SELECT IFNULL(MAX(CAST(SUBSTR(id, ?) AS INTEGER)), 0) FROM leaderboardScores "
        "WHERE (leaderboard, event, type) = (?, ?, 'players') AND id GLOB ?",
        {int64_t(FAKE_PLAYER_PREFIX.size() + 1), event.leaderboard, event.id, std::string(FAKE_PLAYER_PREFIX) + "*"}));
    for (const Value &score : request.JsonBody()["scores"].AsList())
        AddScore({event.leaderboard, event.id, "players", SegmentIn(score.AsDictionary())},
                 std::string(FAKE_PLAYER_PREFIX) + ToText(++number), PointsIn(score.AsDictionary()));
    return Answer::OfJson(Dictionary());
}

Answer Leaderboards::SetFakeScore(const Request &request) {
    const Event event = EventOf(request);
    const std::string &player = request.arguments.at("player");
    // The segment must be read before the row is removed. AddFakePlayers gives each id a single
    // segment, so one cell is enough.
    const Value segment = database.Cell(
        "SELECT segment FROM leaderboardScores WHERE (leaderboard, event, type, id) = (?, ?, 'players', ?)",
        {event.leaderboard, event.id, player});
    // The check of the prefix keeps real players and rivals out, even if they have a score in the
    // event.
    if (segment.IsNull() || !player.starts_with(FAKE_PLAYER_PREFIX))
        throw Refusal(404, "There is no such made-up player");
    // AddScore adds to what is there, so the old row has to go first: setting 25 for a player with
    // 40 would otherwise give 65.
    const Answer done = RemovePlayer(request);
    AddScore({event.leaderboard, event.id, "players", Convert<std::string>(segment)}, player,
             PointsIn(request.JsonBody()));
    return done;
}

// Removes the player from all segments of the event but leaves points already given to a club. A
// rival who is still playing gets a new row the next time rivals score.
Answer Leaderboards::RemovePlayer(const Request &request) {
    const Event event = EventOf(request);
    const List removed = database.Column(
        "DELETE FROM leaderboardScores WHERE (leaderboard, event, type, id) = (?, ?, 'players', ?) RETURNING id",
        {event.leaderboard, event.id, request.arguments.at("player")});
    if (removed.Count() == 0)
        throw Refusal(404, "The player has no score");
    return Answer::OfJson(Dictionary());
}

BACKEND_SERVICE(Leaderboards)

}
