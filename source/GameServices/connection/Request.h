#pragma once

#include "GameServices/connection/Connection.h"

namespace gs::connection {

// A request from its posting until it is answered, timed out or cancelled.
struct Request {
    uint32_t RequestId = 0;
    std::string Name;
    Dictionary Params = nullptr;
    ConnectionCallback Callback;
    // In milliseconds; 0 or less for none.
    int32_t Timeout = 0;
    // Whether the request still has to be sent, or to be sent again.
    bool Pending = true;
    // Stops the time-out; empty unless it is running.
    Action CancelTimer;
    bool DeferOOB = false;

    std::string ToString() const;
    friend std::string ToText(const Request &request) { return request.ToString(); }
};

}
