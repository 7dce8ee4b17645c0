#pragma once

#include "Foundation/Value.h"
#include "GameServices/di/Service.h"

namespace gs::oob {

// A service whose data is sent with the requests and answers of others.
class OOBSource : public di::PriorityService {
public:
    // Returns the data to send, which is copied, or null if there is none.
    virtual Value OobBuildRequest() = 0;
    // Called only with answers that have data for this source.
    virtual void OobProcessResponse(const Value &data) = 0;
};

// Adds each source's data to the requests, and hands out the data in the answers. The data is under "_", with one key
// for each source.
class OOBManager {
public:
    virtual ~OOBManager() = default;

    // Register and Unregister throw an APIError: the one for a key that is taken, the other for an unknown key.
    virtual void Register(std::string_view key, OOBSource &source) = 0;
    virtual void Unregister(std::string_view key) = 0;

    virtual void ProcessRequest(const Dictionary &request) = 0;
    virtual void ProcessResponse(const Dictionary &response) = 0;
};

}
