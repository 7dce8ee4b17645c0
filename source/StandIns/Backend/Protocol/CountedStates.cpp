/*
 * Keeps players' states by counted version. Update takes the wrapper that a request starts from,
 * either sent along or stored, applies the client's changes and then at most one operation, and
 * saves the result under the new version. Save also passes the tree in the wrapper's "u" on to
 * PlayerStates, for the player and, while a social account is connected, for that account. Connect
 * reads it back from there when the account turns up with another player.
 */
#include "StandIns/Backend/Protocol/CountedStates.h"

#include "StandIns/Backend/Protocol/PlayerStates.h"
#include "StandIns/Backend/Protocol/Trees.h"

namespace StandIns {

// Save and Connect must build the same key, or a stored state isn't found again. The id "12"
// becomes "fb12" for "facebook", and "x12" for a network "x".
static std::string SocialIdOfAccount(const std::string &network, const std::string &id) {
    return (network == "facebook" ? "fb" : network) + id;
}

CountedStates::CountedStates(Frame &frame) : Service(frame) {
    database.Define("CREATE TABLE IF NOT EXISTS countedStates(player TEXT, version INTEGER, wrapper JSON,"
                    " PRIMARY KEY(player, version))");
    Gateway &gateway = frame.Get<Gateway>();
    gateway.OnRequest("stu", std::bind_front(&CountedStates::Update, this));
    // Clients in web pages ask for the player's state with "s". If they use the later version of the protocol, they
    // also send "V".
    gateway.OnBootstrap("s", [this, &frame](const Call &call) {
        return call.parameters.Has("V") ? frame.Get<PlayerStates>().OpenPage(call) : OpenPage(call);
    });
}

Dictionary CountedStates::WrapperAt(const std::string &player, int64_t version) {
    return database.Cell("SELECT wrapper FROM countedStates WHERE player = ? AND version = ?", {player, version})
        .AsDictionary();
}

void CountedStates::Save(const std::string &player, int64_t version, const Dictionary &wrapper) {
    const Dictionary tree = ValueAt(wrapper, "u").AsDictionary();
    if (!tree)
        throw Refusal(400, "The state has no \"u\"");
    database.Run("REPLACE INTO countedStates VALUES(?, ?, ?)", {player, version, wrapper});
    PlayerStates &states = frame.Get<PlayerStates>();
    states.Store(player, tree);
    if (Data::Opt<bool>(wrapper, "social.connected", false))
        states.StoreSocial(SocialIdOfAccount(Data::Get<std::string>(wrapper, "social.network"),
                                             Data::Get<std::string>(wrapper, "social.networkId")),
                           tree);
}

Dictionary CountedStates::Update(const Call &call) {
    const int64_t base = Data::Get<int32_t>(call.parameters, "v");
    // "sn" is how many changes the client has made since version "v". With "v" 7 and "sn" 2 the
    // version is 9, and an operation that returns changes makes it 10.
    int64_t version = base + Data::Opt<uint32_t>(call.parameters, "sn", 0);
    // A whole state in "s" goes before the stored one. Without it, the request can only be
    // answered if version "v" is still stored.
    Dictionary wrapper = call.parameters.Has("s") ? call.parameters["s"].AsDictionary() : WrapperAt(call.player, base);
    if (const List delta = ValueAt(call.parameters, "sd").AsList(); wrapper && delta)
        wrapper = WithDeltaIfItFits(wrapper, delta);
    // Asks the client for its state instead of refusing the request. Nothing has been written up
    // to here.
    if (!wrapper)
        return {{"s", true}, {"cmd", "get"}};

    const Dictionary answer{{"s", true}};
    // An empty list is not null: "_ss" changes nothing, yet its "ad" is sent and the version goes
    // up. An unknown operation returns null and does neither.
    if (const List delta = call.parameters.Has("an") ? RunOperation(call, wrapper) : nullptr) {
        answer.Set("ad", delta);
        wrapper = WithDelta(wrapper, delta);
        ++version;
    }
    // Keeps the version that the request is based on, in case this answer is lost and the same request comes again.
    database.Run("DELETE FROM countedStates WHERE player = ? AND version != ?", {call.player, base});
    // Replaces the base's own row if the version hasn't gone up. Otherwise at most two rows
    // remain, such as 7 and 10.
    Save(call.player, version, wrapper);
    return answer;
}

List CountedStates::RunOperation(const Call &call, const Dictionary &wrapper) {
    const std::string name = RequiredText(call.parameters, "an");
    if (name == "_sc")
        return Connect(ValueAt(call.parameters, "ap").AsDictionary(), wrapper);
    if (name == "_sd")
        return Data::Arr(ChangeOf("social", Dictionary{{"connected", false}}));
    if (name == "_ss")
        return {};
    frame.ReportUnknown("state operation " + name);
    return nullptr;
}

// Connects the social account, and returns the changes for the client. The client takes over the account's stored
// state, unless "r" is set: then its own state replaces that one.
List CountedStates::Connect(const Dictionary &account, const Dictionary &wrapper) {
    const std::string network = RequiredText(account, "n");
    const std::string id = RequiredText(account, "i");
    const List delta =
        Data::Arr(ChangeOf("social", Dictionary{{"connected", true}, {"network", network}, {"networkId", id}}));
    const Dictionary stored = frame.Get<PlayerStates>().SocialTree(SocialIdOfAccount(network, id));
    // If "u" is left out, the wrapper keeps the client's tree. Update applies the delta before it
    // saves, so the account counts as connected by then, and Save overwrites its stored state with
    // the resulting tree.
    if (stored && !Data::Opt<bool>(account, "r", false) && Value(stored) != ValueAt(wrapper, "u"))
        delta.Add(ChangeOf("u", stored));
    return delta;
}

Dictionary CountedStates::OpenPage(const Call &call) {
    // The row is the answer as it stands, so the aliases must be the client's keys. A player
    // without a stored version gets his own "0" back as version 0.
    const Dictionary newest = database.Row(
        "SELECT version AS v, wrapper AS d FROM countedStates WHERE player = ? ORDER BY version DESC", {call.player});
    return newest ? newest : Dictionary{{"v", 0}, {"d", Data::Get<Dictionary>(call.parameters, "0")}};
}

BACKEND_SERVICE(CountedStates)

}
