#pragma once

#include "Engine/LiveEvents/IEventModel.h"
#include "Foundation/Value.h"

// The event in which a ball drops through pegs onto a reward.
namespace Tarrowby {

class IPegfallTaskQuestModel : public virtual Norvex::IEventModel {
public:
    // What the last win has brought.
    virtual int32_t CoinWinCount() const { return 0; }
    // Of its attempt.
    virtual std::string ActionQuestId() const = 0;
    // Of the main quest. Either may be none.
    virtual Dictionary MainQuestCurrentTask() const = 0;
    virtual Dictionary MainQuestConfigData() const = 0;
};

// One drop, whose outcome is among its variables.
class IRecurringTaskAttemptQuestModel : public virtual Norvex::IEventModel {
public:
    virtual Dictionary Vars() const = 0;
};

}
