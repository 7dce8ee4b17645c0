#pragma once

#include "Game/LiveEvents/DailySpecials/DailySpecialGemCustomData.h"
#include "Game/LiveEvents/DailySpecials/DailySpecialTask.h"

#include "Engine/LiveEvents/IEventModel.h"
#include "Engine/Utilities/Randomizer.h"
#include "Foundation/Asset.h"

namespace Tarrowby {

class DailySpecialGemModel;

// The component of the daily tasks that sets the tasks: those of the event's state, or new ones, which are chosen by
// how often the player wins.
class DailySpecialTasksComponent final : public DataAsset, public Norvex::IEventModelHolder {
public:
    using RewardOptions = DailySpecialsBucketModel::RewardOptions;

    Norvex::IEventModel *EventModel() const override;
    // Also gives the event its tasks. Errors are logged and rethrown. A model that is not a DailySpecialGemModel counts
    // as null.
    void SetEventModel(Norvex::IEventModel *model) override;

    // --- The steps of SetEventModel ---

    void Initialize();
    // False if the state has no tasks that can be read.
    bool TryLoadInProgressTasks();
    void PopulateTaskBuckets();
    void SetUpDailySpecialTasks();
    // Creates tasks from the bucket that fits how often the player wins, and stores the bucket's index in the model.
    // Throws an Error if the bucket has too few tasks or rewards for its settings.
    std::vector<DailySpecialTaskPtr> GenerateDailyTasks();
    int32_t GetBucketIndex() const;
    int32_t GetBucketIndexBaseOn(int32_t winsPerDay) const;
    // The possible rewards for a task of this difficulty, from the bucket at the model's CurrentBucketIndex.
    const RewardOptions &GetRewardsPool(std::string_view difficulty) const;
    DailySpecialTaskPtr CreateTaskFromPrototype(const DailySpecialTaskPrototype &prototype, int32_t taskIndex,
                                                float difficultyScale, Norvex::RewardModels rewards,
                                                std::string difficulty);

    static void Describe(TypeDescription<DailySpecialTasksComponent> type);

private:
    void Add(const DailySpecialTaskPtr &task) const;

    DailySpecialGemModel *dailySpecials = nullptr;
    std::vector<DailySpecialsBucketModel> buckets;
    RandomGenerator random{Norvex::Randomizer::RandomSeed()};
    // Gets a new seed for each new set of tasks.
    Norvex::Randomizer randomizer;
};

}
