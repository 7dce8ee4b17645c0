/*
 * Runs named operations and passes the result, or a dictionary with "_error", to the caller's
 * callback. AsyncOp picks one of three ways: a class on the device, the backend with a cache in
 * front of it, or a refusal by the flood filter. Pending calls share the operation object, which
 * keeps it alive until the answer is in. Answers from the backend, the cache and the filter end in
 * Answer. Those known at once go through AnswerLater, as callers count on AsyncOp returning before
 * their callback runs.
 */
#include "GameServices/async/DefaultAsyncOpManager.h"

#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"
#include "GameServices/configurationv2/ConfigurationV2.h"
#include "GameServices/connection/Connection.h"
#include "GameServices/data/Data.h"
#include "GameServices/debug/Debug.h"
#include "GameServices/environment/Environment.h"
#include "GameServices/system/SystemServices.h"

namespace gs::async {

namespace {

class DefaultAsyncOpHandler : public AsyncOpHandler {
public:
    DefaultAsyncOpHandler(Delegate<void(uint32_t)> cancel, uint32_t requestId)
        : cancel(std::move(cancel)), requestId(requestId) {}

    void Cancel() override { cancel(requestId); }
    std::string ToString() const override { return Format("DefaultAsyncOpHandler[requestId={0}]", requestId); }

private:
    const Delegate<void(uint32_t)> cancel;
    const uint32_t requestId;
};

class LocalAsyncOpHandler : public AsyncOpHandler {
public:
    explicit LocalAsyncOpHandler(Action cancel) : cancel(std::move(cancel)) {}

