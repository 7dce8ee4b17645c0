#include "StandIns/Backend/Accounts/Accounts.h"

#include "StandIns/Backend/Accounts/People.h"
#include "StandIns/Backend/Accounts/Tokens.h"
#include "StandIns/Backend/Protocol/Trees.h"

#include "Foundation/Conversion.h"

namespace StandIns {

struct Accounts::Provider {
    std::string_view path;
    std::string_view kind;
    // The keys of two entries in the credentials: the proof, such as a token, and the id, if there is one.
    std::string_view proof;
    std::string_view id = {};
};

namespace {

constexpr Accounts::Provider PROVIDERS[] = {
    {"guest", "guest", "credential", "deviceId"},
    {"ostrel", "ostrel", "credential", "deviceId"},
    {"facebook/classic", "facebook", "accessToken", "facebookId"},
    {"facebook/limited", "facebook", "accessToken", "facebookId"},
    {"facebook/instant", "facebookInstant", "signedRequest", "facebookId"},
    {"googlePlay", "googlePlay", "authCode"},
    {"googleSignIn", "googleSignIn", "idToken"},
    {"apple", "apple", "identityToken"},
    {"appleGameCenter", "appleGameCenter", "signature", "playerId"},
    {"cognito", "cognito", "identityToken"},
    {"playfab", "playfab", "entityToken"},
};

struct IdentityKind {
    std::string_view name;
    // The keys for an account's ids of this kind: `claim` in a token, `mapping` in the answer to a lookup.
    std::string_view claim;
    std::string_view mapping;
};
constexpr IdentityKind IDENTITY_KINDS[] = {
    {"guest", "guestIds", "guestAccountIds"},
    {"ostrel", "ostrels", "ostrels"},
    {"facebook", "fbIds", "facebookAccountIds"},
    {"facebookInstant", "fbInstantIds", "facebookInstantAccountIds"},
    {"googlePlay", "googlePlayIds", "googlePlayAccountIds"},
    {"googleSignIn", "googleSignInIds", "googleSignInAccountIds"},
    {"apple", "appleIds", "appleAccountIds"},
    {"appleGameCenter", "appleGameCenterIds", "appleGameCenterAccountIds"},
    {"cognito", "cognitoIds", "cognitoAccountIds"},
    {"playfab", "playFabIds", "playFabAccountIds"},
};

// The made-up people have an account with each provider that the phone signs in to.
constexpr std::string_view KINDS_OF_PEOPLE[] = {"facebook", "googlePlay", "googleSignIn"};

constexpr size_t MOST_IDS_IN_LOOKUP = 25;

// Whether this is an id of a device. Whoever knows such an id, and has the game, can log in with it.
bool IsOfDevice(std::string_view kind) { return kind == "guest" || kind == "ostrel"; }

std::vector<std::string> AskedIds(const Request &request) {
    std::vector<std::string> ids;
    for (auto [each, end] = request.query.equal_range("ids"); each != end; ++each)
        ids.push_back(each->second);
    if (ids.empty() || ids.size() > MOST_IDS_IN_LOOKUP)
        throw Refusal(400, "A lookup takes 1 to 25 ids");
    return ids;
}

void SetIdsIfAny(const Dictionary &tree, std::string_view key, const std::vector<std::string> &ids) {
    List list;
    for (const std::string &id : ids)
        list.Add(id);
    if (!ids.empty())
        tree.Set(key, list);
}

}

Accounts::Accounts(Frame &frame) : Service(frame) {
    database.Define("CREATE TABLE IF NOT EXISTS identities(kind TEXT, id TEXT, player TEXT, UNIQUE(kind, id));"
                    "CREATE INDEX IF NOT EXISTS identitiesByPlayer ON identities(player);"
                    "CREATE TABLE IF NOT EXISTS seededIdentities(done INTEGER)");
    const std::string root = "/auth/v1/auth/";
    for (const Provider &provider : PROVIDERS) {
        const std::string path = root + std::string(provider.path);
        frame.OnPath("POST", path + "/login", std::bind_front(&Accounts::Login, this, provider));
        frame.OnPath("POST", path + "/link", std::bind_front(&Accounts::LinkCaller, this, provider));
        frame.OnPath("POST", path + "/unlink", [this, &provider](const Request &request) {
            const std::string player = Caller(request);
            return Unlink(player, provider.kind, ProvenId(provider, request.JsonBody()));
        });
        frame.OnPath("POST", path + "/unlinkId", [this, &provider](const Request &request) {
            const std::string player = Caller(request);
            return Unlink(player, provider.kind, RequiredText(request.JsonBody(), "accountId"));
        });
    }
    frame.OnPath("POST", root + "refresh", std::bind_front(&Accounts::Refresh, this));
    frame.OnPath("GET", root + "{kind}/accountMapping", std::bind_front(&Accounts::LookUpAccounts, this));
    frame.OnPath("GET", root + "player/mapping", std::bind_front(&Accounts::LookUpPlayers, this));
}

// --- Tokens ---

Bytes Accounts::KeptSecret(std::string_view name) {
    if (frame.Kept(name).IsNull())
        frame.Keep(name, frame.NewId() + frame.NewId() + frame.NewId() + frame.NewId());
    return FromHex(Convert<std::string>(frame.Kept(name)));
}

std::string Accounts::SharedSecret() { return ToBase64(KeptSecret("sharedSecret")); }

void Accounts::SetSharedSecret(std::string_view secret) { frame.Keep("sharedSecret", ToHex(FromBase64(secret))); }

Dictionary Accounts::Claims(std::string_view player, std::string_view audience, int64_t seconds) {
    const int64_t now = frame.Now().UnixSeconds();
    return {{"sub", player}, {"iss", "accounts"}, {"aud", audience}, {"iat", now}, {"exp", now + seconds}};
}

std::string Accounts::AccessToken(std::string_view player) {
    const Dictionary claims = Claims(player, "access", AccessSeconds);
    for (const IdentityKind &kind : IDENTITY_KINDS)
        SetIdsIfAny(claims, kind.claim, IdsOf(player, kind.name));
    if (const std::vector<std::string> ids = IdsOf(player, "facebook"); !ids.empty())
        claims.Set("fbId", ids.front());
    return SignedToken(claims, KeptSecret("tokenKey"));
}

std::string Accounts::PlayerOfToken(std::string_view token, std::string_view audience) {
    const Dictionary claims = VerifiedClaims(token, KeptSecret("tokenKey"), frame.Now());
    if (!claims || RequiredText(claims, "aud") != audience)
        throw Refusal(401, "The token is not valid");
    return RequiredText(claims, "sub");
}

std::string Accounts::Caller(const Request &request) {
    constexpr std::string_view scheme = "Bearer ";
    const std::string header = request.Header("Authorization");
    return PlayerOfToken(header.starts_with(scheme) ? header.substr(scheme.size()) : "", "access");
}

// --- Identities ---

bool Accounts::Knows(std::string_view player) {
    if (frame.Get<People>().Find(player))
        SeedPeople();
    return !database.Cell("SELECT id FROM identities WHERE player = ?", {player}).IsNull();
}

// Adds the identities of the made-up people to a new or wiped database.
void Accounts::SeedPeople() {
    if (!database.Cell("SELECT done FROM seededIdentities").IsNull())
        return;
    database.Run("INSERT INTO seededIdentities VALUES(1)");
    const People &people = frame.Get<People>();
    for (const std::vector<People::Person> *persons : {&people.Players(), &people.SignIns()})
        for (const People::Person &person : *persons)
            for (const std::string_view kind : KINDS_OF_PEOPLE)
                if (!person.id.empty())
                    database.Run("INSERT OR IGNORE INTO identities VALUES(?, ?, ?)", {kind, person.account, person.id});
}

std::string Accounts::PlayerOf(std::string_view kind, std::string_view id) {
    if (!IsOfDevice(kind))
        SeedPeople();
    const Value player = database.Cell("SELECT player FROM identities WHERE kind = ? AND id = ?", {kind, id});
    return player.IsNull() ? "" : std::string(player.AsText());
}

std::vector<std::string> Accounts::IdsOf(std::string_view player, std::string_view kind) {
    if (frame.Get<People>().Find(player))
        SeedPeople();
    std::vector<std::string> ids;
    for (const Value &id :
         database.Column("SELECT id FROM identities WHERE player = ? AND kind = ? ORDER BY rowid", {player, kind}))
        ids.emplace_back(id.AsText());
    return ids;
}

bool Accounts::IsConnected(std::string_view player) {
    return !database.Cell("SELECT 1 FROM identities WHERE player = ? AND kind NOT IN ('guest', 'ostrel')", {player})
                .IsNull();
}

void Accounts::Link(std::string_view player, std::string_view kind, std::string_view id) {
    if (PlayerOf(kind, id) != player)
        database.Run("REPLACE INTO identities VALUES(?, ?, ?)", {kind, id, player});
}

std::string Accounts::ProvenId(const Provider &provider, const Dictionary &credentials) {
    const std::string proof = RequiredText(credentials, provider.proof);
    const std::string named = provider.id.empty() ? "" : RequiredText(credentials, provider.id);
    std::string proven;
    if (!IsOfDevice(provider.kind))
        proven = AccountOfProviderToken(provider.kind, proof, frame.Now());
    else if (EqualInConstantTime(proof, ToHex(HmacSha256(named, KeptSecret("sharedSecret")), LetterCase::Upper)))
        proven = named;
    if (proven.empty() || (!named.empty() && named != proven))
        throw Refusal(400, "The credentials are not valid");
    return proven;
}

// --- Requests ---

Answer Accounts::Login(const Provider &provider, const Request &request) {
    const std::string id = ProvenId(provider, request.JsonBody());
    std::string player = PlayerOf(provider.kind, id);
    if (player.empty())
        Link(player = frame.NewId(), provider.kind, id);
    const std::string refreshToken = SignedToken(Claims(player, "refresh", RefreshSeconds), KeptSecret("tokenKey"));
    return Answer::OfJson(Dictionary{{"accessToken", AccessToken(player)}, {"refreshToken", refreshToken}});
}

Answer Accounts::Refresh(const Request &request) {
    const std::string player = PlayerOfToken(RequiredText(request.JsonBody(), "refreshToken"), "refresh");
    return Answer::OfJson(Dictionary{{"accessToken", AccessToken(player)}});
}

Answer Accounts::LinkCaller(const Provider &provider, const Request &request) {
    const std::string player = Caller(request);
    const Dictionary credentials = request.JsonBody();
    const std::string id = ProvenId(provider, credentials);
    const std::string owner = PlayerOf(provider.kind, id);
    if (!owner.empty() && owner != player && !Lenient<bool>(credentials, "force").value_or(false))
        return Answer::OfJson(Dictionary{{"result", "ACCOUNT_LINKED_TO_ANOTHER_PLAYER"}, {"conflictingPlayer", owner}});
    Link(player, provider.kind, id);
    return Answer::OfJson(Dictionary{{"result", "LINKED"}, {"accessToken", AccessToken(player)}});
}

Answer Accounts::Unlink(const std::string &player, std::string_view kind, std::string_view id) {
    if (PlayerOf(kind, id) != player)
        throw Refusal(400, "That identity is not the player's");
    if (database.Column("SELECT id FROM identities WHERE player = ?", {player}).Count() == 1)
        throw Refusal(409, "The last identity stays");
    database.Run("DELETE FROM identities WHERE kind = ? AND id = ?", {kind, id});
    return Answer::OfJson(Dictionary{{"accessToken", AccessToken(player)}});
}

Answer Accounts::LookUpAccounts(const Request &request) {
    Caller(request);
    List found;
    for (const std::string &id : AskedIds(request))
        if (const std::string player = PlayerOf(request.arguments.at("kind"), id); !player.empty())
            found.Add(Dictionary{{"accountId", id}, {"playerId", player}});
    return Answer::OfJson(Dictionary{{"accountMappings", found}});
}

Answer Accounts::LookUpPlayers(const Request &request) {
    const std::string caller = Caller(request);
    List found;
    for (const std::string &player : AskedIds(request)) {
        if (!Knows(player))
            continue;
        const Dictionary entry{{"playerId", player}};
        for (const IdentityKind &kind : IDENTITY_KINDS)
            if (player == caller || !IsOfDevice(kind.name))
                SetIdsIfAny(entry, kind.mapping, IdsOf(player, kind.name));
        found.Add(entry);
    }
    return Answer::OfJson(Dictionary{{"playerMappings", found}});
}

BACKEND_SERVICE(Accounts)

}
