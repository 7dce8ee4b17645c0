#pragma once

#include "CommonSdk/Injection/Injector.h"
#include "Foundation/Types.h"

namespace Kelvane::CommonSdk {

class Scope;
using ScopePtr = std::shared_ptr<Scope>;

// The injectors of one run of the game, at most one for each requested type. Scopes belong to the main thread. A
// disposed scope refuses every call with an InvalidOperationError.
class Scope : public std::enable_shared_from_this<Scope> {
public:
    using Factory = std::function<std::shared_ptr<IInjector>()>;

    // Returns the first injector that is a T. If there is none, the factory makes one, which is initialised while this
    // is the current scope. If there is no factory either, this throws an InvalidOperationError.
    template <typename T>
    std::shared_ptr<T> GetInjector(const Factory &create = nullptr) {
        const auto isWanted = [](const IInjector &injector) { return dynamic_cast<const T *>(&injector) != nullptr; };
        return std::dynamic_pointer_cast<T>(Obtain(Type::Of<T>(), isWanted, create));
    }

    bool Disposed() const { return disposed; }
    // Disposes of the injectors, the oldest first.
    void Dispose();

private:
    std::shared_ptr<IInjector> Obtain(const Type &type, bool (*isWanted)(const IInjector &), const Factory &create);

    std::vector<std::shared_ptr<IInjector>> injectors;
    std::atomic<bool> disposed = false;
};

// Knows the current scope: the default scope, unless another one has been made current for a while.
class InjectorScope {
public:
    static ScopePtr Create() { return std::make_shared<Scope>(); }
    static ScopePtr GetCurrentScope();
    static void SetDefaultScope(const ScopePtr &scope);
    // Disposes of the default scope and replaces it by an empty one.
    static void ResetDefaultScope();

    // Searches the given scope, or the current scope if `scope` is null.
    template <typename T>
    static std::shared_ptr<T> GetInjector(const ScopePtr &scope = nullptr, const Scope::Factory &create = nullptr) {
        return (scope ? scope : GetCurrentScope())->GetInjector<T>(create);
    }

    template <std::invocable F>
    static auto WithScope(const ScopePtr &scope, F function) {
        const Entered entered(scope);
        return function();
    }

private:
    friend Scope;

    // Makes a scope the current one for this object's lifetime.
    class Entered {
    public:
        explicit Entered(const ScopePtr &scope);
        ~Entered();
        Entered(const Entered &) = delete;
        Entered &operator=(const Entered &) = delete;

    private:
        ScopePtr previous;
    };

    static void ScopeDisposed(const Scope &scope);
};

template <typename T>
class IServiceInjector;

// Implements the static functions Init and Service of a client library.
class ScopedService {
public:
    // Calls the function with the current scope, unless the service has already been initialised in a scope that still
    // lives.
    template <typename T>
    static void InitService(const std::function<void(const ScopePtr &)> &init) {
        ScopePtr &recorded = ScopeOf(typeid(T));
        if (!recorded || recorded->Disposed())
            init(recorded = InjectorScope::GetCurrentScope());
    }
    // Returns the service from the scope in which it was initialised.
    template <typename T>
    static std::shared_ptr<T> GetService() {
        return InjectorScope::GetInjector<IServiceInjector<T>>(ScopeOf(typeid(T)))->Service().Value();
    }

private:
    // Null before the first InitService.
    static ScopePtr &ScopeOf(const std::type_info &service);
};

}
