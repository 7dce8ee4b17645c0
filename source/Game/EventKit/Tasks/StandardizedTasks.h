#pragma once

#include "Game/EventKit/Popups/IEventPopupTraits.h"
#include "Game/EventKit/Tasks/EventTaskSequencer.h"

#include "Engine/LiveEvents/EventLayers.h"
#include "Engine/Rewards/RewardSource.h"
#include "Foundation/Text.h"

#include <optional>

namespace Tarrowby {

// The source of the rewards of one task. Its id is the event's id with the number of the task.
class TaskRewardContext final : public Norvex::IRewardSource {
public:
    TaskRewardContext(const Norvex::IRewardSource &event, std::string_view eventId, int32_t taskNumber);

    std::optional<std::string> Id() const override { return id; }
    std::optional<std::string> DisplayName() const override { return displayName; }
    std::string Context() const override { return std::string(Norvex::RewardConstants::Context::FREE); }

    // Grants the rewards one by one.
    void Pay(const Norvex::RewardModels &rewards, int32_t seed);

private:
    std::string id;
    std::optional<std::string> displayName;
};

// A standardized event that is a series of tasks: a quest or a user event, depending on TBase. Designers list the tasks
// under "tasks", with values that TTaskData reads by name. The derived class says when a task is won or lost, what it
// pays, and what happens at its start and before the next one. The popup calls StartTask when the player begins a task,
// and CompleteTask when he claims its rewards.
template <typename TBase, typename TTaskData>
class StandardizedTasks : public TBase, public ITaskEvent, public ISharedPopupEvent {
public:
    using TaskRewardContext = Tarrowby::TaskRewardContext;
    static constexpr std::string_view tasksDataKey = "tasks";

    // --- The tasks ---

    std::vector<TTaskData> Tasks() const {
        std::vector<TTaskData> tasks;
        for (int32_t i = 0; i < NumTasks(); ++i)
            if (std::optional<TTaskData> task = TaskDataObject(i))
                tasks.push_back(*std::move(task));
        return tasks;
    }
    int32_t NumTasks() const final {
        const List tasks = TaskList();
        return tasks ? int32_t(tasks.Count()) : 0;
    }
    // The task at this index of the list, or nullopt if there is none.
    std::optional<TTaskData> TaskDataObject(int32_t index) const {
        const List tasks = TaskList();
        if (index < 0 || !tasks || size_t(index) >= tasks.Count() || !tasks[size_t(index)].IsDictionary())
            return std::nullopt;
        return TTaskData(tasks[size_t(index)].AsDictionary());
    }
    template <typename T>
    T TaskData(int32_t taskIndex, std::string_view name, const std::type_identity_t<T> &defaultValue) const {
        const std::optional<TTaskData> task = TaskDataObject(taskIndex);
        return task ? task->template GetData<T>(name, defaultValue) : defaultValue;
    }
    // A value of the current task.
    template <typename T>
    T TaskData(std::string_view name, const std::type_identity_t<T> &defaultValue) const {
        return TaskData<T>(TaskIndex(), name, defaultValue);
    }
    template <typename T>
    T GetDataFromTaskIndex(const std::vector<T> &data, const std::type_identity_t<T> &defaultValue) const {
        return EventTaskSequencerUtils::GetDataFromIndex<T>(data, TaskIndex(), defaultValue);
    }
    virtual Norvex::RewardModels TaskRewards(int32_t taskIndex, bool won, bool expandRewards) const = 0;

    // --- The player's progress ---

    int32_t TaskIndex() const { return TaskSequencer.TaskIndex(); }
    void SetTaskIndex(int32_t value) { TaskSequencer.SetTaskIndex(value); }
    bool IsFinalTask() const { return TaskSequencer.IsFinalTask(); }
    EventTaskState TaskState() const { return TaskSequencer.State(); }
    bool TaskSequenceCompleted() const { return TaskSequencer.TaskSequenceCompleted(); }
    // The number of the current task, counted from 1.
    virtual int32_t DisplayTaskNumber() const { return TaskIndex() + 1; }
    virtual int32_t AnalyticsTaskNumber() const { return DisplayTaskNumber(); }
    virtual std::string AnalyticsEventId() const { return this->Id(); }

    bool Locked() const override { return false; }
    bool PrerequisiteCompleted() const override { return true; }
    bool EventComplete() const override {
        return this->TimeLeft() < 1 || TaskSequenceCompleted() || this->IsTerminated();
    }
    Norvex::PlayerFacingStates CurrentState() const override;
    bool HasTerminationBlockers() const override { return CurrentState() == Norvex::PlayerFacingStates::CLAIM; }

    bool MustPopOnActivate() const override {
        return this->ActivationAutoPopReady() && this->IsActive() && this->AutoPopupOnActivate() &&
               this->TimeLeft() > 0;
    }
    bool MustPopOnDeactivate() const override;
    void PopupShown() override {
        this->SetActivationAutoPopReady(false);
        if (EventComplete())
            this->SetPendingAutoPopOnEndState(false);
    }

    // --- Starting and completing ---

