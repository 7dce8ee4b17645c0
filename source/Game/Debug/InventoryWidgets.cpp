/*
 * Builds the testers' tools for what the player owns, as one menu page and as single tools for the
 * canvas. Currencies, hearts and boosters are found by key through OwnedCurrency and changed
 * through their quantity. AddHearts and UnlockAllPets serve both the page and the canvas, so a
 * change there shows in both.
 */
#include "Game/Configuration/Constants/BoosterNames.h"
#include "Game/Debug/CurrentLevelTools.h"
#include "Game/Debug/DebugMenuRoot.h"
#include "Game/Pets/IPetAvatarManager.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/Wallet/Hearts.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

namespace Tarrowby {

// Returns a lookup instead of the currency, so that the inventory is searched at each call and may
// appear or vanish in between. Without an inventory the result is null. The lambda owns the key,
// as the caller's string may be a temporary.
static std::function<ICurrency *()> OwnedCurrency(std::string key) {
    return [key = std::move(key)] {
        const auto *inventory = FindFeature<Inventory>();
        return inventory ? inventory->GetCurrency(key) : nullptr;
    };
}

static void AddHearts(const DebugForm &page) {
    const auto hearts = page.Of<ICurrency>(OwnedCurrency(std::string(Store::Currencies::HEARTS)));
    const auto heartsRow = hearts.Row();
    // Makes the handler for one button: with 5 hearts, add(-1) sets 4. It reads the quantity at
    // the click, not when the page is built.
    const auto add = [](int32_t amount) {
        return [amount](ICurrency &owned) { owned.SetQuantity(owned.Quantity() + amount); };
    };
    heartsRow.Button("-", add(-1));
    const DebugRow shown = heartsRow.Field(
        "", [](const ICurrency &owned) { return Format("Hearts: {0}", owned.Quantity()); }, {.name = "heartsTF"});
    heartsRow.Button("+", add(1));
    // Redraws the count when the currency reports a change, wherever that came from. The listener
    // is added only if the currency exists while the page is being built.
    if (ICurrency *owned = hearts.Get())
        owned->AddListener({page.Root(), [shown](Norvex::Observable &) { shown.Refresh(); }});
    const auto resets = hearts.Row();
    // The cast is to a reference, so it throws std::bad_cast unless the currency under this key is
    // a Hearts.
    resets.Button("Reset Lives",
                  [](ICurrency &owned) { owned.SetQuantity(dynamic_cast<Hearts &>(owned).MaxHearts()); });
    resets.Button("Reset to Single Life", [](ICurrency &owned) { owned.SetQuantity(1); });
}

static void UnlockAllPets(IPetAvatarManager &pets) {
    // Does nothing if the manager has no unlock module.
    if (auto *unlocks = pets.GetModule<IPetUnlockModule>())
        unlocks->UnlockAllPets(true, -1);
}

// Shows and changes what the player owns.
MENU_TOOL(InventoryWidgets, "Inventory") {
    const auto currency = [&page](std::string_view key) { return page.Of<ICurrency>(OwnedCurrency(std::string(key))); };
    const auto quantity = &ICurrency::Quantity;
    const auto setQuantity = &ICurrency::SetQuantity;
    currency(Store::Currencies::PRIZE_SHOP_TICKETS).Number("Tickets:", quantity, setQuantity, {.limit = 4});
    currency(Store::Currencies::COINS).Number("Coins:", quantity, setQuantity, {.limit = 4});
    AddHearts(page);
    // Each name serves three times: as the currency's key, as the control's name and, in sentence
    // case, as the caption. It must therefore match the inventory's key exactly.
    for (const std::string_view booster :
         {"RainbowCakeBooster", "PlusFiveMovesBooster", "BombBreakerBooster", "CrossBreakerBooster",
          "RowBreakerBooster", "ColumnBreakerBooster", "BeeBooster", "SpoonBooster", "PastryBagBooster",
          "RollingPinBooster", "OvenMittBooster"})
        currency(booster).Number(DebugMenuRoot::ToSentenceCase(booster), quantity, setQuantity,
                                 {.name = std::string(booster), .step = 1, .typed = false});
    page.First<IPetAvatarManager>().Button("Unlock All Pets", &UnlockAllPets);
}

// --- Single tools for the canvas ---

static void AddQuantity(const DebugForm &page, std::string_view caption, std::string_view key, int32_t step = 0) {
    page.Of<ICurrency>(OwnedCurrency(std::string(key)))
        .Number(caption, &ICurrency::Quantity, &ICurrency::SetQuantity, {.from = 0, .step = step});
}

CANVAS_TOOL(SetCoins) { AddQuantity(page, "Coins", Store::Currencies::COINS); }
CANVAS_TOOL(SetTickets) { AddQuantity(page, "Tickets", Store::Currencies::PRIZE_SHOP_TICKETS); }
CANVAS_TOOL(DebugHearts) { AddHearts(page); }

CANVAS_TOOL(PetsDebugWidget) {
    // Unlike the button on the menu page, this one closes the shown popup before it unlocks the
    // pets.
    page.First<IPetAvatarManager>().Button("Unlock All Pets",
                                           [](IPetAvatarManager &pets) {
                                               CloseShownPopup();
                                               UnlockAllPets(pets);
                                           },
                                           {.then = AfterEdit::Close});
    page.Button("Reset All Pets", [] {
        // Removes the stored entry only; the pet manager is not called.
        if (const auto *const player = FindFeature<Norvex::IStorageService>())
            player->StateData().Remove("avatars");
    });
}

// Changes how many boosters of one kind the player owns. Designers set the kind in boosterName.
class SetBooster final : public AbstractCanvasTool {
public:
    void BindOrGenerateUI(DebugForm &page) override {
        // Only the caption is shortened: "BeeBooster" is cut at index 3 and shows "Bee", while the
        // lookup uses the full name. If "Booster" does not occur, find returns npos and the whole
        // name is shown.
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
