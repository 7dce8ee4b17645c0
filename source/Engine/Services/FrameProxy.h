#pragma once

#include "Engine/Services/IUpdateReceiver.h"
#include "Hostside/Scene/Component.h"

namespace Norvex {

// A component that hands its frames on to whoever subscribes, in the order of subscription.
class FrameProxy : public Component, public IUpdater {
public:
    // On a scene object of its own.
    static FrameProxy *New(std::string_view name, bool survivesSceneLoads);

    void Subscribe(const Callback &callback) override { onUpdate.Add(callback); }
    void Unsubscribe(const Callback &callback) override { onUpdate.Remove(callback); }
    // After all updates of the frame.
    void LateUpdateSubscribe(const Callback &callback) { onLateUpdate.Add(callback); }
    void LateUpdateUnsubscribe(const Callback &callback) { onLateUpdate.Remove(callback); }
    bool OnUpdateSet() const { return !onUpdate.IsEmpty(); }
    bool OnLateUpdateSet() const { return !onLateUpdate.IsEmpty(); }

    // Forgets all subscribers and destroys the scene object.
    virtual void Dispose();

protected:
    void OnUpdate() override;
    void OnLateUpdate() override;

private:
    Signal<FrameProxy, float> onUpdate;
    Signal<FrameProxy, float> onLateUpdate;
};

}
