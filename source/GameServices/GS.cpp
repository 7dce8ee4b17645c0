#include "GameServices/GS.h"

#include "CommonSdk/Executor/Executor.h"
#include "CommonSdk/Injection/HostCommonService.h"
#include "CommonSdk/Utils/BuildInfo.h"
#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"
#include "Foundation/ProcessState.h"
#include "GameServices/Client.h"
#include "GameServices/KelvaneBuildInfo.h"
#include "GameServices/StateVersion.h"
#include "GameServices/bootstrap/Bootstrap.h"
#include "GameServices/data/Data.h"
#include "GameServices/debug/DefaultDebug.h"
#include "GameServices/di/GSInjectorBuilder.h"
#include "GameServices/di/Service.h"
#include "GameServices/environment/Environment.h"
#include "GameServices/log/Logger.h"
#include "GameServices/services/ServerInformation.h"
#include "GameServices/singletons/Current.h"
#include "GameServices/system/SystemServices.h"
#include "Hostside/Frames/FrameLoop.h"
#include "Hostside/Scene/Stage.h"
#include "Hostside/Web/WebLoop.h"

#include <map>

namespace gs {

DESCRIBED_ENUM(StateVersion, "gs.StateVersion", {"Undefined", StateVersion::Undefined}, {"v1", StateVersion::v1},
               {"v2", StateVersion::v2})

namespace {

const Kelvane::CommonSdk::RegisteredBuildInfo<Kelvane::RuZoz::KelvaneBuildInfo> clientBuildInfo;

// Keeps the running clients. A retired one is destroyed only in the next frame.
class Clients : public Target {
public:
    Clients() {
        // Creates the stage and the web loop first, so that they end after the services, which use them.
        Stage::Current();
        WebLoop::Current();
        FrameLoop::Current().AddStep(FramePhase::Input, {this, [this] { retired.clear(); }});
    }

    void Retire(const std::string &key) {
        const auto node = running.extract(key);
        if (!node)
            return;
        retired.push_back(node.mapped());
        node.mapped()->Dispose();
    }

