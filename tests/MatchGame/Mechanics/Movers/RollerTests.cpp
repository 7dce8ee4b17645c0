/*
 * Rolls blocks across small boards and compares the rows that are left. A test starts a board,
 * hits or pushes a roller, and then calls Step, which carries out what the hits asked for. A
 * roller trades places with the pieces on its way, so each of them ends up one cell nearer to
 * where the roller came from. Cells count from the bottom left, so the last string of a board is y
 * = 0.
 */
#include "MatchGame/Mechanics/Movers/CandyBall.h"
#include "MatchGame/Mechanics/Movers/CinnamonRoll.h"

#include "MatchGame/Commands/BlockCommands.h"
#include "MatchGame/Commands/ViewStateCommands.h"
#include "MatchGame/Mechanics/Movers/MoverBoard.h"

using namespace MatchGame;

namespace {

// The portal inlet i faces east, and the outlets o and w face north and west. S is a stone that rollers don't hit.
template <typename M>
struct RollerBoard : MoverBoard<M> {
    RollerBoard() {
        // The base class depends on M, so its members are only found through this->, and a call of
        // a member template also needs the word template.
        const auto portal = [&](char letter, Directions::Key facing) {
            return &this->DefineBlock(letter, {letter}, {{Properties::Key::Direction, int32_t(facing)}});
        };
        this->settings.portalInletDefinitions = {portal('i', Directions::Key::E)};
        // A roller leaves an outlet away from the side that the outlet faces: from o it goes
        // south, and from w east.
        this->settings.portalOutletDefinitions = {portal('o', Directions::Key::N), portal('w', Directions::Key::W)};
        this->settings.doNotHit = {&this->DefineBlock('S', "Stone", {{Properties::Key::Breakable, 1}})};
        this->settings.breakAction = &this->breakAction;
        this->TileLegend('_').isEmpty = true;
    }
    Ref<BlockDefinition> MakeRoller(BlockDefinition &kind) {
        kind.breakAction = &this->template Make<InvokeEventOnlyBreakActionDefinition>("Notice");
        this->SetProperty(kind, Properties::Key::Movable, 1);
        return &kind;
    }
    void Hit(const Vector2Int &cell, BreakContext context = {}) {
        context.targetCubeKey = Vector3Int(cell, 0);
        this->simulator->TryBreakBlock(context, 0, this->simulator->CountingQueue());
        // Without this, a second hit on the same block would not count, and the tests that hit one
        // roll several times need every hit.
        this->simulator->ClearProtectedBlockKeys(BreakCadence::OncePerCascade);
    }
};

struct BallBoard : RollerBoard<CandyBall> {
    BallBoard() { settings.candyballBlock = MakeRoller(DefineBlock('*', "Ball")); }
    // The ball's direction comes from the two match positions, the ball's cell first and then the
    // one that the push comes from: from 1,0 to 1,1 is upwards.
    void Push(const Vector2Int &from, const Vector2Int &cell) {
        BreakContext context;
        context.type = BreakContext::Type::Single;
        context.matchPositions = {Board().Memory(), {Vector3Int(cell, 0), Vector3Int(from, 0)}};
        Hit(cell, context);
    }
};

TEST(CandyBallTest, RollsAwayFromThePushAndBreaksWhereItStops) {
    // The last two pushes are diagonal. From 0,0 the ball goes right, as from 0,1, and from 0,2 it
    // goes down, as from 1,2.
    const struct {
        Vector2Int from;
        std::string after;
    } cases[] = {{{1, 0}, "...\nRGB\n.Y."}, {{1, 2}, ".G.\nRYB\n..."}, {{0, 1}, ".G.\nRB.\n.Y."},
                 {{2, 1}, ".G.\n.RB\n.Y."}, {{0, 0}, ".G.\nRB.\n.Y."}, {{0, 2}, ".G.\nRYB\n..."}};
    for (const auto &[from, after] : cases) {
        BallBoard test;
        test.Start({".G.", "R*B", ".Y."});
        test.Push(from, {1, 1});
        EXPECT_TRUE(test.Step());
        EXPECT_EQ(test.Rows(), after);
        EXPECT_FALSE(test.Step());
    }
}

TEST(CandyBallTest, StopsAtObstaclesAndHitsSomeOfThem) {
    BallBoard test;
    test.SetTiles({".....", ".....", "..._."});
    // From the top, the ball is stopped by the wall, which loses one of its 3 hit points, by the
    // stone, which stays whole, by the hole at 3,1, and by the blocked west side of 2,0.
    test.Start({"*R.GW", "*RGSB", "*RG.B", "*RGBY"});
    test.Board().GetTileModel({2, 0}).SetBlockedByDirection(Directions::Key::W, true);
    for (int y = 0; y < 4; y++)
        test.Push({-1, y}, {0, y});
    test.Step();
    EXPECT_EQ(test.Rows(), "R.G.W\nRG.SB\nRG..B\nR.GBY");
    EXPECT_EQ(test.At(4, 3)->GetHp(true), 2);
}

TEST(CandyBallTest, TakesEachPortalOnce) {
    // In the first case the ball trades places with R, goes from i to o, trades with G there, and
    // then rolls south and trades with Y. In the circle it must end on the inlet's cell instead of
    // going round for ever.
    const struct {
        std::vector<std::string> portals;
        std::string after;
    } cases[] = {{{".io", "..."}, "RGY\nBP."},
                 // The portals form a circle.
                 {{"wi.", "..."}, "R.G\nBPY"},
                 // The only outlet belongs to the inlet in the bottom row, so the other inlet leads nowhere.
                 {{".io", "i.."}, "RG.\nBPY"}};
    for (const auto &[portals, after] : cases) {
        BallBoard test;
        test.Start({"*RG", "BPY"}, 1, {portals});
        test.Push({-1, 1}, {0, 1});
        test.Step();
        EXPECT_EQ(test.Rows(), after);
    }
}

TEST(CandyBallTest, OnlyBoostersAndPowersBreakItWhereItStands) {
    BallBoard test;
    test.settings.breakOnBoosterHit = test.settings.powerBreaksEnabled = true;
    test.Start({"***"});
    Mechanic::BoosterContext booster;
    booster.Targets = {test.At(0, 0), nullptr};
    booster.BreakBlocks = {true, false};
    test.simulator->InvokeOnBoosterEvent(booster, test.simulator->CountingQueue());
    // Both balls get the same plain hit, but only the one that the booster named is gone
    // afterwards.
    test.Hit({0, 0});
    test.Hit({1, 0});
    EXPECT_EQ(test.Rows(), ".**");
    test.simulator->SetBoolData(Simulator::DataKey::PowerActing, true);
    test.Hit({2, 0});
    EXPECT_EQ(test.Rows(), ".*.");
    // The ball in the middle was hit without a push, so it has no direction to roll in.
    EXPECT_FALSE(test.Step());
}

// A board whose rolls "^", "v", ">" and "<" face where they point. The roll "?" faces right, by its display flag.
struct CinnamonBoard : RollerBoard<CinnamonRoll> {
    CinnamonBoard() {
        settings.cinnamonRollBlock = MakeRoller(DefineVariants("Roll", "^v><?"));
        settings.cinnamonRollBlock->variants[4]->displayType = DisplayType::Switch;
        settings.cinnamonRollBlock->variants[4]->data.assign(4, {.hp = 1});
        // Bit 2 stands for the variant with index 2, which is ">".
        Legend('?').variants[0].displayFlag = 0b100;
        settings.breakSelfOnHit = {&DefineBlock('K', "Knife", {{Key::Breakable, 1}})};
        settings.usePortals = true;
    }
};

TEST(CinnamonRollTest, TakesAStepForEveryHit) {
    // One hit is one step, also into an empty cell. A roll that would leave the board breaks, so
    // "^" breaks at once and ">R" at its second hit. The knife breaks together with the roll, and
    // the third hit has no effect.
    const struct {
        std::string before;
        int hits;
        std::string after;
    } cases[] = {{">RGB", 2, "RG>B"}, {">.GB", 1, ".>GB"}, {"?RGB", 1, "R?GB"}, {">R", 3, "R."},
                 {"^R", 1, ".R"},     {">SR", 2, ">SR"},   {">RKB", 3, "R..B"}};
    for (const auto &[before, hits, after] : cases) {
        CinnamonBoard test;
        test.Start({before});
        for (int hit = 0; hit < hits; hit++)
            test.Hit({0, 0});
        // True even for ">SR", where the rows stay as they are: using up the hits is a change.
        EXPECT_TRUE(test.Step());
        EXPECT_EQ(test.Rows(), after);
        EXPECT_FALSE(test.Step()) << before;
    }
}

TEST(CinnamonRollTest, BumpsAWallOnceOrWithEveryHit) {
    for (const bool everyHit : {false, true}) {
        CinnamonBoard test;
        // With both settings on, each of the two hits costs the wall a hit point, 3 - 2 = 1.
        // Otherwise the second bump is ignored.
        test.settings.enableBreakSameNeighbor = test.settings.forceBreakNeighbor = everyHit;
        test.SetProperty(test.wall, Properties::Key::ProtectOnBreak, 1);
        test.Start({">W"});
        test.Hit({0, 0});
        test.Hit({0, 0});
        test.Step();
        EXPECT_EQ(test.At(1, 0)->GetHp(true), everyHit ? 1 : 2);
    }
}

TEST(CinnamonRollTest, WestGoesFirstAndNoRollPushesAnother) {
    CinnamonBoard test;
    test.Start({"R>G<B"});
    BreakContext byRoll;
    // A hit that was caused by another roll doesn't count as a step.
    byRoll.instigator.Set(test.At(3, 0));
    test.Hit({1, 0}, byRoll);
    EXPECT_FALSE(test.Step());
    test.Hit({1, 0});
    test.Hit({3, 0});
    test.Step();
    // The roll that faces west goes first, though it was hit last: R>G<B becomes R><GB, and then
    // R<>GB. The other order would end in RG<>B.
    EXPECT_EQ(test.Rows(), "R<>GB");
}

TEST(CinnamonRollTest, FacesAwayFromThePortalThatItLeaves) {
    CinnamonBoard test;
    test.Start({">RG", "BPY"}, 1, {{"i.o", "..."}});
    test.Hit({0, 1});
    test.Hit({0, 1});
    test.Step();
    // The first step leads from the inlet to the outlet at 2,1, where the roll trades places with
    // G and turns south. The second step trades places with Y.
    EXPECT_EQ(test.Rows(), "GRY\nBPv");
    EXPECT_EQ(test.Written<MorphBlock>().size(), 1u);
    EXPECT_EQ(test.Written<AnimatePortal>().size(), 2u);
}

}
