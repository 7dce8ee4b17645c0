/*
 * Checks how configured deltas change a level and the player's saved state. A level delta is
 * looked up by level number, bundle name, range or wildcard, and shows in the moves, goals and
 * colours of a tuned board. A state delta runs when StateDeltaBootable is initialized, edits the
 * state dictionary in place and is counted in its log under the delta's id.
 */
#include "Game/Tuning/TuningFixture.h"

#include "Game/Configuration/Tuning/LevelDeltasConfig.h"
#include "Game/Player/Inventory.h"
#include "Game/Tuning/StateDeltaGameCommandAdapter.h"

#include "MatchGame/Board/RandomBlockModelFactory.h"

#include "Foundation/Format.h"
#include "GameServices/currency/Wallet.h"

namespace Tarrowby {

TEST_F(TuningTest, ALevelTakesTheClosestDelta) {
    // The expected text is the move adjustment, then the move count. In the first case the
    // adjustments of both keys add up, 2 + 3 = 5, while the count of 30 comes from the number key
    // and the board from the bundle key. In the second the number key hides the range, so the
    // count stays 0. In the fourth a malformed range and one that ends at 19 are passed over, and
    // the next that fits gives 7.
    const std::pair<std::string_view, std::string_view> cases[] = {
        {R"("20":{"moveAdjustment":2,"moveCount":30},"levels/020":{"moveAdjustment":3,"moveCount":25,"board":[{}]})",
         "+5 =30 with board"},
        {R"("20":{"moveAdjustment":2,"board":[{}]},"[1-99]":{"moveCount":9})", "+2 =0"},
        {R"("20":{"tb":"levels/021","moveCount":9},"levels/020":{"tb":"levels/021","moveCount":8})", "+0 =8"},
        {R"("[a-b]":{},"[1-19]":{},"[5-20]":{"moveCount":7},"[05-20]":{},"*":{})", "+0 =7"},
        {R"("[1-20]":{"tb":"levels/021"},"[5-20]":{"moveCount":7},"*":{"moveCount":6})", "+0 =6"},
        {R"("21":{})", "none"}};
    Choose(20);
    LevelDeltasConfig &config = *Norvex::Services::Config()->Get<LevelDeltasConfig>();
    for (const auto &[deltas, expected] : cases) {
        // Doubled braces stand for single ones in Format, so the deltas land inside the "dp"
        // object.
        config.Apply(Json::Parse(Format(R"({{"dp":{{{0}}}}})", deltas)));
        const std::optional<LevelDelta> delta = config.GetDelta(WorldType::DEFAULT, 20);
        EXPECT_EQ(
            delta ? Format("+{0} ={1}{2}", delta->moveAdjustment, delta->moveCount, delta->board ? " with board" : "")
                  : "none",
            expected)
            << deltas;
    }
    // The third and fifth cases log one error each, because a number or range key whose "tb" is
    // another bundle is refused. The bundle key in the third case has the same "tb" and is still
    // used. In the fifth the lookup goes on to "*" and not to the second range.
    EXPECT_THAT(TakeErrors(), testing::ElementsAre(testing::HasSubstr("levels/021 vs levels/020"),
                                                   testing::HasSubstr("levels/021 vs levels/020")));
}

TEST_F(TuningTest, ADeltaThatArrivesDuringALevelWaitsForItsEnd) {
    Play();
    const int32_t moves = Moves().GetValue();
    Configure<LevelDeltasConfig>(R"({"dp":{"1":{"moveAdjustment":1}}})");
    Configure<LevelDeltasConfig>(R"({"dp":{"1":{"moveAdjustment":2}}})");
    EXPECT_FALSE(RecordFor<MatchGame::Tuning::LevelDelta>(1));
    Leave();
    Step(120);
    Play();
    // The later configuration replaces the waiting one, so the gain is 2 and not 1 + 2 = 3.
    EXPECT_EQ(Moves().GetValue(), moves + 2);
}

TEST_F(TuningTest, TheGrowingGoalIsFoundAmongTheGoalsOfADelta) {
    // The flags are lockComplete of the goals in turn. Sugar is locked while Oven stands beside
    // it, but not when it is the only goal.
    const std::pair<std::string_view, std::vector<bool>> cases[] = {
        {R"("oTy":["Sugar","Oven"],"oCt":[4,4])", {true, false}}, {R"("oTy":["Sugar"],"oCt":[4])", {false}}};
    Choose(49, "levels/049");
    for (const auto &[goals, expected] : cases) {
        Norvex::Services::Config()->Get<LevelDeltasConfig>()->Apply(
            Json::Parse(Format(R"({{"dp":{{"levels/049":{{"board":[{{{0}}}]}}}}}})", goals)));
        const auto board = TunedBoard(49, 20);
        board->Finalize();
        std::vector<bool> locked;
        for (const MatchGame::BlockGoal &goal : board->GetBlockGoalSet()->Goals())
            locked.push_back(goal.lockComplete);
        EXPECT_EQ(locked, expected) << goals;
    }
}

TEST_F(TuningTest, TheColourThatADeltaNamesThinsOutWithTheAttempts) {
    Configure<LevelDeltasConfig>(
        R"({"dp":{"levels/020":{"board":[{"colorFactoryDcw":[10000,10000,10000,10000,2000]}]}}})")
        .Apply();
    Choose(20);
    // The weight moves from 10000 towards the delta's 2000. Two failed attempts take it 30% of the
    // way, 10000 - 0.3 * 8000 = 7600, and by nine it has arrived.
    for (const auto &[attempts, weight] : {std::pair(1, 10000), {2, 7600}, {9, 2000}}) {
        SetFailedAttempts(20, attempts);
        const auto board = TunedBoard(20, 20);
        board->Finalize();
        // The cast is to a reference, so a factory of another type throws and fails the test
        // instead of giving a null to check.
        const auto &colours = dynamic_cast<MatchGame::RandomBlockModelFactory &>(*board->Board().ColorFactory());
        EXPECT_EQ(colours.Ranges().back().weight, weight) << attempts;
    }
}

TEST_F(TuningTest, WhatAStateDeltaGivesStaysWithThePlayer) {
    // PrizeShopTickets are a currency that the player has never had.
    for (const std::string type : {"Coins", "PrizeShopTickets"}) {
        ICurrency &currency = *The<Inventory>().GetCurrency(type);
        const int32_t before = currency.Quantity();
        // The id is the currency's own name, so the second round is not taken for a repeat of the
        // first.
        Configure<StateDeltasConfig>(
            Format(R"({{"a":{{"id":"{0}","op":"add","key":"wallet.{0}.soft","value":50}}}})", type));
        CreateAsset<StateDeltaBootable>()->Initialize();
        EXPECT_EQ(currency.Quantity(), before + 50);
        currency.Add(1);
        // The refresh reads the wallet again. Both the 50 from the delta and the 1 added
        // afterwards must survive it.
        Norvex::Services::Client()->Wallet().Refresh();
        EXPECT_EQ(currency.Quantity(), before + 51) << "As the next start finds it";
    }
}

TEST_F(TuningTest, AStateDeltaThatFailsIsLoggedAndEndsTheRun) {
    const Dictionary state = StateDeltaGameCommandAdapter::State();
    state.Set("t", Json::Parse(R"({"l":[1]})"));
    // The list has one element, so index 99999 makes "a" fail. Had the run gone on, "b" would have
    // deleted "t", which is why the unchanged value below proves that it stopped.
    Configure<StateDeltasConfig>(R"({"a":{"id":"a","op":"set","key":"t.l[99999]","value":1},
                                     "b":{"id":"b","op":"del","key":"t"}})");
    CreateAsset<StateDeltaBootable>()->Initialize();
    EXPECT_THAT(TakeErrors(), testing::ElementsAre(testing::HasSubstr("A state delta has failed")));
    EXPECT_EQ(Json::Stringify(state["t"]), R"({"l":[1]})");
}