    void Cancel() override { cancel(); }
    std::string ToString() const override { return "LocalAsyncOpHandler"; }

private:
    const Action cancel;
};

// Returned when the cache has the answer: nothing was posted, so there is no request id to cancel.
class NullAsyncOpHandler : public AsyncOpHandler {
public:
    void Cancel() override {}
    std::string ToString() const override { return "NullAsyncOpHandler"; }
};

Dictionary ErrorObject(const Dictionary &envelope, const OptionalText &message) {
    // Works on a clone, so the envelope stays as received. Its other entries are kept beside
    // "_error".
    const Dictionary error = Value(envelope).Clone().AsDictionary();
    error.Set("_error", Dictionary{{"message", message.value_or("Unspecified error message")}});
    return error;
}

}

std::string AsyncOpObject::ToString() const {
    return Format("AsyncOp[n={0}, local={1}, sent={2}, p={3}, r={4}]", Name, Local, Sent, data::JSON::Stringify(Params),
                  data::JSON::Stringify(Response));
}

DefaultAsyncOpManager::DefaultAsyncOpManager(const environment::Environment &env, debug::Debug &debug,
                                             connection::Connection &conn, system::SystemServices &sys,
                                             configurationv2::ConfigurationV2 &config)
    : debug(debug), conn(conn), sys(sys), opFactory("asyncOp", env, false), floodFilter(sys, config) {
    if (!Lenient<std::string>(env.StartupInfo(), "gameId"))
        throw APIError("Missing gameId in API descriptor");
}

std::shared_ptr<AsyncOpHandler> DefaultAsyncOpManager::AsyncOp(std::string_view name, const Dictionary &params,
                                                               AsyncOpCallback callback) {
    // The clone keeps later changes by the caller out of the request and out of the cache key.
    // Null parameters become an empty dictionary.
    const auto operation = std::make_shared<AsyncOpObject>(
        AsyncOpObject{std::string(name), params ? data::Data::Clone(params) : Dictionary(), std::move(callback)});
    // Local operations are picked first and so skip the flood filter, while calls that the cache
    // could answer still pass through it.
    if (debug.GetDebug(debug::DebugFlags::LOCAL_ASYNC_OPS) == Value(true) && opFactory.CanInstantiate(name))
        return std::make_shared<LocalAsyncOpHandler>(
            sys.DelayedExecution(0, {this, [this, operation] { RunLocally(*operation); }}));
    if (!floodFilter.ShouldFilterAsyncOp(name))
        return RunRemotely(operation);
    AnswerLater(operation, ErrorObject(Dictionary(), "DDoS Filtered"));
    return nullptr;
}

int32_t DefaultAsyncOpManager::Setting(const AsyncOpObject &operation, std::string_view key) const {
    // A missing setting is 0. For the two ages this turns caching off, since ResponseCache needs
    // at least 1 second.
    return Lenient<int32_t>(opFactory.SpecFor(operation.Name), key).value_or(0);
}

void DefaultAsyncOpManager::RunLocally(AsyncOpObject &operation) {
    try {
        operation.Response = opFactory.Instantiate(operation.Name)->Execute(operation.Params);
    } catch (...) {
        return logger.Error("Executing asyncOp {0}: o={1} m={2}", operation.Name, operation, std::current_exception());
    }
    // This stays outside the try block, so that an exception from the callback isn't logged as a
    // failure of the operation.
    operation.Local = true;
    operation.Callback(operation.Response);
}

std::shared_ptr<AsyncOpHandler> DefaultAsyncOpManager::RunRemotely(const Operation &operation) {
    logger.Debug("asyncOp: sending o={0}", *operation);
    operation->Sent = true;
    const ResponseCache::Call call(operation->Name, operation->Params);
    if (const Dictionary cached = cache.Find(call, sys.EpochMilliseconds(), Setting(*operation, "maxAge"))) {
        AnswerLater(operation, cached);
        return std::make_shared<NullAsyncOpHandler>();
    }

    const auto answer = [this, operation, call](const Dictionary &envelope) {
        logger.Debug("asyncOp: response o={0} r={1}", *operation, envelope);
        Answer(*operation, ResponseIn(envelope, *operation, call));
    };
    const uint32_t requestId = conn.Post("aOp", {{"n", operation->Name}, {"p", operation->Params}}, {this, answer},
                                         Setting(*operation, "timeout"));
    return std::make_shared<DefaultAsyncOpHandler>(
        Delegate<void(uint32_t)>(this, [this](uint32_t id) { conn.Cancel(id); }), requestId);
}

// Checks from the outside in: whether the request timed out, then whether it succeeded as such
// ("success"), then whether the operation did ("s", with a result in "r"). Only a result that
// passes all three is stored, so errors don't get into the cache.
Dictionary DefaultAsyncOpManager::ResponseIn(const Dictionary &envelope, const AsyncOpObject &operation,
                                             const ResponseCache::Call &call) {
    const int64_t now = sys.EpochMilliseconds();
    const int32_t maxStale = Setting(operation, "maxStale");
    if (envelope.Has("timeout")) {
        const Dictionary stale = cache.Find(call, now, maxStale);
        return stale ? stale : ErrorObject(envelope, "Timeout");
    }
    if (!Lenient<bool>(envelope, "success").value_or(false))
        return ErrorObject(envelope, Lenient<std::string>(envelope, "error"));

    const Dictionary answer = DictionaryAt(envelope, "params");
    const Dictionary result = DictionaryAt(answer, "r");
    if (!Lenient<bool>(answer, "s").value_or(false) || !result)
        return ErrorObject(envelope, Lenient<std::string>(answer, "m"));
    // The longer of the two times keeps the result for both uses. With maxAge 60 and maxStale 600
    // it is kept for 600 seconds: at an age of 300 a new request is sent, and the old result is
    // served only if that request times out.
    cache.Store(call, result, now, std::max(Setting(operation, "maxAge"), maxStale));
    return result;
}

void DefaultAsyncOpManager::AnswerLater(const Operation &operation, const Dictionary &response) {
    sys.DelayedExecution(0, {this, [this, operation, response] { Answer(*operation, response); }});
}

void DefaultAsyncOpManager::Answer(AsyncOpObject &operation, const Dictionary &response) {
    operation.Response = response;
    // No timer cleans the cache: expired results are removed when a later answer passes through
    // here.
    cache.Clean(sys.EpochMilliseconds());
    operation.Callback(response);
}

void DefaultAsyncOpManager::Describe(TypeDescription<DefaultAsyncOpManager> type) {
    type.Constructor<const environment::Environment &, debug::Debug &, connection::Connection &,
                     system::SystemServices &, configurationv2::ConfigurationV2 &>();
}
DESCRIBED_TYPE(DefaultAsyncOpManager, "gs.async.DefaultAsyncOpManager")

}
