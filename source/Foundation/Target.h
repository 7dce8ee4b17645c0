#pragma once

#include "Foundation/Errors.h"

#include <atomic>
#include <cstdint>
#include <functional>
#include <type_traits>
#include <utility>

namespace Foundation {

class Target;

// Tells whether a target still lives. A Life is never freed, but reused for another target with a new number. So a
// reference that remembers an older number has lost its target.
struct Life {
    // Atomic, since another thread may reuse this Life while old references still read the number.
    std::atomic<uint32_t> number = 1;
    union {
        const Target *target;
        Life *nextFree = nullptr;
    };

    static Life *Begin(const Target &target);
    static void End(Life *life) noexcept;
};

// The base class of objects that callbacks and `Ref`s can be bound to. Its life ends with the destructor at the latest.
// A class whose members can still raise events must call EndLife first in its own destructor.
class Target {
public:
    Target() = default;
    Target(const Target &) {}
    Target &operator=(const Target &) { return *this; }
    virtual ~Target();

    bool IsAlive() const { return !hasEnded; }

protected:
    // Makes every reference to this object null, and every callback bound to it do nothing.
    void EndLife() noexcept {
        hasEnded = true;
        if (life)
            Life::End(std::exchange(life, nullptr));
    }

private:
    friend class LifeMark;

    mutable Life *life = nullptr;
    bool hasEnded = false;
};

// Identifies a target and tells whether it still lives, without keeping it alive. It is plain data.
class LifeMark {
public:
    LifeMark() = default;
    explicit LifeMark(const Target &target) {
        if (target.hasEnded)
            return;
        if (!target.life)
            target.life = Life::Begin(target);
        life = target.life;
        number = life->number.load(std::memory_order_relaxed);
    }

    bool IsAlive() const { return life && life->number.load(std::memory_order_relaxed) == number; }
    // The target that this mark identifies; null once the target's life has ended.
    const Target *Owner() const { return IsAlive() ? life->target : nullptr; }
    friend bool operator==(const LifeMark &, const LifeMark &) = default;

private:
    Life *life = nullptr;
    uint32_t number = 0;
};

namespace Detail {
[[noreturn]] void ThrowMissingReference();
}

// The part of a Ref that doesn't depend on the type it refers to.
class AnyRef {
public:
    AnyRef() = default;
    // `object` and `target` are the same object, seen as two of its classes.
    AnyRef(const void *object, const Target &target) : mark(target) {
        if (mark.IsAlive())
            this->object = const_cast<void *>(object);
    }

    const Target *GetTarget() const { return mark.Owner(); }
    explicit operator bool() const { return mark.IsAlive(); }

protected:
    void *object = nullptr;
    LifeMark mark;
};

// A weak reference, which is null once its object is destroyed. Copying one is free, and it never keeps or frees
// anything. T may also be an interface; the object behind it must be a Target.
template <typename T>
class Ref : public AnyRef {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T *object) : AnyRef(object ? AnyRef(object, TargetOf(*object)) : AnyRef()) {}
    // For code that knows T only by its declaration.
    Ref(T *object, const Target &target) : AnyRef(object, target) {}
    template <typename U>
        requires std::is_convertible_v<U *, T *>
    Ref(const Ref<U> &other) {
        if (T *alive = other.Get()) {
            object = const_cast<std::remove_const_t<T> *>(alive);
            mark = other.mark;
        }
    }

    T *Get() const { return mark.IsAlive() ? static_cast<T *>(object) : nullptr; }
    // Throws a MissingReferenceError if the reference is null.
    T *operator->() const { return &**this; }
    T &operator*() const {
        if (!mark.IsAlive())
            Detail::ThrowMissingReference();
        return *static_cast<T *>(object);
    }

    // All null references are equal, whatever they referred to.
    friend bool operator==(const Ref &a, const Ref &b) { return a.Get() == b.Get(); }
    friend bool operator==(const Ref &a, const T *b) { return a.Get() == b; }
    friend bool operator==(const Ref &a, std::nullptr_t) { return !a; }

    // Hashes and compares references by the object they were made for, even after it was destroyed: for maps that may
    // keep such entries.
    struct Identity {
        size_t operator()(const Ref &ref) const { return std::hash<const void *>()(ref.object); }
        bool operator()(const Ref &a, const Ref &b) const { return a.object == b.object && a.mark == b.mark; }
    };

private:
    template <typename>
    friend class Ref;

    static const Target &TargetOf(const T &object) {
        if constexpr (std::is_base_of_v<Target, T>)
            return object;
        else
            return dynamic_cast<const Target &>(object);
    }
};

template <typename To, typename From>
Ref<To> DynamicCast(const Ref<From> &ref) {
    return Ref<To>(dynamic_cast<To *>(ref.Get()));
}

}

using namespace Foundation;
