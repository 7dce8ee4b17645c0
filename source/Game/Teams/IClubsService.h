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

// What the player's state says of the invitations to join a team.
class ITeamsState {
public:
    virtual ~ITeamsState() = default;
    virtual int32_t FTUESurfaceCount() const = 0;
    // In Unix milliseconds.
    virtual int64_t FTUELastShownTs() const = 0;
    virtual void SetFTUEProcessTrackNumber(int32_t number) = 0;
    virtual void SetFTUERequestTrackNumber(int32_t number) = 0;
};

class ITeamsFTUEUiController {
public:
    virtual ~ITeamsFTUEUiController() = default;
    virtual bool TrySkipFTUE() = 0;
    virtual bool IsFTUERequestValid(bool force) = 0;
};

}
