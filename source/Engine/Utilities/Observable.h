#pragma once

#include "Foundation/Signal.h"
#include "Foundation/Value.h"

#include <vector>

namespace Norvex {

// A model that tells its listeners when it has changed. Listeners run last added first, those with a context after
// all others; one that throws is logged and stops nobody. They may be added and removed at any time.
class Observable : public Target {
public:
    ~Observable() override;

    using Listener = Delegate<void(Observable &observable)>;
    using ContextListener = Delegate<void(Observable &observable, const Foundation::Value &context)>;

    // The same listener may be added several times.
    Connection AddListener(Listener listener);
    Connection AddListener(Foundation::Value context, ContextListener listener);
    // The one that was added first.
    void RemoveListener(const Listener &listener);
    void RemoveListener(const ContextListener &listener);
    void RemoveListener(Connection connection);
    void ClearListeners();
    void NotifyListeners();

private:
    struct Entry {
        uint32_t number;
        // One of the two.
        Listener listener;
        ContextListener contextListener;
        Foundation::Value context;
    };

    void Remove(std::vector<Entry>::iterator place);
    // Those of one kind up to this number. False when that has ended the observable.
    bool Notify(uint32_t newest, bool withContexts);

    // By number.
    std::vector<Entry> listeners;
    uint32_t lastNumber = 0;
};

}
