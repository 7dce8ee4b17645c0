#pragma once

#include "GameServices/di/ClassFactory.h"
#include "GameServices/di/Service.h"
#include "GameServices/log/Logger.h"
#include "GameServices/persist/Persistence.h"
#include "GameServices/state/StateManager.h"
#include "GameServices/state/SyncOp.h"
#include "GameServices/system/Timer.h"
#include "GameServices/util/ExponentialBackOff.h"

namespace gs::connection {
class Connection;
}

namespace gs::state {

// The first state protocol, "stu": only named operations change the state, and its version counts them. What has run
// since the last acknowledgement goes up as one delta. One operation of the backend's may ride along, and comes back as
// a delta. The player's tree stands under "u" in a wrapper, beside what the backend notes under "social".
class DefaultStateManager : public di::Service, public StateManager, public persist::Persistable, public di::Lifecycle {
public:
    DefaultStateManager(const environment::Environment &env, system::SystemServices &sys,
                        persist::Persistence &persistence, connection::Connection &conn);
    static void Describe(TypeDescription<DefaultStateManager> type);

    void OnConstructed() override;
    void OnStartup() override { ScheduleServerRequestIfNecessary(); }

    // Within an operation, all of these are APIErrors.
    Dictionary UserState() const override;
    Dictionary State() const override;
    // What the operation throws reaches the caller, and nothing has changed then.
    void SyncOp(std::string_view name, const Dictionary &data) override;
    void AsyncOp(std::string_view name, const Dictionary &data, Delegate<void(bool success)> callback) override;
    OptionalText SocialId() const override;
    bool IsSocialConnected() const override;
    OptionalText SocialNetwork() const override;
    OptionalText SocialNetworkId() const override;

    // Not of this protocol.
    void Update() override { RefuseOperation("Update()"); }
    void SetSocialId(const OptionalText &) override { RefuseOperation("set SocialId()"); }
    void ForceSetLocalStateSocialId(const OptionalText &socialId) override;
    void Migrate(const std::string &socialIdFrom, const std::string &newPlayerIdTo, MigrationCallback callback,
                 int32_t timeout = -1) override;

    uint32_t PersistableVersion() const override { return 1; }
    void Recover(const std::string &key, uint32_t storedVersion, const Dictionary &blob) override;
    Dictionary Persist(const std::string &key) override;

    std::string ToString() const;

protected:
    // Begins anew from a wrapper that the backend has at this version.
    void InternalInit(int32_t version, const Dictionary &wrapper);
    virtual void NotifyFullUpdateRequested() { Raise(OnFullUpdateRequested, {IsSocialConnected()}); }
    void ValidateReentrancy() const;

private:
    void InitState();
    void VerifyIntegrity() const;
    void Flush();
    Dictionary Social() const;

    // Whether anything is to be sent.
    bool ScheduleServerRequestIfNecessary();
    void RecoverState();
    void OnRecoveryAnswer(const Dictionary &envelope);
    void UpdateServer();
    void OnServerCallback(const Dictionary &envelope);
    // Whether the backend's operation has succeeded.
    bool ProcessServerResponse(const Dictionary &envelope);
    // Whether an answer has come. After any but a good one, the next request waits.
    bool ValidateServerResponse(const Dictionary &envelope, bool isRefused);
    void Acknowledge();
    void NotifyAsyncOpCallback(const Dictionary &op, bool success);

    const log::DefaultLogger logger = LoggerFactory::GetLogger("gs.state.DefaultStateManager");
    const environment::Environment &env;
    system::SystemServices &sys;
    persist::Persistence &persistence;
    connection::Connection &conn;
    std::shared_ptr<persist::PersistenceHandle> handle;
    di::ClassFactory<state::SyncOp> opFactory;

    int32_t currentVersion = 0;
    Dictionary state = nullptr;
    bool executingSyncOp = false;
    // What the backend has acknowledged, and the operations since. Without any there is no base state.
    int32_t baseVersion = 0;
    Dictionary baseState = nullptr;
    int32_t syncOpCount = 0;
    // What the request under way carries.
    Dictionary serverSyncOpState = nullptr;
    int32_t serverSyncOpCount = 0;

    // "an" and "ap", its name and parameters.
    Dictionary pendingAsyncOp = nullptr;
    Dictionary sentAsyncOp = nullptr;
    Delegate<void(bool)> pendingAsyncOpCallback;

    system::Timer pendingExecution;
    util::ExponentialBackOff exponentialBackOff;
    int64_t nextAllowedRetry = 0;
    bool waitingForServerResponse = false;
    bool sendFullState = false;
    bool stateRecoveryCheckCompleted = false;
};

}
