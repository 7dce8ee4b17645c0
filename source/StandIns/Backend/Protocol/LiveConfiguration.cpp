#include "StandIns/Backend/Protocol/LiveConfiguration.h"

#include "StandIns/Backend/Protocol/Trees.h"

namespace StandIns {

static List ListOrEmpty(const Value &value) { return value.IsNull() ? List() : value.AsList(); }

LiveConfiguration::LiveConfiguration(Frame &frame) : Service(frame), seeded(frame.Seed().Trees("config")) {
    database.Define("CREATE TABLE IF NOT EXISTS configurations(version INTEGER PRIMARY KEY, tree JSON);"
                    "CREATE TABLE IF NOT EXISTS heldConfigurations(player TEXT PRIMARY KEY, version INTEGER)");
    Gateway &gateway = frame.Get<Gateway>();
    gateway.OnOutOfBand("c", std::bind_front(&LiveConfiguration::Update, this));
    gateway.OnBootstrap("c", [this](const Call &) {
        const Dictionary tree = Tree();
        return Dictionary{{"v", Remember(tree)}, {"d", tree}};
    });
}

Dictionary LiveConfiguration::Tree() {
    const Dictionary tree = Data::Clone(seeded);
    for (const auto &contributor : contributors)
        contributor(tree);
    // Read again, so that its numbers have the kinds of a stored tree's.
    return Json::Parse(Json::Stringify(Data::ApplyDeltaInPlace(tree, Changes()))).AsDictionary();
}

int32_t LiveConfiguration::Version() { return VersionOf(Tree()); }

List LiveConfiguration::Changes() { return ListOrEmpty(frame.Kept("configurationChanges")); }

void LiveConfiguration::Change(std::string_view path, const Value &value) {
    const List changes = Changes();
    changes.Add(ChangeOf(path, frame.Seed().Resolve(value)));
    frame.Keep("configurationChanges", changes);
    // A path that is none fails here, not in every request.
    Tree();
}

List LiveConfiguration::Labels() { return ListOrEmpty(frame.Kept("configurationLabels")); }

void LiveConfiguration::SetLabels(const List &labels) { frame.Keep("configurationLabels", labels); }

void LiveConfiguration::AddContributor(std::function<void(const Dictionary &tree)> contributor) {
    contributors.push_back(std::move(contributor));
}

int32_t LiveConfiguration::Remember(const Dictionary &tree) {
    const int32_t version = VersionOf(tree);
    database.Run("INSERT OR IGNORE INTO configurations VALUES(?, ?)", {version, tree});
    return version;
}

Dictionary LiveConfiguration::TreeOf(int64_t version) {
    return database.Cell("SELECT tree FROM configurations WHERE version = ?", {version}).AsDictionary();
}

// 0 for a client that has none, or that asks for a full copy.
int64_t LiveConfiguration::AcknowledgedVersion(const Call &call) {
    if (call.parameters)
        database.Run("REPLACE INTO heldConfigurations VALUES(?, ?)",
                     {call.player, Data::Opt<int64_t>(call.parameters, "a", 0)});
    const Dictionary held = database.Row("SELECT version FROM heldConfigurations WHERE player = ?", {call.player});
    return Data::Opt<int64_t>(held, "version", 0);
}

Dictionary LiveConfiguration::Update(const Call &call) {
    if (EntryOf(call.parameters, "cmd") == Value("ign"))
        return nullptr;
    const Dictionary tree = Tree();
    const int32_t version = Remember(tree);
    const int64_t acknowledged = AcknowledgedVersion(call);
    if (acknowledged == version)
        return nullptr;
    const Dictionary held = TreeOf(acknowledged);
    if (const List delta = held ? ExactDelta(held, tree) : nullptr)
        return {{"b", acknowledged}, {"v", version}, {"d", delta}, {"l", Labels()}};
    return {{"v", version}, {"c", tree}, {"l", Labels()}};
}

BACKEND_SERVICE(LiveConfiguration)

}
