/*
 * Holds what a purchase of more time needs: the price, the hunt, and the delegate that gets the
 * result.
 */
#pragma once

#include "Game/Store/IPurchaseContext.h"

#include "Foundation/Signal.h"

namespace Tarrowby {

class TreasureHuntV2GemModel;

// The purchase of more time for a chest whose time has run out.
class TreasureHuntV2PurchaseContext final : public IWendalPurchaseContextWithItem {
public:
    TreasureHuntV2PurchaseContext() { HideRewardFlow = true; }

    void SetItem(std::shared_ptr<Norvex::IPurchasableItem> newItem) override;
    std::optional<std::string> Id() const override;
    std::optional<std::string> DisplayName() const override { return "treasure_hunt_v2_displayName"; }
    std::string ProductId() const override;
    std::string PlacementID() const override { return "treasure_hunt_v2"; }
    void OnComplete(bool success) override { onComplete(success); }

    // In coins.
    int32_t Cost = 0;
    // May be empty, and Id then returns no value.
    Ref<TreasureHuntV2GemModel> Model;
    // OnComplete calls this for success and failure alike, so the receiver must check the flag.
    Delegate<void(bool success)> onComplete;
};

}
