#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

// One round of the quiz.
class IVudaveroTaskQuestModel : public virtual Norvex::IEventModel {
public:
    virtual std::string EventTimeLeftText() const = 0;
    // Of the whole event, in milliseconds.
    virtual int64_t EventTimeLeft() const { return 0; }
    // The player has put its guide off, or has been through it.
    virtual bool IsMainFTUESnoozed() const = 0;
    virtual bool IsMainFTUEComplete() const = 0;
};

}
