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

    // Cancels the request, so the callback isn't called. Throws a MissingKeyError if the request is over.
    virtual void Cancel() = 0;
    virtual std::string ToString() const = 0;
};

// Calls the backend's functions by name.
class AsyncOpManager {
public:
    virtual ~AsyncOpManager() = default;

    // Starts an operation. The parameters and the callback may be null; the callback is never called before this
    // function returns. Returns null if the operation was held back because of too many calls.
    virtual std::shared_ptr<AsyncOpHandler> AsyncOp(std::string_view name, const Dictionary &params,
                                                    AsyncOpCallback callback) = 0;
};

// Runs on the device in place of a function of the backend, for developers.
class AsyncOp {
public:
    virtual ~AsyncOp() = default;
    virtual Dictionary Execute(const Dictionary &params) = 0;
};

}
