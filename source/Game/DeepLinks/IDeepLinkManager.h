#pragma once

#include "Foundation/Signal.h"
#include "Foundation/Value.h"

#include <string_view>

namespace Tarrowby {

// Leads the player to a feature by its key, such as "store", or by its number. The data may be null.
class IDeepLinkManager {
public:
    virtual ~IDeepLinkManager() = default;
    // Whether the key is known, and its feature can be shown now.
    virtual bool IsValid(std::string_view key, const Dictionary &data = nullptr) const = 0;
    // Returns false if the link can't be followed, and doesn't call back then.
    virtual bool TryApplyDeepLink(std::string_view key, const Dictionary &data = nullptr, Action callback = {}) = 0;
    virtual bool TryApplyDeepLink(int32_t typeId, const Dictionary &data = nullptr, Action callback = {}) = 0;
    // Follows the link of the notification that has opened the app, once. If the link's event hasn't arrived yet, later
    // calls try again, until the player enters a level. Calls back at once if no link is followed.
    virtual void CheckDeepLink(Action callback) = 0;
};

}
