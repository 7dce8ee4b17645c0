#pragma once

#include "Foundation/Signal.h"
#include "GameServices/crm/v3/popup/containers/PopupSettings.h"
#include "Hostside/Canvas/RectTransform.h"

namespace gs::crm::v3::popup::transitions {

// Slides its object in from beyond the screen, and out again.
class PopupTransition final : public RectComponent {
public:
    // In units of the canvas.
    static constexpr float MinimumDistanceThreshold = 0.3f;

    static void Describe(TypeDescription<PopupTransition> type);

    void Init(const containers::PopupAnimation &introAnimation, const containers::PopupAnimation &outroAnimation);
    // Calls back when it is over: within this call where nothing moves, or nobody could see it. An intro with a fault
    // is an error, while an outro with one is left out: the popup has to go.
    void Animate(bool intro, Action animFinished);

protected:
    // Who hides the popup on its way finds it at the end of it.
    void OnDisabled() override;

private:
    Routine Move(Vector2 destination, float speed);
    void Arrive();
    // Of the screen beyond which it begins or ends.
    Vector2 PositionBeyond(containers::PopupAnimation::PopupDirection direction, bool intro) const;

    containers::PopupAnimation _introAnim;
    containers::PopupAnimation _outroAnim;
    Vector2 target;
    // None while nothing moves.
    Action onArrival;
    bool isMoving = false;
};

}
