#pragma once

#include "Foundation/Signal.h"

namespace Tarrowby {

class IDeepLinkManager {
public:
    virtual ~IDeepLinkManager() = default;
    // Follows the link that the app was opened with, the first time it is asked. Without one it calls back at once.
    virtual void CheckDeepLink(Action callback) = 0;
};

}
