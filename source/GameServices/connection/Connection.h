#pragma once

#include "Foundation/Signal.h"
#include "GameServices/OptionalText.h"

namespace gs::connection {

// Called once, with one of three envelopes:
//
//     {"params": ANSWER, "networkResult", "statusCode", "success": true}
//     {"error": TEXT, "networkResult", "statusCode", "networkMessage", "success": false}
//     {"timeout": true}
using ConnectionCallback = Delegate<void(const Dictionary &envelope)>;

// The queue of named requests to the backend. A failed request is never repeated.
class Connection {
public:
    virtual ~Connection() = default;

    // The id that the backend has given the player; missing until then.
    virtual OptionalText ClientId() const = 0;

    // Posts a request and returns its id. The data of each OOBSource is added to `params` itself, so each request needs
    // a dictionary of its own. The time-out is in milliseconds; 0 means the transport's default. An immediate request
    // is sent within this call if possible. Each OOBSource gets its data from the answer before the callback, or after
    // it with deferOOB.
    virtual uint32_t Post(std::string_view name, const Dictionary &params, ConnectionCallback callback,
                          int32_t timeout = 0, bool immediate = false, bool deferOOB = false) = 0;
    // The request's callback won't be called. Throws a MissingKeyError if the request is already over.
    virtual void Cancel(uint32_t requestId) = 0;
};

}
