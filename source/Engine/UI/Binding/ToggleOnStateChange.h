#pragma once

#include "Engine/UI/Binding/CoreBehaviour.h"
#include "Hostside/Scene/EventList.h"

namespace Norvex {

// Runs calls that designers have set, when a state changes. Subclasses define the state.
class ToggleOnStateChange : public CoreBehaviour {
public:
    // Does nothing if the state is the same as before.
    void ProcessNewStateChange(bool newState);
    static void Describe(TypeDescription<ToggleOnStateChange> type);

protected:
    void OnStart() override;
    // Called when the app is initialised.
    virtual void Initialize() {}
    void ProcessStateChange(bool state);

private:
    EventList onEnable;
    EventList onDisable;
    bool currentState = false;
};

}
