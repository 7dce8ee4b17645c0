/*
 * Checks what analytics tell about levels. LevelAnalyticsTest reads fields by name in the whole
 * game: outside a level, at the popup before it, during a round and at its end, and with tuning in
 * force. LevelHandlerTest instead gives a copy of LevelAnalyticsEventsHandler an event bus of its
 * own and looks at the events it sends and the counts it keeps. There each test has to dispatch
 * whatever the handler should hear, since the running game stays on the usual bus.
 */
#include "Game/Analytics/Levels/LevelAnalyticsEventsHandler.h"
#include "Game/BoardPieces.h"
#include "Game/Configuration/Tuning/EveryoneHardDeltaConfig.h"
#include "Game/Events/BoosterEvents.h"
#include "Game/Events/EconomyEvents.h"
#include "Game/Events/MeasurementEvents.h"
#include "Game/Events/MoveEvents.h"
#include "Game/Events/TrackedEvents.h"
#include "Game/Player/Inventory.h"
#include "Game/Store/IPurchaseDataSource.h"
#include "Game/Tuning/EveryoneHardDeltaTuningAdapter.h"
#include "Game/Tuning/TuningFixture.h"

#include "Engine/Analytics/DataSourceAggregator.h"
#include "StandIns/Phone/CrashReports.h"

