#pragma once

#include <memory>

namespace Tarrowby {

class IStoreContext;

// The component that lists the store's products.
class IStoreViewController {
public:
    virtual ~IStoreViewController() = default;
    virtual void Initialize(const std::shared_ptr<IStoreContext> &storeContext) = 0;
    virtual void Cleanup() = 0;
    // Called when the player has chosen another way to pay, which changes the amounts of coins.
    virtual void RefreshDisplayedStoreItems(bool playsCoinBurst) = 0;
};

}
