#pragma once

#include "Engine/Services/IUpdateReceiver.h"
#include "Hostside/Scene/Component.h"

namespace Norvex {

// A component that calls its subscribers in every frame, in the order of subscription.
class FrameProxy : public Component, public IUpdater {
public:
    // Creates the component on a scene object of its own.
    static FrameProxy *New(std::string_view name, bool survivesSceneLoads);

    void Subscribe(const Callback &callback) override { onUpdate.Add(callback); }
    void Unsubscribe(const Callback &callback) override { onUpdate.Remove(callback); }
    // Late-update callbacks are called after all updates of the frame.
    void LateUpdateSubscribe(const Callback &callback) { onLateUpdate.Add(callback); }
    void LateUpdateUnsubscribe(const Callback &callback) { onLateUpdate.Remove(callback); }
    bool OnUpdateSet() const { return !onUpdate.IsEmpty(); }
    bool OnLateUpdateSet() const { return !onLateUpdate.IsEmpty(); }

    // Removes all subscribers and destroys the scene object.
    virtual void Dispose();

protected:
    void OnUpdate() override;
    void OnLateUpdate() override;

private:
    Signal<FrameProxy, float> onUpdate;
    Signal<FrameProxy, float> onLateUpdate;
};

}
