#pragma once

#include "Game/LiveEvents/Lemonade/RiraBuyAllButtonController.h"
#include "Game/LiveEvents/Lemonade/RiraProductBundle.h"

namespace Tarrowby {

// Sells all drinks at once.
class RiraBuyAllProductBundle final : public RiraProductBundle {
public:
    Delegate<void(bool success)> PurchaseCompleteCallback;
    Action RewardsCompleteCallback;

    // Must be called after Bind of the single drinks, whose prices it may have to add up.
    void Bind() override;
    void OnPurchaseButtonPressed();

    static void Describe(TypeDescription<RiraBuyAllProductBundle> type);

private:
    void ShowPrice();
    void OnPurchaseAttempt(bool success) override;
    void OnRewardsComplete() override { RewardsCompleteCallback(); }

    Ref<RiraBuyAllButtonController> buttonController;
    Norvex::BusHandlers prices;
};

}
