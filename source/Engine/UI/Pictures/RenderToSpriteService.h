#pragma once

#include "Hostside/Drawing/Camera.h"
#include "Hostside/Scene/SceneObject.h"

#include <map>

// A canvas cannot show things of the world. Such subjects are parked side by side on a strip far from what is played,
// where each has a camera of its own that draws it into a texture.
namespace Norvex {

enum class SpriteUnloadType : int32_t {
    // The subject goes back to its parent, switched off.
    FreeFromMemory,
    // Only the camera rests, until the next load.
    KeepInMemory,
    FreeMemoryAndDestroySubject,
};

// The box that the camera has to frame, in the subject's space.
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

// Keeps the strip.
class IRenderToSpriteManager {
public:
    // What the cameras on the strip see.
    static constexpr std::string_view LayerName = "RenderToSlice";
    static void MoveRenderersToLayer(const ComponentAccess &root);

    virtual ~IRenderToSpriteManager() = default;
    virtual void SetupSubject(SceneObject &subject, const SubjectRenderBounds &renderBounds) = 0;
    virtual Camera &SetupCamera(SceneObject &subject, const SubjectRenderBounds &renderBounds) = 0;
    // Its side has 2 to the power of the detail pixels. Render textures have a depth buffer whether they need it or
    // not.
    virtual Owned<RenderTexture> SetupRenderTexture(Camera &cam, int32_t detail, bool depth, bool antiAliasing) = 0;
    virtual void DestroySprite(RenderSliceData &sliceData) = 0;
    // Finds a place for a camera that brings its subjects with it.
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

    // Where the strip ends.
    float lastXPosition = 0;
    std::vector<Occupier> occupiedSpaces;
};

class IRenderToSpriteService {
public:
    virtual ~IRenderToSpriteService() = default;
    // The same subject gets the same texture until it is freed. None without a manager.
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
    // By the instance ids of their subjects.
    std::map<uint32_t, RenderSliceData> renderSliceMap;
};

}
