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
    // The name of its definition's class, and what that has drawn.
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

// Its badge on the map.
class IDailySpecialGemBadge {
public:
    virtual ~IDailySpecialGemBadge() = default;
    virtual std::shared_ptr<Norvex::RewardSetData> RewardSetData() const = 0;
};

}
