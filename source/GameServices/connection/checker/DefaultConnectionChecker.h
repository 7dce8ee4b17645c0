#pragma once

#include "GameServices/connection/checker/ConnectionChecker.h"
#include "GameServices/di/Injector.h"
#include "GameServices/di/Service.h"
#include "GameServices/filter/CallsInIntervalFilter.h"

namespace gs::system {
class SystemServices;
}

namespace gs::connection::checker {

// Probes by fetching a small file from the game's servers.
class DefaultConnectionChecker : public di::Service, public ConnectionChecker {
public:
    // Takes an injector, as the configuration can only be obtained later: it depends on the connection itself.
    DefaultConnectionChecker(system::SystemServices &sys, di::Injector &injector) : sys(sys), injector(injector) {}
    static void Describe(TypeDescription<DefaultConnectionChecker> type);

    bool HasConnectivity() const override { return connectionAvailability; }
    void Ping(net::Network &network, PingCallback callback) override;
    void PingWithFilter(net::Network &network, PingCallback callback) override;
    void NotifyStatusChange(bool connectionAvailable, bool forceNotification) override;

private:
    system::SystemServices &sys;
    di::Injector &injector;
    std::optional<filter::PingCallInIntervalFilter> pingFilter;
    bool connectionAvailability = false;
};

// Reports no connectivity and never calls back, so a transport that relies on it never sends.
class NullConnectionChecker : public ConnectionChecker {
public:
    static void Describe(TypeDescription<NullConnectionChecker> type);

    bool HasConnectivity() const override { return false; }
    void Ping(net::Network &, PingCallback) override {}
    void PingWithFilter(net::Network &, PingCallback) override {}
    void NotifyStatusChange(bool, bool) override {}
};

}
