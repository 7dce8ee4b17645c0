#pragma once

#include "Game/EventKit/Gem/IGemModel.h"

#include "Engine/LiveEvents/IEventModel.h"

namespace Norvex {
struct RewardSetData;
}

namespace Tarrowby {

class IDailySpecialsSubQuestModel : public virtual Norvex::IQuestModel {
public:
    virtual int32_t TargetValue() const = 0;
    // The class name of the task's definition, and the parameters that were chosen for the task.
    virtual std::string Type() const { return {}; }
    virtual Dictionary Data() const { return {}; }
};
class IDailySpecialsQuestModel : public virtual Norvex::IQuestModel {
public:
    virtual std::vector<IDailySpecialsSubQuestModel *> SubQuests() const { return {}; }
};

class IDailySpecialGemModel : public virtual IGemModel {
public:
    virtual int32_t GetClaimableTaskCount() const = 0;
    virtual bool TryClaimAllTaskRewards() = 0;
};

// The badge of the daily tasks on the map.
class IDailySpecialGemBadge {
public:
    virtual ~IDailySpecialGemBadge() = default;
    virtual std::shared_ptr<Norvex::RewardSetData> RewardSetData() const = 0;
};

}
