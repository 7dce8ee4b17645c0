/*
 * Keeps messages as JSON rows under one recipient address, and lets a player read and delete those
 * under any address that counts as his. Reading and deleting both get these addresses from
 * AddressesOf, so they agree on whose messages they are. Gifts from the seed become ordinary
 * messages through Send, but only when their player next reads his inbox.
 */
#include "StandIns/Backend/Protocol/PlainInbox.h"

#include "StandIns/Backend/Accounts/Accounts.h"
#include "StandIns/Backend/Protocol/PlayerStates.h"
#include "StandIns/Backend/Protocol/Trees.h"

namespace StandIns {

PlainInbox::Gift PlainInbox::Gift::From(const Seed &seed, const Value &entry) {
    constexpr Seed::Part parts[] = {{"type", "a text", true}, {"subject", "a text"}, {"data", "a dictionary", true}};
    // The game tells gifts apart by "subType", not by "type". "data" may have more keys than these.
    constexpr Seed::Part partsOfData[] = {{"data/subType", "a text", true}, {"data/quantity", "a number"}};
    // A gift needs at least one of these four keys: its amount, or what it gives.
    constexpr Seed::Part partsOfGoods[] = {{"data/quantity|airship|wearable|data", "anything", true}};
    constexpr Seed::Part partsOfBundle[] = {{"data/data/*/name", "a text", true}, {"data/data/*/amount", "a number"}};
    const Dictionary tree = seed.CheckAll(entry, parts);
    const Dictionary data = Seed::Check(tree, partsOfData)["data"].AsDictionary();
    // This one subtype may come without an amount or goods; any other gift needs at least one of
    // them.
    if (data["subType"] != Value("grant_mmb_portal"))
        Seed::Check(tree, partsOfGoods);
    Seed::Check(tree, std::array{Seed::PartsOfType{"bundle", partsOfBundle}}, data["subType"]);
    return {tree["type"], ValueAt(tree, "subject"), data};
}

PlainInbox::PlainInbox(Frame &frame)
    : Service(frame), seeded(frame.Seed().ReadFolder(
                          "inbox", [&](auto, const Value &entry) { return Gift::From(frame.Seed(), entry); })) {
    database.Define(
        "CREATE TABLE IF NOT EXISTS plainMessages(id TEXT PRIMARY KEY, recipient TEXT, message JSON);"
        "CREATE TABLE IF NOT EXISTS seededPlainMessages(player TEXT, name TEXT, PRIMARY KEY(player, name))");
    Gateway &gateway = frame.Get<Gateway>();
    gateway.OnOperation("_sm", std::bind_front(&PlainInbox::OnSend, this));
    gateway.OnOperation("_rm", std::bind_front(&PlainInbox::OnRead, this));
    gateway.OnOperation("_dm", std::bind_front(&PlainInbox::OnDelete, this));
}

std::string PlainInbox::Send(std::string_view from, std::string_view to, const Value &type, const Value &subject,
                             const Dictionary &data) {
    const std::string id = frame.NewId();
    // The id is in the message as well as in its own column: OnRead takes it from there to clear
    // messages, and clients need it for "_dm".
    const Dictionary message{{"id", id},
                             {"type", type},
                             {"fromId", from},
                             {"subject", subject},
                             {"timestamp", frame.Now().UnixMilliseconds()},
                             {"data", data}};
    database.Run("INSERT INTO plainMessages VALUES(?, ?, ?)", {id, to, message});
    return id;
}

std::array<std::string, 3> PlainInbox::AddressesOf(const Call &call) {
    const std::string socialId = frame.Get<PlayerStates>().SocialIdOf(call.player);
    const auto old = Data::Opt<std::string>(call.parameters, "inboxOldSocialId", "");
    // For "fb123", the player linked to the facebook id "123" is looked up. If that is "p7", the
    // old id counts only if the caller's social id is "pidp7". A caller without a social id never
    // matches.
    for (const auto &[prefix, kind] : {std::pair<std::string, std::string_view>{"fb", "facebook"}, {"siwa", "apple"}})
        if (old.starts_with(prefix) &&
            socialId == "pid" + frame.Get<Accounts>().PlayerOf(kind, old.substr(prefix.size())))
            return {call.player, socialId, old};
    return {call.player, socialId, ""};
}

Dictionary PlainInbox::OnSend(const Call &call) {
    const List targets = call.parameters["target"].AsList();
    // Checked before the first message is sent, so a refused call sends none. An empty target must
    // not get through: AddressesOf gives "" for an id that a player lacks, so OnRead would show
    // the message to all such players.
    if (targets.Count() > MostTargets ||
        std::ranges::any_of(targets.Items(), [](const Value &id) { return id.AsText().empty(); }))
        throw OperationRefusal(400, "The targets are too many, or one is empty");
    const std::string socialId = frame.Get<PlayerStates>().SocialIdOf(call.player);
    for (const Value &target : targets)
        Send(socialId.empty() ? call.player : socialId, target.AsText(), ValueAt(call.parameters, "type"),
             ValueAt(call.parameters, "subject"), call.parameters["params"].AsDictionary());
    return Dictionary();
}

// Runs at every read, so a gift added to the seed later still arrives. The note in
// seededPlainMessages outlasts the message, so a deleted gift doesn't come back. It is kept by
// social id, so devices that share one get the gift once between them.
void PlainInbox::DeliverSeed(const std::string &socialId) {
    for (const auto &[name, gift] : seeded) {
        if (socialId.empty() ||
            database.Row("SELECT 1 FROM seededPlainMessages WHERE player = ? AND name = ?", {socialId, name}))
            continue;
        database.Run("INSERT INTO seededPlainMessages VALUES(?, ?)", {socialId, name});
        Send("admin", socialId, gift.type, gift.subject, gift.data);
    }
}

Dictionary PlainInbox::OnRead(const Call &call) {
    const auto [client, social, old] = AddressesOf(call);
    DeliverSeed(social);
    // Without "max" the limit is -1, which means no limit in SQLite. With "offset" 1 and "max" 2,
    // messages A, B, C, D give B and C.
    const List messages = database.Column(
        "SELECT message FROM plainMessages WHERE recipient IN (?, ?, ?) ORDER BY rowid LIMIT ? OFFSET ?",
        {client, social, old, Data::Opt<int32_t>(call.parameters, "max", -1),
         Data::Opt<int32_t>(call.parameters, "offset", 0)});
    // Deletes just the messages in this answer; those that "offset" or "max" left out stay for a
    // later read.
    if (Data::Opt<bool>(call.parameters, "clear", false))
        for (const Value &message : messages)
            database.Run("DELETE FROM plainMessages WHERE id = ?", {message.AsDictionary()["id"]});
    return {{"messages", messages}};
}

Dictionary PlainInbox::OnDelete(const Call &call) {
    const auto [client, social, old] = AddressesOf(call);
    // The recipient must match too, so an id from somebody else's inbox deletes nothing. Such an
    // id, or an unknown one, is passed over without an error.
    for (const Value &id : call.parameters["ids"].AsList())
        database.Run("DELETE FROM plainMessages WHERE id = ? AND recipient IN (?, ?, ?)", {id, client, social, old});
    return Dictionary();
}

BACKEND_SERVICE(PlainInbox)

}
