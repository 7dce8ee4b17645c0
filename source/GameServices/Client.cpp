/*
 * A facade that gives the game one class for many services. Its methods mostly pass their
 * arguments on to a service that is looked up anew at each call, and keep no results themselves.
 * Player state, social identity and the social operations go through the StateManager, while
 * general asynchronous operations go to the AsyncOpManager. The getters at the end hand out whole
 * services by reference, for callers that need more than the facade offers.
 */
#include "GameServices/Client.h"

#include "Foundation/Lenient.h"
#include "GameServices/analytics/Analytics.h"
#include "GameServices/async/AsyncOpManager.h"
#include "GameServices/chat/ChatManager.h"
#include "GameServices/clan/ClanManager.h"
#include "GameServices/configuration/Configuration.h"
#include "GameServices/configurationv2/ConfigurationV2.h"
#include "GameServices/connection/checker/ConnectionChecker.h"
#include "GameServices/crm/CustomerRelationshipManager.h"
#include "GameServices/currency/Wallet.h"
#include "GameServices/debug/Debug.h"
#include "GameServices/di/Injector.h"
#include "GameServices/display/DisplayManager.h"
#include "GameServices/dlc/DLC.h"
#include "GameServices/events/ServerEvents.h"
#include "GameServices/file/FileSystem.h"
#include "GameServices/friend/FriendManager.h"
#include "GameServices/gifting/Gifting.h"
#include "GameServices/id/IdentityManager.h"
#include "GameServices/idmapper/IdMapper.h"
#include "GameServices/inbox/Inbox.h"
#include "GameServices/inboxV2/InboxV2.h"
#include "GameServices/leaderboard/LeaderboardManager.h"
#include "GameServices/log/Logger.h"
#include "GameServices/metrics/MetricsService.h"
#include "GameServices/mvcc/SocialStateResolutionManager.h"
#include "GameServices/net/Network.h"
#include "GameServices/persist/Persistence.h"
#include "GameServices/pvp/PVPEventManager.h"
#include "GameServices/quest/QuestManager.h"
#include "GameServices/rating/Rating.h"
#include "GameServices/reward/RewardManager.h"
#include "GameServices/servertime/ServerTime.h"
#include "GameServices/services/ClientInformation.h"
#include "GameServices/services/ServerInformation.h"
#include "GameServices/skirmish/SkirmishManager.h"
#include "GameServices/state/StateManager.h"
#include "GameServices/trading/Trading.h"

