#include "SecondEngine/TestBoard.h"

namespace PuzzleGame {

namespace {

struct FallingTest : BoardTest {
    FallingTest() { AddFalling(); }

    void SetSpeed(int32_t startVelocity, int32_t acceleration) {
        BlockMover::Tween falling;
        falling.startVelocity = startVelocity;
        falling.acceleration = acceleration;
        Set(Get<SettleMechanic>(), "falling", falling);
    }
};

}

TEST_F(FallingTest, ABlockCarriesItsSpeedAndItsOvershootFromCellToCell) {
    SetSpeed(1000, 2000);
    tick.duration = MsToSec(250);
    Load({"R", ".", "."});
    const Block block = At(0, 2);
    std::vector<float> heights;
    int landings = 0;
    block.OnParameter().Add(
        [&](const Ref<PuzzleGame::Trait> &trait, const BlockParameter &) { landings += trait == &Trait("landed"); });
    Tick();
    while (simulator.IsMoving(block)) {
        heights.push_back(block.Position().y.ToFloat());
        EXPECT_EQ(landings, 0);
        Tick();
    }
    heights.push_back(block.Position().y.ToFloat());
    EXPECT_THAT(heights, testing::ElementsAre(2.125f, 1.625f, 1.0f, 0.5f));
    EXPECT_EQ(landings, 1);
    EXPECT_EQ(Rows(), ".\n.\nR");
}

TEST_F(FallingTest, BoardsSettle) {
    const struct {
        const char *what;
        std::vector<std::string> before;
        std::string after;
    } cases[]{
        {"columns fall together", {"R..", "G.B", "...", "Y.."}, "...\n...\nG..\nYRB"},
        {"what can't move stays, and holds others up", {"R", "#", "."}, "R\n#\n."},
        {"it slides aside where nothing comes from above", {"R#.", "#..", ".B."}, ".#.\n#..\nRB."},
        {"it slides around a hole", {"RG", " .", ".."}, "..\n .\nRG"},
    };
    for (const auto &[what, before, after] : cases) {
        Load(before);
        Settle();
        EXPECT_EQ(Rows(), after) << what;
    }
}

}
