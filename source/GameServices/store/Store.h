#pragma once

#include "CommonSdk/Utils/SharedSignal.h"
#include "Foundation/Value.h"

#include <atomic>

namespace gs::store {

// What the client remembers from launch to launch: values by name.
class Store {
public:
    // Called with whether the value has reached durable storage.
    using Callback = Delegate<void(bool)>;

    // An event that stays true after it was raised: handlers that are added later are called at once. Any thread may
    // add them.
    class Event {
    public:
        using Handler = Delegate<void(Store &sender)>;

        explicit Event(Store &sender) : sender(sender) {}
        void Add(const Handler &handler) {
            signal.Add(handler);
            if (holds)
                handler(sender);
        }
        bool Remove(const Handler &handler) { return signal.Remove(handler); }

    private:
        friend Store;

        Store &sender;
        Kelvane::CommonSdk::SharedSignal<Store, Store &> signal;
        std::atomic<bool> holds = false;
    };

    virtual ~Store() = default;

    // Whether the stored values are there yet. OnStorageInitialized tells when.
    virtual bool Initialized() const = 0;
    virtual bool HasValue(std::string_view name) = 0;
    // Returns null if there is no such value.
    virtual Value GetValue(std::string_view name) = 0;
    virtual void SetValue(std::string_view name, Value value, const Callback &callback = {}) = 0;
    virtual void DelValue(std::string_view name, const Callback &callback = {}) = 0;
    // Makes what has changed durable.
    virtual void Commit() = 0;
    virtual void Clear() = 0;

    Event OnStorageLow{*this};
    Event OnStorageAvailable{*this};
    Event OnStorageInitialized{*this};

protected:
    // Called by subclasses.
    static void Raise(Event &event) {
        event.holds = true;
        event.signal.Raise(event.sender);
    }
    // Makes new handlers wait for the next Raise again, instead of being called at once.
    static void End(Event &event) { event.holds = false; }
};

}
