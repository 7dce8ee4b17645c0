#include "Game/Player/KilledGame.h"

#include "Game/EventKit/Gem/GrantedPrizes.h"

namespace Tarrowby {
namespace {

using GrantedPrizesTest = KilledGameTest;

// Whatever the event's own record says afterwards.
TEST_F(GrantedPrizesTest, APrizeIsThereAsSoonAsItIsGrantedAndNeverComesTwice) {
    const auto claim = [this](std::string_view event, std::string_view prize) {
        GrantedPrizes::Grant(event, prize, [this] { Get<Inventory>().GetCurrency("Coins")->Add(15); });
    };
    const SteppedTime time(clock.UtcNow());
    Restart();
    const int32_t before = Balance();
    for (int start = 0; start < 2; ++start) {
        claim("hunt", "chest");
        Kill();
        EXPECT_EQ(Balance(), before + 15);
    }
    claim("hunt-2", "chest");
    claim("hunt", "next chest");
    EXPECT_EQ(Balance(), before + 45);

    GrantedPrizes::Forget("hunt");
    EXPECT_TRUE(GrantedPrizes::Has("hunt-2", "chest"));
    claim("hunt", "chest");
    EXPECT_EQ(Balance(), before + 60) << "the event has begun anew";
}

}
}
