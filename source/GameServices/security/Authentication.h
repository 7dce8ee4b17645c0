#pragma once

#include "Foundation/Types.h"
#include "GameServices/OptionalText.h"

namespace gs::net {
class NetworkRequest;
class NetworkResponse;
}

namespace gs::security {

// Signs the requests to the backend.
class Authentication {
public:
    virtual ~Authentication() = default;

    // Must be called with the client id, or with the device's identifier while there is no client id.
    virtual void UpdateIdentifier(const OptionalText &identifier) = 0;
    // Returns the headers to add to the request.
    virtual Dictionary SignRequest(const net::NetworkRequest &request) = 0;
};

class NullAuthentication : public Authentication {
public:
    static void Describe(TypeDescription<NullAuthentication> type);

    void UpdateIdentifier(const OptionalText &) override {}
    Dictionary SignRequest(const net::NetworkRequest &) override { return {}; }
    bool VerifyResponseSignature(const net::NetworkRequest &, const net::NetworkResponse &) const { return true; }
};

}
