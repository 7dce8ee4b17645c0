#pragma once

#include "Engine/Utilities/Observable.h"

namespace Tarrowby {

// Whether the player wants notifications. Bound only in builds that can send notifications.
class INotificationSettings {
public:
    virtual ~INotificationSettings() = default;
    virtual bool Enabled() const = 0;
    virtual void SetEnabled(bool isEnabled) = 0;

    virtual Connection AddListener(Norvex::Observable::Listener listener) = 0;
    virtual void NotifyListeners() = 0;
};

}