namespace Tarrowby {
namespace {

using Norvex::ServiceRef;
using Norvex::Services;
using testing::ElementsAre;
using testing::Pair;

struct LevelAnalyticsTest : TuningTest {
    // The value that analytics read for this field, as JSON.
    static std::string Told(std::string_view field, const Norvex::IGameEvent *event = nullptr) {
        // Without an event the value can come only from the state of the game, which is how most
        // tests here use it.
        return Json::Stringify(ServiceRef<Norvex::IDataSourceAggregator>()->GetData(field, event));
    }
    // Level 20 has the content of the first level, which has one goal.
    void ComeToLevel20(int32_t attempts) {
        Player().SetUnlockedLevel(20);
        Services::Config()->Get<LevelMappingConfig>()->DefaultProgression["20"] = "levels/001";
        // The attempts show up in round_id: with 2 of them the popup tells round 2, and the round
        // that is then started is 3.
        The<ILevelProgressionManager>().Levels()[20].SetAttempts(attempts);
    }
};

TEST_F(LevelAnalyticsTest, TheEndOfARoundTellsHowItsGoalCameAlong) {
    ComeToLevel20(2);
    Play();
    const ServiceRef<ILevelDataPayload> payload;
    // A copy, so that the number asked for can be set to 8 apart from the live goals, whose counts
    // the loop below lowers.
    const auto asked = std::make_shared<MatchGame::BlockGoalSet>(*payload->GetBlockGoalSet());
    auto &goals = Board().GetSimulator().GetBlockGoalSet()->Goals();
    ASSERT_EQ(goals.size(), 1u);
    asked->Goals().front().count = 8;
    payload->SetBlockGoalSet(asked);
    // Each move notes how much of the goal is reached, in percent: with 8, 7 and 5 of 8 left these
    // are 0, 12.5 and 37.5. Halves go to the even neighbour, which gives 0, 12 and 38.
    for (const int32_t left : {8, 7, 5}) {
        goals.front().count = left;
        Services::Event()->Dispatch<MatchGame::LevelMoveConsume>();
    }

    std::map<std::string, std::string> told;
    // The fields are read during the dispatch, when the end of the round is being reported. The
    // map sorts them by name, so the pairs below are in alphabetical order.
    Services::Event()->AddEventHandler<RoundEndEvent>([&](RoundEndEvent &event) {
        for (const char *const field :
             {"fail_num", "g_array", "level_cd", "result_type", "room_id", "round_id", "tot_moves"})
            told[field] = Told(field, &event);
    });
    Services::Event()->Dispatch<MatchGame::QuickWinLevel>();
    Await(CanvasViewType::WIN_LEVEL);
    // The win has already moved the player on to level 21, while room_id still names the room that
    // was played.
    EXPECT_THAT(told, ElementsAre(Pair("fail_num", "2"), Pair("g_array", "[[0,12,38]]"), Pair("level_cd", "21"),
                                  Pair("result_type", "\"win\""), Pair("room_id", "\"3_5\""), Pair("round_id", "3"),
                                  Pair("tot_moves", "3")));
}

TEST_F(LevelAnalyticsTest, FieldsGoByWhereThePlayerIs) {
    ComeToLevel20(2);
    const auto place = [] { return Told("room_id") + " " + Told("round_id") + " " + Told("moves_left"); };
    // Outside a level there is no round and there are no moves, and the room is 0.
    EXPECT_EQ(place(), "0 null null");
    EXPECT_EQ(Told("level_cd"), "20");
    EXPECT_EQ(Told("lmd"), "{}");
    EXPECT_EQ(Told("CACD_v3") + Told("induced_cascade_num_v2") + Told("leaderboard_score"), "000");

    ChooseToPlay();
    Await(CanvasViewType::PRE_LEVEL);
    // At the popup the room is known, but the new round hasn't been counted and there are no moves
    // yet.
    EXPECT_EQ(place(), "\"3_5\" 2 null");
    EXPECT_EQ(ServiceRef<IPurchaseDataSource>()->RoundID(), 2) << "Purchases are told the same";

    Answer(CanvasViewType::PRE_LEVEL);
    StepUntilReady();
    EXPECT_EQ(place(), "\"3_5\" 3 " + ToText(Moves().GetValue()));
    EXPECT_THAT(Told("DTE"), testing::HasSubstr(R"("GSMbMAnalytics":{"0":{"tProg":"0","eProg":0},)"));
}

TEST_F(LevelAnalyticsTest, TheModifiersInForceAreTold) {
    auto &overrides = AdapterOf<EveryoneHardDeltaTuningAdapter>().overrides;
    Choose(1);
    // Puts the given tables into an otherwise fixed configuration and tunes level 1. The overrides
    // take the place of the player's real history: 2 wins, 3 losses and 7200 seconds.
    const auto tune = [&](const std::string &tables) {
        Configure<EveryoneHardDeltaConfig>(R"([{"enabled":true,"changeMin":-0.5,"changeMax":2,)" + tables + "}]");
        overrides.ENABLE_OVERRIDES = true;
        overrides.WINS_OVERRIDE = 2;
        overrides.LOSSES_OVERRIDE = 3;
        overrides.TIMEDIFF_OVERRIDE = 7200;
        Tune(1);
    };
    const std::string losses = R"("consecutiveLossesModifier":[{"losses":3,"change":-0.25}])";
    tune(losses);
    // Losses are told as negative wins: the entry for 3 losses gives -3.
    EXPECT_EQ(Told("consecutiveWinsMoveChange"), R"({"wins":-3,"change":-0.25})");
    EXPECT_EQ(Told("levelMoveModifier"), "null");
    EXPECT_EQ(Told("cumulativeMoveModifier"), "1") << "Nobody is in a level";
    tune(losses + R"(,"consecutiveWinsModifier":[{"wins":2,"change":0.5}],"beforeEocEnabled":true,
        "beforeEoc":{"tier1Period":3600,"tier2Period":86400,"tier2Modification":0.5})");
    // Both tables match now, 2 wins and 3 losses, and the wins go first.
    EXPECT_EQ(Told("consecutiveWinsMoveChange"), R"({"wins":2,"change":0.5})");
    // 7200 seconds are past the first period of 3600 but within the second of 86400, so the second
    // tier applies.
    EXPECT_EQ(Told("levelMoveModifier"), R"({"type":"beforeEOC","tier2Period":86400,"tier2Modiification":0.5})");
}

// Tests the handler in a running level, with an EventService of its own, so that nothing else hears the events.
struct LevelHandlerTest : GameTest {
    // The order matters. Play needs the usual bus, so the new one is bound only afterwards;
    // Initialize comes after that, so that the copied handler listens on the new bus.
    // LevelLoadComplete then tells it that a level has begun. The 500 coins are what
    // CoinsAndBoostersAreCounted starts from.
    LevelHandlerTest() {
        Player().GetComponent<Inventory>()->GetCurrency("Coins")->SetQuantity(500);
        Play();
        handler = CopyOf(*ServiceRef<IAnalyticsEventHandler>()->GetAdapter<LevelAnalyticsEventsHandler>());
        Services::Container().BindInstance(std::make_shared<Norvex::EventService>());
        handler->Initialize();
        Services::Event()->Dispatch<MatchGame::LevelLoadComplete>();
    }

