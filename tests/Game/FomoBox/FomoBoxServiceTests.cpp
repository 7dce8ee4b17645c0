/*
 * Checks the box service inside a running game: earning a box by a great move, opening it by timer
 * or coins, and the popups that show this. The fixture gives it a known payout, a connection that
 * can be cut and a server time that can be shifted, and gathers the steps it reports. Tests act
 * through Start, Open and Pay, which leave the reason of a refusal in the fixture's fields, and
 * move time by Pass rather than by waiting.
 */
#include "Game/GameFixture.h"

#include "Game/Events/DailyEvents.h"
#include "Game/Events/ScoreEvents.h"
#include "Game/Events/TaskEvents.h"
#include "Game/FomoBox/FomoBoxConfig.h"
#include "Game/FomoBox/FomoBoxMainPopup.h"
#include "Game/FomoBox/FomoBoxPopups.h"
#include "Game/Levels/GivenLevel.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/Records/FomoBoxData.h"
#include "MatchGame/Commands/FlowCommands.h"

#include "Engine/Services/Configuration/ConfigChangeEvent.h"
#include "Engine/Services/Connection/IConnectionService.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Json.h"
#include "Foundation/Text.h"
#include "GameServices/servertime/DefaultServerTime.h"

namespace Tarrowby {
namespace {

using Norvex::Services;
using testing::ElementsAre;
using testing::IsEmpty;

struct Wire final : Norvex::IConnectionService {
    bool Connected() const override { return isUp; }
    void Ping(StatusCallback) override {}
    bool isUp = true;
};

// The player has reached the level at which he gets boxes. Each holds ten coins and opens after three hours.
class FomoBoxServiceTest : public GameTest {
protected:
    FomoBoxServiceTest() {
        Services::Container().BindInstance<Norvex::IConnectionService>(wire);
        // With a single payout and equal limits, the draw is certain: 10 coins after 10800
        // seconds.
        config.FromObject(Json::Parse(R"({"enabled": true, "boxPayoutTable": {"payouts": [
            {"weight": 1, "tierId": "silver", "assetKey": "silver", "durationSeconds": 10800, "minCoins": 10,
             "maxCoins": 10}]}})"));
        Player().SetUnlockedLevel(28);
        Services::Event()->AddEventHandler<GenericTaskUpdateEvent>([this](GenericTaskUpdateEvent &event) {
            if (event.EventId == FomoBoxService::ANALYTICS_ID)
                steps.push_back(event.SubEventId);
        });
        TellServerTime();
    }
    // The servers' time is the device's, plus hoursOff.
    void TellServerTime(int64_t hoursOff = 0) {
        auto &time = dynamic_cast<gs::servertime::DefaultServerTime &>(Services::Client()->ServerTime());
        // The time goes in milliseconds, and an hour has 3,600,000 of them: 13 hours off add
        // 46,800,000.
        time.OobProcessResponse(Dictionary{{"ts", clock.UnixMilliseconds() + hoursOff * 3'600'000}});
    }
    // The time is cached. Without clearing it first, this could give the time from before the
    // clock was moved.
    int64_t Now() {
        Norvex::TimeFormat::ClearNow();
        return Norvex::TimeFormat::NowCached();
    }
    // Calls Now so that the cache follows the clock at once.
    void Pass(int64_t seconds) {
        clock.Advance(TimeSpan::FromSeconds(double(seconds)));
        Now();
    }
    void Own(int count) {
        for (int i = 0; i < count; ++i)
            boxes->DebugGenerateAndObtainNewBox();
    }
    int32_t Coins() { return Player().GetComponent<Inventory>()->GetCurrency("Coins")->Quantity(); }
    // Why the last attempt was refused.
    std::string Refusal() const { return clockFailed ? "clock" : offline ? "offline" : ToText(coinsNeeded); }
    bool Start(int32_t index) { return boxes->TryStartBoxTimer(index, clockFailed, offline); }
    bool Open() { return boxes->TryOpenCurrentBox(source, clockFailed, offline); }
    bool Pay(int32_t index) { return boxes->TryPayToOpenBox(index, source, coinsNeeded, clockFailed, offline); }

    const std::shared_ptr<Wire> wire = std::make_shared<Wire>();
    const Norvex::ServiceRef<FomoBoxService> boxes{};
    FomoBoxConfig &config = *Services::Config()->Get<FomoBoxConfig>();
    std::vector<std::string> steps;
    FomoBoxService::RewardSource source;
    int32_t coinsNeeded = 0;
    bool clockFailed = false, offline = false;
};

