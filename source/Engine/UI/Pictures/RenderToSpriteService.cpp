/*
 * Parks subjects in a row along the x axis, gives each a camera and a texture, and keeps the three
 * together in a map by the subject's instance id. The service decides whether a subject is already
 * loaded, and the manager does the work in the scene. The order matters: SetupCamera aims at the
 * place that SetupSubject has chosen, and SetupRenderTexture needs that camera. Freeing takes the
 * entry out of the map, returns or destroys the subject, and then has the manager remove the
 * camera and texture and close the gap in the row.
 */
#include "Engine/UI/Pictures/RenderToSpriteService.h"

#include "Engine/Services/Launch/AssetTemplateInstaller.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Drawing/Renderer.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Scene/Transform.h"

#include <cmath>
#include <numbers>

namespace Norvex {

// --- Subjects and cameras ---

void IRenderToSpriteManager::MoveRenderersToLayer(const ComponentAccess &root) {
    // Reaches the renderers that exist now. One added below the root later keeps its own layer
    // until this is called again.
    for (const Renderer *renderer : root.GetComponentsInChildren<Renderer>(true))
        renderer->Host()->SetLayer(Layers::Named(LayerName));
}

void RenderToSpriteManager::SetupSubject(SceneObject &subject, const SubjectRenderBounds &renderBounds) {
    Transform &place = *subject.GetTransform();
    place.SetParent(SubjectContainer->GetTransform());
    // The subject stands in the middle of a slot twice as wide as its box. With lastXPosition 10
    // and size.x 3 it is placed at 13 and takes 10 to 16; a next one of size.x 1 is placed at 17.
    place.SetPosition({lastXPosition + renderBounds.size.x, Config.offscreenY, renderBounds.center.z});
    place.SetLocalScale(Vector3::One);
    MoveRenderersToLayer(subject);
    occupiedSpaces.push_back({&subject, 2 * renderBounds.size.x});
    lastXPosition += occupiedSpaces.back().width;
}

Camera &RenderToSpriteManager::SetupCamera(SceneObject &subject, const SubjectRenderBounds &renderBounds) {
    Camera &camera = *Instantiate(Config.cameraTemplate, CameraContainer->GetTransform());
    camera.SetBackgroundColor(Color::Clear);
    // The orthographic size is half the height of the view. For size.x 3 it is 1.5, and as the
    // texture is square, the camera shows 3 units both ways.
    camera.SetOrthographicSize(renderBounds.size.x / 2);

    const Vector3 reach = renderBounds.size - renderBounds.center;
    const float extent = std::max({reach.x, reach.y, reach.z});
    // Dividing by 360 instead of 180 converts to radians and halves in one step: 60 degrees become
    // pi / 6.
    const float halfAngle = camera.FieldOfView() * std::numbers::pi_v<float> / 360;
    // With extent 1, a field of view of 60 degrees and the default cameraDistance 2, this is 0.5 +
    // 2 / (2 * 0.577), about 2.23.
    const float distance = extent * 0.5f + extent * Config.cameraDistance / (2 * std::tan(halfAngle));
    Transform &place = *camera.GetTransform();
    const Vector3 middle = subject.GetTransform()->TransformPoint(renderBounds.center);
    // Only x and y of the step back are used, and z is fixed at -1. So the distance matters for a
    // tilted camera, while one that looks straight along z is placed right at the middle of the
    // box.
    place.SetPosition({(middle - place.Forward() * distance).XY(), -1});
    // As a child of the subject, the camera moves along when CloseGapOf shifts the subject.
    place.SetParent(subject.GetTransform());
    return camera;
}

Owned<RenderTexture> RenderToSpriteManager::SetupRenderTexture(Camera &cam, int32_t detail, bool, bool antiAliasing) {
    // Details outside 0 to 13 are clamped: 9 gives 512 pixels, and 20 gives 8192 like 13.
    const int side = 1 << std::clamp(detail, 0, 13);
    Owned<RenderTexture> texture = RenderTexture::Create(side, side, "SetupRenderTexture", antiAliasing ? 2 : 1);
    // The camera gets a plain pointer and the caller the ownership, so the caller must keep the
    // texture as long as the camera draws.
    cam.SetTargetTexture(texture.get());
    return texture;
}

void RenderToSpriteManager::DestroySprite(RenderSliceData &sliceData) {
    if (sliceData.camera) {
        // Switched off at once, since a camera without its texture would draw on the screen.
        sliceData.camera->SetEnabled(false);
        Destroy(sliceData.camera->Host());
    }
    sliceData.texture = nullptr;
    CloseGapOf(sliceData.subject);
}

// Takes the subject's slot out of the row and moves the later ones left by its width. With widths
// 6, 2 and 4, the subjects stand at 3, 7 and 10 and lastXPosition is 12; without the first, the
// others stand at 1 and 4 and lastXPosition is 6.
void RenderToSpriteManager::CloseGapOf(const Ref<SceneObject> &subject) {
    auto space = std::ranges::find(occupiedSpaces, subject, &Occupier::subject);
    if (space == occupiedSpaces.end()) {
        Services::GetLogger<RenderToSpriteManager>().Error("No occupier entry found for: {0}",
                                                           subject ? subject->Name() : "");
        return;
    }
    // Copied because the erase below destroys the entry.
    const float width = space->width;
    lastXPosition -= width;
    for (space = occupiedSpaces.erase(space); space != occupiedSpaces.end(); ++space) {
        // A subject may have been destroyed elsewhere while its entry is still in the row.
        if (Transform *place = space->subject ? space->subject->GetTransform() : nullptr)
            place->SetPosition(place->Position() + Vector3::Left * width);
    }
}

void RenderToSpriteManager::Park(Camera *camera) {
    if (!camera)
        return;
    camera->GetTransform()->SetParent(SubjectContainer->GetTransform());
    camera->GetTransform()->SetPosition({lastXPosition, Config.offscreenY, 0});
    // Twice the orthographic size is the full height of the view, and also its width if the
    // texture is square: size 5 takes up 10 units.
    lastXPosition += 2 * camera->OrthographicSize();
}

// --- The service ---

Texture *RenderToSpriteService::LoadRenderResource(SceneObject &go, const SubjectRenderBounds &renderBounds,
                                                   int32_t detail, bool depth, bool antiAliasing) {
    // A loaded subject keeps its camera and texture, so other bounds, detail or flags have no
    // effect until it is freed. The camera is enabled because KeepInMemory may have switched it
    // off.
    if (const auto known = renderSliceMap.find(go.InstanceId()); known != renderSliceMap.end()) {
        known->second.camera->SetEnabled(true);
        return known->second.texture.get();
    }
    if (!manager) {
        Services::GetLogger<RenderToSpriteService>().Error("RenderManager is null for subject: {0}", go.Name());
        return nullptr;
    }
    RenderSliceData slice;
    slice.subject = &go;
    // Must be read before SetupSubject, which puts the subject under the container.
    slice.originalParent = go.GetTransform()->Parent();
    manager->SetupSubject(go, renderBounds);
    // A subject that was freed earlier was left inactive and would not be drawn.
    go.SetActive(true);
    slice.camera = &manager->SetupCamera(go, renderBounds);
    slice.texture = manager->SetupRenderTexture(*slice.camera, detail, depth, antiAliasing);
    // The slice is moved into the map, so the pointer is taken from the stored entry, which owns
    // the texture from here on.
    return (renderSliceMap[go.InstanceId()] = std::move(slice)).texture.get();
}

void RenderToSpriteService::UnloadRenderResource(SceneObject *subject, SpriteUnloadType unloadType) {
    if (!subject) {
        Services::GetLogger<RenderToSpriteService>().Warn("Subject is null!");
        return;
    }
    const auto found = renderSliceMap.find(subject->InstanceId());
    if (found == renderSliceMap.end())
        return;
    if (unloadType == SpriteUnloadType::KeepInMemory)
        return found->second.camera->SetEnabled(false);

    // The extracted node keeps the slice alive outside the map until the end of the method, so
    // DestroySprite can still use its camera, texture and subject.
    const auto slice = renderSliceMap.extract(found);
    if (unloadType == SpriteUnloadType::FreeMemoryAndDestroySubject)
        Destroy(subject);
    else {
        // Made inactive before it returns to its parent, so that it doesn't show up in the game.
        subject->SetActive(false);
        subject->GetTransform()->SetParent(slice.mapped().originalParent.Get());
    }
    if (manager)
        manager->DestroySprite(slice.mapped());
}

// The instance is the subject itself, since loading moves the object and makes no copy.
SceneObject *RenderToSpriteService::GetResourceInstance(const SceneObject &subject) const {
    if (const auto found = renderSliceMap.find(subject.InstanceId()); found != renderSliceMap.end())
        return found->second.subject.Get();
    Services::GetLogger<RenderToSpriteService>().Warn("Failed to find instance attached to the given subject: {0}",
                                                      subject.Name());
    return nullptr;
}

void RenderToSpriteService::Park(Camera *camera) {
    if (manager)
        manager->Park(camera);
}

// --- Descriptions ---

void SubjectRenderBounds::Describe(TypeDescription<SubjectRenderBounds> type) {
    type.Base<Component>().Fields<&SubjectRenderBounds::center, &SubjectRenderBounds::size>();
}
void RenderToSpriteManager::RenderToSpriteConfig::Describe(TypeDescription<RenderToSpriteConfig> type) {
    using Self = RenderToSpriteConfig;
    type.Fields<&Self::cameraTemplate, &Self::offscreenY, &Self::cameraDistance>();
}
void RenderToSpriteManager::Describe(TypeDescription<RenderToSpriteManager> type) {
    type.Base<Component>()
        .Interface<IRenderToSpriteManager>()
        .Fields<&RenderToSpriteManager::Config, &RenderToSpriteManager::SubjectContainer,
                &RenderToSpriteManager::CameraContainer>();
}
void RenderToSpriteService::Describe(TypeDescription<RenderToSpriteService> type) {
    // The manager comes in as a pointer that can be null, which is why loading, unloading and
    // parking test it.
    type.Interface<IRenderToSpriteService>().Constructor<IRenderToSpriteManager *>();
}
using RenderToSpriteManagerInstaller = AssetTemplateInstaller<IRenderToSpriteManager, RenderToSpriteManager>;
using RenderToSpriteServiceInstaller = AbstractServiceInstaller<IRenderToSpriteService, RenderToSpriteService>;
DESCRIBED_TYPE(SubjectRenderBounds, "Norvex.SubjectRenderBounds")
DESCRIBED_TYPE(RenderToSpriteManager, "Norvex.RenderToSpriteManager")
DESCRIBED_TYPE(RenderToSpriteManagerInstaller, "Norvex.RenderToSpriteManagerInstaller")
DESCRIBED_TYPE(RenderToSpriteService, "Norvex.RenderToSpriteService")
DESCRIBED_TYPE(RenderToSpriteServiceInstaller, "Norvex.RenderToSpriteServiceInstaller")

}
