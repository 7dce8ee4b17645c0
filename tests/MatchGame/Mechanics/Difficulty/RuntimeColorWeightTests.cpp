/*
 * Checks how two ratios, one for base and one for dynamic weights, are turned into the weights of
 * the live colour factory. The whole part of a ratio is the number of colours that get the full
 * 10000, and the next colour gets the fraction. Which colours come first depends on the designed
 * weights and on the colours that the goals, the spawner and the board call for. A test sets the
 * ratios and the checks before it starts the board, because the weights are already in place after
 * Start.
 */
#include "MatchGame/TestBoard.h"

#include "MatchGame/Mechanics/Difficulty/RuntimeColorWeight.h"
#include "MatchGame/Mechanics/MechanicConfigs.h"
#include "MatchGame/Mechanics/Turn/LevelDeltaApplier.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace MatchGame;
using testing::ElementsAre;
using Check = RuntimeColorWeightSettings::BakedColorCheckFlags;

namespace {

constexpr Check AllChecks{7};

struct RuntimeColorWeightTest : testing::Test, BoardServices {
    // There are six colours. The last ones have the greatest designed weights, and the first ones the greatest dynamic
    // weights.
    RuntimeColorWeightTest() {
        configuration->useRuntimeColorSystem = true;
        test.init.services = this;
        test.colors.prototype.blocks.clear();
        for (int32_t color = 0; color < 6; color++)
            test.colors.prototype.blocks.push_back(
                {.block = test.DataOf(test.piece, color), .weight = 1000 * color, .dynamicWeight = 600 - 100 * color});
        // One definition takes all three roles, so the mechanic that the simulator offers for its
        // details is the same one that runs at Start and again at Finalize.
        test.rules.mechanics = {&weights};
        test.rules.runtimeColorWeightMechanicDefinition = &weights;
        test.rules.finalizeMechanicDefinition = &weights;
    }
    const std::shared_ptr<const BoardConfiguration> &Configuration() const override { return current; }
    void LogError(std::string_view, std::string_view, const std::string &message) const override { error = message; }

    void SetRatios(std::string base, std::string dcw) {
        test.level.runtimeColorInfo = {true, std::move(base), std::move(dcw), 100};
    }
    // Each colour's weight of the given kind, base or dynamic.
    std::vector<int32_t> LiveWeights(int32_t RandomBlockModelFactory::Entry::*kind) {
        std::vector<int32_t> result;
        for (const auto &entry : dynamic_cast<RandomBlockModelFactory &>(*test.Board().ColorFactory()).Entries())
            result.push_back(entry.*kind);
        return result;
    }
    std::vector<int32_t> BaseWeights() { return LiveWeights(&RandomBlockModelFactory::Entry::weight); }
    std::vector<int32_t> DynamicWeights() { return LiveWeights(&RandomBlockModelFactory::Entry::dynamicWeight); }

