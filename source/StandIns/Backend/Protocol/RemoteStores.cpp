/*
 * Keeps one tree per store key, with a version and the id of the agent that opened it last. Open()
 * gives out a new agent id at each start, and Update() refuses any other agent once the store
 * exists, which shuts out the earlier client.
 */
#include "StandIns/Backend/Protocol/RemoteStores.h"

#include "StandIns/Backend/Protocol/Trees.h"

namespace StandIns {

RemoteStores::RemoteStores(Frame &frame) : Service(frame) {
    database.Define("CREATE TABLE IF NOT EXISTS stores(key TEXT PRIMARY KEY, agent TEXT, version INTEGER, tree JSON)");
    frame.Get<Gateway>().OnBootstrap("p", std::bind_front(&RemoteStores::Open, this));
    frame.Get<Gateway>().OnRequest("rsc", std::bind_front(&RemoteStores::Update, this));
}

Dictionary RemoteStores::Tree(std::string_view key) {
    return database.Cell("SELECT tree FROM stores WHERE key = ?", {key}).AsDictionary();
}

Dictionary RemoteStores::Open(const Call &call) {
    constexpr int keepAliveMilliseconds = 60'000;
    const std::string key = RequiredText(call.parameters, "k");
    // A new store starts with version 1 and an empty tree; an existing one keeps both and only
    // changes its agent.
    database.Run("INSERT INTO stores VALUES(?, ?, 1, '{}') ON CONFLICT DO UPDATE SET agent = excluded.agent",
                 {key, frame.NewId()});
    const Dictionary store = database.Row("SELECT * FROM stores WHERE key = ?", {key});
    return {{"a", store["agent"]},
            {"v", Convert<std::string>(store["version"])},
            {"p", keepAliveMilliseconds},
            {"d", store["tree"]}};
}

Dictionary RemoteStores::Update(const Call &call) {
    const std::string key = RequiredText(call.parameters, "k");
    const std::string agent = RequiredText(call.parameters, "a");
    const Dictionary store = database.Row("SELECT * FROM stores WHERE key = ?", {key});
    if (store && store["agent"].AsText() != agent)
        throw Refusal(409, "The store has been opened elsewhere");

    // A store that was never opened counts as version 0, so its first whole tree is saved as
    // version 1.
    int64_t version = Data::Opt<int64_t>(store, "version", 0);
    const Value change = ValueAt(call.parameters, "d");
    const bool isWhole = change.IsDictionary();
    // A whole tree is taken whatever the version, but a delta must build on the stored one: with 5
    // stored, a delta for "4" gets an empty answer.
    if (!isWhole && (!store || RequiredText(call.parameters, "v") != ToText(version)))
        return {};
    if (!change.IsNull()) {
        const Value tree = isWhole ? change : WithDeltaIfItFits(store["tree"].AsDictionary(), change.AsList());
        if (tree.IsNull())
            return {};
        // A delta that changes nothing keeps the version.
        if (isWhole || tree != store["tree"])
            database.Run("REPLACE INTO stores VALUES(?, ?, ?, ?)", {key, agent, ++version, tree});
    }
    return {{"v", ToText(version)}};
}

BACKEND_SERVICE(RemoteStores)

}
