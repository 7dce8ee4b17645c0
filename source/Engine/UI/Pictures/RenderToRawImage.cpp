/*
 * Draws what a camera sees into a square texture for a canvas image, and keeps follower cameras
 * aligned with a leader. Each update compares camera and resolution with those seen before: a new
 * resolution drops the texture, and a camera that is new or has no target is set up, with a new
 * texture if none is left.
 */
#include "Engine/UI/Pictures/RenderToRawImage.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Pictures/RenderToSpriteService.h"
#include "Foundation/Describe.h"

namespace Norvex {

void RenderToRawImage::OnUpdate() {
    // The prior value starts at -1, so the first update with the default 9 comes here too and
    // finds no texture. Later, DestroyTexture takes the target from the camera, so the next
    // condition holds and a new texture is made in the same update.
    if (std::exchange(priorResolutionDetail, resolutionDetail) != resolutionDetail)
        DestroyTexture();
    if (cameraComponent && (cameraComponent != priorCamera || !cameraComponent->TargetTexture()))
        SetUpCamera();
}

void RenderToRawImage::SetUpCamera() {
    priorCamera = cameraComponent;
    if (!renderTexture)
        MakeTexture();
    Camera &camera = *cameraComponent;
    camera.SetBackgroundColor(Color::Clear);
    camera.SetCullingMask(Layers::Mask({IRenderToSpriteManager::LayerName}));
    camera.SetTargetTexture(renderTexture.get());
    camera.SetOrthographic(true);
    camera.SetEnabled(true);
    IRenderToSpriteManager::MoveRenderersToLayer(camera);
    if (const ServiceRef<IRenderToSpriteService> service; service)
        service->Park(&camera);
}

void RenderToRawImage::MakeTexture() {
    // The default 9 gives 512 pixels. Values outside 0 to 13 are clamped, so the side is 1 to
    // 8192.
    const int side = 1 << std::clamp(resolutionDetail, 0, 13);
    renderTexture = RenderTexture::Create(side, side, "RenderToRawImage.RenderTexture");
    if (!image)
        image = GetOrAddComponent<RawImage>();
    image->SetTexture(renderTexture.get());
}

void RenderToRawImage::DestroyTexture() {
    if (!renderTexture)
        return;
    if (priorCamera) {
        priorCamera->SetTargetTexture(nullptr);
        priorCamera->SetEnabled(false);
    }
    if (image)
        image->SetTexture(nullptr);
    renderTexture = nullptr;
}

void RenderToRawImage::OnDestroyed() {
    DestroyTexture();
    // Once parked, the camera has another parent and would outlive this object. One that is still
    // a child goes with it.
    if (cameraComponent && cameraComponent->GetTransform()->Parent() != GetTransform())
        Destroy(cameraComponent->Host());
}

void CameraSynchronizer::OnUpdate() {
    for (const Ref<Camera> &follower : followers) {
        if (!leader || !follower)
            continue;
        follower->GetTransform()->SetPosition(leader->GetTransform()->Position());
        follower->GetTransform()->SetRotation(leader->GetTransform()->Rotation());
        follower->SetOrthographicSize(leader->OrthographicSize());
    }
}

void RenderToRawImage::Describe(TypeDescription<RenderToRawImage> type) {
    type.Base<Component>()
        .Fields<&RenderToRawImage::cameraComponent, &RenderToRawImage::resolutionDetail, &RenderToRawImage::image>();
}
void CameraSynchronizer::Describe(TypeDescription<CameraSynchronizer> type) {
    type.Base<Component>().Fields<&CameraSynchronizer::leader, &CameraSynchronizer::followers>();
}
DESCRIBED_TYPE(RenderToRawImage, "Norvex.RenderToRawImage")
DESCRIBED_TYPE(CameraSynchronizer, "Norvex.CameraSynchronizer")

}
