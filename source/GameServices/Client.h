#pragma once

#include "Foundation/Conversion.h"
#include "GameServices/ClientServices.h"
#include "GameServices/system/SystemServices.h"

#include <memory>

namespace gs {

// The game-services client as the game uses it. Each operation is passed on to the service that owns it, whose header
// says more. Main thread only.
class Client {
public:
    using ConfigChangedArgs = configuration::ConfigChangedArgs;
    using StateEvent = Signal<Client, const state::StateEventArgs &>;
    using Callback = Delegate<void(bool success)>;

    virtual ~Client() = default;

    // --- The live configuration ---

    virtual Dictionary Config() const;
    std::vector<std::string> ConfigLabels() const;
    OptionalText ConfigFingerprint() const;
    // The time-out is in milliseconds; a negative one means the default.
    void ConfigPoll(Delegate<void(const configuration::ClientPollConfigResult &)> callback, int32_t timeout = -1);
    configurationv2::ConfigurationV2 &ConfigV2();

    // The arguments may be null. They are shared by all handlers.
    Signal<Client, const std::shared_ptr<ConfigChangedArgs> &> OnConfigChange;
    Signal<Client> OnConfigLabelsChange;
    Signal<Client> OnConfigFingerprintChange;

    // --- The player's state ---

    // Returns the state's own tree, not a copy. Callers change it in place, then call Update.
    Dictionary State() const;
    void Update();
    // Changes the state by a named operation. The first state protocol allows no other changes.
    void SyncOp(std::string_view name, const Dictionary &data);
    // Empties the state on the backend, then the client's storage on this device, and ends every client. The callback
    // gets false at once if there is no connection; otherwise it waits for the backend's answer.
    virtual void DestructiveResetGame(Callback callback) = 0;

    // OnStateChange is raised when the state has been replaced, or changed by the backend; OnStateVersionChange, when
    // the state gets a new version.
    StateEvent OnStateChange;
    StateEvent OnStateVersionChange;
    Signal<Client, const state::StateExceptionArgs &> OnStateException;
    Signal<Client> OnStateFullUpdateRequested;
    Signal<Client> OnStateUpdateFailure;
    // A device that has never synchronised asks the backend for a stored state. The next three events tell the outcome.
    // A recovered state is offered, but not applied.
    StateEvent OnStateRecovered;
    StateEvent OnStateNotRecovered;
    StateEvent OnStateRecoverAttemptFailed;

    virtual currency::Wallet &Wallet();
    Signal<Client> OnWalletRefresh;

    // --- The player's account with a social network ---

    OptionalText SocialId() const;
    void SetSocialId(const OptionalText &socialId);
    void ForceSetLocalStateSocialId(const OptionalText &socialId);
    bool IsSocialConnected() const;
    void Migrate(const std::string &socialIdFrom, const std::string &newPlayerIdTo,
                 Delegate<void(const state::MigrationResult &)> callback, int32_t timeout = -1);
    // The next five functions belong to the first state protocol.
    void SocialConnect(std::string_view network, std::string_view networkId, Callback callback);
    void SocialSync(Callback callback);
    void SocialDisconnect(Callback callback);
    OptionalText SocialNetwork() const;
    OptionalText SocialNetworkId() const;

    Signal<Client> OnSocialConnect;
    Signal<Client> OnSocialDisconnect;

    // --- The backend ---

    // Not set until the backend has assigned an id.
    OptionalText ClientId() const;
    Signal<Client> OnClientIdChange;
    Dictionary Cohort() const;
    // The value is sent with all requests to the backend. It replaces an earlier value of that name.
    virtual void SetIdentifier(std::string_view name, const Value &value);
    Value GetIdentifier(std::string_view name) const;
    template <typename T>
    T GetIdentifier(std::string_view name) const {
        const Value value = GetIdentifier(name);
        return value.IsNull() ? T() : Convert<T>(value);
    }

    std::shared_ptr<async::AsyncOpHandler> AsyncOp(std::string_view name, const Dictionary &data,
                                                   Delegate<void(const Dictionary &response)> callback);

    bool HasConnectivity() const;
    void Ping(Callback callback);
    Signal<Client, const connection::checker::ConnectionStatusEventArgs &> OnConnectionStatusChange;

    // --- The device ---

    virtual system::DeviceInfo &DeviceInfo() = 0;
    void SetGameLocale(const std::string &locale);
    system::SystemServices::DeeplinkEvent &OnDeepLink() { return System().OnDeeplink; }
    void RegisterGameEvent(std::string_view eventId, const system::SystemServices::GSEventHandler &handler);
    void FireGameEvent(std::string_view eventId);

    virtual persist::Persistence &Persistence();
    // Free space and total size of the storage, in bytes.
    int64_t SpaceAvailable() const;
    int64_t Size() const;
    Signal<Client> OnStorageLow;
    Signal<Client> OnStorageAvailable;

    // --- Debugging and measuring ---

    // Sets a flag of this client, and returns its former value.
    Value Debug(std::string_view flag, const Value &value);
    void Gauge(std::string_view name, const Value &value);
    void Counter(std::string_view name, float increment);
    void StartBenchmark(std::string_view name);
    void EndBenchmark(std::string_view name);

    // --- Further services. Each is created when it is first asked for. Throws an APIError if that fails. ---

    analytics::Analytics &Analytics();
    crm::CustomerRelationshipManager &CRM();
    dlc::DLC &DLC();
    quest::QuestManager &QuestManager();
    id::IdentityManager &IdentityManager();
    display::DisplayManager &DisplayManager();
    chat::ChatManager &ChatManager();
    inbox::Inbox &Inbox();
    inboxV2::InboxV2 &InboxV2();
    servertime::ServerTime &ServerTime();
    events::ServerEvents &ServerEvents();
    friends::FriendManager &FriendManager();
    clan::ClanManager &ClanManager();
    trading::Trading &Trading();
    gifting::Gifting &Gifting();
    pvp::PVPEventManager &Pvp();
    leaderboard::LeaderboardManager &Leaderboard();
    mvcc::SocialStateResolutionManager &SocialStateResolutionManager();
    skirmish::SkirmishManager &Skirmish();
    reward::RewardManager &Reward();
    rating::Rating &Rating();
    idmapper::IdMapper &IdMapper();

protected:
    virtual di::Injector &Injector() const = 0;
    // The next three services can still be used after the client's end.
    virtual state::StateManager &StateManager() const = 0;
    virtual configuration::Configuration &Configuration() const = 0;
    virtual system::SystemServices &System() const = 0;

    template <typename... Args>
    static void Raise(const Signal<Client, Args...> &event, std::type_identity_t<Args>... args) {
        event.Raise(args...);
    }
};

}
