#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

// The season's quest, as far as it counts what the player has gathered.
class ISeasonalQuestItems {
public:
    virtual ~ISeasonalQuestItems() = default;

    virtual int32_t SeasonalQuestItems() const = 0;
    virtual int32_t GrantedSeasonalQuestItems() const = 0;
};

class IDailySpecialsV2MainQuestModel : public virtual Norvex::IQuestModel {
public:
    virtual bool IsValid() const = 0;
    // The one of its popup that opens next.
    virtual void SetTabIndex(int32_t) {}
    virtual bool HasCompletedTaskThisLevel() const { return false; }
    // May be none.
    virtual const ISeasonalQuestItems *SeasonalQuestModel() const = 0;
};

}