    TestBoard test;
    MechanicDefinitionOf<RuntimeColorWeight> &weights = test.DefineMechanic<RuntimeColorWeight>("Weights");
    std::shared_ptr<BoardConfiguration> configuration = std::make_shared<BoardConfiguration>();
    // Configuration() returns a reference to a pointer to const. Returning `configuration` there
    // would convert it into a temporary and leave the reference dangling, so this second pointer
    // to the same object is kept. Changes made through the first one are seen through it.
    std::shared_ptr<const BoardConfiguration> current = configuration;
    mutable std::string error;
};

TEST_F(RuntimeColorWeightTest, TheHeaviestColorsComeFirst) {
    SetRatios("4.5", "3.5");
    test.Start({"R"});
    // 4.5 gives the four heaviest colours, 5 to 2, the full 10000 and colour 1 half of it, while
    // colour 0 gets nothing. The dynamic weights are designed the other way round, so there 3.5
    // fills colours 0 to 2 and halves colour 3.
    EXPECT_THAT(BaseWeights(), ElementsAre(0, 5000, 10000, 10000, 10000, 10000));
    EXPECT_THAT(DynamicWeights(), ElementsAre(10000, 10000, 10000, 5000, 0, 0));
    // The base weights add up to 45000, so a full colour has 22.22%. The half one is shown as
    // 11.12% rather than 11.11%, which makes the five shares add up to 100. The colour without
    // weight is not listed.
    EXPECT_EQ(test.simulator->RuntimeColorWeightMechanic()->TuningDetails(),
              "RT_CLR_WT: True (b(4.5) d(3.5) p(100)) COL: 11.12% COL: 22.22% COL: 22.22% COL: 22.22% COL: 22.22%");
}

TEST_F(RuntimeColorWeightTest, UnreadableRatiosFallBack) {
    SetRatios("4..5", "3.5");
    test.Start({"R"});
    // One unreadable ratio discards both. The dynamic weights do not follow the readable 3.5
    // either, which would have given three full colours and a half one.
    EXPECT_THAT(BaseWeights(), ElementsAre(0, 10000, 10000, 10000, 10000, 10000));
    EXPECT_THAT(DynamicWeights(), ElementsAre(10000, 10000, 10000, 10000, 500, 0));
    EXPECT_EQ(error, "RuntimeColorWeight: null baseColors or dcwColors; using fallback; base:4..5 dcw: 3.5");
}

TEST_F(RuntimeColorWeightTest, BakedColorsComeBeforeOthers) {
    struct Case {
        Check checks;
        std::string row;
        std::string base;
        std::vector<int32_t> expected;
    };
    test.AddGoal('R', 30);
    test.AddGoal('G', 2);
    test.SpawnFrom("B");
    // A piece of any colour.
    VariantDefinition &any = test.Make<VariantDefinition>("AnyVariant");
    any.hasColor = true;
    // The six colours have the indexes 0 to 5, so this variant lies just past them. It must not
    // count as a colour that the board needs.
    any.index = 6;
    any.data.push_back({.hp = 1});
    test.piece.variants.push_back(&any);
    test.AddToLegend('*', test.piece, 6);
    // By designed weight alone the last colours would lead. In the first row only goals count, so
    // R with 30 is filled before G with 2, which gets the half. In the "*" row the goals give R
    // and G, the spawner gives B, and the piece of any colour adds nothing. When more colours are
    // baked than the ratio covers, one of them may still get a small weight: with "RGBYPO" and
    // 4.5, four are full, the fifth has 5000 and the sixth 2500.
    for (const Case &level : {
             Case{Check::Goals, "Y", "1.5", {10000, 5000, 0, 0, 0, 0}},
             Case{AllChecks, "R", "1.5", {5000, 10000, 2500, 0, 0, 0}},
             Case{AllChecks, "Y", "2", {10000, 10000, 0, 3000, 0, 0}},
             Case{AllChecks, "RGBYPO", "4.5", {10000, 10000, 10000, 10000, 5000, 2500}},
             Case{AllChecks, "*", "3", {10000, 10000, 10000, 0, 0, 0}},
             Case{Check::Spawner, "Y", "1", {0, 0, 10000, 0, 0, 0}},
         }) {
        SetRatios(level.base, "1");
        weights.prototype.bakedColorChecksPerformed = level.checks;
        test.SetTiles({});
        test.Start({level.row});
        EXPECT_EQ(BaseWeights(), level.expected) << level.row << " " << level.base;
    }
}

TEST_F(RuntimeColorWeightTest, SomeColorsAndBlocksAreNeverBaked) {
    ColorSet &names = test.Make<ColorSet>("Names");
    // The names are in the order of the colour indexes, which makes "Green" colour 1.
    names.colors = {{"Red"}, {"Green"}, {"Blue"}, {"Yellow"}, {"Purple"}, {"Orange"}};
    test.rules.colorSet = &names;
    ColorSet &nonBaked = test.Make<ColorSet>("NonBaked");
    nonBaked.colors = {{"Green"}};
    weights.prototype.nonBakedColors = &nonBaked;
    weights.prototype.bakedColorChecksPerformed = AllChecks;
    // Pieces are ignored on the board, so the R and G there call for nothing. The spawner calls
    // for G and B, and G must not be baked. B is what remains, and a ratio of 1 has room for just
    // that colour.
    weights.prototype.invalidBlocks = {{&test.piece, Check::Board}};

    // `spawned` and `list` contain each other, yet the search for colours that the level needs must end. It must also
    // skip `test.colors`, which has every colour.
    auto &spawned = test.Make<BlockModelFactoryDefinitionOf<SpawnerBlockModelFactory>>("Spawned");
    auto &list = test.Make<BlockModelFactoryDefinitionOf<BlockModelFactoryList>>("List");
    spawned.prototype.blocks = {{.block = test.Legend('G')}, {.block = test.Legend('B')}};
    spawned.prototype.fallbackFactoryDefinition = &list;
    list.prototype.factories = {&test.colors, &spawned};
    auto &config = test.Make<FactoriesConfigDefinition>("Factories");
    config.factories = {&list};
    test.level.definitions = {&config};

    SetRatios("1", "1");
    test.Start({"RG"});
    EXPECT_THAT(BaseWeights(), ElementsAre(0, 0, 10000, 0, 0, 0));
}

TEST_F(RuntimeColorWeightTest, RatiosAreValidated) {
    struct Case {
        std::string base;
        std::string dcw;
        bool strict;
        bool isValid;
        RuntimeColorWeight::Errors errors;
    };
    const RuntimeColorWeight mechanic(weights.prototype);
    // A ratio that cannot be read is reported in both modes, but makes the result invalid only in
    // strict mode. A base ratio that does not have more colours than the other, such as 4 against
    // 4.0, is invalid even when not strict. With "4.150" and "x" both errors are collected, so the
    // check does not stop at the first.
    for (const Case &ratios : {
             Case{"4.5", "4.25", true, true, {}},
             Case{"4.5.25", "", true, true, {}},
             Case{"4", "4.0", false, false, {"baseColorRatio (4, ec=4) has <= colors than dcwColorRatio (4.0, ec=4)"}},
             Case{"4.", "3", true, false, {"Invalid baseColorRatio (4.)"}},
             Case{"0", "3", false, true, {"Invalid baseColorRatio (0)"}},
             Case{"7", "3", true, false, {"Invalid baseColorRatio (7)"}},
             Case{"4.150", "x", false, true, {"Invalid baseColorRatio (4.150)", "Invalid dcwColorRatio (x)"}},
             Case{"4", "3..5", true, false, {"Invalid dcwColorRatio (3..5)"}},
         }) {
        RuntimeColorWeight::Errors errors;
        EXPECT_EQ(mechanic.ValidateColorRatios({true, ratios.base, ratios.dcw, 100}, ratios.strict, &errors),
                  ratios.isValid)
            << ratios.base << " " << ratios.dcw;
        EXPECT_EQ(errors, ratios.errors);
    }
}

TEST_F(RuntimeColorWeightTest, AServerChangesTheRatiosOnce) {
    auto tuning = std::make_shared<Tuning::LevelDelta>();
    tuning->board.emplace(1);
    Tuning::BoardDelta &delta = tuning->board->front();
    delta.baseColorRatio = "2";
    delta.dcwColorRatio = "1";
    test.init.tuningData = {tuning};
    // The server's change has to be applied before the weights are worked out, so its mechanic
    // comes first in the list.
    test.rules.finalizeMechanicDefinition =
        &test.AddList("AtStart", {&test.DefineMechanic<LevelDeltaApplier>("Delta"), &weights});
    SetRatios("4", "3");
    test.Start({"R"});
    EXPECT_THAT(BaseWeights(), ElementsAre(0, 0, 10000, 10000, 10000, 10000));
    test.simulator->Finalize();
    EXPECT_THAT(BaseWeights(), ElementsAre(0, 0, 0, 0, 10000, 10000));

    // The record is shared with the board, so a change made here is seen by the next Finalize. The
    // ratios are still 2 and 1, and the weights of 7 must not be overwritten with the same result
    // as before.
    delta.colorFactory = {7, 7, 7, 7, 7, 7};
    test.simulator->Finalize();
    EXPECT_THAT(BaseWeights(), ElementsAre(7, 7, 7, 7, 7, 7)) << "The ratios are the same";

    delta.colorFactory.reset();
    delta.rcwEnabled = false;
    test.simulator->Finalize();
    EXPECT_THAT(BaseWeights(), ElementsAre(0, 1000, 2000, 3000, 4000, 5000)) << "As designed";
    // The designed weights were restored by the previous Finalize. If that happened again on each
    // later one, it would wipe out these 7s.
    delta.colorFactory = {7, 7, 7, 7, 7, 7};
    test.simulator->Finalize();
    EXPECT_THAT(BaseWeights(), ElementsAre(7, 7, 7, 7, 7, 7)) << "Nothing is left to take back";
}

}
