#pragma once

#include "Game/EventKit/Data/DataWrappers.h"
#include "Game/EventKit/Quests/BaseStandardizedQuestModel.h"
#include "Game/EventKit/Tasks/StandardizedTasks.h"

namespace Tarrowby {

// A quest that is a row of tasks; the last one ends it. StandardizedTasks says what a concrete event adds.
class StandardizedTasksQuestModel : public StandardizedTasks<BaseStandardizedQuestModel, ObjectDataWrapper> {
public:
    ~StandardizedTasksQuestModel() override;

    bool CompleteSequenceOnFinalTaskCompletion() const override { return true; }
    // An expired quest has nothing left to claim.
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

// A standardized quest that shows nothing of itself.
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

// The player chooses what it pays.
class RewardChoiceQuestModel : public BaseTBQuestModel {
public:
    static void Describe(TypeDescription<RewardChoiceQuestModel> type);
};

// Its conditions ask for won levels.
class WinLevelsQuestModel final : public BaseTBQuestModel {
public:
    static void Describe(TypeDescription<WinLevelsQuestModel> type);
};

}
