/*
 * Places a bubble above or below its target, switches on the matching arrow and keeps the bubble
 * inside the view. Show and ShowInWorldSpace activate and place it, then start ShowRoutine, which
 * corrects the position and lets it grow. ChooseSide settles side, size and pivots before any
 * offset is applied; KeepOnScreen then shifts the contents or turns the bubble sideways. placedFor
 * holds the target position that was last used: while it is set, OnLateUpdate follows the target,
 * and clearing it leaves the bubble where it is.
 */
#include "Game/UI/Tooltips/GenericTooltip.h"

#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Layout/CameraService.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Canvas/Slider.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Text/Label.h"
#include "Hostside/Window/Screen.h"

namespace Tarrowby {

void GenericTooltip::SetTitle(std::string_view text) { title->SetText(text); }
void GenericTooltip::EnableTitle(bool isEnabled) { title->Host()->SetActive(isEnabled); }

// --- Showing and hiding ---

void GenericTooltip::SetTargetRectPosition(RectTransform *rect) {
    // A visible bubble is hidden before it gets another target, so it doesn't jump across the
    // screen. Setting the same target again changes nothing.
    if (targetRectPosition != rect && Host()->IsActiveSelf())
        HideInstant();
    targetRectPosition = rect;
}

void GenericTooltip::Show(bool closesOnClick, float autoHideAfterDelay) {
    if (IsHeld())
        return;
    try {
        Activate();
        canCloseOnClick = closesOnClick;
        if (targetRectPosition)
            SetPosition(targetRectPosition->Position());
        SetArrowDirection();
        // Show can be called again while the bubble is up; removing the handler first keeps it
        // from being registered twice.
        turnHandlers.Remove();
        turnHandlers.Add<Norvex::ScreenOrientationChangeEvent>(this, &GenericTooltip::OnScreenTurned);
        BeginShow(ShowRoutine(autoHideAfterDelay));
    } catch (...) {
        // A failure while placing the bubble is logged and doesn't reach the caller.
        Norvex::CaughtExceptionLogger::Error(std::current_exception(), Type::OfObject(*this));
    }
}

void GenericTooltip::ShowAt(SceneObject &object) {
    SetTargetRectPosition(object.GetComponent<RectTransform>());
    Show();
}

void GenericTooltip::ShowInWorldSpace(const Vector3 &position, bool adjustForArrow,
                                      std::optional<bool> setCanCloseOnClick) {
    Activate();
    // Without a value, the setting of the previous showing is kept.
    canCloseOnClick = setCanCloseOnClick.value_or(canCloseOnClick);
    // This position was given by the caller, so OnLateUpdate must not pull the bubble back to the
    // target.
    placedFor.reset();
    tooltipContainerRect->SetPosition(position);
    if (adjustForArrow) {
        // The bubble stands at the given position, but the side is chosen by where the target is,
        // if there is one.
        const Vector3 target = targetRectPosition ? targetRectPosition->Position() : position;
        const float offset = ChooseSide(target);
        tooltipContainerRect->SetLocalPosition(tooltipContainerRect->LocalPosition().XY() + Vector2(0, offset));
        Norvex::Services::GetLogger<GenericTooltip>().Debug("DirY set to {0}; Target Rect Position: {1}",
                                                            arrowDirection == ArrowDirection::Top ? "Top" : "Bottom",
                                                            Format("({0}, {1}, {2})", target.x, target.y, target.z));
    } else {
        arrowDirection = ArrowDirection::Top;
    }
    SetArrowDirection();
    // A negative delay means that the bubble doesn't hide by itself.
    BeginShow(ShowRoutine(-1));
}

Routine GenericTooltip::ShowRoutine(float autoHideAfterDelay) {
    // KeepOnScreen measures the contents, so the layout of this frame has to be finished first.
    co_await WaitForEndOfFrame();
    if (keepOnScreen)
        KeepOnScreen();
    StartShowTween.Invoke();
    co_await Grow();
    // With a delay of zero or less, the bubble stays until something else hides it.
    if (autoHideAfterDelay <= 0 || IsAnimating())
        co_return;
    co_await WaitForSeconds(autoHideAfterDelay);
    BeginHide();
}

// Moves the bubble along if its target has moved.
void GenericTooltip::OnLateUpdate() {
    // Only a bubble at its full scale follows its target, so one that is still growing isn't moved
    // here.
    if (!placedFor || !targetRectPosition || targetRectPosition->Position() == *placedFor || IsHiding() ||
        container->LocalScale() != Vector3::One)
        return;
    SetPosition(targetRectPosition->Position());
    SetArrowDirection();
    if (keepOnScreen)
        KeepOnScreen();
}

void GenericTooltip::OnScreenTurned() {
    // A coroutine needs an active object to run on.
    if (targetRectPosition && Host()->IsActiveInHierarchy())
        StartRoutine(FollowTarget());
}

// Waits until the screen has been laid out again, and then moves the bubble to its target.
Routine GenericTooltip::FollowTarget() {
    co_await NextFrame();
    co_await WaitForEndOfFrame();
    if (!targetRectPosition)
        co_return;
    SetPosition(targetRectPosition->Position());
    SetArrowDirection();
    if (keepOnScreen)
        KeepOnScreen();
}

void GenericTooltip::HideInstant() {
    // A running tween would overwrite the scale and the alpha set below.
    StopTween();
    container->SetLocalScale(Vector3::Zero);
    canvasGroup->SetAlpha(0);
    // Deactivating the object calls OnDisabled, which would call HideInstant again without this
    // flag.
    isVanishing = true;
    Host()->SetActive(false);
    isVanishing = false;
    HideTweenComplete.Raise();
}

void GenericTooltip::OnDisabled() {
    turnHandlers.Remove();
    // If something else disables the object, the hide is completed here, so that scale, alpha and
    // listeners end up as after a normal one. An object that is being destroyed is left alone.
    if (!IsHiding() && !isVanishing && !Host()->IsEnding())
        HideInstant();
}

void GenericTooltip::OnHidden() {
    HideTweenComplete.Raise();
    // Listeners are dropped once they were called, so after this hide they must register again to
    // hear of the next.
    HideTweenComplete.Clear();
}

// --- Arrows ---

const Ref<Image> &GenericTooltip::ArrowOf(ArrowDirection direction) const {
    switch (direction) {
    case ArrowDirection::Left:
        return ArrowLeft;
    case ArrowDirection::Right:
        return ArrowRight;
    case ArrowDirection::Bottom:
        return ArrowBottom;
    default:
        return ArrowTop;
    }
}

void GenericTooltip::SetArrowDirection() {
    for (const ArrowDirection side :
         {ArrowDirection::Left, ArrowDirection::Right, ArrowDirection::Top, ArrowDirection::Bottom}) {
        // A tooltip may lack some of its arrows; those sides are skipped.
        if (ArrowOf(side))
            ArrowOf(side)->Host()->SetActive(side == arrowDirection);
    }
}

void GenericTooltip::CopyArrowDirection(const GenericTooltip &other) {
    arrowDirection = other.arrowDirection;
    SetArrowDirection();
}

void GenericTooltip::CopyContainerLocalPosition(const GenericTooltip &other) {
    // The copied place doesn't belong to this bubble's target, so following ends here.
    placedFor.reset();
    container->SetLocalPosition(other.container->LocalPosition());
}

// --- Position ---

const Camera *GenericTooltip::ViewCamera() const {
    const Canvas *canvas = Canvas::Of(*this);
    // A canvas in the world, or none at all, is seen by the main camera; in other modes the
    // canvas's own camera counts, and that can be null.
    return canvas && canvas->Mode() != CanvasMode::World ? canvas->WorldCamera() : Norvex::ICameraService::Main();
}

std::array<Vector3, 2> GenericTooltip::GetScreenWorldCorners() const {
    const Camera *camera = ViewCamera();
    // Without a camera, positions are taken as pixels, so the view reaches from zero to the
    // screen's size.
    if (!camera)
        return {Vector3::Zero, Vector2(Screen::Size())};
    return {camera->ViewportToWorldPoint({0, 0, camera->NearClip()}),
            camera->ViewportToWorldPoint({1, 1, camera->NearClip()})};
}

// Calculated from the view, since the camera isn't at the world's centre in levels.
Vector3 GenericTooltip::ViewCenter() const {
    const auto [min, max] = GetScreenWorldCorners();
    return (min + max) / 2;
}

// True puts the bubble above its target, with the arrow at the bottom. If both directions are
// forced, down wins. Otherwise a target in the lower half of the view gets the bubble above it,
// where there is more room.
bool GenericTooltip::GetDirY(const Vector3 &position) const {
    if (forceDirectionDown || forceDirectionUp)
        return !forceDirectionDown;
    return preserveArrowDirection ? arrowDirection == ArrowDirection::Bottom : position.y < ViewCenter().y;
}

float GenericTooltip::ChooseSide(const Vector3 &position) {
    const bool isAbove = GetDirY(position);
    arrowDirection = isAbove ? ArrowDirection::Bottom : ArrowDirection::Top;
    // The text may have just changed, so the layout is rebuilt before the container takes over its
    // size.
    Layout::RebuildImmediately(contents.Get());
    container->SetSize(contents->Size());
    // The pivot lies on the edge that faces the target, so a taller bubble extends away from it.
    // The returned offset adds the gap in the same direction: up for a bubble above, down for one
    // below.
    SetPivots({0.5f, isAbove ? 0.0f : 1.0f});
    return isAbove ? tooltipVerticalOffset : -tooltipVerticalOffset;
}

// Also moves the contents back into the container, since KeepOnScreen may have moved them.
void GenericTooltip::SetPivots(const Vector2 &pivot) {
    container->SetPivot(pivot);
    contents->SetPivot(pivot);
    contents->SetLocalPosition({0, 0, contents->LocalPosition().z});
}

void GenericTooltip::SetPosition(const Vector3 &position) {
    // The position only decides the side and is remembered for OnLateUpdate. The place itself
    // comes from targetRectPosition, or is the local origin without one.
    placedFor = position;
    const float offset = ChooseSide(position);
    const Vector3 target = GetTooltipTargetPos(targetRectPosition.Get());
    container->SetLocalPosition({ClampSideways(target.x), target.y + offset});
    // KeepOnScreen has to measure the bubble at its full size, before it grows.
    if (keepOnScreen)
        container->SetLocalScale(Vector3::One);
}

float GenericTooltip::ClampSideways(float x) const {
    constexpr float margins = 80;
    if (!scrollBar)
        return x;
    // A bar 1000 wide with a handle of 0.2 leaves 800 - 80 = 720. An x of 180 sets the value to
    // 0.75, and reading it back gives 720 * 0.25 = 180. The value is read back so that the bar's
    // own limits apply: if it stops at 1, an x of 500 becomes 360.
    const float way = scrollBar->GetRectTransform()->Width() * (1 - scrollBar->Size()) - margins;
    // The handle has no room to move, so the bubble stays in the middle.
    if (way <= 0)
        return 0;
    scrollBar->SetValue(x / way + 0.5f);
    return way * (scrollBar->Value() - 0.5f);
}

static Vector3 MiddleSeenFrom(const RectTransform &space, const RectTransform &rect) {
    // The way through world space makes this work for rects with different parents.
    return space.InverseTransformPoint(rect.TransformPoint(rect.Rect().Center()));
}

Vector3 GenericTooltip::GetTooltipTargetPos(const RectTransform *rect) const {
    if (!rect)
        return {};
    return useLegacyPositionCode ? GetTooltipTargetPosLegacy(*rect) : MiddleSeenFrom(*tooltipContainerRect, *rect);
}

Vector3 GenericTooltip::GetTooltipTargetPosLegacy(const RectTransform &rect) const {
    const Vector2 middle = MiddleSeenFrom(*tooltipContainerRect, rect).XY();
    // Limits the middle to between zero and the container's size: at 400 by 300, (-20, 350)
    // becomes (0, 300).
    return Math::Min(Math::Max(middle, Vector2::Zero), tooltipContainerRect->Size());
}

Vector3 GenericTooltip::GetScreenOverlapOffset(const RectTransform &rect) const {
    const auto [min, max] = GetScreenWorldCorners();
    Vector3 offset;
    // Only the sides are checked; y stays 0. If the view begins at 0, a corner at -30 with a
    // padding of 10 gives 40, which moves that edge to 10.
    for (const Vector3 &corner : rect.WorldCorners()) {
        if (corner.x < min.x)
            offset.x = min.x - corner.x + screenEdgePadding;
        if (corner.x > max.x)
            offset.x = max.x - corner.x - screenEdgePadding;
    }
    return offset;
}

bool GenericTooltip::ShouldOffscreenAdjust(const Vector3 &position, const Vector3 &offset) const {
    if (!offscreenAdjustable)
        return false;
    const Camera *camera = ViewCamera();
    const float pixels =
        camera ? camera->WorldToScreenPoint(position + offset).x - camera->WorldToScreenPoint(position).x : offset.x;
    const Vector4 border = backgroundImage->Sprite() ? backgroundImage->Sprite()->Border() : Vector4();
    // The part of the background along which the arrow can sit. A width of 300 with borders of 20
    // and an arrow of 40 leaves 220, so at a canvas scale of 1 a shift of 110 pixels or more would
    // carry the arrow into a corner.
    const float straight = backgroundImage->GetRectTransform()->Width() - border.x - border.z -
                           CurrentArrow()->GetRectTransform()->Width();
    return std::abs(pixels) >= backgroundImage->Canvas()->ScaleFactor() * straight / 2;
}

void GenericTooltip::KeepOnScreen() {
    constexpr float sideOffset = 20;
    const Vector3 position = contents->Position();
    const Vector3 offset = GetScreenOverlapOffset(*contents);
    // For a small shift only the contents move; the container stays at the target. The offset is
    // zero if the bubble already fits.
    if (!ShouldOffscreenAdjust(position, offset))
        return contents->SetPosition(position + offset);

    // A larger shift turns the bubble sideways instead. In the left half of the view its left edge
    // becomes the pivot and carries the arrow, so it extends towards the middle. x is kept, and y
    // is calculated again from the target.
    const bool isLeft = container->Position().x < ViewCenter().x;
    const float x = container->LocalPosition().x;
    SetPivots({isLeft ? 0.0f : 1.0f, 0.5f});
    arrowDirection = isLeft ? ArrowDirection::Left : ArrowDirection::Right;
    const bool isAbove = GetDirY(targetRectPosition ? targetRectPosition->Position() : position);
    container->SetLocalPosition(
        {x, GetTooltipTargetPos(targetRectPosition.Get()).y + (isAbove ? sideOffset : -sideOffset)});
    SetArrowDirection();
}

void GenericTooltip::Describe(TypeDescription<GenericTooltip> type) {
    using Self = GenericTooltip;
    // Under the name "Show", events reach ShowUntilTap, not the Show that takes a delay.
    type.Base<AbstractTooltip>()
        .Fields<&Self::tooltipContainerRect, &Self::contents, &Self::title, &Self::scrollBar, &Self::ArrowRight,
                &Self::ArrowLeft, &Self::ArrowTop, &Self::ArrowBottom, &Self::backgroundImage,
                &Self::targetRectPosition, &Self::keepOnScreen, &Self::screenEdgePadding, &Self::preserveArrowDirection,
                &Self::forceDirectionUp, &Self::forceDirectionDown, &Self::offscreenAdjustable,
                &Self::tooltipVerticalOffset, &Self::useLegacyPositionCode>()
        .Method<&Self::ShowUntilTap>("Show")
        .Method<&Self::ShowAt>("ShowAt")
        .Methods<&Self::HideInstant>();
}

DESCRIBED_TYPE(GenericTooltip, "Tarrowby.GenericTooltip")

}
