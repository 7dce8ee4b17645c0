#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

// A board of the Tea-Time Quiz, with its questions.
class IVudaveroTaskQuestModel : public virtual Norvex::IEventModel {
public:
    virtual std::string EventTimeLeftText() const = 0;
    // The time left of the whole event, in milliseconds.
    virtual int64_t EventTimeLeft() const { return 0; }
    virtual bool IsMainFTUESnoozed() const = 0;
    virtual bool IsMainFTUEComplete() const = 0;
};

}
