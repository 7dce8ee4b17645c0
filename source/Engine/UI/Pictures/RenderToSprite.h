#pragma once

#include "Engine/UI/Binding/ComponentBinder.h"
#include "Engine/UI/Pictures/RenderToSpriteService.h"
#include "Hostside/Canvas/Image.h"

// What shows sprites, particles and meshes of the world on a canvas, where they can be masked, faded and scrolled.
namespace Norvex {

// Has its subject drawn from when its screen is bound until that is hidden; outside a screen, from the start.
class RenderToSpriteBase : public BindableCanvasComponent {
public:
    void LoadSubject();
    void UnloadSubject(SpriteUnloadType unloadType);
    SceneObject *GetSubjectInstance() const;
    virtual void SetSubjectInstance(SceneObject *subjectInstance, SubjectRenderBounds *renderBoundsInstance);

    void Bind() override;
    void Unbind() override { isBound = false; }
    void OnHideComplete() override { UnloadSubject(SpriteUnloadType::FreeFromMemory); }

    static void Describe(TypeDescription<RenderToSpriteBase> type);

protected:
    void OnCreated() override;
    void OnDestroyed() override;
    void OnApplicationQuit() override { applicationQuitting = true; }
    // Also when it has gone: an image without a texture would be a white square.
    virtual void OnRenderTextureUpdated() = 0;
    void ShowOn(RawImage *image) const;

private:
    Ref<SceneObject> Subject;
    // Without any, a unit around the subject.
    Ref<SubjectRenderBounds> renderBounds;
    // The texture's side has 2 to the power of this pixels.
    int32_t ResolutionDetail = 9;
    bool stencilMask = false;
    bool antiAliasing = false;

    Ref<Texture> renderTexture;
    // It stood below this object before it went to the strip, and ends with it.
    bool ownsSubject = false;
    bool hasRendered = false;
    bool isBound = false;
    bool applicationQuitting = false;
};

class RenderToSprite final : public RenderToSpriteBase {
public:
    // How the subject with this DataIdBehavior is framed.
    struct SubjectData {
        std::string Id;
        Vector3 center;
        Vector3 size;
        static void Describe(TypeDescription<SubjectData> type);
    };

    int32_t SubjectCount() const { return int32_t(subjects.size()); }
    void SetSubjectInstance(SceneObject *subjectInstance, SubjectRenderBounds *renderBoundsInstance) override;

    static void Describe(TypeDescription<RenderToSprite> type);

protected:
    void OnCreated() override;
    void OnRenderTextureUpdated() override { ShowOn(ImageContainer.Get()); }

private:
    // By default the one beside it.
    Ref<RawImage> ImageContainer;
    std::vector<SubjectData> subjects;
};

class MultiTargetRenderToSprite final : public RenderToSpriteBase {
public:
    static void Describe(TypeDescription<MultiTargetRenderToSprite> type);

protected:
    void OnRenderTextureUpdated() override;

private:
    std::vector<Ref<RawImage>> ImageContainers;
};

}
