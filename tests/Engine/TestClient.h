/*
 * Gives tests a folder of their own, a device that answers from plain fields, and a client whose
 * state and configuration they replace by hand. Changing a field directly informs nobody; methods
 * such as `SetDebug`, `ChangeConfig` and `ReplaceState` make the change first and then raise the
 * event, so listeners already see the new values.
 */
#pragma once

#include "Engine/State/StorePersistenceV3.h"
#include "Foundation/Json.h"
#include "Foundation/Preferences.h"
#include "GameServices/Client.h"
#include "GameServices/configuration/ConfigChangedArgs.h"
#include "GameServices/connection/checker/ConnectionChecker.h"
#include "GameServices/currency/StateWallet.h"
#include "GameServices/environment/DefaultEnvironment.h"
#include "GameServices/file/NullFileSystem.h"
#include "GameServices/state/NullStateManager.h"
#include "GameServices/system/NullSystemServices.h"

#include <gtest/gtest.h>

#include <map>
#include <unistd.h>

namespace Norvex {

// A folder for this test and process only, since the same test may run several times at once.
inline std::filesystem::path TestFolder() {
    // Must be called while a test runs, as there is no current test otherwise. The suite's name
    // isn't included, so tests of the same name in one process get the same folder. The folder is
    // not created here.
    return std::filesystem::path(testing::TempDir()) /
           (testing::UnitTest::GetInstance()->current_test_info()->name() + ToText(getpid()));
}

// Flushes the preferences first, so that they aren't written to the folder later.
inline void RemoveTestFolder(const std::filesystem::path &folder) {
    Preferences::Current().Flush();
    std::filesystem::remove_all(folder);
}

// The device and startup settings that the store uses, set by the test.
struct TestDevice : gs::system::NullSystemServices,
                    gs::environment::DefaultEnvironment,
                    gs::debug::Debug,
                    gs::file::NullFileSystem {
    explicit TestDevice(std::filesystem::path folder) : folder(std::move(folder)) {}

    bool CanStoreFiles() const override { return true; }
    std::filesystem::path PersistentDataPath() const override { return folder; }
    std::vector<std::filesystem::path> AlternativePersistentDataPaths() const override { return olderFolders; }
    const Dictionary &StartupInfo() const override { return startupInfo; }
    // Read at each call, so a test can lower `freeBytes` while a store is open.
    int64_t SpaceAvailable() const override { return freeBytes; }

    Value GetDebug(std::string_view flag) const override {
        // A flag that was never set reads as a null value.
        const Value *value = flags.Find(flag);
        return value ? *value : Value();
    }
    Value SetDebug(std::string_view flag, const Value &value) override {
        // Read before the flag is overwritten, because the caller gets the former value back.
        const Value old = GetDebug(flag);
        flags.Set(flag, value);
        RaiseChange();
        return old;
    }

    void GoToBackground() { SystemServices::Raise(OnBackground); }
    void ComeToForeground() { SystemServices::Raise(OnForeground); }
    void Quit() { SystemServices::Raise(OnQuit); }

    std::filesystem::path folder;
    std::vector<std::filesystem::path> olderFolders;
    Dictionary startupInfo;
    Dictionary flags;
    // 1 << 30 is 1,073,741,824 bytes.
    int64_t freeBytes = 1 << 30;
};

// A client without a backend: the test sets its state and configuration.
struct TestClient : gs::Client {
    // The persistence is kept by reference and must outlive the client. The environment is filled
    // before the wallet that refers to it starts up.
    explicit TestClient(gs::persist::Persistence &persistence) : persistence(persistence) {
        environment.Init({{"version", 2}});
        wallet.OnStartup();
    }

    Dictionary Config() const override { return config; }
    gs::currency::Wallet &Wallet() override { return wallet; }
    gs::persist::Persistence &Persistence() override { return persistence; }
    void SetIdentifier(std::string_view name, const Value &value) override { identifiers[std::string(name)] = value; }
    // Answers false at once and resets nothing.
    void DestructiveResetGame(Callback callback) override { callback(false); }
    gs::system::DeviceInfo &DeviceInfo() override { return System().DeviceInfo(); }

    // Replaces the whole configuration but announces a partial change. Nothing compares old and
    // new, so the caller must name the changed keys.
    void ChangeConfig(std::string_view json, std::vector<std::string> keys) {
        config = Json::Parse(json).AsDictionary();
        Raise(OnConfigChange, std::make_shared<ConfigChangedArgs>(
                                  ConfigChangedArgs{gs::configuration::ConfigChangeType::DELTA, std::move(keys)}));
    }
    void ReplaceState(const Dictionary &newState) {
        state = newState;
        // The wallet is refreshed before the event, so that listeners who ask it for balances get
        // those of the new state.
        wallet.Refresh();
        Raise(OnStateChange, {});
    }
    // Just raises the event; the client doesn't remember the connection's status.
    void SetConnected(bool isConnected) { Raise(OnConnectionStatusChange, {isConnected}); }

    gs::persist::Persistence &persistence;
    Dictionary config;
    Dictionary state;
    int updates = 0;
    std::map<std::string, Value> identifiers;

private:
    // Reads and counts through the client's public fields, so a state that a test sets there is
    // visible at once.
    struct OwnState : gs::state::NullStateManager {
        explicit OwnState(TestClient &client) : client(client) {}
        Dictionary UserState() const override { return client.state; }
        void Update() override { ++client.updates; }
        TestClient &client;
    };

    // Throws, so that a test whose code needs this service fails with a clear message.
    gs::di::Injector &Injector() const override { throw NotImplementedError("The test's client has no such service"); }
    gs::configuration::Configuration &Configuration() const override { throw NotImplementedError("Configuration"); }
    gs::state::StateManager &StateManager() const override { return stateManager; }
    gs::system::SystemServices &System() const override { return system; }

    // Mutable because the const getters above hand out references that aren't const.
    mutable OwnState stateManager{*this};
    mutable gs::system::NullSystemServices system;
    gs::environment::DefaultEnvironment environment;
    // Declared after the environment and the state manager, since it is built from both and must
    // be destroyed before them.
    gs::currency::StateWallet wallet{environment, stateManager};
};

}
