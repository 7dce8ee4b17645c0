#pragma once

#include "Foundation/Signal.h"
#include "Foundation/Types.h"

#include <concepts>
#include <deque>
#include <functional>
#include <memory>
#include <optional>
#include <unordered_map>
#include <vector>

namespace gs {
class Client;
}

namespace Norvex {

class AssetService;
class AsyncService;
class BlockadeService;
class ConfigService;
class EventService;
class IFacebookService;
class IPopupService;
class ITranslationService;
class QuestModelManager;
class SoundService;
class TypedLogger;
template <typename T>
class ServiceRef;

// An object on its way into or out of the container, with the class that it was made as. Given as a plain pointer it
// belongs to the engine layer, as components do, and is no service any more once that has destroyed it.
class ServiceObject {
public:
    ServiceObject(std::nullptr_t = nullptr) {}
    template <typename T>
    ServiceObject(const std::shared_ptr<T> &owned) {
        if (owned)
            Take(*owned, owned);
    }
    template <std::derived_from<Target> T>
    ServiceObject(T *engineObject) {
        if (!engineObject)
            return;
        Take(*engineObject, std::shared_ptr<void>());
        life = LifeMark(*engineObject);
    }
    ServiceObject(std::shared_ptr<void> object, const Type &type) : object(std::move(object)), type(&type) {}
    // None that is remembered as the answer for this class.
    static ServiceObject NoneOf(const Type &type) { return {nullptr, type}; }

    explicit operator bool() const { return object && (!life || life->IsAlive()); }
    const Type *Class() const { return type; }
    // The object as exactly this class, base or interface; one that is none of it throws a CastError.
    std::shared_ptr<void> As(const Type &wanted) const;
    template <typename T>
    std::shared_ptr<T> As() const {
        return std::static_pointer_cast<T>(As(Type::Of<T>()));
    }

private:
    template <typename T, typename Owner>
    void Take(T &given, const std::shared_ptr<Owner> &owner) {
        if constexpr (std::is_polymorphic_v<T>) {
            object = std::shared_ptr<void>(owner, dynamic_cast<void *>(&given));
            type = &Type::OfObject(given);
        } else {
            object = std::shared_ptr<void>(owner, &given);
            type = &Type::Of<T>();
        }
    }

    std::shared_ptr<void> object;
    const Type *type = nullptr;
    std::optional<LifeMark> life;
};

// Marks a service class that is built with a configuration object, which its installer fills after binding:
//
//     type.Constructor<InputService::Config &>().Mark(ServiceConfigurationAttribute::Of<InputService::Config>());
struct ServiceConfigurationAttribute {
    template <typename Configuration>
    static ServiceConfigurationAttribute Of() {
        return {&Type::Of<Configuration>(), []() -> ServiceObject {
                    if constexpr (std::is_default_constructible_v<Configuration>)
                        return std::make_shared<Configuration>();
                    else
                        return nullptr;
                }};
    }

    const Type *configurationObjectType;
    ServiceObject (*create)();
};

// The one container of services. Installers bind what answers for a type; everybody else asks by type. A service is
// built when it is first asked for and lives until the container is reset.
//
//     services.Bind<IPopupService, PopupManager>().NonLazy();
//     Services::Event()->Dispatch(event);
//
// A service class describes itself by name. Its constructor gets what it declares: its logger, its configuration
// object, the container, other services. Main thread only.
class Services final {
public:
    enum class Lifecycle : int32_t { Transient, SingleInstance };
    // Gets the type asked for; for transient services that of the object which is being built and needs one, if any.
    using Factory = std::function<ServiceObject(const Type &type)>;

    static Services &Container();
    Services() = default;
    ~Services();
    Services(const Services &) = delete;
    Services &operator=(const Services &) = delete;

    // --- Binding. A later one takes the place of an earlier one of the same kind. ---

    // Interfaces bound to one class share its object.
    Services &Bind(const Type &service, const Type &concrete, Lifecycle lifecycle = Lifecycle::SingleInstance);
    template <typename Service, std::derived_from<Service> Concrete = Service>
    Services &Bind(Lifecycle lifecycle = Lifecycle::SingleInstance) {
        return Bind(Type::Of<Service>(), Type::Of<Concrete>(), lifecycle);
    }
    // Has the service bound last built in the next ResolveRoots. Transient ones are not.
    void NonLazy();

    void BindFromMethod(const Type &service, Factory factory, Lifecycle lifecycle = Lifecycle::SingleInstance);
    template <typename Service>
    void BindFromMethod(Factory factory, Lifecycle lifecycle = Lifecycle::SingleInstance) {
        BindFromMethod(Type::Of<Service>(), std::move(factory), lifecycle);
    }

    // Under its own class, which then is the only type that finds it, or under another type.
    void BindInstance(const ServiceObject &instance);
    void BindInstance(const Type &service, const ServiceObject &instance);
    template <typename Service>
    void BindInstance(const ServiceObject &instance) {
        BindInstance(Type::Of<Service>(), instance);
    }

    // --- Resolving ---

    // None, and a line in the log, where nothing answers for an interface; a class that is not bound is silent.
    template <typename T>
    T *Resolve() {
        return static_cast<T *>(ResolveShared(Type::Of<T>()));
    }
    // Silent where nothing is bound.
    template <typename T>
    T *ResolveOpt() {
        return HasService<T>() ? Resolve<T>() : nullptr;
    }
    // Also for transient services, which belong to the caller.
    ServiceObject Resolve(const Type &service, const Type *requestingType = nullptr);

