/*
 * Checks what the analytics data sources report about live events, pet powers and stars. The first
 * test binds a fake event manager, adds one fake model at a time and reads the fields again after
 * each change, so its steps build on each other. The second runs in a played level and sends power
 * events over the event bus, then sets up player data for a click event. Both go through Read,
 * which asks the aggregator for a field and compares the answer as JSON text.
 */
#include "BoardPowers/PowerEvents.h"
#include "Engine/Analytics/ClickEvents.h"
#include "Engine/Analytics/DataSourceAggregator.h"
#include "Foundation/Json.h"
#include "Game/ChefOfTheIsland/IKingOfTheIslandManager.h"
#include "Game/EventKit/BaseEventTracking.h"
#include "Game/Events/PlayerEvents.h"
#include "Game/Events/TrackedEvents.h"
#include "Game/GameFixture.h"
#include "Game/LiveEvents/CrownRace/ICrownRacePVPModel.h"
#include "Game/LiveEvents/SuperRainbow/ISuperRainbowCakeQuestModel.h"
#include "Game/LiveEvents/TreasureHunt/FakeTreasureHunts.h"
#include "Game/Player/Levels.h"

namespace Tarrowby {
namespace {

using namespace Norvex;

struct RaceWithCrown : FakeEventModel, ICrownRacePVPModel, Target {
    int32_t GetNumTrophiesForAttempt(int32_t, std::string &) const override { return 0; }
    FAKE_PROPERTY(int32_t, EventProgress)
    FAKE_PROPERTY(int32_t, EventProgressTotal)
    FAKE_PROPERTY(int32_t, CurrentAttempt)
    FAKE_PROPERTY(bool, CanLoseProgress)
    FAKE_PROPERTY(std::string, LastCrownReceived)
};

struct CakeWithRounds : FakeEventModel, ISuperRainbowCakeQuestModel, Target {
    FAKE_PROPERTY(bool, IsPortalActive)
    FAKE_PROPERTY(bool, IsPortalActiveWorldAgnostic)
    FAKE_PROPERTY(bool, WillLoseProgressOnLoss)
    bool CanShowFtueOnPreLevelPopup() override { return false; }
    bool CanShowPortalCloseOnMapEntry() override { return false; }
    bool CanShowUnlockOnMapEntry() override { return false; }
    void TryTrackExpiration() override {}
};
// Stands in for the component that counts rounds. The test writes to the count directly, so it can
// tell apart what is stored and what is reported.
struct RoundCount : DataAsset, IEventTrackingDataSummaryProvider {
    Dictionary GetTrackingDataSummary(IEventModel *) const override { return {{"rounds_since_start", rounds}}; }
    int32_t rounds = 0;
};

class LiveEventReportsTest : public GameTest {
protected:
    // The event is passed along because the same field can give different values for different
    // events. As the result is JSON, a missing value reads as "null" and a number has no quotes.
    static std::string Read(std::string_view field, const IGameEvent &event) {
        return Json::Stringify(ServiceRef<IDataSourceAggregator>()->GetData(field, &event));
    }
};

TEST_F(LiveEventReportsTest, RoundsTellHowRunningEventsStand) {
    const auto events = std::make_shared<FakeEventModelManager>();
    Services::Container().BindInstance<IEventModelManager>(events);
    const RoundStartEvent start;
    RoundEndEvent end;
    end.ResultType = LevelEndType::Win;
    // With no event running, the fields are null and not 0, even for a won round.
    for (const char *field : {"cr_gold_crown_num", "SuperRainbowCakeQuestModel", "th_timer_remaining"})
        EXPECT_EQ(Read(field, end), "null") << field;

    events->Add<RaceWithCrown>("race").theLastCrownReceived = "gold";
    EXPECT_EQ(Read("cr_gold_crown_num", end), "1");
    EXPECT_EQ(Read("cr_silver_crown_num", end), "0");
    // A crown counts only for a round that was won: the same "gold" gives 1 after a win and 0
    // after a loss.
    end.ResultType = LevelEndType::Lose;
    EXPECT_EQ(Read("cr_gold_crown_num", end), "0");

    // The component's count includes the current round, but the report at a round's start doesn't.
    Owned<RoundCount> component = CreateAsset<RoundCount>();
    // Refers to the count inside the asset, not to its handle. So it can still be changed after
    // the handle has moved into the event's components.
    int32_t &rounds = component->rounds;
    events->Add<CakeWithRounds>("cake").components.push_back(std::move(component));
    EXPECT_EQ(Read("SuperRainbowCakeQuestModel", start), R"({"rounds_since_start":0})");
    // A stored 5 is reported as 4 at the start and as 5 at the end. The stored 0 above stays 0 at
    // the start and doesn't become -1.
    rounds = 5;
    EXPECT_EQ(Read("SuperRainbowCakeQuestModel", start), R"({"rounds_since_start":4})");
    EXPECT_EQ(Read("SuperRainbowCakeQuestModel", end), R"({"rounds_since_start":5})");

    Facts::Are("GoalWindowTimeLeft=61500");
    events->Add<FakeTreasureHunt>("hunt");
    // 61500 ms are 61.5 s, and the fraction is dropped, not rounded up.
    EXPECT_EQ(Read("th_timer_remaining", end), "61");
}

TEST_F(LiveEventReportsTest, PowersAndStarsAreCounted) {
    Play();
    const auto bus = Services::Event();
    // The powers get ready before, between and after the two decrements, so "charge" holds the
    // turns 1, 2 and 3. The use comes after the first decrement, in turn 2. "buy" runs parallel to
    // "charge": only the second charge follows a purchase, hence 0, 1, 0.
    bus->Dispatch<BoardPowers::PowerReadyEvent>();
    Moves().DecrementMoves();
    bus->Dispatch<BoardPowers::PowerFinishedEvent>();
    bus->Dispatch<BoardPowers::PurchaseRechargeSuccess>();
    bus->Dispatch<BoardPowers::PowerReadyEvent>();
    Moves().DecrementMoves();
    bus->Dispatch<BoardPowers::PowerReadyEvent>();
    EXPECT_EQ(Read("pet_usage", RoundEndEvent()), R"({"buy":[0,1,0],"charge":[1,2,3],"used":[2]})");
    EXPECT_EQ(Read("pet_charge_purchased_qty", RoundEndEvent()), "1");

    Player().SetUnlockedLevel(3);
    // Level 1 gets 2 stars and level 2 gets 3, which makes the 5 that are expected below.
    for (const int32_t level : {1, 2})
        Player().GetComponent<Tarrowby::Levels>()->GetLevelData(level).SetStars(level + 1);
    IslandDictionary::IslandHeader island;
    island.islandID = 1;
    ServiceRef<IKingOfTheIslandManager>()->SetTargetIslandHeader(island);
    AppItemClickedEvent click;
    // The star fields depend on the item that was clicked. Without its ID there is nothing to
    // report.
    EXPECT_EQ(Read("stars_earned", click), "null");
    click.itemID = "king_of_the_island";
    EXPECT_EQ(Read("stars_earned", click), "5");
    EXPECT_EQ(Read("stars_possible", click), "15");
}

}
}
