/*
 * Works out which player a request belongs to, and refuses it with 403 if its identity, signature
 * or proof is wrong. Identify() first finds or creates the player, since both checks compare
 * against that id, then checks the signature if there is one, then the proof. Three tables carry
 * the knowledge from one request to the next: the known players, the player each device belongs
 * to, and the players who have shown the shared secret.
 */
#include "StandIns/Backend/Protocol/Players.h"

#include "Foundation/Bytes.h"
#include "Foundation/Conversion.h"
#include "Foundation/Uri.h"
#include "StandIns/Backend/Accounts/Accounts.h"

namespace StandIns {

// Returns the text between the quotes of NAME="…".
static std::string QuotedPart(std::string_view authorization, std::string_view name) {
    const std::string opening = std::string(name) + "=\"";
    const size_t start = authorization.find(opening);
    if (start == authorization.npos)
        return "";
    authorization.remove_prefix(start + opening.size());
    // Without a closing quote, find() gives npos, and the whole rest of the text is returned.
    return std::string(authorization.substr(0, authorization.find('"')));
}

Players::Players(Frame &frame) : Service(frame) {
    // A text primary key leaves SQLite's implicit rowid in place, and All() orders the players by
    // it.
    database.Define("CREATE TABLE IF NOT EXISTS players(id TEXT PRIMARY KEY, firstSeen INTEGER);"
                    "CREATE TABLE IF NOT EXISTS devices(id TEXT PRIMARY KEY, player TEXT);"
                    "CREATE TABLE IF NOT EXISTS provenPlayers(id TEXT PRIMARY KEY)");
}

std::string Players::Identify(const Request &request) {
    std::string player = request.Header("X-GS-ClientId");
    if (player.empty())
        player = ByCredentials(request);
    else if (!Exists(player))
        throw Refusal(403, "The client id is not known");
    if (request.headers.contains("Authorization"))
        CheckSignature(request, player);
    CheckProof(request, player);
    return player;
}

std::string Players::ByCredentials(const Request &request) {
    const std::string device = request.Header("X-GS-DeviceId");
    std::string player = request.Header("X-GS-Last-ClientId");
    if (device.empty() && player.empty())
        throw Refusal(403, "The request names neither a player nor a device");
    // A last client id that is still known wins over the device's owner, and the device then
    // passes to that player below.
    if (!Exists(player)) {
        // An empty device id finds no owner, since none is ever stored below, so such a caller
        // gets a new id.
        const Value owner = database.Cell("SELECT player FROM devices WHERE id = ?", {device});
        player = owner.IsNull() ? frame.NewId() : std::string(owner.AsText());
        // The device's owner may be in the table already; OR IGNORE then keeps the time at which
        // they were first seen.
        database.Run("INSERT OR IGNORE INTO players VALUES(?, ?)", {player, frame.Now().UnixMilliseconds()});
    }
    if (!device.empty())
        database.Run("REPLACE INTO devices VALUES(?, ?)", {device, player});
    return player;
}

// Refuses requests with a wrong signature. The id in it may be one that is no longer known, but never another player's.
// The signed date isn't checked, since a device's clock may be wrong.
void Players::CheckSignature(const Request &request, const std::string &player) {
    const std::string authorization = request.Header("Authorization");
    const std::string credential = QuotedPart(authorization, "Credential");
    const std::string url = request.Header("X-GS-Url");
    // The key starts with the id named in the signature, not with `player`, so a signature made
    // with an id no longer known can still match. Credential "c1", game "g" and version "1.2" give
    // "c1|g|1.2".
    const std::string key = Join("|", {credential, request.arguments.at("game"), request.Header("X-GS-GameVersion")});
    // The parts are joined without separators, so their order is part of the format that the
    // client must follow.
    const std::string message = request.body + request.Header("X-GS-Date") + url + request.method +
                                request.Header("Content-Type") + request.Header("Content-Encoding");
    const bool isSound =
        authorization.starts_with("GS-HMAC-SHA256 ") &&
        EqualInConstantTime(QuotedPart(authorization, "Signature"), ToBase64(HmacSha256(message, key)));
    // Ties the signed URL to the path actually requested. Only the path is compared, so the URL
    // may name another host.
    const bool isForThisPath = Uri::TryParse(url).value_or(Uri()).AbsolutePath() == request.path;
    if (!isSound || !isForThisPath || (credential != player && Exists(credential)))
        throw Refusal(403, "The signature is wrong");
}

void Players::CheckProof(const Request &request, const std::string &player) {
    const std::string proof = request.Header("X-GS-Proof");
    // Path and body are both covered, so a proof made for one path doesn't hold for another.
    const std::string message = request.path + '\n' + request.body;
    if (EqualInConstantTime(proof, ToBase64(HmacSha256(message, frame.Get<Accounts>().SharedSecret()))))
        database.Run("INSERT OR IGNORE INTO provenPlayers VALUES(?)", {player});
    else if (!database.Cell("SELECT 1 FROM provenPlayers WHERE id = ?", {player}).IsNull())
        throw Refusal(403, "Requests for this player must be signed with the shared secret");
}

bool Players::Exists(std::string_view player) {
    return !database.Cell("SELECT 1 FROM players WHERE id = ?", {player}).IsNull();
}

DateTime Players::FirstSeen(std::string_view player) {
    return DateTime::FromUnixMilliseconds(
        Convert<int64_t>(database.Cell("SELECT firstSeen FROM players WHERE id = ?", {player})));
}

std::vector<std::string> Players::All() {
    std::vector<std::string> players;
    for (const Value &id : database.Column("SELECT id FROM players ORDER BY rowid"))
        players.emplace_back(id.AsText());
    return players;
}

std::string Players::Newest() {
    // Follows the order of insertion, not the clock times in firstSeen.
    const std::vector<std::string> players = All();
    if (players.empty())
        throw InvalidOperationError("No player has reached the backend yet");
    return players.back();
}

BACKEND_SERVICE(Players)

}
