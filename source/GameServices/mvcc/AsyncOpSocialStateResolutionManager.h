/*
 * Turns requests about a player's social account into named backend operations. Each override
 * picks an operation name and wraps its one id in a dictionary, then goes through Call, which
 * passes on the callbacks. Apart from the reference to the operation manager, the object has no
 * state, so calls don't depend on each other.
 */
#pragma once

#include "Foundation/Types.h"
#include "GameServices/mvcc/SocialStateResolutionManager.h"

namespace gs::system {
class SystemServices;
}

namespace gs::mvcc {

// Each function calls the backend once: a failed call is not repeated. None changes the player's state on this device.
class AsyncOpSocialStateResolutionManager final : public SocialStateResolutionManager {
public:
    AsyncOpSocialStateResolutionManager(async::AsyncOpManager &ops, system::SystemServices &) : ops(ops) {}
    static void Describe(TypeDescription<AsyncOpSocialStateResolutionManager> type);

    void GetSocialStateContents(std::string_view socialId, Success success, Failure failure) override {
        Call("mvcc.get", {{"socialId", socialId}}, success, failure);
    }
    void SetSocialStateContents(std::string_view socialId, Success success, Failure failure) override {
        Call("mvcc.set", {{"socialId", socialId}}, success, failure);
    }
    // The id goes out under the key "socialId", as for get and set, not under the parameter's
    // name.
    void DisconnectSocialFromPlayer(std::string_view facebookIdTo, Success success, Failure failure) override {
        Call("mvcc.disconnect", {{"socialId", facebookIdTo}}, success, failure);
    }
    void GetFacebookSocialIdOp(std::string_view clientId, Success success, Failure failure) override {
        Call("mvcc.get.fb.social.id", {{"clientId", clientId}}, success, failure);
    }

private:
    void Call(std::string_view name, const Dictionary &params, const Success &success, const Failure &failure);

    // Not owned: the manager must outlive this object.
    async::AsyncOpManager &ops;
};

}
