#pragma once

#include "Foundation/Bytes.h"
#include "GameServices/OptionalText.h"

namespace gs::net {

// Success says that an answer came, whatever its status.
enum class NetworkResult : int32_t { Success, Timeout, ConnectFailure, Unknown };

inline constexpr uint32_t noRequestId = UINT32_MAX;

// The result of a request. Check `Result` first, then `Status`.
class NetworkResponse {
public:
    explicit NetworkResponse(uint32_t requestId = noRequestId) : RequestId(requestId) {}

    // The headers, by their names in lower case; null if no answer came.
    const Dictionary &Headers() const { return headers; }
    void SetHeaders(const Dictionary &given);
    OptionalText Header(std::string_view name) const;
    // The type without parameters, such as the character set.
    OptionalText ContentType() const;
    OptionalText ContentEncoding() const { return Header("content-encoding"); }
    OptionalText Date() const { return Header("x-gs-date"); }
    OptionalText Signature() const { return Header("x-gs-authorization-hmac-sha256"); }

    // Returns the same tree at every call. Returns null unless the content type is JSON and the body is valid.
    Value GetJSONBody() const;
    std::string GetStringBody() const;

    NetworkResult Result = NetworkResult::Success;
    OptionalText ErrorMessage;
    // 0 if no answer came, 408 if the network could not be reached.
    int32_t Status = 0;
    uint32_t RequestId;
    // Empty if a stream has taken the body.
    Bytes Body;

private:
    Dictionary headers = nullptr;
    mutable Value jsonBody;
};

}
