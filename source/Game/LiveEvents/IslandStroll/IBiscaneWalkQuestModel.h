#pragma once

#include "Game/EventKit/Quests/ISideWorldQuestModel.h"

namespace Norvex {
struct PopupConfig;
}

namespace Tarrowby {

class IBiscaneWalkQuestModel : public virtual ISideWorldQuestModel {
public:
    virtual bool CanShowIntroPopup() = 0;
    // The best of each level, by its number as text.
    virtual Dictionary Scores() const = 0;
    virtual int32_t TotalScore() const = 0;
    // The player is in the middle of it.
    virtual bool RoundInProgress() const { return false; }
    // It is about to begin anew.
    virtual bool WantFlowReset() const { return false; }
    // So that it can be walked again.
    virtual void ResetQuest() = 0;
    // Of the popup after a lost level.
    std::shared_ptr<Norvex::PopupConfig> NewFailurePopupConfig() const;
};

}
