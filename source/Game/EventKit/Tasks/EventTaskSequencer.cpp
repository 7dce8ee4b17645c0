/*
 * Works out the state of an event's current task and moves the event on when that task is won or
 * lost. The progress is kept in the event's state data, so State computes its answer anew on each
 * call. A round goes from StartTask to CompleteTask, which clears the started flag unless the
 * whole sequence ends.
 */
#include "Game/EventKit/Tasks/EventTaskSequencer.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void EventTaskSequencer::SetTaskIndex(int32_t value) {
    // The inner max keeps the upper bound from falling below 0 when there are no tasks. With 5
    // tasks, 7 becomes 4.
    taskModel.SetStateData(taskKey, std::clamp(value, 0, std::max(0, NumTasks() - 1)));
}

// The order of the checks decides: a locked task is Locked even if it was started, and a win
// counts before a loss.
EventTaskSequencer::TaskState EventTaskSequencer::State() const {
    const int32_t index = TaskIndex();
    if (index < 0 || index >= NumTasks())
        return TaskState::Invalid;
    if (taskModel.Locked())
        return TaskState::Locked;
    if (!TaskStarted())
        return TaskState::NotStarted;
    if (!taskModel.PrerequisiteCompleted())
        return TaskState::Prerequisite;
    if (taskModel.TaskWonInternal())
        return TaskState::Won;
    return taskModel.TaskLostInternal() ? TaskState::Lost : TaskState::InProgress;
}

void EventTaskSequencer::Reset() {
    SetTaskIndex(0);
    SetTaskStarted(false);
    if (TaskSequenceCompleted())
        SetTaskSequenceCompleted(false);
}

EventTaskSequencer::TaskCompletionType EventTaskSequencer::CompleteTask() {
    if (TaskSequenceCompleted())
        return TaskCompletionType::None;
    const TaskState state = State();
    if (state == TaskState::Lost) {
        SetTaskStarted(false);
        return TaskCompletionType::Lost;
    }
    if (state != TaskState::Won)
        return TaskCompletionType::None;
    const bool isFinal = IsFinalTask();
    if (isFinal && taskModel.CompleteSequenceOnFinalTaskCompletion()) {
        SetTaskSequenceCompleted(true);
        return TaskCompletionType::SequenceCompleted;
    }
    // A final task that doesn't end the sequence keeps its index, so it can be started again.
    SetTaskStarted(false);
    if (!isFinal)
        SetTaskIndex(TaskIndex() + 1);
    return TaskCompletionType::Won;
}

DESCRIBED_ENUM(EventTaskState, "Tarrowby.EventTaskSequencer.TaskState", {"Invalid", EventTaskState::Invalid},
               {"Locked", EventTaskState::Locked}, {"NotStarted", EventTaskState::NotStarted},
               {"Prerequisite", EventTaskState::Prerequisite}, {"InProgress", EventTaskState::InProgress},
               {"Won", EventTaskState::Won}, {"Lost", EventTaskState::Lost})

}
