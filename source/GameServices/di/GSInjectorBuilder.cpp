#include "GameServices/di/GSInjectorBuilder.h"

#include "GameServices/StateVersion.h"
#include "GameServices/data/Data.h"
#include "GameServices/util/PlatformUtils.h"

namespace gs::di {

namespace {

using data::Data;
using util::PlatformUtils;

struct Binding {
    std::string_view service;
    std::string_view className;
};

// The default class of each service. Services whose class is a PriorityService are made at the start, in this order.
constexpr Binding defaultBindings[] = {
    {"gs.Client", "gs.api.ConcreteAPI"},
    {"gs.async.AsyncOpManager", "gs.async.DefaultAsyncOpManager"},
    {"gs.debug.Debug", "gs.debug.DefaultDebug"},
    {"gs.environment.Environment", "gs.environment.DefaultEnvironment"},
    {"gs.configuration.Configuration", "gs.configuration.DefaultConfiguration"},
    {"gs.persist.Persistence", "gs.persist.StorePersistence"},
    {"gs.persist.DeviceOnlyPersistence", "gs.persist.Persistence"},
    {"gs.persist.MandatoryPersistence", "gs.persist.Persistence"},
    {"gs.bootstrap.Bootstrap", "gs.bootstrap.NullBootstrap"},
    {"gs.connection.Connection", "gs.connection.BackendConnection"},
    {"gs.oob.OOBManager", "gs.oob.SimpleOOBManager"},
    {"gs.log.LogManager", "gs.log.DefaultLogManager"},
    {"gs.backend.Backend", "gs.backend.HttpBackend"},
    {"gs.store.Store", "gs.store.FileStore"},
    {"gs.worker.Worker", "*gs.worker.TimerWorker"},
    {"gs.system.SystemServices", "gs.system.HostsideSystemServices"},
    {"gs.system.SystemAdapter", "gs.system.HostsideSystemAdapter"},
    {"gs.services.ClientInformation", "gs.services.ClientInformationService"},
    {"gs.services.ServerInformation", "gs.services.ServerInformationService"},
    {"gs.inbox.Inbox", "gs.inbox.DefaultInbox"},
    {"gs.inboxV2.InboxV2", "gs.inboxV2.DefaultInboxV2"},
    {"gs.net.Network", "gs.net.HostsideNetwork"},
    {"gs.analytics.Analytics", "gs.analytics.DefaultAnalytics"},
    {"gs.analytics.AnalyticsInnerTracker", "gs.analytics.LegacyAnalyticsInnerTracker"},
    {"gs.crm.CustomerRelationshipManager", "gs.crm.CustomerRelationshipManagerV2"},
    {"gs.file.FileSystem", "gs.file.HostsideFileSystem"},
    {"gs.cache.CacheManager", "gs.cache.LocalCacheManager"},
    {"gs.dlc.DLC", "gs.dlc.NativeDLC"},
    {"gs.util.GSSceneObjectFactory", "gs.util.HostsideDLCSceneObjectFactory"},
    {"gs.servertime.ServerTime", "gs.servertime.DefaultServerTime"},
    {"gs.expr.Parser", "gs.expr.EngineParser"},
    {"gs.quest.QuestManager", "gs.quest.DefaultQuestManager"},
    {"gs.id.IdentityManager", "gs.id.AsyncOpIdentityManager"},
    {"gs.events.ServerEvents", "gs.events.OOBServerEvents"},
    {"gs.clan.ClanManager", "gs.clan.NullClanManager"},
    {"gs.friend.FriendManager", "gs.friend.AsyncOpFriendManager"},
    {"gs.companion.CompanionService", "gs.companion.NullCompanionService"},
    {"gs.metrics.MetricsService", "gs.metrics.NullMetricsService"},
    {"gs.companion.CompanionTimeoutService", "gs.companion.DefaultCompanionTimeoutService"},
    {"gs.chat.ChatManager", "gs.chat.DefaultChatManager"},
    {"gs.gifting.Gifting", "gs.gifting.DefaultGifting"},
    {"gs.trading.Trading", "gs.trading.DefaultTrading"},
    {"gs.currency.Wallet", "gs.currency.PersistableWallet"},
    {"gs.pvp.PVPEventManager", "gs.pvp.AsyncOpPVPEventManager"},
    {"gs.rating.Rating", "gs.rating.DefaultRating"},
    {"gs.security.Authentication", "gs.security.NullAuthentication"},
    {"gs.companion.CompanionMessagesNotifier", "gs.companion.DefaultCompanionMessagesNotifier"},
    {"gs.leaderboard.LeaderboardManager", "gs.leaderboard.AsyncOpLeaderboardManager"},
    {"gs.skirmish.SkirmishManager", "gs.skirmish.AsyncOpSkirmishManager"},
    {"gs.reward.RewardManager", "gs.reward.AsyncOpRewardManager"},
    {"gs.configurationv2.ConfigurationV2", "gs.configurationv2.DelegatingConfigurationV2"},
    {"gs.connection.checker.ConnectionChecker", "gs.connection.checker.DefaultConnectionChecker"},
    {"gs.display.DisplayManager", "gs.display.AsyncOpDisplayManager"},
    {"gs.crm.v3.actions.mappers.CustomerRelationshipActionsMapper",
     "gs.crm.v3.actions.mappers.DefaultCustomerRelationshipActionsMapper"},
    {"gs.crm.v3.AssetManager", "gs.crm.v3.DLCAssetManager"},
    {"gs.crm.v3.id.UserIdResolver", "gs.crm.v3.id.DefaultUserIdResolver"},
    {"gs.mtx.StorekitHandler", "gs.mtx.NullStorekitHandler"},
    {"gs.mtx.ItemHandler", "gs.mtx.NullItemHandler"},
    {"gs.mtx.BundleHandler", "gs.mtx.DefaultBundleHandler"},
    {"gs.idmapper.IdMapper", "gs.idmapper.AsyncOpIdMapper"},
    {"gs.mvcc.SocialStateResolutionManager", "gs.mvcc.AsyncOpSocialStateResolutionManager"},
    {"gs.state.StateMerger", "gs.state.NullStateMerger"},
};

constexpr Binding webBindings[] = {
    {"gs.persist.Persistence", "gs.persist.NullPersistence"},
    {"gs.persist.DeviceOnlyPersistence", "gs.persist.NullPersistence"},
    {"gs.persist.MandatoryPersistence", "gs.persist.StorePersistence"},
    {"gs.bootstrap.Bootstrap", "gs.bootstrap.ServerBootstrap"},
    {"gs.store.Store", "gs.store.RemoteStore"},
    {"gs.util.GSSceneObjectFactory", "gs.util.HostsideSceneObjectFactory"},
    {"gs.dlc.DLC", "gs.dlc.NullDLC"},
    {"gs.dlc.DLCAdapter", "gs.dlc.NullDLCAdapter"},
    {"gs.companion.CompanionService", "gs.companion.NullCompanionService"},
    {"gs.file.FileSystem", "gs.file.NullFileSystem"},
    {"gs.crm.v3.AssetManager", "gs.crm.v3.MemoryAssetManager"},
};

constexpr Binding mobileBindings[] = {
    {"gs.dlc.DLCAdapter", "gs.dlc.HostsideDLCAdapter"},
};

void Bind(const Dictionary &registry, std::span<const Binding> bindings) {
    for (const auto &[service, className] : bindings)
        registry.Set(service, className);
}

void BindDefaults(const Dictionary &registry, const Dictionary &descriptor) {
    const auto version = StateVersion(Data::Opt<int32_t>(descriptor, "version", int32_t(StateVersion::Undefined)));
    if (version == StateVersion::Undefined)
        throw APIError("Invalid API descriptor 'version' parameter");
    const bool isV2 = version == StateVersion::v2;
    constexpr std::string_view stateManager = "gs.state.StateManager";

    Bind(registry, defaultBindings);
    const auto platform = Data::Opt<std::string>(descriptor, "platform", "");
    if (platform == PlatformUtils::PLATFORM_WEB) {
        Bind(registry, webBindings);
        registry.Set(stateManager, isV2 ? "gs.state.WebStateManager" : "gs.state.WebLegacyStateManager");
    } else if (platform == PlatformUtils::PLATFORM_ANDROID || platform == PlatformUtils::PLATFORM_IOS ||
               platform == PlatformUtils::PLATFORM_DESKTOP || platform == PlatformUtils::PLATFORM_MAC) {
        Bind(registry, mobileBindings);
        registry.Set(stateManager, isV2 ? "gs.state.DeviceStateManager" : "gs.state.DefaultStateManager");
    } else {
        throw APIError("The provided platform is not valid. Valid platforms are: {0}, {1}, {2}, {3} and {4}.",
                       PlatformUtils::PLATFORM_ANDROID, PlatformUtils::PLATFORM_IOS, PlatformUtils::PLATFORM_DESKTOP,
                       PlatformUtils::PLATFORM_MAC, PlatformUtils::PLATFORM_WEB);
    }
}

}

std::shared_ptr<DefaultInjector> GSInjectorBuilder::Create(const Dictionary &descriptor,
                                                           std::string_view callingAssembly) {
    if (!callingAssembly.empty())
        Data::GetOSD<List>(descriptor, "assemblyPaths", List()).Add(callingAssembly);
    const std::shared_ptr<DefaultInjector> injector = CreateInjector(descriptor);
    for (const std::string &path : TypeResolver::AssemblyPathsIn(descriptor))
        injector->AddAssembly(path);
    return injector;
}

std::shared_ptr<DefaultInjector> GSInjectorBuilder::CreateInjector(const Dictionary &descriptor) {
    return std::make_shared<DefaultInjector>(CreateRegistry(descriptor));
}

Dictionary GSInjectorBuilder::CreateRegistry(const Dictionary &descriptor) {
    const Dictionary registry;
    if (!Data::Opt<bool>(descriptor, "noInjectorDefaults", false))
        BindDefaults(registry, descriptor);
    if (const Dictionary own = Data::As(Data::Opt<Value>(descriptor, "di", nullptr))) {
        for (const auto &[service, className] : own)
            registry.Set(service, className);
    }
    return registry;
}

}
