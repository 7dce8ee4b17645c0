#pragma once

namespace Tarrowby {

// The messages that the phone shows while the game is closed.
class INotificationService {
public:
    virtual ~INotificationService() = default;
    // None is shown from now on.
    virtual void Unregister() = 0;
};

}
