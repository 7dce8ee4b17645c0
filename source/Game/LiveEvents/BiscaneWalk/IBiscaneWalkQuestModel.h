#pragma once

#include "Game/LiveEvents/ISideWorldQuestModel.h"

namespace Tarrowby {

class IBiscaneWalkQuestModel : public virtual ISideWorldQuestModel {
public:
    virtual bool CanShowIntroPopup() = 0;
    // So that it can be walked again.
    virtual void ResetQuest() = 0;
};

}
