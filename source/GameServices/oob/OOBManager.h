#pragma once

#include "Foundation/Value.h"
#include "GameServices/di/Service.h"

namespace gs::oob {

// A service whose data rides on the requests and answers of others.
class OOBSource : public di::PriorityService {
public:
    // Null when there is nothing to send. It is copied.
    virtual Value OobBuildRequest() = 0;
    // Called only with answers that hold something for it.
    virtual void OobProcessResponse(const Value &data) = 0;
};

// Keeps the out-of-band data, which travels under "_" with one key for each source.
class OOBManager {
public:
    virtual ~OOBManager() = default;

    // A key that is taken, or one that is not when unregistering, is an APIError.
    virtual void Register(std::string_view key, OOBSource &source) = 0;
    virtual void Unregister(std::string_view key) = 0;

    virtual void ProcessRequest(const Dictionary &request) = 0;
    virtual void ProcessResponse(const Dictionary &response) = 0;
};

}
