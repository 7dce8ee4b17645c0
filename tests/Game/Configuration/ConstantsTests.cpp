/*
 * Checks the families of product ids and the lookups by booster name against known members, counts
 * and results.
 */
#include "Game/Configuration/Constants/AirShipType.h"
#include "Game/Configuration/Constants/ProductIds.h"
#include "Game/Configuration/Constants/StoreConstants.h"
#include "Game/Player/Boosters.h"

#include <gmock/gmock.h>

namespace Tarrowby {

namespace {

using testing::Contains;
using testing::Not;

// The set drops repeated ids, so an id that is written out twice lowers the count instead of
// hiding a missing one.
size_t DistinctIn(const std::vector<std::string> &ids) { return std::set(ids.begin(), ids.end()).size(); }

TEST(ConstantsTest, FamiliesOfIdsAreWrittenOut) {
    const auto products = WendalStore::WendalSku::RealMoneyIds();
    EXPECT_EQ(DistinctIn(products), 411u);
    EXPECT_THAT(products, Contains("com.pelloq.tarrowby.44_99"));
    EXPECT_THAT(products, Contains("com.pelloq.tarrowby.10crm275coins24ul"));

    const auto askedFor = WendalStore::WendalStorekitSku::All();
    // The ids asked for are not simply the products: 19 fall away and 2 are added, which leaves
    // 394.
    EXPECT_EQ(DistinctIn(askedFor), 411u - 19 + 2);
    EXPECT_THAT(askedFor, Not(Contains("com.pelloq.tarrowby.SnackPack15")));
    EXPECT_EQ(DistinctIn(AirShipType::All()), 102u);
}

TEST(ConstantsTest, BoostersAreSortedIntoTheirGroups) {
    // A row without a fourth value leaves the optional empty, which means that no canvas effect is
    // expected. The lower-case row shows that names are matched with their case: it sorts at 999,
    // while BombBreakerBooster sorts at 4.
    const struct {
        const char *name, *entryPoint;
        int32_t order;
        std::optional<int32_t> effect;
    } cases[] = {
        {"SpoonBooster", "INGAMEBOOSTER", 3},
        {"BombBreakerBooster", "PREGAMEBOOSTER", 4},
        {"bombbreakerbooster", "", 999},
        {"PlusFiveMovesBooster", "PREGAMEBOOSTER", 4, 2},
        {"DbPlusXMovesBooster", "PREGAMEBOOSTER", 4, 55},
        {"ZauTickets", "EVENTSPECIFICBOOSTER", 1},
        {"UnlimitedBomb", "", 7},
        {"Coins", "", 0},
    };
    for (const auto &[name, entryPoint, order, effect] : cases) {
        EXPECT_EQ(Store::StoreEntryPoints::BoosterEntry(name), entryPoint) << name;
        EXPECT_EQ(Boosters::SortingOrder(name), order) << name;
        EXPECT_EQ(WendalPreGameBoosters::BoosterToCanvasEffect(name), effect) << name;
    }
    EXPECT_EQ(Boosters::KeepPlayingBoosters().size(), 7u);
    EXPECT_EQ(Boosters::UnlimitedRewardBoosters().size(), 18u);
}

}

}
