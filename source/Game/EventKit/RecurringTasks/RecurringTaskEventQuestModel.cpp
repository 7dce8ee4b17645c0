/*
 * Runs an event's schedule by moving an index through its tasks, while one task quest plays the
 * entry at that index. Activate clears old data, copies the schedule and picks the first task that
 * isn't over. When the task quest changes state, the event may let it expire; when that quest is
 * reset, the index moves on. The index and the copied schedule are kept in the event's state, and
 * times are compared in seconds although the event's start is in milliseconds.
 */
#include "Game/EventKit/RecurringTasks/RecurringTaskEventQuestModel.h"

#include "Game/EventKit/EventSettings.h"
#include "Game/EventKit/Quests/QuestGuides.h"
#include "Game/EventKit/RecurringTasks/RecurringTaskQuestModel.h"
#include "Game/EventKit/RecurringTasks/RecurringTaskSteps.h"

#include "Engine/LiveEvents/Quests/QuestModelManager.h"
#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/LastHeardTime.h"
#include "GameServices/quest/QuestManager.h"

namespace Tarrowby {

using namespace Norvex;

// In Unix seconds.
struct TaskWindow {
    // The end is exclusive: a task is over as soon as the time reaches it.
    int64_t start, end;
};
// A startAt of 5000999 ms becomes 5000 s, so a startTime of 60 and an endTime of 120 give 5060 to
// 5120. A missing endTime counts as 0, which puts the end at the event's start.
static TaskWindow WindowOf(const Dictionary &task, int64_t startAt) {
    const int64_t eventStart = startAt / 1000;
    return {eventStart + Lenient<int64_t>(task, "startTime").value_or(0),
            eventStart + Lenient<int64_t>(task, "endTime").value_or(0)};
}

// --- The schedule ---

List RecurringTaskEventQuestModel::ConfigTasks() const {
    return Lenient<List>(ConfigTree(), TASKS).value_or(List(nullptr));
}
List RecurringTaskEventQuestModel::tasks() const {
    return UseStateTasks() ? GetStateData<List>(TASKS, List(nullptr)) : ConfigTasks();
}

Dictionary RecurringTaskEventQuestModel::currentTask() const {
    const List schedule = tasks();
    // An empty schedule must be caught here, since the clamp below would get an upper limit of -1,
    // which std::clamp doesn't allow.
    if (!schedule || schedule.Count() == 0)
        return nullptr;
    // With three tasks, an index of 3 is read as 2.
    const Value task = schedule[size_t(std::clamp(currentTaskIndex(), 0, int32_t(schedule.Count()) - 1))];
    return task.IsDictionary() ? task.AsDictionary() : nullptr;
}

// Relies on the last entry of the list being the one that ends last. If the event has 10 hours
// left and that task 4, the result is 4 hours; once the task has ended, it is 0. Without a usable
// last entry, the event's own time counts.
int64_t RecurringTaskEventQuestModel::TimeLeft() const {
    const int64_t left = BaseTBQuestModel::TimeLeft();
    const List schedule = tasks();
    const Value last = schedule && schedule.Count() > 0 ? schedule[schedule.Count() - 1] : Value();
    if (!last.IsDictionary())
        return left;
    const int64_t end = WindowOf(last.AsDictionary(), startAt()).end * 1000;
    return std::clamp<int64_t>(LastHeardTime::MillisecondsLeft(end), 0, left);
}

void RecurringTaskEventQuestModel::Activate() {
    // Removes what an earlier run has left: it could end this run at once, or count as progress in the first task.
    StateObject().Remove(DATA_PATH);
    if (const Dictionary task = questManager().GetQuestState(taskQuestId()))
        task.Remove(DATA_PATH);
    BaseTBQuestModel::Activate();
    // Copies the tasks: the player can raise their rewards, which mustn't change the configuration.
    if (const List configured = ConfigTasks(); configured && UseStateTasks())
        SetStateData(TASKS, Value(configured).Clone());
    // Must follow the copy: tasks() reads the stored list, and without it no task that is already
    // over would be skipped.
    PickNextTask();
}

// Moves the index forward from where it is, never back, past entries that are over or no
// dictionaries. If tasks end at 100, 200 and 300 and it is 200, index 0 becomes 2; at 300 it
// becomes 3, the count. A task that hasn't started yet is picked too.
void RecurringTaskEventQuestModel::PickNextTask() {
    const int64_t now = LastHeardTime::Now() / 1000;
    const List schedule = tasks();
    const int32_t count = schedule ? int32_t(schedule.Count()) : 0;
    int32_t index = currentTaskIndex();
    for (; index < count; ++index) {
        const Value task = schedule[size_t(index)];
        if (!task.IsDictionary())
            continue;
        const TaskWindow window = WindowOf(task.AsDictionary(), startAt());
        if (now >= window.end)
            continue;
        if (!UseStateTasks()) {
            // The windows are in seconds, but these variables take milliseconds. If no task is
            // left, they keep their last values.
            SetVarsData(CURRENT_TASK_START_AT, window.start * 1000);
            SetVarsData(CURRENT_TASK_END_AT, window.end * 1000);
        }
        break;
    }
    SetCurrentTaskIndex(index);
}

// --- Starting the next task ---

void RecurringTaskEventQuestModel::AddEventListeners() {
    BaseTBQuestModel::AddEventListeners();
    questManager().OnQuestStateChanged.Add(Delegate(this, &RecurringTaskEventQuestModel::OnTaskStateChanged));
    handlers.Add<QuestStateReset>(this, &RecurringTaskEventQuestModel::OnQuestStateReset);
}

void RecurringTaskEventQuestModel::RemoveEventListeners() {
    questManager().OnQuestStateChanged.Remove(Delegate(this, &RecurringTaskEventQuestModel::OnTaskStateChanged));
    BaseTBQuestModel::RemoveEventListeners();
}

void RecurringTaskEventQuestModel::OnTaskStateChanged(const gs::quest::QuestEventArgs &event) {
    // The manager reports changes of other quests as well.
    if (State() == QuestModelState::InProgress && event.Id == taskQuestId())
        TryStartNextTask();
}

void RecurringTaskEventQuestModel::TryStartNextTask() {
    // Only sets the expiry. The index moves in OnQuestStateReset, so currentTask() stays on the
    // finished task until its quest is reset. A task that still reports progress is left alone.
    auto *const task = dynamic_cast<RecurringTaskQuestModel *>(questModelManager().GetById(taskQuestId()));
    // Lets the finished task expire, so that the next check of the quests begins the task after it.
    if (task && task->State() == QuestModelState::RewardsGranted && !task->HasProgressed() && CanStartNextTask())
        task->SetVarsData("expiresAt", 0);
}

// Looks for a later task that is running now. If the current index is 1 of 4, task 2 is over and
// task 3 hasn't begun, the answer is false, and the finished task stays until task 3 starts.
bool RecurringTaskEventQuestModel::CanStartNextTask() const {
    const int64_t now = LastHeardTime::Now() / 1000;
    const List schedule = tasks();
    const int32_t count = schedule ? int32_t(schedule.Count()) : 0, next = currentTaskIndex() + 1;
    for (int32_t index = next; index < count; ++index) {
        const Value task = schedule[size_t(index)];
        if (!task.IsDictionary())
            continue;
        const TaskWindow window = WindowOf(task.AsDictionary(), startAt());
        if (window.start < now && now < window.end)
            return true;
    }
    // With no later entry at all, the last task may expire too; index 3 of 4 gives 4 >= 4.
    return next >= count;
}

void RecurringTaskEventQuestModel::OnQuestStateReset(QuestStateReset &event) {
    if (State() != QuestModelState::InProgress || event.Key != taskQuestId())
        return;
    // The raise has to come first: a task finished early still has time left, and PickNextTask
    // would choose it again.
    SetCurrentTaskIndex(currentTaskIndex() + 1);
    PickNextTask();
}

// --- Conditions for popups ---

bool RecurringTaskEventQuestModel::HasEventEndRewards() const {
    const ServiceRef<IRewardFlowManager> rewards;
    // Sub-quests of other types are passed over, and one milestone with rewards is enough.
    return std::ranges::any_of(SubQuestIds(), [&](const std::string &id) {
        auto *const milestone = dynamic_cast<RecurringTaskRewardQuestModel *>(questModelManager().GetById(id));
        return milestone && rewards->HasRewards({milestone});
    });
}

bool RecurringTaskEventQuestModel::ShouldShowFtue(bool incrementIfTrue) {
    // ShouldShow comes last because it may count a showing, which mustn't happen when another
    // condition fails.
    return IsActive() && ftue && ftue->ShouldShow(this, incrementIfTrue);
}
bool RecurringTaskEventQuestModel::ShouldShowEndScreen(bool incrementIfTrue) {
    // A player without tickets gets no end screen. MilestoneRewardCurrency is 0 in this class, so
    // a derived event must override it for the end screen to become due.
    return State() == QuestModelState::RewardsGranted && MilestoneRewardCurrency() > 0 && endScreen &&
           endScreen->ShouldShow(this, incrementIfTrue);
}

void RecurringTaskEventQuestModel::Describe(TypeDescription<RecurringTaskEventQuestModel> type) {
    // These names must match the keys that the code reads, such as "startTime" in WindowOf.
    type.Base<BaseTBQuestModel>()
        .Fields<&RecurringTaskEventQuestModel::ftue, &RecurringTaskEventQuestModel::endScreen>()
        .Mark(EventSettings()
                  .Has<std::string>("taskQuestId", "termsDisclosureURL")
                  .Has<bool>("disableBackOnChoices", "sweepstakesActive")
                  .Has<List>("tasks", EventSettings()
                                          .Has<std::string>("id")
                                          .Has<int64_t>("startTime", "endTime", "groupIndexDisplay", "groupSizeDisplay")
                                          .Has<Value>("rewards")));
}
DESCRIBED_TYPE(RecurringTaskEventQuestModel, "Tarrowby.RecurringTaskEventQuestModel")

}
