/*
 * Finds out whether the servers can be reached by loading a small file, and remembers the latest
 * result. Each probe ends in NotifyStatusChange, which other code may also call with what it has
 * learned by itself. PingWithFilter puts a limit on frequent calls in front of Ping.
 */
#include "GameServices/connection/checker/DefaultConnectionChecker.h"

#include "Foundation/Describe.h"
#include "GameServices/configuration/Configuration.h"
#include "GameServices/net/Network.h"
#include "GameServices/system/SystemServices.h"
#include "Hostside/Web/LongestAnswer.h"
#include "Hostside/Web/ServerRoot.h"

namespace gs::connection::checker {

void DefaultConnectionChecker::Ping(net::Network &network, PingCallback callback) {
    const auto answer = [this, callback](net::NetworkCallbackStatus status, const Dictionary &) {
        const bool reachable = status == net::NetworkCallbackStatus::Success;
        // The caller hears the result before the listeners do. Its callback may end this checker,
        // hence the test that follows.
        callback(reachable);
        if (IsAlive())
            NotifyStatusChange(reachable, true);
    };
    network.Get("ic", ServerRoot::Fill("{server}/crossdomain.xml"), nullptr, float(LongestAnswer.TotalSeconds()),
                {this, answer}, true);
}

void DefaultConnectionChecker::PingWithFilter(net::Network &network, PingCallback callback) {
    // Made at the first use, when the configuration can be obtained, and kept, since it must
    // remember the earlier calls.
    if (!pingFilter)
        pingFilter.emplace(sys, injector.GetService<configuration::Configuration>());
    if (pingFilter->ShouldFilter("ping"))
        callback(false);
    else
        Ping(network, std::move(callback));
}

void DefaultConnectionChecker::NotifyStatusChange(bool connectionAvailable, bool forceNotification) {
    // Stores the new state first, so listeners that ask HasConnectivity() get it. Going from false
    // to false raises nothing unless forced.
    if (std::exchange(connectionAvailability, connectionAvailable) != connectionAvailable || forceNotification)
        RaiseStatusChange(connectionAvailable);
}

void DefaultConnectionChecker::Describe(TypeDescription<DefaultConnectionChecker> type) {
    type.Constructor<system::SystemServices &, di::Injector &>();
}
DESCRIBED_TYPE(DefaultConnectionChecker, "gs.connection.checker.DefaultConnectionChecker")

void NullConnectionChecker::Describe(TypeDescription<NullConnectionChecker>) {}
DESCRIBED_TYPE(NullConnectionChecker, "gs.connection.checker.NullConnectionChecker")

}
