#pragma once

#include "Foundation/Signal.h"

#include <cstdint>

namespace Tarrowby {

class IClubsService {
public:
    virtual ~IClubsService() = default;
    virtual bool Initialized() const = 0;
    // What the player has not read.
    virtual int32_t ChatNotifications() const = 0;
    Signal<IClubsService> OnNotificationPipUpdate;

protected:
    void RaiseNotificationPipUpdate() { OnNotificationPipUpdate.Raise(); }
};

}
