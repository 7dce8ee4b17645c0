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

// The part of a Delegate that doesn't depend on the signature, so that it is compiled only once: the callback, and the
// target that it is bound to.
class AnyDelegate {
public:
    AnyDelegate() = default;
    AnyDelegate(const AnyDelegate &other) : held(other.held) {
        if (held.closure)
            held.closure->holders.fetch_add(1, std::memory_order_relaxed);
    }
    AnyDelegate(AnyDelegate &&other) noexcept : held(std::exchange(other.held, {})) {}
    AnyDelegate &operator=(AnyDelegate other) noexcept {
        std::swap(held, other.held);
        return *this;
    }
    ~AnyDelegate() {
        if (held.closure)
            Release();
    }

    // Whether a call would do anything: it has a function, and its target lives.
    bool IsLive() const { return held.function && (!held.isBound || held.mark.IsAlive()); }
    explicit operator bool() const { return held.function != nullptr; }
    bool HasTarget(const Target &target) const { return held.isBound && held.mark == LifeMark(target); }
    // Whether both call the same function for the same target.
    bool IsSame(const AnyDelegate &other) const;

    // Calls the function. The caller must know the delegate's signature, and have checked that the delegate is live.
    template <typename R, typename... Args>
    R Call(Args... args) const {
        return reinterpret_cast<R (*)(Held &, Args...)>(held.function)(held, std::forward<Args>(args)...);
    }

protected:
    // Holds a lambda that doesn't fit into the storage.
    struct Closure {
        void (*free)(Closure *closure);
        std::atomic<int> holders = 1;
    };
    struct Held {
        void (*function)() = nullptr;
        Closure *closure = nullptr;
        LifeMark mark;
        bool isBound = false;
        alignas(void *) unsigned char storage[24] = {};
    };
    // A null target counts as destroyed.
    void BindTo(const Target *target) noexcept;

    mutable Held held;

private:
    void Release() noexcept;
};

template <typename Signature>
class Delegate;

// A callback that knows its target and function, and compares by them. If the target is null or destroyed, a call does
// nothing and returns an empty value. A lambda equals only copies of itself: to remove it from a signal, keep the
// connection that Signal::Add returns.
template <typename R, typename... Args>
class Delegate<R(Args...)> : public AnyDelegate {
public:
    Delegate() = default;
    Delegate(std::nullptr_t) {}

    template <typename T, typename Base>
        requires std::is_base_of_v<Base, T>
    Delegate(T *object, R (Base::*method)(Args...)) {
        Bind(object, method);
    }
    template <typename T, typename Base>
        requires std::is_base_of_v<Base, T>
    Delegate(T *object, R (Base::*method)(Args...) const) {
        Bind(object, method);
    }

    // A lambda that is called only while its target lives.
    template <typename F>
        requires std::is_invocable_r_v<R, F &, Args...>
    Delegate(const Target *target, F lambda) : Delegate(std::move(lambda)) {
        BindTo(target);
    }

    template <typename F>
        requires(!std::is_same_v<std::remove_cvref_t<F>, Delegate> &&
                 std::is_invocable_r_v<R, std::decay_t<F> &, Args...>)
    Delegate(F &&lambda) {
        using Lambda = std::decay_t<F>;
        if constexpr (std::is_trivially_copyable_v<Lambda> && sizeof(Lambda) <= sizeof held.storage &&
                      alignof(Lambda) <= alignof(void *)) {
            new (held.storage) Lambda(std::forward<F>(lambda));
            SetFunction([](Held &held, Args... args) -> R {
                return (*std::launder(reinterpret_cast<Lambda *>(held.storage)))(std::forward<Args>(args)...);
            });
        } else {
            struct Holder : Closure {
                Lambda lambda;
            };
            held.closure =
                new Holder{{[](Closure *closure) { delete static_cast<Holder *>(closure); }}, std::forward<F>(lambda)};
            SetFunction([](Held &held, Args... args) -> R {
                return static_cast<Holder *>(held.closure)->lambda(std::forward<Args>(args)...);
            });
        }
    }

    R operator()(Args... args) const {
        if (IsLive())
            return Call<R, Args...>(std::forward<Args>(args)...);
        if constexpr (std::is_void_v<R> || std::is_default_constructible_v<R>)
            return R();
        else
            throw MissingReferenceError("The callback has no target left to answer");
    }

