/*
 * Stores club messages as whole JSON documents and returns them in the order in which they
 * arrived. Both requests go through CallingMember first, which refuses anyone whose team isn't the
 * club in the path. Post stores a message, and the client passes the id of the last one it knows
 * to Read to get what follows.
 */
#include "StandIns/Backend/Clubs/ClubChat.h"

#include "StandIns/Backend/Accounts/Accounts.h"
#include "StandIns/Backend/Clubs/ClubDocuments.h"
#include "StandIns/Backend/Clubs/ClubRefusal.h"
#include "StandIns/Backend/Clubs/Clubs.h"
#include "StandIns/Backend/Protocol/Trees.h"

namespace StandIns {

using namespace ClubDocuments;

ClubChat::ClubChat(Frame &frame) : Service(frame) {
    constexpr std::string_view path = "/clubs-chat/v1/chats/clubs/{club}/messages";
    // SQLite fills in `place` itself, since Post leaves it out, and gives a new row a higher
    // number than those present. Read sorts by it and not by the timestamp, which two messages may
    // share.
    database.Define(
        "CREATE TABLE IF NOT EXISTS clubMessages(place INTEGER PRIMARY KEY, id TEXT, club TEXT, message JSON)");
    frame.OnPath("POST", path, [this](const Request &request) { return Post(request); });
    frame.OnPath("GET", path, [this](const Request &request) { return Read(request); });
}

Answer ClubChat::Post(const Request &request) {
    const std::string player = CallingMember(request);
    const Dictionary attributes = AttributesOf(request);
    // The id, sender and time are set here and not taken from the body; the client supplies only
    // "text", which is required, and "data".
    const Dictionary message{{"id", frame.NewId()},
                             {"uid", player},
                             {"type", "Chat"},
                             {"text", RequiredText(attributes, "text")},
                             {"timestamp", frame.Now().UnixMilliseconds()},
                             {"data", OrEmpty(ValueAt(attributes, "data"))}};
    database.Run("INSERT INTO clubMessages(id, club, message) VALUES(?, ?, ?)",
                 {message["id"], request.arguments.at("club"), message});
    return Answer::OfJson(message, 201);
}

Answer ClubChat::Read(const Request &request) {
    CallingMember(request);
    const std::string &club = request.arguments.at("club");
    // An id that is missing, unknown or from another club finds no place, and the client gets the
    // latest messages instead. Otherwise it gets the oldest ones after that place: 250 new
    // messages take three requests, of 100, 100 and 50.
    const Value last = database.Cell("SELECT place FROM clubMessages WHERE club = ? AND id = ?",
                                     {club, request.Query("lastMessageId").value_or("")});
    if (!last.IsNull())
        return Answer::OfJson(
            database.Column("SELECT message FROM clubMessages WHERE club = ? AND place > ? ORDER BY place LIMIT ?",
                            {club, last, PageSize}));
    // Sorting downwards makes the limit keep the newest messages; the reversal then puts the
    // oldest of them first, as in the other answer.
    const List latest = database.Column("SELECT message FROM clubMessages WHERE club = ? ORDER BY place DESC LIMIT ?",
                                        {club, PageSize});
    std::ranges::reverse(latest.Items());
    return Answer::OfJson(latest);
}

std::string ClubChat::CallingMember(const Request &request) {
    const std::string player = frame.Get<Accounts>().Caller(request);
    RefuseIf(frame.Get<Clubs>().RequiredTeamOf(player) != request.arguments.at("club"), ClubRules::MissingUser,
             "The player is no member of this club");
    return player;
}

BACKEND_SERVICE(ClubChat)

}
