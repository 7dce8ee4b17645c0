/*
 * Runs actions after a wait and manages the scene object whose proxy handles update receivers. The
 * scheduling methods differ only in the wait they hand to WaitRoutine, which wraps it and the
 * action in a coroutine.
 */
#include "Engine/Services/AsyncService.h"

#include "Engine/Services/Yielders.h"
#include "Hostside/Scene/SceneObject.h"

namespace Norvex {

namespace {

// Both parameters are taken by value, so they live in the coroutine's frame while it waits, after
// the caller has returned.
Routine CallAfter(Wait instruction, Action action) {
    co_await instruction;
    action();
}

}

AsyncService::AsyncService() {
    SceneObject *host = SceneObject::New("AsyncService");
    host->SurviveSceneLoads();
    proxy = host->AddComponent<UpdateDispatcherProxy>();
}

AsyncService::~AsyncService() {
    EndLife();
    // The proxy is null if its object was destroyed earlier, and then there is no host left to
    // remove.
    if (proxy)
        DestroyImmediate(proxy->Host());
}

void AsyncService::RemoveUpdateReceiver(IUpdateReceiver &receiver) {
    if (proxy)
        proxy->Remove(receiver);
}

void AsyncService::RemoveUpdateReceiver(ILateUpdateReceiver &receiver) {
    if (proxy)
        proxy->Remove(receiver);
}

const Routine &AsyncService::OnNextFrame(Action action) { return WaitRoutine(NextFrame(), std::move(action)); }

const Routine &AsyncService::AtEndOfFrame(Action action) { return WaitRoutine(WaitForEndOfFrame(), std::move(action)); }

const Routine &AsyncService::AfterDelay(float seconds, Action action) {
    return WaitRoutine(Yielders::WaitForSeconds(seconds), std::move(action));
}

const Routine &AsyncService::WaitRoutine(const Wait &instruction, Action action) {
    lastScheduled = CallAfter(instruction, std::move(action));
    // While the game ends, the routine is not started: no frame follows in which it could call the action.
    return proxy ? StartRoutine(lastScheduled) : lastScheduled;
}

void AsyncService::StopAll() {
    // The host is reached through the proxy, so it must be read before the proxy is destroyed. The
    // same host is used again, so it needs no second SurviveSceneLoads.
    SceneObject *host = proxy->Host();
    DestroyImmediate(proxy);
    proxy = host->AddComponent<UpdateDispatcherProxy>();
}

}
