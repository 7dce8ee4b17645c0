/*
 * Read-only interface to an event's count and the threshold that belongs to it.
 */
#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

class IBuildABundleQuestModel : public virtual Norvex::IEventModel {
public:
    virtual int32_t ThresholdCount() const = 0;
    virtual int32_t SaleThreshold() const = 0;
};

}
