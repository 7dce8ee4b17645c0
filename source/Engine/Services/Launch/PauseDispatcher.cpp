/*
 * Turns the host's pause callbacks into events and drops repeated ones.
 */
#include "Engine/Services/Launch/PauseDispatcher.h"

#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Norvex {

void PauseDispatcher::OnApplicationPause(bool isPaused) {
    // Stores the new state and compares the old one. From the initial true, the calls false,
    // false, true send a resume, nothing, and a pause.
    if (std::exchange(currentPauseState, isPaused) == isPaused)
        return;
    ApplicationPauseEvent event;
    event.paused = isPaused;
    if (const auto events = Services::Event())
        events->Dispatch(event);
}

void PauseDispatcher::Describe(TypeDescription<PauseDispatcher> type) { type.Base<Component>(); }
DESCRIBED_TYPE(PauseDispatcher, "Norvex.PauseDispatcher")

}