namespace gs {

using connection::checker::ConnectionChecker;
using metrics::MetricsService;
using services::ClientInformation;
using services::ServerInformation;

// The entries of this class appear under this logger name, not under "Client", which matters when
// filtering the log.
static log::DefaultLogger FacadeLog() { return LoggerFactory::GetLogger("gs.api.ConcreteAPI"); }

Dictionary Client::Config() const { return Configuration().Data(); }
std::vector<std::string> Client::ConfigLabels() const { return Configuration().Labels(); }
OptionalText Client::ConfigFingerprint() const { return Configuration().ConfigFingerprint(); }

// The callback is moved into the service, and the timeout is passed on unchanged.
void Client::ConfigPoll(configuration::Configuration::PollCallback callback, int32_t timeout) {
    Configuration().Poll(std::move(callback), timeout);
}

Dictionary Client::State() const { return StateManager().UserState(); }
// Drives only the StateManager; no other service is updated from here.
void Client::Update() { StateManager().Update(); }

// Logged before it runs, so that an operation that throws still leaves its name and data in the
// log. There is no callback and no result, unlike AsyncOp.
void Client::SyncOp(std::string_view name, const Dictionary &data) {
    FacadeLog().Debug("SyncOp({0}, {1})", name, data);
    StateManager().SyncOp(name, data);
}

OptionalText Client::SocialId() const { return StateManager().SocialId(); }
// An absent id is passed on as absent, not turned into an empty string.
void Client::SetSocialId(const OptionalText &socialId) { StateManager().SetSocialId(socialId); }
bool Client::IsSocialConnected() const { return StateManager().IsSocialConnected(); }
OptionalText Client::SocialNetwork() const { return StateManager().SocialNetwork(); }
OptionalText Client::SocialNetworkId() const { return StateManager().SocialNetworkId(); }

void Client::ForceSetLocalStateSocialId(const OptionalText &socialId) {
    StateManager().ForceSetLocalStateSocialId(socialId);
}

// Both ids are plain strings, so the compiler doesn't notice if they are swapped: the social id to
// migrate from comes first, the new player id second.
void Client::Migrate(const std::string &socialIdFrom, const std::string &newPlayerIdTo,
                     state::StateManager::MigrationCallback callback, int32_t timeout) {
    StateManager().Migrate(socialIdFrom, newPlayerIdTo, std::move(callback), timeout);
}

void Client::SocialConnect(std::string_view network, std::string_view networkId, Callback callback) {
    // Not a plain read: Debug sets the flag to false as well as returning the value that is tested
    // below. Repeating or moving this call changes the debug state.
    const Value reset = Debug(debug::DebugFlags::RESET_SOCIAL_STATE, false);
    const Dictionary params{{"n", network}, {"i", networkId}};
    // The key "r" is added only for true, and is otherwise left out rather than sent as false.
    // Network "x" with id "7" thus gives n and i, and with the reset n, i and r. Set works
    // although params is const, so const doesn't protect the entries here.
    if (reset == Value(true))
        params.Set("r", true);
    FacadeLog().Debug("SocialConnect({0}, {1}), reset={2}", network, networkId, reset);
    // The social operations have fixed names and go through the StateManager, not through
    // Client::AsyncOp. They return no handler, so the callback is the caller's only way to learn
    // of the outcome.
    StateManager().AsyncOp("_sc", params, std::move(callback));
}

void Client::SocialSync(Callback callback) {
    FacadeLog().Debug("SocialSync()");
    // This operation takes no parameters, so null stands in place of a dictionary;
    // SocialDisconnect does the same.
    StateManager().AsyncOp("_ss", nullptr, std::move(callback));
}

void Client::SocialDisconnect(Callback callback) {
    FacadeLog().Debug("SocialDisconnect()");
    StateManager().AsyncOp("_sd", nullptr, std::move(callback));
}

// Read from the server information at each call. The result is optional, so callers must be ready
// for an absent id.
OptionalText Client::ClientId() const {
    return Lenient<std::string>(Injector().GetService<ServerInformation>().GetMap(), "clientId");
}

Dictionary Client::Cohort() const { return Injector().GetService<ServerInformation>().Cohort(); }

// Identifiers are kept by ClientInformation, whereas the client id and the cohort come from
// ServerInformation. An identifier set here therefore doesn't change what ClientId returns.
void Client::SetIdentifier(std::string_view name, const Value &value) {
    Injector().GetService<ClientInformation>().SetIdentifier(name, value);
}

Value Client::GetIdentifier(std::string_view name) const {
    return Injector().GetService<ClientInformation>().GetIdentifier(name);
}

// The caller gets a shared handler at once, besides the callback that is moved into the manager.
std::shared_ptr<async::AsyncOpHandler> Client::AsyncOp(std::string_view name, const Dictionary &data,
                                                       AsyncOpCallback callback) {
    FacadeLog().Debug("AsyncOp({0}, {1})", name, data);
    return Injector().GetService<async::AsyncOpManager>().AsyncOp(name, data, std::move(callback));
}

bool Client::HasConnectivity() const { return Injector().GetService<ConnectionChecker>().HasConnectivity(); }

void Client::Ping(Callback callback) {
    // The checker is given the network service for the ping, which is looked up at each call.
    Injector().GetService<ConnectionChecker>().PingWithFilter(Injector().GetService<net::Network>(),
                                                              std::move(callback));
}

void Client::SetGameLocale(const std::string &locale) { System().SetGameLocale(locale); }
void Client::FireGameEvent(std::string_view eventId) { System().NotifyEvent(eventId); }

// The handler is taken by const reference, unlike the callbacks that are moved, so the caller's
// own copy stays usable.
void Client::RegisterGameEvent(std::string_view eventId, const system::SystemServices::GSEventHandler &handler) {
    System().RegisterGSEventHandler(eventId, handler);
}

int64_t Client::SpaceAvailable() const { return Injector().GetService<file::FileSystem>().SpaceAvailable(); }
int64_t Client::Size() const { return Injector().GetService<file::FileSystem>().Size(); }

// Sets the flag and returns what SetDebug gives back, which SocialConnect relies on. The facade
// has no way to read a flag without setting it.
Value Client::Debug(std::string_view flag, const Value &value) {
    return Injector().GetService<debug::Debug>().SetDebug(flag, value);
}

void Client::Gauge(std::string_view name, const Value &value) {
    Injector().GetService<MetricsService>().Gauge(name, value);
}

// Takes the amount to add, not the total: after 5 have been counted, 2 more are reported as 2, not
// as 7.
void Client::Counter(std::string_view name, float increment) {
    Injector().GetService<MetricsService>().Counter(name, increment);
}

// The name is all that links the end of a benchmark to its start, so both calls must use the same
// text.
void Client::StartBenchmark(std::string_view name) { Injector().GetService<MetricsService>().StartBenchmark(name); }
void Client::EndBenchmark(std::string_view name) { Injector().GetService<MetricsService>().EndBenchmark(name); }

// Written out because the service is looked up as MandatoryPersistence but returned as
// Persistence. SERVICE_GETTER uses one type for both.
persist::Persistence &Client::Persistence() { return Injector().GetService<persist::MandatoryPersistence>(); }

// Defines a getter that looks up a service by the very type it returns. SERVICE_GETTER(Wallet,
// currency::Wallet) becomes a method Client::Wallet that returns GetService<currency::Wallet>().
// The type needs its namespace, since inside Client the bare name Wallet means the method.
#define SERVICE_GETTER(Getter, Service)                                                                                \
    Service &Client::Getter() { return Injector().GetService<Service>(); }

// A getter's name may differ from its class: CRM gives the CustomerRelationshipManager, and Pvp
// the PVPEventManager. Each entry needs a matching declaration in the class. The namespace is
// friends, unlike the directory, because friend is a C++ keyword.
SERVICE_GETTER(ConfigV2, configurationv2::ConfigurationV2)
SERVICE_GETTER(Wallet, currency::Wallet)
SERVICE_GETTER(Analytics, analytics::Analytics)
SERVICE_GETTER(CRM, crm::CustomerRelationshipManager)
SERVICE_GETTER(DLC, dlc::DLC)
SERVICE_GETTER(QuestManager, quest::QuestManager)
SERVICE_GETTER(IdentityManager, id::IdentityManager)
SERVICE_GETTER(DisplayManager, display::DisplayManager)
SERVICE_GETTER(ChatManager, chat::ChatManager)
SERVICE_GETTER(Inbox, inbox::Inbox)
SERVICE_GETTER(InboxV2, inboxV2::InboxV2)
SERVICE_GETTER(ServerTime, servertime::ServerTime)
SERVICE_GETTER(ServerEvents, events::ServerEvents)
SERVICE_GETTER(FriendManager, friends::FriendManager)
SERVICE_GETTER(ClanManager, clan::ClanManager)
SERVICE_GETTER(Trading, trading::Trading)
SERVICE_GETTER(Gifting, gifting::Gifting)
SERVICE_GETTER(Pvp, pvp::PVPEventManager)
SERVICE_GETTER(Leaderboard, leaderboard::LeaderboardManager)
SERVICE_GETTER(SocialStateResolutionManager, mvcc::SocialStateResolutionManager)
SERVICE_GETTER(Skirmish, skirmish::SkirmishManager)
SERVICE_GETTER(Reward, reward::RewardManager)
SERVICE_GETTER(Rating, rating::Rating)
SERVICE_GETTER(IdMapper, idmapper::IdMapper)

#undef SERVICE_GETTER

}
