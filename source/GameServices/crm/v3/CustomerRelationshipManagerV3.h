/*
 * Declares the manager that connects a game's triggers with the campaign service. Callers wait for
 * the initialised event, call CheckForActions and receive actions that are ready to start; Hold
 * and LetGo then bracket the life of a started action. The actions reach the tracker, the session
 * and the pending purchases through the same object. Much of its state appears only at the first
 * initialisation, so some of the getters have nothing to return before then. The order in which
 * the fields are declared matters, because the constructor computes some from others.
 */
#pragma once

#include "GameServices/crm/CustomerRelationshipManager.h"
#include "GameServices/crm/v3/CustomerRelationshipSession.h"
#include "GameServices/crm/v3/id/UserIdResolver.h"
#include "GameServices/di/Service.h"
#include "GameServices/environment/Environment.h"
#include "GameServices/log/Logger.h"
#include "GameServices/net/Network.h"
#include "GameServices/persist/Persistence.h"
#include "GameServices/system/Timer.h"
#include "GameServices/util/ExponentialBackOff.h"

namespace gs::backend {
class Backend;
}
namespace gs::mtx {
class BundleHandler;
class StorekitHandler;
}

namespace gs::crm::v3 {

class AssetManager;
namespace actions {
class CustomerRelationshipActionsFactory;
}
namespace actions::mappers {
class CustomerRelationshipActionsMapper;
}

// Asks the campaign service which actions to run at a trigger, such as "level_win", and gets them ready to start. Also
// downloads their assets, and keeps their purchases until the store has settled them.
class CustomerRelationshipManagerV3 final : public di::Service,
                                            public CustomerRelationshipManager,
                                            public di::Lifecycle,
                                            public di::PriorityService,
                                            public persist::Persistable,
                                            public PendingTransactionHandler {
public:
    static constexpr std::string_view CRM_V3_STARTUP_INFO_KEY = "crm";
    // These two codes reach the caller through onFailure and tell "not yet started" from "busy
    // with a new user".
    static constexpr int32_t ERROR_CODE_NOT_INITIALIZED = 1;
    static constexpr int32_t ERROR_CODE_REINITIALIZING = 2;
    // Used if the start settings have no "url". ServerRoot::Fill is applied to either of them.
    static constexpr std::string_view BASE_URL = "{server}/crm";
    static constexpr std::string_view BACKOFF_INITIAL_KEY = "initial";
    static constexpr std::string_view BACKOFF_MAX_KEY = "max";
    // In milliseconds.
    static constexpr int32_t BACKOFF_MIN_INITIAL_VALUE = 100;
    // Must stay below BACKOFF_MIN_MAX_VALUE, since CreateBackOff falls back to it when the
    // configured initial delay isn't below the maximum.
    static constexpr int32_t BACKOFF_DEFAULT_INITIAL_VALUE = 500;
    static constexpr int32_t BACKOFF_MIN_MAX_VALUE = 5000;
    static constexpr int32_t BACKOFF_DEFAULT_MAX_VALUE = 10000;
    static constexpr int32_t INIT_RETRY_CONFIG_NOT_READY_DEFAULT_TIME = 1000;
    static constexpr int32_t INIT_RETRY_USER_ID_RESOLUTION_FAILED_DEFAULT_TIME = 1000;

    CustomerRelationshipManagerV3(environment::Environment &env, system::SystemServices &sys, backend::Backend &backend,
                                  net::Network &network, AssetManager &assetManager,
                                  services::ClientInformation &clientInformation,
                                  services::ServerInformation &serverInformation, persist::Persistence &persistence,
                                  actions::mappers::CustomerRelationshipActionsMapper &actionsMapper,
                                  mtx::StorekitHandler &storekitHandler,
                                  analytics::AnalyticsInnerTracker &analyticsInnerTracker,
                                  mtx::BundleHandler &bundleHandler, configuration::Configuration &configuration,
                                  id::UserIdResolver &userIdResolver);
    // Defined in the source file, because destroying the unique_ptr to the factory needs the
    // complete type, which is only declared here.
    ~CustomerRelationshipManagerV3() override;

    // The part "crm" of the client's start settings.
    const Dictionary &Config() const { return config; }

    // The resolver raises an event, at which this manager initialises again.
    void SetUserId(const std::string &value) override { userIdResolver.SetUserId(value); }
    // The next three functions belong to the older campaigns, and throw an error here.
    std::shared_ptr<CustomerRelationshipEvent> checkForEvent(const std::string &trigger) override;
    bool isEventAvailable(const std::string &trigger) override;
    std::vector<std::string> GetAvailableTriggers() override;
    const PendingPurchaseMap &PendingPurchases() const override { return pendingPurchases; }
    // Calls one of the two delegates, possibly before returning and possibly much later, as
    // onSuccess waits until the actions have loaded or failed. The list it gets may be empty.
    void CheckForActions(const std::string &triggerId,
                         Delegate<void(const actions::CustomerRelationshipActions &)> onSuccess,
                         Delegate<void(const APIError &)> onFailure) override;
    // False again while a new user is being initialised, although `initialized` itself stays true.
    bool IsInitialized() const override { return initialized && !reinitializing; }

    void OnStartup() override;
    // Does nothing before the first initialisation.
    void ReInit(const std::string &newUserId);
    // Only raises the event; the flags are left as they are.
    void OnCrmInitializeHandler() { RaiseCrmInitialized(); }

    // Handle parts of the service's answers: the player's test groups, and the assets to fetch.
    void TrackABTests(const Dictionary &data);
    void FetchAssets(const std::string &bundleId);

    // Keeps an action from its start until it has ended and its popup is gone.
    void Hold(const std::shared_ptr<actions::CustomerRelationshipAction> &action);
    // Does nothing for an action that isn't held.
    void LetGo(const actions::CustomerRelationshipAction &action);

    analytics::AnalyticsInnerTracker &AnalyticsInnerTracker() override { return analyticsInnerTracker; }
    // Must not be called before the first initialisation, since the tracker is dereferenced
    // without a check.
    tracking::ActionEventTracker &ActionEventTracker() override { return *actionEventTracker; }
    // Returns null before the first initialisation.
    const CustomerRelationshipSession *Session() const override { return session.get(); }
    // A purchase with the same id is replaced, with a warning. This and removePendingPurchase save
    // at once, for which they need the handle that CreateHelpers obtains.
    void addPendingPurchase(const std::shared_ptr<PendingPurchase> &purchase) override;
    void removePendingPurchase(const PendingPurchase &purchase) override;
    // Closes the started actions that have the same action id as the paid purchase but another
    // event id.
    void CloseOthers(const PendingPurchase &paid) override;

    // Recover receives the version under which the data was stored, and reads versions from 2
    // upwards.
    uint32_t PersistableVersion() const override { return 3; }
    void Recover(const std::string &key, uint32_t storedVersion, const Dictionary &data) override;
    Dictionary Persist(const std::string &key) override;

    static void Describe(TypeDescription<CustomerRelationshipManagerV3> type);

protected:
    void OnDispose() override;

private:
    // The campaign actions fetched by one request, until each is ready or has failed.
    struct Check;
    using Accepted = Delegate<void(const Dictionary &body)>;
    using Refused = Delegate<void(const net::NetworkResponse &response)>;

    util::ExponentialBackOff CreateBackOff(const Dictionary &settings) const;
    void SetURLs();
    void Send(net::NetworkRequestMethod method, const std::string &url, const Value &body, Accepted onAccepted,
              Refused onRefused);

    void OnClientIdChange();
    void CheckConfigHeaders();
    void ResolveInitialUserId();
    void Init(const std::string &newUserId);
    void Init();
    void CreateHelpers();
    void OnUserIdChange(const id::UserIdChangeEventArgs &args) { ReInit(args.UserId()); }
    void OnInitAccepted(const Dictionary &body);
    void OnInitRefused();
    void TakeNews(const Dictionary &body);
    void FetchAssetsFiles();

    void FetchActions(const std::string &triggerId,
                      Delegate<void(const actions::CustomerRelationshipActions &)> onSuccess,
                      Delegate<void(const APIError &)> onFailure);
    void BuildActions(const Uuid &triggerCheckUUID, const std::string &triggerId, const List &actionsData,
                      Delegate<void(const actions::CustomerRelationshipActions &)> onSuccess);
    void SettleChecks();

    environment::Environment &env;
    // Has to stay above the back-offs and timers, which are built with it, as fields are
    // initialised in the order of their declaration.
    system::SystemServices &sys;
    backend::Backend &backend;
    net::Network &network;
    AssetManager &assetManager;
    services::ClientInformation &clientInformation;
    services::ServerInformation &serverInformation;
    persist::Persistence &persistence;
    actions::mappers::CustomerRelationshipActionsMapper &actionsMapper;
    mtx::StorekitHandler &storekitHandler;
    analytics::AnalyticsInnerTracker &analyticsInnerTracker;
    mtx::BundleHandler &bundleHandler;
    id::UserIdResolver &userIdResolver;
    const log::DefaultLogger logger = LoggerFactory::GetLogger("gs.crm.v3.CustomerRelationshipManagerV3");

    // Has to stay above the fields that are read from it, from crmBaseUrl down to the back-offs.
    const Dictionary config;
    const std::string crmBaseUrl;
    // userId is the one last given to Init, and CheckForActions compares newly resolved ids with
    // it. The addresses are rebuilt from it by SetURLs.
    std::string userId, assetsUrl, devicesUrl, triggersUrl, trackingUrl, initEndpoint;
    const int32_t initRetryConfigIsNotReadyInMs;
    const int32_t initRetryUserIdResolutionFailedInMs;
    const SupportedOrientationsHelper::SupportedOrientations supportedOrientations;
    const RequestHeaders requestHeaders;

    // True while an initialisation request is out, but not during the wait before a retry.
    bool initializing = false;
    // True from ReInit until the service accepts, including the waits between retries.
    bool reinitializing = false;
    // Set by the first accepted initialisation and never cleared again.
    bool initialized = false;
    // The bundle that the service named last, null before the first. Answers about another bundle
    // are ignored.
    OptionalText assetBundleId;
    util::ExponentialBackOff initBackOff;
    util::ExponentialBackOff assetsDownloadingBackOff;
    // Serves the startup steps in turn: the wait for the headers, the next attempt at the user id,
    // and the repeated initialisation.
    system::Timer initRetry;
    system::Timer assetsRetry;

    // Created at the first initialisation.
    std::unique_ptr<tracking::ActionEventTracker> actionEventTracker;
    // The ids of actions that an earlier run reported as completed, but without getting the service's confirmation.
    std::set<std::string> reportedBefore;
    // Declared after the tracker, to which it is given a reference, and so destroyed before it.
    std::unique_ptr<actions::CustomerRelationshipActionsFactory> actionsFactory;
    std::unique_ptr<CustomerRelationshipSession> session;
    std::shared_ptr<persist::PersistenceHandle> persistenceHandle;

    PendingPurchaseMap pendingPurchases;
    // Only ever counts up. FetchActions tests it for a difference, so the number itself has no
    // meaning.
    int32_t endedPurchases = 0;
    // Holds the checks whose callers haven't been answered yet, in the order in which they were
    // built.
    std::vector<std::shared_ptr<Check>> checks;
    // Shares ownership of the started actions, so that they live on even if the caller drops them.
    actions::CustomerRelationshipActions startedActions;
};

}
