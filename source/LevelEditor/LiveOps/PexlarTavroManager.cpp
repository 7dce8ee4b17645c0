/*
 * Keeps the connections to the live configuration's environments and hands out one manager for
 * each. The managers hold little themselves: endpoints, clients and the current environment are in
 * one TavroState, which all of them share. InitializeService calls Prepare for each environment,
 * which takes the server from GetEndpointInfo, makes a client and checks its key; the first
 * environment becomes the current one when all checks succeed. The rest answers questions about an
 * environment, such as a resource's page, and turns device identifiers into messages and queries.
 */
#include "LevelEditor/LiveOps/PexlarTavroManager.h"

#include "CommonSdk/Executor/ExecutorExtensions.h"
#include "CommonSdk/Injection/HostCommonService.h"
#include "CommonSdk/Logging/LoggerManager.h"
#include "CommonSdk/Settings/CommonSettings.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/ProcessState.h"
#include "Foundation/Text.h"
#include "Game/Debug/DebugConfig.h"
#include "Hostside/Web/ServerRoot.h"
#include "Hostside/Web/SharedSecret.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "OstrelSdk/OstrelService.h"
#include "TavroSdk/HostsideTavroService.h"

namespace LevelEditor {

namespace Sdk = Kelvane::CommonSdk;
using EnvironmentType = PexlarTavroManager::EnvironmentType;
using TavroEndpointInfo = PexlarTavroManager::TavroEndpointInfo;

namespace {

// The connection to one environment. Prepare replaces it as a whole, so that the client and the
// endpoint it was made for always belong together.
struct EnvironmentContext {
    // Null while there is no client, or after the service has refused its key.
    std::shared_ptr<ITavroService> service;
    // What the client was made with. IsReady compares it with the endpoint that applies now, to
    // notice a changed server or key.
    TavroEndpointInfo endpointInfo;
    // The latest check of the key. While it runs, Prepare gives it to other callers instead of
    // starting a second one.
    FuturePtr<bool> preparation;
};

// The state of the tools, which have their own instance of the common library: the game's instance ends when the game
// restarts.
struct TavroState {
    TavroState() {
        // The scope is already there, as members are initialized before the constructor's body
        // runs. The executor comes from this scope and not from the game's.
        const auto settings =
            Sdk::CommonSettingsBuilder::Create("tarrowby").ServiceUrlRoot(Uri(ServerRoot::Address())).Build();
        executor = Sdk::CommonInjector::Create(settings, scope)->Executor().Value();
    }
    ~TavroState() { scope->Dispose(); }

