/*
 * Tests how tuning data and configuration are read, chosen, written and applied. Most tests work
 * on plain values; only the one for modifiers starts a board, with Player as its services. There,
 * NewGameplayConfig is copied into a BoardConfiguration, which reaches the board through Player.
 * LevelTuningManager creates its adapters from definitions when it is initialised, and only then
 * do its Apply calls collect data from them.
 */
#include "MatchGame/TestBoard.h"

#include "MatchGame/Levels/LevelTuning.h"
#include "MatchGame/Mechanics/MechanicConfigs.h"
#include "MatchGame/Mechanics/Turn/GameplayModifiers.h"
#include "MatchGame/Simulator/MatchGameConfig.h"
#include "MatchGame/Simulator/MechanicTuningData.h"

#include "Foundation/FieldType.h"
#include "Foundation/Json.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace MatchGame;
using testing::ElementsAre;
using enum GameplayModifierType;

namespace {

TEST(TuningTest, SetPositionsAreTakenOnceAndStayReserved) {
    EffectRandomTuningData data;
    data.AddSetPosition("Bomb", {1, 2});
    data.AddSetPosition("Line", {5, 5});
    data.AddSetPosition("Bomb", {3, 4});
    // Cloned before anything is taken, so the last check shows that taking positions from the
    // original leaves the clone's alone.
    const std::unique_ptr<TuningData> clone = data.Clone();
    EXPECT_EQ(data.GetSetPosition("Bomb"), Vector2Int(1, 2));
    EXPECT_EQ(data.GetSetPosition("Bomb"), Vector2Int(3, 4));
    EXPECT_EQ(data.GetSetPosition("Bomb"), std::nullopt);
    // Both Bomb positions are gone by now, but the one for Line has not been taken.
    EXPECT_TRUE(data.HasSetPosition());
    EXPECT_TRUE(data.IsPositionReserved({1, 2}));
    EXPECT_EQ(static_cast<EffectRandomTuningData &>(*clone).GetSetPosition("Bomb"), Vector2Int(1, 2));
}

TEST(TuningTest, ActivationPointsAreChosenByMoves) {
    CascadesGeneratorTuningData data;
    data.activationPointList.resize(1);
    // Both bounds are inclusive, and -1 leaves a side open: 4 moves select the three points, 5 and
    // 9 the two. 10 fits neither range and falls back to activationPointList with its single
    // point.
    data.conditionalActivationPointLists = {{{5, 9}, std::vector<ActivationPoint>(2)},
                                            {{-1, 4}, std::vector<ActivationPoint>(3)}};
    const std::pair<int32_t, size_t> cases[] = {{4, 3}, {5, 2}, {9, 2}, {10, 1}};
    // Each case selects on its own copy, so that no selection can influence the next case or the
    // checks below.
    for (const auto &[moves, points] : cases)
        EXPECT_EQ(CascadesGeneratorTuningData(data).SelectActivationPointList(moves).size(), points) << moves;
    data.conditionalActivationPointLists[0].conditions = {20, -1};
    EXPECT_EQ(data.SelectActivationPointList(10).size(), 2u) << "Without an upper bound the lower one doesn't count";
    EXPECT_EQ(data.SelectActivationPointList(4).size(), 2u) << "Chosen once";
}

TEST(TuningTest, ARecordIsWrittenAsTheClassThatItIs) {
    struct Writer : WriteContext {
        Value ReferenceTo(const Object &) override { return {}; }
    } writer;
    // The parameter is the base class, yet the text must contain the derived class's fields, so
    // they have to be found through the object's runtime type.
    const auto write = [&](TuningData &data) { return Json::Stringify(WriteFields(Instance::Of(data), writer)); };
    MovesModifierTuningData moves(3);
    moves.id = "more";
    EXPECT_EQ(write(moves), R"({"id":"more","moves":3})");
    LevelStartDTSTuningData start;
    start.blockInjectionDataList = {{{0.5f, 1}, {{"Bomb", "Red", 2}}}};
    EXPECT_THAT(write(start), testing::HasSubstr(R"([{"Min":0.5,"Max":1.0,"SpawnBlocks":[{"blockType":"Bomb",)"));
}

TEST(TuningTest, ReadsTheBoardEnginesConfiguration) {
    // The last row has nothing usable and shows the defaults, 5 and 40. Numeric text counts as a
    // number, and an unreadable bound keeps its default without affecting the other one. A
    // reversed range such as 12 to 10 loses both bounds.
    const std::tuple<Value, Value, int32_t, int32_t> ranges[] = {
        {0, 150, 5, 40}, {12, 10, 5, 40}, {8, 30, 8, 30}, {"8", "thirty", 8, 40}, {Value(), List(), 5, 40}};
    for (const auto &[min, max, expectedMin, expectedMax] : ranges) {
        MatchGameConfig config;
        config.FromObject(Dictionary{{"moveCountRange", Dictionary{{"min", min}, {"max", max}}}});
        EXPECT_EQ(std::pair(config.minMoveCount, config.maxMoveCount), std::pair(expectedMin, expectedMax));
    }

    MatchGameConfig config;
    config.FromObject(
        Dictionary{{"useRuntimeColorSystem", true},
                   {"propertyOverrides", Dictionary{{"Movable", Dictionary{{"Piece", "3"}, {"Wall", "x"}}},
                                                    {"Edible", Dictionary{{"Piece", 1}}}}},
                   {"mechanicEnableOverrides", Dictionary{{"Broken", "perhaps"}, {"Populate", false}}}});
    // Input that is not a dictionary changes nothing, so the flag is still set.
    config.FromObject("nonsense");
    EXPECT_TRUE(config.useRuntimeColorSystem);
    // A dictionary without the flag resets it to false. The overrides behave differently: neither
    // the malformed propertyOverrides nor the absent mechanicEnableOverrides clears the earlier
    // ones.
    config.FromObject(Dictionary{{"propertyOverrides", 5}});
    EXPECT_FALSE(config.useRuntimeColorSystem);
    BoardConfiguration configuration;
    config.ApplyTo(configuration);
    // Only "3" survives, as a number: the unreadable "x" and the whole Edible entry are dropped.
    EXPECT_THAT(configuration.propertyOverrides,
                ElementsAre(std::pair(Properties::Key::Movable, std::map<std::string, int32_t>{{"Piece", 3}})));
    EXPECT_THAT(configuration.mechanicEnableOverrides, ElementsAre(std::pair(NameId("Populate"), false)));
}

TEST(TuningTest, NewGameplayWaitsForTheEndOfTheLevel) {
    NewGameplayConfig config;
    // With true as the second argument, the values are held back until Apply. The unreadable
    // "enabled" leaves that field at true.
    config.FromObject(Dictionary{{"forceEnableTappableBreakers", true}, {"enabled", "?"}}, true);
    EXPECT_FALSE(config.forceEnableTappableBreakers);
    config.Apply();
    EXPECT_TRUE(config.forceEnableTappableBreakers);
    EXPECT_TRUE(config.enabled);
    // Changed by hand to show that the held values are applied once: a second Apply must not bring
    // true back.
    config.forceEnableTappableBreakers = false;
    config.Apply();
    EXPECT_FALSE(config.forceEnableTappableBreakers);
}

// Stands in for the game around the board. Deriving from Target lets a Delegate to a Player notice
// that the Player has been destroyed.
struct Player : BoardServices, Target {
    const std::shared_ptr<const BoardConfiguration> &Configuration() const override { return configuration; }
    bool IsModifierEnabled(GameplayModifierType type) const override { return modifiers.IsEnabled(type); }
    bool Likes(GameplayModifierType type) { return type == SeekerCombiner; }

