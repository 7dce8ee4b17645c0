#include "Hostside/Canvas/PriceTag.h"

#include "Foundation/Describe.h"
#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Canvas/CanvasLoop.h"
#include "Hostside/Canvas/EventSystem.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Canvas/ShieldedRaycaster.h"
#include "Hostside/Drawing/Camera.h"
#include "Hostside/Frames/FrameTime.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace Hostside {

void PriceTag::Describe(TypeDescription<PriceTag> type) { type.Base<RectComponent>(); }
DESCRIBED_TYPE(PriceTag, "Hostside.PriceTag")

bool PriceTag::IsMeantAt(const Vector2 &screen) const {
    // In seconds. Nobody reacts sooner, and to read a price takes longer.
    constexpr float quickestReaction = 0.3f, quickestPurchase = 0.75f;
    const Canvas *canvas = Canvas::Of(*this);
    const Camera *camera = canvas ? canvas->WorldCamera() : nullptr;
    const float now = FrameTime::UnscaledSinceStart();
    float firstTap = now;
    bool isTappingElsewhere = false;
    for (const TappedPlace &place : EventSystem::Taps()) {
        if (place.IsNear(screen) || GetRectTransform()->ContainsScreenPoint(place.point, camera))
            firstTap = std::min(firstTap, place.first);
        else
            isTappingElsewhere |= place.last >= seenSince;
    }
    // A finger that was here before the player could react just goes on. So does one that came a little later, if he
    // taps elsewhere, too, as with two thumbs in turn.
    return now >= seenSince + quickestPurchase &&
           firstTap >= seenSince + (isTappingElsewhere ? quickestPurchase : quickestReaction);
}

void PriceTag::OnEnabled() {
    seenSince = never;
    nextLook = FrameTime::UnscaledSinceStart();
}

// Looks before anything moves in this frame, so at what the player sees now: the last frame's picture.
void PriceTag::OnUpdate() {
    // To look in every frame would cost more than it is worth.
    constexpr float betweenLooks = 0.1f;
    const float now = FrameTime::UnscaledSinceStart();
    if (now <= nextLook)
        return;
    nextLook = now + betweenLooks;
    if (!IsInSight())
        seenSince = never;
    else if (seenSince == never)
        seenSince = now;
}

// Returns what the masks around the rectangle show of it, in its own coordinates.
static Rect ShownPartOf(const RectTransform &rect) {
    Vector2 low = rect.Rect().Min(), high = rect.Rect().Max();
    const Matrix4x4 toLocal = rect.WorldToLocal();
    for (const Transform *level = rect.Parent(); level; level = level->Parent()) {
        const auto *mask = level->GetComponent<RectMask>();
        if (!mask || !mask->IsActiveAndEnabled())
            continue;
        const std::array<Vector3, 4> corners = mask->GetRectTransform()->WorldCorners();
        low = Math::Max(low, toLocal.MultiplyPoint(corners[0]).XY());
        high = Math::Min(high, toLocal.MultiplyPoint(corners[2]).XY());
    }
    return Rect::MinMax(low, high);
}

bool PriceTag::IsInSight() const {
    const EventSystem *fingers = EventSystem::Current();
    const Canvas *canvas = Canvas::Of(*this);
    const auto *button = GetComponent<Selectable>();
    const Rect shown = ShownPartOf(*GetRectTransform());
    if (!fingers || !canvas || (button && !button->IsInteractable()) || shown.width <= 0 || shown.height <= 0)
        return false;
    const Vector3 middle = GetTransform()->TransformPoint(shown.Center());
    const Camera *camera = canvas->WorldCamera();
    const std::vector<RaycastHit> hits =
        fingers->RaycastAll((camera ? camera->WorldToScreenPoint(middle) : middle).XY());
    if (hits.empty())
        return false;
    const SceneObject &top = *hits.front().object;
    // A window's shield keeps fingers off, but hides nothing.
    return top.GetTransform()->IsChildOf(GetTransform()) ||
           (top.GetComponent<ShieldedRaycaster>() && GetTransform()->IsChildOf(top.GetTransform()));
}

void PriceTag::Nod() {
    // One that can't be used at all would promise too much.
    if (const auto *button = GetComponent<Selectable>(); button && !button->IsInteractable())
        return;
    if (!noddedAt)
        scaleAtRest = scaleInNod = GetTransform()->LocalScale();
    noddedAt = FrameTime::UnscaledSinceStart();
}

void PriceTag::OnLateUpdate() {
    if (!noddedAt)
        return;
    constexpr float duration = 0.3f, growth = 0.15f;
    const float part = (FrameTime::UnscaledSinceStart() - *noddedAt) / duration;
    // Something else may scale the button meanwhile, such as the clip that brings it in.
    if (GetTransform()->LocalScale() != scaleInNod)
        scaleAtRest = GetTransform()->LocalScale();
    if (part >= 1)
        return EndNod();
    scaleInNod = scaleAtRest * (1 + growth * std::sin(part * std::numbers::pi_v<float>));
    GetTransform()->SetLocalScale(scaleInNod);
}

void PriceTag::EndNod() {
    if (std::exchange(noddedAt, {}))
        GetTransform()->SetLocalScale(scaleAtRest);
}

}
