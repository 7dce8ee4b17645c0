/*
 * Announces a running boost before a level by dispatching BoostARewardPreGameTweenEvent, then
 * completes within the same call.
 */
#include "Game/EventKit/Level/IEventPreGameUIFlow.h"
#include "Game/Events/BoosterEvents.h"
#include "Game/RewardBoost/IBoostARewardManager.h"

#include "Engine/LiveEvents/ITimeboxService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

// Lets the level's boosters show that they bring a reward. The level doesn't wait for this animation.
class BoostARewardPreGameUIFlow final : public AbstractEventPreGameUIFlow {
public:
    void Begin(Action onComplete, std::string) override {
        const Norvex::ServiceRef<IBoostARewardManager> boosts;
        // The manager and its timebox may each be missing. A timebox may also be there but no
        // longer active, so both are checked.
        const auto timebox = boosts ? boosts->TimeboxState() : nullptr;
        if (timebox && timebox->IsActive())
            Norvex::Services::Event()->Dispatch<BoostARewardPreGameTweenEvent>();
        // Called with or without a boost, because this is how the caller learns that the flow is
        // done.
        if (onComplete)
            onComplete();
    }

    static void Describe(TypeDescription<BoostARewardPreGameUIFlow> type) { type.Base<AbstractUIFlow>(); }

private:
    int32_t Priority() const override { return AbstractEventPreGameUIFlowPriorities::BOOST_A_REWARD; }
};
DESCRIBED_TYPE(BoostARewardPreGameUIFlow, "Tarrowby.BoostARewardPreGameUIFlow")

}
