#include "Game/EventKit/RecurringTasks/RecurringTaskMilestoneControl.h"

#include "Engine/UI/Screens/Popup.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using Norvex::QuestModelState;

void RecurringTaskMilestoneControl::Setup(IBaseQuestModel *const &data) {
    MilestoneRewardControl::Setup(data);
    taskQuest = dynamic_cast<RecurringTaskQuestModel *>(data);
    mainQuest = taskQuest ? taskQuest->MainQuest() : nullptr;
}

std::string_view RecurringTaskMilestoneControl::WayOnAfterTask() const {
    if (mainQuest->State() == QuestModelState::RewardsGranted)
        return mainQuest->HasEventEndRewards() ? "show_rewardearned" : "show_reward_end";
    if (mainQuest->SweepstakesActive())
        return taskQuest->State() == QuestModelState::RewardsGranted ? "show_reward" : "show_reward_end";
    return taskQuest->IsWaitingOrComplete() ? "hide_rewardbundle_solved_wait" : "hide_rewardbundle_solved";
}

void RecurringTaskMilestoneControl::OnContinueSolved() { animator->SetTrigger(WayOnAfterTask()); }

void RecurringTaskMilestoneControl::OnContinue() {
    const bool isOver = mainQuest->State() == QuestModelState::RewardsGranted;
    animator->SetTrigger(isOver ? "show_rewardearned" : "hide_rewardbundle");
}

void RecurringTaskMilestoneControl::OnFinalRewardComplete() {
    if (!mainQuest || !mainQuest->ShouldShowEndScreen(true))
        return GetComponentInParent<Norvex::AbstractPopup>()->Close();
    animator->SetTrigger(mainQuest->SweepstakesActive() ? "show_reward_end" : "show_info_end");
}

void RecurringTaskMilestoneControl::Describe(TypeDescription<RecurringTaskMilestoneControl> type) {
    type.Base<MilestoneRewardControl>()
        .Fields<&RecurringTaskMilestoneControl::animator>()
        .Methods<&RecurringTaskMilestoneControl::OnContinueSolved, &RecurringTaskMilestoneControl::OnContinue>();
}

}
