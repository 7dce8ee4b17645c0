#pragma once

#include "Engine/Rewards/RewardSource.h"
#include "Engine/Store/StoreItem.h"
#include "Foundation/Types.h"

namespace Norvex {

class IRewardService;
class IUserStateService;

// What the store front asks and tells of the player's own record of paid purchases. It is a part of the state that also
// holds what they granted, so that neither can be saved without the other.
class IGrantedPurchases {
public:
    virtual ~IGrantedPurchases() = default;
    // By the store's token, or the id of a purchase on the web.
    virtual bool Contains(std::string_view purchaseId) const = 0;
    virtual void Add(std::string_view purchaseId) = 0;
    // Has the player's state on the disk before it returns. Whether that succeeded.
    virtual bool Write() = 0;
};

// Grants through the reward service, and is itself the source of what it grants.
class PurchaseRewardFulfiller : public IPurchaseFulfiller, public IRewardSource {
public:
    PurchaseRewardFulfiller(IUserStateService &user, IRewardService &rewardService)
        : user(user), rewardService(rewardService) {}
    static void Describe(TypeDescription<PurchaseRewardFulfiller> type);

    std::shared_ptr<StorekitGrantedItems> FulfillPurchase(const std::shared_ptr<StoreItem> &item) override;

    // Of the latest purchase. None before the first.
    std::optional<std::string> Id() const override;
    std::optional<std::string> DisplayName() const override;
    std::string Context() const override { return std::string(RewardConstants::Context::PURCHASE); }

    static std::shared_ptr<StorekitGrantedItems> RecordOf(const RewardModels &rewards);

protected:
    IUserStateService &user;
    IRewardService &rewardService;
    std::shared_ptr<StoreItem> storeItem;
};

// Every purchase succeeds, and nothing is granted.
class InertPurchaseFulfiller final : public IPurchaseFulfiller {
public:
    std::shared_ptr<StorekitGrantedItems> FulfillPurchase(const std::shared_ptr<StoreItem> &) override {
        return std::make_shared<StorekitGrantedItems>();
    }
    static void Describe(TypeDescription<InertPurchaseFulfiller> type);
};

}
