/*
 * Implements the client of the game services on top of a store on this device. LocalDevice gives
 * the store its folder, free space and startup settings, and passes on the app's pause, resume and
 * quit. LocalClient keeps the configuration and the state in memory. It registers itself with the
 * persistence, which saves through Persist and restores through Recover. Update and the destructor
 * cause the writing.
 */
#include "Engine/Services/Launch/LocalClient.h"

#include "CommonSdk/Executor/Hostside/HostsideCommonAppBehavior.h"
#include "Engine/Services/Configuration/EnvironmentData.h"
#include "Engine/State/StorePersistenceV3.h"
#include "Engine/State/UntypedDictionaryHelper.h"
#include "GameServices/currency/Wallet.h"
#include "GameServices/environment/DefaultEnvironment.h"
#include "GameServices/file/NullFileSystem.h"
#include "GameServices/system/NullSystemServices.h"
#include "Hostside/Device/Device.h"
#include "Hostside/Device/Folders.h"

namespace Norvex {

namespace {

// Turns the component's quit callback into an action, since LocalDevice itself is no component.
struct QuitListener final : Component {
    void OnApplicationQuit() override { onQuit(); }
    Action onQuit;
};

// What the store wants to know about this machine and the start.
class LocalDevice final : public gs::system::NullSystemServices,
                          public gs::environment::DefaultEnvironment,
                          public gs::file::NullFileSystem {
public:
    explicit LocalDevice(const EnvironmentData &environment)
        : startupInfo{{"reset", environment.reset}, {"http", Dictionary{{"url", environment.http.url}}}} {
        const auto &[former, current] = environment.storeDomains;
        startupInfo.Set("storeDomains", Dictionary{{"former", former}, {"current", current}});
        // The three callbacks capture this, so they must not run after the device is gone.
        app.OnPause.Add([this] { SystemServices::Raise(OnBackground); });
        app.OnResume.Add([this] { SystemServices::Raise(OnForeground); });
        host->AddComponent<QuitListener>()->onQuit = [this] { SystemServices::Raise(OnQuit); };
    }
    // Removes the scene object at once, and with it the QuitListener that points back to this
    // device.
    ~LocalDevice() override { DestroyImmediate(host); }

    bool CanStoreFiles() const override { return true; }
    std::filesystem::path PersistentDataPath() const override { return Folders::PersistentData(); }
    const Dictionary &StartupInfo() const override { return startupInfo; }
    int64_t SpaceAvailable() const override { return Device::FreeSpace(); }

private:
    const Dictionary startupInfo;
    // Must be declared before app, whose constructor needs the object.
    const Ref<SceneObject> host = SceneObject::New("LocalDevice");
    Kelvane::CommonSdk::HostsideCommonAppBehavior app{*host};
};

class LocalClient final : public gs::Client, public gs::persist::Persistable {
public:
    // The state is a clone, so changes during the game don't reach the first state that the caller
    // passed. The configuration is not cloned.
    LocalClient(const EnvironmentData &environment, const Dictionary &baseConfig, const Dictionary &baseState)
        : device(environment), config(baseConfig), state(Value(baseState).Clone().AsDictionary()) {
        // Test scenarios leave a changed one there.
        const Dictionary stored = store.GetValue("gs.configuration.DefaultConfiguration").AsDictionary();
        // A stored configuration replaces the supplied one as a whole; the two are not merged.
        if (const Dictionary changed = UntypedDictionaryHelper::GetSubDictionary(stored, "config", false))
            config = changed;
        // The state already has its first value here, which Recover can replace with a saved one.
        // The wallet is created after that.
        persistence.Register(*this, "LocalClient");
        wallet.emplace(*this, UntypedDictionaryHelper::GetSubDictionary(baseState, "wallet", false));
    }
    // A restart within the app reads it back at once.
    ~LocalClient() override { store.WriteStoreToDocuments(); }

    Dictionary Config() const override { return config; }
    Dictionary State() const override { return state; }
    // Fetches nothing, unlike a client with a backend. It hands the current state to the
    // persistence and then commits it, in this order, so that the commit includes the latest
    // changes.
    void Update() override {
        persistence.Flush(*this);
        persistence.Commit();
    }
    gs::currency::Wallet &Wallet() override { return *wallet; }
    gs::persist::Persistence &Persistence() override { return persistence; }
    // There is nobody to tell.
    void SetIdentifier(std::string_view, const Value &) override {}

    uint32_t PersistableVersion() const override { return 1; }
    // Accepts saved data only if "state" is a dictionary with at least one entry. For example,
    // {"state": {}} is refused, as is data without the key.
    bool IsSound(const Dictionary &data) const override {
        const Value *saved = data.Find("state");
        return saved && saved->IsDictionary() && saved->AsDictionary().Count() > 0;
    }
    void Recover(const std::string &, uint32_t, const Dictionary &data) override {
        // Replaces the whole state, so keys that exist only in the first state are not kept.
        state = data["state"].AsDictionary();
    }
    // The key must be the same one that IsSound and Recover read.
    Dictionary Persist(const std::string &) override { return {{"state", state}}; }

private:
    // The order of these members matters: the store uses the device, and the persistence uses the
    // store. They are created in this order and destroyed in reverse.
    LocalDevice device;
    FileStoreV3 store{device, device, nullptr, device};
    StorePersistenceV3 persistence{store};
    Dictionary config;
    Dictionary state;
    // Optional, because it can only be created at the end of the constructor, after the
    // registration.
    std::optional<gs::currency::StateWallet> wallet;
};

}

std::shared_ptr<gs::Client> MakeLocalClient(const EnvironmentData &environment, const Dictionary &baseConfig,
                                            const Dictionary &baseState) {
    return std::make_shared<LocalClient>(environment, baseConfig, baseState);
}

}
