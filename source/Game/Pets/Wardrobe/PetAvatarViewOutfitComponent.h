#pragma once

#include "Game/Pets/AvatarView.h"
#include "Game/Pets/Wardrobe/AttachmentPoint.h"
#include "Game/Pets/Wardrobe/Outfit.h"

#include "Engine/Services/BusHandlers.h"

namespace Tarrowby {

struct OutfitChange;

// Dresses a pet's model in its outfit, and follows what that is changed to.
class PetAvatarViewOutfitComponent final : public Component {
public:
    static constexpr bool EnableOutfits = true;

    Tarrowby::Outfit *Outfit() const { return outfit.get(); }
    // None undresses it.
    void SetOutfit(std::unique_ptr<Tarrowby::Outfit> newOutfit);
    // What the player has dressed this pet in. Without a wardrobe nothing changes.
    void SetDefaultOutfit();
    // The same for a pet that has just been made, where it can be dressed and isn't yet.
    static void Dress(const AvatarView &pet);

    void ApplyAttachmentSet();
    // It is put on when all of it has come, in place of a set that is still on its way. None takes everything off.
    void LoadAttachmentPointAssets(const AttachmentSet *nextSet);
    void ClearAttachments();

    static void Describe(TypeDescription<PetAvatarViewOutfitComponent> type);

protected:
    void OnCreated() override;
    void OnDestroyed() override;

private:
    void OnOutfitChange(OutfitChange &change);
    void LoadingComplete();
    void StopListening();

    std::vector<Ref<AttachmentPoint>> attachmentPoints;
    bool AutoApplyOutfit = true;
    // By default that on the object or above it.
    Ref<AvatarView> avatarView;
    Ref<AvatarViewSkinId> skin;
    bool useNewAttachmentSystem = false;

    Norvex::BatchedLoadRequest attachmentLoader;
    std::unique_ptr<Tarrowby::Outfit> outfit;
    AttachmentSet outfitAttachmentSet;
    Norvex::BusHandlers handlers;
};

}
