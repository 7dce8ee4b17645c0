#pragma once

#include "Hostside/Canvas/EventSystem.h"

#include <limits>

namespace Hostside {

// The raycaster of a canvas that appears over something else, or in its place. While its shield is up, only the
// raycaster's own object receives touches on the canvas.
class ShieldedRaycaster : public GraphicRaycaster {
public:
    // Called when the canvas appears; call it also when it shows something new, since taps may still be meant for what
    // was there before. In the first moment, none reaches the canvas. A finger that has gone on tapping at one place
    // since then is heard after a pause, and soon without one, too.
    void RaiseShield();
    void LowerShield();

    void Raycast(const Vector2 &screen, std::vector<RaycastHit> &hits) override;

    static void Describe(TypeDescription<ShieldedRaycaster> type);

protected:
    void OnEnabled() override;
    void OnUpdate() override;
    // Whether the shield is up at this point of the screen.
    virtual bool IsShieldUp(const Vector2 &screen) const;

private:
    static constexpr float notYet = std::numeric_limits<float>::infinity();

    // Since when the player sees what the shield guards, in seconds of real time since the start.
    float raisedAt = notYet;
    int raisedInFrame = 0;
};

}

using namespace Hostside;
