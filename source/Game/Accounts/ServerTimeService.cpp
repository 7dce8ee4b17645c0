#include "Game/Accounts/ServerTimeService.h"

#include "Game/Events/NetworkEvents.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "GameServices/Client.h"
#include "GameServices/servertime/ServerTime.h"

namespace Tarrowby {

using Norvex::Services;

ServerTimeService::ServerTimeService() : receivedAt(Clock::Current().Monotonic()) {
    gs::servertime::ServerTime &time = Services::Client()->ServerTime();
    time.OnServerTimeUpdate.Add(Delegate(this, &ServerTimeService::OnServerTimeUpdate));
    Services::Event()->AddEventHandler<NetworkOnline>(this, &ServerTimeService::RequestServerTime);
    // It has come too early to be heard.
    if (time.Initialized())
        RequestServerTime();
}

int64_t ServerTimeService::GetServerTimestamp() const {
    return lastTimestamp + int64_t((Clock::Current().Monotonic() - receivedAt).TotalSeconds());
}

DateTime ServerTimeService::GetServerDateTimeLocal() const {
    return DateTime::FromUnixSeconds(GetServerTimestamp()).ToLocal();
}

void ServerTimeService::OnServerTimeUpdate(const gs::servertime::ServerTimeEventArgs &args) {
    initialized = true;
    lastTimestamp = args.Time / 1000;
    receivedAt = Clock::Current().Monotonic();
    ServerTimeServiceUpdated.Raise();
}

// The time rides on every answer. An update of the state might wait minutes for its next attempt.
void ServerTimeService::RequestServerTime() { Services::Client()->ConfigPoll({}); }

void ServerTimeService::Describe(TypeDescription<ServerTimeService> type) { type.Constructor<>(); }
DESCRIBED_TYPE(ServerTimeService, "Tarrowby.ServerTimeService")

}
