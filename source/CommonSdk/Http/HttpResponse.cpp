/*
 * Renders the status, headers and body of any response as one string, for HttpResponse::ToString.
 */
#include "CommonSdk/Http/HttpResponse.h"

#include "Foundation/Format.h"

namespace Kelvane::CommonSdk {

std::string Detail::ResponseText(int32_t statusCode, const HttpMessage &message) {
    return Format("{{StatusCode:{0},Headers:{1},Body:{2}}}", statusCode, message.Headers().ToString(),
                  message.BodyAsString());
}

}
