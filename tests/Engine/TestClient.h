#pragma once

#include "Engine/State/StorePersistenceV3.h"
#include "Foundation/Json.h"
#include "Foundation/Preferences.h"
#include "GameServices/Client.h"
#include "GameServices/configuration/ConfigChangedArgs.h"
#include "GameServices/currency/Wallet.h"
#include "GameServices/environment/DefaultEnvironment.h"
#include "GameServices/file/NullFileSystem.h"
#include "GameServices/system/NullSystemServices.h"

#include <gtest/gtest.h>

#include <map>
#include <unistd.h>

namespace Norvex {

// For the running test alone, even if the same test runs elsewhere at the same time.
inline std::filesystem::path TestFolder() {
    return std::filesystem::path(testing::TempDir()) /
           (testing::UnitTest::GetInstance()->current_test_info()->name() + ToText(getpid()));
}

// Also keeps the preferences from writing there once more at the end.
inline void RemoveTestFolder(const std::filesystem::path &folder) {
    Preferences::Current().Flush();
    std::filesystem::remove_all(folder);
}

// A device as the store sees it, with what the client was started with.
struct TestDevice : gs::system::NullSystemServices,
                    gs::environment::DefaultEnvironment,
                    gs::debug::Debug,
                    gs::file::NullFileSystem {
    explicit TestDevice(std::filesystem::path folder) : folder(std::move(folder)) {}

    bool CanStoreFiles() const override { return true; }
    std::filesystem::path PersistentDataPath() const override { return folder; }
    std::vector<std::filesystem::path> AlternativePersistentDataPaths() const override { return olderFolders; }
    const Dictionary &StartupInfo() const override { return startupInfo; }
    int64_t SpaceAvailable() const override { return freeBytes; }

    Value GetDebug(std::string_view flag) const override {
        const Value *value = flags.Find(flag);
        return value ? *value : Value();
    }
    Value SetDebug(std::string_view flag, const Value &value) override {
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
    int64_t freeBytes = 1 << 30;
};

// A client without a backend: its state and configuration are what the test puts there.
struct TestClient : gs::Client {
    explicit TestClient(gs::persist::Persistence &persistence) : persistence(persistence) {}

    Dictionary Config() const override { return config; }
    Dictionary State() const override { return state; }
    void Update() override { ++updates; }
    gs::currency::Wallet &Wallet() override { return wallet; }
    gs::persist::Persistence &Persistence() override { return persistence; }
    void SetIdentifier(std::string_view name, const Value &value) override { identifiers[std::string(name)] = value; }

    void ChangeConfig(std::string_view json, std::vector<std::string> keys) {
        config = Json::Parse(json).AsDictionary();
        RaiseConfigChange(std::make_shared<ConfigChangedArgs>(
            ConfigChangedArgs{gs::configuration::ConfigChangeType::DELTA, std::move(keys)}));
    }
    void ReplaceState(const Dictionary &newState) {
        state = newState;
        RaiseStateChange();
    }

    gs::persist::Persistence &persistence;
    Dictionary config;
    Dictionary state;
    int updates = 0;
    std::map<std::string, Value> identifiers;
    gs::currency::StateWallet wallet{*this, nullptr};
};

}
