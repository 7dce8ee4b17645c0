#pragma once

// How a service of the client is written.
//
// The registry names a service after its interface: gs::store::Store is "gs.store.Store". The class describes its one
// constructor, which takes other services by reference:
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
// 2. OnConstructed follows at once. The object is whole now, so register, subscribe and call virtual functions here.
//    `handle = persistence.Register(*this);` names the entry after the object's class, and may call Recover before it
//    returns. To make a service by hand, use MakeService.
// 3. Save with `handle->Persist()`, not by key. Don't wait for its callback: not every persistence and store calls it.
// 4. A Lifecycle service gets OnStartup once the bootstrap has succeeded.
// 5. Dispose ends the service's life as a Target: callbacks that are bound to it are not called any more. So bind those
//    of all timers, requests and events: `Delegate(this, &Notes::OnAnswer)` or `{this, [this] { ... }}`.
// 6. Dispose may be called while such a callback runs. The memory stays until the next frame, but after calling other
//    code, ask IsAlive() before you save.
// 7. OnDispose only joins threads and closes files. Services are disposed oldest first, so those that this one uses are
//    disposed already.
//
// A class without timers, requests and files needn't derive from Service. Other threads reach the main one by
// DelayedExecution, with a callback that was bound on the main thread.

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
