/*
 * Fades a light in or out as turning colliders enter and leave it. Contacts reach OnContact, which
 * picks out the colliders of the ring and starts Fade; that changes the light's alpha step by
 * step. Each light keeps a single running fade, while fadeTime comes from the shared settings.
 */
#include "Game/Map/Scenery/MarqueeLights.h"

#include "Foundation/Describe.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Scene/Transform.h"

namespace Tarrowby {

void MarqueeLightCollision::OnContact(const Collider2D &other, bool lightsUp) {
    // Only direct children of rotatingCollider count; other colliders that touch the light are
    // ignored.
    if (!rotatingColliderControl || !Host()->IsActiveInHierarchy() ||
        other.GetTransform()->Parent() != rotatingColliderControl->rotatingCollider.Get())
        return;
    // Stops the earlier fade, or an exit soon after an enter would leave two routines setting the
    // same alpha.
    fade.Stop();
    fade = Fade(lightsUp, rotatingColliderControl->fadeTime);
    StartRoutine(fade);
}

Routine MarqueeLightCollision::Fade(bool lightsUp, float fadeTime) {
    // A fadeTime of 0 would mean dividing by zero below, so the light then keeps its alpha.
    if (!marqueeLight || fadeTime <= 0)
        co_return;
    for (float elapsed = 0; elapsed <= fadeTime; elapsed += FrameTime::Delta()) {
        // With a fadeTime of 0.4, after 0.1 seconds the alpha is 0.25 on the way up and 0.75 on
        // the way down.
        SetAlpha(lightsUp ? elapsed / fadeTime : 1 - elapsed / fadeTime);
        co_await WaitForSeconds(FrameTime::Delta());
    }
    // Sets the final value, since the last step of the fade seldom falls on its end.
    SetAlpha(lightsUp ? 1 : 0);
}

void MarqueeLightCollision::SetAlpha(float alpha) {
    if (!marqueeLight)
        return;
    // Reads the colour afresh each time, so only its alpha is changed.
    Color color = marqueeLight->Color();
    color.a = alpha;
    marqueeLight->SetColor(color);
}

void MarqueeLightRotatingCollider::Describe(TypeDescription<MarqueeLightRotatingCollider> type) {
    type.Base<Component>()
        .Fields<&MarqueeLightRotatingCollider::fadeTime, &MarqueeLightRotatingCollider::rotatingCollider>();
}

void MarqueeLightCollision::Describe(TypeDescription<MarqueeLightCollision> type) {
    type.Base<Component>()
        .Fields<&MarqueeLightCollision::rotatingColliderControl, &MarqueeLightCollision::marqueeLight>();
}

DESCRIBED_TYPE(MarqueeLightRotatingCollider, "Tarrowby.MarqueeLightRotatingCollider")
DESCRIBED_TYPE(MarqueeLightCollision, "Tarrowby.MarqueeLightCollision")

}
