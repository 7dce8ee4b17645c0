/*
 * Takes log entries in two ways. Numbered entries come out of band, are stored by player and
 * number, and are acknowledged with the number to send next, so that a gap can be noticed and
 * asked for. Batches come by POST and are stored whole. Both tables are trimmed by rowid after new
 * rows went in.
 */
#include "StandIns/Backend/Protocol/ClientLogs.h"

#include "StandIns/Backend/Protocol/Trees.h"

namespace StandIns {

// Counts for all players together, so a player who logs much can push out the entries of others.
static constexpr int keptLogEntries = 10'000;
static constexpr int keptLogBatches = 500;

ClientLogs::ClientLogs(Frame &frame) : Service(frame) {
    database.Define(
        "CREATE TABLE IF NOT EXISTS logEntries(player TEXT, number INTEGER, entry JSON, PRIMARY KEY(player, number));"
        "CREATE TABLE IF NOT EXISTS logPositions(player TEXT PRIMARY KEY, expected INTEGER, gapEnd INTEGER);"
        "CREATE TABLE IF NOT EXISTS logBatches(body JSON)");
    frame.Get<Gateway>().OnOutOfBand("l", std::bind_front(&ClientLogs::TakeEntries, this));
    frame.OnPath("POST", "/logs/submit", std::bind_front(&ClientLogs::TakeBatch, this));
}

List ClientLogs::Entries(std::string_view player) {
    return database.Column("SELECT entry FROM logEntries WHERE player = ? ORDER BY number", {player});
}

List ClientLogs::Batches() { return database.Column("SELECT body FROM logBatches ORDER BY rowid"); }

Dictionary ClientLogs::TakeEntries(const Call &call) {
    if (!call.parameters)
        return nullptr;
    const int64_t first = Data::Get<int32_t>(call.parameters, "s");
    int64_t number = first;
    for (const Value &entry : Data::Get<List>(call.parameters, "e"))
        database.Run("REPLACE INTO logEntries VALUES(?, ?, ?)", {call.player, number++, entry.AsDictionary()});
    database.Run("DELETE FROM logEntries WHERE rowid <= (SELECT max(rowid) FROM logEntries) - ?", {keptLogEntries});
    return {{"s", Acknowledge(call.player, first, number, call.parameters.Has("l"))}};
}

// Returns the number of the entry that the client is to send next. Missing entries are asked for once, unless the
// client says that it has lost some.
int64_t ClientLogs::Acknowledge(const std::string &player, int64_t first, int64_t end, bool hasLostSome) {
    const Dictionary position = database.Row("SELECT * FROM logPositions WHERE player = ?", {player});
    const int64_t expected = Data::Opt<int64_t>(position, "expected", 0);
    // For example, 5 is expected but the entries 8 and 9 arrive: the answer is 5, and 8 is stored
    // as gapEnd. If the client starts at 8 again, it doesn't have the missing ones, and as 8 isn't
    // greater than gapEnd, the answer is now 10. Without gapEnd, both sides would repeat this
    // forever.
    const bool asksAgain = first > std::max(expected, Data::Opt<int64_t>(position, "gapEnd", 0)) && !hasLostSome;
    const int64_t acknowledged = asksAgain ? expected : end;
    database.Run("REPLACE INTO logPositions VALUES(?, ?, ?)", {player, acknowledged, asksAgain ? first : 0});
    return acknowledged;
}

Answer ClientLogs::TakeBatch(const Request &request) {
    const Dictionary body = request.JsonBody();
    if (!ValueAt(body, "logs").IsList())
        throw Refusal(400, "\"logs\" must be a list");
    database.Run("INSERT INTO logBatches VALUES(?)", {body});
    database.Run("DELETE FROM logBatches WHERE rowid <= (SELECT max(rowid) FROM logBatches) - ?", {keptLogBatches});
    return Answer::OfJson(Dictionary());
}

BACKEND_SERVICE(ClientLogs)

}
