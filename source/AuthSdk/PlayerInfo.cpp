/*
 * Gives one view of a player from two sources. JwtPayload parses a token once, in its constructor,
 * and PlayerInfo takes the account ids from its claims, while PlayerMapping takes them from an
 * entry of a lookup. Both find their keys in ID_LISTS and read the ids with IdsIn.
 */
#include "AuthSdk/PlayerInfo.h"

#include "Foundation/Bytes.h"
#include "Foundation/Json.h"
#include "Foundation/Text.h"

namespace Kelvane::AuthSdk {

namespace {

// The kind's number is the index of its row: Kind::Apple is 3, which gives "appleIds" in a token
// and "appleAccountIds" in a lookup entry.
struct IdListKeys {
    std::string_view claim;
    std::string_view mapping;
};
// The keys of each kind of ids, in the order of IPlayerInfo::Kind.
constexpr IdListKeys ID_LISTS[] = {
    {"guestIds", "guestAccountIds"},
    {"fbIds", "facebookAccountIds"},
    {"fbInstantIds", "facebookInstantAccountIds"},
    {"appleIds", "appleAccountIds"},
    {"googlePlayIds", "googlePlayAccountIds"},
    {"cognitoIds", "cognitoAccountIds"},
    {"playFabIds", "playFabAccountIds"},
    {"googleSignInIds", "googleSignInAccountIds"},
    {"ostrels", "ostrels"},
    {"appleGameCenterIds", "appleGameCenterAccountIds"},
};

IPlayerInfo::Ids IdsIn(const Value *list) {
    if (!list || !list->IsList())
        return std::nullopt;
    // An empty list gives an empty vector, not a missing one. Entries that aren't texts are left
    // out: "a", 5, "b" gives "a" and "b".
    std::vector<std::string> ids;
    for (const Value &id : list->AsList())
        if (id.IsText())
            ids.emplace_back(id.AsText());
    return ids;
}

}

std::string TextIn(const Dictionary &tree, std::string_view key) {
    const Value *text = tree.Find(key);
    return text && text->IsText() ? std::string(text->AsText()) : "";
}

JwtPayload::JwtPayload(std::string text) : token(std::move(text)) {
    const std::vector<std::string> segments = Split(token, '.');
    if (segments.size() != 3)
        throw FormatError("A token has three segments");
    // The errors of the parsers may quote the token, so they are replaced.
    try {
        payload = Json::Parse(ByteView(FromBase64Url(segments[1])).Text()).AsDictionary();
        expiration = DateTime::FromUnixSeconds(Claim<int64_t>("exp"));
        // The result is dropped. The call makes a subject that can't be converted fail here and
        // not later in PlayerId; a missing one passes as an empty text.
        Subject();
    } catch (const Error &) {
        throw FormatError("The token's payload is unreadable");
    }
}

std::string JwtPayload::ToString() const { return Json::Stringify(Dictionary{{"Token", token}}); }

IPlayerInfo::Ids PlayerInfo::IdsOf(Kind kind) const {
    // A missing claim comes back as an empty Value, which IdsIn treats like anything else that is
    // not a list.
    const auto claim = payload->Claim<Value>(ID_LISTS[size_t(kind)].claim);
    return IdsIn(&claim);
}

std::string PlayerMapping::PlayerId() const { return TextIn(entry, "playerId"); }

IPlayerInfo::Ids PlayerMapping::IdsOf(Kind kind) const { return IdsIn(entry.Find(ID_LISTS[size_t(kind)].mapping)); }

}
