/*
 * Waits until the app is initialised, then runs one of two call lists per state.
 */
#include "Engine/UI/Binding/ToggleOnStateChange.h"

#include "Foundation/Describe.h"

namespace Norvex {

void ToggleOnStateChange::OnStart() { WhenAppIsInitialized(Delegate(this, &ToggleOnStateChange::Initialize)); }

void ToggleOnStateChange::ProcessNewStateChange(bool newState) {
    // The state starts as false, so a first false runs nothing here.
    if (newState != currentState)
        ProcessStateChange(newState);
}

void ToggleOnStateChange::ProcessStateChange(bool state) {
    // Stored before the calls run, so that one which reports the same state again has no effect.
    currentState = state;
    (state ? onEnable : onDisable).Invoke();
}

void ToggleOnStateChange::Describe(TypeDescription<ToggleOnStateChange> type) {
    type.Base<CoreBehaviour>()
        .Fields<&ToggleOnStateChange::onEnable, &ToggleOnStateChange::onDisable>()
        .Methods<&ToggleOnStateChange::ProcessNewStateChange>();
}
DESCRIBED_TYPE(ToggleOnStateChange, "Norvex.ToggleOnStateChange")

}