    void StartEvent() override {
        this->SetEventWasStarted(true);
        this->RaiseStateChanged();
    }
    void TerminateEvent() override {
        if (this->IsTerminated())
            return;
        this->SetIsTerminated(true);
        this->RaiseTerminated();
    }
    void StartTask() {
        ResetProgressTracking();
        TaskSequencer.StartTask();
        OnStartTask();
        StartEvent();
    }
    // Pays the current task, and prepares the next one. Returns the source of the rewards, or null if the task pays
    // nothing, or is neither won nor lost. Also null if the payment can't be saved to the disk: then the task stays to
    // be claimed.
    std::shared_ptr<TaskRewardContext> CompleteTask();
    void PrepareForNextTask(bool won) {
        ResetProgressTracking();
        OnPrepareForNextTask(won);
    }
    // Goes back to the first task.
    void ResetEvent() {
        ResetEventState();
        this->RaiseStateChanged();
    }
    void InvokeStateChanged() { this->RaiseStateChanged(); }
    void StartFromPopup() override { StartTask(); }
    std::shared_ptr<Norvex::IRewardSource> ClaimFromPopup() override { return CompleteTask(); }

    virtual void DebugResetEvent() { ResetEvent(); }
    virtual void DebugResetTask() {
        PrepareForNextTask(false);
        StartTask();
        this->RaiseStateChanged();
    }

protected:
    virtual void OnStartTask() = 0;
    virtual void OnPrepareForNextTask(bool won) = 0;
    virtual void ResetEventState() {
        ResetProgressTracking();
        TaskSequencer.Reset();
        this->ResetStandardizedState();
        this->SetActivationAutoPopReady(true);
    }

    // --- Different for quests and for user events ---

    // Forgets the last reported progress, so that analytics get the next one even if it is the same.
    virtual void ResetProgressTracking() = 0;
    // Whether to look into bundles of rewards when checking if a lost task pays anything.
    virtual bool ExpandsRewardsOfLoss() const = 0;
    virtual void OnCompletingTask(bool won) {}
    // Called once the last task is paid.
    virtual void OnSequenceCompleted() {}
    // Pays the task's rewards. Returns whether the task may be noted as claimed.
    virtual bool PayTask(const Action &pay) {
        pay();
        return true;
    }

    EventTaskSequencer TaskSequencer{*this};

private:
    List TaskList() const { return this->template ConfigData<List>(tasksDataKey, nullptr); }
};

template <typename TBase, typename TTaskData>
Norvex::PlayerFacingStates StandardizedTasks<TBase, TTaskData>::CurrentState() const {
    using enum Norvex::PlayerFacingStates;
    if (this->IsTerminated() || TaskSequenceCompleted())
        return END;
    // Rewards that are still to be claimed outlast the event; all else ends with it.
    const EventTaskState state = TaskState();
    if (state == EventTaskState::Won)
        return CLAIM;
    if (state == EventTaskState::Lost)
        return TaskRewards(TaskIndex(), false, ExpandsRewardsOfLoss()).empty() ? END : CLAIM;
    if (EventComplete())
        return END;
    switch (state) {
    case EventTaskState::Locked:
    case EventTaskState::Prerequisite:
        return LOCKED;
    case EventTaskState::NotStarted:
        return START;
    case EventTaskState::InProgress:
        return PROGRESS;
    default:
        return END;
    }
}

template <typename TBase, typename TTaskData>
bool StandardizedTasks<TBase, TTaskData>::MustPopOnDeactivate() const {
    if (!this->IsActive())
        return false;
    switch (CurrentState()) {
    case Norvex::PlayerFacingStates::END:
        return EventComplete() && this->PendingAutoPopOnEndState() && this->AutoPopupOnDeactivate();
    case Norvex::PlayerFacingStates::CLAIM:
        return this->TimeLeft() < 1;
    default:
        return false;
    }
}

template <typename TBase, typename TTaskData>
std::shared_ptr<TaskRewardContext> StandardizedTasks<TBase, TTaskData>::CompleteTask() {
    using Completion = EventTaskSequencer::TaskCompletionType;
    const int32_t task = TaskIndex();
    const bool won = TaskState() == EventTaskState::Won;
    if (TaskSequenceCompleted() || (!won && TaskState() != EventTaskState::Lost))
        return nullptr;
    std::shared_ptr<TaskRewardContext> source;
    if (const Norvex::RewardModels rewards = TaskRewards(task, won, false); !rewards.empty()) {
        source = std::make_shared<TaskRewardContext>(*this, AnalyticsEventId(), AnalyticsTaskNumber());
        if (!PayTask([&] { source->Pay(rewards, this->RewardSeed({ToText(task)})); }))
            return nullptr;
    }

    OnCompletingTask(won);
    const Completion result = TaskSequencer.CompleteTask();
    if (result == Completion::SequenceCompleted) {
        this->SetPendingAutoPopOnEndState(false);
        this->MarkDeactivated();
    } else {
        PrepareForNextTask(result == Completion::Won);
    }
    this->RaiseStateChanged();
    if (result == Completion::SequenceCompleted)
        OnSequenceCompleted();
    return source;
}

}
