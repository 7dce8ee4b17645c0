#pragma once

#include "Foundation/Signal.h"

namespace Tarrowby {

class IPrizeShop {
public:
    virtual ~IPrizeShop() = default;
    // False while there is no such event.
    virtual bool Open(const Action &onAffirmative) = 0;
};

}
