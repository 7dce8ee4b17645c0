#pragma once

#include "Foundation/Errors.h"
#include "GameServices/di/Service.h"
#include "GameServices/log/Logger.h"
#include "GameServices/state/StateManager.h"
#include "GameServices/state/StateRecords.h"
#include "GameServices/system/Timer.h"
#include "GameServices/util/ExponentialBackOff.h"
#include "Hostside/Web/LongestAnswer.h"

namespace gs::connection {
class Connection;
}
namespace gs::environment {
class Environment;
}

namespace gs::state {

// Thrown if a request would have neither a version nor an update.
class InconsistentStateException : public Error {
public:
    InconsistentStateException() : Error("Inconsistent state") {}
    using Error::Error;
};

// The second state protocol. The device owns the tree, and sends what has changed since the tree that the backend has
// last acknowledged, with the version of that tree. Only one request is in progress at a time, and is repeated
// unchanged until it is answered. A device that has never synchronised first asks whether the backend holds a state,
// and offers that state to the game.
//
// Settings under "sm" in the descriptor, the settings from which the client starts:
//     update                  milliseconds from a change to its request
//     allowSendFullUpdate     whether the whole tree is sent when the backend asks for it
//     saveOnBackgroundOnly    changes aren't saved at once, but at the latest when the player leaves the game
//     commitOnFlush           for a store that writes only at a commit
class AbstractStateManager : public di::Service,
                             public StateManager,
                             public persist::Persistable,
                             public di::Lifecycle {
public:
    static constexpr int32_t UPDATE_DELAY = 500;
    static constexpr int32_t REQ_TIMEOUT = LongestAnswerMilliseconds;

    void OnConstructed() override;
    void OnStartup() override;

    Dictionary UserState() const override;
    Dictionary State() const override { return UserState(); }
    void Update() override;
    void SendNow() override;
    void InsistOnTree(bool insists) override;
    // Whether the backend has told what other devices did with the state of this social id. False again after AskAnew
    // or a return to the game, until a new request is answered.
    bool IsInformed() const { return isInformed; }
    // Asks the backend again whether another device has changed the state.
    void AskAnew();
    bool IsSending() const override { return processing || timer.IsPending(); }
    // Whether a request is due or in progress, and none has failed since the last answer.
    bool IsAnswerComing() const { return IsSending() && !serverErrorRetryTimer.IsPending(); }

    OptionalText SocialId() const override { return localState.Sid().Id(); }
    void SetSocialId(const OptionalText &socialId) override;
    void ForceSetLocalStateSocialId(const OptionalText &socialId) override;
    bool IsSocialConnected() const override { return SocialId().has_value(); }

    // The functions from here to Migrate are not part of this protocol, and throw an APIError.
    OptionalText SocialNetwork() const override;
    OptionalText SocialNetworkId() const override;
    void SyncOp(std::string_view name, const Dictionary &data) override;
    void AsyncOp(std::string_view name, const Dictionary &data, Delegate<void(bool)> callback) override;
    void Migrate(const std::string &socialIdFrom, const std::string &newPlayerIdTo, MigrationCallback callback,
                 int32_t timeout = -1) override;

    // --- The steps of an exchange with the backend. MobileBootstrap calls them itself for the first exchange. ---

    // Prepares the state update for the next request, unless the last update is still unanswered.
    void EvaluateStateDataSending();
    virtual Dictionary CreateReqParams() = 0;
    // The answer may be null.
    void ProcessResponse(const Dictionary &answer, bool isSocialIdSwap);
    virtual void PersistenceFlush(bool force);

    uint32_t PersistableVersion() const override { return 3; }
    void Recover(const std::string &key, uint32_t storedVersion, const Dictionary &blob) override;
    Dictionary Persist(const std::string &key) override;

protected:
    AbstractStateManager(connection::Connection &conn, system::SystemServices &sys, const environment::Environment &env,
                         persist::Persistence &pers);

    virtual std::string_view GetProtocolName() const = 0;
    // Asks the backend for a stored state if necessary, and returns whether it did.
    virtual bool ScheduleStateRecoveryIfNecessary();
    virtual void ScheduleStateUpdateIfNecessary() { OnRequestTimer(); }
    // Makes the tree of a player who has no stored one.
    virtual void InitState();
    virtual bool ShouldResendStateUpdate() { return false; }
    // Called when another device's tree has replaced this one's. `own` is this device's tree before that, and `former`
    // the one from which both devices went on; null if it is lost.
    virtual void KeepOwnChanges(const Dictionary &own, const Dictionary &former) {}
    // Repeats a failed request at once.
    void OnConnected();

    virtual void NotifyRecovered(StateEventArgs args) { Raise(OnRecovered, args); }
    virtual void NotifySRCVInternal(StateEventArgs args) { Raise(OnSRCVInternal, args); }
    virtual void NotifyChange(StateEventArgs args) { Raise(OnChange, args); }
    virtual void NotifyVersionChange(StateEventArgs args) { Raise(OnVersionChange, args); }
    virtual void NotifyStateException(StateExceptionArgs args) { Raise(OnStateException, args); }
    virtual void NotifyChangeInternal(StateEventArgs args) { Raise(OnChangeInternal, args); }
    virtual void NotifySocialConnect() { Raise(OnSocialConnect); }
    virtual void NotifySocialDisconnect() { Raise(OnSocialDisconnect); }
    virtual void NotifyFullUpdateRequested(StateEventArgs args) { Raise(OnFullUpdateRequested, args); }
    virtual void NotifyStateUpdateFailure(StateUpdateFailureEventArgs args) { Raise(OnStateUpdateFailure, args); }

    // Adds the social id ("s"), the version ("v") and the update ("u"), as far as there are any.
    void AddUpdateTo(const Dictionary &params) const;

    const log::DefaultLogger logger = LoggerFactory::GetLogger("gs.state.AbstractStateManager");
    const environment::Environment &environment;
    LocalState localState;
    BaseState baseState;
    ServerUpdateState serverUpdateState;
    system::Timer timer;
    // A request is under way, or waits to be repeated.
    bool processing = false;
    // Whether an update is due that no request contains yet.
    bool isUpdateOwed = false;
    bool updateDuringStateRecovery = false;
    bool stateRecoveryCheckCompleted = false;

private:
    void RecoverVersion0(const Dictionary &blob);
    void RecoverVersion1(const std::string &key, const Dictionary &blob);

    void ScheduleServerRequestIfNecessary();
    void OnRecoveryAnswer(const Dictionary &envelope);
    void NotifyNotRecovered();

    void InternalUpdate();
    // A negative delay sends at once.
    void ScheduleRequest(int32_t delay);
    void OnRequestTimer();
    void SendRequest();
    void OnUpdateAnswer(const Dictionary &envelope, bool isSocialIdSwap);
    int32_t NextRetryDelay(const Dictionary &envelope);
    void ResetTimeouts();

    // Whether to keep the tree although the backend has sent another one. If so, the tree is sent again.
    bool KeepsTree(const Dictionary &answer);
    // Whether another device has updated the backend first.
    bool IsOvertaken(const Dictionary &answer) const;
    // AcknowledgeUpdate notes that the backend has the last update. ApplyUpdate takes over one from the backend, and
    // returns whether it did. A delta that doesn't fit the state is ignored, and the whole state is sent next.
    void AcknowledgeUpdate();
    bool ApplyUpdate(const Value &update);
    bool Fits(const Value &delta, const Dictionary &tree);
    // Returns whether the version has changed.
    bool TakeVersion(const Dictionary &answer);
    // Returns whether the flag has changed.
    bool TakeSocialFlag(const Dictionary &answer, bool isSocialIdSwap);

    void EndWaitAfterFailure();
    void ForgetAnswers();
    void OnBackground();

    connection::Connection &conn;
    system::SystemServices &sys;
    persist::Persistence &pers;
    std::shared_ptr<persist::PersistenceHandle> handle;

    const bool saveOnBackgroundOnly;
    const bool commitOnFlush;
    const bool allowSendFullUpdate;
    const int32_t updateDelay;

    int64_t requestScheduledAt = 0;
    bool postImmediately = false;
    bool isInformed = false;
    // The number of the first request since ForgetAnswers. Only its answer, or a later one, makes isInformed true.
    int32_t firstToInform = 0;
    system::Timer serverErrorRetryTimer;
    util::ExponentialBackOff exponentialBackOff;
    int32_t consecutiveFailedCalls = 0;

    // Whether the stored entry had an older format, so that it must be written again.
    bool isConverted = false;
    // Whether the stored entry had the oldest format. If so, the requests of this run say so with "m".
    bool migrating = false;
    bool stateNotRecoveredCheckCompleted = false;
};

}
