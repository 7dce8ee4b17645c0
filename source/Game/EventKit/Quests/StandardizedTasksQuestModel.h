#pragma once

#include "Game/EventKit/Data/DataWrappers.h"
#include "Game/EventKit/Quests/BaseStandardizedQuestModel.h"
#include "Game/EventKit/Tasks/StandardizedTasks.h"

namespace Tarrowby {

// A quest that is a series of tasks, and ends with the last one. StandardizedTasks tells what a concrete event has to
// add.
class StandardizedTasksQuestModel : public StandardizedTasks<BaseStandardizedQuestModel, ObjectDataWrapper> {
public:
    ~StandardizedTasksQuestModel() override;

    bool CompleteSequenceOnFinalTaskCompletion() const override { return true; }
    // An expired quest is always at its END, as nothing is left to claim.
    Norvex::PlayerFacingStates CurrentState() const override;

    void DebugResetEvent() override;
    void DebugResetTask() override;

    static void Describe(TypeDescription<StandardizedTasksQuestModel> type);

private:
    void ResetProgressTracking() override { SetLastCompletionTracked(-1); }
    bool ExpandsRewardsOfLoss() const override { return false; }
    bool PayTask(const Action &pay) override;
    void OnCompletingTask(bool won) override;
};

// A standardized quest that never shows anything by itself: it always counts as locked.
class StubStandardizedQuestModel : public BaseStandardizedQuestModel {
public:
    bool EventComplete() const override { return false; }
    void StartEvent() override {}
    void TerminateEvent() override {}
    Norvex::PlayerFacingStates CurrentState() const override { return Norvex::PlayerFacingStates::LOCKED; }
    bool MustPopOnActivate() const override { return false; }
    bool MustPopOnDeactivate() const override { return false; }
    bool HasTerminationBlockers() const override { return false; }

    static void Describe(TypeDescription<StubStandardizedQuestModel> type);
};

// A quest whose reward the player chooses.
class RewardChoiceQuestModel : public BaseTBQuestModel {
public:
    static void Describe(TypeDescription<RewardChoiceQuestModel> type);
};

// A quest whose conditions ask for won levels.
class WinLevelsQuestModel final : public BaseTBQuestModel {
public:
    static void Describe(TypeDescription<WinLevelsQuestModel> type);
};

}