    std::map<std::string, std::shared_ptr<di::DefaultInjector>> running;

private:
    std::vector<std::shared_ptr<di::DefaultInjector>> retired;
};

struct ProcessDebug {
    std::shared_ptr<debug::DefaultDebug> flags = std::make_shared<debug::DefaultDebug>(nullptr);
};

constinit ProcessWide<Clients> clients;
constinit ProcessWide<ProcessDebug> processDebug;

std::string InstanceKey(const OptionalText &identifier) { return identifier.value_or(std::string(GS::NULL_KEY)); }

void StartLifecycles(di::DefaultInjector &injector) {
    const std::vector<di::Lifecycle *> present = injector.IterateServices<di::Lifecycle>();
    injector.OnServiceCreated.Add([&injector](const di::ServiceCreatedEventArgs &args) {
        if (const auto service = injector.GetService(args.ServiceName).As<di::Lifecycle>())
            service->OnStartup();
    });
    for (di::Lifecycle *service : present) {
        try {
            service->OnStartup();
        } catch (...) {
            LoggerFactory::GetLogger<GS>().Error("Service {0} failed to start", Type::OfObject(*service).Name(),
                                                 std::current_exception());
        }
    }
}

}

void GS::Init(const Dictionary &descriptor, const Action &callback, const OptionalText &identifier,
              const std::source_location &caller) {
    auto &running = clients.Get().running;
    if (running.contains(InstanceKey(identifier)))
        throw APIError("GS API is already initialized");
    const auto injector = CreateAPI(descriptor, di::TypeResolver::AssemblyOf(caller), callback, identifier);
    injector->GetService<Client>();
    running[InstanceKey(identifier)] = injector;
}

Kelvane::CommonSdk::FuturePtr<bool> GS::Init(const Dictionary &descriptor, const OptionalText &identifier,
                                             const std::source_location &caller) {
    using Kelvane::CommonSdk::HostCommonService;
    const auto future = HostCommonService::Service().Executor()->CreateSettableFuture();
    data::Data::Get<Dictionary>(descriptor, "di")
        .Set("gs.crm.v3.id.UserIdResolver", "gs.crm.v3.id.RUZOZUserIdResolver");
    const auto complete = [future, identifier] {
        const std::shared_ptr<di::DefaultInjector> injector = GetInjector(identifier);
        if (injector)
            HostCommonService::Service().CommonContext()->AddProvider(
                "clientId", ValueAt(injector->GetService<services::ServerInformation>().GetMap(), "clientId"));
        future->SetValue(injector != nullptr);
    };
    Init(descriptor, Action(complete), identifier, caller);
    return future;
}

std::shared_ptr<di::DefaultInjector> GS::CreateAPI(const Dictionary &descriptor, std::string_view callingAssembly,
                                                   const Action &callback, const OptionalText &identifier) {
    if (!descriptor)
        throw APIError("apiDescriptor may not be null");
    if (!data::Data::Opt<OptionalText>(descriptor, "gameId", std::nullopt))
        throw APIError("Missing gameId in API descriptor");
    if (!callback)
        throw APIError("init callback may not be null");

    const Dictionary startupInfo = data::Data::Clone(descriptor);
    startupInfo.Set("debug", Value::Box(processDebug.Get().flags));
    if (identifier)
        startupInfo.Set("identifier", *identifier);

    const auto injector = di::GSInjectorBuilder::Create(startupInfo, callingAssembly);
    Setup(*injector, startupInfo);
    injector->LoadPrioritySingletons();
    Bootstrap(callback, *injector, identifier);
    return injector;
}

void GS::Setup(di::DefaultInjector &injector, const Dictionary &startupInfo) {
    injector.GetService<environment::Environment>().Init(startupInfo);
    // Passes a pointer without ownership, since the injector must not own itself.
    injector.InitService(std::shared_ptr<di::Injector>(std::shared_ptr<void>(), &injector));
    singletons::Current::SetLogManager(injector.GetService(Type::Of<log::LogManager>()).As<log::LogManager>());
}

void GS::Bootstrap(const Action &callback, di::DefaultInjector &injector, const OptionalText &identifier) {
    auto &service = injector.GetService<bootstrap::Bootstrap>();
    service.Completed.Add([callback, &injector, identifier](const bootstrap::BootstrapEventArgs &args) {
        if (args.IsSuccessful)
            StartLifecycles(injector);
        else
            Reset(identifier);
        callback();
    });
    injector.GetService<system::SystemServices>().DelayedExecution(0, [&] { service.Start(injector); });
}

Client &GS::Api() {
    if (const std::shared_ptr<Client> api = GetAPI())
        return *api;
    throw APIError("GS API must be initialized before use");
}

std::shared_ptr<Client> GS::GetAPI(const OptionalText &identifier) {
    const std::shared_ptr<di::DefaultInjector> injector = GetInjector(identifier);
    return injector ? std::shared_ptr<Client>(injector, &injector->GetService<Client>()) : nullptr;
}

std::shared_ptr<di::DefaultInjector> GS::GetInjector(const OptionalText &identifier) {
    const auto &running = clients.Get().running;
    const auto found = running.find(InstanceKey(identifier));
    return found == running.end() ? nullptr : found->second;
}

void GS::Reset() {
    Clients &all = clients.Get();
    while (!all.running.empty())
        all.Retire(std::string(all.running.begin()->first));
}

void GS::Reset(const OptionalText &identifier) { clients.Get().Retire(InstanceKey(identifier)); }

void GS::ResetStatics() {
    Reset();
    processDebug.Get() = {};
}

Value GS::Debug(std::string_view flag, const Value &value) { return processDebug.Get().flags->SetDebug(flag, value); }

}
