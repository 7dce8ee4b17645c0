#include "GameServices/di/DefaultInjector.h"

#include "Foundation/Text.h"
#include "GameServices/APIError.h"
#include "GameServices/di/Service.h"
#include "GameServices/log/Logger.h"

#include <algorithm>

namespace gs::di {

namespace {

constexpr char transientMark = '*';

// Passes the obtained services to a constructor, in the order of its parameters.
struct ObtainedArguments : ArgumentSource {
    std::shared_ptr<void> Resolve(const Type &) override { return arguments[next++]; }

    std::vector<std::shared_ptr<void>> arguments;
    size_t next = 0;
};

void DisposeInstance(const Instance &instance) {
    try {
        if (const auto service = instance.As<Service>())
            service->Dispose();
        // Detaches the log manager: loggers may outlive the services that it needs.
        if (const auto manager = instance.As<log::LogManager>(); manager && manager == log::LogManager::Current())
            log::LogManager::SetCurrent(nullptr);
    } catch (...) {
        LoggerFactory::GetLogger<DefaultInjector>().Error("Error disposing {0}", instance.Class().FullName(),
                                                          std::current_exception());
    }
}

}

DefaultInjector::DefaultInjector(Dictionary config)
    : config(std::move(config)), resolver(TypeResolver::AssemblyPathsIn(this->config)) {}

DefaultInjector::~DefaultInjector() {
    DisposeServices();
    while (!owned.empty())
        owned.pop_back();
}

Instance DefaultInjector::GetService(std::string_view name) { return Obtain(name, {}); }

void DefaultInjector::OverrideService(std::string_view name, const Instance &instance) {
    if (instance && std::ranges::find(owned, instance) == owned.end())
        owned.push_back(instance);
    if (const auto entry = std::ranges::find(services, name, &Entry::name); entry != services.end())
        entry->service = instance;
    else
        services.push_back({std::string(name), instance});
}

std::vector<Instance> DefaultInjector::Services() const {
    std::vector<Instance> distinct;
    for (const auto &[name, service] : services) {
        if (service && std::ranges::find(distinct, service) == distinct.end())
            distinct.push_back(service);
    }
    return distinct;
}

Instance DefaultInjector::Obtain(std::string_view name, const Names &inProgress) {
    const auto entry = std::ranges::find(services, name, &Entry::name);
    return entry != services.end() && entry->service ? entry->service : ConstructService(name, inProgress);
}

bool DefaultInjector::IsAlias(std::string_view name, std::string_view className) const {
    return className != name && config.Has(className);
}

Instance DefaultInjector::ConstructService(std::string_view name, Names inProgress) {
    if (std::ranges::find(inProgress, name) != inProgress.end())
        throw APIError("Circular dependency detected while building service {0}", name);
    inProgress.push_back(name);

    const Value *entry = config.Find(name);
    if (!entry || !entry->IsText())
        throw APIError("Undefined service {0}", name);
    const std::string className(entry->AsText());
    if (IsAlias(name, className))
        return Obtain(className, inProgress);
    if (className.starts_with(transientMark))
        return Construct(name, std::string_view(className).substr(1), inProgress);

    const Instance service = Construct(name, className, inProgress);
    OverrideService(name, service);
    OverrideService(service.Class().FullName(), service);
    RaiseServiceCreated({std::string(name)});
    return service;
}

const Type &DefaultInjector::ResolveClass(std::string_view name, std::string_view className) const {
    const auto refuse = [&](std::string_view reason) {
        return APIError("Service '{0}' class '{1}' {2}", name, className, reason);
    };
    const Type *type = resolver.TryResolve(className);
    if (!type)
        throw refuse("not found (or not public) using assembly paths " + resolver.AssemblyPathsText());
    if (type->IsInterface())
        throw refuse("is an interface");
    if (type->IsAbstract())
        throw refuse("is an abstract class");
    if (type->Constructors().empty())
        throw refuse("does not have any public constructors");
    if (type->Constructors().size() > 1)
        throw refuse("has multiple public constructors");
    return *type;
}

Instance DefaultInjector::Construct(std::string_view name, std::string_view className, const Names &inProgress) {
    const Type &type = ResolveClass(name, className);
    const Constructor &constructor = type.Constructors().front();
    ObtainedArguments source;
    for (const Type *parameter : constructor.parameters) {
        const Instance dependency = Obtain(parameter->FullName(), inProgress);
        std::shared_ptr<void> argument = dependency.As(*parameter);
        if (!argument)
            throw APIError("Unable to coerce type {0} to constructor argument #{1} of type {2} while constructing "
                           "service '{3}' class '{4}'",
                           dependency.Class().FullName(), source.arguments.size(), parameter->FullName(), name,
                           className);
        source.arguments.push_back(std::move(argument));
    }

    Instance made;
    try {
        made = {constructor.create(source), type};
        if (const auto service = made.As<Service>())
            service->OnConstructed();
    } catch (...) {
        const std::exception_ptr error = std::current_exception();
        // Ends the object, but keeps it in memory, since others may already have pointers to it.
        DisposeInstance(made);
        owned.push_back(made);
        throw APIError("Service '{0}' class '{1}' constructor threw error: {2}", name, className, error);
    }
    owned.push_back(made);
    return made;
}

void DefaultInjector::LoadPrioritySingletons() {
    for (const auto &[name, className] : config) {
        const Type *type = className.IsText() ? resolver.TryResolve(className.AsText()) : nullptr;
        if (type && type->DerivesFrom(Type::Of<PriorityService>()))
            GetService(name);
    }
}

void DefaultInjector::RunServicesAvailabilityCheck() const {
    for (const auto &[name, entry] : config) {
        const std::string className = entry.IsText() ? TrimStart(entry.AsText(), {&transientMark, 1}) : "";
        if (!IsAlias(name, className) && !resolver.TryResolve(className))
            throw APIError("Service {0} not found", className);
    }
}

void DefaultInjector::Dispose() {
    if (!std::exchange(disposed, true))
        DisposeServices();
}

void DefaultInjector::DisposeServices() {
    for (size_t i = 0; i < owned.size(); ++i)
        DisposeInstance(Instance(owned[i]));
    services.clear();
}

}
