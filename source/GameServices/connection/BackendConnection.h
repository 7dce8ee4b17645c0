#pragma once

#include "GameServices/backend/Backend.h"
#include "GameServices/connection/Request.h"
#include "GameServices/connection/checker/ConnectionChecker.h"
#include "GameServices/log/Logger.h"
#include "GameServices/oob/OOBManager.h"
#include "GameServices/worker/Worker.h"

#include <map>

namespace gs::system {
class SystemServices;
}

namespace gs::connection {

// Numbers the requests, adds the out-of-band data, sends them in their order and matches the answers.
class BackendConnection : public di::Service,
                          public Connection,
                          public backend::BackendDelegate,
                          public worker::WorkerDelegate {
public:
    BackendConnection(system::SystemServices &sys, backend::Backend &backend, oob::OOBManager &oob,
                      worker::Worker &worker, checker::ConnectionChecker &connectionChecker);
    static void Describe(TypeDescription<BackendConnection> type);

    OptionalText ClientId() const override { return backend.ClientId(); }
    uint32_t Post(std::string_view name, const Dictionary &params, ConnectionCallback callback, int32_t timeout = 0,
                  bool immediate = false, bool deferOOB = false) override;
    void Cancel(uint32_t requestId) override;

    void OnResponse(uint32_t requestId, const Dictionary &answer) override;
    void OnDisconnect() override;

    bool HasWork(worker::Worker &) override;
    void DoWork(worker::Worker &) override;
    void Idle(worker::Worker &) override {}

private:
    void Connect();
    void SendPending();
    void Send(Request &request);
    void OnTimeout(uint32_t requestId);
    // Removes the request from the queue and stops its timer. Returns nullopt for an unknown id.
    std::optional<Request> Release(uint32_t requestId);

    const log::DefaultLogger logger = LoggerFactory::GetLogger<BackendConnection>();
    system::SystemServices &sys;
    backend::Backend &backend;
    oob::OOBManager &oob;
    worker::Worker &worker;
    checker::ConnectionChecker &connectionChecker;
    // The keys are the ids of the requests, which rise in the order of posting.
    std::map<uint32_t, Request> queue;
    uint32_t requestCounter = 0;
};

}
