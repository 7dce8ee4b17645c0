#pragma once

#include "CommonSdk/Executor/CommonAppBehavior.h"
#include "CommonSdk/Executor/Executor.h"
#include "Foundation/Conversion.h"
#include "Foundation/Json.h"

#include <map>

namespace Kelvane::CommonSdk {

// Thrown if the phone's native side fails, or doesn't answer.
class NativeExecutorException : public Error {
    using Error::Error;
};

// Calls the phone's native side.
class INativeExecutor {
public:
    // nullopt if there is no native side.
    using Reply = std::optional<std::string>;
    // Makes the native call. The native side returns the key with its answer.
    using Request = Delegate<void(const std::string &callbackKey)>;

    virtual ~INativeExecutor() = default;

    // Returns a future of the native side's answer to the request. The time-out is in milliseconds.
    virtual FuturePtr<Reply> ExecuteAsync(int64_t timeout, const Request &asyncDelegate) = 0;
    // Calls the function at once and returns its result. Without a native side, returns a default value.
    template <std::invocable F>
    auto Execute(F function) -> std::invoke_result_t<F &> {
        if (HasNativeSide())
            return function();
        return std::invoke_result_t<F &>();
    }

protected:
    virtual bool HasNativeSide() const = 0;
};

// Receives the answers as native messages of the app: "key:0:result" or "key:1:error message". Code that stands in for
// the native side has to raise these messages.
class NativeBridgeExecutor : public INativeExecutor, public Target {
public:
    NativeBridgeExecutor(std::shared_ptr<IExecutor> executor, ICommonAppBehavior &commonAppBehavior);
    ~NativeBridgeExecutor() override;

    FuturePtr<Reply> ExecuteAsync(int64_t timeout, const Request &asyncDelegate) override;

protected:
    bool HasNativeSide() const override { return true; }

private:
    struct PendingRequest {
        SettableFuturePtr<Reply> future;
        FuturePtr<> timeout;
    };

    void ReceiveNativeMessage(const std::string &message);
    void Fail(const std::string &callbackKey, const std::exception_ptr &error);
    // Ends the wait for an answer, and returns the future that the caller must complete; null if the wait has ended
    // already.
    SettableFuturePtr<Reply> Take(const std::string &callbackKey);

    std::shared_ptr<IExecutor> executor;
    std::mutex mutex;
    std::map<std::string, PendingRequest> pendingAsyncRequests;
};

// For builds without a native side: makes no native calls.
class NativeExecutor : public INativeExecutor {
public:
    explicit NativeExecutor(std::shared_ptr<IExecutor> executor) : executor(std::move(executor)) {}

    FuturePtr<Reply> ExecuteAsync(int64_t timeout, const Request &asyncDelegate) override;

protected:
    bool HasNativeSide() const override { return false; }

private:
    std::shared_ptr<IExecutor> executor;
};

// Like INativeExecutor::ExecuteAsync, for an answer that is the JSON text of a T.
template <typename T>
FuturePtr<T> ExecuteAsync(INativeExecutor &bridge, int64_t timeout, const INativeExecutor::Request &asyncDelegate) {
    return bridge.ExecuteAsync(timeout, asyncDelegate)->Then([](const INativeExecutor::Reply &reply) {
        return Convert<T>(Json::Parse(Require(reply, "reply")));
    });
}

}
