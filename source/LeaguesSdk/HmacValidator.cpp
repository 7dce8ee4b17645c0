/*
 * Signs league changes with an HMAC and checks the one that comes back. The caller must give
 * ValidateResponse the same requestTime that it gave AttachValidationHeaders, because that text is
 * both compared and used as the key. Where the signature is found and which content it covers is
 * left to two virtual methods; the web variant overrides both and inherits the check itself.
 */
#include "LeaguesSdk/HmacValidator.h"

#include "CommonSdk/Utils/JsonExtensions.h"
#include "Foundation/Conversion.h"
#include "Foundation/Format.h"
#include "Foundation/HmacStream.h"
#include "Foundation/Json.h"

namespace Kelvane::LeaguesSdk {

// The texts are hashed one after another without separators, so their order is part of the
// signature and has to match the service's. The result is Base64, not hexadecimal.
static std::string BakeHash(std::string_view key, std::initializer_list<std::string_view> texts) {
    HmacSha256Stream hmac(key);
    for (const std::string_view text : texts)
        hmac.Add(text);
    return ToBase64(hmac.Finish());
}

// An answer with another time belongs to another request, or is a replay.
static void ValidateRequestTime(const std::string &date, const std::string &requestTime) {
    if (date != requestTime)
        throw Error("Request TS mismatch");
}

void HmacValidator::AttachValidationHeaders(RequestBuilder &requestBuilder, const LeaguePatchContainer &body,
                                            const std::string &userId, const std::string &requestTime) {
    requestBuilder.Header(HeaderHmac, GenerateRequestHmac(body, userId))
        .Header(HeaderDate, requestTime)
        .Header(HeaderGameVersion, gameVersion);
}

void HmacValidator::ValidateResponse(const Response &response, const std::string &requestTime) {
    const auto [hmac, date] = GetValidationData(response);
    if (!hmac || !date)
        throw Error("Missing validation data");
    ValidateRequestTime(*date, requestTime);
    // The time of the comparison doesn't show how many leading characters were right, as an
    // ordinary string comparison could.
    if (!EqualInConstantTime(*hmac, GenerateResponseHmac(GetContentToValidate(response), requestTime)))
        throw Error("HMAC mismatch");
}

HmacValidator::ValidationData HmacValidator::GetValidationData(const Response &response) const {
    return {response.Headers().Find(HeaderHmac), response.Headers().Find(HeaderDate)};
}

Value HmacValidator::GetContentToValidate(const Response &response) const {
    // Without a body, the JSON of a default Value is hashed.
    return response.Body() ? *response.Body() : Value();
}

std::string HmacValidator::GenerateRequestHmac(const LeaguePatchContainer &data, const std::string &userId) const {
    // For user "42", game "g" and version "1.3", the key is "42:g:1.3", and the hashed text is the
    // JSON followed by "42" and "1.3". The data must equal the body that is sent.
    return BakeHash(Format("{0}:{1}:{2}", userId, gameId, gameVersion), {CommonSdk::ToJson(data), userId, gameVersion});
}

std::string HmacValidator::GenerateResponseHmac(const Value &data, const std::string &date) {
    return BakeHash(date, {Json::Stringify(data), date});
}

void WebGLHmacValidator::AttachValidationHeaders(RequestBuilder &requestBuilder, const LeaguePatchContainer &body,
                                                 const std::string &userId, const std::string &requestTime) {
    HmacValidator::AttachValidationHeaders(requestBuilder, body, userId, requestTime);
    requestBuilder.Header(HeaderWebGl, HeaderWebGlValue);
}

HmacValidator::ValidationData WebGLHmacValidator::GetValidationData(const Response &response) const {
    const Dictionary meta = HmacValidator::GetContentToValidate(response).AsDictionary()["meta"].AsDictionary();
    const auto textOf = [&](std::string_view key) {
        // A missing key becomes an empty optional, which ValidateResponse reports as missing data.
        return meta.Has(key) ? std::optional(Convert<std::string>(meta[key])) : std::nullopt;
    };
    return {textOf(HeaderHmac), textOf(HeaderDate)};
}

Value WebGLHmacValidator::GetContentToValidate(const Response &response) const {
    // Cloned first, because Remove changes the tree, and the caller still reads the body after
    // validation. "meta" has to go, since a signature can't cover itself.
    const Value content = HmacValidator::GetContentToValidate(response).Clone();
    content.AsDictionary().Remove("meta");
    return content;
}

}