// The pieces follow 300 / moves + 1 + streak in these rows: 300 / 20 + 1 + 5 = 21, and 300 / 10 +
// 1 = 31. Without moves the answer is 1, not a division by zero. Time costs a coin for each minute
// begun and at least one, so 61 seconds cost 2 and 0 seconds cost 1.
TEST_F(FomoBoxServiceTest, ThePiecesAMoveMustBreakAndThePricesOfTime) {
    for (const auto &[streak, moves, pieces] : {std::tuple(0, 20, 16),
                                                {1, 20, 17},
                                                {5, 20, 21},
                                                {-2, 20, 14},
                                                {-5, 20, 11},
                                                {0, 10, 31},
                                                {0, 30, 11},
                                                {0, 0, 1}}) {
        boxes->DebugSetCurrentBoxStreak(streak);
        EXPECT_EQ(boxes->DebugGetMinBrokenPieces(moves), pieces) << streak << ' ' << moves;
    }
    for (const auto &[seconds, coins] : {std::pair(10800, 180), {3600, 60}, {61, 2}, {59, 1}, {0, 1}})
        EXPECT_EQ(boxes->GetOpenCostForBoxTime(seconds), coins) << seconds;
    config.MaxOpenCost = 50;
    EXPECT_EQ(boxes->GetOpenCostForBoxTime(10800), 50);
}

// Follows one box from the move to the inventory. The first move breaks one piece too few and
// loses; the second reaches the number and wins, but the box comes only with the won level. Then
// the test reloads the level, enters another and fills the inventory to see when no box is offered
// or kept.
TEST_F(FomoBoxServiceTest, AGreatMoveEarnsTheBoxAndTheWonLevelBringsIt) {
    config.FtueEnabled = true;
    Play();
    const auto counts = std::make_shared<GivenCounts>();
    Services::Container().BindInstance<MatchGame::IBoardStatsCollector>(counts);
    std::vector<std::string> told;
    Services::Event()->AddEventHandler<FomoBoxEarnAttemptProgress>(
        [&](FomoBoxEarnAttemptProgress &event) { told.push_back(ToText(event.CurrentScore)); });
    Services::Event()->AddEventHandler<FomoBoxEarnAttemptComplete>([&](FomoBoxEarnAttemptComplete &event) {
        told.push_back(ToText(event.FinalScore) + (event.EarnSuccess ? " won" : " lost"));
    });
    // The count runs on through the level, so the service has to leave out what was there before
    // the move. The second move adds needed + 2 to the needed - 1 of the first, and the tracking
    // data below tell needed + 2.
    const auto breakPieces = [&](int32_t more) {
        counts->explosiveness += more;
        Services::Event()->Dispatch<BoardStatsUpdated>();
    };
    const auto endMove = [&] {
        Board().ExecuteCommand<MatchGame::ResolveEnd>({}, true, 0u);
        Step(2);
    };
    const int32_t needed = boxes->PotentialBoxMinBrokenPieces();
    EXPECT_EQ(needed, boxes->DebugGetMinBrokenPieces(Board().GetSimulator().InitialMoveCount()));

    // Using up a move puts the streak at -1 before its outcome is known; the won attempt below
    // sets it to 1.
    Services::Event()->Dispatch<MatchGame::LevelMoveConsume>();
    EXPECT_EQ(boxes->CurrentBoxStreak(), -1);
    breakPieces(needed - 1);
    endMove();
    breakPieces(needed);
    // The attempt is won as soon as the number is reached, so these two pieces send no further
    // event.
    breakPieces(2);
    endMove();
    EXPECT_THAT(told, ElementsAre(ToText(needed - 1), ToText(needed - 1) + " lost", ToText(needed) + " won"));
    EXPECT_EQ(boxes->CurrentBoxStreak(), 1);
    EXPECT_FALSE(boxes->HasBoxes()) << "it waits for the win";
    Services::Event()->Dispatch<MatchGame::LevelPreWinEvent>();
    EXPECT_EQ(std::pair(boxes->OwnedBoxes().size(), boxes->FtueBoxIndex()), std::pair(size_t(1), 0));
    EXPECT_EQ(boxes->OwnedBoxes()[0]->InstanceId, "0-" + ToText(Now())) << "another device may earn its first, too";
    EXPECT_EQ(Json::Stringify(boxes->GetRoundEndTrackingData()["pieces_broken"]), ToText(needed + 2));
    EXPECT_TRUE(boxes->CanSurfaceMainPopupPostWin());

    Services::Event()->Dispatch<MatchGame::LevelUnloadComplete>();
    Services::Event()->Dispatch<MatchGame::LevelLoadComplete>();
    EXPECT_FALSE(boxes->PotentialBox()) << "one for each level";

    ++Player().CurrentLevel;
    MatchGame::LevelLoadComplete playsOn;
    playsOn.newEngine = true;
    Services::Event()->Dispatch(playsOn);
    EXPECT_FALSE(boxes->PotentialBox()) << "nobody counts there what a move breaks";

    // With a full inventory, the box is lost.
    Own(4);
    counts->explosiveness = 0;
    Services::Event()->Dispatch<MatchGame::LevelLoadComplete>();
    breakPieces(99);
    Services::Event()->Dispatch<MatchGame::LevelPreWinEvent>();
    EXPECT_EQ(boxes->OwnedBoxes().size(), 5u);
    EXPECT_THAT(steps, ElementsAre("box_earn", "box_forfeit"));
    Services::Event()->Dispatch<MatchGame::LevelUnloadComplete>();
}