    std::shared_ptr<const BoardConfiguration> configuration;
    GameplayModifierService modifiers;
};

TEST(TuningTest, ModifiersAreForcedOfferedOrOwned) {
    // Declared before the board, which keeps a pointer to it in init.services, so it is destroyed
    // after the board.
    Player player;
    TestBoard test;
    test.init.services = &player;
    auto &offered = test.Make<AlternateShapeSetConfigDefinition>("Offered");
    offered.tappableBreakersEnabled = true;
    test.level.definitions = {&offered};
    // Starts a new board for each configuration, which has to be in place before Start. The
    // results are in the order of the loop: SeekerCombiner, TappableBreakers, RainbowEnhancer.
    auto enabled = [&](const NewGameplayConfig &config) {
        auto configuration = std::make_shared<BoardConfiguration>();
        config.ApplyTo(*configuration);
        player.configuration = configuration;
        test.Start({"R"});
        std::vector<bool> result;
        for (GameplayModifierType type : {SeekerCombiner, TappableBreakers, RainbowEnhancer})
            result.push_back(GameplayModifierHelper::IsModifierEnabled(type, test.Board()));
        return result;
    };
    NewGameplayConfig config;
    EXPECT_THAT(enabled(config), ElementsAre(false, true, false));
    // The "use" flag makes the forced value count, even when it is false:
    // forceEnableTappableBreakers is still false and beats the level's offer.
    config.useForceEnableTappableBreakers = true;
    config.useForceEnableEnhanceRainbows = config.forceEnableEnhanceRainbows = true;
    EXPECT_THAT(enabled(config), ElementsAre(false, false, true));
    config = {};
    // Turns off what the level offers, but not what an activator grants, as the next checks show.
    config.enabled = false;
    EXPECT_THAT(enabled(config), ElementsAre(false, false, false));

    auto other = std::make_unique<Player>();
    // Registered for two types, but Likes accepts only SeekerCombiner, so TappableBreakers stays
    // off.
    player.modifiers.AddActivator(std::array{SeekerCombiner, TappableBreakers}, Delegate(other.get(), &Player::Likes));
    EXPECT_THAT(enabled(config), ElementsAre(true, false, false));
    // The activator remains registered, but its target is gone, which counts as a no.
    other = nullptr;
    EXPECT_THAT(enabled(config), ElementsAre(false, false, false));
}

struct EvenLevels : AbstractLevelTuningAdapter {
    std::shared_ptr<TuningData> Apply(int32_t levelId) override {
        return levelId % 2 == 0 ? std::make_shared<MovesModifierTuningData>(levelId) : nullptr;
    }
};
// Derives from EvenLevels so that a lookup by type can find either adapter.
struct EveryLevel : EvenLevels {
    std::shared_ptr<TuningData> Apply(int32_t) override { return std::make_shared<Tuning::LevelDelta>(); }
};
template <typename Adapter>
struct AdapterDefinition : LevelTuningAdapterDefinition {
    std::unique_ptr<ILevelTuningAdapter> CreateAdapter() const override { return std::make_unique<Adapter>(); }
};

TEST(TuningTest, AsksEveryAdapter) {
    AdapterDefinition<EvenLevels> even;
    AdapterDefinition<EveryLevel> every;
    // The null entry must be skipped. EveryLevel comes first, which decides the lookup by base
    // class below.
    LevelTuningManager manager({{&every, nullptr, &even}});
    EXPECT_TRUE(manager.Apply(2).empty()) << "Before the app is initialised";
    manager.InitializeAdapters();
    EXPECT_EQ(manager.Apply(2).size(), 2u);
    // EvenLevels returns null for level 3, and null results are left out. The current data is then
    // that one record, without those from level 2.
    EXPECT_EQ(manager.Apply(3).size(), 1u);
    EXPECT_EQ(manager.CurrentTuningData().size(), 1u);
    EXPECT_EQ(manager.GetAdapter<EvenLevels>(), manager.GetAdapter(typeid(EveryLevel))) << "Derived ones count too";
    // A lookup by typeid wants the exact class, unlike the template, so it tells the two adapters
    // apart.
    EXPECT_NE(manager.GetAdapter(typeid(EvenLevels)), manager.GetAdapter(typeid(EveryLevel)));
}

TEST(TuningTest, TheFirstRangeCounts) {
    std::vector<CascadeThresholdData> thresholds(3);
    ReadThreshold({{"min", -1}, {"max", 0}, {"cascades", 2}}, thresholds[0]);
    ReadThreshold({{"max", "1"}, {"cascades", 3}}, thresholds[1]);
    ReadThreshold({{"min", 0}, {"max", 0}}, thresholds[2]);
    // The upper bound is exclusive: 1 finds nothing, though the second range ends there. Likewise,
    // the first range stops short of 0, and the third, from 0 to 0, is empty.
    EXPECT_EQ(FindThreshold(thresholds, PIDHelper().PID)->Cascades, 3);
    EXPECT_EQ(FindThreshold(thresholds, 1), nullptr);
}

}
