/*
 * Follows one airship sale from its start until after its end, with a till that notes each price
 * and refuses each purchase. The helper goes by the fixture's clock: it is available at first,
 * then low on time, and then it announces its end once.
 */
#include "Game/EventKit/Gem/GemModelsFixture.h"
#include "Game/Store/FakeTill.h"

#include "Game/LiveEvents/Hangar/AirshipVaultGemModel.h"
#include "Game/LiveEvents/Hangar/AirshipVaultHelper.h"
#include "Game/LiveEvents/Hangar/AirshipVaultPurchaseContext.h"

namespace Tarrowby {
namespace {

using namespace Norvex;

TEST_F(GemModelsTest, TheVaultSellsOnlyWhileItsSaleRuns) {
    const auto till = std::make_shared<FakeTill>();
    std::vector<int32_t> prices;
    till->answer = [&prices](IPurchaseContext &context) {
        prices.push_back(dynamic_cast<const AirshipVaultPurchaseContext &>(context).CostInCoins);
        context.OnComplete(false);
    };
    Services::Container().BindInstance<Tarrowby::IPurchaseService>(till);
    Services::Container().Bind<IEventModelManager, EventModelManagerWithGem>();
    Add<AirshipVaultGemModel>();
    const int64_t now = clock.UnixMilliseconds();
    // The sale lasts 3,000,000 ms, which is 3000 seconds. After 2251 of them at most 749 are left,
    // which counts as low time, and 800 more seconds take it past its end.
    Give(
        "u", "InProgress",
        R"(className: "AirshipVaultGemModel", coins: 900, discountedCoins: 600, maxShown: 1, minLevel: 1, airshipKey: "moon")",
        Format("startsAt: {0}, endsAt: {1},", now, now + 3'000'000));
    StartEvents();
    AirshipVaultHelper vault;
    EXPECT_TRUE(vault.IsAirshipAvailable());
    EXPECT_FALSE(vault.IsOnLowTime());
    vault.IncrementShown();
    // maxShown is 1, so the second call leaves the count at 1.
    vault.IncrementShown();
    EXPECT_EQ(vault.NumShown(), 1);
    int32_t ends = 0;
    vault.AirshipVaultEnded.Add([&] { ++ends; });
    std::vector<bool> answers;
    vault.Purchase([&](bool success) { answers.push_back(success); });
    Step(1, TimeSpan::FromSeconds(2251));
    EXPECT_TRUE(vault.IsOnLowTime());
    EXPECT_EQ(ends, 0);
    Step(1, TimeSpan::FromSeconds(800));
    Step(3, TimeSpan::FromSeconds(1));
    EXPECT_EQ(ends, 1) << "though its event is still known";
    // This purchase is answered with false without reaching the till, so prices still holds the
    // one discounted 600.
    vault.Purchase([&](bool success) { answers.push_back(success); });
    EXPECT_THAT(prices, testing::ElementsAre(600)) << "then it is over";
    EXPECT_THAT(answers, testing::ElementsAre(false, false));
}

}
}
