/*
 * Chooses the animator trigger that leads on from a task's rewards, judging by the states of the
 * task and its event. Setup takes both quests from the given model, and the continue handlers read
 * them later. Where a quest they need is missing, they close the popup instead.
 */
#include "Game/EventKit/RecurringTasks/RecurringTaskMilestoneControl.h"

#include "Engine/UI/Screens/Popup.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using Norvex::QuestModelState;

void RecurringTaskMilestoneControl::Setup(IBaseQuestModel *const &data) {
    MilestoneRewardControl::Setup(data);
    // A model of another type leaves both quests null.
    taskQuest = dynamic_cast<RecurringTaskQuestModel *>(data);
    mainQuest = taskQuest ? taskQuest->MainQuest() : nullptr;
}

void RecurringTaskMilestoneControl::ClosePopup() const { GetComponentInParent<Norvex::AbstractPopup>()->Close(); }

// Needs both quests, which OnContinueSolved checks. The end of the event outranks the draw, and
// the draw outranks the task's state. While the event runs without a draw, a task with granted
// rewards gives "hide_rewardbundle_solved_wait".
std::string_view RecurringTaskMilestoneControl::WayOnAfterTask() const {
    if (mainQuest->State() == QuestModelState::RewardsGranted)
        return mainQuest->HasEventEndRewards() ? "show_rewardearned" : "show_reward_end";
    if (mainQuest->SweepstakesActive())
        return taskQuest->State() == QuestModelState::RewardsGranted ? "show_reward" : "show_reward_end";
    return taskQuest->IsWaitingOrComplete() ? "hide_rewardbundle_solved_wait" : "hide_rewardbundle_solved";
}

void RecurringTaskMilestoneControl::OnContinueSolved() {
    if (!mainQuest || !taskQuest)
        return ClosePopup();
    animator->SetTrigger(WayOnAfterTask());
}

void RecurringTaskMilestoneControl::OnContinue() {
    if (!mainQuest)
        return ClosePopup();
    const bool isOver = mainQuest->State() == QuestModelState::RewardsGranted;
    animator->SetTrigger(isOver ? "show_rewardearned" : "hide_rewardbundle");
}

void RecurringTaskMilestoneControl::OnFinalRewardComplete() {
    // This counts a showing of the end screen, so it is asked once and the trigger follows
    // directly.
    if (!mainQuest || !mainQuest->ShouldShowEndScreen(true))
        return ClosePopup();
    animator->SetTrigger(mainQuest->SweepstakesActive() ? "show_reward_end" : "show_info_end");
}

void RecurringTaskMilestoneControl::Describe(TypeDescription<RecurringTaskMilestoneControl> type) {
    type.Base<MilestoneRewardControl>()
        .Fields<&RecurringTaskMilestoneControl::animator>()
        .Methods<&RecurringTaskMilestoneControl::OnContinueSolved, &RecurringTaskMilestoneControl::OnContinue>();
}

}
