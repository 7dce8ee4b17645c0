/*
 * Plays a canvas effect before a level when the player has reached at least the first streak tier.
 * The shared flow asks the win streak manager whether the streak counts here, and the two concrete
 * flows supply only their priority and effect. Whichever way it goes, the completion callback is
 * passed on or called, since the steps after this flow wait for it.
 */
#include "Game/EventKit/Level/IEventPreGameUIFlow.h"
#include "Game/LiveEvents/WinStreak/IWinStreakManager.h"
#include "Game/UI/CanvasViewType.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IUserInterfaceService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

// Shows how a streak of wins brings its boosters into the level. Does nothing without a streak.
class WinStreakPreGameUIFlow : public AbstractEventPreGameUIFlow {
public:
    void Begin(Action onComplete, std::string) override {
        const Norvex::ServiceRef<IWinStreakManager> streak;
        // The service may be absent, so it is tested before its methods are called. Tier 0 and -1
        // both skip the effect.
        if (streak && streak->CanApplyOnLevel() && streak->GetCurrentTier() > 0)
            Norvex::ServiceRef<Norvex::IUserInterfaceService>()->PlayCanvasEffect(CanvasEffect(), onComplete);
        else if (onComplete)
            onComplete();
    }

protected:
    virtual int32_t CanvasEffect() const = 0;
};

class SurfStreakQuestPreGameUIFlow final : public WinStreakPreGameUIFlow {
public:
    // Names AbstractUIFlow as the base, passing over WinStreakPreGameUIFlow, which has no
    // description here.
    static void Describe(TypeDescription<SurfStreakQuestPreGameUIFlow> type) { type.Base<AbstractUIFlow>(); }

private:
    int32_t Priority() const override { return AbstractEventPreGameUIFlowPriorities::SURF_STREAK; }
    int32_t CanvasEffect() const override { return CanvasEffectType::SURF_STREAK; }
};

class SugarStreakQuestPreGameUIFlow final : public WinStreakPreGameUIFlow {
public:
    static void Describe(TypeDescription<SugarStreakQuestPreGameUIFlow> type) { type.Base<AbstractUIFlow>(); }

private:
    int32_t Priority() const override { return AbstractEventPreGameUIFlowPriorities::SUGAR_STREAK; }
    int32_t CanvasEffect() const override { return CanvasEffectType::SUGAR_STREAK; }
};

DESCRIBED_TYPE(SurfStreakQuestPreGameUIFlow, "Tarrowby.SurfStreakQuestPreGameUIFlow")
DESCRIBED_TYPE(SugarStreakQuestPreGameUIFlow, "Tarrowby.SugarStreakQuestPreGameUIFlow")

}
