#include "Game/Accounts/ServerTimeService.h"

#include "Game/Events/NetworkEvents.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "GameServices/Client.h"
#include "GameServices/servertime/ServerTime.h"

namespace Tarrowby {

using Norvex::Services;

ServerTimeService::ServerTimeService() {
    Services::Client()->ServerTime().OnServerTimeUpdate.Add(
        {this, [this](const gs::servertime::ServerTimeEventArgs &) { ServerTimeServiceUpdated.Raise(); }});
    Services::Event()->AddEventHandler<NetworkOnline>(this, &ServerTimeService::RequestServerTime);
}

int64_t ServerTimeService::GetServerTimestamp() const { return Initialized() ? ServersTime::Now().UnixSeconds() : 0; }

DateTime ServerTimeService::GetServerDateTimeLocal() const {
    return DateTime::FromUnixSeconds(GetServerTimestamp()).ToLocal();
}

// Any answer of the backend brings its time. The configuration is polled for it, since an update of the state might
// wait minutes.
void ServerTimeService::RequestServerTime() { Services::Client()->ConfigPoll({}); }

void ServerTimeService::Describe(TypeDescription<ServerTimeService> type) { type.Constructor<>(); }
DESCRIBED_TYPE(ServerTimeService, "Tarrowby.ServerTimeService")

}
