/*
 * Puts each pair of variants from a table on two neighbouring blocks, and checks where the first
 * leads and whether the second takes it up.
 */
#include "MatchGame/Mechanics/Movers/PathOrientation.h"

#include "MatchGame/TestBoard.h"

#include <gtest/gtest.h>

namespace MatchGame {
namespace {

TEST(PathOrientationTest, PiecesLeadIntoThoseThatTakeThemUp) {
    using Way = PathOrientation::Key;
    const struct {
        Way first;
        Way second;
        Vector2Int target;
        bool links;
    } cases[] = {
        {Way::Right, Way::RightDown, {1, 0}, true}, {Way::UpRight, Way::RightCap, {1, 0}, true},
        {Way::Right, Way::Left, {1, 0}, false},     {Way::LeftCap, Way::Right, {1, 0}, true},
        {Way::LeftUp, Way::UpLeft, {0, 1}, true},   {Way::UpCap, Way::Up, {0, -1}, false},
        {Way(16), Way(16), {0, 0}, false},
    };
    TestBoard test;
    test.Start({"RG"});
    BlockModel *first = test.simulator->Board().GetBlockModel({0, 0}, 0);
    BlockModel *second = test.simulator->Board().GetBlockModel({1, 0}, 0);
    for (const auto &each : cases) {
        SCOPED_TRACE(int(each.first));
        first->SetVariantIndex(int32_t(each.first));
        second->SetVariantIndex(int32_t(each.second));
        EXPECT_EQ(PathOrientation::GetTargetKey(*first), each.target);
        EXPECT_EQ(PathOrientation::CanLink(first, second), each.links);
        // Being connected only takes a target that is the other block's cell. Right and Left are
        // connected but don't link, while LeftUp and UpLeft link but aren't connected, as the
        // target is 0,1.
        EXPECT_EQ(PathOrientation::AreConnected(first, second), each.target == second->GridKey());
        // Holds even for Way(16), whose target 0,0 is the block's own cell.
        EXPECT_FALSE(PathOrientation::AreConnected(first, first));
    }
}

}
}
