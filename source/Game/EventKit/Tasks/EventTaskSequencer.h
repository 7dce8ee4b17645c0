#pragma once

#include "Game/EventKit/IEventTraits.h"

#include "Engine/Services/IGameEvent.h"

#include <algorithm>
#include <vector>

namespace Tarrowby {

// An event that is a series of tasks. It tells the state of the current task.
class ITaskEvent : public virtual IHasStateData {
public:
    virtual bool EventComplete() const = 0;
    // Whether winning the last task ends the series; otherwise that task can be played again and again.
    virtual bool CompleteSequenceOnFinalTaskCompletion() const = 0;
    virtual bool Locked() const = 0;
    virtual bool PrerequisiteCompleted() const = 0;
    virtual bool TaskWonInternal() const = 0;
    virtual bool TaskLostInternal() const = 0;
    virtual int32_t NumTasks() const = 0;
};

// Leads an event through its tasks, one after the other. The event's state keeps the progress, under "task", "started"
// and "taskSequenceCompleted".
class EventTaskSequencer {
public:
    using TaskState = EventTaskState;
    enum class TaskCompletionType : int32_t { None, Won, Lost, SequenceCompleted };

    // The event must outlive this.
    explicit EventTaskSequencer(ITaskEvent &taskModel) : taskModel(taskModel) {}

    int32_t TaskIndex() const { return taskModel.GetStateData<int32_t>(taskKey, 0); }
    // Clamps the value to the indices of the tasks.
    void SetTaskIndex(int32_t value);
    int32_t NumTasks() const { return taskModel.NumTasks(); }
    bool IsFinalTask() const { return TaskIndex() >= NumTasks() - 1; }
    bool TaskStarted() const { return taskModel.GetStateData<bool>(startedKey, false); }
    void SetTaskStarted(bool value) { taskModel.SetStateData(startedKey, value); }
    bool TaskSequenceCompleted() const { return taskModel.GetStateData<bool>(completedKey, false); }
    void SetTaskSequenceCompleted(bool value) { taskModel.SetStateData(completedKey, value); }
    TaskState State() const;

    void Reset();
    void StartTask() { SetTaskStarted(true); }
    // Goes on to the next task after a win. After a loss, the player can start the same task again.
    TaskCompletionType CompleteTask();

private:
    static constexpr std::string_view taskKey = "task";
    static constexpr std::string_view startedKey = "started";
    static constexpr std::string_view completedKey = "taskSequenceCompleted";

    ITaskEvent &taskModel;
};

// Raised when the current task of the event with this id has changed its state.
struct EventTaskSequencerStateChangeEvent : Norvex::GameEvent<EventTaskSequencerStateChangeEvent> {
    std::string Id;
    EventTaskSequencer::TaskState NewTaskState = EventTaskSequencer::TaskState::Invalid;
};

struct EventTaskSequencerUtils {
    // Returns the entry for a task, such as a picture or a colour. The last entry is also for all tasks after it.
    template <typename T>
    static T GetDataFromIndex(const std::vector<T> &data, int32_t index, const std::type_identity_t<T> &defaultValue) {
        return index < 0 || data.empty() ? defaultValue : data[std::min(size_t(index), data.size() - 1)];
    }
};

}
