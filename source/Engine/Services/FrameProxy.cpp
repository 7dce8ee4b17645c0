/*
 * Passes the host's update and late-update calls on to two separate lists of subscribers, with the
 * frame's time step.
 */
#include "Engine/Services/FrameProxy.h"

#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/SceneObject.h"

namespace Norvex {

FrameProxy *FrameProxy::New(std::string_view name, bool survivesSceneLoads) {
    SceneObject *host = SceneObject::New(name);
    if (survivesSceneLoads)
        host->SurviveSceneLoads();
    return host->AddComponent<FrameProxy>();
}

void FrameProxy::Dispose() {
    onUpdate.Clear();
    onLateUpdate.Clear();
    // A component that is already destroyed has no host left to destroy.
    if (IsAlive())
        Destroy(Host());
}

void FrameProxy::OnUpdate() { onUpdate.Raise(FrameTime::Delta()); }

void FrameProxy::OnLateUpdate() { onLateUpdate.Raise(FrameTime::Delta()); }

}
