#pragma once

#include "Game/Pets/AvatarView.h"
#include "Game/Pets/Wardrobe/AttachmentPoint.h"
#include "Game/Pets/Wardrobe/Outfit.h"

#include "Engine/Services/BusHandlers.h"

namespace Tarrowby {

struct OutfitChange;

// Dresses a pet's model in its outfit, and follows its changes.
class PetAvatarViewOutfitComponent final : public Component {
public:
    static constexpr bool EnableOutfits = true;

    Tarrowby::Outfit *Outfit() const { return outfit.get(); }
    // Puts on the outfit. Null undresses the pet.
    void SetOutfit(std::unique_ptr<Tarrowby::Outfit> newOutfit);
    // Puts on what the player has dressed this pet in. Without a wardrobe nothing changes.
    void SetDefaultOutfit();
    // Calls SetDefaultOutfit, unless the pet can't be dressed or has an outfit already.
    static void Dress(const AvatarView &pet);

    void ApplyAttachmentSet();
    // Puts the set on when all of it has been loaded, and cancels an earlier set that is still loading. Null takes
    // everything off.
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
    // If designers set none, this is the view on the same object or on the nearest parent that has one.
    Ref<AvatarView> avatarView;
    Ref<AvatarViewSkinId> skin;
    bool useNewAttachmentSystem = false;

    Norvex::BatchedLoadRequest attachmentLoader;
    std::unique_ptr<Tarrowby::Outfit> outfit;
    AttachmentSet outfitAttachmentSet;
    Norvex::BusHandlers handlers;
};

}
