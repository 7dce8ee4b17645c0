#pragma once

#include "Game/EventKit/IEventTraits.h"

namespace Tarrowby {

// The sugar sprint: short races for levels, one after the other.
class IVazedUreradV2QuestModel : public virtual Norvex::IEventModel {
public:
    virtual bool ShowUnlockPopup() const = 0;
    virtual bool ShowFullRaceEndAnimation() const = 0;
    // All its races are run.
    virtual bool IsTaskSequenceCompleted() const = 0;
    virtual EventTaskState TaskState() const = 0;
    virtual int32_t LevelsLeft() const { return 0; }
    virtual std::string TimerText() const { return {}; }
    // Its badge is shown before a level.
    virtual bool CanShowContextPreGameSlider() const { return false; }
};

}
