/*
 * Decides by a ping whether the offline message shows. Failure reports and the start of the
 * component lead through CheckForConnection to Ping, and PingCallback alone changes
 * isShowingPopup. While the message shows, further failures start no ping; only a
 * ConnectionChanged event that says connected does. After a successful ping, AwaitServices runs
 * until the network state is online too, and OnNetworkOffline is ignored for that time.
 */
#include "Game/UI/ConnectionPromptValidator.h"

#include "CommonSdk/Injection/CommonInjector.h"
#include "CommonSdk/Platform/NetworkState.h"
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
    // The flags begin as online with no message, so this first ping finds out whether that is
    // true.
    CheckForConnection();
}

void ConnectionPromptValidator::OnNetworkOffline(NetworkOffline &notice) {
    lastNetworkOfflineReport = notice;
    // Ignores the report while the services' clients pause: then they report failures without having tried.
    if (awaitingServices.IsOver())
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
    // Requests that arrive during a ping share its answer. PingCallback clears the flag, and until
    // it does, no other ping can start.
    if (!std::exchange(isCheckingPing, true))
        ServiceRef<IConnectionService>()->Ping(Delegate(this, &ConnectionPromptValidator::PingCallback));
}

void ConnectionPromptValidator::PingCallback(bool success) {
    isCheckingPing = false;
    isAppOnline = success;
    isShowingPopup = !success;
    // Stopped on both outcomes: after a failure an old routine could still announce NetworkOnline
    // while the message shows, and after a success a second one starts below.
    awaitingServices.Stop();
    if (!success)
        return ShowPopup();
    Services::Event()->Dispatch<NetworkOnline>();
    HidePopup();
    awaitingServices = StartRoutine(AwaitServices());
}

// After several failures, the services' clients send no requests for a while. When they send requests again, this
// announces the connection once more.
Routine ConnectionPromptValidator::AwaitServices() {
    const auto network = Kelvane::CommonSdk::CommonInjector::Create()->NetworkState().Value();
    // PingCallback has just announced the connection, so a second announcement is needed only if
    // the clients were pausing.
    if (network->Online())
        co_return;
    while (!network->Online())
        co_await WaitForSeconds(1);
    Services::Event()->Dispatch<NetworkOnline>();
}

void ConnectionPromptValidator::Describe(TypeDescription<ConnectionPromptValidator> type) {
    type.Base<Component>()
        .Fields<&ConnectionPromptValidator::display, &ConnectionPromptValidator::Disable>()
        .State<&ConnectionPromptValidator::isAppOnline>("isAppOnline")
        .Methods<&ConnectionPromptValidator::ShowPopup, &ConnectionPromptValidator::HidePopup>();
}
DESCRIBED_TYPE(ConnectionPromptValidator, "Tarrowby.ConnectionPromptValidator")

}
