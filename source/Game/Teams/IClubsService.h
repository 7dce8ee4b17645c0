/*
 * Lets callers ask for clubs and chat counts without knowing the implementation, while a derived
 * class calls the protected RaiseNotificationPipUpdate to tell those who listen to
 * OnNotificationPipUpdate.
 */
#pragma once

#include "ClubsSdk/Documents/Club.h"
#include "CommonSdk/Executor/Future.h"
#include "Foundation/Signal.h"

#include <cstdint>

namespace Tarrowby {

class IClubsService {
public:
    virtual ~IClubsService() = default;
    virtual bool Initialized() const = 0;
    // How many things in the chat wait for the player.
    virtual int32_t ChatNotifications() const = 0;
    virtual Kelvane::CommonSdk::FuturePtr<Kelvane::ClubsSdk::Club> GetClub(const std::string &clubId) = 0;
    Signal<IClubsService> OnNotificationPipUpdate;

protected:
    void RaiseNotificationPipUpdate() { OnNotificationPipUpdate.Raise(); }
};

}
