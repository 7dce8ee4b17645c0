/*
 * Runs the client's side of campaigns, from startup to the purchases made in them. Startup waits
 * for a client id, the request headers and a user id in turn; then Init posts the session, and
 * OnInitAccepted opens the way for CheckForActions. A check passes through FetchActions and
 * BuildActions and waits in `checks` until SettleChecks finds that its actions have left
 * Initializing. Answers, timers and events come back to the same object later, so the flags, the
 * bundle id and the count of ended purchases are compared again when they arrive.
 */
#include "GameServices/crm/v3/CustomerRelationshipManagerV3.h"

#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"
#include "GameServices/analytics/AnalyticsInnerTracker.h"
#include "GameServices/analytics/CRMv3AnalyticsInnerTracker.h"
#include "GameServices/backend/Backend.h"
#include "GameServices/crm/v3/AssetManager.h"
#include "GameServices/crm/v3/PersistablePendingPurchase.h"
#include "GameServices/crm/v3/actions/CustomerRelationshipActionsFactory.h"
#include "GameServices/crm/v3/tracking/PersistenceActionEventTracker.h"
#include "GameServices/mtx/BundleHandler.h"
#include "GameServices/mtx/StorekitHandler.h"
#include "Hostside/Web/LongestAnswer.h"
#include "Hostside/Web/ServerRoot.h"

#include <algorithm>

namespace gs::crm::v3 {

using actions::ActionLifecycleState;
using actions::CustomerRelationshipActions;
using data::Data;

namespace {

// How long the popup of an ended action may take to leave the screen, in milliseconds.
constexpr int64_t farewell = 10000;

}

struct CustomerRelationshipManagerV3::Check {
    // A check without actions is settled at once, since none_of is true for an empty list.
    bool IsSettled() const {
        return std::ranges::none_of(
            actions, [](const auto &action) { return action->State() == ActionLifecycleState::Initializing; });
    }

