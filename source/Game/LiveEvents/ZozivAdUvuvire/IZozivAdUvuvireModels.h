/*
 * Lets callers ask either quest model whether its popup is due, without knowing the concrete
 * class.
 */
#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

class IZozivAdUvuvireSubQuestModel : public virtual Norvex::IEventModel {
public:
    virtual bool ShouldShowPopup() = 0;
};

class IZozivAdUvuvireWatchQuestModel : public virtual Norvex::IEventModel {
public:
    virtual bool ShouldShowWatchPopup() = 0;
};

}
