#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

class IDadavUvoriQuestModel : public virtual Norvex::IEventModel {
public:
    virtual bool TaskStarted() const = 0;
    // The flag "started" of its state.
    virtual bool Started() const = 0;
};

}