    // Calls the function and drops its result. Returns false if there is nothing left to call.
    bool TryCall(Args... args) const {
        if (!IsLive())
            return false;
        Call<R, Args...>(std::forward<Args>(args)...);
        return true;
    }

    friend bool operator==(const Delegate &a, const Delegate &b) { return a.IsSame(b); }

private:
    void SetFunction(R (*function)(Held &held, Args... args)) {
        held.function = reinterpret_cast<void (*)()>(function);
    }

    template <typename T, typename Method>
    void Bind(T *object, Method method) {
        static_assert(std::is_base_of_v<Target, std::remove_const_t<T>>, "Callbacks are bound to a Target");
        struct Bound {
            T *object;
            Method method;
        };
        static_assert(sizeof(Bound) <= sizeof held.storage);
        new (held.storage) Bound{object, method};
        SetFunction([](Held &held, Args... args) -> R {
            const Bound &bound = *std::launder(reinterpret_cast<const Bound *>(held.storage));
            return (bound.object->*bound.method)(std::forward<Args>(args)...);
        });
        BindTo(object);
    }
};

template <typename T, typename Base, typename R, typename... Args>
Delegate(T *, R (Base::*)(Args...)) -> Delegate<R(Args...)>;
template <typename T, typename Base, typename R, typename... Args>
Delegate(T *, R (Base::*)(Args...) const) -> Delegate<R(Args...)>;

using Action = Delegate<void()>;

// Identifies one added handler, so that a lambda can be removed, too.
struct Connection {
    uint32_t number = 0;
    explicit operator bool() const { return number != 0; }
};

// The part of a signal that doesn't depend on its arguments, so that it is compiled only once.
class AnySignal {
public:
    AnySignal() = default;
    // Subscribers belong to one object: a copy starts without any.
    AnySignal(const AnySignal &) {}
    AnySignal &operator=(const AnySignal &) { return *this; }
    ~AnySignal() {
        if (state)
            End();
    }

    bool Remove(Connection connection);
    void Clear();
    int Count() const;
    bool IsEmpty() const { return Count() == 0; }

protected:
    enum class Order {
        // All handlers that are subscribed at the start, even those that are removed during the raise.
        OldestFirst,
        // Like OldestFirst, but without handlers that are removed during the raise.
        OldestPresentFirst,
        // The newest handlers first, without those that are removed during the raise.
        NewestFirst
    };
    struct State;

    // One raise of the signal, which goes through the handlers. It ends early if the signal is destroyed.
    class Walk {
    public:
        Walk(State &state, Order order);
        ~Walk();
        Walk(const Walk &) = delete;
        Walk &operator=(const Walk &) = delete;

        // The next live handler, or null.
        const AnyDelegate *Next();

    private:
        State &state;
        const Order order;
        const uint32_t start;
        const size_t count;
        size_t called = 0;
    };

    Connection AddHandler(const AnyDelegate &handler);
    void AddHandlersOf(const AnySignal &other);
    bool RemoveHandler(const AnyDelegate &handler);
    bool HasHandler(const AnyDelegate &handler) const;

    State *state = nullptr;

private:
    void End();
};

// An event: everybody may subscribe, only its owner raises it. Adding and removing during a raise is always safe, and a
// handler may even destroy the signal. Raising allocates nothing. Handlers whose target is destroyed are dropped.
template <typename Owner, typename... Args>
class Signal : public AnySignal {
public:
    using Handler = Delegate<void(Args...)>;

    Connection Add(const Handler &handler) { return AddHandler(handler); }
    // Adds all handlers that the other signal has now.
    template <typename OtherOwner>
    void AddAllOf(const Signal<OtherOwner, Args...> &other) {
        AddHandlersOf(other);
    }
    // Removes the handler. If it was added several times, only the last addition is removed. Returns false if there is
    // none.
    bool Remove(const Handler &handler) { return RemoveHandler(handler); }
    using AnySignal::Remove;
    bool Has(const Handler &handler) const { return HasHandler(handler); }

private:
    friend Owner;

    void Raise(Args... args) const { Call(Order::OldestFirst, args...); }
    void RaisePresent(Args... args) const { Call(Order::OldestPresentFirst, args...); }
    void RaiseNewestFirst(Args... args) const { Call(Order::NewestFirst, args...); }

    void Call(Order order, Args &...args) const {
        if (!state)
            return;
        Walk walk(*state, order);
        while (const AnyDelegate *handler = walk.Next())
            handler->Call<void, Args...>(args...);
    }
};

}

using namespace Foundation;
