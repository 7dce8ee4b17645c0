#pragma once

#include "Hostside/Canvas/EventSystem.h"

namespace Hostside {

// The raycaster of a window that opens over something else. While its shield is up, only the raycaster's own object
// receives touches on the canvas.
class ShieldedRaycaster : public GraphicRaycaster {
public:
    // Call this when the window opens. Raises the shield for half a second, since taps may still be meant for what was
    // there before. After a click within the last longestAnswer seconds, the shield stays down: the player has probably
    // opened the window himself.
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
