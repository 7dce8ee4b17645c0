#pragma once

#include "Game/Profile/PlayerRecord.h"

#include "Engine/Services/Bootable.h"

namespace Kelvane::CommonSdk {
template <typename>
class IFuture;
}

namespace Tarrowby {

struct EnterGameControllerState;

// Keeps the profile that others see like the player. It reads it after a login, and looks for differences after an
// edit, a link or an unlink, and when the map is entered.
class PlayerProfileUpdater final : public Norvex::AbstractBootableObject {
public:
    // Starts the profile client, and binds it as IWendalPlayerProfile.
    static void StartClient();

    void Initialize() override;
    // What differs is sent at the end of a frame in which no request is under way.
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
    // The account is the new player's already, and the state still the old one's.
    bool isChangingPlayer = false;
};

}
