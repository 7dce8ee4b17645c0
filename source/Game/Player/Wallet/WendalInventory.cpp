/*
 * Enters the game's currencies into the inventory on construction, and initializes the hearts
 * after the base inventory.
 */
#include "Game/Player/Wallet/WendalInventory.h"

namespace Tarrowby {

WendalInventory::WendalInventory(const Timebox &timeboxes) : Inventory(timeboxes) {
    Enter(coins);
    Enter(hearts);
    Enter(dailySpins);
    Enter(prizeShopTickets);
    Enter(biscaneClimbGoldenKeys);
}

void WendalInventory::Initialize() {
    Inventory::Initialize();
    hearts.Initialize();
}

}