    CustomerRelationshipActions actions;
    // Gets only the actions that became ready. SettleChecks calls it once, after taking the check
    // out of the list.
    Delegate<void(const CustomerRelationshipActions &)> onSuccess;
};

// The two back-offs share the settings under "backoff" unless these have a part "assets", which
// then replaces them as a whole for the downloads. With {"initial": 200, "assets": {"max": 6000}},
// initialisation starts at 200 with a maximum of 10000, while the assets start at the default 500
// with a maximum of 6000.
CustomerRelationshipManagerV3::CustomerRelationshipManagerV3(
    environment::Environment &env, system::SystemServices &sys, backend::Backend &backend, net::Network &network,
    AssetManager &assetManager, services::ClientInformation &clientInformation,
    services::ServerInformation &serverInformation, persist::Persistence &persistence,
    actions::mappers::CustomerRelationshipActionsMapper &actionsMapper, mtx::StorekitHandler &storekitHandler,
    analytics::AnalyticsInnerTracker &analyticsInnerTracker, mtx::BundleHandler &bundleHandler,
    configuration::Configuration &configuration, id::UserIdResolver &userIdResolver)
    : env(env), sys(sys), backend(backend), network(network), assetManager(assetManager),
      clientInformation(clientInformation), serverInformation(serverInformation), persistence(persistence),
      actionsMapper(actionsMapper), storekitHandler(storekitHandler), analyticsInnerTracker(analyticsInnerTracker),
      bundleHandler(bundleHandler), userIdResolver(userIdResolver),
      config(Data::Opt<Dictionary>(env.StartupInfo(), CRM_V3_STARTUP_INFO_KEY, Dictionary())),
      crmBaseUrl(ServerRoot::Fill(Data::Opt<std::string>(config, "url", std::string(BASE_URL)))),
      initRetryConfigIsNotReadyInMs(
          Data::Opt<int32_t>(config, "initRetryConfigNotReadyInMs", INIT_RETRY_CONFIG_NOT_READY_DEFAULT_TIME)),
      initRetryUserIdResolutionFailedInMs(Data::Opt<int32_t>(config, "initRetryUserIdResolutionFailedInMs",
                                                             INIT_RETRY_USER_ID_RESOLUTION_FAILED_DEFAULT_TIME)),
      supportedOrientations(SupportedOrientationsHelper::GetSupportedOrientations(config)),
      requestHeaders(configuration), initBackOff(CreateBackOff(DictionaryAt(config, "backoff"))),
      assetsDownloadingBackOff(CreateBackOff(
          DictionaryAt(config, "backoff")
              ? Data::Opt<Dictionary>(DictionaryAt(config, "backoff"), "assets", DictionaryAt(config, "backoff"))
              : nullptr)),
      initRetry(sys), assetsRetry(sys) {}

CustomerRelationshipManagerV3::~CustomerRelationshipManagerV3() { EndLife(); }

// Checks that are still waiting are dropped without a call to their onSuccess.
void CustomerRelationshipManagerV3::OnDispose() {
    checks.clear();
    startedActions.clear();
}

// Raises both settings to their minimum, then replaces an initial delay that isn't below the
// maximum. For {"initial": 8000, "max": 3000} the maximum becomes 5000, and as 8000 is not below
// it, the initial delay becomes 500.
util::ExponentialBackOff CustomerRelationshipManagerV3::CreateBackOff(const Dictionary &settings) const {
    const int32_t max =
        std::max(Data::Opt<int32_t>(settings, BACKOFF_MAX_KEY, BACKOFF_DEFAULT_MAX_VALUE), BACKOFF_MIN_MAX_VALUE);
    const int32_t initial = std::max(Data::Opt<int32_t>(settings, BACKOFF_INITIAL_KEY, BACKOFF_DEFAULT_INITIAL_VALUE),
                                     BACKOFF_MIN_INITIAL_VALUE);
    return util::ExponentialBackOff(sys, initial >= max ? BACKOFF_DEFAULT_INITIAL_VALUE : initial, max);
}

// Must run after each change of userId, since all of these addresses except assetsUrl contain it.
// devicesUrl has to be set before the three that are built on it.
void CustomerRelationshipManagerV3::SetURLs() {
    assetsUrl = crmBaseUrl + "/assets";
    devicesUrl = crmBaseUrl + "/devices/" + userId;
    triggersUrl = devicesUrl + "/triggers";
    initEndpoint = devicesUrl + "/init";
    trackingUrl = devicesUrl + "/events";
}

// Calls exactly one of the two handlers for a response. Only status 200 with a JSON dictionary as
// its body is accepted, so onRefused may also see a response with status 200, for example one
// whose body is a list.
void CustomerRelationshipManagerV3::Send(net::NetworkRequestMethod method, const std::string &url, const Value &body,
                                         Accepted onAccepted, Refused onRefused) {
    network.Load(net::NetworkRequest({.url = url,
                                      .method = method,
                                      .headers = requestHeaders.Get(),
                                      .contentType = std::string(net::NetworkRequest::ContentTypeJson),
                                      .timeout = LongestAnswerMilliseconds,
                                      .body = body,
                                      .callback = {this, [onAccepted, onRefused](const net::NetworkResponse &response) {
                                                       const Value answer = response.GetJSONBody();
                                                       if (response.Status == 200 && answer.IsDictionary())
                                                           onAccepted(answer.AsDictionary());
                                                       else
                                                           onRefused(response);
                                                   }}}));
}

// --- Startup ---

void CustomerRelationshipManagerV3::OnStartup() {
    // Without a client id, startup pauses here and goes on from the event.
    if (backend.ClientId().value_or("").empty())
        backend.OnClientIdChange.Add(Delegate(this, &CustomerRelationshipManagerV3::OnClientIdChange));
    else
        CheckConfigHeaders();
}

void CustomerRelationshipManagerV3::OnClientIdChange() {
    // Unsubscribes first, so that a later change of the client id doesn't run the startup again.
    backend.OnClientIdChange.Remove(Delegate(this, &CustomerRelationshipManagerV3::OnClientIdChange));
    CheckConfigHeaders();
}

// Polls until the headers are ready, by default every 1000 milliseconds. Nothing is sent to the
// campaign service before that.
void CustomerRelationshipManagerV3::CheckConfigHeaders() {
    if (requestHeaders.IsConfigReady())
        ResolveInitialUserId();
    else
        initRetry.Start(initRetryConfigIsNotReadyInMs, {this, &CustomerRelationshipManagerV3::CheckConfigHeaders});
}

// A failure only leads to another attempt after the delay, without limit, so startup never gives
// up on the user id.
void CustomerRelationshipManagerV3::ResolveInitialUserId() {
    userIdResolver.Resolve(
        {this, [this](const std::string &resolved) { Init(resolved); }},
        {this, [this](const std::exception_ptr &error) {
             logger.Warn("There was an exception resolving user id while booting CRM v3. Exception: {0}", error);
             initRetry.Start(initRetryUserIdResolutionFailedInMs,
                             {this, &CustomerRelationshipManagerV3::ResolveInitialUserId});
         }});
}

void CustomerRelationshipManagerV3::ReInit(const std::string &newUserId) {
    if (!initialized)
        return;
    // Makes CheckForActions refuse from now on. The flag stays set when the service refuses the
    // request, and falls only in OnInitAccepted, so triggers remain closed during the retries.
    reinitializing = true;
    Init(newUserId);
}

// The addresses must be rebuilt before Init() runs, since it posts to initEndpoint and passes
// trackingUrl on.
void CustomerRelationshipManagerV3::Init(const std::string &newUserId) {
    userId = newUserId;
    SetURLs();
    Init();
}

void CustomerRelationshipManagerV3::Init() {
    // Keeps a second request from starting while one is out. OnInitAccepted and OnInitRefused
    // clear the flag.
    if (initializing)
        return;
    initializing = true;
    // The session is created once and used again for later initialisations and for the trigger
    // checks.
    if (!session) {
        session = std::make_unique<CustomerRelationshipSession>(clientInformation, serverInformation,
                                                                supportedOrientations, sys.DeviceInfo());
        session->SetProtocol(2);
    }
    // The helpers outlive a change of user. Only the tracker's address has to follow, because it
    // contains the user id.
    if (!actionEventTracker)
        CreateHelpers();
    else
        actionEventTracker->SetTrackingUrl(trackingUrl);
    Send(net::NetworkRequestMethod::Post, initEndpoint, session->GenerateSessionData(),
         {this, &CustomerRelationshipManagerV3::OnInitAccepted},
         {this, [this](const net::NetworkResponse &) { OnInitRefused(); }});
}

// Runs once, at the first initialisation, so the user id event is subscribed to once and the
// object is registered for persistence once. The tracker comes first because the factory is given
// a reference to it.
void CustomerRelationshipManagerV3::CreateHelpers() {
    actionEventTracker = std::make_unique<tracking::PersistenceActionEventTracker>(
        env, sys, network, persistence, *this, analyticsInnerTracker, trackingUrl, requestHeaders);
    // Has to be read before the factory exists: no action of this run can have completed yet, so
    // the ids are those left by an earlier run.
    reportedBefore = actionEventTracker->UnreportedCompletions();
    actionsFactory = std::make_unique<actions::CustomerRelationshipActionsFactory>(
        sys, network, env, actionsMapper, storekitHandler, assetManager, *actionEventTracker, analyticsInnerTracker,
        bundleHandler, *this);
    userIdResolver.OnUserIdChange.Add(Delegate(this, &CustomerRelationshipManagerV3::OnUserIdChange));
    persistenceHandle = persistence.Register(*this);
}

void CustomerRelationshipManagerV3::OnInitAccepted(const Dictionary &body) {
    TakeNews(body);
    // The flags are set before the event is raised, so that a listener can call CheckForActions
    // straight away without being refused.
    initializing = false;
    reinitializing = false;
    initialized = true;
    RaiseCrmInitialized();
}

void CustomerRelationshipManagerV3::OnInitRefused() {
    // Must be cleared before the retry, or Init() would return without sending anything. The retry
    // uses the user id and address that are current when the timer fires.
    initializing = false;
    initRetry.Start(initBackOff.NextBackOff(), {this, [this] { Init(); }});
}

// --- The service's answers ---

void CustomerRelationshipManagerV3::TakeNews(const Dictionary &body) {
    // Handles what the answers to an initialisation and to a trigger check have in common. Each
    // part is optional to the code: a missing one doesn't keep the others from being handled, and
    // a missing bundle id is only logged.
    if (const auto fingerprint = Lenient<std::string>(body, "fingerprint"))
        analyticsInnerTracker.TrackConfigFingerprint(*fingerprint);
    TrackABTests(body);
    if (const auto bundleId = Lenient<std::string>(body, "assetBundleId"))
        FetchAssets(*bundleId);
    else
        logger.Error("The campaign service names no asset bundle: {0}", body);
}

void CustomerRelationshipManagerV3::TrackABTests(const Dictionary &data) {
    const Dictionary tests = DictionaryAt(data, "tests");
    if (!tests)
        return;
    for (const auto &[group, test] : tests) {
        // A new dictionary for each test, so that groups are tracked one by one: {"a": 1, "b": 2}
        // is reported as {"a": 1} and then {"b": 2}.
        const Dictionary treatment;
        treatment.Set(group, test);
        analyticsInnerTracker.TrackABTestGroup(treatment);
    }
}

void CustomerRelationshipManagerV3::FetchAssets(const std::string &bundleId) {
    // Trigger checks bring the bundle id again and again, so a known id must not start another
    // download. If its request was refused, the retry timer is already taking care of it.
    if (bundleId == assetBundleId)
        return;
    // The pending retry belongs to the previous bundle. The back-off is reset too, so that the new
    // bundle doesn't inherit the long delays of the old one.
    assetsRetry.Cancel();
    assetBundleId = bundleId;
    assetsDownloadingBackOff.Reset();
    FetchAssetsFiles();
}

// Needs assetBundleId to be set, as it is dereferenced without a check. FetchAssets sets it before
// the call, and the retry timer is started only after that.
void CustomerRelationshipManagerV3::FetchAssetsFiles() {
    // Copies the id, since assetBundleId may have changed when the answer comes.
    const std::string bundleId = *assetBundleId;
    Send(net::NetworkRequestMethod::Get, assetsUrl + "/" + bundleId, nullptr,
         {this,
          [this, bundleId](const Dictionary &body) {
              const Value assets = ValueAt(body, "assets");
              // Such an answer was accepted by Send, so it is logged and not requested again.
              if (!assets.IsList())
                  return logger.Error("The campaign service's answer has no list of assets: {0}", body);
              std::vector<std::string> files;
              for (const Value &file : assets.AsList())
                  if (file.IsText())
                      files.emplace_back(file.AsText());
              // Drops the list if another bundle was named while the request was under way.
              if (!files.empty() && bundleId == assetBundleId)
                  assetManager.LoadAssets(files);
          }},
         {this, [this, bundleId](const net::NetworkResponse &) {
              // For an outdated bundle there is no retry, since FetchAssets has already requested
              // the new one.
              if (bundleId == assetBundleId)
                  assetsRetry.Start(assetsDownloadingBackOff.NextBackOff(),
                                    {this, &CustomerRelationshipManagerV3::FetchAssetsFiles});
          }});
}

// --- Triggers ---

void CustomerRelationshipManagerV3::CheckForActions(const std::string &triggerId,
                                                    Delegate<void(const CustomerRelationshipActions &)> onSuccess,
                                                    Delegate<void(const APIError &)> onFailure) {
    const auto refuseWhileReinitializing = [onFailure] {
        onFailure(APIError(ERROR_CODE_REINITIALIZING, "CRM Manager is reinitializing"));
    };
    // The order decides the error code: before the first initialisation the caller gets 1, during
    // a later one 2.
    if (!initialized)
        return onFailure(APIError(ERROR_CODE_NOT_INITIALIZED, "CRM Manager is not initialized"));
    if (reinitializing)
        return refuseWhileReinitializing();
    // The user id is resolved anew for each check, so that actions are never requested for a user
    // who has changed in the meantime.
    userIdResolver.Resolve(
        {this,
         [=, this](const std::string &resolved) {
             if (resolved == userId)
                 return FetchActions(triggerId, onSuccess, onFailure);
             // The check itself is not resumed after the initialisation. The caller gets the
             // reinitialising error and has to ask again.
             ReInit(resolved);
             refuseWhileReinitializing();
         }},
        {this, [onFailure](const std::exception_ptr &error) {
             onFailure(APIError("There was an exception resolving user id while checking for actions. Exception: {0}",
                                error));
         }});
}

// Removes actions that the player has already completed, as the service may not know it yet. A badge is removed with
// its linkedAction. A sale with a purchaseLimit stays: it may be bought again.
static List WithoutCompleted(const List &definitions, const std::set<std::string> &completed) {
    const List others;
    for (const Value &definition : definitions) {
        const Dictionary action = definition.IsDictionary() ? definition.AsDictionary() : nullptr;
        // The linked action decides if there is one. With "b" completed, a badge "a" linked to "b"
        // is removed; with only "a" completed, it stays.
        const Dictionary linked = DictionaryAt(action, "linkedAction"), counted = linked ? linked : action;
        // The presence of the number counts, not its value, so even a limit of 0 keeps the action.
        const auto purchaseLimit = Lenient<int32_t>(DictionaryAt(counted, "data"), "purchaseLimit");
        if (purchaseLimit || !completed.contains(Lenient<std::string>(counted, "id").value_or("")))
            others.Add(definition);
    }
    return others;
}

void CustomerRelationshipManagerV3::FetchActions(const std::string &triggerId,
                                                 Delegate<void(const CustomerRelationshipActions &)> onSuccess,
                                                 Delegate<void(const APIError &)> onFailure) {
    const Refused refuse = [onFailure](const net::NetworkResponse &response) {
        onFailure(APIError(response.Status, "There was an error fetching actions"));
    };
    // Compares the count of ended purchases at the request with the count when the actions have
    // settled, so loading time is covered too. If it was 3 and is now 4, the actions are disposed
    // of, and the new request starts from 4.
    const auto answer = [=, this, asked = endedPurchases](const CustomerRelationshipActions &actions) {
        if (asked == endedPurchases)
            return onSuccess(actions);
        // A purchase has ended since the request, and these actions may still offer it, so they are fetched once more.
        for (const auto &action : actions)
            action->Dispose();
        FetchActions(triggerId, onSuccess, onFailure);
    };
    // Copied before the request is sent. A completion may be confirmed while the answer is on its
    // way, and the tracker would then no longer list it, though the answer may still contain the
    // action.
    const std::set<std::string> completed = actionEventTracker->UnreportedCompletions();
    // The exchange empties the set, so the ids left by an earlier run are passed on at the first
    // fetch only.
    for (const std::string &actionId : std::exchange(reportedBefore, {}))
        bundleHandler.ForgetGift(actionId);
    // For the trigger "level_win" the address ends in "/triggers/level_win/check".
    Send(net::NetworkRequestMethod::Post, triggersUrl + "/" + triggerId + "/check", session->GenerateSessionData(),
         {this,
          [=, this](const Dictionary &body) {
              // Comes before the actions are built, so that a newly named asset bundle is
              // requested even if the answer has no usable actions.
              TakeNews(body);
              const Value definitions = ValueAt(body, "actions");
              if (definitions.IsList())
                  return BuildActions(sys.CreateNewGuid(), triggerId, WithoutCompleted(definitions.AsList(), completed),
                                      {this, answer});
              logger.Error("The campaign service's answer has no list of actions: {0}", body);
              onFailure(APIError("There was an error fetching actions"));
          }},
         refuse);
}

// Builds what it can and reports the result through `checks`, never by a return value. An empty
// list is valid and leads to onSuccess with no actions.
void CustomerRelationshipManagerV3::BuildActions(const Uuid &triggerCheckUUID, const std::string &triggerId,
                                                 const List &actionsData,
                                                 Delegate<void(const CustomerRelationshipActions &)> onSuccess) {
    const auto check = std::make_shared<Check>();
    check->onSuccess = std::move(onSuccess);
    std::vector<std::string> actionIds;
    for (const Value &definition : actionsData) {
        // The try block surrounds a single definition, so a malformed one doesn't cost the others.
        // Its id is noted before the action is built, so the tracked check also names actions
        // whose building failed, but not those without an id.
        try {
            actionIds.push_back(Data::Get<std::string>(definition, "id"));
            check->actions.push_back(
                actionsFactory->BuildAction(*session, triggerCheckUUID, triggerId, Data::As(definition)));
        } catch (...) {
            logger.Error("A campaign's action at {0} is malformed and left out: {1}", triggerId, definition,
                         std::current_exception());
        }
    }
    analyticsInnerTracker.CRMv3().TrackCRMTriggerCheck(triggerId, triggerCheckUUID, actionIds, Dictionary());

    const Action settle(this, &CustomerRelationshipManagerV3::SettleChecks);
    for (const auto &action : check->actions) {
        // An action that has already left Initializing is settled and needs no subscription.
        if (action->State() != ActionLifecycleState::Initializing)
            continue;
        action->OnNotValid.Add(settle);
        action->OnLoadError.Add(settle);
        action->OnReady.Add(settle);
    }
    checks.push_back(check);
    // Needed for checks in which nothing is left to load: no event would come for them, and the
    // caller would wait forever.
    SettleChecks();
}

void CustomerRelationshipManagerV3::SettleChecks() {
    // Searches from the beginning after every call, because onSuccess runs foreign code that may
    // add checks, settle others or end this object's life. A check that is still loading doesn't
    // hold up later ones.
    while (IsAlive()) {
        const auto settled = std::ranges::find_if(checks, &Check::IsSettled);
        if (settled == checks.end())
            return;
        // The copy keeps the check alive after its entry is erased. Erasing comes before the call,
        // so that a nested SettleChecks can't deliver the same check twice.
        const std::shared_ptr<Check> check = *settled;
        checks.erase(settled);
        CustomerRelationshipActions ready;
        std::ranges::copy_if(check->actions, std::back_inserter(ready),
                             [](const auto &action) { return action->State() == ActionLifecycleState::Ready; });
        check->onSuccess(ready);
    }
}

void CustomerRelationshipManagerV3::Hold(const std::shared_ptr<actions::CustomerRelationshipAction> &action) {
    startedActions.push_back(action);
}

void CustomerRelationshipManagerV3::LetGo(const actions::CustomerRelationshipAction &action) {
    // Compares addresses, not ids, since the same campaign action may have been started more than
    // once. An action that isn't held is ignored.
    const auto held = std::ranges::find(startedActions, &action, [](const auto &other) { return other.get(); });
    if (held == startedActions.end())
        return;
    // The empty function exists only for its capture, which keeps the action alive until the delay
    // is over. It must be scheduled before the entry is erased, as that may release the last other
    // reference.
    sys.DelayedExecution(farewell, {this, [action = *held] {}});
    startedActions.erase(held);
}

std::shared_ptr<CustomerRelationshipEvent> CustomerRelationshipManagerV3::checkForEvent(const std::string &) {
    throw NotImplementedError("Not implemented for CRM V3");
}

bool CustomerRelationshipManagerV3::isEventAvailable(const std::string &) {
    throw NotImplementedError("Not implemented for CRM V3");
}

std::vector<std::string> CustomerRelationshipManagerV3::GetAvailableTriggers() {
    throw NotImplementedError("Not implemented for CRM V3");
}

// --- Purchases ---

void CustomerRelationshipManagerV3::addPendingPurchase(const std::shared_ptr<PendingPurchase> &purchase) {
    // Creates an empty entry for a new id, so `place` is null unless a purchase with this id is
    // still pending. The reference leads into the map, and the assignment below therefore stores
    // the new purchase.
    std::shared_ptr<PendingPurchase> &place = pendingPurchases[purchase->Id()];
    if (place)
        logger.Warn("Purchase (ID: {0}) was updated without cancel or complete it from a previous action (ID: {1}, "
                    "TriggerId: {2}, StartedAt: [purchase: {3}, action: {4}]. New action (ID: {5}, TriggerId: {6}, "
                    "StartedAt: [purchase: {7}, action: {8}])",
                    purchase->Id(), place->ActionId(), place->TriggerId(), place->PurchaseStartTs(),
                    place->ActionStartTs(), purchase->ActionId(), purchase->TriggerId(), purchase->PurchaseStartTs(),
                    purchase->ActionStartTs());
    place = purchase;
    persistenceHandle->Persist();
}

void CustomerRelationshipManagerV3::removePendingPurchase(const PendingPurchase &purchase) {
    // Copies the id, since the purchase may be destroyed with its entry.
    const std::string id = purchase.Id();
    pendingPurchases.erase(id);
    // Tells the answers under way in FetchActions that their actions may be outdated. It must
    // change for every ended purchase.
    ++endedPurchases;
    persistenceHandle->Persist();
}

void CustomerRelationshipManagerV3::CloseOthers(const PendingPurchase &paid) {
    // Loops over a copy, since closing an action may lead to LetGo, which erases from
    // startedActions. The match is on the same action under another event, so the one in which the
    // purchase was made stays open.
    for (const auto &action : CustomerRelationshipActions(startedActions)) {
        if (action->ActionId() == paid.ActionId() && action->EventId() != paid.EventId())
            action->Close();
    }
}

Dictionary CustomerRelationshipManagerV3::Persist(const std::string &) {
    const Dictionary purchases;
    for (const auto &[id, purchase] : pendingPurchases) {
        // Purchases of other types are left out and are gone after a restart. The rest are stored
        // as {"pp": {"<purchase id>": {...}}}.
        if (const auto *persistable = dynamic_cast<const PersistablePendingPurchase *>(purchase.get()))
            purchases.Set(id, persistable->ToPersistObj());
    }
    return {{"pp", purchases}};
}

// Replaces the pending purchases instead of merging them. Data stored under version 1 is not read,
// so the map is then left empty.
void CustomerRelationshipManagerV3::Recover(const std::string &, uint32_t storedVersion, const Dictionary &stored) {
    pendingPurchases.clear();
    const Dictionary purchases = storedVersion >= 2 ? DictionaryAt(stored, "pp") : nullptr;
    if (!purchases)
        return;
    for (const auto &[id, record] : purchases)
        pendingPurchases[std::string(id)] =
            PersistablePendingPurchase::FromPresistenceObj(std::string(id), Data::As(record), *this, sys);
}

void CustomerRelationshipManagerV3::Describe(TypeDescription<CustomerRelationshipManagerV3> type) {
    // The types repeat the constructor's parameters in the same order, so a change to one list
    // needs the same change in the other.
    type.Constructor<environment::Environment &, system::SystemServices &, backend::Backend &, net::Network &,
                     AssetManager &, services::ClientInformation &, services::ServerInformation &,
                     persist::Persistence &, actions::mappers::CustomerRelationshipActionsMapper &,
                     mtx::StorekitHandler &, analytics::AnalyticsInnerTracker &, mtx::BundleHandler &,
                     configuration::Configuration &, id::UserIdResolver &>();
}
DESCRIBED_TYPE(CustomerRelationshipManagerV3, "gs.crm.v3.CustomerRelationshipManagerV3")

}
