#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

// One board of the quiz.
class IVudaveroTaskQuestModel : public virtual Norvex::IEventModel {
public:
    virtual std::string EventTimeLeftText() const = 0;
    // The time left of the whole event, in milliseconds.
    virtual int64_t EventTimeLeft() const { return 0; }
    // Whether the player has put off the quiz's guide.
    virtual bool IsMainFTUESnoozed() const = 0;
    virtual bool IsMainFTUEComplete() const = 0;
};

}
