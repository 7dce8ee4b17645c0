/*
 * Plays turns and single effects on small boards, written as rows of letters with the top row
 * first, and checks what is left, what is reported and when blocks break. A test typically defines
 * its letters and effects, calls Start, and then either resolves a whole turn through Hit, so that
 * effectors fire as well, or calls one effect through Apply. Handlers added to the simulator after
 * Start count breaks and collect delays. The last group attaches break actions to block
 * definitions before the board is built, and one test looks at no board but copies the asset
 * types.
 */
#include "MatchGame/TestBoard.h"

#include "MatchGame/Commands/BlockCommands.h"
#include "MatchGame/Commands/ViewStateCommands.h"
#include "MatchGame/Effects/BlockChangeEffects.h"
#include "MatchGame/Effects/ColorEffectorDefinition.h"
#include "MatchGame/Effects/MorphEffectDefinition.h"
#include "MatchGame/Effects/ShapeEffectorDefinition.h"
#include "MatchGame/Effects/SpawnBlockEffectDefinition.h"
#include "MatchGame/Mechanics/Breaking/BreakTrigger.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace MatchGame;
using testing::ElementsAre;
using Key = Properties::Key;

namespace {

// A board with special blocks. The rule "Hit" hits chosen cells, and then the mechanic "Trigger" fires the effectors.
struct EffectTest : testing::Test {
    EffectTest() {
        // The effect and the rule below check the same property, so a block that a ray reaches is
        // judged like one that is hit directly.
        hit.propertyCheck = Key::Breakable;
        test.AddRule("Hit", [&](Simulator &simulator, Queue &queue) {
            // The exchange empties the list as it is read, so a request is hit once. When the rule
            // runs again, as in the resumed turn of the paused test, it finds no cells.
            for (const Vector2Int &cell : std::exchange(cells, {})) {
                BreakContext context;
                context.targetCubeKey = cell;
                context.propertyCheck = Key::Breakable;
                simulator.TryBreakBlock(context, 0, queue);
            }
            return false;
        });
        test.AddMechanic<BreakTrigger>("Trigger");
    }
    // A special with rays in the given directions.
    ShapeEffectorDefinition &DefineLine(char letter, const std::string &name, std::vector<Vector2Int> directions) {
        auto &line = test.Make<ShapeEffectorDefinition>(name + "Effector");
        line.effectDefinition = &hit;
        line.shape.roots = {{.directions = std::move(directions)}};
        test.DefineSpecial(letter, name, {{Key::BreakScore, 100}}).breakEffector = &line;
        return line;
    }
    // Resolves a whole turn, so specials that the hit breaks set off others before the rows are
    // read. The name passed to Resolve doesn't select the rule: the paused test passes "Turn" and
    // its cells are hit all the same.
    std::string Hit(std::vector<Vector2Int> hitCells) {
        cells = std::move(hitCells);
        test.simulator->Resolve("Hit", &test.simulator->CountingQueue());
        return test.Rows();
    }
    // Calls the effect alone, without the rule and the trigger, and returns the effect's own
    // answer.
    bool Apply(const EffectDefinition &effect, const Vector2Int &cell, EffectCall call = {}) {
        return effect.Apply(*test.simulator, cell, test.simulator->CountingQueue(), call);
    }

