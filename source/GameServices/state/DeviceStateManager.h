#pragma once

#include "GameServices/state/AbstractStateManager.h"

namespace gs::net {
class Network;
}

namespace gs::state {

class StateMerger;

// Keeps the player's state on the device, and sends its changes to the backend in requests named "dsu". A new player's
// first update is the whole state.
class DeviceStateManager : public AbstractStateManager {
public:
    static constexpr int32_t DEFAULT_MIGRATION_TIMEOUT = 5000;

    DeviceStateManager(connection::Connection &conn, system::SystemServices &sys, const environment::Environment &env,
                       persist::Persistence &pers, net::Network &network, const StateMerger &merger);
    static void Describe(TypeDescription<DeviceStateManager> type);
    void OnConstructed() override;

    // Moves the backend's state of a social id to another player. The request doesn't wait for others; the callback may
    // be null.
    void Migrate(const std::string &socialIdFrom, const std::string &newPlayerIdTo, MigrationCallback callback,
                 int32_t timeout = -1) override;

    // --- For MobileBootstrap, which makes the first request itself ---

    Dictionary CreateReqParams() override;
    void DisableStateRecovery() { stateRecoveryCheckCompleted = true; }
    // Drops the pending update. The next request will have its changes.
    void PostponeUpdate();
    // Gives up the changes that the backend has not acknowledged. Throws an APIError during a request.
    void SetStateToBaseState();

    static std::string GetUserStateForLogging(std::string_view userState, size_t minRemoveIndex = 20);

protected:
    std::string_view GetProtocolName() const override { return "dsu"; }
    void InitState() override;
    void ScheduleStateUpdateIfNecessary() override;
    bool ShouldResendStateUpdate() override;
    void KeepOwnChanges(const Dictionary &own, const Dictionary &former) override;

private:
    net::Network &network;
    const StateMerger &merger;
    const std::string baseMigrationUrl;
};

}
