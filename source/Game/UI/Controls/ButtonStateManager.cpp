/*
 * Pulses without a delay and keeps the time in a member, so a new routine resumes at the size
 * where the last one stopped.
 */
#include "Game/UI/Controls/ButtonStateManager.h"

#include "Foundation/Describe.h"
#include "Hostside/Frames/FrameTime.h"

namespace Tarrowby {

Routine ButtonStateManager::PulseButtonRoutine() {
    while (true) {
        // The time stands still while pulsing isn't allowed.
        if (MayPulse())
            ShowPulse(currentTime += FrameTime::Delta());
        co_await NextFrame();
    }
}

void ButtonStateManager::Describe(TypeDescription<ButtonStateManager> type) { type.Base<ButtonStateController>(); }
DESCRIBED_TYPE(ButtonStateManager, "Tarrowby.ButtonStateManager")

}
