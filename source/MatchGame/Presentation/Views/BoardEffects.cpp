/*
 * Two of these components run on countdowns: a call from outside sets the remaining time, and
 * OnUpdate subtracts each frame's time, then fades the overlay or closes the portal once it has
 * run out. The third only holds settings on a template, from which a static function works out a
 * starting point.
 */
#include "MatchGame/Presentation/Views/BoardEffects.h"

#include "Engine/UI/Layout/CameraService.h"
#include "Foundation/Describe.h"
#include "Hostside/Drawing/Camera.h"
#include "Hostside/Frames/FrameTime.h"

namespace MatchGame {

// --- The dark overlay ---

void BoardOverlay::Display(float seconds) {
    timeLeft = std::max(timeLeft, seconds);
    Host()->SetActive(true);
}

void BoardOverlay::OnUpdate() {
    // Fading out starts only when the time is up, so the overlay outlasts it: with a speed of 2
    // and a maxAlpha of 0.5, by about 0.25 seconds.
    timeLeft -= FrameTime::Delta();
    alpha = std::clamp(alpha + (timeLeft >= 0 ? speed : -speed) * FrameTime::Delta(), 0.0f, maxAlpha);
    if (spriteRenderer)
        spriteRenderer->SetColor(spriteRenderer->Color().WithAlpha(alpha));
    if (alpha == 0)
        Host()->SetActive(false);
}

void BoardOverlay::Describe(TypeDescription<BoardOverlay> type) {
    type.Base<Component>().Fields<&BoardOverlay::spriteRenderer, &BoardOverlay::maxAlpha, &BoardOverlay::speed>();
}
DESCRIBED_TYPE(BoardOverlay, "MatchGame.BoardOverlay")

// --- Portals ---

void PortalEffectComponent::PlayOpenAnimation() {
    // Read before the time is reset, so that a block passing through an open portal extends the
    // time without triggering the opening again.
    const bool wasClosed = currentOpenTime <= 0;
    currentOpenTime = openTime;
    if (wasClosed && blockView)
        blockView->TriggerAnimation(animOpenKey.Get());
}

void PortalEffectComponent::OnUpdate() {
    if (currentOpenTime <= 0)
        return;
    currentOpenTime -= FrameTime::Delta();
    if (currentOpenTime <= 0 && blockView)
        blockView->TriggerAnimation(animCloseKey.Get());
}

void PortalEffectComponent::Describe(TypeDescription<PortalEffectComponent> type) {
    using Self = PortalEffectComponent;
    type.Base<Component>().Fields<&Self::blockView, &Self::animOpenKey, &Self::animCloseKey, &Self::openTime>();
}
DESCRIBED_TYPE(PortalEffectComponent, "MatchGame.PortalEffectComponent")

std::optional<Vector3> DooberParams::FixedStartOf(const Component *prototype) {
    const auto *params = prototype ? prototype->GetComponent<DooberParams>() : nullptr;
    const Camera *camera = params && params->useViewportStartPosition ? Norvex::ICameraService::Main() : nullptr;
    if (!camera)
        return {};
    // Only x and y of the offset count, so the origin's depth serves both conversions. An origin
    // seen at (0.5, 0.5) with an offset of (0.25, 0) gives the world point seen at (0.75, 0.5).
    const Vector3 seen = camera->WorldToViewportPoint(Vector3::Zero) + Vector3(params->viewportOffset.XY());
    return Vector3(camera->ViewportToWorldPoint(seen).XY());
}

void DooberParams::Describe(TypeDescription<DooberParams> type) {
    type.Base<Component>().Fields<&DooberParams::useViewportStartPosition, &DooberParams::viewportOffset>();
}
DESCRIBED_TYPE(DooberParams, "MatchGame.DooberParams")

}
