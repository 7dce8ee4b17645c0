/*
 * Grants coins under an event name and a prize name, kills the game and compares balances, to show
 * that a grant is stored together with what it paid and isn't repeated.
 */
#include "Game/Player/KilledGame.h"

#include "Game/EventKit/Gem/GrantedPrizes.h"

#include "Foundation/FullDisk.h"

namespace Tarrowby {
namespace {

using GrantedPrizesTest = KilledGameTest;

// After a restart the event claims the same prize again, as if its own data had lost the first claim.
TEST_F(GrantedPrizesTest, APrizeIsThereAsSoonAsItIsGrantedAndNeverComesTwice) {
    const auto claim = [this](std::string_view event, std::string_view prize) {
        return GrantedPrizes::Grant(event, prize, [this] { Get<Inventory>().GetCurrency("Coins")->Add(15); });
    };
    const SteppedTime time(clock.UtcNow());
    Restart();
    const int32_t before = Balance();
    // Grant returns true in the second round too, though the balance stays at 15 above the start:
    // true means that the prize has been granted, now or earlier.
    for (int start = 0; start < 2; ++start) {
        EXPECT_TRUE(claim("hunt", "chest"));
        Kill();
        EXPECT_EQ(Balance(), before + 15);
    }
    EXPECT_TRUE(claim("hunt-2", "chest"));
    EXPECT_TRUE(claim("hunt", "next chest"));
    EXPECT_EQ(Balance(), before + 45);

    // Forgetting goes by the exact event name: "hunt-2" keeps its prize although it starts with
    // "hunt".
    GrantedPrizes::Forget("hunt");
    EXPECT_TRUE(GrantedPrizes::Has("hunt-2", "chest"));
    EXPECT_TRUE(claim("hunt", "chest"));
    EXPECT_EQ(Balance(), before + 60) << "the event has begun anew";
}

TEST_F(GrantedPrizesTest, WhatTheDiskHasNotTakenStaysToBeClaimedButIsGrantedOnce) {
    const auto claim = [this] {
        return GrantedPrizes::Grant("hunt", "chest", [this] { Get<Inventory>().GetCurrency("Coins")->Add(15); });
    };
    const SteppedTime time(clock.UtcNow());
    Restart();
    const int32_t before = Balance();
    {
        // The folder refuses writes until this block ends. Both failed claims must leave no coins
        // behind, or the last balance would be more than 15 above the start.
        const UnwritableFolder store(data / "data/store");
        EXPECT_FALSE(claim());
        EXPECT_FALSE(claim());
    }
    EXPECT_TRUE(claim());
    Kill();
    EXPECT_EQ(Balance(), before + 15);
    EXPECT_THAT(TakeErrors(), testing::Contains(testing::HasSubstr("Unable to write to store")));
}

}
}
