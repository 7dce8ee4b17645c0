/*
 * Slides an object between its place and a point one screen away. Animate works out both ends,
 * stores the callback and starts Move, which shifts the object frame by frame and finishes in
 * Arrive. Arrive is also the shortcut to the end when another animation begins or the object is
 * disabled during a movement.
 */
#include "GameServices/crm/v3/popup/transitions/PopupTransition.h"

#include "Foundation/Describe.h"
#include "GameServices/log/Logger.h"
#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Window/Screen.h"

namespace gs::crm::v3::popup::transitions {

using containers::PopupAnimation;

void PopupTransition::Init(const PopupAnimation &introAnimation, const PopupAnimation &outroAnimation) {
    _introAnim = introAnimation;
    _outroAnim = outroAnimation;
}

void PopupTransition::Animate(bool intro, Action animFinished) {
    const PopupAnimation &animation = intro ? _introAnim : _outroAnim;
    // An object that does not move stays where it is, in the intro as well as in the outro.
    if (animation.IsStatic() || !IsActiveAndEnabled())
        return animFinished();
    RectTransform &transform = *GetRectTransform();
    // An outro that begins during the intro ends the intro.
    if (isMoving)
        Arrive();
    Vector2 beyond;
    try {
        beyond = PositionBeyond(animation.Direction(), intro);
    } catch (...) {
        if (intro)
            throw;
        LoggerFactory::GetLogger<PopupTransition>().Error("A popup cannot slide out", std::current_exception());
        return animFinished();
    }
    // The intro ends where the object stands now, so it must be in its final place before the
    // call. This has to be read before the object is moved away below.
    target = intro ? transform.AnchoredPosition() : beyond;
    if (intro)
        transform.SetAnchoredPosition(beyond);
    onArrival = std::move(animFinished);
    isMoving = true;
    StartRoutine(Move(target, animation.speed));
}

Vector2 PopupTransition::PositionBeyond(PopupAnimation::PopupDirection direction, bool intro) const {
    const CanvasScaler &scaler = Require(GetComponentInParent<CanvasScaler>(true), "canvas scaler");
    // The size of the screen in units of the canvas. The canvas itself has its size only after the next layout.
    const Vector2 pixels(Screen::Size());
    // For example, 1920 pixels at a scale factor of 2 are 960 units.
    const Vector2 screen = pixels / scaler.ScaleFactorFor(pixels);
    const Vector2 &present = GetRectTransform()->AnchoredPosition();
    // The intro starts on the side opposite to the direction, and the outro ends on the side it
    // names. With "up" and a height of 960, the intro rises from y = -960, and the outro leaves
    // for y = 960.
    const float side = intro ? -1 : 1;
    switch (direction) {
    case PopupAnimation::PopupDirection::left:
        return {-side * screen.x, present.y};
    case PopupAnimation::PopupDirection::right:
        return {side * screen.x, present.y};
    case PopupAnimation::PopupDirection::up:
        return {present.x, side * screen.y};
    case PopupAnimation::PopupDirection::down:
        return {present.x, -side * screen.y};
    }
    throw OutOfRangeError("direction");
}

Routine PopupTransition::Move(Vector2 destination, float speed) {
    RectTransform &transform = *GetRectTransform();
    float advanced = 0;
    co_await WaitForEndOfFrame();
    while (Math::Distance(transform.AnchoredPosition(), destination) > MinimumDistanceThreshold) {
        // Each step covers a growing share of the distance that is left, so the movement speeds
        // up. With a delta of 0.02 and a speed of 3 the shares are 0, 0.06, 0.12 and so on: 1000
        // units shrink to 940, then to 827.2. A share of 1 reaches the destination.
        transform.SetAnchoredPosition(Math::Lerp(transform.AnchoredPosition(), destination, std::min(advanced, 1.0f)));
        advanced += FrameTime::Delta() * speed;
        co_await WaitForEndOfFrame();
    }
    transform.SetAnchoredPosition(destination);
    co_await WaitForEndOfFrame();
    Arrive();
}

void PopupTransition::Arrive() {
    // When the call comes from outside Move, the routine would otherwise go on and arrive a second
    // time.
    StopAllRoutines();
    GetRectTransform()->SetAnchoredPosition(target);
    isMoving = false;
    // The state is cleared before the callback runs, so the callback can start the next animation.
    std::exchange(onArrival, nullptr)();
}

void PopupTransition::OnDisabled() {
    if (isMoving && !Host()->IsEnding())
        Arrive();
}

void PopupTransition::Describe(TypeDescription<PopupTransition> type) { type.Base<RectComponent>(); }
DESCRIBED_TYPE(PopupTransition, "gs.crm.v3.popup.transitions.PopupTransition")

}