// Box 1 has the timer. Paying for box 0 costs 180 and brings 10, and its removal moves the timed
// box from index 1 to 0. Sixty-one seconds before the end the price is 2 coins; at the end paying
// is refused and opening is free.
TEST_F(FomoBoxServiceTest, ATimerOpensItsBoxAndCoinsOpenAny) {
    Own(3);
    ASSERT_TRUE(Start(1));
    EXPECT_FALSE(Start(2)) << "one at a time";
    EXPECT_THAT(TakeErrors(), testing::SizeIs(1));
    EXPECT_FALSE(Open());
    const int32_t coins = Coins();
    ASSERT_TRUE(Pay(0));
    EXPECT_EQ(Coins(), coins - 180 + 10);
    EXPECT_EQ(boxes->CurrentBoxIndex(), 0) << "it has moved up";

    Pass(10800 - 61);
    EXPECT_EQ(boxes->CurrentBoxOpenCost(), 2);
    Pass(61);
    EXPECT_FALSE(Pay(0)) << "it is free now";
    EXPECT_THAT(TakeErrors(), testing::SizeIs(1));
    ASSERT_TRUE(Open());
    EXPECT_EQ(source->Id(), "FOMOBox_tiersilver_instance1");
    EXPECT_EQ(Coins(), coins - 180 + 20);
    EXPECT_EQ(std::pair(boxes->CurrentBoxIndex(), boxes->OwnedBoxes().size()), std::pair(-1, size_t(1)));

    EXPECT_FALSE(Pay(0));
    EXPECT_EQ(Refusal(), ToText(180 - Coins()));
    EXPECT_THAT(steps, ElementsAre("timer_start", "box_open", "box_open"));
}

TEST_F(FomoBoxServiceTest, WithoutATrustedClockNoTimerRunsAndNothingIsPaid) {
    Own(2);
    ASSERT_TRUE(Start(0));
    Pass(10800);
    const int32_t coins = Coins();
    // The timer has run out, but the servers' clock is now 13 hours ahead of the device's, so the
    // service refuses.
    TellServerTime(13);
    EXPECT_FALSE(Open());
    EXPECT_EQ(Refusal(), "clock");
    wire->isUp = false;
    // Pay is called only because Open fails. Refusal can say "offline" only if the clock flag is
    // cleared again, since it looks at that one first.
    EXPECT_FALSE(Open() || Pay(0));
    EXPECT_EQ(Refusal(), "offline");
    EXPECT_EQ(std::pair(Coins(), boxes->OwnedBoxes().size()), std::pair(coins, size_t(2)));
    // The ftue box needs neither clock nor coins.
    boxes->DebugSetFtueBoxIndex(0);
    EXPECT_TRUE(Open());
    // The opened box is gone, so the second has moved to index 0 and is marked in turn.
    boxes->DebugSetFtueBoxIndex(0);
    EXPECT_TRUE(Start(0) && Pay(0));
    EXPECT_EQ(Coins(), coins + 20);
}

// A least of 7 above a most of 3 pays 7, and 60 seconds cost 1 coin. The second payout holds
// nothing at all: paying fails, costs nothing and still removes the box.
TEST_F(FomoBoxServiceTest, AFaultyBoxPaysItsLeastOrGoesWithoutAWord) {
    config.FromObject(Json::Parse(R"({"enabled": true, "boxPayoutTable": {"payouts": [
        {"weight": 1, "minCoins": 7, "maxCoins": 3, "durationSeconds": 60}]}})"));
    Own(1);
    const int32_t coins = Coins();
    ASSERT_TRUE(Pay(0));
    EXPECT_EQ(Coins(), coins - 1 + 7);
    config.FromObject(Json::Parse(R"({"enabled": true, "boxPayoutTable": {"payouts": [{"weight": 1}]}})"));
    Own(1);
    EXPECT_FALSE(Pay(0));
    EXPECT_FALSE(boxes->HasBoxes());
    EXPECT_EQ(Coins(), coins - 1 + 7);
    EXPECT_THAT(TakeErrors(), testing::SizeIs(2));
}

