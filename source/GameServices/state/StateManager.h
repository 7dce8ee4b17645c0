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

// Keeps the player's state in step with the backend. Each protocol supports some of these operations; the others throw
// an APIError.
class StateManager {
public:
    using StateEvent = Signal<StateManager, const StateEventArgs &>;
    using MigrationCallback = Delegate<void(const MigrationResult &result)>;

    virtual ~StateManager() = default;

    // The tree that the game reads and writes. The backend may replace it, so ask each time.
    virtual Dictionary UserState() const = 0;
    // Returns the same tree as UserState, or in the first protocol the wrapper that has this tree under "u".
    virtual Dictionary State() const = 0;
    // Must be called after the game has changed the tree.
    virtual void Update() = 0;
    // Like Update, but sends at once, even while a failed request waits for its next attempt.
    virtual void SendNow() { Update(); }
    // Raises OnChange, so that those who keep a part of the tree read it again. Must be called after the tree was
    // changed from outside.
    void AnnounceChange() { OnChange.Raise({.IsSocialConnected = IsSocialConnected()}); }
    // Marks the tree as the player's own choice: until the backend has it, it wins over newer trees of the backend.
    // With false, removes the mark.
    virtual void InsistOnTree(bool insists = true) {}
    // Whether a request is due, in progress or to be repeated.
    virtual bool IsSending() const { return false; }
    // SyncOp runs a named operation on the device's tree, AsyncOp on the backend's. Only the first protocol supports
    // them.
    virtual void SyncOp(std::string_view name, const Dictionary &data) = 0;
    virtual void AsyncOp(std::string_view name, const Dictionary &data, Delegate<void(bool success)> callback) = 0;

    virtual OptionalText SocialId() const = 0;
    virtual void SetSocialId(const OptionalText &socialId) = 0;
    // Sets the id without checks, and without telling the backend.
    virtual void ForceSetLocalStateSocialId(const OptionalText &socialId) = 0;
    virtual bool IsSocialConnected() const = 0;
    virtual OptionalText SocialNetwork() const = 0;
    virtual OptionalText SocialNetworkId() const = 0;
    // The time-out is in milliseconds; a negative one means the default.
    virtual void Migrate(const std::string &socialIdFrom, const std::string &newPlayerIdTo, MigrationCallback callback,
                         int32_t timeout = -1) = 0;

    // Raised when the backend has changed the tree.
    StateEvent OnChange;
    StateEvent OnVersionChange;
    // Raised when the backend has answered, and no more changes have to be sent.
    StateEvent OnChangeInternal;
    StateEvent OnFullUpdateRequested;
    Signal<StateManager, const StateExceptionArgs &> OnStateException;
    Signal<StateManager, const StateUpdateFailureEventArgs &> OnStateUpdateFailure;

    // These tell how the request for the backend's stored state has gone. OnSRCVInternal is raised after each attempt,
    // failed or not.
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
