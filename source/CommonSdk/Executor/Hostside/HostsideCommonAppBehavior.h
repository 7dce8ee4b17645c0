#pragma once

#include "CommonSdk/Executor/CommonAppBehavior.h"
#include "Hostside/Scene/SceneObject.h"

namespace Kelvane::CommonSdk {

// Adds a component to a scene object, and raises the app's events from it. Native code reaches the app by sending
// ReceiveNativeMessage to that object.
class HostsideCommonAppBehavior : public CommonAppBehavior, public Target {
public:
    explicit HostsideCommonAppBehavior(SceneObject &sceneObject);

    class MainThreadComponent;
};

class HostsideCommonAppBehavior::MainThreadComponent : public Component {
public:
    void SetMe(HostsideCommonAppBehavior *behavior) { me = behavior; }
    void ReceiveNativeMessage(const std::string &message);

    static void Describe(TypeDescription<MainThreadComponent> type);

protected:
    void OnCreated() override;
    void OnApplicationPause(bool isPaused) override;

private:
    void OnUpdate() override;
    void OnLateUpdate() override;
    void OnFixedStep() override;

    Ref<HostsideCommonAppBehavior> me;
};

}
