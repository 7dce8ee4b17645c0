#pragma once

#include "Engine/LiveEvents/IEventModel.h"
#include "Engine/Utilities/Priority.h"

namespace Tarrowby {

// Sorts events by priority. Those without one come last.
struct EventModelPriorityComparer {
    bool operator()(const Norvex::IEventModel *x, const Norvex::IEventModel *y) const {
        return Norvex::PriorityComparer()(dynamic_cast<const Norvex::IPriority *>(x),
                                          dynamic_cast<const Norvex::IPriority *>(y));
    }
};

}
