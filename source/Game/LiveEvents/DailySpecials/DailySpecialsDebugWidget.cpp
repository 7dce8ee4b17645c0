/*
 * Builds a debug page for the daily tasks from the model's current data. It shows the player's
 * average wins and the bucket index, then a box with one editable progress number per task.
 */
#include "Game/LiveEvents/DailySpecials/DailySpecialGemModel.h"
#include "Game/Player/Segmentation/StateSegmentationManager.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

namespace Tarrowby {

// Lets testers see and change the progress of each daily task.
MENU_TOOL(DailySpecialsDebugWidget, "DailySpecials") {
    using Model = DailySpecialGemModel;
    const auto event = page.First<Model>("Failed to load DailySpecialGemModel");
    const Model *model = event.Get();
    if (!model)
        return;
    const auto status = event.AddChildBox("Daily Special Status");
    status.First<StateSegmentationManager>().Number(
        "AverageD7WinCount", [](const StateSegmentationManager &player) { return player.AverageD7WinCount.Value(); },
        {.name = "AverageD7WinCount"});
    status.Number("Bucket Index", &Model::CurrentBucketIndex, {.name = "Bucket Index"});
    const auto tasks = event.AddChildBox("Daily Special Tasks");
    for (const DailySpecialTaskPtr &task : model->Tasks) {
        tasks.Text(task->ScoreType + task->Difficulty);
        tasks.Number(
            Format("Goal: {0}  Progress: ", task->Goal), [task](const Model &) { return task->Progress; },
            [task](Model &owner, int32_t progress) {
                // The control shares ownership of its task, so the task may outlive its place in
                // the model. An edit is refused once the model no longer lists it. Otherwise the
                // new progress is saved at once.
                if (!std::ranges::count(owner.Tasks, task))
                    return false;
                task->Progress = progress;
                owner.DebugSaveProgress();
                return true;
            },
            {.counts = EditCounts::AtEveryKey});
    }
}

}
