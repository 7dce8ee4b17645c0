#include "Game/Player/EventRecords/TBTimeboxService.h"

#include "Game/Player/EventRecords/Timebox.h"
#include "Game/Player/User.h"

#include "Engine/LiveEvents/TimeboxEvents.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EventService.h"
#include "Engine/State/FinishUserStateChangeEvent.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Describe.h"
#include "GameServices/Client.h"

namespace Tarrowby {

using Norvex::Services;

TimeboxExpirationMonitor::TimeboxExpirationMonitor(Norvex::ITimeboxService &service) : service(service) {
    const auto events = Services::Event();
    events->AddEventHandler<Norvex::TimeboxEventStartedEvent>(this, &TimeboxExpirationMonitor::OnTimeboxChanged);
    events->AddEventHandler<Norvex::TimeboxEventUpdatedEvent>(this, &TimeboxExpirationMonitor::OnTimeboxChanged);
    events->AddEventHandler<Norvex::TimeboxEventFinishedEvent>(this, &TimeboxExpirationMonitor::OnTimeboxChanged);
    Services::Async()->AddUpdateReceiver(*this);
}

void TimeboxExpirationMonitor::OnUpdate() {
    if (Norvex::DateTimeUtil::GetUnixTime() < nextExpirationTime)
        return;
    service.RemoveExpiredEvents();
    nextExpirationTime = FindNextExpirationTime();
}

int64_t TimeboxExpirationMonitor::FindNextExpirationTime() const {
    int64_t earliest = INT64_MAX;
    for (const auto &timebox : service.GetEvents())
        if (const int64_t end = timebox->EndTime(); end > 0)
            earliest = std::min(earliest, end);
    return earliest;
}

TBTimeboxService::TBTimeboxService(BaseUser &user) : state(*user.GetComponent<Tarrowby::Timebox>()) {
    const auto events = Services::Event();
    events->AddEventHandler<Norvex::TimeboxEventStartedEvent>(this, &TBTimeboxService::OnStarted);
    events->AddEventHandler<Norvex::TimeboxEventFinishedEvent>(this, &TBTimeboxService::OnFinished);
    events->AddEventHandler<Norvex::FinishUserStateChangeEvent>(this, &TBTimeboxService::Initialize);
    Initialize();
}

void TBTimeboxService::OnStarted(Norvex::TimeboxEventStartedEvent &event) { running.insert(event.Model->Id()); }
void TBTimeboxService::OnFinished(Norvex::TimeboxEventFinishedEvent &event) { running.erase(event.Model->Id()); }

void TBTimeboxService::Initialize() {
    RemoveExpiredEvents();
    // Another player doesn't have what the former one had.
    for (const std::string &id : std::set(running)) {
        if (!GetEvent(id)->IsActive())
            RemoveEvent(id);
    }
    for (const Timebox &timebox : GetEvents())
        if (timebox->IsActive())
            Services::Event()->Dispatch(Norvex::TimeboxEventStartedEvent(timebox));
}

TBTimeboxService::Timebox TBTimeboxService::GetEvent(std::string_view name) const { return state.Get(name); }
std::vector<TBTimeboxService::Timebox> TBTimeboxService::GetEvents() const { return state.GetAll(); }

void TBTimeboxService::AddEvent(const Norvex::TimeboxEventConfig &config) {
    state.Add(config);
    Services::Client()->Update();
}

void TBTimeboxService::RemoveEvent(std::string_view id) { state.Remove(id); }

void TBTimeboxService::RemoveExpiredEvents() {
    for (const Timebox &timebox : GetEvents())
        if (timebox->IsExpired())
            state.Remove(timebox->Id());
}

void TBTimeboxService::Describe(TypeDescription<TBTimeboxService> type) {
    type.Interface<Norvex::ITimeboxService>().Constructor<BaseUser &>();
}
DESCRIBED_TYPE(TBTimeboxService, "Tarrowby.TBTimeboxService")

using TimeboxServiceInstaller = Norvex::AbstractServiceInstaller<Norvex::ITimeboxService, TBTimeboxService>;
DESCRIBED_TYPE(TimeboxServiceInstaller, "Tarrowby.TimeboxServiceInstaller")

}
