#pragma once

#include "Engine/UI/Binding/CoreBehaviour.h"
#include "Hostside/Drawing/SpriteRenderer.h"

namespace Tarrowby {

// Darkens all that the main camera sees, but for a window over the board.
class SpriteSpotLight final : public Norvex::CoreBehaviour {
public:
    // overlayState darkens the view, and spotlightState opens the window in it.
    void SetSpotlightStates(bool overlayState, bool spotlightState);
    // Has to be called after the camera or the board has moved.
    void UpdateSpotlight();
    void FitSpriteRendererToCamera();
    // In viewport coordinates.
    void SetMaterialProperties(const Vector2 &center, const Vector2 &size);
    // In world coordinates.
    static Bounds BoardViewBounds();

    static void Describe(TypeDescription<SpriteSpotLight> type);

private:
    Ref<SpriteRenderer> overlayRenderer;
    // The material of the overlay, with the shader "drawing/Spotlight".
    Ref<Material> spotlightMaterial;

    bool spotLightState = false;
};

}
