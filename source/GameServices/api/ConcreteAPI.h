#pragma once

#include "GameServices/Client.h"
#include "GameServices/di/Service.h"

namespace gs::backend {
class Backend;
}
namespace gs::connection::checker {
class ConnectionChecker;
}
namespace gs::store {
class Store;
}

namespace gs::api {

// The client that the game uses. It raises the events of the services as its own.
class ConcreteAPI final : public di::Service, public Client {
public:
    ConcreteAPI(state::StateManager &stateMgr, configuration::Configuration &config,
                configurationv2::ConfigurationV2 &configV2, store::Store &store,
                connection::checker::ConnectionChecker &checker, di::Injector &injector, system::SystemServices &sys,
                currency::Wallet &wallet, backend::Backend &backend);
    static void Describe(TypeDescription<ConcreteAPI> type);

    // Calls back with false if there is no connection or the backend fails. The state is then as it was before.
    void DestructiveResetGame(Callback callback) override;

    system::DeviceInfo &DeviceInfo() override { return *deviceInfo; }
    void SetDeviceInfo(system::DeviceInfo &value) { deviceInfo = &value; }

    // Raised when the backend has answered and no further update is due.
    Signal<ConcreteAPI> OnStateChangeInternal;
    // Raised when an attempt to recover the state is over.
    Signal<ConcreteAPI> OnSRCVInternal;

private:
    di::Injector &Injector() const override { return injector; }
    state::StateManager &StateManager() const override { return stateMgr; }
    configuration::Configuration &Configuration() const override { return config; }
    system::SystemServices &System() const override { return sys; }

    template <typename Source, typename... Args>
    void Relay(Source &source, const Signal<Client, Args...> &event);
    void FinishReset();
    void GiveUpReset();

    di::Injector &injector;
    state::StateManager &stateMgr;
    configuration::Configuration &config;
    system::SystemServices &sys;
    store::Store &store;
    system::DeviceInfo *deviceInfo;
    // Empty unless a reset is in progress.
    std::vector<Callback> resetCallbacks;
    Dictionary treeBeforeReset = nullptr;
};

}
