#pragma once

#include "Engine/Rewards/RewardStrategy.h"

namespace Tarrowby {

class ICurrency;

// The base of the game's strategies: each grant makes the strategy's own change, then a RewardGrantedEvent tells of it.
class ClientRewardStrategy : public Norvex::RewardStrategy {
public:
    void Apply(int32_t count, Norvex::IRewardSource *source, Norvex::RewardModels &fallbackList) override;
    // Grants the model's quantity, and announces it by a RewardGrantedEvent with a copy of the whole model.
    void Apply(const Norvex::RewardModel &model, Norvex::IRewardSource *source,
               Norvex::RewardModels &fallbackList) override;

    static void Describe(TypeDescription<ClientRewardStrategy> type);

protected:
    // Grants this quantity of the reward. Returns whether the grant is to be announced.
    virtual bool ApplyQuantity(int32_t count, Norvex::RewardModels &fallbackList) = 0;
    virtual void DispatchRewardGranted(std::shared_ptr<Norvex::RewardModel> model, Norvex::IRewardSource *source);
};

// Adds to an item of the player's inventory.
class PurchasableReward : public ClientRewardStrategy {
public:
    // Null if the inventory lacks the item.
    virtual ICurrency *InventoryItem() const { return nullptr; }
    static void Describe(TypeDescription<PurchasableReward> type);

protected:
    bool ApplyQuantity(int32_t count, Norvex::RewardModels &fallbackList) override;
    static ICurrency *FindCurrency(std::string_view currencyKey);
};

// For rewards that the inventory doesn't count: by default, a grant changes nothing, and is only announced.
class AnnouncedReward : public PurchasableReward {
public:
    static void Describe(TypeDescription<AnnouncedReward> type);

protected:
    bool ApplyQuantity(int32_t, Norvex::RewardModels &) override { return true; }
    // Finds the sprite with this key, and logs a missing sprite.
    static WeakReference FindSprite(std::string_view spriteKey);
};

}

// Describes a strategy that has no fields of its own.
#define DESCRIBED_STRATEGY(Class, BaseClass)                                                                           \
    void Class::Describe(TypeDescription<Class> type) { type.Base<BaseClass>(); }                                      \
    DESCRIBED_TYPE(Class, "Tarrowby." #Class)
