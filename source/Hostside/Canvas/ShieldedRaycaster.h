#pragma once

#include "Hostside/Canvas/EventSystem.h"

namespace Hostside {

// The raycaster of a window that opens over something else. While its shield is up, all touches on the canvas end at
// the raycaster's own object, and nothing else on the canvas receives them.
class ShieldedRaycaster : public GraphicRaycaster {
public:
    // Call this when the window opens. If it opens by itself, the shield stays up for half a second, since a tap would
    // still be meant for what was there before. A window that opens at most longestAnswer seconds after a click is
    // treated as the answer to that click, and accepts taps at once.
    void GuardFirstMoment(float longestAnswer = 0.5f);
    void EndFirstMoment() { endOfFirstMoment = 0; }

    void Raycast(const Vector2 &screen, std::vector<RaycastHit> &hits) override;

    static void Describe(TypeDescription<ShieldedRaycaster> type);

protected:
    virtual bool IsShieldUp() const;

private:
    // When the shield of GuardFirstMoment goes down, in seconds of real time since the start.
    float endOfFirstMoment = 0;
};

}

using namespace Hostside;
