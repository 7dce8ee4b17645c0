#pragma once

#include "GameServices/APIError.h"
#include "GameServices/OptionalText.h"
#include "GameServices/async/AsyncOpManager.h"

namespace gs::async {

// A refusal, as the result of an operation tells it.
struct AsyncOpError {
    explicit AsyncOpError(const Dictionary &result);

    // -1 where it is no number.
    int32_t Code;
    std::string CodeString;
    OptionalText Message;
    OptionalText Class;
};

// One call of an operation, which ends in exactly one of two callbacks. It is held by a std::shared_ptr, and keeps
// itself until the answer has come.
//
//     std::make_shared<AsyncOpHelper>(ops, success, failure)->CallAsyncOp("notes.get", {{"id", id}});
class AsyncOpHelper : public std::enable_shared_from_this<AsyncOpHelper> {
public:
    using SuccessCallback = Delegate<void(const Dictionary &result)>;
    using FailureCallback = Delegate<void(const APIError &error)>;
    using Parser = Delegate<Dictionary(const Dictionary &result)>;

    // A missing callback is an APIError.
    AsyncOpHelper(AsyncOpManager &manager, SuccessCallback success, FailureCallback failure);
    virtual ~AsyncOpHelper() = default;

    void CallAsyncOp(std::string_view name, const Dictionary &params, Parser parser = {});
    // Only the first of these counts.
    void CallSuccess(const Dictionary &data);
    void CallFailure(const APIError &error);

    virtual APIError MapErrorCode(const AsyncOpError &error) const;

private:
    void OnResponse(const std::string &name, const Dictionary &response, const Parser &parser);

    AsyncOpManager &manager;
    const SuccessCallback success;
    const FailureCallback failure;
    bool callbackCalled = false;
};

}
