#pragma once

namespace Tarrowby {

// What the player wants of notifications. Bound only where there are some.
class INotificationSettings {
public:
    virtual ~INotificationSettings() = default;
    virtual bool Enabled() const = 0;
    virtual void SetEnabled(bool isEnabled) = 0;
};

}