    // This has to be declared before hit, since members are initialised in order of declaration
    // and hit refers to an effect that test makes.
    TestBoard test;
    BreakEffectDefinition &hit = test.Make<BreakEffectDefinition>("Hit");
    std::vector<Vector2Int> cells;
};

TEST_F(EffectTest, SpecialsSetOffOneAnother) {
    DefineLine('H', "Row", {{1, 0}, {-1, 0}});
    DefineLine('V', "Column", {{0, 1}, {0, -1}});
    test.Start({"RGBY", "GBYR", "HGVR", "YRGB"});
    int score = 0;
    test.simulator->onScoreDelta.Add([&](int32_t delta, Queue &) { score += delta; });
    // Cloned before the hit, so it must still hold the H that the original loses.
    auto clone = test.simulator->Clone();
    EXPECT_EQ(Hit({{0, 1}}), "RG.Y\n"
                             "GB.R\n"
                             "....\n"
                             "YR.B");
    // H takes G, V and R in its row, and V takes Y and B above it and G below it. That makes two
    // specials at 100 and five pieces at 10, together 250.
    EXPECT_EQ(score, 2 * 100 + 5 * 10);
    EXPECT_EQ(clone->Board().GetBlockModel({0, 1, 0})->name.Text(), "Row") << "The clone has its own board";
}

// The turn stops after the hit, when H is gone but its effector is still waiting. That pending
// effector has to be copied: the clone finishes its own turn with an empty row, while the original
// stays at ".GBY" until it is resumed.
TEST_F(EffectTest, APausedTurnIsClonedWithItsEffectors) {
    DefineLine('H', "Row", {{1, 0}});
    // Index 1 lies between the hit at 0 and the trigger, so a new entry in front of them would
    // move the pause.
    test.rules.mechanics.insert(test.rules.mechanics.begin() + 1,
                                &test.DefineRule("Pause", [](Simulator &simulator, Queue &) {
                                    // The simulator and its clone share this static count. The
                                    // first pass pauses, and neither the clone's run nor the
                                    // resumed turn stops here again.
                                    static thread_local int calls = 0;
                                    if (calls++ == 0)
                                        simulator.TryBreakMechanicProcessing(false);
                                    return false;
                                }));
    test.Start({"HGBY"});
    cells = {{0, 0}};
    test.simulator->Resolve("Turn", &test.simulator->RecordingQueue(), true);
    ASSERT_TRUE(test.simulator->IsPaused());
    test.simulator->ReleaseCommands();
    auto clone = test.simulator->Clone();
    clone->Resolve("Ahead");
    EXPECT_EQ(test.RowsOf(clone->Board()), "....");
    EXPECT_EQ(test.Rows(), ".GBY");
    // This call resumes the paused turn. The list of cells is already empty, so it is the waiting
    // effector that clears the rest of the row.
    test.simulator->Resolve("Turn", &test.simulator->RecordingQueue(), true);
    EXPECT_EQ(test.Rows(), "....");
}

TEST_F(EffectTest, CrossingLinesTurn) {
    ShapeEffectorDefinition &row = DefineLine('H', "Row", {{1, 0}, {-1, 0}});
    ShapeEffectorDefinition &column = DefineLine('V', "Column", {{0, 1}, {0, -1}});
    // The direction decides here. The H at (2, 1) is reached along {1, 0} and fires the column
    // instead, while the H at (0, 1) is reached along {-1, 0} and keeps its row.
    hit.effectorOverrides.push_back({.breakEffectors = {&row},
                                     .breakDirections = {{1, 0}},
                                     .blocks = {test.Legend('H').blockDefinition},
                                     .overrideEffector = &column});
    test.Start({"RGB", "HHH", "RGB"});
    // The H that is hit from the left breaks its column; the H that is hit from the right breaks its row.
    EXPECT_EQ(Hit({{1, 1}}), "RG.\n"
                             "...\n"
                             "RG.");
}

TEST_F(EffectTest, EmptyCellsCountAsReachedOnlyForThePlainBreak) {
    auto &charge = test.Make<ChargeBreakEffectDefinition>("Charge");
    auto &several = test.Make<MultiPropBreakEffectDefinition>("Several");
    // R lacks the first property, so the later success shows that the search goes on past the
    // first entry.
    several.anyProperty = {Key::BreakableBreaker, Key::Breakable};
    auto &unprotect = test.Make<UnprotectEffectDefinition>("Unprotect");
    test.Start({"R.G"});
    int emptyBreaks = 0;
    test.simulator->onEmptyBreak.Add([&](BreakContext &context, uint32_t, Queue &) {
        EXPECT_EQ(context.target, nullptr);
        emptyBreaks++;
    });
    EXPECT_TRUE(Apply(hit, {1, 0}));
    EXPECT_EQ(emptyBreaks, 1);
    EXPECT_FALSE(Apply(charge, {1, 0}));
    EXPECT_FALSE(Apply(several, {1, 0}));
    // R is there but has no protection that could be taken off.
    EXPECT_FALSE(Apply(unprotect, {0, 0}));
    EXPECT_TRUE(Apply(several, {0, 0})) << "It has the second property";
    // An empty list matches nothing rather than everything, so G is still there in the final row.
    several.anyProperty.clear();
    EXPECT_FALSE(Apply(several, {2, 0}));
    EXPECT_EQ(test.Rows(), "..G");
}

TEST_F(EffectTest, APartOfALayerIsHitOnce) {
    auto &several = test.Make<MultiPropBreakEffectDefinition>("Several");
    several.anyProperty = {Key::Breakable, Key::BreakableBreaker};
    BlockDefinition &stone = test.DefineBlock('W', "Stone", {{Key::Breakable, 1}, {Key::BreakableBreaker, 1}});
    // The layer can hold 3, and the letter places it with 2 left, so it starts out partly damaged.
    stone.variants[0]->data[0].hp = 3;
    test.Legend('W').variants[0].hp = 2;
    test.Start({"W"});
    // Stone has both properties, yet they give one hit: 2 goes to 1, where a hit for each would
    // leave 0. Apply returns false although the hit has landed, so false doesn't mean that there
    // was no damage.
    EXPECT_FALSE(Apply(several, {0, 0}));
    EXPECT_EQ(test.At(0, 0)->GetHp(true), 1);
}

TEST_F(EffectTest, BlocksChargeBeforeTheyBreak) {
    auto &charge = test.Make<ChargeBreakEffectDefinition>("Charge");
    charge.defaultDelayBetweenChargeAndBreak = 300;
    auto &delays = test.Make<EffectorConfigBlockDelayDefinition>("Delays");
    // The piece is the key, so the red blocks get rainbowComboBombBreakerDelay, which is 500
    // below.
    delays.bombBreakerDelayKey = &test.piece;
    auto configuration = std::make_shared<BoardConfiguration>();
    configuration->effects.rainbowComboBombBreakerDelay = 500;
    // Configuration returns a reference to a pointer to const, so a member of exactly that type is
    // needed. Returning a non-const pointer would bind the reference to a converted temporary that
    // is gone after the call.
    struct : BoardServices {
        std::shared_ptr<const BoardConfiguration> shared;
        const std::shared_ptr<const BoardConfiguration> &Configuration() const override { return shared; }
    } services;
    services.shared = configuration;
    test.init.services = &services;
    test.Start({"RRR"});
    std::vector<uint32_t> breaks;
    test.simulator->onBreakBlock.Add([&](BreakContext &, uint32_t delay, Queue &) { breaks.push_back(delay); });
    Apply(charge, {0, 0}, {.parentDelay = 100});
    charge.configBlockDelayDefinition = &delays;
    Apply(charge, {1, 0}, {.parentDelay = 100});
    charge.useDelayAsMax = true;
    Apply(charge, {2, 0}, {.parentDelay = 100});
    // The first block breaks at 100 + 300 = 400 and the second, with the configured delay, at 100
    // + 300 + 500 = 900. With useDelayAsMax the 500 isn't added on top, and the third breaks at
    // 500.
    EXPECT_THAT(breaks, ElementsAre(400, 900, 500));
}

// The rainbow is red, so the reds at (1, 2) and (2, 0) turn into H, while S itself breaks and
// leaves a gap.
TEST_F(EffectTest, ARainbowTurnsAColourIntoSpecials) {
    DefineLine('H', "Row", {{1, 0}, {-1, 0}});
    auto &morph = test.Make<MorphEffectDefinition>("Morph");
    morph.blockDefinitions = {test.Legend('H').blockDefinition};
    // The new specials are queued instead of being broken in the same turn, so they still stand in
    // the rows and the loop can fetch them.
    morph.deferredBreak = true;
    auto &rainbow = test.Make<ColorEffectorDefinition>("RainbowEffector");
    rainbow.effectDefinition = &morph;
    test.DefineSpecial('S', "Rainbow").breakEffector = &rainbow;
    std::vector<int32_t> goals;
    test.Start({"GRG", "YYG", "SBR"});
    test.simulator->onMorphBlock.Add(
        [&](BreakContext &context, uint32_t, Queue &) { goals.push_back(context.numGoalsToCollect); });
    // This entry is queued before the turn, for a red block that the rainbow is going to turn. The
    // two entries fetched afterwards must be specials with parallel unset.
    BreakContext forgotten;
    forgotten.target = test.At(1, 2);
    test.simulator->AddBlockToDeferredBreak(forgotten, true);
    EXPECT_EQ(Hit({{0, 0}}), "GHG\n"
                             "YYG\n"
                             ".BH");
    EXPECT_THAT(goals, ElementsAre(1, 1)) << "What the rainbow's own break has yielded";
    for (int i = 0; i < 2; i++) {
        const std::optional<BreakContext> next = test.simulator->GetNextBlockToDeferredBreak();
        // An assertion that ends the test, since the next lines dereference the optional.
        ASSERT_TRUE(next);
        EXPECT_EQ(next->target->name.Text(), "Row");
        EXPECT_FALSE(next->parallel);
    }
}

TEST_F(EffectTest, AMorphBreaksAStrongModifierFirst) {
    ModifierDefinition &lock = test.DefineModifier("Lock", 3);
    // Both letters are red pieces under the same lock and differ only in its strength, 3 against
    // 1.
    test.AddToLegend('L', test.piece, 0).modifiers.push_back({.modifierDefinition = &lock, .hp = 3});
    test.AddToLegend('l', test.piece, 0).modifiers.push_back({.modifierDefinition = &lock, .hp = 1});
    auto &morph = test.Make<MorphEffectDefinition>("Morph");
    BlockDefinition &special = test.DefineSpecial('S', "Special");
    // Modifiers are found by name, so this other asset stands for the lock, too.
    auto &lockName = test.Make<VariantDefinition>("Lock");
    morph.breakModifiersFirst = {&lockName};
    morph.breakModifierEffect = &hit;
    // The pieces have variant 0, so an index of 2 at the end shows that the override was used.
    morph.overrideVariantIndex = 2;
    test.Start({"LlR"});
    EXPECT_FALSE(Apply(morph, {2, 0})) << "There is nothing to become";
    morph.blockDefinitions = {&special};
    EXPECT_TRUE(Apply(morph, {0, 0}));
    // The lock drops from 3 to 2, and that alone counts as a success. Where the lock has 1, the
    // same call gets through to the block and replaces it.
    EXPECT_EQ(test.At(0, 0)->GetModifierHP(), 2);
    EXPECT_TRUE(Apply(morph, {1, 0}));
    EXPECT_EQ(test.At(1, 0)->name, special.Id());
    EXPECT_EQ(test.At(1, 0)->VariantIndex(), 2);
}

TEST_F(EffectTest, OneFiringPaintsAllBlocksAlike) {
    auto &paint = test.Make<ChangeColorEffectDefinition>("Paint");
    test.Start({"RRRRRRRRRRRR"});
    // Carries the colour chosen by the first call on to the others, as in one firing over six
    // cells.
    EffectCall::Memory memory;
    for (int x = 0; x < 6; x++)
        EXPECT_TRUE(Apply(paint, {x, 0}, {.memory = &memory}));
    const int32_t color = test.At(0, 0)->VariantIndex();
    // Index 0 is the red that the blocks began with, so the choice has to be a real change.
    EXPECT_NE(color, 0);
    for (int x = 0; x < 6; x++)
        EXPECT_EQ(test.At(x, 0)->VariantIndex(), color);
    EXPECT_FALSE(Apply(paint, {0, 0})) << "It is protected now";

    // A fixed mapping takes the place of the free choice. Cell 6 was left out of the loop, so it
    // is still at 0 and unprotected.
    paint.changeData = {{.fromVariantIndex = 0, .toVariantIndex = 4}};
    EXPECT_TRUE(Apply(paint, {6, 0}));
    EXPECT_EQ(test.At(6, 0)->VariantIndex(), 4);
}

TEST_F(EffectTest, StrengthensAndCovers) {
    BlockDefinition &honey = test.DefineBlock('H', "Honey", {}, 3);
    // Honey can hold 3 and starts with 2, so there is room for one strengthening.
    test.Legend('H').variants[0].hp = 2;
    ModifierDefinition &lock = test.DefineModifier("Lock");
    test.SetProperty(lock, Key::HasModifier, 1);
    auto &strengthen = test.Make<AddHpEffectDefinition>("Strengthen");
    strengthen.targets = {&honey};
    auto &cover = test.Make<AddModifierEffectDefinition>("Cover");
    cover.modifierData.modifierDefinition = &lock;
    test.Start({"HR"});
    EXPECT_TRUE(Apply(strengthen, {0, 0}));
    EXPECT_FALSE(Apply(strengthen, {0, 0})) << "It is full";
    EXPECT_FALSE(Apply(strengthen, {1, 0}));
    EXPECT_TRUE(Apply(cover, {1, 0}));
    // A covered block refuses a second cover, so the lock stays at 1 instead of growing to 2.
    EXPECT_FALSE(Apply(cover, {1, 0}));
    EXPECT_EQ(test.At(1, 0)->GetModifierHP(), 1);
}

TEST_F(EffectTest, CreatesBlocksWhereTheyFit) {
    auto &factory = test.Make<BlockModelFactoryDefinitionOf<SimpleBlockModelFactory>>("Factory");
    factory.prototype.block = test.Legend('Y');
    auto &spawn = test.Make<SpawnBlockEffectDefinition>("Spawn");
    spawn.factoryDefinition = &factory;
    spawn.propertyCheckDepths = {&test.DefineDepth(0)};
    spawn.propertyChecks = {{Key::Matchable, 1}};
    spawn.requirePropertyCheckBlock = true;
    spawn.alwaysSpawnOnSelf = true;
    test.Start({"R.G."});
    // The cell is free, and the next call differs only in its break context, so this spawn can't
    // do without one.
    EXPECT_FALSE(Apply(spawn, {1, 0}));
    BreakContext cause;
    cause.targetCubeKey = {1, 0, 0};
    EXPECT_TRUE(Apply(spawn, {1, 0}, {.breakContext = &cause}));
    cause.targetCubeKey = {0, 0, 0};
    EXPECT_FALSE(Apply(spawn, {0, 0}, {.breakContext = &cause})) << "It is occupied";

    auto &burst = test.Make<SpawnAndBreakBlockEffectDefinition>("Burst");
    burst.factoryDefinition = &factory;
    burst.count = 3;
    int breaks = 0;
    test.simulator->onPostBreakBlock.Add([&](BreakContext &, uint32_t, Queue &) { breaks++; });
    // G occupies the cell, but that doesn't stop this effect: three blocks are made and broken
    // within the call, and G is still there afterwards.
    EXPECT_TRUE(Apply(burst, {2, 0}));
    EXPECT_EQ(breaks, 3);
    EXPECT_EQ(test.Rows(), "RYG.");
}

// Walks through the registered types, so a new asset class is checked without being listed here.
TEST(BoardAssetsTest, AllCanBeCopied) {
    int count = 0;
    for (const Type *type : Type::AllDerivedFrom(Type::Of<NamedAsset>())) {
        if (!type->CanCreate())
            continue;
        const Owned<DataAsset> asset(type->New<DataAsset>());
        // Comparing the dynamic types catches a copy that has been cut down to a base class.
        EXPECT_EQ(&Type::OfObject(*CopyOf(*asset)), type) << type->FullName();
        count++;
    }
    // Without a lower bound the test would pass even if the loop found no types.
    EXPECT_GT(count, 50);
}

// --- Break actions ---

struct BreakActionTest : EffectTest {
    // The action goes on the block definition, so it holds for all blocks of that definition and
    // not for one cell. The letter has to be defined first.
    template <typename Action>
    Action &DefineAction(char letter) {
        Action &action = test.Make<Action>("Action");
        const_cast<BlockDefinition &>(*test.Legend(letter).blockDefinition).breakAction = &action;
        return action;
    }
};

TEST_F(BreakActionTest, ImmortalBlocksRecover) {
    test.DefineBlock('W', "Stone", {{Key::Breakable, 1}, {Key::Immortal, 1}}, 2);
    test.Start({"WR"});
    BreakContext context;
    context.target = test.At(0, 0);
    // This uses up both hit points. The break counts as a success, but the immortal block is back
    // at 2 afterwards.
    context.damage = 2;
    Queue &queue = test.simulator->RecordingQueue();
    // TryBreakBlock is called outside Resolve here, so the test opens the resolve itself.
    test.simulator->StartResolve("Test", queue);
    EXPECT_TRUE(test.simulator->TryBreakBlock(context, 0, queue));
    EXPECT_EQ(test.At(0, 0)->GetHp(true), 2);
    // The commands are nested: a BREAK batch, in it a group, and in that the BreakBlock. A
    // reference cast throws if a level has another type, which fails the test.
    const auto &batch = dynamic_cast<const Queue &>(*queue.Commands().back());
    EXPECT_EQ(batch.batchType, CommandBatchManager::BatchType::BREAK);
    const auto &together = dynamic_cast<const Queue &>(*batch.Commands()[0]);
    EXPECT_FALSE(dynamic_cast<const BreakBlock &>(*together.Commands()[0]).completelyBroken);

    auto &breakForGood = test.Make<BreakImmortalActionDefinition>("ForGood");
    // The override belongs to this one block model, so the definition keeps its own action.
    test.At(0, 0)->SetOverrideBreakAction(true, &breakForGood);
    context = {};
    context.target = test.At(0, 0);
    // With damage 1 the two hit points last for two breaks: the first leaves 1, and the second
    // clears the cell.
    context.damage = 1;
    EXPECT_TRUE(test.simulator->TryBreakBlock(context, 0, queue));
    EXPECT_EQ(test.Rows(), "WR") << "Something is left of it";
    EXPECT_TRUE(test.simulator->TryBreakBlock(context, 0, queue));
    EXPECT_EQ(test.Rows(), ".R");
}

TEST_F(BreakActionTest, LeavesANewBlockOfTheBreakersColour) {
    test.DefineSpecial('E', "Egg");
    auto &factory = test.Make<BlockModelFactoryDefinitionOf<SimpleBlockModelFactory>>("Factory");
    factory.prototype.block = test.Legend('R');
    auto &hatch = DefineAction<SpawnOnBreakActionDefinition>('E');
    // The factory's prototype is red, but the new block takes the variant of the instigator, the B
    // at x = 3.
    hatch.matchInstigatorVariantIndex = true;
    hatch.propertiesBlackList = {Key::BreakableTap};
    // The egg needs this property so that the third break can succeed at all. Only then does the
    // blacklist decide that nothing is left behind.
    test.SetProperty(*const_cast<BlockDefinition *>(test.Legend('E').blockDefinition.Get()), Key::BreakableTap, 1);
    test.Start({"EEEB"});
    auto breakEgg = [&](int x, Key check) {
        BreakContext context;
        context.target = test.At(x, 0);
        context.propertyCheck = check;
        context.skipInstigatorVariantCheck = true;
        context.instigator.Set(test.At(3, 0));
        test.simulator->TryBreakBlock(context, 0, test.simulator->CountingQueue());
    };
    // There is no factory yet, so this egg leaves a gap. The action is read at each break, so the
    // factory set next already serves the second egg.
    breakEgg(0, Key::Breakable);
    hatch.defaultFactory = &factory;
    breakEgg(1, Key::Breakable);
    breakEgg(2, Key::BreakableTap);
    EXPECT_EQ(test.Rows(), ".B.B");
    EXPECT_TRUE(test.simulator->HasProtectedBlockKey(*test.At(1, 0)));
}

TEST_F(BreakActionTest, ASeekerTakesOffUnbroken) {
    test.DefineBlock('B', "Bee", {{Key::Breakable, 1}}, 2);
    DefineAction<SeekerBreakActionDefinition>('B');
    test.Start({"B"});
    std::vector<int32_t> damages;
    int broken = 0;
    test.simulator->onBreakBlock.Add(
        [&](BreakContext &context, uint32_t, Queue &) { damages.push_back(context.damage); });
    test.simulator->onPostBreakBlock.Add([&](BreakContext &, uint32_t, Queue &) { broken++; });
    EXPECT_EQ(Hit({{0, 0}}), "B");
    EXPECT_EQ(Hit({{0, 0}}), ".");
    // The first hit takes one of the two hit points and leaves the bee standing. The hit that
    // makes it leave reports a damage of 0, and onPostBreakBlock is raised once over both hits.
    EXPECT_THAT(damages, ElementsAre(1, 0));
    EXPECT_EQ(broken, 1);
}

TEST_F(BreakActionTest, SomeOnlyTellOfTheHit) {
    test.DefineSpecial('T', "Target");
    auto &alternative = DefineAction<AlternativeModifierBreakActionDefinition>('T');
    // While the lock is on, a hit goes to this ordinary action, which takes the lock off. After
    // that the other action only raises onBreakBlock, so T survives the second hit although both
    // are counted.
    alternative.modiferBreakAction = &test.breakAction;
    alternative.normalBreakAction = &test.Make<InvokeEventOnlyBreakActionDefinition>("Event");
    ModifierDefinition &lock = test.DefineModifier("Lock");
    test.Legend('T').modifiers.push_back({.modifierDefinition = &lock, .hp = 1});
    test.Start({"T"});
    int hits = 0;
    test.simulator->onBreakBlock.Add([&](BreakContext &, uint32_t, Queue &) { hits++; });
    Hit({{0, 0}});
    EXPECT_FALSE(test.At(0, 0)->HasModifier());
    EXPECT_EQ(Hit({{0, 0}}), "T");
    EXPECT_EQ(hits, 2);
}

}
