#pragma once

#include "Engine/Rewards/RewardSource.h"
#include "Engine/Store/StoreItem.h"
#include "Foundation/Types.h"

namespace Norvex {

class IRewardService;
class IUserStateService;

// The player's record of paid purchases, for the store service. It is part of the same state as the granted rewards, so
// that neither can be saved without the other.
class IGrantedPurchases {
public:
    virtual ~IGrantedPurchases() = default;
    // The id is the store's token, or the id of a purchase on the web.
    virtual bool Contains(std::string_view purchaseId) const = 0;
    virtual void Add(std::string_view purchaseId) = 0;
    // Writes the player's state to the disk before it returns. Returns whether that succeeded.
    virtual bool Write() = 0;
};

// Grants purchases through the reward service, and is itself the source of these rewards.
class PurchaseRewardFulfiller : public IPurchaseFulfiller, public IRewardSource {
public:
    PurchaseRewardFulfiller(IUserStateService &user, IRewardService &rewardService)
        : user(user), rewardService(rewardService) {}
    static void Describe(TypeDescription<PurchaseRewardFulfiller> type);

    std::shared_ptr<StorekitGrantedItems> FulfillPurchase(const std::shared_ptr<StoreItem> &item) override;

    // Describe the latest purchase. Null before the first.
    std::optional<std::string> Id() const override;
    std::optional<std::string> DisplayName() const override;
    std::string Context() const override { return std::string(RewardConstants::Context::PURCHASE); }

    static std::shared_ptr<StorekitGrantedItems> RecordOf(const RewardModels &rewards);

protected:
    IUserStateService &user;
    IRewardService &rewardService;
    std::shared_ptr<StoreItem> storeItem;
};

// Accepts every purchase, and grants nothing.
class InertPurchaseFulfiller final : public IPurchaseFulfiller {
public:
    std::shared_ptr<StorekitGrantedItems> FulfillPurchase(const std::shared_ptr<StoreItem> &) override {
        return std::make_shared<StorekitGrantedItems>();
    }
    static void Describe(TypeDescription<InertPurchaseFulfiller> type);
};

}