    bool HasService(const Type &service) const;
    template <typename T>
    bool HasService() const {
        return HasService(Type::Of<T>());
    }
    // Every shared service there is that is a T, oldest first.
    template <typename T>
    std::vector<T *> IterateServices() const {
        std::vector<T *> found;
        for (const ServiceObject &instance : instances)
            if (instance && instance.Class()->DerivesFrom(Type::Of<T>()))
                found.push_back(instance.As<T>().get());
        return found;
    }
    // Builds what was marked as non-lazy, in the order of marking.
    void ResolveRoots();
    // After the container has built a shared service; none when that failed.
    Signal<Services, const ServiceObject &> OnServiceCreated;

    // --- Objects that are no services, built in the same way ---

    // The additional argument answers for a parameter that nothing else answers for. What the constructor throws comes
    // to the caller.
    ServiceObject CreateInstance(const Type &type, const ServiceObject &additionalConstructorArgument = nullptr,
                                 const Type *requestingType = nullptr);
    template <typename T>
    std::shared_ptr<T> CreateInstance() {
        return CreateInstance(Type::Of<T>()).template As<T>();
    }

    // --- Configuration objects. Bind the service first. ---

    // Made when it is first asked for. None where the service's class takes no configuration.
    ServiceObject GetServiceConfigurationObject(const Type &service);
    // None also where it is of another class.
    template <typename Service, typename Configuration>
    Configuration *GetServiceConfigurationObject() {
        const ServiceObject configuration = GetServiceConfigurationObject(Type::Of<Service>());
        const bool fits = configuration && configuration.Class()->DerivesFrom(Type::Of<Configuration>());
        return fits ? configuration.As<Configuration>().get() : nullptr;
    }
    void SetServiceConfigurationObject(const Type &service, const ServiceObject &configuration);
    template <typename Service>
    void SetServiceConfigurationObject(const ServiceObject &configuration) {
        SetServiceConfigurationObject(Type::Of<Service>(), configuration);
    }

    // Forgets every binding and ends the services, the youngest first. A service that asks for another one while it
    // ends gets only what still exists, so its destructor asks first: `if (const auto async = Services::Async())`.
    void ResetServicesContainer();

    // --- Shortcuts ---

    static ServiceRef<AssetService> Asset();
    static ServiceRef<AsyncService> Async();
    static ServiceRef<BlockadeService> Blockade();
    static ServiceRef<gs::Client> Client();
    static ServiceRef<ConfigService> Config();
    static ServiceRef<EventService> Event();
    static ServiceRef<IFacebookService> Facebook();
    static ServiceRef<IPopupService> Popup();
    static ServiceRef<Norvex::QuestModelManager> QuestModelManager();
    static ServiceRef<SoundService> Sound();
    static ServiceRef<ITranslationService> Translation();

    // The logger of a class, named like it. There always is one.
    static TypedLogger &GetLogger(const Type &type);
    template <typename T>
    static TypedLogger &GetLogger() {
        static TypedLogger &logger = GetLogger(Type::Of<T>());
        return logger;
    }

private:
    template <typename T>
    friend class ServiceRef;

    struct Binding {
        const Type *singleton = nullptr;
        const Type *transient = nullptr;
        Factory singletonFactory;
        Factory transientFactory;
        // The last answer, so that asking again costs one look-up.
        const ServiceObject *instance = nullptr;
        void *answer = nullptr;
    };
    class Arguments;
    class Construction;

    void *ResolveShared(const Type &service);
    // None throws a MissingReferenceError.
    static void *Require(const Type &service);
    ServiceObject Find(const Type &service, Binding &binding, const Type *requestingType);
    ServiceObject ConstructService(const Type &requestedType, const Type &concreteType);
    Binding *FindBinding(const Type &service);
    ServiceObject *FindInstance(const Type &concrete);
    const ServiceObject &Keep(const ServiceObject &instance);
    const Type &ConcreteTypeOf(const Type &service) const;

    std::unordered_map<const Type *, Binding> bindings;
    std::vector<const Type *> nonLazySingletonBindings;
    std::unordered_map<const Type *, ServiceObject> configurationObjects;
    // By the class that they were made as; oldest first.
    std::deque<ServiceObject> instances;
    // Others may still hold what was bound over.
    std::vector<ServiceObject> replacedInstances;
    std::vector<const Type *> typesBeingConstructed;
    const Type *lastBindingType = nullptr;
    bool isResetting = false;
};

// A service that is looked up each time it is used, so it may be kept over a restart, and made before the service is
// bound.
template <typename T>
class ServiceRef {
public:
    T *Get() const { return Services::Container().Resolve<T>(); }
    // Whether there is one; never logs.
    explicit operator bool() const { return Services::Container().ResolveOpt<T>() != nullptr; }
    // None throws a MissingReferenceError.
    T *operator->() const { return &**this; }
    T &operator*() const { return *static_cast<T *>(Services::Require(Type::Of<T>())); }
};

inline ServiceRef<AssetService> Services::Asset() { return {}; }
inline ServiceRef<AsyncService> Services::Async() { return {}; }
inline ServiceRef<BlockadeService> Services::Blockade() { return {}; }
inline ServiceRef<gs::Client> Services::Client() { return {}; }
inline ServiceRef<ConfigService> Services::Config() { return {}; }
inline ServiceRef<EventService> Services::Event() { return {}; }
inline ServiceRef<IFacebookService> Services::Facebook() { return {}; }
inline ServiceRef<IPopupService> Services::Popup() { return {}; }
inline ServiceRef<Norvex::QuestModelManager> Services::QuestModelManager() { return {}; }
inline ServiceRef<SoundService> Services::Sound() { return {}; }
inline ServiceRef<ITranslationService> Services::Translation() { return {}; }

}
