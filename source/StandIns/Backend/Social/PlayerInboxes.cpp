/*
 * Keeps the messages of all players in one table and serves them under /inbox/v1. Whatever enters
 * the table goes through Deliver, be it posted by a player, seeded or sent by FriendsLives.
 * Reading a whole inbox also brings it up to date: MessagesOf delivers the seed, lets FriendsLives
 * act and drops what has expired before it reads the rows. Requests about a player's own messages
 * pass Owner first, while Create leaves the decision to MayWrite.
 */
#include "StandIns/Backend/Social/PlayerInboxes.h"

#include "Foundation/Conversion.h"
#include "StandIns/Backend/Accounts/Accounts.h"
#include "StandIns/Backend/Clubs/Clubs.h"
#include "StandIns/Backend/Protocol/Trees.h"
#include "StandIns/Backend/Social/FriendsLives.h"
#include "StandIns/Backend/Social/SocialGraph.h"

namespace StandIns {

// In seconds. Deliver cuts a longer ttl to this before it multiplies by 1000, since a huge one
// from a request would overflow.
static constexpr int64_t LONGEST_MESSAGE_LIFE = 366 * 24 * 3600;
static constexpr size_t LONGEST_MESSAGE = 16 << 10;

// Only builds the refusal; it is up to the caller to throw it.
static Refusal InboxRefusal(int status, std::string_view code, std::string_view detail) {
    const Dictionary error{{"status", status}, {"code", code}, {"detail", detail}};
    return Refusal(Answer::OfJson(Dictionary{{"errors", List{error}}}, status));
}

static Dictionary MessageOfRow(const Dictionary &row) {
    // The table holds the two flags as 0 or 1, and the answer has them as booleans.
    const Dictionary attributes{{"sender", row["sender"]},
                                {"recipient", row["recipient"]},
                                {"read", Convert<bool>(row["isRead"])},
                                {"settled", Convert<bool>(row["isSettled"])},
                                {"dataType", row["dataType"]},
                                {"data", row["data"]}};
    const Dictionary meta{
        {"createdAt", row["createdAt"]}, {"updatedAt", row["updatedAt"]}, {"expiresAt", row["expiresAt"]}};
    return {{"id", row["id"]}, {"type", "Message"}, {"attributes", attributes}, {"meta", meta}};
}

Dictionary PlayerInboxes::GiftFrom(const Seed &seed, const Value &entry) {
    constexpr Seed::Part parts[] = {
        {"dataType", "a text", true}, {"ttl", "a long number", true}, {"data", "a dictionary", true}};
    // A team's reward needs these parts, too, since the game reads them.
    static constexpr Seed::Part partsOfReward[] = {{"data/RewardKey", "a text", true},
                                                   {"data/Quantity", "a number", true}};
    // Refers to partsOfReward, which is static because a constexpr variable can't hold the address
    // of an automatic one.
    constexpr Seed::PartsOfType types[] = {{"team_reward", partsOfReward}};
    const Dictionary gift = seed.CheckAll(entry, parts);
    Seed::Check(gift, types, gift["dataType"]);
    RequiredText(gift, "dataType");
    // Deliver refuses such a ttl as well, but only when a player opens his inbox, and he would
    // then get an error instead of his messages.
    if (Convert<int64_t>(gift["ttl"]) < 1)
        throw Seed::Fault("The message must last for at least a second", "ttl");
    return gift;
}

PlayerInboxes::PlayerInboxes(Frame &frame)
    : Service(frame), seeded(frame.Seed().ReadFolder(
                          "player-inbox", [&](auto, const Value &entry) { return GiftFrom(frame.Seed(), entry); })) {
    // What a player has got from the seed is noted apart from the messages themselves. Otherwise a
    // seeded message would come back after he has deleted it or it has expired.
    database.Define("CREATE TABLE IF NOT EXISTS playerMessages(id TEXT, sender TEXT, recipient TEXT, isRead INTEGER,"
                    " isSettled INTEGER, dataType TEXT, data JSON, createdAt INTEGER, updatedAt INTEGER,"
                    " expiresAt INTEGER, PRIMARY KEY(recipient, id));"
                    "CREATE TABLE IF NOT EXISTS seededMessages(player TEXT, name TEXT, PRIMARY KEY(player, name))");
    const std::string inbox = "/inbox/v1/players/{player}/messages";
    frame.OnPath("GET", inbox, [this](const Request &request) {
        return Answer::OfJson(Dictionary{{"data", MessagesOf(Owner(request))}});
    });
    frame.OnPath("POST", inbox, std::bind_front(&PlayerInboxes::Create, this));
    // The routes with {id} have no POST, so "batchDelete" isn't taken for the id of a message.
    frame.OnPath("POST", inbox + "/batchDelete", std::bind_front(&PlayerInboxes::DeleteBatch, this));
    frame.OnPath("GET", inbox + "/{id}", [this](const Request &request) {
        return Answer::OfJson(Find(Owner(request), request.arguments.at("id")));
    });
    frame.OnPath("PATCH", inbox + "/{id}", std::bind_front(&PlayerInboxes::Update, this));
    frame.OnPath("DELETE", inbox + "/{id}", [this](const Request &request) {
        // Removing a message that isn't there is no error; the answer is 204 either way.
        Remove(Owner(request), request.arguments.at("id"));
        return Answer::OfStatus(204);
    });
}

std::string PlayerInboxes::Deliver(std::string_view sender, std::string_view recipient, const Dictionary &message) {
    // A ttl that can't be read counts as 0 and is refused below.
    const int64_t seconds = Lenient<int64_t>(message, "ttl").value_or(0);
    const Value data = ValueAt(message, "data");
    if (seconds < 1 || !data.IsDictionary())
        throw InboxRefusal(400, "invalid_message", "A message needs its data and a time to live");
    const std::string id = frame.NewId();
    const int64_t now = frame.Now().UnixMilliseconds();
    // A new message is neither read nor settled, and its updatedAt equals its createdAt. The times
    // are in milliseconds: a ttl of 60 gives an expiresAt of now + 60000.
    database.Run("INSERT INTO playerMessages VALUES(?, ?, ?, 0, 0, ?, ?, ?, ?, ?)",
                 {id, sender, recipient, RequiredText(message, "dataType"), data, now, now,
                  now + std::min(seconds, LONGEST_MESSAGE_LIFE) * 1000});
    return id;
}

List PlayerInboxes::MessagesOf(std::string_view player) {
    DeliverSeed(player);
    // Act calls back into Deliver and Remove. It must not call MessagesOf, or the two would call
    // each other without end.
    frame.Get<FriendsLives>().Act(player);
    // Find merely passes over expired messages; here they leave the table.
    database.Run("DELETE FROM playerMessages WHERE recipient = ? AND expiresAt <= ?",
                 {player, frame.Now().UnixMilliseconds()});
    const List messages;
    // The rowid keeps messages in the order of their delivery even if they share a millisecond.
    for (const Dictionary &row :
         database.Rows("SELECT * FROM playerMessages WHERE recipient = ? ORDER BY rowid", {player}))
        messages.Add(MessageOfRow(row));
    return messages;
}

std::string PlayerInboxes::Owner(const Request &request) {
    const std::string caller = frame.Get<Accounts>().Caller(request);
    if (caller != request.arguments.at("player"))
        throw InboxRefusal(403, "forbidden", "The inbox is another player's");
    return caller;
}

bool PlayerInboxes::MayWrite(std::string_view sender, std::string_view recipient, std::string_view dataType) {
    // Only Create asks this. The seed and FriendsLives call Deliver directly and are not bound by
    // it.
    if (dataType != "team_reward")
        return frame.Get<SocialGraph>().AreFriends(sender, recipient);
    const std::string team = frame.Get<Clubs>().TeamOf(sender);
    // TeamOf can be empty, and two players without a team would otherwise count as teammates.
    return !team.empty() && team == frame.Get<Clubs>().TeamOf(recipient);
}

void PlayerInboxes::DeliverSeed(std::string_view player) {
    for (const auto &[name, message] : seeded) {
        if (database.Row("SELECT 1 FROM seededMessages WHERE player = ? AND name = ?", {player, name}))
            continue;
        database.Run("INSERT INTO seededMessages VALUES(?, ?)", {player, name});
        Deliver("admin", player, message);
    }
}

Dictionary PlayerInboxes::Find(std::string_view player, std::string_view id) {
    const Dictionary row = database.Row("SELECT * FROM playerMessages WHERE recipient = ? AND id = ? AND expiresAt > ?",
                                        {player, id, frame.Now().UnixMilliseconds()});
    if (!row)
        throw InboxRefusal(404, "not_found", "There is no such message");
    return MessageOfRow(row);
}

void PlayerInboxes::Remove(std::string_view player, std::string_view id) {
    database.Run("DELETE FROM playerMessages WHERE recipient = ? AND id = ?", {player, id});
}

Answer PlayerInboxes::Create(const Request &request) {
    // Owner won't do here, as the path names the recipient, and a message to anybody else would be
    // refused.
    const std::string sender = frame.Get<Accounts>().Caller(request);
    const std::string &recipient = request.arguments.at("player");
    // Tested before the body is parsed. The limit is for the whole body, not only for the
    // message's data.
    if (request.body.size() > LONGEST_MESSAGE)
        throw InboxRefusal(413, "too_long", "The message is too long");
    const Dictionary message = request.JsonBody()["data"].AsDictionary();
    if (!MayWrite(sender, recipient, RequiredText(message, "dataType")))
        throw InboxRefusal(403, "forbidden", "The player takes no such message from the sender");
    // Reads the message back from the table, so that the sender sees it in the same form as the
    // recipient.
    return Answer::OfJson(Find(recipient, Deliver(sender, recipient, message)), 201);
}

Answer PlayerInboxes::Update(const Request &request) {
    const std::string owner = Owner(request);
    const std::string &id = request.arguments.at("id");
    const Dictionary flags = request.JsonBody()["data"].AsDictionary()["attributes"].AsDictionary();
    // Writes both flags each time, not just the one that has changed. If the id is unknown, no row
    // changes, and Find answers 404.
    database.Run(
        "UPDATE playerMessages SET isRead = ?, isSettled = ?, updatedAt = ? WHERE recipient = ? AND id = ?",
        {int(flags["read"].Get<bool>()), int(flags["settled"].Get<bool>()), frame.Now().UnixMilliseconds(), owner, id});
    return Answer::OfJson(Find(owner, id));
}

Answer PlayerInboxes::DeleteBatch(const Request &request) {
    const std::string owner = Owner(request);
    const List ids = request.JsonBody()["data"].AsList();
    // Ids without a message are passed over, and the answer repeats the list as it was sent.
    for (const Value &id : ids)
        Remove(owner, id.AsText());
    return Answer::OfJson(ids);
}

BACKEND_SERVICE(PlayerInboxes)

}
