#pragma once

#include "Hostside/Drawing/Camera.h"
#include "Hostside/Scene/SceneObject.h"

#include <map>

// Renders objects of the world into textures for a canvas, which can't show them directly. The objects are parked side
// by side far away from the game, each with its own camera.
namespace Norvex {

enum class SpriteUnloadType : int32_t {
    // Frees the camera and the texture. The rendered object goes back to its parent, and is inactive.
    FreeFromMemory,
    // Only disables the camera, until the next load.
    KeepInMemory,
    FreeMemoryAndDestroySubject,
};

// The box that the camera frames, in the subject's space.
class SubjectRenderBounds final : public Component {
public:
    Vector3 center;
    Vector3 size = Vector3::One;

    static void Describe(TypeDescription<SubjectRenderBounds> type);
};

struct RenderSliceData {
    Ref<Camera> camera;
    Ref<SceneObject> subject;
    Owned<RenderTexture> texture;
    Ref<Transform> originalParent;
};

// Sets up the rendering of an object into a texture, by a camera far away from the game.
class IRenderToSpriteManager {
public:
    // The layer of the subjects that are rendered to textures.
    static constexpr std::string_view LayerName = "RenderToSlice";
    static void MoveRenderersToLayer(const ComponentAccess &root);

    virtual ~IRenderToSpriteManager() = default;
    virtual void SetupSubject(SceneObject &subject, const SubjectRenderBounds &renderBounds) = 0;
    virtual Camera &SetupCamera(SceneObject &subject, const SubjectRenderBounds &renderBounds) = 0;
    // The texture's side is 2 to the power of the detail, in pixels. Render textures always have a depth buffer,
    // whatever the parameter says.
    virtual Owned<RenderTexture> SetupRenderTexture(Camera &cam, int32_t detail, bool depth, bool antiAliasing) = 0;
    virtual void DestroySprite(RenderSliceData &sliceData) = 0;
    // Moves a camera and the subjects below it to a free place far away from the game.
    virtual void Park(Camera *camera) = 0;
};

class RenderToSpriteManager final : public Component, public IRenderToSpriteManager {
public:
    struct RenderToSpriteConfig {
        Ref<Camera> cameraTemplate;
        float offscreenY = -1000;
        float cameraDistance = 2;
        static void Describe(TypeDescription<RenderToSpriteConfig> type);
    };

    void SetupSubject(SceneObject &subject, const SubjectRenderBounds &renderBounds) override;
    Camera &SetupCamera(SceneObject &subject, const SubjectRenderBounds &renderBounds) override;
    Owned<RenderTexture> SetupRenderTexture(Camera &cam, int32_t detail, bool depth, bool antiAliasing) override;
    void DestroySprite(RenderSliceData &sliceData) override;
    void Park(Camera *camera) override;

    static void Describe(TypeDescription<RenderToSpriteManager> type);

private:
    struct Occupier {
        Ref<SceneObject> subject;
        float width;
    };

    void CloseGapOf(const Ref<SceneObject> &subject);

    RenderToSpriteConfig Config;
    Ref<SceneObject> SubjectContainer;
    Ref<SceneObject> CameraContainer;

    // The x position at which the next subject is parked.
    float lastXPosition = 0;
    std::vector<Occupier> occupiedSpaces;
};

class IRenderToSpriteService {
public:
    virtual ~IRenderToSpriteService() = default;
    // Returns the subject's texture, which stays the same until it is freed; null if there is no
    // IRenderToSpriteManager.
    virtual Texture *LoadRenderResource(SceneObject &go, const SubjectRenderBounds &renderBounds, int32_t detail,
                                        bool depth, bool antiAliasing) = 0;
    virtual void UnloadRenderResource(SceneObject *subject, SpriteUnloadType unloadType) = 0;
    virtual SceneObject *GetResourceInstance(const SceneObject &subject) const = 0;
    virtual void Park(Camera *camera) = 0;
};

class RenderToSpriteService final : public IRenderToSpriteService {
public:
    explicit RenderToSpriteService(IRenderToSpriteManager *manager) : manager(manager) {}

    Texture *LoadRenderResource(SceneObject &go, const SubjectRenderBounds &renderBounds, int32_t detail, bool depth,
                                bool antiAliasing) override;
    void UnloadRenderResource(SceneObject *subject, SpriteUnloadType unloadType) override;
    SceneObject *GetResourceInstance(const SceneObject &subject) const override;
    void Park(Camera *camera) override;

    static void Describe(TypeDescription<RenderToSpriteService> type);

private:
    const Ref<IRenderToSpriteManager> manager;
    // By the subjects' instance ids.
    std::map<uint32_t, RenderSliceData> renderSliceMap;
};

}
