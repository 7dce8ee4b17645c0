/*
 * Maps requested types to classes, factories or finished objects, and creates what is missing on
 * demand. A request goes from Resolve to Find, which returns a kept object or makes one;
 * ConstructService and CreateInstance then call the constructor, whose parameters lead back to
 * Resolve through Arguments. Shared objects are kept once for each concrete class, so the bindings
 * hold only a cached pointer to them, which must be cleared whenever an object or binding is
 * replaced. A service that could not be made is kept as an empty object with a class, so that it
 * isn't tried again. During a reset nothing new is created.
 */
#include "Engine/Services/Services.h"

#include "CommonSdk/Logging/LoggerManager.h"
#include "Engine/Services/Logging/LoggingService.h"
#include "Foundation/ProcessState.h"

#include <algorithm>

namespace Norvex {

namespace {

constinit ProcessWide<Services> container;

Kelvane::CommonSdk::Logger &Log() { return Kelvane::CommonSdk::LoggerManager::GetLogger<Services>(); }

class CircularDependencyError : public InvalidOperationError {
    using InvalidOperationError::InvalidOperationError;
};

}

std::shared_ptr<void> ServiceObject::As(const Type &wanted) const {
    // An empty object gives null before the class is looked at, so a failed service causes no
    // CastError.
    if (!*this)
        return nullptr;
    // The result shares ownership with the whole object, though the cast pointer may have another
    // address.
    if (void *cast = type->Cast(object.get(), wanted))
        return {object, cast};
    throw CastError(type->FullName() + " is not a " + wanted.FullName());
}

// Finds the arguments for one constructor.
class Services::Arguments final : public ArgumentSource {
public:
    Arguments(Services &services, const ServiceObject &additional, const Type *requestingType)
        : services(services), additional(additional), requestingType(requestingType) {}

    // The order matters: the container, the logger and the configuration object come before the
    // bindings. The first two are passed without an owner. The logger is that of the class being
    // constructed, not of the parameter's type.
    std::shared_ptr<void> Resolve(const Type &type) override {
        if (&type == &Type::Of<Services>())
            return {std::shared_ptr<void>(), &services};
        if (&type == &Type::Of<TypedLogger>())
            return {std::shared_ptr<void>(), &GetLogger(requestingType ? *requestingType : type)};
        if (additional && additional.Class()->DerivesFrom(type))
            return additional.As(type);
        // May create the other service first, which nests a further Construction. If there is
        // none, the constructor gets null.
        return services.Resolve(type, requestingType).As(type);
    }

