#pragma once

#include "CommonSdk/Executor/Future.h"
#include "CommonSdk/Utils/SharedSignal.h"
#include "WendalPlayerProfileSdk/Player.h"

namespace Kelvane::WendalPlayerProfileSdk {

using CommonSdk::FuturePtr;

// The profiles of players. The player's own profile is also kept on the device. A change that the service has not
// confirmed stays marked as dirty, also over a restart, and is sent again.
class IWendalPlayerProfile {
public:
    virtual ~IWendalPlayerProfile() = default;

    // Never null. Its id is empty until the service has answered once.
    virtual PlayerPtr MyPlayer() const = 0;
    CommonSdk::SharedSignal<IWendalPlayerProfile, const PlayerPtr &> OnMyPlayerSet;

    // These never fail: without a good answer they return the local copy. If that is dirty, GetMyPlayer sends it
    // instead of reading.
    virtual FuturePtr<PlayerPtr> GetMyPlayer() = 0;
    virtual FuturePtr<PlayerPtr> UpdatePlayer(PlayerPtr player) = 0;
    virtual FuturePtr<PlayerPtr> RetryUpdatePlayerFromLocal() = 0;
    virtual bool isDirty() const = 0;

    virtual FuturePtr<bool> DeleteMyPlayer() = 0;
    // For a change of player: drops the local copy with its dirty mark, and the answers that are still on their way.
    virtual void ForgetMyPlayer() = 0;

    virtual FuturePtr<PlayerPtr> GetPlayer(const std::optional<std::string> &id) = 0;
    virtual FuturePtr<PlayerProfilesResponse> GetPlayers(const std::vector<std::string> &ids) = 0;

protected:
    void RaiseMyPlayerSet(const PlayerPtr &player) const { OnMyPlayerSet.Raise(player); }
};

}
