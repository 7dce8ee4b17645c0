#include "CommonSdk/Executor/NativeExecutor.h"

#include "CommonSdk/Executor/ExecutorExtensions.h"
#include "CommonSdk/Logging/LoggerManager.h"
#include "Foundation/Bytes.h"

namespace Kelvane::CommonSdk {

namespace {

constexpr std::string_view logCategory = "Kelvane.CommonSdk.Executor.NativeBridgeExecutor";

struct Answer {
    std::string key;
    bool isFailure;
    std::string payload;
};

// Removes the first "key:status:payload" from the text, together with all text before it. The key has no colon, and the
// payload ends with its line.
std::optional<Answer> TakeAnswer(std::string_view &text) {
    for (size_t start = 0, colon = 0; (colon = text.find(':', start)) != text.npos; start = colon + 1) {
        const std::string_view status = text.substr(colon + 1, 2);
        if (colon == start || (status != "0:" && status != "1:"))
            continue;
        const size_t payload = colon + 3;
        const size_t end = std::min(text.find('\n', payload), text.size());
        Answer answer{std::string(text.substr(start, colon - start)),
                      status == "1:", std::string(text.substr(payload, end - payload))};
        text.remove_prefix(end);
        return answer;
    }
    return std::nullopt;
}

}

NativeBridgeExecutor::NativeBridgeExecutor(std::shared_ptr<IExecutor> executor, ICommonAppBehavior &commonAppBehavior)
    : executor(std::move(executor)) {
    commonAppBehavior.OnNativeMessage.Add(Delegate(this, &NativeBridgeExecutor::ReceiveNativeMessage));
}

NativeBridgeExecutor::~NativeBridgeExecutor() { EndLife(); }

FuturePtr<INativeExecutor::Reply> NativeBridgeExecutor::ExecuteAsync(int64_t timeout, const Request &asyncDelegate) {
    const SettableFuturePtr<Reply> future = executor->CreateSettableFuture<Reply>();
    const std::string callbackKey = ToText(Uuid::Random());
    const Action onTimeout(this, [this, callbackKey] {
        Fail(callbackKey, std::make_exception_ptr(NativeExecutorException("The native request timed out!")));
    });
    {
        std::lock_guard lock(mutex);
        pendingAsyncRequests[callbackKey] = {future, executor->Execute(timeout, onTimeout)};
    }
    try {
        asyncDelegate(callbackKey);
    } catch (...) {
        Fail(callbackKey, std::current_exception());
    }
    return future;
}

void NativeBridgeExecutor::ReceiveNativeMessage(const std::string &message) {
    std::string_view rest = message;
    const std::optional<Answer> answer = TakeAnswer(rest);
    if (!answer || TakeAnswer(rest)) {
        LoggerManager::GetLogger(logCategory).Error("Improperly formatted message from native code: " + message);
        return;
    }
    const SettableFuturePtr<Reply> future = Take(answer->key);
    if (!future)
        LoggerManager::GetLogger(logCategory).Warn("Native Function Key " + answer->key + " does not exist!");
    else if (answer->isFailure)
        future->SetException(std::make_exception_ptr(NativeExecutorException(answer->payload)));
    else
        future->SetValue(answer->payload);
}

void NativeBridgeExecutor::Fail(const std::string &callbackKey, const std::exception_ptr &error) {
    if (const SettableFuturePtr<Reply> future = Take(callbackKey))
        future->SetException(error);
}

SettableFuturePtr<INativeExecutor::Reply> NativeBridgeExecutor::Take(const std::string &callbackKey) {
    std::unique_lock lock(mutex);
    const auto request = pendingAsyncRequests.extract(callbackKey);
    lock.unlock();
    if (!request)
        return nullptr;
    request.mapped().timeout->Cancel();
    return request.mapped().future;
}

FuturePtr<INativeExecutor::Reply> NativeExecutor::ExecuteAsync(int64_t, const Request &) {
    return CompletedFuture(*executor, Reply());
}

}
