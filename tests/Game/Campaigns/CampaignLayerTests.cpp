/*
 * Tests how the game asks for campaigns and what it does with the answers. A replaced relationship
 * manager keeps the callbacks of the latest request, and the test calls them when it wants an
 * answer, a late one or none. The first test follows a trigger to its continuation, the second the
 * sale badge through the lifetime of its sale, and the third the rules that decide whether a
 * trigger is due. All of them share the campaign configuration, which they change in place.
 */
#include "Game/Campaigns/CRMConfig.h"
#include "Game/Campaigns/CRMSaleBadge.h"
#include "Game/Campaigns/CRMv3Manager.h"
#include "Game/Campaigns/ScriptableCRMSequence.h"
#include "Game/Events/CampaignEvents.h"
#include "Game/Events/LevelFlowEvents.h"
#include "Game/GameFixture.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/Stats.h"

#include "Engine/Utilities/DateTimeUtil.h"
#include "GameServices/GS.h"
#include "GameServices/crm/CustomerRelationshipManager.h"
#include "GameServices/crm/v3/actions/BaseCustomerRelationshipAction.h"
#include "GameServices/di/DefaultInjector.h"

namespace Tarrowby {

namespace {

using gs::crm::v3::actions::CustomerRelationshipActions;
using testing::ElementsAre;

// Answers when the test says so, or not at all.
struct SlowCampaigns : gs::crm::CustomerRelationshipManager {
    void SetUserId(const std::string &) override {}
    std::shared_ptr<gs::crm::CustomerRelationshipEvent> checkForEvent(const std::string &) override {
        throw NotImplementedError("These are the newer ones");
    }
    bool isEventAvailable(const std::string &) override { return false; }
    std::vector<std::string> GetAvailableTriggers() override { return {}; }
    const PendingPurchaseMap &PendingPurchases() const override { return purchases; }
    void CheckForActions(const std::string &trigger, Delegate<void(const CustomerRelationshipActions &)> onSuccess,
                         Delegate<void(const gs::APIError &)> onFailure) override {
        // Throws before the callbacks are stored, so those of the request before remain.
        if (trigger == "broken")
            throw Error("It can't even ask");
        // Only the latest request can be answered, and a test must not call either callback before
        // the first request has come.
        succeed = onSuccess;
        fail = onFailure;
    }
    bool IsInitialized() const override { return true; }

    Delegate<void(const CustomerRelationshipActions &)> succeed;
    Delegate<void(const gs::APIError &)> fail;
    const PendingPurchaseMap purchases;
};

// A sale that is ready at once.
struct TimedSale : gs::crm::v3::actions::SaleAction {
    void Setup() override { SetReady(); }
    void Dispose() override { isDisposed = true; }
    bool isDisposed = false;
};

// Takes the end in milliseconds of Unix time and goes through Init, so the sale reads it from its
// data.
std::shared_ptr<TimedSale> SaleUntil(int64_t end) {
    const auto sale = std::make_shared<TimedSale>();
    sale->Init(
        {.data = Dictionary{
             {"type", "sale"}, {"id", "sale"}, {"data", Dictionary()}, {"analytics", Dictionary()}, {"endTs", end}}});
    return sale;
}

// An action without a display that never reports itself ready. It only remembers whether it was
// disposed of.
struct UnwantedAction : gs::crm::v3::actions::BaseCustomerRelationshipAction {
    void Setup() override {}
    void Display() override {}
    void CloseDisplay() override {}
    bool HasDisplay() const override { return false; }
    void Dispose() override { isDisposed = true; }
    bool isDisposed = false;
};

class CampaignLayerTest : public GameTest {
protected:
    CampaignLayerTest() {
        // The members below have their initial values by now, since those are set before the
        // constructor's body runs, so the service can be handed over here.
        gs::GS::GetInjector()->InitService<gs::crm::CustomerRelationshipManager>(service);
        config.enabled = true;
        config.minLevel = 0;
    }
    // Returns how often the continuation ran within the call: 1 if the game could go on at once, 0
    // if it is still waiting. Later calls go on counting in `calls`.
    int Check(const std::string &trigger) {
        calls = 0;
        Norvex::ServiceRef<ICRMv3Manager>()->CheckTrigger(trigger, [this] { ++calls; });
        return calls;
    }

