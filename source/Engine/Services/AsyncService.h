#pragma once

#include "Engine/Services/UpdateDispatcherProxy.h"
#include "Hostside/Frames/Routine.h"

namespace Norvex {

// Runs calls in every frame, deferred calls and routines for code that is no scene component.
//
//     async->AddUpdateReceiver(*this);
//     const Routine retry = async->AfterDelay(10, Delegate(this, &Uploader::Send));
//     async->Stop(retry);
class AsyncService : public Target {
public:
    AsyncService();
    ~AsyncService() override;

    UpdateDispatcherProxy *Dispatcher() const { return proxy.Get(); }

    // Receivers must be Targets. A class that implements both interfaces has to cast itself to the one it means.
    void AddUpdateReceiver(IUpdateReceiver &receiver) { proxy->Add(receiver); }
    void AddUpdateReceiver(ILateUpdateReceiver &receiver) { proxy->Add(receiver); }
    // Removes the receiver. Safe to call even while the app ends.
    void RemoveUpdateReceiver(IUpdateReceiver &receiver);
    void RemoveUpdateReceiver(ILateUpdateReceiver &receiver);

    // Runs the first step before it returns. The returned routine may be ignored, or copied to stop it later.
    const Routine &StartRoutine(const Routine &routine) { return proxy->StartRoutine(routine); }
    void Stop(const Routine &routine) { routine.Stop(); }

    // Calls the action in the next frame, after its updates.
    const Routine &OnNextFrame(Action action);
    // Calls the action after this frame has been drawn.
    const Routine &AtEndOfFrame(Action action);
    // The delay is in seconds of game time.
    const Routine &AfterDelay(float seconds, Action action);

    // Ends all routines and deferred calls, and removes all receivers.
    void StopAll();

private:
    const Routine &WaitRoutine(const Wait &instruction, Action action);

    Ref<UpdateDispatcherProxy> proxy;
    Routine lastScheduled;
};

}
