/*
 * Checks mechanics that make one break lead to others, or that break blocks by themselves. Break()
 * sends a hit through the simulator, and neighbours and deeper layers react within that call.
 * Cups, clocks, cannons and bells act when a turn is resolved, so their tests call Resolve(),
 * whose result tells whether anything happened. Blocks and settings are defined before the board
 * starts, and hp and rows are compared afterwards.
 */
#include "MatchGame/TestBoard.h"

#include "MatchGame/Effects/BreakEffectDefinition.h"
#include "MatchGame/Effects/ShapeEffectorDefinition.h"
#include "MatchGame/Mechanics/Breaking/BreakFromTop.h"
#include "MatchGame/Mechanics/Breaking/BreakInterval.h"
#include "MatchGame/Mechanics/Breaking/BreakNeighbor.h"
#include "MatchGame/Mechanics/Breaking/BreakOtherDepth.h"
#include "MatchGame/Mechanics/Breaking/DelayedBreaks.h"
#include "MatchGame/Mechanics/Breaking/TriggerBlocker.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace MatchGame;
using testing::ElementsAre;
using Key = Properties::Key;

namespace {

struct BreakMechanicsTest : testing::Test {
    // The combo colour is set for every type, but matters to the Combo break in the colour test.
    // Breaks that share a matchId count as parts of one match.
    bool Break(const Vector3Int &cell, BreakContext::Type type = BreakContext::Type::Match, int32_t matchId = -1) {
        BreakContext context;
        context.targetCubeKey = cell;
        context.type = type;
        context.matchId = matchId;
        context.comboVariantIndex = 1;
        return test.simulator->TryBreakBlock(context, 0, test.simulator->CountingQueue());
    }
    bool Resolve() { return test.simulator->Resolve("Turn", &test.simulator->CountingQueue()); }

    TestBoard test;
};

struct BreakNeighborTest : BreakMechanicsTest {
    BreakNeighborTest() {
        test.SetProperty(test.piece, Key::BreakNeighbors, 1);
        test.PropertyOf(Key::InterceptDepth).defaultValue = -1;
        settings.damage = 1;
        settings.affectedNeighbors.push_back({.blockDefinition = &crate});
    }
    // Refers to the first entry of the list. After the list is replaced it must be called again,
    // as an older reference would dangle.
    BreakNeighborSettings::Requirements &Requirements() { return settings.affectedNeighbors[0].requirements; }
    // Starts afresh, so the crate has 3 hp before each break: 3 means that it was spared, 2 that
    // it was hit once. Changed requirements stay in force between calls.
    int32_t HpAfter(BreakContext::Type type) {
        test.Start({"RC"});
        Break({0, 0, 0}, type);
        return test.At(1, 0)->GetHp(true);
    }

