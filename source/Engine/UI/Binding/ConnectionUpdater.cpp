/*
 * Feeds the connection state into the toggle, once from the service and then from each event.
 */
#include "Engine/UI/Binding/ConnectionUpdater.h"

#include "Engine/Services/Connection/IConnectionService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Norvex {

void ConnectionUpdater::Initialize() {
    // Skips the comparison with the old state, which starts as false. Otherwise a start without a
    // connection would run no calls.
    ProcessStateChange(ServiceRef<IConnectionService>()->Connected());
    Services::Event()->AddEventHandler<ConnectionChanged>(this, &ConnectionUpdater::OnConnectionChanged);
}

void ConnectionUpdater::OnConnectionChanged(const ConnectionChanged &event) { ProcessNewStateChange(event.connected); }

void ConnectionUpdater::Describe(TypeDescription<ConnectionUpdater> type) { type.Base<ToggleOnStateChange>(); }
DESCRIBED_TYPE(ConnectionUpdater, "Norvex.ConnectionUpdater")

}
