#pragma once

#include "Engine/Services/UpdateDispatcherProxy.h"
#include "Hostside/Frames/Routine.h"

namespace Norvex {

// The road into the frames for code that is no scene component: calls in every frame, deferred calls, and routines.
//
//     async->AddUpdateReceiver(*this);
//     const Routine retry = async->AfterDelay(10, Delegate(this, &Uploader::Send));
//     async->Stop(retry);
class AsyncService : public Target {
public:
    AsyncService();
    ~AsyncService() override;

    UpdateDispatcherProxy *Dispatcher() const { return proxy.Get(); }

    // A class that is both kinds of receiver says which it means. Receivers are Targets.
    void AddUpdateReceiver(IUpdateReceiver &receiver) { proxy->Add(receiver); }
    void AddUpdateReceiver(ILateUpdateReceiver &receiver) { proxy->Add(receiver); }
    // Also safe while the app ends.
    void RemoveUpdateReceiver(IUpdateReceiver &receiver);
    void RemoveUpdateReceiver(ILateUpdateReceiver &receiver);

    // Runs the first step before it returns. What the service gives back may be ignored; keep a copy to stop it.
    const Routine &StartRoutine(const Routine &routine) { return proxy->StartRoutine(routine); }
    void Stop(const Routine &routine) { routine.Stop(); }

    // Never in this frame: in the next one, after its updates.
    const Routine &OnNextFrame(Action action);
    // After this frame has been drawn.
    const Routine &AtEndOfFrame(Action action);
    // In seconds of game time.
    const Routine &AfterDelay(float seconds, Action action);

    // Ends every routine and deferred call, and forgets all receivers.
    void StopAll();

private:
    const Routine &WaitRoutine(const Wait &instruction, Action action);

    Ref<UpdateDispatcherProxy> proxy;
    Routine lastScheduled;
};

}
