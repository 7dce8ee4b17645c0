#pragma once

#include "Game/Configuration/Constants/Currencies.h"
#include "Game/Rewards/Strategies/ClientRewardStrategy.h"

namespace Tarrowby {

// A reward that adds to the currency currencyKey. The reward's own key is set by designers.
template <const std::string_view &currencyKey>
class CurrencyReward : public PurchasableReward {
public:
    ICurrency *InventoryItem() const override { return FindCurrency(currencyKey); }
    static void Describe(TypeDescription<CurrencyReward> type) { type.template Base<PurchasableReward>(); }
};

using CoinsReward = CurrencyReward<Store::Currencies::COINS>;
using DailySpinsReward = CurrencyReward<Store::Currencies::DAILY_SPINS>;
using PrizeShopTicketsReward = CurrencyReward<Store::Currencies::PRIZE_SHOP_TICKETS>;
using BiscaneClimbGoldenKeysReward = CurrencyReward<Store::Currencies::BISCANE_CLIMB_GOLDEN_KEYS>;

// Adds hearts up to the hard cap, and lowers a balance above it to the cap. The whole requested amount is announced.
class HeartsReward final : public CurrencyReward<Store::Currencies::HEARTS> {
public:
    static void Describe(TypeDescription<HeartsReward> type);

private:
    bool ApplyQuantity(int32_t count, Norvex::RewardModels &fallbackList) override;
};

// The grant is only announced. Listeners to the announcement recharge the pet.
class PetRechargeReward final : public AnnouncedReward {
public:
    ICurrency *InventoryItem() const override { return FindCurrency(Store::Currencies::PET_RECHARGE); }
    static void Describe(TypeDescription<PetRechargeReward> type);
};

class GoldMedalReward final : public AnnouncedReward {
public:
    static void Describe(TypeDescription<GoldMedalReward> type);
};

}
