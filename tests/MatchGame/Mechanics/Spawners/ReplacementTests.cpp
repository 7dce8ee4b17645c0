/*
 * Tests mechanics that put one block in the place of another: at the start of a level, during the
 * refill, or for blocks that lie on a changer. Each test states the exchange in the settings, runs
 * the simulator and compares the rows. Where a simulator is cloned, the clone resolves first and
 * the original must then reach the same rows, which shows that they share no counters.
 */
#include "MatchGame/Mechanics/Refill/Populate.h"
#include "MatchGame/Mechanics/Spawners/BlockReplacements.h"
#include "MatchGame/Mechanics/Spawners/SpawnOnCollect.h"
#include "MatchGame/Mechanics/Spawners/SpawnReplace.h"
#include "MatchGame/Mechanics/Spawners/SpawnerBoard.h"
#include "MatchGame/Mechanics/Spawners/VariantChanger.h"

#include "Engine/Utilities/Validators.h"

using namespace MatchGame;

namespace {

TEST(SpawnOnCollect, TheRefillBringsWhatIsMissing) {
    // The first cell is emptied before the refill. With ensureCount 0, a board that began with two
    // crackers gets the lost one back, and a board without crackers gets one. With 2 or 3,
    // crackers come until there are that many, and G fills the rest. A factory that is not
    // injectable brings its own blocks alone.
    const struct {
        int32_t ensureCount;
        bool isInjectable;
        std::string start, end;
    } cases[] = {
        {0, true, "cc..", "ccG."}, {0, true, "....", "cGG."},  {3, true, "c...", "ccc."},
        {2, true, "c...", "ccG."}, {2, false, "....", "GGG."},
    };
    for (const auto &each : cases) {
        SpawnerBoard<SpawnOnCollect> test;
        test.DefineBlock('c', "Cracker", {{TestBoard::Key::Movable, 1}});
        auto &config = test.Configure<SpawnOnCollectConfigDefinition>();
        config.spawnData = {{}, {test.Legend('c'), each.ensureCount}};
        test.TileLegend('v').spawnerFactory = &test.DefineFactory("G");
        config.injectableFactories = {each.isInjectable ? test.TileLegend('v').spawnerFactory : &test.colors};
        // The last tile has no spawner, so its cell stays empty.
        test.SetTiles({"vvv."});
        test.rules.spawnOverrideMechanicDefinition = test.rules.mechanics[0];
        test.AddMechanic<Populate>("Populate");
        test.Start({each.start});
        test.Finalize();
        // This comes after Finalize, so that the block belongs to the starting board and is then
        // missing.
        test.Board().SetBlockModel({0, 0, 0}, nullptr);
        const std::unique_ptr<Simulator> clone = test.simulator->Clone();
        for (Simulator *simulator : {clone.get(), test.simulator.get()}) {
            simulator->Resolve("Test");
            EXPECT_EQ(test.RowsOf(simulator->Board()), each.end);
        }
    }
}

// Returns true twice, then false once, and so on.
class TwoOfThree final : public MechanicOf<MechanicSettings, int> {
public:
    using MechanicOf::MechanicOf;
    void Initialize() override { state = 0; }
    bool Apply(Queue &) override { return ++state % 3 != 0; }
};

TEST(SpawnReplace, ReplacesWhileItsGateAgreesAndACloneHasItsOwn) {
    TestBoard test;
    BlockDefinition &bomb = test.DefineSpecial('x', "Bomb");
    test.AddToLegend('y', bomb, 1);
    auto &definition = test.Make<SpawnReplaceDefinition>("Replace");
    definition.prototype.origBlockData = test.Legend('G');
    definition.prototype.replaceBlockData = test.Legend('x');
    // With its colour kept, a G becomes y, the bomb of variant 1, and not x.
    definition.prototype.maintainColor = true;
    definition.prototype.logicMechanicDefinition = &test.DefineMechanic<TwoOfThree>("Gate");
    test.rules.finalizeMechanicDefinition = test.rules.spawnReplaceMechanicDefinition = &definition;
    test.AddMechanic<Populate>("Populate");
    test.SpawnFrom("GRGGG");
    test.Start({".....", "GGGGR"});
    test.simulator->Finalize();
    // The gate answers yes, yes, no. The no ends the pass, or the fourth G would be replaced as
    // well and make it three.
    EXPECT_EQ(std::ranges::count(test.Rows(), 'y'), 2);
    const std::unique_ptr<Simulator> clone = test.simulator->Clone();
    for (Simulator *simulator : {clone.get(), test.simulator.get()}) {
        simulator->Resolve("Test");
        // The gate has counted to 3, so the new G blocks get yes, yes, no, yes, and R does not
        // ask. A gate shared by both simulators would go on from 7 in the second one and refuse
        // its second G.
        EXPECT_EQ(test.RowsOf(simulator->Board()).substr(0, 5), "yRyGy");
    }
}

TEST(VariantChanger, RecoloursWhatLiesOnItByItsTable) {
    SpawnerBoard<VariantChanger> test;
    test.settings.variantChangers = {&test.DefineBlock('t', "Tray")};
    test.settings.blockerBlacklist = {&test.DefineSpecial('x', "Bomb", {{TestBoard::Key::Matchable, 1}})};
    test.DefineSpecial('n', "Unmatched");
    // Red has two entries and the later one wins, so R becomes G. The values -1 and 17 are no
    // colours, so B and Y stay.
    test.settings.changeData = {{0, 2}, {0, 1}, {1, 0}, {2, -1}, {3, 17}};
    // The third cell has no tray and keeps its R. The blacklist spares x, and n is not matchable,
    // so both stay at index 0.
    test.Start({"RGRBYPxn."}, 1, {{"tt.tttttt"}});
    EXPECT_TRUE(test.Step());
    EXPECT_EQ(test.Rows(), "GRRBYPxn.");
    EXPECT_EQ(test.At(6, 0)->VariantIndex() + test.At(7, 0)->VariantIndex(), 0);
    // One cell loses its tray and the other its block. Otherwise the two would change colour
    // again.
    test.Board().SetBlockModel({0, 0, 1}, nullptr);
    test.Board().SetBlockModel({1, 0, 0}, nullptr);
    EXPECT_FALSE(test.Step());
}

TEST(BlockReplacements, ExchangesKindsAtTheStartAndKeepsModifiers) {
    SpawnerBoard<BlockReplacements> test;
    BlockDefinition &bomb = test.DefineSpecial('x', "Bomb");
    test.AddToLegend('y', bomb, 1);
    test.Legend('G').modifiers.push_back({.modifierDefinition = &test.DefineModifier("Ice", 2), .hp = 2});
    // The validator turns the first rule down, so the pieces fall to the second and become x and y
    // in their own colours. For the wall, overrideIndex 2 gives B and goes before randomColor. The
    // result is a piece, but it is not exchanged again.
    test.settings.replaceBlocks = {
        {.definition = &test.piece,
         .replacement = &test.wall,
         .validator = &test.Make<Norvex::ConstantValidator>("No")},
        {.definition = &test.piece, .replacement = &bomb},
        {.definition = &test.wall, .replacement = &test.piece, .overrideIndex = 2, .randomColor = true}};
    test.Start({"RGW"});
    test.Finalize();
    EXPECT_EQ(test.Rows(), "xyB");
    EXPECT_EQ(test.At(1, 0)->GetModifierHP(), 2);
}

}
