#pragma once

#include "GameServices/bootstrap/Bootstrap.h"
#include "GameServices/state/AbstractStateManager.h"
#include "GameServices/state/DefaultStateManager.h"

// For clients that run in a web page. They store no player state: the backend sends it at each start. WebStateManager
// gets the player's social id from the page.

namespace gs::state {

// Speaks the second state protocol for the web, "wsu". WebLegacyStateManager speaks the first.
class WebStateManager : public AbstractStateManager, public bootstrap::Bootstrappable {
public:
    static constexpr int32_t SM_VERSION = 1;

    WebStateManager(connection::Connection &conn, system::SystemServices &sys, const environment::Environment &env,
                    persist::Persistence &pers)
        : AbstractStateManager(conn, sys, env, pers) {}
    static void Describe(TypeDescription<WebStateManager> type);
    void OnConstructed() override;

    std::string_view BootstrapKey() const override { return "s"; }
    Dictionary BootstrapRequest() override;
    void OnBootstrap(const Dictionary &answer) override;

    Dictionary CreateReqParams() override;

protected:
    std::string_view GetProtocolName() const override { return "wsu"; }
    bool ScheduleStateRecoveryIfNecessary() override { return false; }
    // Reports the player as connected, as the player of a web page always is.
    void NotifyChange(StateEventArgs args) override;
    void NotifyChangeInternal(StateEventArgs) override { AbstractStateManager::NotifyChangeInternal({true}); }

private:
    // Tells the backend which of the player's web pages a request comes from.
    OptionalText agentId;
};

// Speaks the first state protocol for the web; WebStateManager speaks the second.
class WebLegacyStateManager : public DefaultStateManager, public bootstrap::Bootstrappable {
public:
    using DefaultStateManager::DefaultStateManager;
    static void Describe(TypeDescription<WebLegacyStateManager> type);

    std::string_view BootstrapKey() const override { return "s"; }
    Dictionary BootstrapRequest() override { return {{"0", State()}}; }
    void OnBootstrap(const Dictionary &answer) override;
};

}
