/*
 * Pays out two kinds of bingo reward. Balls are added to the source of the grant, if it can hold
 * balls, and spin tokens to the spin holder found in an event. Where no such holder exists,
 * nothing is added.
 */
#include "Game/EventKit/EventLookup.h"
#include "Game/EventKit/EventRewards.h"
#include "Game/EventKit/Gem/IGemModel.h"
#include "Game/LiveEvents/Bingo/IBingoModels.h"
#include "Game/LiveEvents/Bingo/IBingoRewards.h"
#include "Game/Rewards/ShownRewards.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

class BingoMarkerReward final : public EventBoundReward {
public:
    using EventBoundReward::Apply;
    // Adds `count` balls to the bingo event, but only if `source` is that event or a purchase in its popup.
    void Apply(int32_t count, IRewardSource *source, RewardModels &) override {
        // The cast accepts a purchase context as well as the challenge, and the context forwards
        // both calls below to its challenge. With 3 balls earned, a count of 2 stores 5.
        auto *challenge = dynamic_cast<IBingoBallHolder *>(source);
        if (!challenge)
            return;
        challenge->SetBallsEarned(challenge->BallsEarned() + count);
        // Announced after the new count is stored, with the reward display switched off.
        DispatchRewardGranted(
            std::make_shared<RewardModel>(key, count, Dictionary{{RewardModelUtil::SHOW_REWARDS, false}}), source);
    }

    static void Describe(TypeDescription<BingoMarkerReward> type);

private:
    IEventModel *FindEvent() const override { return FindFirstActiveQuest<IBingoChallengeQuestModel>(); }
};
DESCRIBED_STRATEGY(BingoMarkerReward, EventBoundReward)

class BingoV2SpinTokenReward final : public EventTokenReward {
public:
    static void Describe(TypeDescription<BingoV2SpinTokenReward> type);

private:
    IEventModel *FindEvent() const override {
        const ServiceRef<IGemModelManager> events;
        return events ? events->GetFirst<IBingoV2GemModel>() : nullptr;
    }
    void GiveTo(IEventModel &event, int32_t count) const override {
        if (auto *spins = event.Find<IBingoSpinHolder>())
            spins->AddSpinReward(count);
    }
};
DESCRIBED_STRATEGY(BingoV2SpinTokenReward, EventTokenReward)

}
