/*
 * Sets currencies, boosters and lives through the inventory tool and compares the player's wallet
 * with it in both directions: what is typed must arrive there, and what changes there must show on
 * the page.
 */
#include "Game/Debug/DebugPage.h"
#include "Game/Player/PlayerFixture.h"

#include "Game/Player/Wallet/Hearts.h"

namespace Tarrowby {
namespace {

struct InventoryWidgetsTest : PlayerTest {
    ICurrency &Owned(std::string_view key) { return *Get<Inventory>().GetCurrency(key); }
};

TEST_F(InventoryWidgetsTest, TestersSetWhatThePlayerOwns) {
    const DebugPage page("InventoryWidgets");
    page.Type("Coins:", "250");
    EXPECT_EQ(Owned("Coins").Quantity(), 250);
    page.Type("Tickets:", "7");
    EXPECT_EQ(Owned("PrizeShopTickets").Quantity(), 7);
    // The player may own some already, so the test counts from here: two up and one down leave one
    // more.
    const int32_t spoons = Booster("SpoonBooster").Quantity();
    page.Step("Spoon booster", "+");
    page.Step("Spoon booster", "+");
    page.Step("Spoon booster", "-");
    EXPECT_EQ(Booster("SpoonBooster").Quantity(), spoons + 1);
    EXPECT_EQ(page.ValueOf("Spoon booster"), ToText(spoons + 1));

    page.Click("Reset to Single Life");
    EXPECT_EQ(Owned("Hearts").Quantity(), 1);
    Owned("Hearts").Add(2);
    // The label follows the wallet only as the game runs, so it needs some steps first.
    Step(2);
    EXPECT_TRUE(page.Has(Format("Hearts: {0}", Owned("Hearts").Quantity()))) << "wherever they come from";
    page.Click("Reset Lives");
    Step(2);
    EXPECT_TRUE(page.Has(Format("Hearts: {0}", Get<Hearts>().MaxHearts())));
}

}
}
