#pragma once

#include "Game/EventKit/Gem/BaseStandardizedGemModel.h"
#include "Game/EventKit/Gem/GemTrackingComponent.h"
#include "Game/EventKit/Gem/GrantedPrizes.h"
#include "Game/EventKit/Tasks/StandardizedTasks.h"
#include "Game/Player/Runs.h"

#include "Foundation/Text.h"

namespace Tarrowby {

// A user event that is a series of tasks. The last task can be repeated, unless "finalTaskRepeat" is false: then the
// event is over.
template <std::derived_from<IDataProvider> TTaskData = ObjectDataWrapper>
class StandardizedTasksGemModel : public StandardizedTasks<BaseStandardizedGemModel, TTaskData> {
    using Base = StandardizedTasks<BaseStandardizedGemModel, TTaskData>;

public:
    static constexpr std::string_view finalTaskRepeatKey = "finalTaskRepeat";
    static constexpr std::string_view finalTaskCompletedCountKey = "finalTaskCompletedCount";
    static constexpr std::string_view paidTasksKey = "paidTasks";

    bool FinalTaskRepeat() const { return this->template ConfigData<bool>(finalTaskRepeatKey, true); }
    bool CompleteSequenceOnFinalTaskCompletion() const override { return !FinalTaskRepeat(); }
    int32_t FinalTaskCompletedCount() const {
        return this->template GetStateData<int32_t>(finalTaskCompletedCountKey, 0);
    }
    void SetFinalTaskCompletedCount(int32_t value) { this->SetStateData(finalTaskCompletedCountKey, value); }
    std::string AnalyticsEventId() const override { return this->GemUserEvent()->Id; }

    // Resets the event on all of the player's devices. ResetEvent only resets it on this one, so that a win on another
    // isn't lost.
    void DebugResetEvent() override {
        Base::DebugResetEvent();
        BeginRun(*this);
    }

    static void Describe(TypeDescription<StandardizedTasksGemModel> type) {
        type.template Base<BaseStandardizedGemModel>().Abstract();
    }

protected:
    void ResetEventState() override {
        Base::ResetEventState();
        if (FinalTaskCompletedCount() != 0)
            SetFinalTaskCompletedCount(0);
    }
    // Only marks the event as rewarded. Nothing is claimed from the servers, since each task has already been paid by
    // itself.
    void CleanupCompletedState() override {
        if (this->IsTerminated() && this->TimeLeft() < 1)
            MarkRewarded();
    }

private:
    void ResetProgressTracking() override {
        if (auto *tracking = this->template GetComponent<GemTrackingComponent>())
            tracking->ResetLastUpdateEvent();
    }
    bool ExpandsRewardsOfLoss() const override { return true; }
    void OnCompletingTask(bool won) override {
        if (won && this->IsFinalTask())
            SetFinalTaskCompletedCount(FinalTaskCompletedCount() + 1);
    }
    // Never pays a task twice: if the event has lost the note of a payment, the task gets the same number again, and
    // GrantedPrizes knows that this number was paid.
    bool PayTask(const Action &pay) override {
        const int32_t number = this->template GetStateData<int32_t>(paidTasksKey, 0) + 1;
        if (!GrantedPrizes::Grant(this->Id(), "task-" + ToText(number), pay))
            return false;
        this->SetStateData(paidTasksKey, number);
        return true;
    }
    void OnSequenceCompleted() override { MarkRewarded(); }
    void MarkRewarded() {
        this->GemUserEvent()->State = GemUserEventState::Rewarded;
        this->UpdateUserEvent();
    }
};

void LogUnreadableTasks(const IDataProvider &settings, std::string_view key, std::string_view typeName);

// The settings of an event with tasks, read-only. Each task is converted to TTaskData once, at the beginning.
template <std::derived_from<IDataProvider> TTaskData = ObjectDataWrapper>
class StandardizedTasksGemModelConfigData : public ObjectDataWrapper {
public:
    StandardizedTasksGemModelConfigData() = default;
    explicit StandardizedTasksGemModelConfigData(const Dictionary &data) : ObjectDataWrapper(data) {
        const Value *tasks = ObjectDataWrapper::Find(tasksKey);
        if (!tasks || !tasks->IsList())
            return;
        Tasks.emplace();
        for (const Value &task : tasks->AsList())
            Tasks->emplace_back(task.AsDictionary());
    }

    std::optional<std::vector<TTaskData>> Tasks;

protected:
    const Value *Find(std::string_view key) const override {
        return key == tasksKey && !Tasks ? nullptr : ObjectDataWrapper::Find(key);
    }
    void LogUnreadable(Purpose purpose, std::string_view key, std::string_view typeName) const override {
        if (key == tasksKey)
            LogUnreadableTasks(*this, key, typeName);
        else
            ObjectDataWrapper::LogUnreadable(purpose, key, typeName);
    }
    void Store(std::string_view, const std::string &, const std::function<Value()> &) override {}

private:
    static constexpr std::string_view tasksKey = "tasks";
};

}