TEST_F(TuningTest, StateDeltasApplyAsOftenAsTheyMay) {
    // Each case starts the game twice. Its delta may be applied once, unless it sets "executeCount" itself.
    const std::tuple<std::string_view, std::string_view, int32_t> cases[] = {
        {R"("op":"add","key":"t.n","value":"5")", R"({"n":15,"l":[1]})", 1},
        {R"("op":"add","key":"t.n","value":5,"executeCount":0)", R"({"n":20,"l":[1]})", 2},
        {R"("op":"add","key":"t.missing","value":5)", R"({"n":10,"l":[1],"missing":5})", 1},
        {R"("op":"set","key":"t.l","value":[7])", R"({"n":10,"l":[7]})", 1},
        {R"("op":"set","key":"t.n","value":null)", R"({"n":10,"l":[1]})", 0},
        {R"("op":"Set","key":"t.n","value":1)", R"({"n":10,"l":[1]})", 0},
        {R"("op":"del","key":"t.n")", R"({"l":[1]})", 1},
        {R"("op":"append","key":"t.l","value":[2,3])", R"({"n":10,"l":[1,2,3]})", 1},
        {R"("op":"append","key":"t.missing","value":[2])", R"({"n":10,"l":[1]})", 0},
        {R"("delta":[["t.n",3]],"isValidExpression":"t.n == 10")", R"({"n":3,"l":[1]})", 1},
        {R"("delta":[["t.n",3]],"isValidExpression":"t.n")", R"({"n":10,"l":[1]})", 0},
        {R"("op":"set","key":"t.n.deeper","value":1)", R"({"n":{"deeper":1},"l":[1]})", 1}};
    // This is a handle to the state that the deltas work on. What is set through it reaches them,
    // and their changes can be read back from it.
    const Dictionary state = StateDeltaGameCommandAdapter::State();
    int32_t id = 0;
    for (const auto &[delta, expected, count] : cases) {
        state.Set("t", Json::Parse(R"({"n":10,"l":[1]})"));
        // A delta with its own "executeCount" gets no prefix, so the key does not appear twice.
        const std::string once = delta.find("executeCount") == delta.npos ? R"("executeCount":1,)" : "";
        // The log outlives a case and is kept by id. A fresh id for each case keeps earlier counts
        // from using up its one run.
        const auto &config =
            Configure<StateDeltasConfig>(Format(R"({{"d":{{"id":"d{0}",{1}{2}}}}})", ++id, once, delta));
        // With a limit of 1 the second start changes nothing, so 10 + 5 stays 15. An
        // "executeCount" of 0 sets no limit, and both starts add up to 20.
        for (int start = 0; start < 2; start++)
            CreateAsset<StateDeltaBootable>()->Initialize();
        EXPECT_EQ(Json::Stringify(state["t"]), expected) << delta;
        // A delta that was refused has no entry in the log, which counts as 0.
        const Value *logged = state["stateDeltasLog"].AsDictionary().Find("d" + ToText(id));
        EXPECT_EQ(logged ? Convert<int32_t>(*logged) : 0, count) << delta;

        const Value &operand = config.Deltas.Find("d")->value;
        const std::string configured = Json::Stringify(operand);
        // For "set" with [7], a list shared with the configuration would now read [7,0] there, and
        // a later start would write the wrong value.
        state["t"].AsDictionary()["l"].AsList().Add(0);
        EXPECT_EQ(Json::Stringify(operand), configured) << "The state has a copy";
    }
}

}
