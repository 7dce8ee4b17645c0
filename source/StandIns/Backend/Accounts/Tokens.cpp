/*
 * Makes and checks signed tokens of three segments: header, claims and signature, joined by dots.
 * VerifiedClaims computes the signature again over the first two segments as received and compares
 * the encoded texts, so both sides must encode alike, which TokenSegment ensures.
 */
#include "StandIns/Backend/Accounts/Tokens.h"

#include "StandIns/Backend/Protocol/Trees.h"

#include "Foundation/Conversion.h"
#include "Foundation/Json.h"
#include "Foundation/Text.h"

namespace StandIns {

static std::string TokenSegment(ByteView bytes) { return ToBase64Url(bytes, Padding::Omit); }

std::string SignedToken(const Dictionary &claims, ByteView key) {
    const std::string signedPart =
        TokenSegment(R"({"alg":"HS256","typ":"JWT"})") + "." + TokenSegment(Json::Stringify(claims));
    return signedPart + "." + TokenSegment(HmacSha256(signedPart, key));
}

Dictionary VerifiedClaims(std::string_view token, ByteView key, DateTime now) {
    const std::vector<std::string> segments = Split(token, '.');
    if (segments.size() != 3 ||
        !EqualInConstantTime(segments[2], TokenSegment(HmacSha256(segments[0] + "." + segments[1], key))))
        return nullptr;
    const Dictionary claims = Json::Parse(ByteView(FromBase64Url(segments[1])).Text()).AsDictionary();
    // The second of the expiry itself is already too late: with an "exp" of 1000, a token passes
    // at 999 and gives null at 1000.
    if (Convert<int64_t>(ValueAt(claims, "exp")) <= now.UnixSeconds())
        return nullptr;
    return claims;
}

std::string ProviderToken(std::string_view provider, std::string_view accountId, DateTime expiry) {
    // The provider's name is the key, so a "facebook" token fails the check for "googlePlay" by
    // its signature.
    return SignedToken({{"iss", provider}, {"sub", accountId}, {"exp", expiry.UnixSeconds()}}, provider);
}

std::string AccountOfProviderToken(std::string_view provider, std::string_view token, DateTime now) {
    const Dictionary claims = VerifiedClaims(token, provider, now);
    return claims ? RequiredText(claims, "sub") : "";
}

}
