/*
 * Lets the test stand in for the server that tunes levels. The wrapper hands out one
 * LevelStartDTSAdapter: Execute builds the request, which the tests read back from its default
 * values, and ParseResponse takes the answer. LevelStartDTSTuningAdapter then turns a complete
 * answer into a record, but only for the level that was asked about.
 */
#include "Game/Tuning/TuningFixture.h"

#include "Game/Pets/IPetAvatarManager.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/Stats.h"
#include "Game/Tuning/Dts/LevelStartDTSAdapter.h"

#include "CommonSdk/Data/Data.h"

namespace Tarrowby {

namespace {

// Tests how the server tunes levels. The test gives the server's answers.
struct ServerTuningTest : TuningTest {
    struct Wrapper : IDTSWrapper {
        bool Enabled() const override { return true; }
        const AdapterMap &Adapters() const override { return none; }
        // Returns the same adapter whatever type is asked for. The wrapper keeps ownership, so the
        // pointer is good only while the wrapper lives.
        AbstractDTSAdapter *GetAdapter(const Type &) override { return adapter.get(); }
        Dictionary GetRoundEndAnalyticsData() const override { return nullptr; }
        AdapterMap none;
        Owned<LevelStartDTSAdapter> adapter = CreateAsset<LevelStartDTSAdapter>();
    };

    ServerTuningTest() {
        // The first range is malformed and must be skipped, which leaves 10 to 30 with both ends
        // excluded.
        adapter.functionSpecificConfig = Json::Parse(R"({"LevelsRange":[["a",1],[10,30]],"pid":{"enabled":true,
            "hinderSettings":{"enabled":false},"defaultConfig":{"kp":2},"betaDistribution":{"Ingredient":{"kp":3}},
            "blockInjectionSettings":{"enabled":true,"thresholdList":{"a":{"max":1,"spawnBlocks":[{"weight":5}]}}}}})")
                                             .AsDictionary();
        Choose(20, "levels/001");
    }
    std::string Asked(std::string_view path) {
        return Json::Stringify(Kelvane::CommonSdk::Data::Get<Value>(adapter.DTSDefaultValues(), path));
    }
    List History(std::string_view name) {
        const List entries;
        const Dictionary histories = adapter.DTSDefaultValues()["session_history_sequence_dicts"].AsDictionary();
        // Only the entries matter to the tests, so their keys are dropped.
        for (const auto &[second, entry] : histories[name].AsDictionary())
            entries.Add(entry);
        return entries;
    }

    std::shared_ptr<Wrapper> wrapper = std::make_shared<Wrapper>();
    // Refers into the wrapper, so it has to be declared after it.
    LevelStartDTSAdapter &adapter = *wrapper->adapter;
};

}

TEST_F(ServerTuningTest, AValidAnswerForTheLevelReachesTheBoard) {
    EXPECT_FALSE(AdapterOf<LevelStartDTSTuningAdapter>().Enabled()) << "The game's own wrapper";
    Norvex::Services::Container().BindInstance<IDTSWrapper>(wrapper);
    // Created after the binding, so that it works with the test's wrapper and not the game's own.
    LevelStartDTSTuningAdapter tuning;
    for (const char *outside : {"10", "30", "x"}) {
        bool isAnswered = false;
        // A level out of range is answered with null before Execute returns. The flag is a local
        // of this pass, so the answer may not come later.
        adapter.Execute(outside, [&](const Value &response) { isAnswered = response.IsNull(); });
        EXPECT_TRUE(isAnswered) << outside;
    }

    ContentLoader &content = ContentLoader::Current();
    adapter.avatarManagerType =
        content.Load<LevelStartDTSAdapter>("tuning/lists/installers#levelStart")->avatarManagerType;
    Norvex::ServiceRef<IPetAvatarManager>()->GetModule<SelectionModule>()->SelectAvatar(
        content.Load<AvatarDefinition>("pets/Fox"));
    adapter.Execute("20");
    EXPECT_EQ(Asked("current_round_state.level_cd"), "20");
    EXPECT_EQ(Asked("current_round_state.custom_client_tags.powerSelection"), R"(["Fox"])");
    EXPECT_EQ(Asked("default_level_parameters.b2redColorWeightFloat"), "0.25");
    // This is the kp of the default configuration, not the 3 of the Ingredient entry.
    EXPECT_EQ(Asked("init_dts_params.pidKp"), "2.0");
    const Dictionary answer = Json::Parse(R"({"chargeScaleFloat":1,"redColorWeightFloat":0.5,"pidBetaDistAlpha":1,
        "pidBetaDistBeta":1,"pidKp":4,"pidTargetCompletionFraction":1})")
                                  .AsDictionary();
    adapter.ParseResponse(answer);
    EXPECT_FALSE(tuning.Apply(20)) << "It lacks the moves";
    EXPECT_THAT(TakeErrors(), testing::ElementsAre(testing::HasSubstr("Unable to parse DTS response!")));
    // The dictionary that was refused is completed and parsed again, so the missing move count was
    // the only thing wrong with it.
    answer.Set("moveCountInt", 27);
    adapter.ParseResponse(answer);
    EXPECT_FALSE(tuning.Apply(21));

    const auto record = std::dynamic_pointer_cast<MatchGame::LevelStartDTSTuningData>(tuning.Apply(20));
    ASSERT_TRUE(record);
    // The answer's kp of 4 takes the place of the configured 2, while the hinder switch comes from
    // the configuration.
    EXPECT_EQ(std::tuple(record->moveCount, record->kp, record->enableHinder), std::tuple(27, 4.f, false));
    // Red was asked about at 0.25 and answered with 0.5. Its weight is likewise double the 10000
    // of the next three colours.
    EXPECT_EQ(record->colorWeights.at(0), (std::vector{20000, 10000, 10000, 10000, 0, 0}));
    EXPECT_EQ(record->blockInjectionDataList.at(0).SpawnBlocks.at(0).weight, 5);
}

TEST_F(ServerTuningTest, TheRequestTellsWhatTheSessionHasBrought) {
    adapter.GetResponse().CapSessionHistory(2);
    Stats &stats = The<Stats>();
    for (int round = 1; round <= 4; round++) {
        stats.SetTotalRoundsPlayed(round);
        // Integer division gives 0, 0, 0 and 1, so only the fourth round counts as won. With the
        // history capped at two, the third round's loss and this win remain.
        stats.SetBeatenLevels(round / 4);
        adapter.Execute("20");
        Step(90);
    }
    for (const char *key : {"Coins", "Coins", "SpoonBooster"})
        The<Inventory>().GetCurrency(key)->Add(2);
    adapter.Execute("20");

    const List rounds = History("session_round_sequence");
    ASSERT_EQ(rounds.Count(), 2u);
    std::multiset<std::string> results;
    for (const Value &round : rounds)
        results.insert(Convert<std::string>(round.AsDictionary()["result_type"]));
    EXPECT_EQ(results, (std::multiset<std::string>{"lose", "win"}));
    // Both gains of Coins fall between two requests, so they make one entry with 2 + 2 = 4. The
    // booster is listed apart, by name.
    EXPECT_EQ(Json::Stringify(History("session_hc_sink_source_sequence")),
              R"([{"level_index":-1,"round_index":-1,"level_cd":20,"hc_delta":4}])");
    EXPECT_EQ(Json::Stringify(History("session_vc_sink_source_sequence")[0].AsDictionary()["vc_delta"]),
              R"({"SpoonBooster":2})");
}

}
