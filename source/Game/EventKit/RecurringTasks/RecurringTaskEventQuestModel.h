#pragma once

#include "Game/EventKit/Milestones/IMilestoneReward.h"
#include "Game/EventKit/Quests/BaseTBQuestModel.h"

namespace Tarrowby {

class QuestFtue;

// The base of the game shows: an event with a schedule of tasks, which one further quest plays one after the other. Its
// definition says which:
//
//     "taskQuestId": "recipe",
//     "tasks": [{ "id": "cake", "startTime": 0, "endTime": 86400, "rewards": {…} }, …]
//
// The times are seconds from the start of the event. A task whose window is over is skipped; when the last one has been
// played, the index of the current one is past the end. The tickets that tasks pay lead to milestones, which are quests
// of their own (RecurringTaskRewardQuestModel).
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

    // Everything begins anew, also where the event has run before.
    void Activate() override;

    // The copy that was taken when the event began, unless UseStateTasks is false. None where there is none.
    List tasks() const;
    List ConfigTasks() const;
    // After the end of the schedule still the last one. None where that is no dictionary.
    Dictionary currentTask() const;
    int32_t currentTaskIndex() const { return GetStateData<int32_t>(CURRENT_TASK_INDEX, 0); }
    void SetCurrentTaskIndex(int32_t index) { SetStateData(CURRENT_TASK_INDEX, index); }
    std::string taskQuestId() const { return ConfigData<std::string>(TASK_QUEST_ID, ""); }
    // Until the last task ends, in milliseconds; the event itself goes on for its end screen.
    int64_t TimeLeft() const override;
    // In Unix milliseconds.
    int64_t startAt() const { return GetVarsData<int64_t>(START_AT, 0); }

    // Empty where there are none.
    std::string TermsDisclosureURL() const { return ConfigData<std::string>("termsDisclosureURL", ""); }
    // While the player has to choose, the device's back button does nothing.
    bool DisableBackOnChoices() const { return ConfigData<bool>("disableBackOnChoices", false); }

    // Its tickets take part in a draw, and its texts say so.
    bool SweepstakesActive() const { return ConfigData<bool>("sweepstakesActive", false); }

    int32_t MilestoneRewardCurrency() const override { return 0; }
    // A milestone has paid something that the player has not been shown yet.
    virtual bool HasEventEndRewards() const;

    // Each counts as a showing where it is true and the caller says so.
    bool ShouldShowFtue(bool incrementIfTrue);
    virtual bool ShouldShowEndScreen(bool incrementIfTrue);
    bool CanShowProgress() override { return ShouldShowFtue(false) || ShouldShowEndScreen(false); }

    static void Describe(TypeDescription<RecurringTaskEventQuestModel> type);

protected:
    void AddEventListeners() override;
    void RemoveEventListeners() override;

    // False for an event that follows changes of its definition while it runs. Such a one also says in its variables
    // when the current task begins and ends: "currTaskStartAt" and "currTaskEndAt", which it has to declare.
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
