#pragma once

#include "Engine/Utilities/Observable.h"

namespace Tarrowby {

// What the player wants of notifications. Bound only where there are some.
class INotificationSettings {
public:
    virtual ~INotificationSettings() = default;
    virtual bool Enabled() const = 0;
    virtual void SetEnabled(bool isEnabled) = 0;

    virtual Connection AddListener(Norvex::Observable::Listener listener) = 0;
    virtual void NotifyListeners() = 0;
};

}
