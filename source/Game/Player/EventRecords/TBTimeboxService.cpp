#include "Game/Player/EventRecords/TBTimeboxService.h"

#include "Game/Events/PrizeEvents.h"
#include "Game/Player/EventRecords/Timebox.h"
#include "Game/Player/User.h"

#include "Engine/LiveEvents/TimeboxEvents.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EventService.h"
#include "Engine/State/FinishUserStateChangeEvent.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Describe.h"
#include "Foundation/LastHeardTime.h"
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
    const int64_t now = Norvex::DateTimeUtil::GetUnixTime();
    int64_t earliest = INT64_MAX;
    for (const auto &timebox : service.GetEvents())
        if (const int64_t end = timebox->EndTime(); end > now)
            earliest = std::min(earliest, end);
    return earliest;
}

TBTimeboxService::TBTimeboxService(BaseUser &user) : state(*user.GetComponent<Tarrowby::Timebox>()) {
    const auto events = Services::Event();
    events->AddEventHandler<Norvex::TimeboxEventStartedEvent>(this, &TBTimeboxService::OnStarted);
    events->AddEventHandler<Norvex::TimeboxEventFinishedEvent>(this, &TBTimeboxService::OnFinished);
    events->AddEventHandler<Norvex::FinishUserStateChangeEvent>(this, &TBTimeboxService::Initialize);
    ServersTime::BecameKnown().Add(Delegate(this, &TBTimeboxService::OnTimeKnown));
    Initialize();
}

void TBTimeboxService::OnStarted(Norvex::TimeboxEventStartedEvent &event) { running.insert(event.Model->Id()); }
void TBTimeboxService::OnFinished(Norvex::TimeboxEventFinishedEvent &event) { running.erase(event.Model->Id()); }

void TBTimeboxService::Initialize() {
    RemoveExpiredEvents();
    // Another player doesn't have what the former one had.
    for (const std::string &id : std::set(running)) {
        if (GetEvent(id)->EndTime() == 0)
            RemoveEvent(id);
    }
    for (const Timebox &timebox : GetEvents())
        if (timebox->IsActive())
            Services::Event()->Dispatch(Norvex::TimeboxEventStartedEvent(timebox));
}

static void MoveTimebox(const TBTimeboxService::Timebox &timebox, int64_t from, int64_t by) {
    TimeboxMoved moved;
    moved.Id = timebox->Id();
    moved.From = from;
    moved.By = by;
    timebox->SetEndTime(timebox->EndTime() + by);
    Services::Event()->Dispatch(moved);
}

int64_t TBTimeboxService::Settle(const Timebox &timebox, const Early &early) {
    int64_t addedAt = 0, end = early.endBefore, movedBefore = 0;
    for (const Addition &addition : early.additions) {
        addedAt = addition.addedAt.UnixSeconds();
        const int64_t begins = std::max(end, addedAt), moved = begins - addition.begins;
        MoveTimebox(timebox, addition.begins + movedBefore, moved - movedBefore);
        movedBefore = moved;
        end = begins + addition.duration;
    }
    return addedAt;
}

static TimeboxData &RecordOf(const TBTimeboxService::Timebox &timebox) { return static_cast<TimeboxData &>(*timebox); }

void TBTimeboxService::OnTimeKnown(TimeSpan) {
    const int64_t now = Norvex::DateTimeUtil::GetUnixTime();
    for (const Timebox &timebox : GetEvents()) {
        const Dictionary data = timebox->Data();
        const auto start = Norvex::UntypedDictionaryHelper::Get<int64_t>(data, Tarrowby::Timebox::START_TIME, 0);
        const int64_t behind = RecordOf(timebox).Behind();
        RecordOf(timebox).SetBehind(0);
        int64_t newStart = start;
        if (const auto added = early.find(timebox->Id()); added != early.end()) {
            newStart = Settle(timebox, added->second);
        } else if (behind > 0) {
            newStart = start + behind;
            MoveTimebox(timebox, start, behind);
        } else if (start > now) {
            // An earlier run has begun it by a clock that was ahead.
            newStart = now;
            MoveTimebox(timebox, now, now - start);
        }
        if (newStart == start)
            continue;
        data.Set(Tarrowby::Timebox::START_TIME, newStart);
        Services::Event()->Dispatch(Norvex::TimeboxEventUpdatedEvent(timebox));
        Services::Client()->Update();
    }
    early.clear();
    for (const std::string &id : std::exchange(resting, {}))
        if (const Timebox timebox = GetEvent(id); timebox->IsActive())
            Services::Event()->Dispatch(Norvex::TimeboxEventStartedEvent(timebox));
    RemoveExpiredEvents();
}

TBTimeboxService::Timebox TBTimeboxService::GetEvent(std::string_view name) const { return state.Get(name); }
std::vector<TBTimeboxService::Timebox> TBTimeboxService::GetEvents() const { return state.GetAll(); }

void TBTimeboxService::AddEvent(const Norvex::TimeboxEventConfig &config) {
    if (ServersTime::IsKnown())
        state.Add(config);
    else
        AddEarly(config);
    Services::Client()->Update();
}

void TBTimeboxService::AddEarly(const Norvex::TimeboxEventConfig &config) {
    const Timebox before = GetEvent(config.Id);
    const int64_t end = before->EndTime(), behind = RecordOf(before).Behind();
    const int64_t begins = std::max(end, Norvex::DateTimeUtil::GetUnixTime());
    early.try_emplace(config.Id, Early{end + behind, {}})
        .first->second.additions.push_back({{}, begins, config.Duration});
    resting.erase(config.Id);
    // The time may be known only in a later run.
    RecordOf(state.Add(config)).SetBehind(std::max(behind, LastHeardTime::Now() / 1000 - begins));
}

void TBTimeboxService::RemoveEvent(std::string_view id) {
    early.erase(std::string(id));
    state.Remove(id);
}

void TBTimeboxService::RemoveExpiredEvents() {
    for (const Timebox &timebox : GetEvents()) {
        if (!timebox->IsExpired())
            continue;
        if (ServersTime::IsKnown())
            state.Remove(timebox->Id());
        else if (resting.insert(timebox->Id()).second)
            Services::Event()->Dispatch(Norvex::TimeboxEventUpdatedEvent(timebox));
    }
}

void TBTimeboxService::Describe(TypeDescription<TBTimeboxService> type) {
    type.Interface<Norvex::ITimeboxService>().Constructor<BaseUser &>();
}
DESCRIBED_TYPE(TBTimeboxService, "Tarrowby.TBTimeboxService")

using TimeboxServiceInstaller = Norvex::AbstractServiceInstaller<Norvex::ITimeboxService, TBTimeboxService>;
DESCRIBED_TYPE(TimeboxServiceInstaller, "Tarrowby.TimeboxServiceInstaller")

}
