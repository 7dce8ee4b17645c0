#pragma once

#include "Game/Pets/Wardrobe/WardrobeModule.h"
#include "Game/Store/IPurchaseContext.h"
#include "Game/Store/IPurchaseService.h"

namespace Tarrowby {

// Sells a piece of clothing or a whole collection for the Manager's companions, through the store item of the
// WearableSource. One purchase runs at a time.
//
//     purchaser.Purchase(hat, {this, [this](bool success) { ... }});
template <std::derived_from<IAvatarManager> Manager>
class WearableSourcePurchaser final : public IWendalPurchaseContextWithItem {
public:
    using Completed = Delegate<void(bool success)>;

    explicit WearableSourcePurchaser(const WearableSource &wearableSource) : wearableSource(wearableSource) {
        HideRewardFlow = true;
    }

    const Norvex::IPurchasableItem *PurchaseItem() const { return wearableSource.PurchaseItem(); }
    std::string ProductId() const override { return PurchaseItem() ? PurchaseItem()->ProductId : ""; }
    std::optional<std::string> Id() const override { return {}; }
    std::optional<std::string> DisplayName() const override { return {}; }
    std::string PlacementID() const override { return "avatar_wearable"; }

    // Sets which piece of clothing the item gives, since all pieces may share one item. The item of a whole collection
    // stays as it is.
    void SetItem(std::shared_ptr<Norvex::IPurchasableItem> newItem) override {
        item = std::move(newItem);
        if (!item || !dynamic_cast<const WearableDefinition *>(activeWearable.Get()))
            return;
        const auto reward =
            std::ranges::find(item->Rewards, std::string_view("AvatarWearable"), &Norvex::RewardModel::Key);
        if (reward != item->Rewards.end())
            reward->Data = Dictionary{{"id", activeWearable->Name()}};
    }

    bool IsBuying() const { return bool(activeWearable); }
    // Whether the wearable, a WearableDefinition or a WearableCollectionDefinition, can be bought now. With null:
    // whether anything can.
    bool CanPurchase(const Norvex::DataId *wearable) const {
        if (!PurchaseItem() || activeWearable)
            return false;
        const Norvex::ServiceRef<Manager> avatars;
        const WardrobeModule *wardrobe = avatars ? avatars->template GetModule<WardrobeModule>() : nullptr;
        if (!wardrobe)
            return false;
        if (const auto *piece = dynamic_cast<const WearableDefinition *>(wearable))
            return !wardrobe->Has(*piece);
        const auto *collection = dynamic_cast<const WearableCollectionDefinition *>(wearable);
        return !collection || !wardrobe->Has(*collection);
    }

    void Purchase(Norvex::DataId *wearable, const Completed &onComplete) {
        if (!CanPurchase(wearable))
            return onComplete(false);
        completed = onComplete;
        activeWearable = wearable;
        Norvex::ServiceRef<IPurchaseService>()->Purchase(*this);
    }
    void OnComplete(bool success) override {
        const auto kept = Norvex::KeptContext(this);
        const Completed callback = completed;
        callback(success);
        if (!kept)
            return;
        activeWearable = nullptr;
        item = nullptr;
    }

private:
    const WearableSource wearableSource;
    // The clothes that are being bought.
    Ref<Norvex::DataId> activeWearable;
    Completed completed;
};

}
