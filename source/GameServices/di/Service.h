#pragma once

// How a service of the client is written.
//
// Its interface stands in the namespace that gives its name in the registry: gs::store::Store is "gs.store.Store". The
// class describes itself with its one constructor, whose parameters are other services, by reference:
//
//     class Notes final : public di::Service,
//                         public NoteBook,
//                         public persist::Persistable,
//                         public di::Lifecycle {
//         ...
//     };
//
//     void Notes::Describe(TypeDescription<Notes> type) {
//         type.Constructor<system::SystemServices &, persist::Persistence &>();
//     }
//     DESCRIBED_TYPE(Notes, "gs.notes.Notes")
//
// 1. The constructor only keeps its parameters. They are older services, which are freed later than this one.
// 2. OnConstructed follows at once, when the object is whole. Here it registers, subscribes and calls what a derived
//    class may override: `handle = persistence.Register(*this);` names the entry after the class that was made, and may
//    call Recover before it returns. Code that makes a service by hand uses MakeService.
// 3. The service saves through that handle, `handle->Persist()`, never by key. It must not wait for the callback:
//    not every persistence and store calls it.
// 4. A Lifecycle service gets OnStartup once the bootstrap has succeeded.
// 5. Dispose calls OnDispose and ends the service's life as a Target. So all callbacks for timers, requests and events
//    are bound to the service, `Delegate(this, &Notes::OnAnswer)` or `{this, [this] { ... }}`, and are not called any
//    more. Dispose may be called inside one of the service's own callbacks: the memory stays until the next frame, and
//    after calling out a service asks IsAlive() before it saves. Services are disposed oldest first: those that it uses
//    are disposed already, so OnDispose only joins its threads and closes its files.
//
// A service that holds no timers, answers or files needs no base. Other threads reach the main one by DelayedExecution,
// with a callback that was bound on the main thread.

#include "Foundation/Target.h"
#include "Foundation/Types.h"

#include <memory>

namespace gs::di {

class Service : public Target {
public:
    Service() = default;
    Service(const Service &) = delete;
    Service &operator=(const Service &) = delete;

    virtual void OnConstructed() {}
    // Only the first call has an effect.
    void Dispose();

protected:
    virtual void OnDispose() {}
};

class Lifecycle {
public:
    virtual ~Lifecycle() = default;
    virtual void OnStartup() = 0;
};

// Marks a class of the registry that is made when the client starts, whether or not anybody asks for it.
class PriorityService {
public:
    virtual ~PriorityService() = default;
};

// Creates a service outside an injector: constructs it, then calls OnConstructed.
template <typename T, typename... Arguments>
std::unique_ptr<T> MakeService(Arguments &&...arguments) {
    auto service = std::make_unique<T>(std::forward<Arguments>(arguments)...);
    service->OnConstructed();
    return service;
}

}