    BlockDefinition &crate = test.DefineBlock('C', "Crate", {{Key::Breakable, 1}}, 3);
    BreakNeighborSettings &settings = test.AddMechanic<BreakNeighbor>("Neighbors");
};

TEST_F(BreakNeighborTest, WhatCountsDependsOnTheCause) {
    EXPECT_EQ(HpAfter(BreakContext::Type::Normal), 2);
    EXPECT_EQ(HpAfter(BreakContext::Type::Special), 3);
    Requirements().matchRequired = true;
    EXPECT_EQ(HpAfter(BreakContext::Type::Normal), 3);
    EXPECT_EQ(HpAfter(BreakContext::Type::Single), 2);
    // The crate has 3 hp when the match comes, so it is outside the range from 2 to 2. Even a
    // match no longer counts.
    Requirements().hpRequirementMin = Requirements().hpRequirementMax = 2;
    EXPECT_EQ(HpAfter(BreakContext::Type::Match), 3);
}

TEST_F(BreakNeighborTest, AMatchHitsANeighborOnce) {
    // The crate touches the middle of the lower row and both blocks beside it. Breaking the lower
    // row therefore hits it once, and the block on its left hits it again: 3 - 2 = 1.
    test.Start({"RCR", "RRR"});
    for (int x = 0; x < 3; x++)
        Break({x, 0, 0}, BreakContext::Type::Match, 5);
    Break({0, 1, 0}, BreakContext::Type::Match, 5);
    EXPECT_EQ(test.At(1, 1)->GetHp(true), 1);
    // Now the second touch by match 5 is ignored and 2 hp are left, until a resolve clears the
    // memory and the same id counts anew.
    Requirements().oncePerMatchId = true;
    test.Start({"RCR", "RRR"});
    for (int x = 0; x < 3; x++)
        Break({x, 0, 0}, BreakContext::Type::Match, 5);
    Break({0, 1, 0}, BreakContext::Type::Match, 5);
    EXPECT_EQ(test.At(1, 1)->GetHp(true), 2);
    EXPECT_TRUE(Resolve());
    Break({2, 1, 0}, BreakContext::Type::Match, 5);
    EXPECT_EQ(test.At(1, 1)->GetHp(true), 1) << "It forgets when it is applied";
}

TEST_F(BreakNeighborTest, ColoursMustFit) {
    BlockDefinition &lamp = test.DefineSpecial('L', "Lamp");
    // This drops the crate's entry, so Requirements() refers to the lamp's from here on.
    settings.affectedNeighbors = {{.blockDefinition = &lamp}};
    Requirements().variantMustMatch = true;
    // The lamps are red, and the block that breaks first is green.
    test.Start({"LRLGL"});
    Break({3, 0, 0});
    EXPECT_EQ(test.Rows(), "LRL.L");
    Break({1, 0, 0});
    EXPECT_EQ(test.Rows(), "....L");
    Requirements().allowComboBlockAsMatchingVariant = true;
    Requirements().skipInstigatorVariantCheck = false;
    test.AddToLegend('l', lamp, 1);
    test.Start({"RlL"});
    // The combo's colour 1 is compared instead of the broken piece's 0, so the lamp of colour 1
    // breaks and the red one stays.
    Break({0, 0, 0}, BreakContext::Type::Combo);
    EXPECT_EQ(test.Rows(), "..L");
}

TEST_F(BreakNeighborTest, ChainsEnd) {
    test.SetProperty(crate, Key::BreakNeighbors, 1);
    test.Start(std::vector<std::string>(9, "CCCCCCCCC"));
    EXPECT_TRUE(Break({4, 4, 0}));
    // Each crate passes its hit on to its neighbours, which could hit it back again and again. One
    // hit for each of the 81 crates shows that none is visited twice in a chain.
    for (const Vector2Int &cell : GridCells({9, 9}))
        EXPECT_EQ(test.At(cell.x, cell.y)->GetHp(true), 2);
}

TEST_F(BreakMechanicsTest, WhatLiesDeepestBreaksWithTheBlock) {
    BlockDefinition &grass = test.DefineBlock('g', "Grass", {{Key::BreakableFromOtherDepth, 1}});
    BlockDefinition &root = test.DefineBlock('r', "Root", {{Key::BreakableFromOtherDepth, 1}});
    grass.defaultDepthId = &test.DefineDepth(1);
    root.defaultDepthId = &test.DefineDepth(2);
    test.SetProperty(test.piece, Key::BreakOtherDepth, 1);
    auto &settings = test.AddMechanic<BreakOtherDepth>("Depths");
    settings.blocksToBreak = {&grass, &root};
    settings.damage = 1;
    test.Start({"RGB"}, 1, {{"gg."}, {"r.."}});
    for (int x = 0; x < 3; x++)
        Break({x, 0, 0});
    // Each break takes one layer, the deepest. In the first column that is the root, so the grass
    // above it stays; in the second it is the grass, and the third has nothing below.
    EXPECT_EQ(test.Rows(1), "g..");
    EXPECT_EQ(test.Rows(2), "...");
    EXPECT_TRUE(Resolve());
}

TEST_F(BreakMechanicsTest, ACupTakesWhatFallsIntoIt) {
    BlockDefinition &cup = test.DefineBlock('U', "Cup", {{Key::Breakable, 1}}, 2);
    auto &settings = test.AddMechanic<BreakFromTop>("Cups");
    settings.blockDefinition = &cup;
    settings.damage = 1;
    test.Start({"R.", "G.", "UU"});
    EXPECT_TRUE(Resolve());
    // The cup swallows the block directly above it and pays 1 hp. R stays where it is, as no
    // mechanic here makes blocks fall, and the second cup has nothing above it.
    EXPECT_EQ(test.Rows(), "R.\n"
                           "..\n"
                           "UU");
    EXPECT_EQ(test.At(0, 0)->GetHp(true), 1);
    EXPECT_EQ(test.At(1, 0)->GetHp(true), 2);
    // R would lie above the cup if things fell west, but the setting has to agree with the
    // direction in which the cells really fall.
    settings.gravity = Directions::Key::W;
    test.Start({"UR"});
    EXPECT_FALSE(Resolve()) << "Here things fall south";
}

TEST_F(BreakMechanicsTest, SomeBlocksBreakByThemselves) {
    BlockDefinition &clock = test.DefineBlock('K', "Clock", {{Key::Breakable, 1}}, 9);
    auto &settings = test.AddMechanic<BreakInterval>("Clocks");
    // Equal limits take the chance out of the interval, and the legend below fixes the delay at 1.
    settings.intervalData.push_back(
        {.blockDefinition = &clock, .minInterval = 3, .maxInterval = 3, .minDelay = 0, .maxDelay = 5});
    test.Legend('K').dataFields = {{BlockDataField::Key::Delay, 1}};
    test.Start({"K"});
    std::vector<int32_t> hp;
    for (int i = 0; i < 8; i++) {
        // After a break, the mechanic is applied once more in the same turn, so this turn already counts towards the
        // next break.
        Resolve();
        hp.push_back(test.At(0, 0)->GetHp(true));
    }
    // The first break comes in turn 4, after a delay of 1 and an interval of 3. Turn 4 then counts
    // as the first of the next three, so the following breaks come in turns 6 and 8.
    EXPECT_THAT(hp, ElementsAre(9, 9, 9, 8, 8, 7, 7, 6));
}

TEST_F(BreakMechanicsTest, ATriggerFiresTheOriginsOfItsColour) {
    BlockDefinition &cannon = test.DefineSpecial('N', "Cannon");
    test.AddToLegend('n', cannon, 1);
    BlockDefinition &fuse = test.DefineSpecial('F', "Fuse");
    cannon.defaultDepthId = fuse.defaultDepthId = &test.DefineDepth(1);
    for (Ref<VariantDefinition> &color : fuse.variants)
        color->data.push_back({.hp = 1});
    // The fuse starts with 2 hp, so a single hit leaves it standing with 1.
    test.Legend('F').variants[0].hp = 2;
    auto &hit = test.Make<BreakEffectDefinition>("Hit");
    auto &shot = test.Make<ShapeEffectorDefinition>("Shot");
    shot.effectDefinition = &hit;
    // One root without an offset, so each cannon hits its own cell.
    shot.shape.roots = {{}};
    auto &settings = test.AddMechanic<TriggerBlocker>("Cannons");
    settings.originBlock = &cannon;
    settings.triggerBlock = &fuse;
    settings.effector = &shot;
    settings.triggerHp = 2;
    test.Start({"RGBY"}, 1, {{"NnFN"}});
    Break({2, 0, 1});
    EXPECT_EQ(test.At(2, 0, 1)->GetHp(true), 1);
    EXPECT_TRUE(Resolve());
    // The fuse is red, as are the cannons in columns 0 and 3, so R and Y are shot. The cannon of
    // colour 1 keeps still. The fuse is then set back to triggerHp, ready for another hit.
    EXPECT_EQ(test.Rows(), ".GB.");
    EXPECT_EQ(test.At(2, 0, 1)->GetHp(true), 2);
    EXPECT_FALSE(Resolve());
    test.simulator->SetBoolData(Simulator::DataKey::GameOver, true);
    Break({2, 0, 1});
    EXPECT_FALSE(Resolve());
}

TEST_F(BreakMechanicsTest, ADelayedBreakComesOnce) {
    BlockDefinition &bell = test.DefineBlock('B', "Bell", {{Key::Breakable, 1}}, 2);
    // With this action a hit costs the bell no hp itself. The mechanic notes it and later breaks
    // the bell with the ordinary action, once, however often it was hit in between.
    bell.breakAction = &test.Make<InvokeEventOnlyBreakActionDefinition>("Ring");
    auto &settings = test.AddMechanic<DelayedBreak>("Bells");
    settings.block = &bell;
    settings.breakAction = &test.breakAction;
    test.Start({"B"});
    Break({0, 0, 0});
    Break({0, 0, 0});
    EXPECT_EQ(test.At(0, 0)->GetHp(true), 2);
    // The clone has its own copy of the pending hit.
    auto clone = test.simulator->Clone();
    EXPECT_TRUE(clone->Resolve("Ahead"));
    EXPECT_EQ(clone->Board().GetBlockModel({0, 0, 0})->GetHp(true), 1);
    EXPECT_EQ(test.At(0, 0)->GetHp(true), 2);
    EXPECT_TRUE(Resolve());
    EXPECT_EQ(test.At(0, 0)->GetHp(true), 1);
    EXPECT_FALSE(Resolve());
}

TEST_F(BreakMechanicsTest, AllSpecialsGoOffInRandomOrder) {
    BlockDefinition &special = test.DefineSpecial('S', "Special");
    auto &settings = test.DefineMechanic<BreakSpecialBlocks>("Bonus");
    settings.prototype.blocksToAffect = {&special};
    settings.prototype.filterProperties = {Key::Movable};
    settings.prototype.deferredBreak = true;
    test.Start({"SRSSGS"});
    Mechanic &bonus = test.simulator->GetMechanic(settings);
    test.simulator->StartResolve("Test", test.simulator->CountingQueue());
    // Copied after the resolve has started, so that it differs from the board's generator just by
    // what the mechanic draws. Shuffling 4 specials takes three draws, from 4, 3 and 2 values. An
    // equal state at the end proves that these were made.
    RandomGenerator expected = test.Board().random;
    for (int last = 3; last > 0; last--)
        expected.NextInt(0, last + 1);
    EXPECT_TRUE(test.simulator->ResolveMechanic(test.simulator->CountingQueue(), bonus));
    EXPECT_EQ(test.Board().random.State(), expected.State());
    int count = 0;
    // Each call hands out the next waiting block, so the loop ends when all four specials are
    // taken.
    while (test.simulator->GetNextBlockToDeferredBreak())
        count++;
    EXPECT_EQ(count, 4);
}

}
