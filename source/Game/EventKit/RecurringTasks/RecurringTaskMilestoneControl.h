#pragma once

#include "Game/EventKit/Milestones/MilestoneRewardControl.h"
#include "Game/EventKit/RecurringTasks/RecurringTaskQuestModel.h"

#include "Hostside/Animation/Animator.h"

namespace Tarrowby {

// The bar of milestones on a screen of its own in the popup. From there, triggers of the popup's animator lead to the
// next task or to the end of the event. Setup takes the task.
class RecurringTaskMilestoneControl : public MilestoneRewardControl {
public:
    void Setup(IBaseQuestModel *const &data) override;

    // Called by the screen's button after a task has been solved. Otherwise the button calls OnContinue.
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
