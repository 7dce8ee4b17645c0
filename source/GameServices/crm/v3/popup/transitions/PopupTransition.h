#pragma once

#include "Foundation/Signal.h"
#include "GameServices/crm/v3/popup/containers/PopupSettings.h"
#include "Hostside/Canvas/RectTransform.h"

namespace gs::crm::v3::popup::transitions {

// Slides its object in from beyond the screen, and out again.
class PopupTransition final : public RectComponent {
public:
    // The distance from its destination at which the popup counts as arrived, in units of the canvas.
    static constexpr float MinimumDistanceThreshold = 0.3f;

    static void Describe(TypeDescription<PopupTransition> type);

    void Init(const containers::PopupAnimation &introAnimation, const containers::PopupAnimation &outroAnimation);
    // Calls the callback when the movement ends, or at once if there is none to see. A mistake in the settings throws
    // an error in the intro, but only skips the outro, as the popup must still close.
    void Animate(bool intro, Action animFinished);

protected:
    // A popup that is hidden while it moves jumps to the end of the movement.
    void OnDisabled() override;

private:
    Routine Move(Vector2 destination, float speed);
    void Arrive();
    // The position outside the screen where the movement begins or ends.
    Vector2 PositionBeyond(containers::PopupAnimation::PopupDirection direction, bool intro) const;

    containers::PopupAnimation _introAnim;
    containers::PopupAnimation _outroAnim;
    Vector2 target;
    // Called at the end of the movement. Empty unless the popup is moving.
    Action onArrival;
    bool isMoving = false;
};

}
