#pragma once

#include "Foundation/Errors.h"

#include <cstdint>
#include <string>
#include <type_traits>
#include <typeinfo>
#include <vector>

namespace PuzzleGame {

// Who holds a lock: any object, known by its address alone.
class Locker {
public:
    Locker() = default;
    template <typename T>
        requires std::is_class_v<T>
    Locker(const T *owner) : owner(owner), type(&typeid(T)) {}

    explicit operator bool() const { return owner != nullptr; }
    friend bool operator==(const Locker &a, const Locker &b) { return a.owner == b.owner; }
    // The class name of the object that holds the lock, or "Nobody".
    friend std::string ToText(const Locker &locker);

private:
    const void *owner = nullptr;
    const std::type_info *type = nullptr;
};

namespace Detail {
[[noreturn]] void ThrowNotLocked(const std::string &subject);
[[noreturn]] void ThrowNotOwner(Locker locker, Locker owner, const std::string &subject);
}

// The locks of blocks or cells. An operation that takes several ticks locks what it works on, so that no other one
// moves, breaks or changes it meanwhile. T needs ToText(subject) and NumberOf(subject), which is small and never below
// zero.
template <typename T>
class MutexSet {
public:
    // Ends all locks.
    void Initialize() { owners.assign(owners.size(), {}); }

    bool IsLocked(const T &subject) const { return bool(OwnerOf(subject)); }
    // False if anyone holds the lock, even the same owner.
    bool TryLock(const T &subject, Locker owner) {
        const size_t number = size_t(NumberOf(subject));
        if (number >= owners.size())
            owners.resize(number + 1);
        if (owners[number])
            return false;
        owners[number] = owner;
        return true;
    }
    // Throws unless this owner holds the lock.
    void Unlock(const T &subject, Locker owner) {
        const Locker holder = OwnerOf(subject);
        if (!holder)
            Detail::ThrowNotLocked(ToText(subject));
        if (holder != owner)
            Detail::ThrowNotOwner(owner, holder, ToText(subject));
        owners[size_t(NumberOf(subject))] = {};
    }

private:
    Locker OwnerOf(const T &subject) const {
        const size_t number = size_t(NumberOf(subject));
        return number < owners.size() ? owners[number] : Locker();
    }

    std::vector<Locker> owners;
};

}
