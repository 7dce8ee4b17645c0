#pragma once

#include "Hostside/Scene/Instantiate.h"

#include <algorithm>
#include <vector>

namespace PuzzleGame {

// Callbacks of a component that a pool keeps for its next use.
class IHostsidePoolMember {
public:
    virtual ~IHostsidePoolMember() = default;
    virtual void OnCreateFunc() {}
    virtual void OnActionOnGet() {}
    virtual void OnActionOnRelease() {}
    virtual void OnActionOnDestroy() {}
};

struct PoolSettings {
    bool enable = true;
    // Whether giving a copy back twice is an error.
    bool collectionCheck = false;
    // The number of idle copies to reserve space for, and the most that are kept. Values below 1 stand for the defaults
    // of 10 and 10,000.
    int32_t defaultCapacity = 10;
    int32_t maxSize = 10'000;
};

// Reuses copies of one template, since blocks come and go all the time: the one released last comes first. While the
// pool is off, Get makes new copies, and Release destroys them.
template <typename T>
class SceneObjectPool {
public:
    SceneObjectPool(Ref<T> prototype, const PoolSettings &settings)
        : prototype(std::move(prototype)), settings(settings), isEnabled(settings.enable) {
        idle.reserve(size_t(settings.defaultCapacity < 1 ? 10 : settings.defaultCapacity));
    }

    const Ref<T> &Template() const { return prototype; }

    T &Get() {
        std::erase(idle, nullptr);
        if (!isEnabled)
            return Make();
        T *member = idle.empty() ? nullptr : idle.back().Get();
        if (member)
            idle.pop_back();
        else
            member = &Make();
        member->OnActionOnGet();
        return *member;
    }

    void Release(T &member) {
        if (!isEnabled) {
            Destroy(member.Host());
            return;
        }
        if (settings.collectionCheck && std::ranges::count(idle, &member, &Ref<T>::Get) > 0)
            throw InvalidOperationError(member.Name() + " is in the pool already");
        member.OnActionOnRelease();
        if (std::ssize(idle) < (settings.maxSize < 1 ? 10'000 : settings.maxSize))
            idle.push_back(&member);
        else
            Discard(member);
    }

    void EnablePool(bool enabled) {
        if (std::exchange(isEnabled, enabled) && !enabled)
            RemovePool();
    }
    // Throws away all idle copies.
    void RemovePool() {
        for (const Ref<T> &member : std::exchange(idle, {})) {
            if (member)
                Discard(*member);
        }
    }

private:
    T &Make() {
        T &member = *Instantiate(prototype);
        member.OnCreateFunc();
        return member;
    }
    static void Discard(T &member) {
        member.OnActionOnDestroy();
        Destroy(member.Host());
    }

    Ref<T> prototype;
    PoolSettings settings;
    bool isEnabled;
    std::vector<Ref<T>> idle;
};

}
