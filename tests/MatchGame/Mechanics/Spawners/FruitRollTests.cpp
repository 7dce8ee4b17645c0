/*
 * Tests a roll of connected pieces that acts as one target: a hit on any of them takes a piece
 * from the tail, and the head goes last. A protection over the whole roll limits how many hits
 * count until it is lifted, with exceptions by property and by instigator. RollBoard sets up the
 * pieces, From makes hits with a chosen source, and Broken tells how many pieces have gone.
 */
#include "MatchGame/Mechanics/Spawners/FruitRoll.h"

#include "MatchGame/Commands/ViewStateCommands.h"
#include "MatchGame/Mechanics/Spawners/SpawnerBoard.h"

#include "Engine/UI/Views/AnimatorViewParameter.h"

using namespace MatchGame;

namespace {

// In these boards, a roll begins with its head z. Its other pieces are r, which leads right, u, which leads up, and J,
// the corner from right to up.
struct RollBoard : SpawnerBoard<FruitRoll> {
    RollBoard() {
        SetProperty(roll, Key::Breakable, 1);
        PropertyOf(Key::DisableTargeting);
        // The piece that is hit must stay, because the mechanic breaks the one at the tail
        // instead.
        LeaveStanding(roll);
        // Variant 9 is also that of r, so z differs by its Origin field alone, and the head
        // appears as r in Rows.
        AddToLegend('z', roll, 9).dataFields = {{Field::Origin, 1}};
        settings.depthId = &pieces;
        settings.fruitRolls = {&roll};
        settings.breakAction = &breakAction;
        for (int i = 0; i < 4; i++) {
            settings.animHead.push_back(&Make<Norvex::TriggerAnimatorViewParameter>("Head"));
            settings.animTail.push_back(&Make<Norvex::TriggerAnimatorViewParameter>("Tail"));
        }
    }
    int32_t Broken() const { return Mover().CurrentProgressIndex(); }
    // A matchId of -1 means that no match caused the hit.
    static BreakContext From(int32_t instigator, int32_t matchId = -1) {
        BreakContext context;
        context.instigator.blockModelKey = instigator;
        context.matchId = matchId;
        return context;
    }

    BlockDefinition &roll = DefineVariants("Roll", "u12345678rJ9");
};

TEST(FruitRoll, WindsUpFromItsTailAndCountsOnlyTheHead) {
    RollBoard test;
    // The pieces have different variants, so the goal accepts any of them. It still stays at 1
    // until the head goes.
    test.AddGoal('r', 1).blockDetector->blocks[0].anyVariant = true;
    // The r at the upper right touches no piece of the roll. Hits on it do nothing, but it is part
    // of the total of 5. Once u has gone, the corner J is the tail and turns into a straight r.
    test.Start({"..u.r", "zrJ.."});
    for (const char *rows : {"....r\nrrr..", "....r\nrr...", "....r\nr....", "....r\n....."}) {
        EXPECT_EQ(test.GoalLeft(), 1);
        test.Hit(4, 1);
        test.Hit(0, 0);
        EXPECT_EQ(test.Rows(), rows);
        EXPECT_TRUE(test.Step());
        EXPECT_FALSE(test.Step());
    }
    EXPECT_EQ(test.GoalLeft(), 0);
    EXPECT_EQ(test.Broken(), 4);
    EXPECT_EQ(test.Mover().TotalProgressIndex(), 5);
}

TEST(FruitRoll, IsProtectedAfterAHit) {
    using Key = TestBoard::Key;
    // The hits go to different pieces, so a refusal shows that the whole roll is protected. With
    // neither property, even another instigator is refused. The instigator property lets that one
    // pass, and the match property refuses a second match but passes a hit without one.
    const struct {
        Key property;
        BreakContext first, second;
        int32_t broken;
    } cases[] = {
        {Key::Unused, RollBoard::From(1), RollBoard::From(2), 1},
        {Key::BreakCadenceInstigatorBreakProtect, RollBoard::From(1), RollBoard::From(1), 1},
        {Key::BreakCadenceInstigatorBreakProtect, RollBoard::From(1), RollBoard::From(2), 2},
        {Key::BreakCadenceMatchBreakProtect, RollBoard::From(1, 0), RollBoard::From(2, 1), 1},
        {Key::BreakCadenceMatchBreakProtect, RollBoard::From(1, 0), RollBoard::From(2), 2},
    };
    for (const auto &each : cases) {
        RollBoard test;
        test.SetProperty(test.roll, each.property, 1);
        test.Start({"zrrr"});
        test.Hit(0, 0, each.first);
        test.Hit(1, 0, each.second);
        EXPECT_EQ(test.Broken(), each.broken);
        test.simulator->ClearProtectedBlockKeys(BreakCadence::OncePerCascade);
        test.Hit(0, 0, each.first);
        EXPECT_EQ(test.Broken(), each.broken + 1);
    }
}

TEST(FruitRoll, ExemptHitsPassAndSeekersAreKeptOff) {
    RollBoard test;
    test.settings.noProtectionFromInstigators = {&test.wall};
    test.Start({"zrrr"});
    const auto isKeptOff = [&] { return test.Board().GetBool(*test.At(0, 0), TestBoard::Key::DisableTargeting); };
    // The seeker aims at cell 2, yet the head is marked too, and freeing the piece in cell 1 also
    // frees the head.
    test.simulator->InvokeOnSeekerTargeted({2, 0, 0});
    EXPECT_TRUE(isKeptOff());
    test.simulator->RemoveProtectedBlockKey(*test.At(1, 0));
    EXPECT_FALSE(isKeptOff());

    BreakContext exempt;
    exempt.instigator.name = test.wall.Id();
    // Three hits count, 4 - 3 = 1. An exempt hit leaves no protection that would stop the plain
    // one, and it ignores the protection that the plain one leaves.
    for (const BreakContext &hit : {exempt, BreakContext(), exempt})
        test.Hit(0, 0, hit);
    EXPECT_EQ(test.Rows(), "r...");
}

TEST(FruitRoll, ShowsTheShareThatIsLeftAndLeavesBlocksBehind) {
    RollBoard test;
    test.settings.usePercentConversion = true;
    test.SetFactory("YB");
    // This is appended, since an assignment would take the Origin field from the head.
    test.Legend('z').dataFields.push_back({BlockDataField::Key::FactoryId, 0});
    test.Start({"zrrrrrrr"});
    for (int i = 0; i < 4; i++) {
        test.Step();
        test.Hit(0, 0);
    }
    // The tail retreats from the right, so the factory's first Y is in cell 7, then B in 6, Y in 5
    // and B in 4.
    EXPECT_EQ(test.Rows(), "rrrrBYBY");
    const std::vector<const AnimateBlock *> looks = test.Written<AnimateBlock>();
    ASSERT_EQ(looks.size(), 4);
    EXPECT_EQ(looks[0]->animKey, test.settings.animHead[1].Get());
    EXPECT_EQ(looks[1]->animKey, test.settings.animTail[1].Get());
}

}
