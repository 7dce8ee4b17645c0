#pragma once

#include "Foundation/Signal.h"
#include "Foundation/Value.h"

#include <memory>

namespace gs {

// Called with the operation's result, or with {"_error": {"message": TEXT}}.
using AsyncOpCallback = Delegate<void(const Dictionary &response)>;

}

namespace gs::async {

class AsyncOpHandler {
public:
    virtual ~AsyncOpHandler() = default;

    // The callback is not called then. Cancelling a request that is over is a MissingKeyError.
    virtual void Cancel() = 0;
    virtual std::string ToString() const = 0;
};

// Calls the backend's functions by name.
class AsyncOpManager {
public:
    virtual ~AsyncOpManager() = default;

    // Parameters and callback may be none; the callback never comes within this call. The handler is none where the
    // operation was held back.
    virtual std::shared_ptr<AsyncOpHandler> AsyncOp(std::string_view name, const Dictionary &params,
                                                    AsyncOpCallback callback) = 0;
};

// Stands in for a function of the backend on the device, for developers.
class AsyncOp {
public:
    virtual ~AsyncOp() = default;
    virtual Dictionary Execute(const Dictionary &params) = 0;
};

}
