/*
 * Checks that the vault's offer can be bought while its event runs and no longer, by way of a
 * purchase service that notes the price and then declines. The helper reads the sale from the
 * bound event manager, so the services, the model and the event's data are set up before it is
 * created. Steps of given length then lead the sale past its end.
 */
#include "Game/EventKit/Gem/GemModelsFixture.h"

#include "Game/LiveEvents/AirshipVault/AirshipVaultGemModel.h"
#include "Game/LiveEvents/AirshipVault/AirshipVaultHelper.h"
#include "Game/LiveEvents/AirshipVault/AirshipVaultPurchaseContext.h"
#include "Game/Store/IPurchaseService.h"

namespace Tarrowby {
namespace {

using namespace Norvex;

struct VaultCounter final : Tarrowby::IPurchaseService {
    void Purchase(const std::string &, Delegate<void(bool success)>) override {}
    void Purchase(IPurchaseContext &context) override {
        // A context of another kind makes this reference cast throw, so a wrong purchase fails the
        // test.
        price = dynamic_cast<const AirshipVaultPurchaseContext &>(context).CostInCoins;
        context.OnComplete(false);
    }
    bool GrantRewards(IPurchaseContextWithItem &) override { return true; }
    int32_t price = -1;
};

TEST_F(GemModelsTest, TheVaultSellsOnlyWhileItsSaleRuns) {
    const auto counter = std::make_shared<VaultCounter>();
    Services::Container().BindInstance<Tarrowby::IPurchaseService>(counter);
    Services::Container().Bind<IEventModelManager, EventModelManagerWithGem>();
    Add<AirshipVaultGemModel>();
    const int64_t now = clock.UnixMilliseconds();
    Give(
        "u", "InProgress",
        R"(className: "AirshipVaultGemModel", coins: 900, discountedCoins: 600, maxShown: 1, minLevel: 1, airshipKey: "moon")",
        Format("startsAt: {0}, endsAt: {1},", now, now + 3'000'000));
    // The sale lasts 3,000,000 milliseconds, which is 3000 seconds.
    StartEvents();
    AirshipVaultHelper vault;
    EXPECT_TRUE(vault.IsAirshipAvailable());
    EXPECT_FALSE(vault.IsOnLowTime());
    vault.IncrementShown();
    vault.IncrementShown();
    // The count stops at the event's maxShown of 1, however often it is raised.
    EXPECT_EQ(vault.NumShown(), 1);
    int32_t ends = 0;
    vault.AirshipVaultEnded.Add([&] { ++ends; });
    std::vector<bool> answers;
    vault.Purchase([&](bool success) { answers.push_back(success); });
    // The discounted 600 is asked and not 900. Setting the price back to -1 lets the later
    // purchase show that it never reached the service.
    EXPECT_EQ(std::exchange(counter->price, -1), 600);
    // This leaves 3000 - 2251 = 749 seconds, just under a quarter of the sale.
    Step(1, TimeSpan::FromSeconds(2251));
    EXPECT_TRUE(vault.IsOnLowTime());
    EXPECT_EQ(ends, 0);
    Step(1, TimeSpan::FromSeconds(800));
    // The end passed in the step before, at 3051 seconds. The further steps would show an event
    // that is raised again each time.
    Step(3, TimeSpan::FromSeconds(1));
    EXPECT_EQ(ends, 1) << "though its event is still known";
    vault.Purchase([&](bool success) { answers.push_back(success); });
    EXPECT_EQ(counter->price, -1) << "it is over";
    // The first refusal comes from the service, the second from the vault itself, which still has
    // to answer the caller.
    EXPECT_THAT(answers, testing::ElementsAre(false, false));
}

}
}
