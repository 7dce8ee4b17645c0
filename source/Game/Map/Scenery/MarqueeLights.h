#pragma once

#include "Hostside/Canvas/Graphic.h"
#include "Hostside/Physics/Collider2D.h"

// A ring of lights that a turning arm of colliders lights up one after the other.
namespace Tarrowby {

// The settings that all lights of a ring share: the turning colliders that switch them on and off, and how many seconds
// a fade takes.
class MarqueeLightRotatingCollider final : public Component {
public:
    float fadeTime = 0;
    // The parent of the colliders that switch the lights.
    Ref<Transform> rotatingCollider;

    static void Describe(TypeDescription<MarqueeLightRotatingCollider> type);
};

// A light that fades in when one of the turning colliders touches it, and out when that leaves.
class MarqueeLightCollision final : public Component, public IContactListener {
public:
    void OnTriggerEnter(Collider2D &other) override { OnContact(other, true); }
    void OnTriggerExit(Collider2D &other) override { OnContact(other, false); }

    static void Describe(TypeDescription<MarqueeLightCollision> type);

private:
    void OnContact(const Collider2D &other, bool lightsUp);
    Routine Fade(bool lightsUp, float fadeTime);
    void SetAlpha(float alpha);

    Ref<MarqueeLightRotatingCollider> rotatingColliderControl;
    Ref<Graphic> marqueeLight;

    Routine fade;
};

}
