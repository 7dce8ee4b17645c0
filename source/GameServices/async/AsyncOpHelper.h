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

    // "Unexpected error: …", for a code that a family doesn't know.
    std::string UnexpectedText() const;
};

using APIErrorPtr = std::shared_ptr<const APIError>;

// The message of a failure on the way, which stands under "_error"; none where there is no such failure.
OptionalText FailureIn(const Dictionary &response);

// One call of an operation, which ends in exactly one of two callbacks. It is held by a std::shared_ptr, and keeps
// itself until the answer has come.
//
//     std::make_shared<AsyncOpHelper>(ops, success, failure)->CallAsyncOp("notes.get", {{"id", id}});
class AsyncOpHelper : public std::enable_shared_from_this<AsyncOpHelper> {
public:
    using SuccessCallback = Delegate<void(const Dictionary &result)>;
    using FailureCallback = Delegate<void(const APIError &error)>;
    using Parser = Delegate<Dictionary(const Dictionary &result)>;

    // The error of a client's own family for a refusal, or none where the family doesn't know its code.
    using ErrorMapper = Delegate<APIErrorPtr(const AsyncOpError &error)>;

    // A missing callback is an APIError.
    AsyncOpHelper(AsyncOpManager &manager, SuccessCallback success, FailureCallback failure, ErrorMapper mapper = {});
    virtual ~AsyncOpHelper() = default;

    void CallAsyncOp(std::string_view name, const Dictionary &params, Parser parser = {});
    // Only the first of these counts.
    void CallSuccess(const Dictionary &data);
    void CallFailure(const APIError &error);

    bool IsOver() const { return callbackCalled; }
    // A check before the call: where it fails, so does the operation, and nothing is sent.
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

// The two callbacks that end the parameters of most operations of the clients.
using Success = AsyncOpHelper::SuccessCallback;
using Failure = AsyncOpHelper::FailureCallback;

}