    const Sdk::ScopePtr scope = Sdk::InjectorScope::Create();
    std::shared_ptr<Sdk::IExecutor> executor;
    std::map<EnvironmentType, TavroEndpointInfo> endpoints;
    std::map<EnvironmentType, EnvironmentContext> services;
    std::map<EnvironmentType, std::shared_ptr<PexlarTavroManager>> managers;
    // Has no environment, so its CurrentService is null and its requests can't reach any server.
    const std::shared_ptr<PexlarTavroManager> withoutEnvironment = std::make_shared<PexlarTavroManager>();
    std::optional<EnvironmentType> current;
};
// constinit has the holder initialized at compile time, so it doesn't depend on the order in which
// other files' globals are set up.
constinit ProcessWide<TavroState> state;

Norvex::TypedLogger &Log() { return Norvex::Services::GetLogger<PexlarTavroManager>(); }

// Null if the configuration, its main part or the entry for this environment is missing. Callers
// must check.
const PexlarConfigMain::TavroEnvironmentInfo *InfoOf(EnvironmentType environment) {
    const PexlarConfig *const config = PexlarConfig::Instance();
    const PexlarConfigMain *const main = config ? config->MainConfig() : nullptr;
    return main ? main->GetTavroEnvironmentInfo(environment) : nullptr;
}

// Throws if the client can't be made, which Prepare catches. The field tavroUserId carries the key
// here, as it does in GetEndpointInfo.
std::shared_ptr<ITavroService> MakeClient(const TavroEndpointInfo &endpoint, const TavroTimings &timings) {
    const auto settings = Tavro::TavroSettingsBuilder::Create()
                              .Endpoint(endpoint.environmentURL)
                              .GameId(endpoint.gameId)
                              .SecurityToken(endpoint.tavroUserId)
                              .DefaultTimeout(timings.defaultRequestTimeoutMs)
                              .Build();
    // Without the tools' scope, the client might be made in the scope of a running game and end
    // with it.
    return Sdk::InjectorScope::WithScope(state.Get().scope,
                                         [&] { return Tavro::ServiceInjector(settings).Service().Value(); });
}

}

// Makes the manager on first use. The returned reference stays valid when other environments are
// added, because a std::map doesn't move its elements.
const std::shared_ptr<PexlarTavroManager> &PexlarTavroManager::For(EnvironmentType environment) {
    std::shared_ptr<PexlarTavroManager> &manager = state.Get().managers[environment];
    if (!manager) {
        manager = std::make_shared<PexlarTavroManager>();
        manager->environment = environment;
    }
    return manager;
}

const std::shared_ptr<PexlarTavroManager> &PexlarTavroManager::Instance() {
    return state.Get().current ? For(*state.Get().current) : state.Get().withoutEnvironment;
}

// Doesn't touch an existing client. The next Prepare sees through IsReady that the URL or key
// differs, and makes a new one.
void PexlarTavroManager::SetEndpointInfo(EnvironmentType environment, std::optional<TavroEndpointInfo> endpointInfo) {
    if (endpointInfo)
        state.Get().endpoints[environment] = *std::move(endpointInfo);
    else
        state.Get().endpoints.erase(environment);
}

// The first source that has an answer wins: an endpoint that was set, then for production the
// debug configuration, then the game's own server. Without an administration key, the last one
// gives nullopt.
std::optional<TavroEndpointInfo> PexlarTavroManager::GetEndpointInfo(EnvironmentType environment) {
    const auto &endpoints = state.Get().endpoints;
    if (const auto given = endpoints.find(environment); given != endpoints.end())
        return given->second;
    const PexlarConfig *const workbench = PexlarConfig::Instance();
    if (workbench && environment == EnvironmentType::Production) {
        const auto *const configuration = workbench->ResolveService<Norvex::ConfigService>();
        const auto *const debug =
            configuration && configuration->CurrentConfig() ? configuration->Get<Tarrowby::DebugConfig>() : nullptr;
        if (debug && debug->productionEndpoint) {
            const Tarrowby::TavroEndpointInfo &endpoint = *debug->productionEndpoint;
            return TavroEndpointInfo{endpoint.gameId, endpoint.environmentURL, endpoint.tavroUserId};
        }
    }
    const std::string key = AdministrationKey::Current();
    if (key.empty())
        return std::nullopt;
    // The environment's name in lower case ends the path, so one server can tell its environments
    // apart: "Production" gives "/administration/production".
    return TavroEndpointInfo{"tarrowby", ServerRoot::Address() + "/administration/" + ToLower(NameOf(environment)),
                             key};
}

bool PexlarTavroManager::IsReady(EnvironmentType environment) {
    const EnvironmentContext &context = state.Get().services[environment];
    const std::optional<TavroEndpointInfo> endpoint = GetEndpointInfo(environment);
    // Having a client isn't enough. Me is set only once the service has accepted the key, so a
    // client whose check still runs isn't ready. Nor is one whose URL or key is no longer the one
    // that applies.
    return context.service && context.service->Me() && endpoint &&
           context.endpointInfo.environmentURL == endpoint->environmentURL &&
           context.endpointInfo.tavroUserId == endpoint->tavroUserId;
}

FuturePtr<bool> PexlarTavroManager::Prepare(EnvironmentType environment) {
    EnvironmentContext &context = state.Get().services[environment];
    // Asked before IsReady, which is false during a check. Otherwise a second caller would throw
    // away the client that is being checked.
    if (context.preparation && !context.preparation->IsDone())
        return context.preparation;
    if (IsReady(environment))
        return Sdk::CompletedFuture(Executor(), true);

    const PexlarConfigMain::TavroEnvironmentInfo *const info = InfoOf(environment);
    const std::optional<TavroEndpointInfo> endpoint = GetEndpointInfo(environment);
    // Drops the old client before anything can fail, so that no request goes to a server that no
    // longer applies.
    context = {};
    if (!info || !endpoint) {
        Log().Error("Tavro environments not set or config not downloaded");
        return Sdk::CompletedFuture(Executor(), false);
    }
    const std::string name = NameOf(environment);
    try {
        context = {MakeClient(*endpoint, info->timings), *endpoint, nullptr};
    } catch (const Error &error) {
        Log().Error("[{0}]: Failed to initialize Tavro service for environment; {1}", name, error.what());
        return Sdk::CompletedFuture(Executor(), false);
    }
    // Holds its own pointer to the client, so the client lives until the answer is there. If the
    // request itself fails, this isn't called: Me stays unset, and the next Prepare starts over.
    const auto checkKey = [=, service = context.service](const std::shared_ptr<const Tavro::TavroMe> &me) {
        if (me) {
            Log().Info("[{0}]: Tavro Service initialized", name);
            service->SetMe(me);
        } else {
            Log().Error("[{0}]: Tavro initialization failed; TavroMe is null", name);
            // Makes CurrentService null again, so that tools see a refused key as an environment
            // without a service.
            state.Get().services[environment].service = nullptr;
        }
        return me != nullptr;
    };
    // Stored as well as returned, so that callers who come during the check get the same future.
    return context.preparation = context.service->GetMe()->Then(checkKey);
}

void PexlarTavroManager::InitializeService(const std::vector<EnvironmentType> &environments,
                                           std::function<void(bool)> cb, std::optional<Sdk::LogLevel> logLevel) {
    const auto answer = [cb = std::move(cb)](bool isReady) {
        if (cb)
            cb(isReady);
    };
    // Comes before the early returns, so that the log level is set in any case. LogLevel::None is ignored, as one quiet
    // tool mustn't silence the errors of all others.
    if (logLevel && *logLevel != Sdk::LogLevel::None)
        Sdk::LoggerManager::Instance().SetDefaultLogLevel(*logLevel);
    // Without a current environment, this isn't taken even if all are ready, because the first one
    // still has to become the current one below. The test for an empty list is needed as all_of is
    // true for it.
    if (!environments.empty() && Instance()->CurrentService() &&
        std::ranges::all_of(environments, &PexlarTavroManager::IsReady))
        return answer(true);
    if (environments.empty()) {
        Log().Error("No environments provided for Tavro initialization");
        return answer(false);
    }
    if (!PexlarConfig::Instance()) {
        Log().Error("Pexlar bundle not downloaded");
        return answer(false);
    }
    // Turns a failed check into a plain false, so that it counts as an environment that isn't
    // ready.
    const auto tellFailure = [](const std::exception_ptr &error) {
        Log().Error("Tavro initialization failed; {0}", MessageOf(error));
        return false;
    };
    std::vector<FuturePtr<bool>> preparations;
    for (const EnvironmentType environment : environments)
        preparations.push_back(Prepare(environment)->Recover(tellFailure));
    const auto &services = state.Get().services;
    // Prepare makes the clients before it returns, and only the checks are still open, so this can
    // be asked at once. A client of any environment is enough to go on; a requested one without a
    // client makes the outcome false below.
    if (std::ranges::none_of(services, [](const auto &entry) { return entry.second.service != nullptr; })) {
        Log().Error("No valid Tavro environments found; initialization failed");
        return answer(false);
    }

    Sdk::AllOf(Executor(), preparations)->Then([=](const Sdk::FutureCollectorValue<bool> &outcomes) {
        const bool areAllReady = std::ranges::all_of(outcomes.completed, std::identity());
        // If only some environments are ready, the current one stays as it was. The change comes
        // before the answer, so that the callback already gets the new manager from Instance.
        if (areAllReady)
            SetCurrentEnvironment(environments.front());
        answer(areAllReady);
    });
}

// Accepts an environment that isn't prepared, too: if it were refused, requests would go to the former one.
void PexlarTavroManager::SetCurrentEnvironment(EnvironmentType environment) {
    state.Get().current = environment;
    Log().Info("Current Tavro API environment set to {0}", NameOf(environment));
}

// Also returns a client whose key is still being checked. IsReady is the stricter test.
std::shared_ptr<ITavroService> PexlarTavroManager::CurrentService() const {
    return environment ? state.Get().services[*environment].service : nullptr;
}

const PexlarConfigMain::TavroEnvironmentInfo *PexlarTavroManager::EnvironmentInfo() const {
    return environment ? InfoOf(*environment) : nullptr;
}

std::optional<std::string> PexlarTavroManager::GameId() const {
    const std::shared_ptr<ITavroService> service = CurrentService();
    return service ? service->GameId() : std::nullopt;
}

// The result may be null if the caller only wants the answer. The error type lets callers tell
// this case from a failed request.
bool PexlarTavroManager::IsTavroServiceInitialized(PexlarError *result) const {
    if (CurrentService())
        return true;
    constexpr std::string_view message = "Tavro Service not initialized";
    Log().Error(message);
    if (result)
        result->SetException(message, PexlarError::ErrorType::Uninitialized);
    return false;
}

Sdk::IExecutor &PexlarTavroManager::Executor() { return *state.Get().executor; }

// Asks the running game's service, if there is one: the game may use another identifier if the player is a child.
PexlarTavroManager::DeviceIdentifier PexlarTavroManager::GetDeviceIdentifier() {
    using namespace Kelvane::OstrelSdk;
    const auto service = Sdk::HostCommonService::IsRunning()
                             ? OstrelService::Service()
                             : OstrelInjector::Create(state.Get().scope)->Service().Value();
    // The type stays at its default, Ostrel. Without an identifier the text is empty, which
    // IsValid reports.
    return {service->GetIdentifier().value_or("")};
}

std::string PexlarTavroManager::GetResourceURL(const TavroResource *resource) const {
    const PexlarConfigMain::TavroEnvironmentInfo *const info = EnvironmentInfo();
    const ResourceKind *const kind = ResourceKind::Of(resource);
    // A kind without a page in the console gives an empty text, as does a manager without an
    // environment.
    if (!info || info->baseTavroResourceURL.empty() || !kind || kind->consolePage.empty())
        return "";
    // Nothing is put between the three parts, so the base URL and the page must bring their own
    // separators.
    return ServerRoot::Fill(info->baseTavroResourceURL) + std::string(kind->consolePage) + resource->Id.value_or("");
}

using DeviceIdentifier = PexlarTavroManager::DeviceIdentifier;

bool DeviceIdentifier::IsValid(PexlarError *result) const {
    if (!identifier.empty())
        return true;
    // The messages depend on the type because each tells the user where to look for the cause.
    const char *const message = type == IdentifierType::ClientId   ? "Invalid ClientId"
                                : type == IdentifierType::PlayerId ? "Invalid PlayerId; Check AuthService"
                                : type == IdentifierType::Ostrel
                                    ? "Invalid OSTREL; Create using Tools/Tavro Settings/OSTREL"
                                    : "Invalid Device";
    if (result)
        result->SetException(message);
    return false;
}

std::string DeviceIdentifier::ToString() const { return NameOf(type) + ": " + identifier; }

std::string DeviceIdentifier::ToQueryAnyString() const {
    const char *const column = type == IdentifierType::Ostrel     ? "ostrels"
                               : type == IdentifierType::PlayerId ? "player_ids"
                               : type == IdentifierType::ClientId ? "client_ids"
                                                                  : "devices";
    // The columns hold lists, so the identifier is on the left and ANY goes through the column.
    // The identifier "abc" of type Ostrel gives "'abc' = ANY(ostrels)".
    return Tavro::ParamsGet::ToSqlLiteral(identifier) + " = ANY(" + column + ")";
}

void PexlarTavroManager::DeviceGroupUpdateArtifacts::Clear() {
    // The hash is carried over the reset, so that an unchanged marking is still recognized
    // afterwards. ClearPrevMarkingsHash is there to forget it on purpose.
    const size_t hash = prevMarkingsHash;
    *this = {};
    prevMarkingsHash = hash;
}

void PexlarTavroManager::Describe(TypeDescription<PexlarTavroManager>) {}
DESCRIBED_TYPE(PexlarTavroManager, "LevelEditor.PexlarTavroManager")

}
