#pragma once

#include "Foundation/Signal.h"

#include <vector>

namespace Norvex {

// A model that tells its listeners when it has changed. Listeners run last added first; one that throws is logged and
// stops nobody. They may be added and removed at any time.
class Observable : public Target {
public:
    using Listener = Delegate<void(Observable &observable)>;

    // The same listener may be added several times.
    Connection AddListener(Listener listener);
    // The one that was added first.
    void RemoveListener(const Listener &listener);
    void RemoveListener(Connection connection);
    void ClearListeners();
    void NotifyListeners();

private:
    struct Entry {
        uint32_t number;
        Listener listener;
    };

    void Remove(std::vector<Entry>::iterator place);

    // By number.
    std::vector<Entry> listeners;
    uint32_t lastNumber = 0;
};

}
