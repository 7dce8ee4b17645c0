#pragma once

#include "Foundation/Signal.h"

#include <string>

namespace Tarrowby {

// The campaigns that the servers drive.
class ICRMv3Manager {
public:
    virtual ~ICRMv3Manager() = default;
    // Runs whatever the trigger yields, and calls back afterwards: at once where campaigns are off or it fails.
    virtual void CheckTrigger(const std::string &trigger, Action onCheckComplete) = 0;
};

}
