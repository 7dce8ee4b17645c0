#pragma once

#include "Foundation/Bytes.h"
#include "GameServices/OptionalText.h"

namespace gs::net {

// Success says that an answer came, whatever its status.
enum class NetworkResult : int32_t { Success, Timeout, ConnectFailure, Unknown };

inline constexpr uint32_t noRequestId = UINT32_MAX;

// What a request came to. Look at the result first, then at the status.
class NetworkResponse {
public:
    explicit NetworkResponse(uint32_t requestId = noRequestId) : RequestId(requestId) {}

    // Texts by their names in lower case; none where no answer came.
    const Dictionary &Headers() const { return headers; }
    void SetHeaders(const Dictionary &given);
    OptionalText Header(std::string_view name) const;
    // Without its parameters.
    OptionalText ContentType() const;
    OptionalText ContentEncoding() const { return Header("content-encoding"); }
    OptionalText Date() const { return Header("x-gs-date"); }
    OptionalText Signature() const { return Header("x-gs-authorization-hmac-sha256"); }

    // The same tree at every call; null unless the body is JSON and says so.
    Value GetJSONBody() const;
    std::string GetStringBody() const;

    NetworkResult Result = NetworkResult::Success;
    OptionalText ErrorMessage;
    // 0 where no answer came, 408 where the network could not be reached.
    int32_t Status = 0;
    uint32_t RequestId;
    // Empty where a stream took it.
    Bytes Body;

private:
    Dictionary headers = nullptr;
    mutable Value jsonBody;
};

}
