/*
 * Lets the popup rules question the event without depending on the class that answers.
 */
#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

class ISuperRainbowCakeQuestModel : public virtual Norvex::IEventModel {
public:
    virtual bool CanShowFtueOnPreLevelPopup() = 0;
    virtual bool CanShowPortalCloseOnMapEntry() = 0;
    virtual bool CanShowUnlockOnMapEntry() = 0;
};

}
