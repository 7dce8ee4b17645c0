#pragma once

#include "Game/Profile/PlayerRecord.h"

#include "Engine/Services/Bootable.h"

namespace Kelvane::CommonSdk {
template <typename>
class IFuture;
}

namespace Tarrowby {

struct EnterGameControllerState;

// Keeps the profile that others see up to date. Reads it after a login, and looks for changes when the player edits it,
// links or unlinks an account, or enters the map.
class PlayerProfileUpdater final : public Norvex::AbstractBootableObject {
public:
    // Starts the profile client, and binds it as IWendalPlayerProfile.
    static void StartClient();

    void Initialize() override;
    // Sends the profile at the end of this frame if it has changed. If a request is under way, this waits until it is
    // over.
    void RequestUpdate();

    static void Describe(TypeDescription<PlayerProfileUpdater> type);

private:
    void OnSignedIn();
    void OnPlayerChanging();
    void OnPlayerChanged();
    void OnEnterState(EnterGameControllerState &event);

    void UpdateIfRequested();
    void WaitFor(Kelvane::CommonSdk::IFuture<PlayerPtr> &request);

    bool isUpdateRequested = false;
    int32_t requestsUnderWay = 0;
    // While this is true, the account is the new player's already, but the state is still the old player's.
    bool isChangingPlayer = false;
};

}
