#include "StandIns/Backend/Protocol/PlayerStates.h"

#include "StandIns/Backend/Protocol/Trees.h"

namespace StandIns {

static std::string TextOrEmpty(const Dictionary &tree, std::string_view key) {
    return Data::Opt<std::string>(tree, key, "");
}

// Whether the device's newest level is below that of the stored tree. False if the update is a delta, which need not
// contain the level.
static bool IsBehind(const Value &update, const Dictionary &stored) {
    const auto levelIn = [](const Dictionary &tree) { return Data::Opt<int32_t>(tree, "unlockedLevel", 1); };
    return update.IsDictionary() && levelIn(update.AsDictionary()) < levelIn(stored);
}

// The number of a version such as "12" or "12:SOCIAL-ID".
static int64_t NumberIn(std::string_view version) {
    return TryParse<int64_t>(version.substr(0, version.find(':'))).value_or(0);
}

// Appended to an update's base version if the update is a whole tree, not a delta.
static constexpr char wholeTree = '*';

static std::string DigestOf(const Value &update) {
    const std::string text = Json::Stringify(Json::WithSortedKeys(update));
    return ToHex(Sha256(ByteView(reinterpret_cast<const uint8_t *>(text.data()), text.size())));
}

static List ChangesFrom(const List &changes, size_t first) {
    const List rest;
    for (const Value &change : changes.Items().subspan(first))
        rest.Add(change);
    return rest;
}

std::string PlayerStates::State::VersionText() const {
    return ToText(version) + (socialId.empty() ? "" : ":" + socialId);
}

// Whether the device's version names this social id. The player who began this state (adopter) may also send a version
// without an id: his device doesn't know it yet, or has lost its files.
bool PlayerStates::State::IsOnDevice(std::string_view caller, std::string_view deviceVersion) const {
    return deviceVersion.ends_with(":" + socialId) || (adopter == caller && !Contains(deviceVersion, ":"));
}

Dictionary PlayerStates::State::Current() const {
    return tree ? Data::ApplyDelta(tree, ChangesFrom(changes, sentChanges)) : nullptr;
}

PlayerStates::PlayerStates(Frame &frame) : Service(frame), seeded(frame.Seed().ReadFolder("states")) {
    database.Define("CREATE TABLE IF NOT EXISTS states(player TEXT, socialId TEXT, version INTEGER, tree JSON,"
                    " changes JSON, sentChanges INTEGER, adopter TEXT, agent TEXT, PRIMARY KEY(player, socialId));"
                    "CREATE TABLE IF NOT EXISTS playedStates(player TEXT PRIMARY KEY, socialId TEXT);"
                    "CREATE TABLE IF NOT EXISTS updates(socialId TEXT, player TEXT, version INTEGER, base TEXT,"
                    " digest TEXT, PRIMARY KEY(socialId, player, version))");
    Gateway &gateway = frame.Get<Gateway>();
    gateway.OnRequest("srcv", std::bind_front(&PlayerStates::Offer, this));
    gateway.OnRequest("dsu", std::bind_front(&PlayerStates::Update, this));
    gateway.OnRequest("wsu", std::bind_front(&PlayerStates::UpdateFromPage, this));
    // The first request of a device on which an older client was last used. It has only the social id.
    gateway.OnBootstrap("sm", std::bind_front(&PlayerStates::Update, this));
}

PlayerStates::State PlayerStates::Load(std::string_view player, std::string_view socialId) {
    State state{.player = std::string(socialId.empty() ? player : ""), .socialId = std::string(socialId)};
    const Dictionary row =
        database.Row("SELECT * FROM states WHERE player = ? AND socialId = ?", {state.player, socialId});
    if (!row) {
        if (const auto found = seeded.find(state.socialId); found != seeded.end()) {
            state.tree = Data::Clone(found->second);
            state.version = 1;
        }
        return state;
    }
    state.version = row["version"].Get<int64_t>();
    state.tree = row["tree"].AsDictionary();
    state.changes = row["changes"].AsList();
    state.sentChanges = size_t(row["sentChanges"].Get<int64_t>());
    state.adopter = row["adopter"].AsText();
    state.agent = row["agent"].AsText();
    return state;
}

void PlayerStates::Save(const State &state) {
    database.Run("REPLACE INTO states VALUES(?, ?, ?, ?, ?, ?, ?, ?)",
                 {state.player, state.socialId, state.version, state.tree, state.changes, state.sentChanges,
                  state.adopter, state.agent});
}

PlayerStates::State PlayerStates::PlayedBy(std::string_view player) { return Load(player, SocialIdOf(player)); }

void PlayerStates::PlayOn(std::string_view player, const State &state) {
    Save(state);
    database.Run("REPLACE INTO playedStates VALUES(?, ?)", {player, state.socialId});
    if (!state.socialId.empty())
        database.Run("UPDATE states SET adopter = '' WHERE adopter = ? AND socialId != ?", {player, state.socialId});
}

Dictionary PlayerStates::Tree(std::string_view player) { return PlayedBy(player).Current(); }

void PlayerStates::Change(std::string_view player, std::string_view path, const Value &value) {
    const State state = PlayedBy(player);
    if (!state.tree)
        throw InvalidOperationError("The player has no state yet");
    state.changes.Add(ChangeOf(path, value));
    // Builds the tree at once, so that an invalid path throws here and not in every update.
    state.Current();
    Save(state);
}

void PlayerStates::Replace(std::string_view player, const Dictionary &tree) {
    const State state = PlayedBy(player);
    if (!state.tree)
        return Store(player, tree);
    // Each change replaces or removes a whole top-level key, which works on any tree that the device may have by now.
    // In the key's path, "." and "[" are escaped.
    const auto pathOf = [](std::string_view key) {
        return Foundation::Replace(Foundation::Replace(key, ".", "\\."), "[", "\\[");
    };
    for (const auto &[key, value] : state.Current()) {
        if (!tree.Has(key))
            state.changes.Add(ChangeOf(pathOf(key), nullptr));
    }
    for (const auto &[key, value] : tree)
        state.changes.Add(ChangeOf(pathOf(key), value));
    Save(state);
}

void PlayerStates::Store(std::string_view player, const Dictionary &tree) {
    State state = PlayedBy(player);
    state.tree = tree;
    ++state.version;
    Save(state);
}

std::string PlayerStates::SocialIdOf(std::string_view player) {
    return TextOrEmpty(database.Row("SELECT socialId FROM playedStates WHERE player = ?", {player}), "socialId");
}

Dictionary PlayerStates::SocialTree(std::string_view socialId) { return Load("", socialId).Current(); }

Dictionary PlayerStates::TreeOfAccount(std::string_view player) { return SocialTree("pid" + std::string(player)); }
std::string PlayerStates::PlayerOfAccount(std::string_view player) {
    return TextOrEmpty(database.Row("SELECT player FROM playedStates WHERE socialId = ? ORDER BY rowid DESC",
                                    {"pid" + std::string(player)}),
                       "player");
}

void PlayerStates::StoreSocial(std::string_view socialId, const Dictionary &tree) {
    Save({.socialId = std::string(socialId), .version = Load("", socialId).version + 1, .tree = tree});
}

// Removes the state of a social id. The players of this state go on with copies of their own.
void PlayerStates::RemoveSocial(std::string_view socialId) {
    const Dictionary tree = SocialTree(socialId);
    for (const Value &player : database.Column("SELECT player FROM playedStates WHERE socialId = ?", {socialId})) {
        const State own = Load(player.AsText(), "");
        PlayOn(player.AsText(), {.player = own.player, .version = own.version + 1, .tree = tree});
    }
    database.Run("DELETE FROM states WHERE player = '' AND socialId = ?", {socialId});
    database.Run("DELETE FROM updates WHERE socialId = ?", {socialId});
}

PlayerStates::LastUpdate PlayerStates::LastUpdateOf(std::string_view player, std::string_view socialId) {
    const Dictionary row = database.Row(
        "SELECT base, version FROM updates WHERE player = ? AND socialId = ? ORDER BY version DESC LIMIT 1",
        {player, socialId});
    return row ? LastUpdate{std::string(row["base"].AsText()), row["version"].Get<int64_t>()} : LastUpdate();
}

void PlayerStates::NoteUpdate(std::string_view player, const State &state, std::string_view base,
                              std::string_view digest) {
    database.Run("REPLACE INTO updates VALUES(?, ?, ?, ?, ?)", {state.socialId, player, state.version, base, digest});
    database.Run("DELETE FROM updates WHERE socialId = ? AND player = ? AND version <= (SELECT version FROM updates"
                 " WHERE socialId = ? AND player = ? ORDER BY version DESC LIMIT 1 OFFSET ?)",
                 {state.socialId, player, state.socialId, player, UPDATES_KEPT});
}

// Whether the device has sent this update before. Not only its last update counts: a device that was put back to an
// older state repeats an older one.
bool PlayerStates::HasHad(std::string_view player, std::string_view socialId, std::string_view base,
                          const Value &update) {
    return bool(
        database.Row("SELECT version FROM updates WHERE player = ? AND socialId = ? AND base IN (?, ?) AND digest = ?",
                     {player, socialId, base, std::string(base) + wholeTree, DigestOf(update)}));
}

Dictionary PlayerStates::Offer(const Call &call) {
    const Dictionary tree = Tree(call.player);
    return tree ? Dictionary{{"s", true}, {"u", tree}} : Dictionary{{"s", true}};
}

Dictionary PlayerStates::Update(const Call &call) {
    const std::string socialId = TextOrEmpty(call.parameters, "s");
    const std::string version = TextOrEmpty(call.parameters, "v");
    const Value update = ValueAt(call.parameters, "u");
    State state = Load(call.player, socialId);
    bool isCurrent = state.tree && version == state.VersionText();

    if (!socialId.empty() && !state.tree) {
        state = PlayedBy(call.player);
        isCurrent = state.tree && version == state.VersionText();
        state.player.clear();
        state.socialId = socialId;
        state.adopter = call.player;
    } else if (!socialId.empty() && !isCurrent) {
        // The device has an old version, so its update is dropped, and it is sent the current tree. There are two
        // exceptions: it only repeats the latest change, or it has lost its files and gone on with the tree from Offer.
        //
        // The player's id alone doesn't show a repetition, since a copy of the device has the same one.
        const bool isOnDevice = state.IsOnDevice(call.player, version);
        const LastUpdate last = LastUpdateOf(call.player, socialId);
        const bool wasWhole = last.base.ends_with(wholeTree);
        const std::string lastBase = last.base.substr(0, last.base.size() - wasWhole);
        const bool hasVersion = Contains(version, ":"), hasHad = HasHad(call.player, socialId, version, update);
        const bool isRepeated =
            last.version > 0 && lastBase == version && (hasHad || update.IsDictionary() || !hasVersion);
        const bool isOutdated = hasVersion ? NumberIn(version) < state.version : isRepeated;
        const bool isLatest = !isOutdated || (isRepeated && last.version == state.version);
        if (!isOnDevice || !isLatest || IsBehind(update, state.tree)) {
            const Dictionary answer{{"s", true}, {"v", state.VersionText()}, {"u", state.tree}, {"sc", true}};
            // Tells the device that this update had already arrived. Normally it must be identical for that (hasHad),
            // since any other may contain new changes.
            if (isOnDevice && (hasHad || (isRepeated && wasWhole)))
                answer.Set("t", true);
            return answer;
        }
    }

    const int64_t before = state.version;
    const std::string digest = DigestOf(update);
    const Dictionary answer = Apply(state, isCurrent, update);
    if (answer.Has("v"))
        PlayOn(call.player, state);
    if (!socialId.empty()) {
        if (state.version != before)
            NoteUpdate(call.player, state, update.IsDictionary() ? version + wholeTree : version, digest);
        answer.Set("sc", true);
    }
    return answer;
}

Dictionary PlayerStates::Apply(State &state, bool isCurrent, const Value &update) {
    const bool isWhole = update.IsDictionary();
    const List delta = isWhole || update.IsNull() ? List() : update.AsList();
    const Dictionary uploaded = isWhole     ? update.AsDictionary()
                                : isCurrent ? WithDeltaIfItFits(state.tree, delta)
                                            : nullptr;
    if (!uploaded)
        return {{"s", true}};
    // A device that has the current version has also received the changes that were sent with it. These are dropped.
    if (isCurrent)
        state.changes = ChangesFrom(state.changes, state.sentChanges);

    // Clients answer each new version with another update, so without a change the version must stay.
    if (isWhole || !state.changes.IsEmpty() || Value(uploaded) != Value(state.tree))
        ++state.version;
    state.tree = Data::ApplyDelta(uploaded, Data::Clone(state.changes));
    state.sentChanges = state.changes.Count();

    const Dictionary answer{{"s", true}, {"v", state.VersionText()}};
    if (!state.changes.IsEmpty())
        answer.Set("u", state.changes);
    return answer;
}

Dictionary PlayerStates::OpenPage(const Call &call) {
    State state = Load(call.player, RequiredText(call.parameters, "s"));
    if (!state.tree) {
        state.tree = Data::Clone(Data::Get<Dictionary>(call.parameters, "0"));
        state.version = 1;
    }
    if (!state.tree)
        throw Refusal(400, "\"0\" must be a tree");
    state.agent = frame.NewId();
    PlayOn(call.player, state);
    return {{"a", state.agent}, {"v", state.VersionText()}, {"u", state.tree}};
}

Dictionary PlayerStates::UpdateFromPage(const Call &call) {
    constexpr int stateBranching = 900;
    const State state = Load(call.player, RequiredText(call.parameters, "s"));
    if (!state.agent.empty() && state.agent != TextOrEmpty(call.parameters, "a"))
        return {{"s", false}, {"e", stateBranching}, {"m", "The game has been opened elsewhere"}};
    return Update(call);
}

BACKEND_SERVICE(PlayerStates)

}
