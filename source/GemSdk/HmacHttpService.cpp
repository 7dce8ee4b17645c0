/*
 * Passes each request on to the wrapped service with two headers added: the current time and an
 * HMAC-SHA256 signature in upper-case hex.
 */
#include "GemSdk/HmacHttpService.h"

#include "Foundation/HmacStream.h"
#include "Foundation/Types.h"

namespace Kelvane::GemSdk {

CommonSdk::HttpFuture<> HmacHttpService::Request(const CommonSdk::HttpRequestPtr<> &request) {
    const std::string timestamp = ToText(timeFunctions->CurrentTimeMillis());
    HmacSha256Stream signature(hmacKey);
    // The order and the newlines are part of what is signed, and the time must be the very text
    // that is sent.
    for (const std::string &line : {NameOf(request->Method()), request->Uri().AbsolutePath(), timestamp}) {
        signature.Add(line);
        signature.Add("\n");
    }
    if (const CommonSdk::HttpBodyPtr<> body = request->BodyToSend())
        signature.Add(*body);
    return service->Request(CommonSdk::HttpRequestBuilder<>::From(*request)
                                .Header("X-Authorization-Timestamp", timestamp)
                                .Header("Authorization", ToHex(signature.Finish(), LetterCase::Upper))
                                .Build());
}

}
