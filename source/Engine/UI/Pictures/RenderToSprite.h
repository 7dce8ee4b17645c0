#pragma once

#include "Engine/UI/Binding/ComponentBinder.h"
#include "Engine/UI/Pictures/RenderToSpriteService.h"
#include "Hostside/Canvas/Image.h"

// Components that show sprites, particles and meshes of the world on a canvas, where they can be masked, faded and
// scrolled.
namespace Norvex {

// Renders its subject into a texture. Within a screen, this begins when the screen is bound, and ends when it is
// hidden. Elsewhere it begins as soon as the component is created.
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
    // Called when the texture has changed or gone. An image without a texture must be hidden, or it would be a white
    // square.
    virtual void OnRenderTextureUpdated() = 0;
    void ShowOn(RawImage *image) const;

private:
    Ref<SceneObject> Subject;
    // The box around the subject that is rendered. If null, its sides are one unit long.
    Ref<SubjectRenderBounds> renderBounds;
    // The texture's side is 2 to the power of this, in pixels.
    int32_t ResolutionDetail = 9;
    bool stencilMask = false;
    bool antiAliasing = false;

    Ref<Texture> renderTexture;
    // Whether the subject was a child of this object before it was moved away to be rendered. Then it is destroyed with
    // this object.
    bool ownsSubject = false;
    bool hasRendered = false;
    bool isBound = false;
    bool applicationQuitting = false;
};

class RenderToSprite final : public RenderToSpriteBase {
public:
    // The box to render around a subject. Id is that of the subject's DataIdBehavior.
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
    // By default the image on the same object.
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
