#include "Game/OutOfMoves/IDesperateBuyManager.h"
#include "Game/Rewards/Strategies/BoosterRewards.h"

#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

// Moves for the level that has just run out of them. They can't be kept: if the payment came late or the game was
// closed meanwhile, the player gets the substitute that is configured for this reward.
class BundledMovesReward final : public BoosterReward {
public:
    using BoosterReward::Apply;
    void Apply(int32_t count, Norvex::IRewardSource *source, Norvex::RewardModels &fallbackList) override {
        const Norvex::ServiceRef<IDesperateBuyManager> offers;
        if (offers && offers->AwaitsBundle())
            BoosterReward::Apply(count, source, fallbackList);
        else
            fallbackList.push_back({key, count});
    }
    static void Describe(TypeDescription<BundledMovesReward> type) { type.Base<BoosterReward>(); }
};
DESCRIBED_TYPE(BundledMovesReward, "Tarrowby.BundledMovesReward")

}
