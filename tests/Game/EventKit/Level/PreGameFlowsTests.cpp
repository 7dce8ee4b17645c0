/*
 * Checks that the flows before a level call back at once, and exactly once, when their event has
 * nothing to offer, so that they can't hold up the level. Each flow is loaded by its type name and
 * begun without any frame passing in between.
 */
#include "Engine/ScreensFixture.h"

#include "Game/EventKit/Level/IEventPreGameUIFlow.h"
#include "Game/Events/BoosterEvents.h"
#include "Game/LiveEvents/WinStreak/IWinStreakManager.h"

namespace Tarrowby {
namespace {

// The streak may be applied, but it is at tier 0 and has no boosters.
struct LostStreak : IWinStreakManager {
    bool CanApplyOnLevel() const override { return true; }
    int32_t GetCurrentTier() const override { return 0; }
    std::vector<std::string> GetCurrentTierBoosters() const override { return {}; }
    std::shared_ptr<Norvex::Future<Ref<Hostside::Sprite>>> GetCurrentTierSprite() override { return nullptr; }
};

struct PreGameFlowsTest : Norvex::ScreensTest {};

TEST_F(PreGameFlowsTest, AnEventWithNothingToGiveLetsTheLevelBeginAtOnce) {
    services.BindInstance<IWinStreakManager>(std::make_shared<LostStreak>());
    int boosts = 0;
    Norvex::Services::Event()->AddEventHandler<BoostARewardPreGameTweenEvent>([&] { ++boosts; });
    // The flows are listed by priority.
    int32_t last = AbstractEventPreGameUIFlowPriorities::SUPER_RAINBOW_CAKE;
    for (const std::string type : {"NewMechanicsRevealQuestPreGameUIFlow", "SurfStreakQuestPreGameUIFlow",
                                   "SugarStreakQuestPreGameUIFlow", "BoostARewardPreGameUIFlow"}) {
        auto *flow = Load<AbstractEventPreGameUIFlow>(type, R"({"type": ")" + type + R"("})");
        // Each flow's priority is exactly one below that of the flow before it, and the first is
        // one below SUPER_RAINBOW_CAKE. A new flow in between shifts the ones after it.
        EXPECT_EQ(flow->GetPriority(), --last);
        int ends = 0;
        flow->Begin([&] { ++ends; });
        EXPECT_EQ(ends, 1) << type;
        // A flow must also accept an empty callback.
        flow->Begin({});
    }
    EXPECT_EQ(boosts, 0);
}

}
}
