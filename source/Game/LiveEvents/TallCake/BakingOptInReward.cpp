#include "Game/EventKit/EventRewards.h"
#include "Game/EventKit/Quests/GameActiveQuestHelper.h"
#include "Game/LiveEvents/TallCake/IBakingOptInSource.h"
#include "Game/LiveEvents/TallCake/ITierChallengeModels.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// Pays nothing: only shows the player that he has joined the challenge.
class BakingOptInReward final : public EventBoundReward {
public:
    using EventBoundReward::Apply;
    // Announces the reward if it comes from the challenge itself.
    void Apply(int32_t count, IRewardSource *source, RewardModels &) override {
        if (dynamic_cast<IBakingOptInSource *>(source))
            DispatchRewardGranted(Generate(count, true), source);
    }

    static void Describe(TypeDescription<BakingOptInReward> type);

private:
    IEventModel *FindEvent() const override {
        return GameActiveQuestHelper::GetActiveQuestByType<ITierChallengeOptInQuestModel>();
    }
};
DESCRIBED_STRATEGY(BakingOptInReward, EventBoundReward)

}
