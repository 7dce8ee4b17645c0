#pragma once

#include "Game/LiveEvents/DailySpecials/DailySpecialGemCustomData.h"
#include "Game/LiveEvents/DailySpecials/DailySpecialTask.h"

#include "Engine/LiveEvents/IEventModel.h"
#include "Engine/Utilities/Randomizer.h"
#include "Foundation/Asset.h"

namespace Tarrowby {

class DailySpecialGemModel;

// A component of the daily tasks that gives them their tasks: those of the event's state, or new ones, which are drawn
// for how often the player wins.
class DailySpecialTasksComponent final : public DataAsset, public Norvex::IEventModelHolder {
public:
    using RewardOptions = DailySpecialsBucketModel::RewardOptions;

    Norvex::IEventModel *EventModel() const override;
    // Its tasks are there from then on. What goes wrong is logged and passed on. Another kind of event is none.
    void SetEventModel(Norvex::IEventModel *model) override;

    // --- The steps of that ---

    void Initialize();
    // False where the state has none that can be read.
    bool TryLoadInProgressTasks();
    void PopulateTaskBuckets();
    void SetUpDailySpecialTasks();
    // Also notes in the model from which bucket. A bucket that has too little for its settings is an Error.
    std::vector<DailySpecialTaskPtr> GenerateDailyTasks();
    int32_t GetBucketIndex() const;
    int32_t GetBucketIndexBaseOn(int32_t winsPerDay) const;
    // Of the model's bucket.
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
    // That of the last set.
    Norvex::Randomizer randomizer;
};

}
