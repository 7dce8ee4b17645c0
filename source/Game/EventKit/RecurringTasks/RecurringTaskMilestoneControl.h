#pragma once

#include "Game/EventKit/Milestones/MilestoneRewardControl.h"
#include "Game/EventKit/RecurringTasks/RecurringTaskQuestModel.h"

#include "Hostside/Animation/Animator.h"

namespace Tarrowby {

// The bar on a screen of its own, from which the popup goes on: back to the next task, or to the end of the event. It
// is given the task. Which way it goes it tells the popup's animator.
class RecurringTaskMilestoneControl : public MilestoneRewardControl {
public:
    void Setup(IBaseQuestModel *const &data) override;

    // For its button: after a task has been solved, and otherwise.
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
