#include "Game/UI/ConnectionPromptValidator.h"

#include "Engine/Services/Connection/IConnectionService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "GameServices/Client.h"

namespace Tarrowby {

using namespace Norvex;

void ConnectionPromptValidator::OnCreated() {
    Services::Event()->AddEventHandler<NetworkOffline>(this, &ConnectionPromptValidator::OnNetworkOffline);
    Services::Event()->AddEventHandler<ConnectionChanged>(this, &ConnectionPromptValidator::OnConnectionChanged);
    if (const auto client = Services::Client())
        client->OnStateUpdateFailure.Add(Delegate(this, &ConnectionPromptValidator::OnStateUpdateFailure));
    CheckForConnection();
}

void ConnectionPromptValidator::OnNetworkOffline(NetworkOffline &notice) {
    lastNetworkOfflineReport = notice;
    CheckForConnection();
}

void ConnectionPromptValidator::OnConnectionChanged(ConnectionChanged &event) {
    if (event.connected && isShowingPopup)
        Ping();
}

void ConnectionPromptValidator::CheckForConnection() {
    if (Disable)
        HidePopup();
    else if (!isShowingPopup)
        Ping();
}

void ConnectionPromptValidator::Ping() {
    if (!std::exchange(isCheckingPing, true))
        ServiceRef<IConnectionService>()->Ping(Delegate(this, &ConnectionPromptValidator::PingCallback));
}

void ConnectionPromptValidator::PingCallback(bool success) {
    isCheckingPing = false;
    isAppOnline = success;
    isShowingPopup = !success;
    if (!success)
        return ShowPopup();
    Services::Event()->Dispatch<NetworkOnline>();
    HidePopup();
}

void ConnectionPromptValidator::Describe(TypeDescription<ConnectionPromptValidator> type) {
    type.Base<Component>()
        .Fields<&ConnectionPromptValidator::display, &ConnectionPromptValidator::Disable>()
        .State<&ConnectionPromptValidator::isAppOnline>("isAppOnline")
        .Methods<&ConnectionPromptValidator::ShowPopup, &ConnectionPromptValidator::HidePopup>();
}
DESCRIBED_TYPE(ConnectionPromptValidator, "Tarrowby.ConnectionPromptValidator")

}
