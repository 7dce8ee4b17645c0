/*
 * Turns configurations into what a client downloads: an archive of packed roots for a base, and
 * archives of transforms that lead from there to the player's version and on to his whitelist.
 * Announce (out of band) and Poll (by POST) compare what the client has with what it should have,
 * and name the new token and whitelist. The client then puts these into the GET paths. Both must
 * be resolvable by then, so CurrentToken has the tree remembered and WhitelistOf stores the
 * changes before either id is sent.
 */
#include "StandIns/Backend/Protocol/ConfigurationTokens.h"

#include "CommonSdk/Data/Fingerprint.h"
#include "GameServices/data/BinaryData.h"
#include "GameServices/util/NumericUtils.h"
#include "GameServices/xform/JXform.h"
#include "StandIns/Backend/Protocol/LiveConfiguration.h"
#include "StandIns/Backend/Protocol/Trees.h"

namespace StandIns {

namespace {

using gs::util::NumericUtils;

// Means "no whitelist" in both directions: a client that reports none is taken to hold this, and
// it is sent when a player's whitelist has been removed.
const std::string noWhitelist = "AAAAAAAAAAA=";

// Error codes, as the client knows them.
enum class ConfigError { BadTransform = 15, BaseNotFound = 19, BadId = 32 };

Refusal ConfigRefusal(int status, ConfigError code, std::string_view message) {
    return Refusal(Answer::OfJson(Dictionary{{"code", int(code)}, {"message", message}}, status));
}

// Depends on the bytes alone, so the same content gets the same id again. The text is URL-safe
// because ids become parts of paths.
std::string FingerprintName(ByteView bytes) {
    return NumericUtils::ToBase64URLSafe(Kelvane::CommonSdk::Fingerprint(bytes).ToLong());
}

// A root that is missing counts as empty.
Bytes PackedRoot(const Dictionary &roots, std::string_view name) {
    const Dictionary root = DictionaryAt(roots, name);
    return *gs::data::BinaryData(root ? root : Dictionary()).Data();
}

std::string BaseArchive(const Dictionary &roots) {
    FileSet entries;
    for (const auto &[name, root] : roots) {
        if (root.IsDictionary())
            entries[std::string(name)] = ByteView(PackedRoot(roots, name)).Text();
    }
    return MakeArchive(entries);
}

// Goes over the roots of both sides, since a root may exist on one side only; PackedRoot then
// supplies an empty one for the other. With "a" and "b" before and "b" and "c" after, it visits a,
// b, b, c; the second "b" just overwrites the same entry. A root for which toByteArray returns
// nothing gets no entry.
Answer TransformsBetween(const Dictionary &from, const Dictionary &to) {
    FileSet entries;
    for (const Dictionary &roots : {from, to}) {
        for (const auto &[name, root] : roots) {
            const gs::xform::JXform transform(PackedRoot(from, name), PackedRoot(to, name));
            if (transform.isError())
                throw ConfigRefusal(500, ConfigError::BadTransform, transform.ErrorMessage());
            if (const std::optional<Bytes> bytes = transform.toByteArray())
                entries[std::string(name)] = ByteView(*bytes).Text();
        }
    }
    return Answer::OfBytes(MakeArchive(entries), "application/zip");
}

}

ConfigurationTokens::ConfigurationTokens(Frame &frame) : Service(frame) {
    database.Define("CREATE TABLE IF NOT EXISTS heldTokens(player TEXT PRIMARY KEY, token TEXT, whitelist TEXT);"
                    "CREATE TABLE IF NOT EXISTS whitelisted(player TEXT PRIMARY KEY, changes JSON);"
                    "CREATE TABLE IF NOT EXISTS whitelists(id TEXT PRIMARY KEY, changes JSON)");
    frame.Get<Gateway>().OnOutOfBand("c2", std::bind_front(&ConfigurationTokens::Announce, this));
    frame.OnPath("POST", "/1/dev/games/{game}/tokens", std::bind_front(&ConfigurationTokens::Poll, this));
    frame.OnPath("GET", "/1/dev/bases/{base}",
                 [this](const Request &request) { return ServeBase(request.arguments.at("base")); });
    frame.OnPath("GET", "/1/dev/games/{game}/bases/current",
                 [this](const Request &) { return ServeBase(CurrentBaseId()); });
    frame.OnPath("GET", "/1/dev/games/{game}/xforms/{base}/{token}",
                 std::bind_front(&ConfigurationTokens::ServeTransforms, this));
    frame.OnPath("GET", "/1/dev/games/{game}/xforms/{base}/{token}/wl/{whitelist}",
                 std::bind_front(&ConfigurationTokens::ServeWhitelist, this));
}

ConfigurationTokens::Base ConfigurationTokens::AddBase(const Dictionary &roots) {
    // Passes the roots through JSON, as storing them does. So ServeBase makes exactly the same archive from the stored
    // roots.
    const Dictionary stored = Json::Parse(Json::Stringify(roots)).AsDictionary();
    const std::string archive = BaseArchive(stored);
    const std::string id = FingerprintName(archive);
    // Each base stays stored under its own id, and only "currentBase" moves on. So clients that
    // were shipped with an older base can still fetch transforms from it.
    frame.Keep("base " + id, stored);
    frame.Keep("currentBase", id);
    return {id, archive};
}

void ConfigurationTokens::SetWhitelist(std::string_view player, const List &changes) {
    database.Run("REPLACE INTO whitelisted VALUES(?, ?)", {player, changes});
}

// Once a base has been made, it stays current until AddBase is called again. Later changes of the
// live configuration reach clients as transforms, not as a new base.
std::string ConfigurationTokens::CurrentBaseId() {
    const Value id = frame.Kept("currentBase");
    return id.IsNull() ? AddBase(frame.Get<LiveConfiguration>().Tree()).id : std::string(id.AsText());
}

// Returns a configurationv2::Token as text: BaseFP names the current base, XformsFP holds the version of the player's
// configuration instead of a fingerprint, and BitSet is empty.
std::string ConfigurationTokens::CurrentToken(const std::string &player) {
    LiveConfiguration &configuration = frame.Get<LiveConfiguration>();
    Bytes token = FromBase64Url(CurrentBaseId());
    // The 17 bytes are 8 for the base, 8 for the version and a last one that stays zero. The
    // version must start at offset 8, where RootsOfToken reads it back.
    token.resize(17);
    NumericUtils::ToBytes(configuration.Remember(configuration.TreeOfPlayer(player)), token, 8, 8);
    return ToBase64Url(token);
}

// Returns the id of the configuration changes that only this player gets (his whitelist), or noWhitelist. Each token
// gives another id, since ServeWhitelist's answer depends on the token, too.
std::string ConfigurationTokens::WhitelistOf(std::string_view player, const std::string &token) {
    const Value changes = database.Cell("SELECT changes FROM whitelisted WHERE player = ?", {player});
    if (changes.IsNull())
        return noWhitelist;
    const std::string id = FingerprintName(token + Json::Stringify(changes));
    // Equal ids come from equal token and changes, so a row that exists already can stay. Rows are
    // kept by id and not by player: an id that was handed out still leads to its changes after
    // SetWhitelist has replaced them.
    database.Run("INSERT OR IGNORE INTO whitelists VALUES(?, ?)", {id, changes});
    return id;
}

Dictionary ConfigurationTokens::RootsOfBase(const std::string &id) {
    const Dictionary roots = frame.Kept("base " + id).AsDictionary();
    if (!roots)
        throw ConfigRefusal(404, ConfigError::BaseNotFound, "There is no such base");
    return roots;
}

Dictionary ConfigurationTokens::RootsOfToken(const std::string &token) {
    // Looks at the version only. The base named in the token's first bytes plays no part, as
    // callers take the base from the request's path.
    const Dictionary roots = frame.Get<LiveConfiguration>().TreeOf(NumericUtils::BytesToLong(FromBase64Url(token), 8));
    if (!roots)
        throw ConfigRefusal(404, ConfigError::BadId, "There is no such token");
    return roots;
}

// Returns the player's token and labels; null if there is no news, or if none of the client's calls has had parameters
// yet. The id of his whitelist is left out if the client has it already, as it might take a repeated id for a change.
Dictionary ConfigurationTokens::Announce(const Call &call) {
    // Remembers the token ("at") and the whitelist ("aw") that the client says it has, because
    // later calls may come without parameters and are then compared with these. What was sent
    // isn't recorded as held, so the news is repeated until the client itself reports the new
    // values.
    if (call.parameters)
        database.Run("REPLACE INTO heldTokens VALUES(?, ?, ?)",
                     {call.player, Data::Opt<std::string>(call.parameters, "at", ""),
                      Data::Opt<std::string>(call.parameters, "aw", noWhitelist)});
    const Dictionary held = database.Row("SELECT * FROM heldTokens WHERE player = ?", {call.player});
    if (!held)
        return nullptr;
    const std::string token = CurrentToken(call.player);
    const std::string whitelist = WhitelistOf(call.player, token);
    const Dictionary news{{"t", token}, {"l", frame.Get<LiveConfiguration>().LabelsOfPlayer(call.player)}};
    if (held["whitelist"].AsText() != whitelist)
        news.Set("w", whitelist);
    // Reads as (new whitelist or new token) ? news : null. Changed labels alone are not news; they
    // travel along with one of the other two.
    return news.Has("w") || held["token"].AsText() != token ? news : nullptr;
}

Answer ConfigurationTokens::Poll(const Request &request) {
    const Dictionary body = request.JsonBody();
    const std::string player = Data::Opt<std::string>(body, "server.clientId", "");
    const std::string token = CurrentToken(player);
    const std::string whitelist = WhitelistOf(player, token);
    const Dictionary news{{"pushID", FingerprintName(token)},
                          {"token", token},
                          {"labels", frame.Get<LiveConfiguration>().LabelsOfPlayer(player)}};
    if (Data::Opt<std::string>(body, "whitelist", noWhitelist) != whitelist)
        news.Set("whitelist", whitelist);
    // Unlike Announce, this relies on nothing remembered: the client states in each poll what it
    // has. It gets the empty 204 only if token and pushID both match, its whitelist is the current
    // one and it hasn't set "changed".
    const bool isUpToDate = !news.Has("whitelist") && !Data::Opt<bool>(body, "changed", false) &&
                            ValueAt(body, "token") == news["token"] && ValueAt(body, "pushID") == news["pushID"];
    return isUpToDate ? Answer::OfStatus(204) : Answer::OfJson(news);
}

Answer ConfigurationTokens::ServeBase(const std::string &id) {
    Answer answer = Answer::OfBytes(BaseArchive(RootsOfBase(id)), "application/zip");
    // Tells a client that asked for "bases/current" which base it got, since that path doesn't
    // contain the id.
    answer.headers["X-GS-Fingerprint"] = id;
    return answer;
}

Answer ConfigurationTokens::ServeTransforms(const Request &request) {
    const Dictionary base = RootsOfBase(request.arguments.at("base"));
    return TransformsBetween(base, RootsOfToken(request.arguments.at("token")));
}

Answer ConfigurationTokens::ServeWhitelist(const Request &request) {
    const std::string &token = request.arguments.at("token");
    // The transforms start from the configuration that the token stands for, or from the base if
    // the token is empty, and not from the base in both cases. So the client has to apply them on
    // top of the token's own transforms.
    const Dictionary roots = token.empty() ? RootsOfBase(request.arguments.at("base")) : RootsOfToken(token);
    const List changes =
        database.Cell("SELECT changes FROM whitelists WHERE id = ?", {request.arguments.at("whitelist")}).AsList();
    if (!changes)
        throw ConfigRefusal(404, ConfigError::BadId, "There is no such whitelist");
    return TransformsBetween(roots, WithDelta(roots, changes));
}

BACKEND_SERVICE(ConfigurationTokens)

}
