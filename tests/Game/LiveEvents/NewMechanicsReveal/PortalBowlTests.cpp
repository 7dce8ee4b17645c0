/*
 * Checks how the bowl turns the wins so far and the wins required into a stage, and which steps
 * are animated the first time.
 */
#include "Game/LiveEvents/NewMechanicsReveal/Screens/PortalBowl.h"

#include <gmock/gmock.h>

namespace Tarrowby {
namespace {

using testing::ElementsAre;
using Bowl = NewMechanicsRevealPopupBowlAnimations;

TEST(PortalBowlTest, FillsInSixStagesHoweverManyWinsItAsksFor) {
    using enum Bowl::BowlStage;
    const auto stages = [](int wins) {
        std::vector<Bowl::BowlStage> result;
        for (int count = 0; count <= wins; ++count)
            result.push_back(Bowl::GetCurrentBowlStage(count, wins));
        return result;
    };
    EXPECT_THAT(stages(1), ElementsAre(Zero, Six));
    // Six is kept for the full bowl and Zero for the empty one, so with 4 wins Five is left out.
    EXPECT_THAT(stages(4), ElementsAre(Zero, Two, Three, Four, Six));
    EXPECT_THAT(stages(10), ElementsAre(Zero, One, One, Two, Two, Three, Three, Four, Four, Five, Six));
    EXPECT_THAT(Bowl::BuildProgressStepThatHaveFirstTimeAnimation(6), ElementsAre(0, 1, 2, 3, 4, 5, 6));
    // These are the counts at which the stage changes in the row for 10 wins above.
    EXPECT_THAT(Bowl::BuildProgressStepThatHaveFirstTimeAnimation(10), ElementsAre(0, 1, 3, 5, 7, 9, 10));
}

}
}
