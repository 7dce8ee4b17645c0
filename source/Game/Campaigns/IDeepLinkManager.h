#pragma once

#include "Foundation/Signal.h"
#include "Foundation/Value.h"

#include <string_view>

namespace Tarrowby {

// Leads the player to a feature by its key, such as "store".
class IDeepLinkManager {
public:
    virtual ~IDeepLinkManager() = default;
    // The key is known, and its feature can be shown now.
    virtual bool IsValid(std::string_view key, const Dictionary &data = nullptr) const = 0;
    // False where that cannot be done; then nobody is called back.
    virtual bool TryApplyDeepLink(std::string_view key, const Dictionary &data = nullptr, Action callback = {}) = 0;
    // Follows the link that the app was opened with, the first time it is asked. Without one it calls back at once.
    virtual void CheckDeepLink(Action callback) = 0;
};

}
