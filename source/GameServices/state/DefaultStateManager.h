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

// The first state protocol, "stu". Only named operations change the state, and its version counts them. A request sends
// all unacknowledged changes as one delta. It can also have the backend run one operation, whose changes come back as a
// delta.
//
// In the stored tree, "u" is the player's state, and "social" the backend's notes about his social network.
class DefaultStateManager : public di::Service, public StateManager, public persist::Persistable, public di::Lifecycle {
public:
    DefaultStateManager(const environment::Environment &env, system::SystemServices &sys,
                        persist::Persistence &persistence, connection::Connection &conn);
    static void Describe(TypeDescription<DefaultStateManager> type);

    void OnConstructed() override;
    void OnStartup() override { ScheduleServerRequestIfNecessary(); }

    // The functions from here to SocialNetworkId throw an APIError if they are called by the operation that SyncOp
    // executes.
    Dictionary UserState() const override;
    Dictionary State() const override;
    // If the operation throws, this throws the same error, and nothing has changed.
    void SyncOp(std::string_view name, const Dictionary &data) override;
    void AsyncOp(std::string_view name, const Dictionary &data, Delegate<void(bool success)> callback) override;
    OptionalText SocialId() const override;
    bool IsSocialConnected() const override;
    OptionalText SocialNetwork() const override;
    OptionalText SocialNetworkId() const override;

    // The functions from here to Migrate are not part of this protocol, and throw an Error.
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
    // Starts again with `wrapper`, which is the backend's state at this version.
    void InternalInit(int32_t version, const Dictionary &wrapper);
    virtual void NotifyFullUpdateRequested() { Raise(OnFullUpdateRequested, {IsSocialConnected()}); }
    void ValidateReentrancy() const;

private:
    void InitState();
    void VerifyIntegrity() const;
    void Flush();
    Dictionary Social() const;

    // Returns whether a request was scheduled.
    bool ScheduleServerRequestIfNecessary();
    void RecoverState();
    void OnRecoveryAnswer(const Dictionary &envelope);
    void UpdateServer();
    void OnServerCallback(const Dictionary &envelope);
    // Returns whether the backend has run the operation successfully.
    bool ProcessServerResponse(const Dictionary &envelope);
    // Returns whether an answer has come, even if it is a refusal. After a failure or a refusal, delays the next
    // request.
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
    // The version and state that the backend has acknowledged, and the number of operations since then. While that is
    // 0, baseState is null, since it would be the same as `state`.
    int32_t baseVersion = 0;
    Dictionary baseState = nullptr;
    int32_t syncOpCount = 0;
    // The state and the number of operations in the current request.
    Dictionary serverSyncOpState = nullptr;
    int32_t serverSyncOpCount = 0;

    // An operation of the backend: "an" is its name, "ap" its parameters.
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
