#pragma once

#include "GameServices/async/AsyncOpManager.h"
#include "GameServices/async/ResponseCache.h"
#include "GameServices/di/ClassFactory.h"
#include "GameServices/di/Service.h"
#include "GameServices/filter/AsyncOpAntiDDoS.h"

namespace gs::connection {
class Connection;
}
namespace gs::debug {
class Debug;
}
namespace gs::system {
class SystemServices;
}

namespace gs::async {

// One operation from its call to its answer.
struct AsyncOpObject {
    std::string Name;
    Dictionary Params;
    AsyncOpCallback Callback;
    Dictionary Response = nullptr;
    bool Local = false;
    bool Sent = false;

    std::string ToString() const;
    friend std::string ToText(const AsyncOpObject &operation) { return operation.ToString(); }
};

// Sends operations as the request "aOp". For each operation the descriptor's "asyncOps" may have an entry with
//
//     "maxAge"    seconds for which a result is served again without a request
//     "maxStale"  seconds for which a result is served if a request times out
//     "timeout"   milliseconds
//     "class"     the class that runs instead while the debug flag "gsLocalAsyncOps" is true
class DefaultAsyncOpManager : public di::Service, public AsyncOpManager {
public:
    DefaultAsyncOpManager(const environment::Environment &env, debug::Debug &debug, connection::Connection &conn,
                          system::SystemServices &sys, configurationv2::ConfigurationV2 &config);
    static void Describe(TypeDescription<DefaultAsyncOpManager> type);

    std::shared_ptr<AsyncOpHandler> AsyncOp(std::string_view name, const Dictionary &params,
                                            AsyncOpCallback callback) override;

private:
    using Operation = std::shared_ptr<AsyncOpObject>;

    int32_t Setting(const AsyncOpObject &operation, std::string_view key) const;
    void RunLocally(AsyncOpObject &operation);
    std::shared_ptr<AsyncOpHandler> RunRemotely(const Operation &operation);
    Dictionary ResponseIn(const Dictionary &envelope, const AsyncOpObject &operation, const ResponseCache::Call &call);
    void AnswerLater(const Operation &operation, const Dictionary &response);
    void Answer(AsyncOpObject &operation, const Dictionary &response);

    const log::DefaultLogger logger = LoggerFactory::GetLogger<DefaultAsyncOpManager>();
    debug::Debug &debug;
    connection::Connection &conn;
    system::SystemServices &sys;
    const di::ClassFactory<async::AsyncOp> opFactory;
    filter::AsyncOpAntiDDoS floodFilter;
    ResponseCache cache;
};

}
