/*
 * Builds canvas rows that show and edit how much of one currency the inventory holds. The tools
 * differ in the key, caption and step that they pass to a shared helper, which looks the currency
 * up through the inventory.
 */
#include "Game/Configuration/Constants/Currencies.h"
#include "Game/Player/Inventory.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

#include "Foundation/Describe.h"

// How much of something the player owns.
namespace Tarrowby {

static DebugRow AddQuantity(const DebugForm &page, std::string_view caption, std::string key, int32_t step = 0) {
    const auto owned = page.Of<ICurrency>([key = std::move(key)] {
        // Without an inventory the lookup gives null, so there is no currency to read or write.
        const auto *inventory = FindFeature<Inventory>();
        return inventory ? inventory->GetCurrency(key) : nullptr;
    });
    return owned.Number(caption, &ICurrency::Quantity, &ICurrency::SetQuantity, {.from = 0, .step = step});
}

CANVAS_TOOL(SetCoins) { AddQuantity(page, "Coins", std::string(Store::Currencies::COINS)); }
CANVAS_TOOL(SetTickets) { AddQuantity(page, "Tickets", std::string(Store::Currencies::PRIZE_SHOP_TICKETS)); }

// Of the booster that designers name.
class SetBooster final : public AbstractCanvasTool {
public:
    void BindOrGenerateUI(DebugForm &page) override {
        // A name without "Booster" is shown whole, since substr then gets npos as its length.
        // "HammerBooster" is captioned "Hammer", but its full name stays the key.
        AddQuantity(page, boosterName.substr(0, boosterName.find("Booster")), boosterName, 1);
    }

    static void Describe(TypeDescription<SetBooster> type) {
        type.Base<AbstractCanvasTool>().Fields<&SetBooster::boosterName>();
    }

private:
    std::string boosterName;
};
DESCRIBED_TYPE(SetBooster, "Tarrowby.SetBooster")

}
