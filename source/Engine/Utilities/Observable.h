#pragma once

#include "Foundation/Signal.h"
#include "Foundation/Value.h"

#include <vector>

namespace Norvex {

// A model that notifies listeners of changes: the last added one first, and those with a context after all others. An
// error of a listener is logged, and doesn't stop the others. Listeners may be added and removed at any time.
class Observable : public Target {
public:
    ~Observable() override;

    using Listener = Delegate<void(Observable &observable)>;
    using ContextListener = Delegate<void(Observable &observable, const Foundation::Value &context)>;

    // The same listener may be added several times.
    Connection AddListener(Listener listener);
    Connection AddListener(Foundation::Value context, ContextListener listener);
    // If the listener was added several times, removes the one added first.
    void RemoveListener(const Listener &listener);
    void RemoveListener(const ContextListener &listener);
    void RemoveListener(Connection connection);
    void ClearListeners();
    void NotifyListeners();

private:
    struct Entry {
        uint32_t number;
        // Only one of the two listeners is set.
        Listener listener;
        ContextListener contextListener;
        Foundation::Value context;
    };

    void Remove(std::vector<Entry>::iterator place);
    // Notifies either the listeners with contexts or those without, except for listeners added after the number
    // `newest`. Returns false if a listener has destroyed this object.
    bool Notify(uint32_t newest, bool withContexts);

    // In the order in which they were added, so their numbers ascend.
    std::vector<Entry> listeners;
    uint32_t lastNumber = 0;
};

}
