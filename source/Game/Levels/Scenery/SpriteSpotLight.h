#pragma once

#include "Engine/UI/Binding/CoreBehaviour.h"
#include "Hostside/Drawing/SpriteRenderer.h"

namespace Tarrowby {

// Darkens all that the main camera sees, but for a window over the board.
class SpriteSpotLight final : public Norvex::CoreBehaviour {
public:
    // Whether it darkens, and whether it has the window.
    void SetSpotlightStates(bool overlayState, bool spotlightState);
    // After the camera or the board has moved.
    void UpdateSpotlight();
    void FitSpriteRendererToCamera();
    // In parts of the view.
    void SetMaterialProperties(const Vector2 &center, const Vector2 &size);
    // In the world.
    static Bounds BoardViewBounds();

    static void Describe(TypeDescription<SpriteSpotLight> type);

private:
    Ref<SpriteRenderer> overlayRenderer;
    // The one that the overlay is drawn with, of the shader "drawing/Spotlight".
    Ref<Material> spotlightMaterial;

    bool spotLightState = false;
};

}
