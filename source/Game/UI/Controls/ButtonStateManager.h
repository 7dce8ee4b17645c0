#pragma once

#include "Game/UI/Controls/ButtonStateController.h"

namespace Tarrowby {

// The ButtonStateController of the map's buttons. Its pulse begins at once, and continues where it was stopped.
class ButtonStateManager final : public ButtonStateController {
public:
    static void Describe(TypeDescription<ButtonStateManager> type);

private:
    Routine PulseButtonRoutine() override;

    float currentTime = 0;
};

}
