/*
 * Answers which sign-ins are linked to the player by looking for ids in the account service's
 * present player info. One table ties each account type to its kind of id and its short name, and
 * the lookups, the search for a linked provider and the conflict check all go through it. Nothing
 * is cached here, so each call sees the player info of that moment.
 */
#include "Game/Accounts/PlayerInfoHelper.h"

#include "AuthSdk/AuthService.h"
#include "GameServices/util/SocialUtils.h"

namespace Tarrowby {

namespace {

using Kelvane::AuthSdk::AccountType;
using IdentityKind = Kelvane::AuthSdk::IPlayerInfo::Kind;

struct SignInProvider {
    AccountType type;
    IdentityKind kind;
    std::string_view shortName;
};
// The order matters: GetConnectedAccountType returns the first match, so a player with Google and
// Apple linked gets "google". The guest is left out, or a mere guest would count as connected with
// a provider.
constexpr SignInProvider signInProviders[] = {
    {AccountType::Facebook, IdentityKind::Facebook, "fb"},
    {AccountType::GoogleSignIn, IdentityKind::GoogleSignIn, "google"},
    {AccountType::Apple, IdentityKind::Apple, "apple"},
    {AccountType::AppleGameCenter, IdentityKind::AppleGameCenter, "apple_game_center"},
    {AccountType::GooglePlay, IdentityKind::GooglePlay, "google_play_games"},
};

// A null player, a missing list and an empty list all give none.
std::optional<std::string> FirstIdIn(const Kelvane::AuthSdk::IPlayerInfo *player, IdentityKind kind) {
    const Kelvane::AuthSdk::IPlayerInfo::Ids ids = player ? player->IdsOf(kind) : std::nullopt;
    return ids && !ids->empty() ? std::optional(ids->front()) : std::nullopt;
}

std::optional<std::string> OwnFirstIdOf(IdentityKind kind) {
    return FirstIdIn(PlayerInfoHelper::PlayerInfo().get(), kind);
}

}

Kelvane::AuthSdk::PlayerInfoPtr PlayerInfoHelper::PlayerInfo() {
    return Kelvane::AuthSdk::AuthService::Service()->PlayerInfo();
}

std::optional<std::string> PlayerInfoHelper::FirstIdOf(AccountType type) {
    if (type == AccountType::Guest)
        return OwnFirstIdOf(IdentityKind::Guest);
    const SignInProvider *provider = std::ranges::find(signInProviders, type, &SignInProvider::type);
    return provider != std::end(signInProviders) ? OwnFirstIdOf(provider->kind) : std::nullopt;
}

bool PlayerInfoHelper::HasConnectedWith(AccountType type) { return FirstIdOf(type).has_value(); }

bool PlayerInfoHelper::HasConnectedWithAnyProvider() { return GetConnectedAccountType().has_value(); }

std::optional<std::string> PlayerInfoHelper::GetConnectedAccountType() {
    for (const SignInProvider &provider : signInProviders)
        if (OwnFirstIdOf(provider.kind))
            return std::string(provider.shortName);
    return std::nullopt;
}

// Compares only whether ids are present, not their values. If this player has Facebook and Apple,
// another with Apple conflicts, but one with Google alone doesn't.
bool PlayerInfoHelper::HasConflictingProviders(const Kelvane::AuthSdk::IPlayerInfo &otherPlayerInfo) {
    return std::ranges::any_of(signInProviders, [&](const SignInProvider &provider) {
        return OwnFirstIdOf(provider.kind) && FirstIdIn(&otherPlayerInfo, provider.kind);
    });
}

std::optional<std::string> PlayerInfoHelper::GetLegacySocialIdFromPlayerInfo() {
    using gs::util::SocialUtils;
    // An empty id is treated like a missing one, so the search goes on to Apple.
    if (const std::string id = OwnFirstIdOf(IdentityKind::Facebook).value_or(""); !id.empty())
        return std::string(SocialUtils::FACEBOOKID.Value) + id;
    if (const std::string id = OwnFirstIdOf(IdentityKind::Apple).value_or(""); !id.empty())
        return std::string(SocialUtils::APPLEID.Value) + *SocialUtils::AdaptSocialIdToGsFormat(id);
    return std::nullopt;
}

}
