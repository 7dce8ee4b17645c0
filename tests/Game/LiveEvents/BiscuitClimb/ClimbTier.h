/*
 * Stands in for a subquest of the climb without any quest data or clock: a test sets the answers,
 * and the code under test reads them through the interface.
 */
#pragma once

#include "Game/EventKit/FakeEvents.h"
#include "Game/LiveEvents/BiscuitClimb/IBiscaneClimbModels.h"

namespace Tarrowby {

// A tier of the climb whose answers a test sets.
struct ClimbTier : FakeEventModel, IBiscaneClimbSubQuestModel {
    void UpdateEventTaskSequencer() override {}
    void SetPlayedMapPanAnimation() override {}
    bool CanShowPostGamePopup() override { return false; }
    // These two setters write the same fields that back the properties below, so a test can read
    // afterwards whether the code has marked the popup as seen.
    void SetAutoPopOnStartTaskSeen() override { theAutoPopOnStartTaskSeen = true; }
    void SetAutoPopOnStartTaskOptInReminderSeen() override { theAutoPopOnStartTaskOptInReminderSeen = true; }
    FAKE_PROPERTY(BiscaneClimbSubQuestType, SubQuestModelType)
    FAKE_PROPERTY(IBiscaneClimbQuestModel *, ParentQuestModel)
    FAKE_PROPERTY(int64_t, StartTimeMs)
    FAKE_PROPERTY(EventTaskState, CurrentModelTaskState)
    FAKE_PROPERTY(int32_t, CurrentProgressInt)
    FAKE_PROPERTY(int32_t, LastProgressInt)
    FAKE_PROPERTY(bool, CanShowRewardsPopup)
    FAKE_PROPERTY(bool, Unlocked)
    FAKE_PROPERTY(int64_t, OptInVal)
    FAKE_PROPERTY(int64_t, CurrentOptInStartedVal)
    FAKE_PROPERTY(int64_t, OptInRemindTimeMs)
    FAKE_PROPERTY(bool, AutoPopupOnTaskStart)
    FAKE_PROPERTY(bool, AutoPopOnStartTaskSeen)
    FAKE_PROPERTY(bool, AutoPopOnStartTaskOptInReminderSeen)
};

}
