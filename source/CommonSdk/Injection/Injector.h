#pragma once

#include "CommonSdk/Utils/Lazy.h"

#include <memory>
#include <vector>

namespace Kelvane::CommonSdk {

// An object that is made at its first use. All copies of a holder share the object.
template <typename T>
class Holder {
public:
    Holder() = default;
    template <std::invocable F>
    Holder(F create) : lazy(std::make_shared<Lazy<std::shared_ptr<T>>>(std::move(create))) {}

    explicit operator bool() const { return lazy != nullptr; }
    const std::shared_ptr<T> &Value() const { return Require(lazy, "holder").Value(); }
    T *operator->() const { return &Require(Value()); }
    bool IsValueCreated() const { return lazy && lazy->IsValueCreated(); }

private:
    std::shared_ptr<Lazy<std::shared_ptr<T>>> lazy;
};

// The base class for services that must know when their scope ends.
class IDisposable {
public:
    virtual ~IDisposable() = default;
    virtual void Dispose() = 0;
};

// Makes and holds the objects of one client library. It lives in a Scope.
class IInjector : public IDisposable {
public:
    virtual void Init() = 0;
};

// An injector that uses other injectors.
class IInjectorContainer {
public:
    virtual ~IInjectorContainer() = default;

    // Returns the first T among the injectors that this one uses, or null. With `deep`, each one's own injectors are
    // searched before the next one.
    template <typename T>
    std::shared_ptr<T> GetInjector(bool deep = false) const {
        for (const std::shared_ptr<IInjector> &injector : Injectors()) {
            std::shared_ptr<T> found = std::dynamic_pointer_cast<T>(injector);
            if (const auto *inner = dynamic_cast<const IInjectorContainer *>(injector.get()); !found && deep && inner)
                found = inner->GetInjector<T>(true);
            if (found)
                return found;
        }
        return nullptr;
    }

private:
    virtual const std::vector<std::shared_ptr<IInjector>> &Injectors() const = 0;
};

class AbstractInjector : public virtual IInjector, public IInjectorContainer {
public:
    using InjectorList = std::vector<std::shared_ptr<IInjector>>;

    // Only the first call has an effect, even if it throws.
    void Init() final {
        if (std::exchange(initialized, true))
            return;
        InternalInit();
        PostInit();
    }
    void Dispose() override {}

protected:
    explicit AbstractInjector(InjectorList injectors = {}) : injectors(std::move(injectors)) {}

    virtual void InternalInit() {}
    virtual void PostInit() {}

private:
    const InjectorList &Injectors() const override { return injectors; }

    const InjectorList injectors;
    bool initialized = false;
};

}