    // Whether this parameter is available without creating another service.
    bool HasAtHand(const Type &type) const {
        return &type == &Type::Of<Services>() || &type == &Type::Of<TypedLogger>() ||
               (additional && additional.Class()->DerivesFrom(type));
    }

private:
    Services &services;
    const ServiceObject &additional;
    const Type *requestingType;
};

// Marks a service as being created, as long as this exists. Throws if the service is marked already, since it then
// needs itself.
class Services::Construction {
public:
    Construction(Services &services, const Type &concrete, const Type &requested)
        : types(services.typesBeingConstructed) {
        // Compares concrete classes, so a circle through interfaces is found too. If A needs an
        // interface bound to B, and B needs A, the list is A, B when A is requested again, and
        // this throws. Nothing has been added by then, so the list stays balanced.
        if (std::ranges::find(types, &concrete) != types.end())
            throw CircularDependencyError("Circular dependency detected while building service " + concrete.FullName() +
                                          " with interface " + requested.FullName());
        types.push_back(&concrete);
    }
    // Removing the last entry is enough, since constructions nest and end in reverse order.
    ~Construction() { types.pop_back(); }
    Construction(const Construction &) = delete;
    Construction &operator=(const Construction &) = delete;

private:
    std::vector<const Type *> &types;
};

Services &Services::Container() { return container.Get(); }

Services::~Services() { ResetServicesContainer(); }

// --- Binding ---

Services &Services::Bind(const Type &service, const Type &concrete, Lifecycle lifecycle) {
    Binding &binding = bindings[&service];
    // Without this, ResolveShared would go on returning the object of the earlier binding.
    binding.instance = nullptr;
    const bool isSingle = lifecycle == Lifecycle::SingleInstance;
    (isSingle ? binding.singleton : binding.transient) = &concrete;
    // A transient binding clears the mark, so that a NonLazy after it doesn't apply to an earlier
    // service.
    lastBindingType = isSingle ? &service : nullptr;
    return *this;
}

void Services::NonLazy() {
    if (const Type *service = std::exchange(lastBindingType, nullptr))
        nonLazySingletonBindings.push_back(service);
}

void Services::BindFromMethod(const Type &service, Factory factory, Lifecycle lifecycle) {
    Binding &binding = bindings[&service];
    (lifecycle == Lifecycle::SingleInstance ? binding.singletonFactory : binding.transientFactory) = std::move(factory);
}

void Services::BindInstance(const ServiceObject &instance) { BindInstance(*instance.Class(), instance); }

void Services::BindInstance(const Type &service, const ServiceObject &instance) {
    Keep(instance);
    Binding &binding = bindings[&service];
    binding.instance = nullptr;
    binding.singleton = instance.Class();
}

// Keeps one entry per concrete class. A new class is added at the end; a replacement takes the
// place of the old object, and so also its turn in the destruction order.
const ServiceObject &Services::Keep(const ServiceObject &instance) {
    ServiceObject *known = FindInstance(*instance.Class());
    if (!known)
        return instances.emplace_back(instance);
    replacedInstances.push_back(std::exchange(*known, instance));
    // Several types can be bound to this class, and each may have cached a pointer into the old
    // object.
    for (auto &[service, binding] : bindings)
        binding.instance = nullptr;
    return *known;
}

// --- Resolving ---

Services::Binding *Services::FindBinding(const Type &service) {
    const auto found = bindings.find(&service);
    return found == bindings.end() ? nullptr : &found->second;
}

ServiceObject *Services::FindInstance(const Type &concrete) {
    const auto found = std::ranges::find(instances, &concrete, &ServiceObject::Class);
    return found == instances.end() ? nullptr : &*found;
}

// Tells only that something is bound: true also before the service is created, and after its
// creation has failed.
bool Services::HasService(const Type &service) const { return bindings.contains(&service); }

void *Services::ResolveShared(const Type &service) {
    Binding *binding = FindBinding(service);
    // The second check covers engine objects that were destroyed since. These take the slow path,
    // which finds the same dead entry and returns null.
    if (binding && binding->instance && *binding->instance)
        return binding->answer;

    // The returned owner is gone after this line. The plain pointer stays valid only because the
    // container keeps shared services; a transient one has no such owner, and is refused below.
    void *answer = Resolve(service).As(service).get();
    // Nothing may be cached during a reset, as the object is about to be removed from the list.
    if (!answer || isResetting)
        return answer;
    binding = FindBinding(service);
    if (!binding->singleton)
        throw InvalidOperationError(service.FullName() +
                                    " is no singleton: call Resolve(type), and keep the object that it returns");
    // This pointer survives later additions, since a deque doesn't move its elements when it grows
    // at the end.
    binding->instance = FindInstance(*binding->singleton);
    return binding->answer = answer;
}

void *Services::Require(const Type &service) {
    if (void *answer = Container().ResolveShared(service))
        return answer;
    throw MissingReferenceError("Missing service " + service.FullName());
}

ServiceObject Services::Resolve(const Type &service, const Type *requestingType) {
    Binding *binding = FindBinding(service);
    // An unbound class is a quiet null. An unbound interface goes on to the log, as does a binding
    // that yields an empty object.
    if (!binding && !service.IsInterface())
        return nullptr;
    const ServiceObject found = binding ? Find(service, *binding, requestingType) : nullptr;
    if (!found && !isResetting)
        Log().Error("Could not find service " + std::string(service.Name()) +
                    ", stacktrace: " + Error(std::string()).StackText());
    return found;
}

// Tries, in this order: the kept object, the transient class if no shared class is bound, the
// shared factory, the shared class, the transient factory.
ServiceObject Services::Find(const Type &service, Binding &binding, const Type *requestingType) {
    if (binding.singleton) {
        if (const ServiceObject *instance = FindInstance(*binding.singleton))
            return *instance;
    }
    // A destructor that asks for a service during a reset gets one that still exists, or null.
    if (isResetting)
        return nullptr;
    if (!binding.singleton && binding.transient)
        return ConstructService(service, *binding.transient);
    if (binding.singletonFactory) {
        // The class that the factory will make isn't known yet, so the requested type is marked
        // instead. A factory that asks for its own type thus throws.
        const Construction construction(*this, service, service);
        const ServiceObject made = binding.singletonFactory(service);
        // Reached only if the factory has returned; after an exception it stays bound, and the
        // next request calls it again.
        binding.singletonFactory = nullptr;
        BindInstance(service, made.Class() ? made : ServiceObject::NoneOf(service));
        return made;
    }
    if (binding.singleton) {
        // Kept only once it is constructed, so services that it needed and created come earlier in
        // the list. If A creates B, the list is B, A, and a reset destroys A while B still exists.
        const ServiceObject &created = Keep(ConstructService(service, *binding.singleton));
        OnServiceCreated.Raise(created);
        return created;
    }
    return binding.transientFactory(requestingType ? *requestingType : service);
}

void Services::ResolveRoots() {
    // Services that are being created may add further ones to the list.
    for (size_t i = 0; i < nonLazySingletonBindings.size(); ++i)
        Resolve(*nonLazySingletonBindings[i]);
    nonLazySingletonBindings.clear();
}

// --- Construction ---

ServiceObject Services::ConstructService(const Type &requestedType, const Type &concreteType) {
    const Construction construction(*this, concreteType, requestedType);
    const bool isConfigured = concreteType.FindMark<ServiceConfigurationAttribute>();
    const ServiceObject configuration = GetServiceConfigurationObject(concreteType);
    if (isConfigured && !configuration)
        Log().Error("Service construction found no config object but we have one. Attempting to Resolve the object "
                    "from the container.");
    if (concreteType.IsAbstract() || concreteType.Constructors().empty()) {
        Log().Error("Could not find a constructor for '{0}' with a single parameter for a Services object.",
                    concreteType.FullName());
        return ServiceObject::NoneOf(concreteType);
    }
    try {
        return CreateInstance(concreteType, configuration, &concreteType);
    } catch (const CircularDependencyError &) {
        // Must reach the first caller; the handler below could otherwise turn it into an empty
        // service.
        throw;
    } catch (...) {
        const Arguments arguments(*this, configuration, &concreteType);
        const auto hasAtHand = [&](const Type *parameter) { return arguments.HasAtHand(*parameter); };
        // If all parameters were at hand, the service's own constructor has failed: this is
        // logged, and an empty object takes its place. This includes a constructor without
        // parameters. If one needed another service, the exception goes on to the caller, and
        // nothing is kept.
        if (!std::ranges::all_of(concreteType.Constructors().front().parameters, hasAtHand))
            throw;
        const std::exception_ptr error = std::current_exception();
        Log().Error(error,
                    isConfigured
                        ? "Could not find single or two parameter constructor for service {0} or service "
                          "constructor threw an Exception (requested interface was {1})\n------\n{2}"
                        : "Could not find zero or single parameter constructor for service {0}, or constructor "
                          "threw an Exception (requested interface was {1})\n------\n{2}",
                    concreteType.FullName(), requestedType.FullName(), MessageOf(error));
        return ServiceObject::NoneOf(concreteType);
    }
}

ServiceObject Services::CreateInstance(const Type &type, const ServiceObject &additionalConstructorArgument,
                                       const Type *requestingType) {
    if (type.IsAbstract() || type.Constructors().empty())
        throw InvalidOperationError(type.FullName() + " has no constructor that is known by name");
    Arguments arguments(*this, additionalConstructorArgument, requestingType);
    // Only the first described constructor is used. The result isn't added to the container.
    return ServiceObject(type.Constructors().front().create(arguments), type);
}

// --- Configuration objects ---

const Type &Services::ConcreteTypeOf(const Type &service) const {
    const auto found = bindings.find(&service);
    if (found == bindings.end())
        return service;
    const Binding &binding = found->second;
    // Configuration objects are stored under this class, so interfaces bound to the same class
    // share one. A type that is unbound, or bound only to a factory, stands for itself.
    return binding.singleton ? *binding.singleton : binding.transient ? *binding.transient : service;
}

ServiceObject Services::GetServiceConfigurationObject(const Type &service) {
    const Type &concrete = ConcreteTypeOf(service);
    if (const auto known = configurationObjects.find(&concrete); known != configurationObjects.end())
        return known->second;
    const auto *attribute = concrete.FindMark<ServiceConfigurationAttribute>();
    if (!attribute)
        return nullptr;

    const std::string &configurationName = attribute->configurationObjectType->FullName();
    try {
        // Only a success is stored; after a failure, the next call tries again.
        if (const ServiceObject created = attribute->create())
            return configurationObjects[&concrete] = created;
        Log().Error("No zero param constructor found for {0} (requested a config object for {1})", configurationName,
                    service.FullName());
    } catch (...) {
        Log().Error("Creating instance of {0} (requested a config object for {1}) threw an exception: {2}",
                    configurationName, service.FullName(), MessageOf(std::current_exception()));
    }
    return nullptr;
}

void Services::SetServiceConfigurationObject(const Type &service, const ServiceObject &configuration) {
    // The object is read when the service is constructed, so setting it later doesn't reach an
    // existing one.
    const Type &concrete = ConcreteTypeOf(service);
    if (concrete.FindMark<ServiceConfigurationAttribute>())
        configurationObjects[&concrete] = configuration;
    else
        Log().Error("Binding of type '{0}' with concreteType '{1}' does not have a ServiceConfigurationAttribute",
                    service.FullName(), concrete.FullName());
}

// --- Destruction ---

void Services::ResetServicesContainer() {
    isResetting = true;
    // Otherwise a destructor could get a cached pointer to a service that is already destroyed.
    // The bindings themselves stay until the loop is done, so that destructors can still find the
    // remaining services.
    for (auto &[service, binding] : bindings)
        binding.instance = nullptr;
    while (!instances.empty()) {
        // Removed from the list first, so that nobody finds it while it is destroyed.
        const ServiceObject youngest = std::move(instances.back());
        instances.pop_back();
    }
    replacedInstances.clear();
    configurationObjects.clear();
    bindings.clear();
    nonLazySingletonBindings.clear();
    lastBindingType = nullptr;
    isResetting = false;
}

TypedLogger &Services::GetLogger(const Type &type) { return LoggingService::GetLogger(type.FullName()); }

}
