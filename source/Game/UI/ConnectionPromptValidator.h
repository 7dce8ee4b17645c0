#pragma once

#include "Game/Events/NetworkEvents.h"

#include "Hostside/Frames/Routine.h"
#include "Hostside/Scene/SceneObject.h"

namespace Norvex {
struct ConnectionChanged;
}

namespace Tarrowby {

// Tells the player that the device is offline. It checks whenever something has failed to reach the servers, and again
// when the connection is said to be back.
class ConnectionPromptValidator final : public Component {
public:
    void ShowPopup() { display->SetActive(true); }
    void HidePopup() { display->SetActive(false); }

    static void Describe(TypeDescription<ConnectionPromptValidator> type);

protected:
    void OnCreated() override;

private:
    void OnNetworkOffline(NetworkOffline &notice);
    void OnStateUpdateFailure() { CheckForConnection(); }
    void OnConnectionChanged(Norvex::ConnectionChanged &event);
    void CheckForConnection();
    void Ping();
    void PingCallback(bool success);
    static Routine AwaitServices();

    Ref<SceneObject> display;
    // If true, the message never shows.
    bool Disable = false;

    bool isCheckingPing = false;
    bool isShowingPopup = false;
    bool isAppOnline = true;
    NetworkOffline lastNetworkOfflineReport;
    Routine awaitingServices;
};

}
