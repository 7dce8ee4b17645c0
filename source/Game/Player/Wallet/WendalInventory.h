#pragma once

#include "Game/Player/Inventory.h"
#include "Game/Player/Wallet/Hearts.h"

namespace Tarrowby {

// The inventory of this game. Adds the game's currencies to the boosters of Inventory. Each currency needs a record in
// configuration/state0.
class WendalInventory final : public Inventory {
public:
    explicit WendalInventory(const Timebox &timeboxes);

    void Initialize() override;

    Coins coins;
    Hearts hearts;
    BaseCurrency dailySpins{Store::Currencies::DAILY_SPINS};
    BaseCurrency prizeShopTickets{Store::Currencies::PRIZE_SHOP_TICKETS};
    BaseCurrency biscaneClimbGoldenKeys{Store::Currencies::BISCANE_CLIMB_GOLDEN_KEYS};
};

}
