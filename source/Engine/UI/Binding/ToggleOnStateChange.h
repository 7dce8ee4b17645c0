#pragma once

#include "Engine/UI/Binding/CoreBehaviour.h"
#include "Hostside/Scene/EventList.h"

namespace Norvex {

// Lets designers wire calls to the changes of a state. Derived classes say what the state is.
class ToggleOnStateChange : public CoreBehaviour {
public:
    // Without a change nothing is called.
    void ProcessNewStateChange(bool newState);
    static void Describe(TypeDescription<ToggleOnStateChange> type);

protected:
    void OnStart() override;
    // The app is initialised.
    virtual void Initialize() {}
    void ProcessStateChange(bool state);

private:
    EventList onEnable;
    EventList onDisable;
    bool currentState = false;
};

}
