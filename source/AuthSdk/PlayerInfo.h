#pragma once

#include "Foundation/Conversion.h"
#include "Foundation/Time.h"
#include "Foundation/Value.h"

#include <memory>
#include <optional>
#include <vector>

// Who a player is, as the account service tells it.
namespace Kelvane::AuthSdk {

// The claims of a JSON Web Token. The signature is not checked here.
class JwtPayload {
public:
    // Throws a FormatError if the text is not a token.
    explicit JwtPayload(std::string token);

    // Returns the token itself, which is a secret.
    const std::string &Token() const { return token; }

    // Returns the empty value if the claim is missing.
    template <typename T>
    T Claim(std::string_view key) const {
        const Value *claim = payload.Find(key);
        return claim && !claim->IsNull() ? Convert<T>(*claim) : T();
    }
    // The player's id.
    std::string Subject() const { return Claim<std::string>("sub"); }
    std::string Issuer() const { return Claim<std::string>("iss"); }
    std::string Audience() const { return Claim<std::string>("aud"); }
    // The Unix epoch if the token has no expiration.
    DateTime Expiration() const { return expiration; }

    // Includes the token, so it must not be logged.
    std::string ToString() const;

private:
    std::string token;
    Dictionary payload;
    DateTime expiration;
};
using JwtPayloadPtr = std::shared_ptr<const JwtPayload>;

class IPlayerInfo {
public:
    // The ids of the player's accounts of one kind. Missing if the player has none.
    using Ids = std::optional<std::vector<std::string>>;
    enum class Kind {
        Guest,
        Facebook,
        FacebookInstant,
        Apple,
        GooglePlay,
        Cognito,
        PlayFab,
        GoogleSignIn,
        Ostrel,
        AppleGameCenter
    };

    virtual ~IPlayerInfo() = default;
    // Whether the player has signed in since the game started. False for one who was only stored or looked up.
    virtual bool Authenticated() const = 0;
    virtual std::string PlayerId() const = 0;
    // The accounts of one kind that are linked to the player.
    virtual Ids IdsOf(Kind kind) const = 0;

    Ids GuestIds() const { return IdsOf(Kind::Guest); }
    Ids FacebookIds() const { return IdsOf(Kind::Facebook); }
    Ids FacebookInstantIds() const { return IdsOf(Kind::FacebookInstant); }
    Ids AppleIds() const { return IdsOf(Kind::Apple); }
    Ids GooglePlayIds() const { return IdsOf(Kind::GooglePlay); }
    Ids CognitoIds() const { return IdsOf(Kind::Cognito); }
    Ids PlayFabIds() const { return IdsOf(Kind::PlayFab); }
    Ids GoogleSignInIds() const { return IdsOf(Kind::GoogleSignIn); }
    Ids Ostrels() const { return IdsOf(Kind::Ostrel); }
    Ids AppleGameCenterIds() const { return IdsOf(Kind::AppleGameCenter); }
};
using PlayerInfoPtr = std::shared_ptr<const IPlayerInfo>;

// The player to whom a token was given.
class PlayerInfo final : public IPlayerInfo {
public:
    PlayerInfo(JwtPayloadPtr payload, bool authenticated) : payload(std::move(payload)), authenticated(authenticated) {}

    bool Authenticated() const override { return authenticated; }
    std::string PlayerId() const override { return payload->Subject(); }
    Ids IdsOf(Kind kind) const override;

private:
    const JwtPayloadPtr payload;
    const bool authenticated;
};

// A player whom LookupPlayers has found.
class PlayerMapping final : public IPlayerInfo {
public:
    explicit PlayerMapping(Dictionary entry) : entry(std::move(entry)) {}

    bool Authenticated() const override { return false; }
    std::string PlayerId() const override;
    Ids IdsOf(Kind kind) const override;

private:
    const Dictionary entry;
};

// An account, and the player to whom it belongs.
struct AccountMapping {
    std::string AccountId;
    std::string PlayerId;
};
using IAccountMapping = AccountMapping;

// The text under the key; empty where there is none.
std::string TextIn(const Dictionary &tree, std::string_view key);

}
