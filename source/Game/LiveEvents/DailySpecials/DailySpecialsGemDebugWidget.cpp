/*
 * Builds a debug page for the running gem event: two read-only lines, a row for each of three
 * tasks, and one button. Typing into a row only stores its text in a shared array. Pressing the
 * button applies the stored texts to the model, registers and persists the progress, and empties
 * the array.
 */
#include "Game/LiveEvents/DailySpecials/DailySpecialGemModel.h"
#include "Game/Player/Segmentation/StateSegmentationManager.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

namespace Tarrowby {

// Lets testers set the progress of the first three tasks, all at once.
CANVAS_TOOL(DailySpecialsGemDebugWidget) {
    using Event = DailySpecialGemModel;
    const auto event = page.Of<Event>(&FindRunning<Event>);
    event.Text("Average wins in seven days: {0}",
               [](const Event &) -> std::optional<float> {
                   // Without the feature the getter gives no value, rather than a zero that would
                   // look like a real average.
                   const auto *const player = FindFeature<StateSegmentationManager>();
                   return player ? std::optional(player->AverageD7WinCount.Value()) : std::nullopt;
               },
               {.name = "sevendayAverageWins"});
    event.Text("Bucket: {0}", &Event::CurrentBucketIndex, {.name = "bucketIndex"});
    // The typed values, which are used when the button is pressed.
    using Typed = std::array<std::optional<std::string>, 3>;
    // The field and button lambdas copy this shared pointer, so the array outlives this function.
    const auto typed = std::make_shared<Typed>();
    for (size_t i = 0; i < typed->size(); ++i) {
        const std::string task = Format("task{0}_", i + 1);
        // An event may have fewer than three tasks: with two, i = 2 gives no value instead of
        // reading past the end.
        const auto textOf = [i](const Event &model, auto read) {
            return i < model.Tasks.size() ? std::optional(read(*model.Tasks[i])) : std::nullopt;
        };
        const auto row = event.Row();
        row.Text(
            [=](const Event &model) { return textOf(model, [](const DailySpecialTask &of) { return of.ScoreType; }); },
            {.name = task + "scoretype"});
        row.Text("Goal: {0}",
                 [=](const Event &model) { return textOf(model, [](const DailySpecialTask &of) { return of.Goal; }); },
                 {.name = task + "goal"});
        row.Field(
            "",
            [=](const Event &model) {
                // Typed text hides the stored progress until the button clears it, so redrawing
                // the page doesn't discard an entry.
                return textOf(model,
                              [&](const DailySpecialTask &of) { return (*typed)[i].value_or(ToText(of.Progress)); });
            },
            [=](Event &, const std::string &progress) { (*typed)[i] = progress; }, {.name = task + "progress"});
    }
    event.Button("Update Progress",
                 [typed](Event &model) {
                     for (size_t i = 0; i < std::min(typed->size(), model.Tasks.size()); ++i) {
                         DailySpecialTask &task = *model.Tasks[i];
                         // An untouched row keeps its progress, while text that can't be parsed as
                         // a number sets it to 0.
                         if (const auto &progress = (*typed)[i])
                             task.Progress = TryParse<int32_t>(*progress).value_or(0);
                         // Runs for untouched rows too.
                         model.RegisterProgressCoordinator(task);
                     }
                     *typed = {};
                     model.PersistDailySpecialTasksProgress();
                 },
                 {.usable = [] { return FindRunning<Event>() != nullptr; }, .then = AfterEdit::Refresh});
}

}
