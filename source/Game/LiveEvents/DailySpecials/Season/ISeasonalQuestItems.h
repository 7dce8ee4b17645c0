#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

// The part of the season's quest that counts the items that the player has gathered.
class ISeasonalQuestItems {
public:
    virtual ~ISeasonalQuestItems() = default;

    virtual int32_t SeasonalQuestItems() const = 0;
    virtual int32_t GrantedSeasonalQuestItems() const = 0;
};

class IDailySpecialsV2MainQuestModel : public virtual Norvex::IQuestModel {
public:
    virtual bool IsValid() const = 0;
    // The popup's tabs. SetTabIndex chooses the one that opens next.
    static constexpr int32_t DAILY_TAB = 0, SEASON_TAB = 1;
    virtual void SetTabIndex(int32_t) {}
    virtual bool HasCompletedTaskThisLevel() const { return false; }
    // May be null.
    virtual const ISeasonalQuestItems *SeasonalQuestModel() const = 0;
    virtual bool SeasonVisible() const { return false; }
    // The day's current task; null when all are done.
    virtual Norvex::IQuestModel *CurrentTask() const { return nullptr; }
    virtual int32_t CurrentTaskWins() const { return 0; }
    virtual int32_t CurrentTaskWinsRequired() const { return 0; }
    // The goal of the day's last task, in wins. Shown as reached once all tasks are done.
    virtual int32_t LastCompletedGoal() const { return 0; }
};

}
