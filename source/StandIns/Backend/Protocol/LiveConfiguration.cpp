#include "StandIns/Backend/Protocol/LiveConfiguration.h"

#include "StandIns/Backend/Protocol/Trees.h"

namespace StandIns {

static List ListOrEmpty(const Value &value) { return value.IsNull() ? List() : value.AsList(); }

// Returns `entry` unchanged. For the root "__gs", checks that "quests" is a dictionary, since the calendar adds quests
// to it.
static Value RootFrom(const std::string &name, const Value &entry) {
    constexpr Seed::Part parts[] = {{"quests", "a dictionary"}};
    return name == "__gs" ? Value(Seed::Check(entry, parts)) : entry;
}

LiveConfiguration::LiveConfiguration(Frame &frame) : Service(frame) {
    for (const auto &[name, root] : frame.Seed().ReadFolder("config", RootFrom))
        seeded.Set(name, root);
    database.Define("CREATE TABLE IF NOT EXISTS configurations(version INTEGER PRIMARY KEY, tree JSON);"
                    "CREATE TABLE IF NOT EXISTS heldConfigurations(player TEXT PRIMARY KEY, version INTEGER);"
                    "CREATE TABLE IF NOT EXISTS fingerprintedPlayers(player TEXT PRIMARY KEY)");
    Gateway &gateway = frame.Get<Gateway>();
    gateway.OnOutOfBand("c", std::bind_front(&LiveConfiguration::Update, this));
    gateway.OnBootstrap("c", [this](const Call &call) {
        const Dictionary tree = TreeOfPlayer(call.player);
        return Dictionary{{"v", Remember(tree)}, {"d", tree}};
    });
}

const LiveConfiguration::Current &LiveConfiguration::Now() {
    const List state;
    state.Add(Changes());
    for (const Contributor &contributor : contributors)
        state.Add(contributor.state());
    if (Value(state) == Value(current.state))
        return current;
    const Dictionary tree = Data::Clone(seeded);
    for (const Contributor &contributor : contributors)
        contributor.contribute(tree);
    // Writes the tree as JSON and reads it again, so that its numbers have the same types as in a stored tree.
    const Dictionary read = Json::Parse(Json::Stringify(Data::ApplyDeltaInPlace(tree, Changes()))).AsDictionary();
    current = {state, read, VersionOf(read)};
    return current;
}

Dictionary LiveConfiguration::Tree() { return Data::Clone(Now().tree); }

int32_t LiveConfiguration::Version() { return Now().version; }

List LiveConfiguration::Changes() { return ListOrEmpty(frame.Kept("configurationChanges")); }

void LiveConfiguration::Change(std::string_view path, const Value &value) {
    const List changes = Changes();
    changes.Add(ChangeOf(path, frame.Seed().Resolve(value)));
    frame.Keep("configurationChanges", changes);
    // Builds the tree at once, so that an invalid path throws here and not in every request.
    Tree();
}

List LiveConfiguration::Labels() { return ListOrEmpty(frame.Kept("configurationLabels")); }

void LiveConfiguration::SetLabels(const List &labels) { frame.Keep("configurationLabels", labels); }

void LiveConfiguration::AddContributor(Contributor contributor) { contributors.push_back(std::move(contributor)); }

void LiveConfiguration::SetVariants(std::function<Variant(const std::string &player)> found) {
    variants = std::move(found);
}

LiveConfiguration::Variant LiveConfiguration::VariantOf(const std::string &player) {
    return variants ? variants(player) : Variant();
}

List LiveConfiguration::LabelsWith(const Variant &variant) {
    const List labels;
    for (const List &some : {Labels(), variant.labels}) {
        for (const Value &label : some)
            labels.Add(label);
    }
    return labels;
}

Dictionary LiveConfiguration::TreeWith(const List &deltas) {
    Dictionary tree = Tree();
    // An invalid delta is left out, since it must not end the requests of all players.
    for (const Value &delta : deltas)
        if (const Dictionary changed = IsDelta(delta) ? WithDeltaIfItFits(tree, delta.AsList()) : nullptr)
            tree = changed;
    return tree;
}

int32_t LiveConfiguration::Remember(const Dictionary &tree, const std::string &fingerprint) {
    const int32_t known = tree == current.tree ? current.version : 0;
    const int32_t version = !fingerprint.empty() ? VersionOf(List{tree, fingerprint}) : known ? known : VersionOf(tree);
    // Only new trees are stored: every request comes here, and writing the tree out takes longer than all else.
    if (database.Cell("SELECT 1 FROM configurations WHERE version = ?", {version}).IsNull())
        database.Run("INSERT INTO configurations VALUES(?, ?)", {version, tree});
    return version;
}

Dictionary LiveConfiguration::TreeOf(int64_t version) {
    return database.Cell("SELECT tree FROM configurations WHERE version = ?", {version}).AsDictionary();
}

// Returns the version that the client has acknowledged: 0 if it has none, or asks for a full copy.
int64_t LiveConfiguration::AcknowledgedVersion(const Call &call) {
    if (call.parameters)
        database.Run("REPLACE INTO heldConfigurations VALUES(?, ?)",
                     {call.player, Data::Opt<int64_t>(call.parameters, "a", 0)});
    const Dictionary held = database.Row("SELECT version FROM heldConfigurations WHERE player = ?", {call.player});
    return Data::Opt<int64_t>(held, "version", 0);
}

Dictionary LiveConfiguration::Update(const Call &call) {
    if (ValueAt(call.parameters, "cmd") == Value("ign"))
        return nullptr;
    const Variant variant = VariantOf(call.player);
    const Dictionary tree = variant.deltas.IsEmpty() ? Now().tree : TreeWith(variant.deltas);
    const int32_t version = Remember(tree, variant.fingerprint);
    const int64_t acknowledged = AcknowledgedVersion(call);
    if (acknowledged == version)
        return nullptr;
    const Dictionary held = TreeOf(acknowledged);
    const List delta = held ? ExactDelta(held, tree) : nullptr;
    const Dictionary news =
        delta ? Dictionary{{"b", acknowledged}, {"v", version}, {"d", delta}} : Dictionary{{"v", version}, {"c", tree}};
    news.Set("l", LabelsWith(variant));
    AddFingerprint(news, call.player, variant.fingerprint);
    return news;
}

// A null fingerprint tells a client that it has none any more, so it is only sent to those who have had one.
void LiveConfiguration::AddFingerprint(const Dictionary &news, const std::string &player,
                                       const std::string &fingerprint) {
    if (!fingerprint.empty())
        database.Run("INSERT OR IGNORE INTO fingerprintedPlayers VALUES(?)", {player});
    else if (database.Cell("SELECT 1 FROM fingerprintedPlayers WHERE player = ?", {player}).IsNull())
        return;
    news.Set("cf", fingerprint.empty() ? Value() : Value(fingerprint));
}

BACKEND_SERVICE(LiveConfiguration)

}
