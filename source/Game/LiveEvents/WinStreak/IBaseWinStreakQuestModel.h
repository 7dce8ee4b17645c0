#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

// An event in which wins in a row count. Its snapshot is the streak as it was when the level began.
class IBaseWinStreakQuestModel : public virtual Norvex::IEventModel {
public:
    virtual int32_t SnapshotTier() const = 0;
    virtual int32_t SnapshotWinCount() const = 0;
    virtual bool CanLoseProgress() const = 0;
};

}
