/*
 * Gets a texture of the subject from the render service and shows it in one or several images.
 * LoadSubject stores the texture and calls OnRenderTextureUpdated, where the derived class passes
 * its images to ShowOn; UnloadSubject gives the texture back and, unless it is kept in memory,
 * calls the same hook without one, which hides the images. hasRendered ties the two together: it
 * makes repeated loads do nothing and is reset by each unload.
 */
#include "Engine/UI/Pictures/RenderToSprite.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Binding/DataIdBehavior.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace Norvex {

void RenderToSpriteBase::OnCreated() {
    BindableCanvasComponent::OnCreated();
    if (!FindBinder())
        LoadSubject();
}

void RenderToSpriteBase::OnDestroyed() {
    BindableCanvasComponent::OnDestroyed();
    if (!hasRendered || applicationQuitting)
        return;
    UnloadSubject(ownsSubject ? SpriteUnloadType::FreeMemoryAndDestroySubject : SpriteUnloadType::FreeFromMemory);
}

void RenderToSpriteBase::Bind() {
    isBound = true;
    LoadSubject();
}

void RenderToSpriteBase::LoadSubject() {
    const ServiceRef<IRenderToSpriteService> service;
    if (hasRendered || !Subject || !service)
        return;
    // Must be found out before the load, which moves the subject away from this object. The old
    // value counts too: after KeepInMemory the subject is still parked elsewhere, and the test
    // alone would give false.
    ownsSubject = ownsSubject || Subject->GetTransform()->IsChildOf(GetTransform());
    if (!renderBounds)
        renderBounds = GetOrAddComponent<SubjectRenderBounds>();
    renderTexture = service->LoadRenderResource(*Subject, *renderBounds, ResolutionDetail, stencilMask, antiAliasing);
    // hasRendered stays false here, so a later call can try again.
    if (!renderTexture) {
        Services::GetLogger<RenderToSpriteBase>().Error("Failed to generate a render texture from the Subject {0}.",
                                                        Subject->Name());
        return;
    }
    OnRenderTextureUpdated();
    hasRendered = true;
}

void RenderToSpriteBase::UnloadSubject(SpriteUnloadType unloadType) {
    if (const ServiceRef<IRenderToSpriteService> service; Subject && service)
        service->UnloadRenderResource(Subject.Get(), unloadType);
    if (unloadType == SpriteUnloadType::FreeMemoryAndDestroySubject)
        Subject = nullptr;
    // A freed subject is back at its parent, so the next load can decide anew who owns it. A kept
    // one is still parked, and the flag is the only record.
    if (unloadType != SpriteUnloadType::KeepInMemory)
        ownsSubject = false;
    renderTexture = nullptr;
    // With KeepInMemory the images aren't told, and keep the texture that the service still holds.
    if (std::exchange(hasRendered, false) && unloadType != SpriteUnloadType::KeepInMemory)
        OnRenderTextureUpdated();
}

SceneObject *RenderToSpriteBase::GetSubjectInstance() const {
    const ServiceRef<IRenderToSpriteService> service;
    return Subject && service ? service->GetResourceInstance(*Subject) : nullptr;
}

void RenderToSpriteBase::SetSubjectInstance(SceneObject *subjectInstance, SubjectRenderBounds *renderBoundsInstance) {
    if (Subject == subjectInstance)
        return;
    // The old subject must be unloaded while Subject still points to it. It is made inactive, not
    // destroyed, even if it was owned.
    UnloadSubject(SpriteUnloadType::FreeFromMemory);
    Subject = subjectInstance;
    renderBounds = renderBoundsInstance;
    // When not bound, the subject is only stored, and rendering waits for Bind or a call of
    // LoadSubject.
    if (isBound)
        LoadSubject();
}

void RenderToSpriteBase::ShowOn(RawImage *image) const {
    if (!image)
        return;
    image->SetTexture(renderTexture.Get());
    image->SetEnabled(bool(renderTexture));
}

void RenderToSprite::OnCreated() {
    // Has to precede the base call, which may load at once and then needs the image in
    // OnRenderTextureUpdated.
    if (!ImageContainer)
        ImageContainer = GetComponent<RawImage>();
    RenderToSpriteBase::OnCreated();
}

void RenderToSprite::SetSubjectInstance(SceneObject *subjectInstance, SubjectRenderBounds *renderBoundsInstance) {
    const DataIdBehavior *id = subjectInstance ? subjectInstance->GetComponent<DataIdBehavior>() : nullptr;
    // A subject whose id is listed gets the listed box, which overwrites the values in the bounds
    // that were passed. Without an id or an entry, the bounds go on unchanged, and if they are
    // null, LoadSubject falls back on this object's own. All this comes before the base call
    // because that may render at once.
    const auto framing = id ? std::ranges::find(subjects, id->GuidString(), &SubjectData::Id) : subjects.end();
    if (framing != subjects.end()) {
        if (!renderBoundsInstance)
            renderBoundsInstance = GetOrAddComponent<SubjectRenderBounds>();
        renderBoundsInstance->center = framing->center;
        renderBoundsInstance->size = framing->size;
    }
    RenderToSpriteBase::SetSubjectInstance(subjectInstance, renderBoundsInstance);
}

void MultiTargetRenderToSprite::OnRenderTextureUpdated() {
    for (const Ref<RawImage> &image : ImageContainers)
        ShowOn(image.Get());
}

// --- Descriptions ---

void RenderToSpriteBase::Describe(TypeDescription<RenderToSpriteBase> type) {
    // The texture and the flags are not described, as they belong to the current load and start
    // afresh with each component.
    type.Base<AbstractBindableComponent>()
        .Fields<&RenderToSpriteBase::Subject, &RenderToSpriteBase::renderBounds, &RenderToSpriteBase::ResolutionDetail,
                &RenderToSpriteBase::stencilMask, &RenderToSpriteBase::antiAliasing>()
        .Methods<&RenderToSpriteBase::LoadSubject>();
}
void RenderToSprite::SubjectData::Describe(TypeDescription<SubjectData> type) {
    type.Fields<&SubjectData::Id, &SubjectData::center, &SubjectData::size>();
}
void RenderToSprite::Describe(TypeDescription<RenderToSprite> type) {
    type.Base<RenderToSpriteBase>().Fields<&RenderToSprite::ImageContainer, &RenderToSprite::subjects>();
}
void MultiTargetRenderToSprite::Describe(TypeDescription<MultiTargetRenderToSprite> type) {
    type.Base<RenderToSpriteBase>().Fields<&MultiTargetRenderToSprite::ImageContainers>();
}
DESCRIBED_TYPE(RenderToSpriteBase, "Norvex.RenderToSpriteBase")
DESCRIBED_TYPE(RenderToSprite, "Norvex.RenderToSprite")
DESCRIBED_TYPE(MultiTargetRenderToSprite, "Norvex.MultiTargetRenderToSprite")

}
