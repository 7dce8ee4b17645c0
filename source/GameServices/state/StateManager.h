#pragma once

#include "Foundation/Signal.h"
#include "GameServices/APIError.h"
#include "GameServices/OptionalText.h"

#include <vector>

namespace gs::state {

struct StateEventArgs {
    bool IsSocialConnected = false;
    // What the backend holds for a player whose device has nothing yet.
    Dictionary RecoveredState = nullptr;
    std::vector<std::string> KeysModified;
};

struct StateExceptionCodes {
    static constexpr int32_t STATE_BRANCHING = 900;
};

struct StateExceptionArgs {
    int32_t ErrorCode = 0;
    std::string ErrorMessage;
};

struct StateUpdateFailureEventArgs {
    int32_t ConsecutiveFailures = 0;
};

struct MigrationResult {
    enum class Code { Migrated, Timeout, RequestFailed, NotMigrated };

    bool Error;
    OptionalText Message;
    Code ResultCode;
};

// Keeps the player's state in step with the backend. Each protocol has some of these operations; the others are
// APIErrors.
class StateManager {
public:
    using StateEvent = Signal<StateManager, const StateEventArgs &>;
    using MigrationCallback = Delegate<void(const MigrationResult &result)>;

    virtual ~StateManager() = default;

    // The tree that the game reads and writes. The backend may replace it, so ask each time.
    virtual Dictionary UserState() const = 0;
    // The same, or what the protocol wraps it in.
    virtual Dictionary State() const = 0;
    // The game has changed the tree.
    virtual void Update() = 0;
    // The same, without waiting for the next attempt after a failure.
    virtual void SendNow() { Update(); }
    // Tells everybody who keeps a part of the tree that it was changed from outside, as after an answer of the backend
    // that changes it.
    void AnnounceChange() { OnChange.Raise({.IsSocialConnected = IsSocialConnected()}); }
    // The tree is one that the player has gone back to on purpose: until the backend has it, a later one of the
    // backend's gives way to it. Or he has taken that back.
    virtual void InsistOnTree(bool insists = true) {}
    // A request is due, under way or to be repeated.
    virtual bool IsSending() const { return false; }
    // In the first protocol, named operations change it instead: on the device, or on the backend.
    virtual void SyncOp(std::string_view name, const Dictionary &data) = 0;
    virtual void AsyncOp(std::string_view name, const Dictionary &data, Delegate<void(bool success)> callback) = 0;

    virtual OptionalText SocialId() const = 0;
    virtual void SetSocialId(const OptionalText &socialId) = 0;
    // Without checks, and without telling the backend.
    virtual void ForceSetLocalStateSocialId(const OptionalText &socialId) = 0;
    virtual bool IsSocialConnected() const = 0;
    virtual OptionalText SocialNetwork() const = 0;
    virtual OptionalText SocialNetworkId() const = 0;
    // Milliseconds; a negative time-out is the usual one.
    virtual void Migrate(const std::string &socialIdFrom, const std::string &newPlayerIdTo, MigrationCallback callback,
                         int32_t timeout = -1) = 0;

    // The backend has changed the tree.
    StateEvent OnChange;
    StateEvent OnVersionChange;
    // An answer has come, and nothing more is to be sent.
    StateEvent OnChangeInternal;
    StateEvent OnFullUpdateRequested;
    Signal<StateManager, const StateExceptionArgs &> OnStateException;
    Signal<StateManager, const StateUpdateFailureEventArgs &> OnStateUpdateFailure;

    // The outcomes of asking for a stored state, and the end of each attempt.
    StateEvent OnRecovered;
    StateEvent OnNotRecovered;
    StateEvent OnRecoverAttemptFailed;
    StateEvent OnSRCVInternal;

    Signal<StateManager> OnSocialConnect;
    Signal<StateManager> OnSocialDisconnect;

protected:
    [[noreturn]] static void RefuseOperation(std::string_view name) { throw APIError("Unsupported API: {0}", name); }

    template <typename... Args>
    static void Raise(const Signal<StateManager, Args...> &event, std::type_identity_t<Args>... args) {
        event.Raise(args...);
    }
};

}
