/*
 * Gives the event model its daily tasks, either restored from its stored state or newly drawn.
 * Setting the model starts this: stored tasks are tried first, and if they can't be used, the
 * buckets are filled and one is chosen by the player's average wins. That bucket supplies the task
 * prototypes, the number of tasks per difficulty and the reward options. Both ways pass their
 * tasks through Add, so that the model hears of score updates. Order matters: generating needs
 * filled buckets, and GetRewardsPool needs the model's bucket index.
 */
#include "Game/LiveEvents/DailySpecials/DailySpecialTasksComponent.h"

#include "Game/LiveEvents/DailySpecials/DailySpecialGemModel.h"
#include "Game/Player/Segmentation/StateSegmentationManager.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

#include <limits>

namespace Tarrowby {

using namespace Norvex;

static void WarnOfTasks(const std::string &trouble) {
    Services::GetLogger<DailySpecialTasksComponent>().Warn("DailySpecialTasksComponent {0}", trouble);
}

IEventModel *DailySpecialTasksComponent::EventModel() const { return dailySpecials; }

void DailySpecialTasksComponent::SetEventModel(IEventModel *model) {
    dailySpecials = dynamic_cast<DailySpecialGemModel *>(model);
    if (dailySpecials)
        Initialize();
}

void DailySpecialTasksComponent::Initialize() {
    try {
        // Restored tasks keep the stored index. GenerateDailyTasks overwrites it when new tasks
        // are made.
        dailySpecials->CurrentBucketIndex =
            dailySpecials->GetStateData<int32_t>(DailySpecialGemModel::CURRENT_BUCKET_INDEX, 0);
        if (TryLoadInProgressTasks())
            return;
        PopulateTaskBuckets();
        SetUpDailySpecialTasks();
    } catch (const std::exception &failure) {
        WarnOfTasks(std::string("Initialize failed: ") + failure.what());
        throw;
    }
}

void DailySpecialTasksComponent::Add(const DailySpecialTaskPtr &task) const {
    task->OnScoreUpdate.Add(Delegate(dailySpecials, &DailySpecialGemModel::OnTaskScoreUpdated));
}

bool DailySpecialTasksComponent::TryLoadInProgressTasks() {
    const auto stored = dailySpecials->GetStateData<Value>(DailySpecialGemModel::TASKS, {});
    if (!stored.IsDictionary())
        return false;
    std::vector<DailySpecialTaskPtr> tasks;
    try {
        // Tasks are gathered in a local list and handed over only when all have been read, so one
        // unreadable entry rejects the whole set and new tasks are generated. Exceptions other
        // than Error pass on to Initialize.
        for (const auto &[id, task] : stored.AsDictionary())
            Add(tasks.emplace_back(DailySpecialTask::FromDictionary(task.AsDictionary())));
    } catch (const Error &failure) {
        WarnOfTasks("has tasks that can't be read: " + failure.Message());
        return false;
    }
    // A task the model has already paid counts as claimed even if its stored flag says otherwise.
    // The flag is never cleared here.
    for (const DailySpecialTaskPtr &task : tasks)
        task->RewardClaimed |= dailySpecials->HasPaidTask(*task);
    dailySpecials->Tasks = std::move(tasks);
    return true;
}

// --- New tasks ---

void DailySpecialTasksComponent::PopulateTaskBuckets() {
    // The order of BucketsDict matters, because the index found from the win caps is used as a
    // position in this list.
    for (auto &[name, bucket] : dailySpecials->GetGemEventData<DailySpecialGemCustomData>().BucketsDict) {
        if (bucket.RewardsSpecial.empty())
            bucket.RewardsSpecial = bucket.RewardsHard;
        buckets.push_back(std::move(bucket));
    }
}

void DailySpecialTasksComponent::SetUpDailySpecialTasks() { dailySpecials->Tasks = GenerateDailyTasks(); }

int32_t DailySpecialTasksComponent::GetBucketIndex() const {
    // The average is cut to a whole number, so 4.9 wins count as 4. The cap at the last bucket
    // gives -1 when there are no buckets, which GenerateDailyTasks turns into an error.
    const float wins = ServiceRef<StateSegmentationManager>()->AverageD7WinCount.Value();
    return std::min(GetBucketIndexBaseOn(int32_t(wins)), int32_t(buckets.size()) - 1);
}

// Returns the first index whose cap is at least the wins. With caps 2, 5 and 10, 4 wins give index
// 1, and 12 wins exceed every cap and give the last index, 2. Without caps the result is 0. The
// caps must ascend for this to work.
int32_t DailySpecialTasksComponent::GetBucketIndexBaseOn(int32_t winsPerDay) const {
    const auto caps = dailySpecials->ConfigData<List>("bucketSeperationLevelWinCaps", nullptr);
    const int32_t count = caps ? int32_t(caps.Count()) : 0;
    for (int32_t i = 0; i < count; ++i)
        if (Convert<int32_t>(caps[size_t(i)]) >= winsPerDay)
            return i;
    return std::max(0, count - 1);
}

const DailySpecialTasksComponent::RewardOptions &
DailySpecialTasksComponent::GetRewardsPool(std::string_view difficulty) const {
    // The index isn't checked, so the buckets must be filled and CurrentBucketIndex set before. An
    // unknown difficulty gets the easy rewards.
    const DailySpecialsBucketModel &bucket = buckets[size_t(dailySpecials->CurrentBucketIndex)];
    return difficulty == "medium"    ? bucket.RewardsMedium
           : difficulty == "hard"    ? bucket.RewardsHard
           : difficulty == "special" ? bucket.RewardsSpecial
                                     : bucket.RewardsEasy;
}

static bool AllowsDifficulty(const DailySpecialTaskPrototype &prototype, const std::string &difficulty) {
    const std::vector<std::string> &allowed = prototype.AllowedDifficulties;
    // A prototype without a list fits every difficulty but "special", which has to be named
    // explicitly.
    return allowed.empty() ? difficulty != "special" : std::ranges::find(allowed, difficulty) != allowed.end();
}

std::vector<DailySpecialTaskPtr> DailySpecialTasksComponent::GenerateDailyTasks() {
    dailySpecials->CurrentBucketIndex = GetBucketIndex();
    if (dailySpecials->CurrentBucketIndex < 0)
        throw OutOfRangeError("There is no bucket of tasks");
    DailySpecialsBucketModel &bucket = buckets[size_t(dailySpecials->CurrentBucketIndex)];
    randomizer.SetSeed(random.NextInt(0, std::numeric_limits<int32_t>::max()));
    // Must come before pointers to the prototypes are taken below, since shuffling moves the
    // elements.
    randomizer.ShuffleList(bucket.ScoreTypes);

    std::vector<DailySpecialTaskPtr> tasks;
    for (const DifficultySetting &setting : bucket.DifficultySettings) {
        std::vector<const DailySpecialTaskPrototype *> candidates;
        for (const DailySpecialTaskPrototype &prototype : bucket.ScoreTypes)
            if (AllowsDifficulty(prototype, setting.Difficulty))
                candidates.push_back(&prototype);
        std::vector<const RewardModels *> options;
        for (const auto &[name, rewards] : GetRewardsPool(setting.Difficulty))
            options.push_back(&rewards);
        randomizer.ShuffleList(options);

        for (size_t i = 0; i < size_t(std::max(0, setting.Quantity)); ++i) {
            if (candidates.empty())
                throw OutOfRangeError("There are too few kinds of tasks for the difficulty " + setting.Difficulty);
            // The position grows with the number of tasks made so far, across difficulties. If two
            // tasks exist and four candidates are left, the third is taken; with one left, that
            // one is. Erasing it keeps a prototype from repeating within a difficulty.
            const auto chosen = candidates.begin() + ptrdiff_t(std::min(candidates.size() - 1, tasks.size()));
            const DailySpecialTaskPrototype &prototype = **chosen;
            candidates.erase(chosen);
            if (prototype.Rewards.empty() && options.empty())
                throw OutOfRangeError("There are no rewards for the difficulty " + setting.Difficulty);
            // A prototype's own rewards take precedence. Otherwise the shuffled options are used
            // in turn and the last one repeats: two options for three tasks give the first, the
            // second and the second again.
            tasks.push_back(CreateTaskFromPrototype(
                prototype, int32_t(tasks.size()), setting.Scale,
                prototype.Rewards.empty() ? *options[std::min(i, options.size() - 1)] : prototype.Rewards,
                setting.Difficulty));
        }
    }
    return tasks;
}

DailySpecialTaskPtr DailySpecialTasksComponent::CreateTaskFromPrototype(const DailySpecialTaskPrototype &prototype,
                                                                        int32_t taskIndex, float difficultyScale,
                                                                        RewardModels rewards, std::string difficulty) {
    const auto task = std::make_shared<DailySpecialTask>();
    const int32_t factor = random.NextInt(prototype.Min, prototype.Max + 1);
    task->ScoreType = prototype.ScoreType;
    task->Difficulty = std::move(difficulty);
    // The fraction is dropped: factor 3, multiple 5 and scale 1.5 make 22.5, so the goal is 22.
    task->Goal = int32_t(float(factor * prototype.RequiredScoreMultiple) * difficultyScale);
    task->DescriptionKey = prototype.DescriptionKey;
    task->Rewards = std::move(rewards);
    task->Id = taskIndex;
    Add(task);
    return task;
}

void DailySpecialTasksComponent::Describe(TypeDescription<DailySpecialTasksComponent> type) { type.Base<DataAsset>(); }
DESCRIBED_TYPE(DailySpecialTasksComponent, "Tarrowby.DailySpecialTasksComponent")

}
