#include "CommonSdk/Injection/Scope.h"

#include "CommonSdk/Utils/ThreadLocal.h"
#include "Foundation/ProcessState.h"
#include "Hostside/Frames/Console.h"

#include <map>
#include <typeindex>

namespace Kelvane::CommonSdk {

namespace {

struct AllScopes {
    ~AllScopes() { Guarded(InjectorScope::ResetDefaultScope); }

    ThreadLocal<ScopePtr> currentScope{InjectorScope::Create()};
    std::map<std::type_index, ScopePtr> byService;
};

constinit ProcessWide<AllScopes> allScopes;

const ScopePtr &RequireLive(const ScopePtr &scope) {
    if (Require(scope, "scope").Disposed())
        throw InvalidOperationError("Scope already disposed!");
    return scope;
}

}

std::shared_ptr<IInjector> Scope::Obtain(const Type &type, bool (*isWanted)(const IInjector &), const Factory &create) {
    const InjectorScope::Entered entered(shared_from_this());
    for (const std::shared_ptr<IInjector> &injector : injectors) {
        if (isWanted(*injector))
            return injector;
    }
    if (!create)
        throw InvalidOperationError("Injector " + type.FullName() + " must be explicitly initialized.");
    const std::shared_ptr<IInjector> made = create();
    if (!isWanted(Require(made, "injector")))
        throw CastError("The factory has made no " + type.FullName());
    injectors.push_back(made);
    made->Init();
    return made;
}

void Scope::Dispose() {
    // Keeps this scope alive, as the injectors may release the last reference to it.
    const ScopePtr kept = shared_from_this();
    disposed = true;
    for (const std::shared_ptr<IInjector> &injector : std::vector(injectors))
        injector->Dispose();
    injectors.clear();
    InjectorScope::ScopeDisposed(*this);
}

ScopePtr InjectorScope::GetCurrentScope() { return allScopes.Get().currentScope.Get(); }

void InjectorScope::SetDefaultScope(const ScopePtr &scope) {
    allScopes.Get().currentScope.DefaultValue = RequireLive(scope);
}

void InjectorScope::ResetDefaultScope() { allScopes.Get().currentScope.DefaultValue->Dispose(); }

void InjectorScope::ScopeDisposed(const Scope &scope) {
    ThreadLocal<ScopePtr> &current = allScopes.Get().currentScope;
    if (current.DefaultValue.get() == &scope)
        current.DefaultValue = Create();
    if (current.Get().get() == &scope)
        current.Remove();
}

InjectorScope::Entered::Entered(const ScopePtr &scope) {
    ThreadLocal<ScopePtr> &current = allScopes.Get().currentScope;
    // Remembers the scope that was current before. For the default scope `previous` stays null, since another default
    // scope may have replaced it by the time this object ends.
    if (current.Get() != current.DefaultValue)
        previous = current.Get();
    current.Set(RequireLive(scope));
}

InjectorScope::Entered::~Entered() {
    allScopes.Get().currentScope.Set(previous && !previous->Disposed() ? previous : nullptr);
}

ScopePtr &ScopedService::ScopeOf(const std::type_info &service) { return allScopes.Get().byService[service]; }

}
