/*
 * Makes the component that carries the store kit's routines at its first use, and keeps one
 * reference to it for all later calls.
 */
#include "StorekitSdk/RoutineUtils.h"

#include "Foundation/Describe.h"
#include "Foundation/ProcessState.h"
#include "Hostside/Scene/SceneObject.h"

namespace Kelvane::StorekitSdk {

static constinit ProcessWide<Ref<RoutineUtils>> routineUtils;

RoutineUtils &RoutineUtils::Instance() {
    Ref<RoutineUtils> &instance = routineUtils.Get();
    if (!instance) {
        SceneObject *host = SceneObject::New("[Storekit] RoutineUtils");
        // Without this, loading a scene would take the host away, and with it the routines that it
        // carries.
        host->SurviveSceneLoads();
        instance = host->AddComponent<RoutineUtils>();
    }
    return *instance;
}

Routine RoutineUtils::RunAfterDelay(float seconds, Action action) {
    co_await WaitForSeconds(seconds);
    action();
}

void RoutineUtils::Describe(TypeDescription<RoutineUtils> type) { type.Base<Component>(); }
DESCRIBED_TYPE(RoutineUtils, "Kelvane.StorekitSdk.RoutineUtils")

}