// In all four rows Enabled reads false, since a new configuration starts that way. Only the last
// row says so itself, so the service must tell an explicit false from a missing or unreadable
// value.
TEST_F(FomoBoxServiceTest, OnlyAConfigurationThatSaysOffTakesTheBoxes) {
    Own(1);
    for (const auto &[root, count] : {std::pair(R"("damaged")", size_t(1)),
                                      {R"({"enabled": "maybe"})", 1},
                                      {R"({"enabled": null})", 1},
                                      {R"({"enabled": false})", 0}}) {
        config = FomoBoxConfig();
        config.FromObject(Json::Parse(root));
        Services::Event()->Dispatch<Norvex::ConfigChangeEvent>();
        EXPECT_FALSE(config.Enabled);
        EXPECT_EQ(boxes->OwnedBoxes().size(), count) << root;
    }
    config.FromObject(Json::Parse(R"({"enabled": true})"));
    // An unreadable value leaves the one before it in place.
    config.FromObject(Json::Parse(R"({"enabled": "maybe"})"));
    EXPECT_TRUE(config.Enabled);
    EXPECT_THAT(TakeErrors(), testing::SizeIs(3));
}

TEST_F(FomoBoxServiceTest, TheStageOffersWhatItsBoxAllows) {
    Own(3);
    ASSERT_TRUE(Services::Popup()->DisplayImmediate(std::make_shared<FomoBoxMainPopupConfig>()));
    auto &popup = static_cast<FomoBoxMainPopup &>(*Await(CanvasViewType::FOMO_BOX_MAIN_POPUP));
    FomoBoxMainSlot &stage = *popup.GetComponentInChildren<FomoBoxMainSlot>(true);
    // Looks through hidden parts too and asks each part for its own switch. The list of names sets
    // the order of the result, whatever the order in the scene.
    const auto offered = [&] {
        std::vector<std::string> shown;
        for (const char *name : {"Start", "Waiting", "OpenNow", "Open"}) {
            for (const Transform *part : stage.GetComponentsInChildren<Transform>(true)) {
                if (part->Name() == name && part->Host()->IsActiveSelf())
                    shown.emplace_back(name);
            }
        }
        return shown;
    };
    const auto choose = [&](int32_t index) {
        popup.OnSlotSelected(index, false);
        Step(90);
        EXPECT_EQ(stage.CurrentBoxIndex(), index);
    };
    EXPECT_THAT(offered(), IsEmpty());
    choose(0);
    EXPECT_THAT(offered(), ElementsAre("Start", "OpenNow"));
    popup.OnStartTimerButtonClicked();
    EXPECT_THAT(offered(), ElementsAre("Waiting", "OpenNow"));
    // The later choice counts, even if it comes while the first box is still shown.
    popup.OnSlotSelected(1, false);
    choose(2);
    EXPECT_THAT(offered(), ElementsAre("Waiting", "OpenNow"));
    choose(0);
    // With the popup open, the end of the timer is reported as a step of its own.
    Pass(10800);
    Step(90);
    EXPECT_THAT(offered(), ElementsAre("Open"));
    EXPECT_THAT(steps, ElementsAre("timer_start", "timer_end"));
}

// The weights add up to 400, so 1, 2 and 397 give 0.25, 0.5 and 99.25 percent, written without a
// leading zero. A single entry must show one chance, although a row has room for two.
TEST_F(FomoBoxServiceTest, OddsStandTwoInARow) {
    const auto box = std::make_shared<FomoBox>();
    const auto rowsFor = [&](std::string_view payouts) {
        // Both lists go into the same box, so the second must replace the first.
        box->FromObject(Json::Parse(
            Replace(R"({"minBoosters": 1, "maxBoosters": 1, "boosterRewardsPayoutTable": {"payouts": [LIST]}})", "LIST",
                    payouts)));
        const auto popupConfig = std::make_shared<FomoBoxOddsDisclosurePopupConfig>();
        popupConfig->Box = box;
        EXPECT_TRUE(Services::Popup()->DisplayImmediate(popupConfig));
        Norvex::AbstractPopup *popup = Await(CanvasViewType::FOMO_BOX_ODDS_DISCLOSURE_POPUP);
        std::vector<std::string> chances;
        for (const auto *cell : popup->GetComponentsInChildren<FomoBoxOddsDisclosureProbability>())
            chances.push_back(cell->GetTransform()->Find("Chance")->GetComponent<Label>()->Text());
        Answer(CanvasViewType::FOMO_BOX_ODDS_DISCLOSURE_POPUP);
        return chances;
    };
    EXPECT_THAT(rowsFor(R"({"key": "SpoonBooster", "weight": 1}, {"key": "RollingPinBooster", "weight": 2},
                           {"key": "PastryBagBooster", "weight": 397})"),
                ElementsAre(".25%", ".5%", "99.25%"));
    EXPECT_THAT(rowsFor(R"({"key": "SpoonBooster", "weight": 1})"), ElementsAre("100%"));
}

}
}
