#pragma once

#include "GameServices/APIError.h"
#include "GameServices/OptionalText.h"
#include "GameServices/async/AsyncOpManager.h"

namespace gs::async {

// The backend's refusal of an operation.
struct AsyncOpError {
    explicit AsyncOpError(const Dictionary &result);

    // -1 if the code is not a number.
    int32_t Code;
    std::string CodeString;
    OptionalText Message;
    OptionalText Class;

    // Returns "Unexpected error: …", for codes that have no error class.
    std::string UnexpectedText() const;
};

using APIErrorPtr = std::shared_ptr<const APIError>;

// Returns the message under "_error", or nullopt if the response has none.
OptionalText FailureIn(const Dictionary &response);

// One call of an operation, which ends in exactly one of two callbacks. It is held by a std::shared_ptr, and keeps
// itself alive until the answer has come.
//
//     std::make_shared<AsyncOpHelper>(ops, success, failure)->CallAsyncOp("notes.get", {{"id", id}});
class AsyncOpHelper : public std::enable_shared_from_this<AsyncOpHelper> {
public:
    using SuccessCallback = Delegate<void(const Dictionary &result)>;
    using FailureCallback = Delegate<void(const APIError &error)>;
    using Parser = Delegate<Dictionary(const Dictionary &result)>;

    // Returns the client's own error class for a refusal, or null if the code is unknown.
    using ErrorMapper = Delegate<APIErrorPtr(const AsyncOpError &error)>;

    // Throws an APIError if a callback is missing.
    AsyncOpHelper(AsyncOpManager &manager, SuccessCallback success, FailureCallback failure, ErrorMapper mapper = {});
    virtual ~AsyncOpHelper() = default;

    void CallAsyncOp(std::string_view name, const Dictionary &params, Parser parser = {});
    // Only the first call of CallSuccess or CallFailure has an effect.
    void CallSuccess(const Dictionary &data);
    void CallFailure(const APIError &error);

    bool IsOver() const { return callbackCalled; }
    // Checks a condition before the call. If the condition doesn't hold, the operation fails with the Refusal, and
    // nothing is sent.
    template <typename Refusal>
    void Ensure(bool holds) {
        if (!holds && !callbackCalled)
            CallFailure(Refusal());
    }

    virtual APIErrorPtr MapErrorCode(const AsyncOpError &error) const;

private:
    void OnResponse(const std::string &name, const Dictionary &response, const Parser &parser);

    AsyncOpManager &manager;
    const SuccessCallback success;
    const FailureCallback failure;
    const ErrorMapper mapper;
    bool callbackCalled = false;
};

// The last two parameters of most operations.
using Success = AsyncOpHelper::SuccessCallback;
using Failure = AsyncOpHelper::FailureCallback;

}
