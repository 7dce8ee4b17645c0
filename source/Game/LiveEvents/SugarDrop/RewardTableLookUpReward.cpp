/*
 * Turns a reward that merely names a task into the prize that the task's chip has won. Apply()
 * reads the task's id from the reward's data; FindWonReward() goes from that task to its event for
 * the table and to its action quest for the index. The prize then goes back to the reward service
 * as a reward of its own.
 */
#include "Game/EventKit/RecurringTasks/RecurringTaskSteps.h"
#include "Game/LiveEvents/SugarDrop/PegfallQuestModels.h"
#include "Game/Rewards/Strategies/ClientRewardStrategy.h"

#include "Engine/LiveEvents/IQuestModelManager.h"
#include "Engine/Rewards/IRewardService.h"
#include "Engine/Rewards/RewardPath.h"
#include "Engine/Services/Services.h"
#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// Grants the prize that a dropped chip has won, from the reward table of its day.
class RewardTableLookUpReward final : public ClientRewardStrategy {
public:
    using ClientRewardStrategy::Apply;
    // Grants nothing if the table has no entry for the chip.
    void Apply(const RewardModel &model, IRewardSource *source, RewardModels &fallbackList) override;

    static void Describe(TypeDescription<RewardTableLookUpReward> type);

private:
    // Apply() does the whole job, so there is nothing left to do for a quantity.
    bool ApplyQuantity(int32_t, RewardModels &) override { return true; }
    static std::optional<RewardModel> FindWonReward(std::string_view taskId);

    // The tasks whose rewards are being granted.
    std::vector<std::string> openTasks;
};

void RewardTableLookUpReward::Apply(const RewardModel &model, IRewardSource *source, RewardModels &) {
    const Value *const taskId = model.FindData("targetQuestId");
    if (!taskId || !taskId->IsText())
        return;
    const std::optional<RewardModel> won = FindWonReward(taskId->AsText());
    if (!won)
        return;
    // The step lives until the nested Apply() has returned, so the task stays in openTasks while
    // its prize is granted. If the step turns out false, nothing is granted.
    if (const RewardPathStep step{openTasks, std::string(taskId->AsText())})
        ServiceRef<IRewardService>()->Apply(*won, source);
}

std::optional<RewardModel> RewardTableLookUpReward::FindWonReward(std::string_view taskId) {
    const ServiceRef<IQuestModelManager> quests;
    const auto *const task = quests ? dynamic_cast<PegfallTaskQuestModel *>(quests->GetById(taskId)) : nullptr;
    const auto *const event = task ? task->MainQuestAs<PegfallEventQuestModel>() : nullptr;
    const auto *const attempt =
        task ? dynamic_cast<RecurringTaskAttemptQuestModel *>(quests->GetById(task->ActionQuestId())) : nullptr;
    const auto prizes = event && attempt ? event->BoardRewards() : std::nullopt;
    // Without a stored rewardWon the index is 0, the first prize. A negative value becomes a huge
    // size_t and so fails the range check below, just like an index past the end of the table.
    const auto index = attempt ? size_t(attempt->GetVarsData<int32_t>("rewardWon", 0)) : 0;
    return prizes && index < prizes->size() ? std::optional((*prizes)[index]) : std::nullopt;
}

void RewardTableLookUpReward::Describe(TypeDescription<RewardTableLookUpReward> type) {
    type.Base<ClientRewardStrategy>();
}
DESCRIBED_TYPE(RewardTableLookUpReward, "Tarrowby.RewardTableLookUpReward")

}
