/*
 * Signs requests with an HMAC-SHA256 over their body, time, address, method and content headers.
 * The key depends on the identifier, so UpdateIdentifier has to run before requests can be signed
 * in a client's name. SignRequest returns the signature together with the values that went into
 * it.
 */
#include "GameServices/security/HMACAuthentication.h"

#include "Foundation/Describe.h"
#include "Foundation/Text.h"
#include "GameServices/data/Data.h"
#include "GameServices/environment/Environment.h"
#include "GameServices/net/NetworkRequest.h"
#include "GameServices/system/SystemServices.h"

namespace gs::security {

static std::string_view SignedPart(const OptionalText &part, std::string_view name) {
    if (!part)
        throw ArgumentMissingError(name);
    return *part;
}

// The key's default initializer calls GenerateSecretKey, so `appVersion`, `gameId` and
// `identifier` must stay declared before `secretKey`.
HMACAuthentication::HMACAuthentication(const environment::Environment &env, system::SystemServices &sys)
    : sys(sys), appVersion(sys.AppVersion().value_or("")),
      gameId(data::Data::Get<std::string>(env.StartupInfo(), "gameId")) {}

void HMACAuthentication::UpdateIdentifier(const OptionalText &newIdentifier) {
    // The identifier must be stored first, because GenerateSecretKey reads the member.
    identifier = newIdentifier.value_or("");
    secretKey = GenerateSecretKey();
}

std::string HMACAuthentication::GenerateSecretKey() const {
    return Join(SECRET_KEY_SEPARATOR, {identifier, gameId, appVersion});
}

Dictionary HMACAuthentication::SignRequest(const net::NetworkRequest &request) {
    // Whole seconds: 1700000000999 ms becomes "1700000000". The same text is signed and sent, so
    // the clock is read only once.
    const std::string date = ToText(sys.EpochMilliseconds() / 1000);
    const std::string_view method = VerbOf(request.Method);
    // The parts are joined without a separator, and their order is part of the signature: changing
    // it gives another signature for the same request.
    const std::string message = Join("", {SignedPart(request.RawBodyString, "body"), date, request.Url, method,
                                          SignedPart(request.ContentType(), "contentType"),
                                          SignedPart(request.ContentEncoding(), "contentEncoding")});
    const std::string authorization =
        Format("GS-HMAC-SHA256 Credential=\"{0}\","
               "SignedHeaders=\"x-gs-date;x-gs-url;x-gs-method;content-type;content-encoding\",Signature=\"{1}\"",
               identifier, ToBase64(HmacSha256(message, secretKey)));
    return {{"Authorization", authorization},
            {"X-GS-Date", date},
            {"X-GS-Url", request.Url},
            {"X-GS-Method", method},
            {"X-GS-GameVersion", appVersion}};
}

void HMACAuthentication::Describe(TypeDescription<HMACAuthentication> type) {
    type.Constructor<const environment::Environment &, system::SystemServices &>();
}
DESCRIBED_TYPE(HMACAuthentication, "gs.security.HMACAuthentication")

}
