#pragma once

#include "Engine/Services/IUpdateReceiver.h"
#include "Hostside/Scene/Component.h"

namespace Norvex {

// Hands the frames on to the receivers of the async service, last added first. It holds none of them: one that is
// destroyed is simply not called any more.
class UpdateDispatcherProxy : public Component {
public:
    // A receiver is called once, however often it is added. It must be a Target.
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
