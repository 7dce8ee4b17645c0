#pragma once

#include "Game/EventKit/Milestones/IMilestoneReward.h"
#include "Game/EventKit/Quests/BaseTBQuestModel.h"

namespace Tarrowby {

class QuestFtue;

// The base of game shows: events with a schedule of tasks. A second quest plays the tasks one after the other. The
// event's definition names both:
//
//     "taskQuestId": "recipe",
//     "tasks": [{ "id": "cake", "startTime": 0, "endTime": 86400, "rewards": {…} }, …]
//
// The times are seconds from the start of the event. Tasks whose time is over are skipped. After the last task,
// currentTaskIndex is past the end. The tickets that tasks pay lead to milestones: quests of their own
// (RecurringTaskRewardQuestModel).
class RecurringTaskEventQuestModel : public BaseTBQuestModel,
                                     public ICanShowProgress,
                                     public IMilestoneRewardCurrencyTracker {
public:
    static constexpr std::string_view TASKS = "tasks";
    static constexpr std::string_view TASK_QUEST_ID = "taskQuestId";
    static constexpr std::string_view CURRENT_TASK_INDEX = "currentTaskIndex";
    static constexpr std::string_view START_AT = "startAt";
    static constexpr std::string_view CURRENT_TASK_START_AT = "currTaskStartAt";
    static constexpr std::string_view CURRENT_TASK_END_AT = "currTaskEndAt";

    // Begins the event from its first task, even if it has run before.
    void Activate() override;

    // The schedule as it was when the event began or, if UseStateTasks is false, as it is now. May be null.
    List tasks() const;
    List ConfigTasks() const;
    // The entry of the schedule that is played; after the last task, still the last entry. Null if it is no dictionary.
    Dictionary currentTask() const;
    int32_t currentTaskIndex() const { return GetStateData<int32_t>(CURRENT_TASK_INDEX, 0); }
    void SetCurrentTaskIndex(int32_t index) { SetStateData(CURRENT_TASK_INDEX, index); }
    std::string taskQuestId() const { return ConfigData<std::string>(TASK_QUEST_ID, ""); }
    // The milliseconds until the last task ends. The event itself goes on for its end screen.
    int64_t TimeLeft() const override;
    // In Unix milliseconds.
    int64_t startAt() const { return GetVarsData<int64_t>(START_AT, 0); }

    // Empty if the event has no terms.
    std::string TermsDisclosureURL() const { return ConfigData<std::string>("termsDisclosureURL", ""); }
    // While the player has to choose, the device's back button does nothing.
    bool DisableBackOnChoices() const { return ConfigData<bool>("disableBackOnChoices", false); }

    // Whether the event's tickets take part in a draw, and its texts say so.
    bool SweepstakesActive() const { return ConfigData<bool>("sweepstakesActive", false); }

    int32_t MilestoneRewardCurrency() const override { return 0; }
    // Whether a milestone has paid something that the player has not been shown yet.
    virtual bool HasEventEndRewards() const;

    // Whether the guide is due. With incrementIfTrue, the answer "true" is counted as a showing of the guide.
    bool ShouldShowFtue(bool incrementIfTrue);
    virtual bool ShouldShowEndScreen(bool incrementIfTrue);
    bool CanShowProgress() override { return ShouldShowFtue(false) || ShouldShowEndScreen(false); }

    static void Describe(TypeDescription<RecurringTaskEventQuestModel> type);

protected:
    void AddEventListeners() override;
    void RemoveEventListeners() override;

    // Whether the event keeps the tasks that it began with. If false, it follows changes of its definition while it
    // runs. The definition's "vars" must then list "currTaskStartAt" and "currTaskEndAt", which receive the times of
    // the current task.
    virtual bool UseStateTasks() const { return true; }

private:
    void PickNextTask();
    void OnTaskStateChanged(const gs::quest::QuestEventArgs &event);
    void OnQuestStateReset(Norvex::QuestStateReset &event);
    void TryStartNextTask();
    bool CanStartNextTask() const;

    // Guides; each may be missing.
    Ref<QuestFtue> ftue;
    Ref<QuestFtue> endScreen;
};

}
