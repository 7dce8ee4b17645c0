#pragma once

#include "Hostside/Canvas/EventSystem.h"

namespace Hostside {

// The raycaster of a window that opens over something else. While its shield is up, only the raycaster's own object
// receives touches on the canvas.
class ShieldedRaycaster : public GraphicRaycaster {
public:
    // Call this when the window opens, since taps may still be meant for what was there before. In the first moment,
    // none reaches the window. A finger that has gone on tapping at one place since then is heard after a pause, and
    // soon without one, too.
    void RaiseShield();
    void LowerShield();

    void Raycast(const Vector2 &screen, std::vector<RaycastHit> &hits) override;

    static void Describe(TypeDescription<ShieldedRaycaster> type);

protected:
    // Whether the shield is up at this point of the screen.
    virtual bool IsShieldUp(const Vector2 &screen) const;

private:
    // When RaiseShield was called, in seconds of real time since the start.
    float raisedAt = 0;
};

}

using namespace Hostside;
