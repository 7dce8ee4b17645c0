/*
 * Turns a reward that merely names a task into the one that the ball has won. Apply asks
 * FindWonReward for the entry, which goes from the task to its attempt for the index, and to the
 * main quest for the table. The entry is then read into a new reward model and handed to the
 * reward service.
 */
#include "Game/LiveEvents/Pegfall/IPegfallModels.h"
#include "Game/Rewards/Strategies/ClientRewardStrategy.h"

#include "Engine/LiveEvents/IQuestModelManager.h"
#include "Engine/Rewards/IRewardService.h"
#include "Engine/Rewards/RewardPath.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// Grants what a dropped ball has won: an entry of a table in the configuration of its event.
class RewardTableLookUpReward final : public ClientRewardStrategy {
public:
    using ClientRewardStrategy::Apply;
    // Nothing where any link from the model to that entry is missing.
    void Apply(const RewardModel &model, IRewardSource *source, RewardModels &fallbackList) override;

    static void Describe(TypeDescription<RewardTableLookUpReward> type);

private:
    // The whole grant takes place in Apply, so no quantity is left to handle here.
    bool ApplyQuantity(int32_t, RewardModels &) override { return true; }
    Value FindWonReward(const RewardModel &model) const;

    // These are the names to look under, not the values found. The first is read from the reward's
    // own data, the second from the attempt's variables, the third from the main quest's current
    // task, and the last two from its configuration.
    std::string RewardModelQuestIdKey = "targetQuestId";
    std::string RewardIndexKey = "rewardWon";
    std::string RewardTableIdKey = "rewardTableId";
    std::string MainQuestRewardTableId = "rewardTables";
    std::string RewardListId = "rewards";
    // The tasks whose rewards are being granted.
    std::vector<std::string> openTasks;
};

template <typename Quest>
static Quest *QuestWithId(std::string_view id) {
    const ServiceRef<IQuestModelManager> quests;
    // Null for a missing manager, an unknown id or a quest of another type, so callers need a
    // single check.
    return quests ? dynamic_cast<Quest *>(quests->GetById(id)) : nullptr;
}

// Null where there is no dictionary, or no such entry.
static Value EntryOf(const Value &dictionary, std::string_view name) {
    const Value *entry = dictionary.IsDictionary() ? dictionary.AsDictionary().Find(name) : nullptr;
    // Returned by value, because callers pass temporaries that are gone at the end of their
    // statement.
    return entry ? *entry : Value();
}

void RewardTableLookUpReward::Apply(const RewardModel &model, IRewardSource *source, RewardModels &) {
    const Value entry = FindWonReward(model);
    if (entry.IsNull())
        return;
    RewardModel won;
    won.FromObject(entry);
    // The step lives until the nested Apply returns, and the grant is skipped if it tests false.
    // The id can be converted here, since FindWonReward has just found an entry through it.
    if (const RewardPathStep step{openTasks, Convert<std::string>(model.Data[RewardModelQuestIdKey])})
        ServiceRef<IRewardService>()->Apply(won, source);
}

Value RewardTableLookUpReward::FindWonReward(const RewardModel &model) const {
    const Value taskId = EntryOf(model.Data, RewardModelQuestIdKey);
    const auto *task = taskId.IsText() ? QuestWithId<IPegfallTaskQuestModel>(taskId.AsText()) : nullptr;
    const auto *attempt = task ? QuestWithId<IRecurringTaskAttemptQuestModel>(task->ActionQuestId()) : nullptr;
    if (!attempt)
        return {};
    // An index that is missing or can't be converted counts as 0, which selects the first reward
    // of the table.
    const int32_t index = TryConvert<int32_t>(EntryOf(attempt->Vars(), RewardIndexKey)).value_or(0);
    const auto tableId = TryConvert<std::string>(EntryOf(task->MainQuestCurrentTask(), RewardTableIdKey));
    const Value tables = EntryOf(task->MainQuestConfigData(), MainQuestRewardTableId);
    const Value rewards = tableId ? EntryOf(EntryOf(tables, *tableId), RewardListId) : Value();
    // With three rewards, the indices 0 to 2 give an entry, while 3 or -1 gives null and so no
    // grant. The sign is tested before the cast, which would turn -1 into a huge number.
    return rewards.IsList() && index >= 0 && size_t(index) < rewards.AsList().Count() ? rewards.AsList()[index]
                                                                                      : Value();
}

void RewardTableLookUpReward::Describe(TypeDescription<RewardTableLookUpReward> type) {
    type.Base<ClientRewardStrategy>()
        .Fields<&RewardTableLookUpReward::RewardModelQuestIdKey, &RewardTableLookUpReward::RewardIndexKey,
                &RewardTableLookUpReward::RewardTableIdKey, &RewardTableLookUpReward::MainQuestRewardTableId,
                &RewardTableLookUpReward::RewardListId>();
}
DESCRIBED_TYPE(RewardTableLookUpReward, "Tarrowby.RewardTableLookUpReward")

}
