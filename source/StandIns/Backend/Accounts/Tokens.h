#pragma once

#include "Foundation/Bytes.h"
#include "Foundation/Time.h"
#include "Foundation/Value.h"

// JSON Web Tokens, as the servers of accounts make and check them.
namespace StandIns {

std::string SignedToken(const Dictionary &claims, ByteView key);
// Null for a token that this key has not signed, or that has expired.
Dictionary VerifiedClaims(std::string_view token, ByteView key, DateTime now);

// Returns a stand-in for a sign-in provider's token, code or signature. It names the account, and needs no secret key,
// since the accounts are made up and open to everybody. The provider is named as in the paths of the account service:
// "facebook", "googlePlay".
std::string ProviderToken(std::string_view provider, std::string_view accountId, DateTime expiry);
// Empty for a token that isn't from this provider, or has expired.
std::string AccountOfProviderToken(std::string_view provider, std::string_view token, DateTime now);

}
