#include "CommonSdk/Executor/Hostside/HostsideCommonAppBehavior.h"

#include "Foundation/Describe.h"

namespace Kelvane::CommonSdk {

using MainThreadComponent = HostsideCommonAppBehavior::MainThreadComponent;

HostsideCommonAppBehavior::HostsideCommonAppBehavior(SceneObject &sceneObject) {
    sceneObject.AddComponent<MainThreadComponent>()->SetMe(this);
}

void MainThreadComponent::OnCreated() { Host()->SurviveSceneLoads(); }

void MainThreadComponent::OnUpdate() {
    if (me)
        Raise(me->OnUpdate);
}

void MainThreadComponent::OnLateUpdate() {
    if (me)
        Raise(me->OnLateUpdate);
}

void MainThreadComponent::OnFixedStep() {
    if (me)
        Raise(me->OnFixedUpdate);
}

void MainThreadComponent::OnApplicationPause(bool isPaused) {
    if (me)
        me->SetPaused(isPaused);
}

void MainThreadComponent::ReceiveNativeMessage(const std::string &message) {
    if (me)
        Raise(me->OnNativeMessage, message);
}

void MainThreadComponent::Describe(TypeDescription<MainThreadComponent> type) {
    type.Base<Component>().Methods<&MainThreadComponent::ReceiveNativeMessage>();
}
DESCRIBED_TYPE(MainThreadComponent, "Kelvane.CommonSdk.Executor.HostsideCommonAppBehavior.MainThreadComponent")

}
