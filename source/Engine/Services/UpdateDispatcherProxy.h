#pragma once

#include "Engine/Services/IUpdateReceiver.h"
#include "Hostside/Scene/Component.h"

namespace Norvex {

// Calls the receivers of the AsyncService in every frame, last added first. Doesn't own them: a destroyed receiver is
// no longer called.
class UpdateDispatcherProxy : public Component {
public:
    // A receiver must be a Target. It is called once a frame, even if it was added several times.
    void Add(IUpdateReceiver &receiver);
    void Remove(IUpdateReceiver &receiver);
    void Add(ILateUpdateReceiver &receiver);
    void Remove(ILateUpdateReceiver &receiver);

private:
    void OnUpdate() override { updates.RaiseNewestFirst(); }
    void OnLateUpdate() override { lateUpdates.RaiseNewestFirst(); }

    Signal<UpdateDispatcherProxy> updates;
    Signal<UpdateDispatcherProxy> lateUpdates;
};

}
