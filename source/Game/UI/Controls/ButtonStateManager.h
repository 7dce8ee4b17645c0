#pragma once

#include "Game/UI/Controls/ButtonStateController.h"

namespace Tarrowby {

// The ButtonStateController of the map's buttons. It pulses at once, and goes on from where it has stopped.
class ButtonStateManager final : public ButtonStateController {
public:
    static void Describe(TypeDescription<ButtonStateManager> type);

private:
    Routine PulseButtonRoutine() override;

    float currentTime = 0;
};

}
