/*
 * Checks that the banner's validator accepts the surf streak and refuses another event that gives
 * the very same answers.
 */
#include "Game/EventKit/EventOfFacts.h"
#include "Game/GameFixture.h"
#include "Game/ValidatorCases.h"

#include "Game/EventKit/EventValidators.h"
#include "Game/LiveEvents/SyrupSurf/ISurfStreakQuestModel.h"

namespace Tarrowby {
namespace {

// Both classes take their answers from the same shared facts, so only the class name can make the
// validator's results differ. Keep any new fact in this base.
struct OtherStreak : EventOfFacts, ISurfStreakQuestModel {
    FACT(bool, FeatureServiceReady)
    FACT(bool, EventProgressUIFlowsEnabled)
    FACT(bool, CanLoseProgress)
    FACT(int32_t, CurrentTier)
    FACT(bool, SkipSlider)
};
// The banner's validator looks for a class of exactly this name.
struct SurfStreakQuestModel : OtherStreak {};

TEST_F(GameTest, OnlyTheSurfStreakItselfHasItsBanner) {
    Facts::Are("FeatureServiceReady CanLoseProgress CurrentTier");
    SurfStreakQuestModel &streak = ProvideEvent<SurfStreakQuestModel>();
    OtherStreak other;
    const auto banner = ValidatorNamed<AbstractEventModelValidator>("SurfStreakDesperateBuyBannerEnabledValidator");
    EXPECT_TRUE(banner->IsDataValid(&streak));
    EXPECT_FALSE(banner->IsDataValid(&other));
}

}
}
