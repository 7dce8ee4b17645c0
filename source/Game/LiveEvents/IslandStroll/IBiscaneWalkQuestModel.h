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
    // Whether the player has lost, and still has to walk back to the first level.
    virtual bool WantFlowReset() const { return false; }
    virtual void ResetQuest() = 0;
    // The config of the popup after a lost level.
    std::shared_ptr<Norvex::PopupConfig> NewFailurePopupConfig() const;
};

}
