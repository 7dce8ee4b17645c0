/*
 * Keeps the clothes on a pet's model in step with an Outfit. The outfit hands over an
 * AttachmentSet, LoadAttachmentPointAssets gives each attachment point its next piece and batches
 * the points that have to change, and LoadingComplete then switches them in one go. An
 * OutfitChange event asks the outfit for a new set and runs the same path again. OnCreated
 * connects the loader before it applies the first outfit, because the switch depends on the
 * loader's completion.
 */
#include "Game/Pets/Wardrobe/PetAvatarViewOutfitComponent.h"

#include "Game/Events/PetEvents.h"

#include "Engine/Services/EventService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using Norvex::Services;

void PetAvatarViewOutfitComponent::OnCreated() {
    if (!avatarView)
        avatarView = GetComponentInParent<AvatarView>(true);
    attachmentLoader.OnCompleteSuccess.Add(Delegate(this, &PetAvatarViewOutfitComponent::LoadingComplete));
    if (AutoApplyOutfit)
        SetDefaultOutfit();
}

void PetAvatarViewOutfitComponent::OnDestroyed() {
    StopListening();
    outfit.reset();
    ClearAttachments();
}

void PetAvatarViewOutfitComponent::StopListening() {
    // Handlers are only added along with an outfit, so this must run while `outfit` still holds
    // the old one. Without it, each call of SetOutfit would add one more handler for the same
    // event.
    if (const auto events = Services::Event(); events && outfit)
        handlers.Remove();
}

void PetAvatarViewOutfitComponent::SetDefaultOutfit() {
    WardrobeModule *wardrobe = WardrobeModule::Find();
    if (wardrobe && avatarView && avatarView->Avatar())
        SetOutfit(std::make_unique<Tarrowby::Outfit>(avatarView->Avatar(), *wardrobe, true, useNewAttachmentSystem));
}

void PetAvatarViewOutfitComponent::Dress(const AvatarView &pet) {
    auto *clothes = pet.GetComponentInChildren<PetAvatarViewOutfitComponent>(true);
    if (clothes && !clothes->Outfit())
        clothes->SetDefaultOutfit();
}

void PetAvatarViewOutfitComponent::SetOutfit(std::unique_ptr<Tarrowby::Outfit> newOutfit) {
    StopListening();
    outfit = std::move(newOutfit);
    if (outfit) {
        outfit->viewComponent = this;
        handlers.Add<OutfitChange>(this, &PetAvatarViewOutfitComponent::OnOutfitChange);
    }
    ApplyAttachmentSet();
}

void PetAvatarViewOutfitComponent::OnOutfitChange(OutfitChange &change) {
    // A change that names no avatar concerns every view, any other only the view of that avatar.
    if (!change.avatar || (avatarView && avatarView->Avatar() == change.avatar))
        ApplyAttachmentSet();
}

void PetAvatarViewOutfitComponent::ApplyAttachmentSet() {
    if (outfit)
        outfit->GetUpdatedAttachmentSet({this, [this](const AttachmentSet &set) { LoadAttachmentPointAssets(&set); }});
    else
        LoadAttachmentPointAssets(nullptr);
}

void PetAvatarViewOutfitComponent::LoadAttachmentPointAssets(const AttachmentSet *nextSet) {
    if (!attachmentLoader.IsComplete())
        attachmentLoader.Cancel();
    attachmentLoader.Reset();
    for (const Ref<AttachmentPoint> &point : attachmentPoints) {
        if (!point)
            continue;
        AttachmentDefinition *next = nextSet ? nextSet->Get(point->Id()) : nullptr;
        // With a hat in the last set and none in the next, `next` is null and HasPoint is true.
        // The point then joins the batch even if SetNextAttachment returns false, so that
        // LoadingComplete gets to switch it.
        const bool isTakenOff = !next && outfitAttachmentSet.HasPoint(point->Id());
        // SetNextAttachment is called for every point, even if neither set uses it: an earlier set whose loading was
        // cancelled may have left a piece on it.
        if (point->SetNextAttachment(next, skin) || isTakenOff)
            attachmentLoader.Add(*point);
    }
    // Records the set that was asked for, although its pieces may still be loading. The next call
    // compares with it.
    outfitAttachmentSet = nextSet ? *nextSet : AttachmentSet();
    if (attachmentLoader.Count() > 0)
        attachmentLoader.Execute();
}

void PetAvatarViewOutfitComponent::LoadingComplete() {
    // The items are copied before the batch is reset. A point that didn't load successfully is
    // left out of the switch.
    const std::vector<Ref<Norvex::ILoadable>> loaded = attachmentLoader.Items();
    attachmentLoader.Reset();
    for (const Ref<Norvex::ILoadable> &item : loaded) {
        auto *point = dynamic_cast<AttachmentPoint *>(item.Get());
        if (point && point->LoadState() == Norvex::LoadState::Success)
            point->SwitchAttachment();
    }
}

void PetAvatarViewOutfitComponent::ClearAttachments() {
    for (const Ref<AttachmentPoint> &point : attachmentPoints) {
        if (point)
            point->ClearAttachment();
    }
}

void PetAvatarViewOutfitComponent::Describe(TypeDescription<PetAvatarViewOutfitComponent> type) {
    type.Base<Component>()
        .Fields<&PetAvatarViewOutfitComponent::attachmentPoints, &PetAvatarViewOutfitComponent::AutoApplyOutfit,
                &PetAvatarViewOutfitComponent::avatarView, &PetAvatarViewOutfitComponent::skin,
                &PetAvatarViewOutfitComponent::useNewAttachmentSystem>();
}
DESCRIBED_TYPE(PetAvatarViewOutfitComponent, "Tarrowby.PetAvatarViewOutfitComponent")

}
