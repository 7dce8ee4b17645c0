#pragma once

#include "Game/EventKit/Milestones/MilestoneRewardControl.h"
#include "Game/EventKit/RecurringTasks/RecurringTaskQuestModel.h"

#include "Hostside/Animation/Animator.h"

namespace Tarrowby {

// Shows a task's milestones in the popup of its event. When the player continues, it triggers the popup's animator to
// show the next task or the end of the event.
class RecurringTaskMilestoneControl : public MilestoneRewardControl {
public:
    void Setup(IBaseQuestModel *const &data) override;

    // Go on to the next task or to the end of the event. The popup's button calls OnContinueSolved if a task has been
    // solved, and otherwise OnContinue.
    void OnContinueSolved();
    void OnContinue();

    static void Describe(TypeDescription<RecurringTaskMilestoneControl> type);

protected:
    void OnFinalRewardComplete() override;

private:
    void ClosePopup() const;
    std::string_view WayOnAfterTask() const;

    Ref<Animator> animator;
    Ref<RecurringTaskEventQuestModel> mainQuest;
    Ref<RecurringTaskQuestModel> taskQuest;
};

}
