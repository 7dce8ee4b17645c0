#pragma once

#include "Foundation/Signal.h"
#include "Foundation/Types.h"

#include <vector>

namespace Tarrowby {

// For the error that is being handled.
void ReportSimpleFutureListener();

// A value that may be provisional at first, such as a player's picture while the real one is fetched. Listeners hear of
// each provisional value, and are done with the final one.
template <typename T>
class SimpleFuture {
public:
    using Listener = Delegate<void(const T &data)>;

    bool HasData() const { return hasData; }
    // Empty while there is none.
    const T &Data() const { return data; }
    void SetData(T value) {
        Store(std::move(value), false);
        Notify(std::exchange(onDataSet, {}));
    }
    void SetTempData(T value) {
        Store(std::move(value), true);
        NotifyListeners();
    }

    // It is called at once with what is there.
    void AddListener(const Listener &listener) {
        if (!listener)
            return;
        if (hasData)
            listener(data);
        if (!hasData || isDataTempValue)
            onDataSet.push_back(listener);
    }
    // What one throws is logged, and those behind it are passed over.
    void NotifyListeners() const { Notify(onDataSet); }
    void ClearAllListenersWithTarget(const Target *target) {
        std::erase_if(onDataSet, [&](const Listener &listener) { return target && listener.HasTarget(*target); });
    }
    void ClearAllListeners() { onDataSet.clear(); }

private:
    void Store(T &&value, bool isTemporary) {
        data = std::move(value);
        hasData = true;
        isDataTempValue = isTemporary;
    }
    void Notify(std::vector<Listener> listeners) const {
        const T value = data;
        try {
            for (const Listener &listener : listeners)
                listener(value);
        } catch (...) {
            ReportSimpleFutureListener();
        }
    }

    T data{};
    bool hasData = false;
    bool isDataTempValue = false;
    std::vector<Listener> onDataSet;
};

}
