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

// The queue of named requests to the backend. It never repeats one that has failed.
class Connection {
public:
    virtual ~Connection() = default;

    // The player's identity with the backend, once that has given one.
    virtual OptionalText ClientId() const = 0;

    // Returns the request's id. The out-of-band data is added to the parameters themselves, so each request needs a
    // dictionary of its own. The time-out is in milliseconds; without one the transport's holds. An immediate request
    // leaves within this call if it can. The answer's out-of-band data is handed out before the callback, or deferred
    // until after it.
    virtual uint32_t Post(std::string_view name, const Dictionary &params, ConnectionCallback callback,
                          int32_t timeout = 0, bool immediate = false, bool deferOOB = false) = 0;
    // Its callback is never called. One that is over already is a MissingKeyError.
    virtual void Cancel(uint32_t requestId) = 0;
};

}