    const std::shared_ptr<SlowCampaigns> service = std::make_shared<SlowCampaigns>();
    CRMConfig &config = *Norvex::Services::Config()->Get<CRMConfig>();
    int calls = 0;
};

TEST_F(CampaignLayerTest, NobodyWaitsLongForCampaigns) {
    // Leaves the map, because on the map a check for campaigns has no time limit.
    Norvex::Services::Event()->Dispatch<PlayLevel>();
    Step(60);
    EXPECT_EQ(Check("silent"), 0);
    // The limit lies between 2.5 and 3.5 seconds: nothing has happened after the first wait, and
    // the continuation has run once after the second.
    StepSeconds(2.5);
    EXPECT_EQ(calls, 0);
    StepSeconds(1);
    EXPECT_EQ(calls, 1);
    const auto late = std::make_shared<UnwantedAction>();
    // An answer after the limit must not continue a second time. Its actions are still disposed
    // of, because nobody else will do it.
    service->succeed({late});
    EXPECT_TRUE(late->isDisposed);
    EXPECT_EQ(calls, 1);

    Check("failing");
    service->fail(gs::APIError("no"));
    EXPECT_EQ(calls, 1);
    // An exception from the service counts as an answer: the game goes on at once, and the error
    // is logged with the name of the trigger.
    EXPECT_EQ(Check("broken"), 1);
    EXPECT_THAT(TakeErrors(), ElementsAre(testing::HasSubstr("broken")));
    config.enabled = false;
    EXPECT_EQ(Check("off"), 1);
}

TEST_F(CampaignLayerTest, OnlySalesThatStillRunHaveTheirBadge) {
    const auto badges = Stage::Current().FindComponents<CRMSaleBadge>(true);
    ASSERT_EQ(badges.size(), 1);
    const SceneObject &badge = *badges[0]->Host();
    // The check has to come first, for it stores the callback that is answered in the next line.
    const auto look = [&](const CustomerRelationshipActions &answer) {
        badges[0]->CheckForActions();
        service->succeed(answer);
        return badge.IsActiveSelf();
    };
    const int64_t now = Norvex::DateTimeUtil::GetUnixTimeInMilliseconds();
    EXPECT_FALSE(look({}));
    EXPECT_FALSE(look({SaleUntil(now - 1)}));
    EXPECT_FALSE(look({std::make_shared<UnwantedAction>(), SaleUntil(now + 60'000)})) << "Only the first one counts";
    // Kept in a variable so that its flag can be read after the answer: the first sale gets the
    // badge and the second is disposed of.
    const auto second = SaleUntil(now + 60'000);
    EXPECT_TRUE(look({SaleUntil(now + 5'000), second}));
    EXPECT_TRUE(second->isDisposed);

    // A sale with another end is another sale.
    EXPECT_TRUE(look({SaleUntil(now + 8'000)}));
    // Six seconds are past the end of the earlier sale at 5 but not of this one at 8, so the badge
    // stays. Four more make 10, and it goes.
    StepSeconds(6);
    EXPECT_TRUE(badge.IsActiveSelf());
    StepSeconds(4);
    EXPECT_FALSE(badge.IsActiveSelf());
    EXPECT_TRUE(look({SaleUntil(now + 60'000)}));
}

TEST_F(CampaignLayerTest, TriggersHaveTheirRules) {
    const auto holds = [](std::string_view rule) {
        // Finds the rule by its type name: "OutOfCurrency" becomes
        // "Tarrowby.OutOfCurrencyCRMValidator". Each call creates a new validator, which is given
        // no data and so has only the configuration and the player to judge by.
        const auto validator = Type::Find(Format("Tarrowby.{0}CRMValidator", rule))->Create<BaseCRMValidator>();
        return validator->IsDataValid(nullptr);
    };
    ICurrency &coins = *Player().GetComponent<Inventory>()->GetCurrency("Coins");
    // The threshold itself still counts as being out of currency; one coin more does not.
    config.outOfCurrencyThreshold = coins.Quantity();
    EXPECT_TRUE(holds("OutOfCurrency"));
    coins.Add(1);
    EXPECT_FALSE(holds("OutOfCurrency"));

    config.OutOfBoostersTriggerBoosters = {"SpoonBooster"};
    ICurrency &spoons = *Player().GetComponent<Inventory>()->GetCurrency("SpoonBooster");
    // Makes sure that there is at least one spoon, whatever the player started with, before all of
    // them are consumed.
    spoons.Add(1);
    EXPECT_FALSE(holds("OutOfBoosters"));
    spoons.Consume(spoons.Quantity());
    EXPECT_TRUE(holds("OutOfBoosters"));

    // Each row has the limit, the streak and whether the trigger is due. A limit of 0 switches the
    // rule off. A positive one is met by wins from that number up, a negative one by losses from
    // that number down: for -3, a streak of -4 is due and -2 is not.
    const std::tuple<int32_t, int32_t, bool> streaks[] = {
        {0, 9, false}, {3, 2, false}, {3, 3, true}, {-3, -2, false}, {-3, -4, true}};
    for (const auto &[limit, streak, isDue] : streaks) {
        config.StreakActiveWinLoseTrigger = limit;
        Player().GetComponent<Stats>()->SetWinLoseStreak(streak);
        EXPECT_EQ(holds("WinLoseStreak"), isDue) << limit << " " << streak;
    }
    EXPECT_FALSE(holds("EndOfContent"));
}

}

}
