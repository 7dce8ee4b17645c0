#pragma once

#include "Game/EventKit/Quests/ISideWorldQuestModel.h"

namespace Norvex {
struct PopupConfig;
}

namespace Tarrowby {

class IBiscaneWalkQuestModel : public virtual ISideWorldQuestModel {
public:
    virtual bool CanShowIntroPopup() = 0;
    // The best score of each level, by the level's number as text.
    virtual Dictionary Scores() const = 0;
    virtual int32_t TotalScore() const = 0;
    // True while a level is being played.
    virtual bool RoundInProgress() const { return false; }
    // True if the next visit leads back to the start.
    virtual bool WantFlowReset() const { return false; }
    // Restarts the walk.
    virtual void ResetQuest() = 0;
    // The config of the popup after a lost level.
    std::shared_ptr<Norvex::PopupConfig> NewFailurePopupConfig() const;
};

}
