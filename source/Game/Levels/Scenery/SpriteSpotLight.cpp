/*
 * Stretches an overlay sprite over the whole view of the main camera and tells its material where
 * the board lies, so that a window can be left there. SetSpotlightStates switches the two
 * separately, and UpdateSpotlight brings both up to date. The board's bounds go from world to
 * screen to viewport coordinates before they reach the material.
 */
#include "Game/Levels/Scenery/SpriteSpotLight.h"

#include "MatchGame/Presentation/BoardController.h"
#include "MatchGame/Presentation/ILevelManager.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Layout/CameraService.h"
#include "Engine/Utilities/SceneExtensions.h"
#include "Foundation/Describe.h"
#include "Hostside/Drawing/Camera.h"

namespace Tarrowby {

void SpriteSpotLight::SetSpotlightStates(bool overlayState, bool spotlightState) {
    overlayRenderer->SetEnabled(overlayState);
    spotLightState = spotlightState;
    // The material keeps the values it was last given, so switching off has to overwrite them with
    // a window of no size.
    if (spotLightState)
        UpdateSpotlight();
    else
        SetMaterialProperties({}, {});
}

void SpriteSpotLight::UpdateSpotlight() {
    using Norvex::SceneExtensions;
    FitSpriteRendererToCamera();
    // The sprite is fitted before this check because the overlay can be shown without a window.
    if (!spotLightState)
        return;
    const Camera &camera = *Norvex::ICameraService::Main();
    const Rect window =
        SceneExtensions::ScreenToViewport(SceneExtensions::ToScreenRect(BoardViewBounds(), camera), camera);
    SetMaterialProperties(window.Center(), window.Size());
}

void SpriteSpotLight::FitSpriteRendererToCamera() {
    const Camera &camera = *Norvex::ICameraService::Main();
    const Vector2 picture = overlayRenderer->Sprite()->Area().Size();
    // The orthographic size is half the height of the view. With size 5, aspect 0.5 and a picture
    // of 2 by 5, the view is 5 by 10 and the scale 2.5 by 2.
    const float height = 2 * camera.OrthographicSize();
    overlayRenderer->GetTransform()->SetLocalScale({height * camera.Aspect() / picture.x, height / picture.y, 1});
}

void SpriteSpotLight::SetMaterialProperties(const Vector2 &center, const Vector2 &size) {
    spotlightMaterial->SetFloat("_CenterX", center.x);
    spotlightMaterial->SetFloat("_CenterY", center.y);
    spotlightMaterial->SetFloat("_Width", size.x);
    spotlightMaterial->SetFloat("_Height", size.y);
}

Bounds SpriteSpotLight::BoardViewBounds() {
    const MatchGame::BoardView &view =
        Norvex::ServiceRef<MatchGame::ILevelManager>()->GetBoardController()->CurrentBoard()->View();
    const Vector2 size = view.TileWorldSize() * Vector2(view.Dimensions().XY());
    // Half the board's size is passed: 8 by 9 tiles of 1 by 1 give 4 by 4.5.
    return {view.WorldCenterPosition(), {size.x / 2, size.y / 2, 0}};
}

void SpriteSpotLight::Describe(TypeDescription<SpriteSpotLight> type) {
    type.Base<CoreBehaviour>()
        .Fields<&SpriteSpotLight::overlayRenderer, &SpriteSpotLight::spotlightMaterial>()
        .Methods<&SpriteSpotLight::SetSpotlightStates, &SpriteSpotLight::UpdateSpotlight>();
}
DESCRIBED_TYPE(SpriteSpotLight, "Tarrowby.SpriteSpotLight")

}
