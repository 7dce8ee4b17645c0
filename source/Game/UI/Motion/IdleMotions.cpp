/*
 * Moves, scales, rotates and animates objects frame by frame, without clips. SimplePulse runs as a
 * routine that must be started, while the other components work from their update callbacks. The
 * pulse, the rotation, the texture scrolling and the shake scale their steps by the frame time, so
 * their speed doesn't depend on the frame rate. UiSpriteAnimator leaves the timing to its base
 * class and only supplies the image and the conditions for running.
 */
#include "Game/UI/Motion/IdleMotions.h"

#include "Foundation/Describe.h"
#include "Foundation/Random.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

void SimplePulse::StartPulse() {
    // Starting a running pulse has no effect, so two routines never advance currentTime together.
    if (pulseRoutine.IsOver())
        pulseRoutine = StartRoutine(Pulse());
}

Routine SimplePulse::Pulse() {
    // PingPong can't work with a length of 0, so the pulse ends at once if the duration isn't
    // positive.
    while (duration > 0) {
        currentTime += FrameTime::Delta();
        // PingPong runs from 0 to duration and back. With a duration of 1 and an offset of 0.1,
        // the scale goes from 0.95 to 1.05; a duration of 2 widens this to 0.9 to 1.1.
        const float scale = 1 + pulseScaleOffset * (Math::PingPong(currentTime, duration) - duration / 2);
        rootTransform->SetLocalScale({scale, scale, 1});
        co_await NextFrame();
    }
}

void RotateContinuously::OnUpdate() {
    Transform &spun = TransformOverride ? *TransformOverride : *GetTransform();
    spun.Rotate(Vector3(RotationX, RotationY, RotationZ) * (Multiplier * FrameTime::Delta()));
}

void UvScroller::OnLateUpdate() {
    for (const ScrollParam &entry : scrollParams) {
        if (!entry.rawImage)
            continue;
        // Textures are clamped when they are loaded, which would smear their edges here.
        if (Texture *texture = entry.rawImage->Texture())
            texture->SetWrap(WrapMode::Repeat);
        const Rect uv = entry.rawImage->UvRect();
        const Vector2 moved = uv.Position() + entry.scrollSpeed * FrameTime::Delta();
        // Whole textures make no difference to a repeating image, so only the fraction is kept,
        // which stops the offset from growing and losing precision. The sign stays: -1.1 becomes
        // -0.1.
        entry.rawImage->SetUvRect({{std::fmod(moved.x, 1.0f), std::fmod(moved.y, 1.0f)}, uv.Size()});
    }
}

void UiSpriteAnimator::OnStart() {
    SpriteAnimator::OnStart();
    // Without sprites there is nothing to play, so the whole image object is hidden.
    if (sprites.empty() && imageRenderer)
        imageRenderer->Host()->SetActive(false);
}

void UiSpriteAnimator::OnUpdate() {
    if (imageRenderer && (!animatedComponentsSceneObject || animatedComponentsSceneObject->IsActiveSelf()))
        SpriteAnimator::OnUpdate();
}

void UiSpriteAnimator::SetFlipBookSprite(Sprite *sprite) {
    if (imageRenderer)
        imageRenderer->SetSprite(sprite);
}

// Interpolates between two vectors, both their direction in the plane and their length.
static Vector3 SwungBetween(const Vector3 &from, const Vector3 &to, float part) {
    // A zero vector has no direction to turn from or to.
    if (from == Vector3::Zero || to == Vector3::Zero)
        return Math::Lerp(from, to, part);
    // Halfway from (2, 0) to (0, 4), the result is turned by 45 degrees and has a length of 3.
    const Quaternion turn = Quaternion::Euler(0, 0, Math::SignedAngle(from.XY(), to.XY()) * part);
    return turn * from.Normalized() * Math::Lerp(from.Magnitude(), to.Magnitude(), part);
}

void DynamicShakeTransform::Wander() {
    constexpr float reach = 10;
    // The square root spreads the points evenly over the disc; without it they would crowd around
    // the centre.
    const float distance = reach * std::sqrt(SharedRandom().NextFloat());
    oldRandomPos = randomPos;
    randomPos = Quaternion::Euler(0, 0, SharedRandom().NextFloat(0, 360)) * Vector3(distance, 0);
    randomTimer = offsetValue = 0;
}

void DynamicShakeTransform::OnUpdate() {
    // The timer passes frequency after 1 / frequency seconds, just when offsetValue reaches 1. At
    // a frequency of 2 it rises by 4 a second and passes 2 after half a second.
    randomTimer += frequency * frequency * FrameTime::Delta();
    if (randomTimer > frequency)
        Wander();
    // Wander picks points up to 10 away, so with a small magnitude most of them end up on the edge
    // of the allowed circle.
    randomPos = Math::ClampMagnitude(randomPos, magnitude);
    offsetValue = Math::Clamp01(offsetValue + FrameTime::Delta() * frequency);

    const Vector3 offset =
        SwungBetween(oldRandomPos, randomPos, offsetValue) * std::sin(FrameTime::SinceStart() * frequency);
    GetTransform()->SetLocalPosition(offset);
    // The rotation picks a point between two opposite tilts. At offset.x = 0.1 these are 18 and
    // -18 degrees: a rotation of -1 gives 18, 0 gives none and 1 gives -18.
    GetTransform()->SetRotation(Math::Slerp(Quaternion::Euler(0, 0, 180 * offset.x),
                                            Quaternion::Euler(0, 0, -180 * offset.x), (rotation + 1) / 2));
}

void SimplePulse::Describe(TypeDescription<SimplePulse> type) {
    type.Base<Component>()
        .Fields<&SimplePulse::rootTransform, &SimplePulse::duration, &SimplePulse::pulseScaleOffset>()
        .Methods<&SimplePulse::StartPulse, &SimplePulse::StopPulse>();
}
void RotateContinuously::Describe(TypeDescription<RotateContinuously> type) {
    type.Base<Norvex::AbstractBindableComponent>()
        .Fields<&RotateContinuously::TransformOverride, &RotateContinuously::RotationX, &RotateContinuously::RotationY,
                &RotateContinuously::RotationZ, &RotateContinuously::Multiplier>();
}
void UvScroller::ScrollParam::Describe(TypeDescription<ScrollParam> type) {
    type.Fields<&ScrollParam::rawImage, &ScrollParam::scrollSpeed>();
}
void UvScroller::Describe(TypeDescription<UvScroller> type) {
    type.Base<Component>().Fields<&UvScroller::scrollParams>();
}
void UiSpriteAnimator::Describe(TypeDescription<UiSpriteAnimator> type) {
    type.Base<Norvex::SpriteAnimator>()
        .Fields<&UiSpriteAnimator::imageRenderer, &UiSpriteAnimator::animatedComponentsSceneObject>();
}
void DynamicShakeTransform::Describe(TypeDescription<DynamicShakeTransform> type) {
    using Self = DynamicShakeTransform;
    type.Base<Component>().Fields<&Self::magnitude, &Self::frequency, &Self::rotation>();
}

DESCRIBED_TYPE(SimplePulse, "Tarrowby.SimplePulse")
DESCRIBED_TYPE(RotateContinuously, "Tarrowby.RotateContinuously")
DESCRIBED_TYPE(UvScroller, "Tarrowby.UvScroller")
DESCRIBED_TYPE(UiSpriteAnimator, "Tarrowby.UiSpriteAnimator")
DESCRIBED_TYPE(DynamicShakeTransform, "Tarrowby.DynamicShakeTransform")

}
