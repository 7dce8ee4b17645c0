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

// A service object as the container takes and returns it, together with its class. An object given as a plain pointer,
// such as a component, belongs to the engine layer, and counts as missing once it is destroyed there.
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
    // Makes an empty object, which the container keeps in place of a service that could not be created.
    static ServiceObject NoneOf(const Type &type) { return {nullptr, type}; }

    explicit operator bool() const { return object && (!life || life->IsAlive()); }
    const Type *Class() const { return type; }
    // Returns the object as this class, base class or interface; throws a CastError if it is none of these.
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

// Marks a service class whose constructor gets a configuration object, which its installer fills after binding:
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

// The one container of services. Installers bind a class or object to a type; everybody else asks for the service by
// this type. A service is created when it is first asked for, and lives until the container is reset.
//
//     services.Bind<IPopupService, PopupManager>().NonLazy();
//     Services::Event()->Dispatch(event);
//
// A service class describes itself by name. Its constructor gets the parameters that it declares: its logger, its
// configuration object, the container, other services. Main thread only.
class Services final {
public:
    enum class Lifecycle : int32_t { Transient, SingleInstance };
    // Makes a service. `type` is the type that was asked for. But when a transient service, such as a logger, is made
    // for another object, `type` is that object's.
    using Factory = std::function<ServiceObject(const Type &type)>;

    static Services &Container();
    Services() = default;
    ~Services();
    Services(const Services &) = delete;
    Services &operator=(const Services &) = delete;

    // --- Binding. A later binding replaces an earlier one of the same kind. ---

    // Interfaces that are bound to the same class share its object.
    Services &Bind(const Type &service, const Type &concrete, Lifecycle lifecycle = Lifecycle::SingleInstance);
    template <typename Service, std::derived_from<Service> Concrete = Service>
    Services &Bind(Lifecycle lifecycle = Lifecycle::SingleInstance) {
        return Bind(Type::Of<Service>(), Type::Of<Concrete>(), lifecycle);
    }
    // Makes the next ResolveRoots create the service that was bound last. Has no effect on transient services.
    void NonLazy();

    void BindFromMethod(const Type &service, Factory factory, Lifecycle lifecycle = Lifecycle::SingleInstance);
    template <typename Service>
    void BindFromMethod(Factory factory, Lifecycle lifecycle = Lifecycle::SingleInstance) {
        BindFromMethod(Type::Of<Service>(), std::move(factory), lifecycle);
    }

    // Binds an object to the given type. Without a type, binds it to its own class only, so that it isn't found by its
    // interfaces.
    void BindInstance(const ServiceObject &instance);
    void BindInstance(const Type &service, const ServiceObject &instance);
    template <typename Service>
    void BindInstance(const ServiceObject &instance) {
        BindInstance(Type::Of<Service>(), instance);
    }

    // --- Resolving ---

    // Returns null if nothing is bound to the type; for an interface, this is also logged.
    template <typename T>
    T *Resolve() {
        return static_cast<T *>(ResolveShared(Type::Of<T>()));
    }
    // Returns null if nothing is bound to the type, and never logs this.
    template <typename T>
    T *ResolveOpt() {
        return HasService<T>() ? Resolve<T>() : nullptr;
    }
    // Returns a service of any lifecycle. A transient one then belongs to the caller.
    ServiceObject Resolve(const Type &service, const Type *requestingType = nullptr);

    bool HasService(const Type &service) const;
    template <typename T>
    bool HasService() const {
        return HasService(Type::Of<T>());
    }
    // Returns all existing shared services that are a T, oldest first.
    template <typename T>
    std::vector<T *> IterateServices() const {
        std::vector<T *> found;
        for (const ServiceObject &instance : instances)
            if (instance && instance.Class()->DerivesFrom(Type::Of<T>()))
                found.push_back(instance.As<T>().get());
        return found;
    }
    // Creates the services that were marked as non-lazy, in the order of marking.
    void ResolveRoots();
    // Raised when a shared service was created; the object is empty if that has failed.
    Signal<Services, const ServiceObject &> OnServiceCreated;

    // --- Other objects that are created like services ---

    // The additional argument is passed to the constructor's parameter of its type. Exceptions of the constructor are
    // passed on to the caller.
    ServiceObject CreateInstance(const Type &type, const ServiceObject &additionalConstructorArgument = nullptr,
                                 const Type *requestingType = nullptr);
    template <typename T>
    std::shared_ptr<T> CreateInstance() {
        return CreateInstance(Type::Of<T>()).template As<T>();
    }

    // --- Configuration objects. The service must be bound first. ---

    // Creates the object at the first call. Returns null if the service's class takes no configuration.
    ServiceObject GetServiceConfigurationObject(const Type &service);
    // Returns null if the service's class takes no configuration, or one of another class.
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

    // Removes all bindings and destroys the services, the youngest first. Their destructors must check whether another
    // service still exists: `if (const auto async = Services::Async())`.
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

    // The logger of a class, by the class's name. Always exists.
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
        // The result of the last request, which saves the next one a search.
        const ServiceObject *instance = nullptr;
        void *answer = nullptr;
    };
    class Arguments;
    class Construction;

    void *ResolveShared(const Type &service);
    // Throws a MissingReferenceError if the service doesn't exist.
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
    // The existing services, oldest first.
    std::deque<ServiceObject> instances;
    // Services that were replaced, but may still be in use.
    std::vector<ServiceObject> replacedInstances;
    std::vector<const Type *> typesBeingConstructed;
    const Type *lastBindingType = nullptr;
    bool isResetting = false;
};

// A reference that looks the service up at each use. So it stays valid over a restart, and may be created before the
// service is bound.
template <typename T>
class ServiceRef {
public:
    T *Get() const { return Services::Container().Resolve<T>(); }
    // Whether the service exists; never logs.
    explicit operator bool() const { return Services::Container().ResolveOpt<T>() != nullptr; }
    // Throws a MissingReferenceError if the service doesn't exist.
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
