#pragma once

#include "Foundation/Conversion.h"
#include "GameServices/ClientServices.h"
#include "GameServices/system/SystemServices.h"

#include <memory>

namespace gs {

// What the game talks to: the one face of the game-services client. Each operation is passed on to the service that
// owns it, whose header says more. Main thread only.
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
    // Milliseconds; a negative time-out is the usual one.
    void ConfigPoll(Delegate<void(const configuration::ClientPollConfigResult &)> callback, int32_t timeout = -1);
    configurationv2::ConfigurationV2 &ConfigV2();

    // The arguments may be none. They are shared by all handlers.
    Signal<Client, const std::shared_ptr<ConfigChangedArgs> &> OnConfigChange;
    Signal<Client> OnConfigLabelsChange;
    Signal<Client> OnConfigFingerprintChange;

    // --- The player's state ---

    // Everybody reads and changes it in place; Update takes the changes up.
    Dictionary State() const;
    void Update();
    // In the first state protocol, the only way to change it.
    void SyncOp(std::string_view name, const Dictionary &data);
    // Empties the state on the backend, then the store, and ends every client. False without connectivity; as long as
    // the backend does not answer, nothing is reported.
    virtual void DestructiveResetGame(Callback callback) = 0;

    // The state has been replaced, or changed by the backend.
    StateEvent OnStateChange;
    StateEvent OnStateVersionChange;
    Signal<Client, const state::StateExceptionArgs &> OnStateException;
    Signal<Client> OnStateFullUpdateRequested;
    Signal<Client> OnStateUpdateFailure;
    // What a device that has never been in step learns. A recovered state is only offered.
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
    // These five are of the first state protocol.
    void SocialConnect(std::string_view network, std::string_view networkId, Callback callback);
    void SocialSync(Callback callback);
    void SocialDisconnect(Callback callback);
    OptionalText SocialNetwork() const;
    OptionalText SocialNetworkId() const;

    Signal<Client> OnSocialConnect;
    Signal<Client> OnSocialDisconnect;

    // --- The backend ---

    // None until the backend has given one.
    OptionalText ClientId() const;
    Signal<Client> OnClientIdChange;
    Dictionary Cohort() const;
    // Goes along with the requests to the backend, in place of an earlier value of that name.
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
    // Of the storage, in bytes.
    int64_t SpaceAvailable() const;
    int64_t Size() const;
    Signal<Client> OnStorageLow;
    Signal<Client> OnStorageAvailable;

    // --- For developers ---

    // Sets a flag of this client, and returns what it was.
    Value Debug(std::string_view flag, const Value &value);
    void Gauge(std::string_view name, const Value &value);
    void Counter(std::string_view name, float increment);
    void StartBenchmark(std::string_view name);
    void EndBenchmark(std::string_view name);

    // --- Further services. Each is made when it is first asked for; what cannot be made is an APIError. ---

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
    // These three still answer after the client's end.
    virtual state::StateManager &StateManager() const = 0;
    virtual configuration::Configuration &Configuration() const = 0;
    virtual system::SystemServices &System() const = 0;

    template <typename... Args>
    static void Raise(const Signal<Client, Args...> &event, std::type_identity_t<Args>... args) {
        event.Raise(args...);
    }
};

}
