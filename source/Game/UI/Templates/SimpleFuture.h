#pragma once

#include "Foundation/Signal.h"
#include "Foundation/Types.h"

#include <vector>

namespace Tarrowby {

// Logs the exception that a listener has thrown. To be called while it is being handled.
void ReportSimpleFutureListener();

// A value that may be temporary at first, such as a placeholder while a player's picture is fetched. Listeners are
// called with each temporary value, and for the last time with the final one.
template <typename T>
class SimpleFuture {
public:
    using Listener = Delegate<void(const T &data)>;

    bool HasData() const { return hasData; }
    // The default value while there is no data.
    const T &Data() const { return data; }
    void SetData(T value) {
        Store(std::move(value), false);
        Notify(std::exchange(onDataSet, {}));
    }
    void SetTempData(T value) {
        Store(std::move(value), true);
        NotifyListeners();
    }

    // The listener is called at once if there is a value.
    void AddListener(const Listener &listener) {
        if (!listener)
            return;
        if (hasData)
            listener(data);
        if (!hasData || isDataTempValue)
            onDataSet.push_back(listener);
    }
    // Calls the listeners. If one throws, the error is logged, and the listeners after it are skipped.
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