    Owned<LevelAnalyticsEventsHandler> handler;
};

TEST_F(LevelHandlerTest, EachEndTellsWhatItHasBrought) {
    std::vector<std::string> sent;
    const auto events = Services::Event();
    events->AddEventHandler<LevelUpEvent>([&](LevelUpEvent &event) { sent.push_back("level " + event.ItemID); });
    events->AddEventHandler<PowerUpEvent>([&](PowerUpEvent &event) {
        sent.push_back(ToText(event.ItemQuantity) + " " + event.ItemID + " " + event.TypeCD);
    });
    events->AddEventHandler<RoundMovesEvent>([&] { sent.push_back("moves"); });
    events->AddEventHandler<GameStatsEvent>([&](GameStatsEvent &event) { sent.push_back(event.Position); });

    MatchGame::LevelWinEvent win;
    win.levelNumber = 101;
    // Only because this win levels up is the next level, 102, reported.
    win.isLevelingUp = true;
    win.stars = 2;
    events->Dispatch(win);
    EXPECT_EQ(handler->LastLevelData()["stars_won"].Get<int32_t>(), 2);
    EXPECT_EQ(StandIns::CrashReports::Current().lastEvent, "level_101_completed {}");
    EXPECT_EQ(Json::Stringify(handler->LastLevelData()["objectives_collected"]), R"({"Dough":0})");
    events->Dispatch<RoundEndEvent>();
    events->Dispatch<RoundEndEvent>();
    events->Dispatch<MatchGame::LevelLoseEvent>();
    events->Dispatch<MatchGame::LevelQuitEvent>();
    // Two round ends, a loss and a quit follow the win, yet the moves, the statistics and the
    // heart are each told once.
    EXPECT_THAT(sent, ElementsAre("level 102", "moves", "level", "1 Hearts life"));
}

TEST_F(LevelHandlerTest, WhatIsLeftOfAGoalIsNamedByItsPlace) {
    std::string first;
    Board().Board().ForEachBlock([&](const MatchGame::BlockModel &block) {
        // The goal's remaining piece is written as "0", x, y and "01": a strawberry at x 3, y 4
        // would be "03401". ForEachBlock can't be stopped early, so the check for an empty text
        // keeps the first match.
        if (first.empty() && !block.variants.empty() && block.variants[0].name.Text() == "Strawberry")
            first = "0" + ToText(block.cubeKey.x) + ToText(block.cubeKey.y) + "01";
    });
    EXPECT_EQ(handler->BuildRemainingItemData()[0], Value(first));

    MatchGame::BoardModel &board = Board().Board();
    Vector3Int cell;
    // Each block overwrites the cell, so it ends as that of the last one visited, which is sure to
    // hold a block.
    board.ForEachBlock([&](const MatchGame::BlockModel &block) { cell = block.cubeKey; });
    board.SetBlockModel(cell, &BlockNamed("Bomb")->CreateModel(0, board));
    DesperateBuyKeepPlaying bought;
    bought.Tier = 2;
    Services::Event()->Dispatch(bought);
    // The bomb put there is the one breaker on the board, and the tier is that of the offer just
    // bought.
    EXPECT_EQ(Json::Stringify(handler->DbInfo()),
              R"([{"ocr":"0.00","pet_ready":false,"num_breakers_on_board":1,"is_video":false,"tier":2}])");
}

TEST_F(LevelHandlerTest, CoinsAndBoostersAreCounted) {
    ICurrency &coins = *Player().GetComponent<Inventory>()->GetCurrency("Coins");
    // Only falls count as spending: 500 to 300 is 200, the rise to 350 adds nothing, and 350 to
    // 250 is 100, together 300. The Step after each change keeps the balances apart.
    for (const int32_t balance : {300, 350, 250}) {
        coins.SetQuantity(balance);
        Step();
    }
    PowerUpEvent used;
    used.TypeCD = "ingame";
    used.ItemQuantity = 2;
    Services::Event()->Dispatch(used);
    TBRewardReceivedEvent given;
    given.ItemQuantity = 5;
    Services::Event()->Dispatch(given);
    given.IsImmediate = true;
    // The source decides whether a gift counts as used before, in or after the level. It counts
    // once, whatever its quantity: 5 from PREGAME_BOOSTER add just 1.
    for (const char *source : {"OOM", "OOM_fail", "DesperateBuy_FTUE", "ingame", "PREGAME_BOOSTER"}) {
        given.Source = source;
        Services::Event()->Dispatch(given);
    }
    TBGameItemBuyEvent bought;
    bought.ItemID = "DbPlusXMovesBooster";
    bought.ItemQuantity = 5;
    Services::Event()->Dispatch(bought);
    bought.IsKeepPlaying = true;
    Services::Event()->Dispatch(bought);
    // The quit closes the level, and LastLevelData is read after it.
    Services::Event()->Dispatch<MatchGame::LevelQuitEvent>();
    EXPECT_EQ(handler->LastLevelData()["coin_spend"].Get<int32_t>(), 300);
    EXPECT_EQ(handler->PreGameBoostersUsed(), 1);
    EXPECT_EQ(handler->InGameBoostersUsed(), 3);
    EXPECT_EQ(handler->PostGameBoostersUsed(), 4);
}

}
}
