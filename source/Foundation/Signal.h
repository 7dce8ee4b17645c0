#pragma once

#include "Foundation/Target.h"

#include <atomic>
#include <cstddef>
#include <cstring>
#include <memory>
#include <new>
#include <type_traits>
#include <utility>

namespace Foundation {

template <typename Signature>
class Delegate;

// A callback that knows its target and function, and compares by them. Without its target, which may have been none
// from the start, it does nothing and answers with the empty value. Lambdas can be bound too; they are equal only to
// copies of themselves, so take the connection that adding one returns.
template <typename R, typename... Args>
class Delegate<R(Args...)> {
public:
    Delegate() = default;
    Delegate(std::nullptr_t) {}

    template <typename T, typename Base>
    requires std::is_base_of_v<Base, T> Delegate(T *object, R (Base::*function)(Args...))
        : Delegate(object, function, 0) {}
    template <typename T, typename Base>
    requires std::is_base_of_v<Base, T> Delegate(T *object, R (Base::*function)(Args...) const)
        : Delegate(object, function, 0) {}

    // A lambda that is called only while its target lives.
    template <typename F>
    requires std::is_invocable_r_v<R, F &, Args...> Delegate(const Target *target, F function)
        : Delegate(std::move(function)) {
        BindTo(target);
    }

    template <typename F>
    requires(!std::is_same_v<std::remove_cvref_t<F>, Delegate> && std::is_invocable_r_v<R, std::decay_t<F> &, Args...>)
        Delegate(F &&function) {
        using Function = std::decay_t<F>;
        if constexpr (std::is_trivially_copyable_v<Function> && sizeof(Function) <= sizeof storage &&
                      alignof(Function) <= alignof(void *)) {
            new (storage) Function(std::forward<F>(function));
            invoke = [](const Delegate &self, Args... args) -> R {
                return (*std::launder(reinterpret_cast<Function *>(self.storage)))(std::forward<Args>(args)...);
            };
        } else {
            closure = new Closure<Function>(std::forward<F>(function));
            invoke = [](const Delegate &self, Args... args) -> R {
                return static_cast<Closure<Function> *>(self.closure)->function(std::forward<Args>(args)...);
            };
        }
    }

    Delegate(const Delegate &other) { CopyFrom(other); }
    Delegate(Delegate &&other) noexcept { TakeFrom(other); }
    Delegate &operator=(const Delegate &other) {
        if (this != &other) {
            Delegate copy(other);
            Drop();
            TakeFrom(copy);
        }
        return *this;
    }
    Delegate &operator=(Delegate &&other) noexcept {
        if (this != &other) {
            Drop();
            TakeFrom(other);
        }
        return *this;
    }
    ~Delegate() { Drop(); }

    R operator()(Args... args) const {
        if (IsLive())
            return invoke(*this, std::forward<Args>(args)...);
        if constexpr (std::is_void_v<R> || std::is_default_constructible_v<R>)
            return R();
        else
            throw MissingReferenceError("The callback has no target left to answer");
    }

    // Calls it and drops the result; false where there is nothing left to call.
    bool TryCall(Args... args) const {
        if (!IsLive())
            return false;
        invoke(*this, std::forward<Args>(args)...);
        return true;
    }

    // Whether a call would do anything: it has a function, and its target lives.
    bool IsLive() const { return invoke && (!isBound || mark.IsAlive()); }
    explicit operator bool() const { return invoke != nullptr; }
    bool HasTarget(const Target &target) const { return isBound && mark == LifeMark(target); }

    friend bool operator==(const Delegate &a, const Delegate &b) {
        return a.invoke == b.invoke && a.closure == b.closure && a.mark == b.mark &&
               std::memcmp(a.storage, b.storage, sizeof a.storage) == 0;
    }

private:
    struct ClosureBase {
        virtual ~ClosureBase() = default;
        std::atomic<int> holders = 1;
    };
    template <typename F>
    struct Closure : ClosureBase {
        template <typename G>
        explicit Closure(G &&given) : function(std::forward<G>(given)) {}
        F function;
    };
    template <typename T, typename Method>
    struct Bound {
        T *object;
        Method method;
    };

    template <typename T, typename Method>
    Delegate(T *object, Method method, int) {
        static_assert(std::is_base_of_v<Target, std::remove_const_t<T>>, "Callbacks are bound to a Target");
        using Call = Bound<T, Method>;
        static_assert(sizeof(Call) <= sizeof storage);
        new (storage) Call{object, method};
        invoke = [](const Delegate &self, Args... args) -> R {
            const Call &call = *std::launder(reinterpret_cast<const Call *>(self.storage));
            return (call.object->*call.method)(std::forward<Args>(args)...);
        };
        BindTo(object);
    }

    // No target counts as one that has gone.
    void BindTo(const Target *target) {
        if (target)
            mark = LifeMark(*target);
        isBound = true;
    }

    void CopyFrom(const Delegate &other) {
        invoke = other.invoke;
        closure = other.closure;
        mark = other.mark;
        isBound = other.isBound;
        std::memcpy(storage, other.storage, sizeof storage);
        if (closure)
            closure->holders.fetch_add(1, std::memory_order_relaxed);
    }
    void TakeFrom(Delegate &other) noexcept {
        invoke = std::exchange(other.invoke, nullptr);
        closure = std::exchange(other.closure, nullptr);
        mark = other.mark;
        isBound = other.isBound;
        std::memcpy(storage, other.storage, sizeof storage);
    }
    void Drop() noexcept {
        if (closure && closure->holders.fetch_sub(1, std::memory_order_acq_rel) == 1)
            delete closure;
        closure = nullptr;
    }

    R (*invoke)(const Delegate &, Args...) = nullptr;
    ClosureBase *closure = nullptr;
    LifeMark mark;
    bool isBound = false;
    alignas(void *) mutable unsigned char storage[24] = {};
};

template <typename T, typename Base, typename R, typename... Args>
Delegate(T *, R (Base::*)(Args...)) -> Delegate<R(Args...)>;
template <typename T, typename Base, typename R, typename... Args>
Delegate(T *, R (Base::*)(Args...) const) -> Delegate<R(Args...)>;

using Action = Delegate<void()>;

// Names one added handler, so that a lambda can be removed too.
struct Connection {
    uint32_t number = 0;
    explicit operator bool() const { return number != 0; }
};

// An event: everybody may subscribe, only its owner raises it. Adding and removing during a raise is always safe, and
// a handler may even destroy the signal. Raising allocates nothing. Handlers whose target has gone are dropped.
template <typename Owner, typename... Args>
class Signal {
public:
    using Handler = Delegate<void(Args...)>;

    Signal() = default;
    // Subscribers belong to one object: a copy starts without any.
    Signal(const Signal &) {}
    Signal &operator=(const Signal &) { return *this; }
    ~Signal();

    Connection Add(Handler handler);
    // The equal handler that was added last; false when there is none.
    bool Remove(const Handler &handler);
    bool Remove(Connection connection);
    void Clear();

    bool Has(const Handler &handler) const;
    int Count() const;
    bool IsEmpty() const { return Count() == 0; }

private:
    friend Owner;

    // Calls the handlers present at the start, oldest first, also those that another handler removes meanwhile.
    void Raise(Args... args) const;
    // The same, but skips those removed meanwhile.
    void RaisePresent(Args... args) const;
    // Newest first over the live list: skips those removed meanwhile, does not reach those added meanwhile.
    void RaiseNewestFirst(Args... args) const;

    struct Entry;
    struct State;
    struct Walk;

    State *state = nullptr;
};

}

#include "Foundation/SignalState.h"

using namespace Foundation;
