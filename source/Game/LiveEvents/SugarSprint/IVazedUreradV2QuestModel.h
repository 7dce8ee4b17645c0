#pragma once

#include "Game/EventKit/IEventTraits.h"

namespace Tarrowby {

// The sugar sprint: one short race after the other. Each won level takes the player a step ahead.
class IVazedUreradV2QuestModel : public virtual Norvex::IEventModel {
public:
    virtual bool ShowUnlockPopup() const = 0;
    virtual bool ShowFullRaceEndAnimation() const = 0;
    // Whether all races have been run.
    virtual bool IsTaskSequenceCompleted() const = 0;
    virtual EventTaskState TaskState() const = 0;
    virtual int32_t LevelsLeft() const { return 0; }
    virtual std::string TimerText() const { return {}; }
    // Whether the slider of badges before a level shows the sprint.
    virtual bool CanShowContextPreGameSlider() const { return false; }
};

}
