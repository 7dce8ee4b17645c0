/*
 * Turns a ticket reward into a higher ticket count on the quest that gave it. Both Apply overloads
 * first keep the source if it can hold tickets, then pass the reward on to the base strategy, and
 * ApplyQuantity adds the count to the kept holder.
 */
#include "Game/LiveEvents/IcingLetters/IZozivAdUvuvireModels.h"
#include "Game/Rewards/Strategies/ClientRewardStrategy.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// Adds the tickets to the task that gives this reward. If something else gives it, they go to the last task that gave
// one.
class ZozivAdUvuvireTicketReward final : public ClientRewardStrategy {
public:
    void Apply(int32_t count, IRewardSource *source, RewardModels &fallbackList) override {
        KeepTask(source);
        ClientRewardStrategy::Apply(count, source, fallbackList);
    }
    void Apply(const RewardModel &model, IRewardSource *source, RewardModels &fallbackList) override {
        KeepTask(source);
        ClientRewardStrategy::Apply(model, source, fallbackList);
    }

    static void Describe(TypeDescription<ZozivAdUvuvireTicketReward> type);

private:
    void KeepTask(IRewardSource *source) {
        if (dynamic_cast<IZauTicketHolder *>(source))
            zauSubQuestModel = source;
    }
    // Returns true even if no holder is known, in which case no ticket is added. With 4 tickets
    // held and a count of 3, the holder ends up with 7.
    bool ApplyQuantity(int32_t count, RewardModels &) override {
        if (auto *task = dynamic_cast<IZauTicketHolder *>(zauSubQuestModel.Get()))
            task->SetZauTickets(task->ZauTickets() + count);
        return true;
    }

    KeptRewardSource zauSubQuestModel;
};
DESCRIBED_STRATEGY(ZozivAdUvuvireTicketReward, ClientRewardStrategy)

}
