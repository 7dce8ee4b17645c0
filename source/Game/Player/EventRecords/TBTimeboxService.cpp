/*
 * Runs the player's timeboxes on top of the stored Timebox component and ends them when their time
 * is up. While the servers' time is unknown, added time is noted both in the state and in `early`,
 * and timeboxes that run out are put in `resting` instead of being removed. OnTimeKnown then moves
 * the noted times to where they belong, restarts resting timeboxes that turn out to have time
 * left, and removes the rest. The monitor triggers removal between those moments, and start and
 * finish events keep `running` up to date.
 */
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

// This runs while the service is still being constructed, so it may store the reference but not
// call the service.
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
    // Set after the removal, because the events dispatched there reset it to 0 and would cause
    // another search.
    nextExpirationTime = FindNextExpirationTime();
}

int64_t TimeboxExpirationMonitor::FindNextExpirationTime() const {
    const int64_t now = Norvex::DateTimeUtil::GetUnixTime();
    // Ends that have passed are skipped, or a resting timebox would cause a search on every
    // update. At 1000, ends of 900, 1200 and 1500 give 1200. Without a future end the search waits
    // for the next timebox event.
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
    // Comes after the handlers are added, so that OnStarted hears of the timeboxes that are
    // already active.
    Initialize();
}

void TBTimeboxService::OnStarted(Norvex::TimeboxEventStartedEvent &event) { running.insert(event.Model->Id()); }
void TBTimeboxService::OnFinished(Norvex::TimeboxEventFinishedEvent &event) { running.erase(event.Model->Id()); }

void TBTimeboxService::Initialize() {
    RemoveExpiredEvents();
    // Ends timeboxes that the new state lacks, as after a change of player.
    for (const std::string &id : std::set(running)) {
        // GetEvent creates an empty record for an unknown id, so a timebox that the state lacks
        // shows as end time 0, not as null. The loop runs over a copy because the finish event
        // makes OnFinished erase from `running`.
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
    // The end is moved before the event goes out, so handlers read the new one.
    timebox->SetEndTime(timebox->EndTime() + by);
    Services::Event()->Dispatch(moved);
}

static TimeboxData &RecordOf(const TBTimeboxService::Timebox &timebox) { return static_cast<TimeboxData &>(*timebox); }

// Corrects the timebox once the servers' time is known: the additions were made by the device's clock, which may be
// wrong. Each begins when it was made, but not before the previous one has ended.
void TBTimeboxService::Settle(const Timebox &timebox, const std::vector<EarlyTime> &additions) {
    // Holds moments for this run's additions only. They are matched from the back: with 3 stored
    // additions and 2 moments, the first addition is from an earlier run and the others take
    // moments 0 and 1.
    const std::vector<RunMoment> &ofThisRun = early[timebox->Id()];
    const int64_t now = Norvex::DateTimeUtil::GetUnixTime();
    int64_t addedAt = 0, end = 0, movedBefore = 0;
    size_t left = additions.size();
    for (const EarlyTime &addition : additions) {
        // For an earlier run only the stored times are left, and the addition can't have been made
        // later than now.
        addedAt = left > ofThisRun.size() ? std::min(std::max(addition.begins, addition.after), now)
                                          : ofThisRun[ofThisRun.size() - left].UnixSeconds();
        // Take two additions of 100 seconds stored as beginning at 1000 and 1100, but really made
        // at 5000 and 5050. The first moves by 4000. The second has to wait until 5100, which is
        // also a move of 4000, so nothing is left to shift and the end goes from 1200 to 5200.
        const int64_t begins = std::max({addedAt, addition.after, end}), moved = begins - addition.begins;
        // Earlier moves have already shifted everything behind them, so only the difference is
        // applied.
        MoveTimebox(timebox, addition.begins + movedBefore, moved - movedBefore);
        movedBefore = moved;
        end = begins + addition.duration;
        --left;
    }
    // This is when time was last granted, not when it begins to run: 5050 in the example above,
    // not 5100.
    timebox->Data().Set(Tarrowby::Timebox::START_TIME, addedAt);
}

void TBTimeboxService::OnTimeKnown(TimeSpan) {
    const int64_t now = Norvex::DateTimeUtil::GetUnixTime();
    for (const Timebox &timebox : GetEvents()) {
        const Dictionary data = timebox->Data();
        const auto start = Norvex::UntypedDictionaryHelper::Get<int64_t>(data, Tarrowby::Timebox::START_TIME, 0);
        // Taking the additions also deletes them from the state, so they are settled once.
        if (const std::vector<EarlyTime> additions = RecordOf(timebox).TakeEarly(); !additions.empty()) {
            Settle(timebox, additions);
        } else if (start > now) {
            // An earlier version of the game has started this timebox by a clock that was ahead.
            data.Set(Tarrowby::Timebox::START_TIME, now);
            // Moves the end as far as the start, which keeps the length: with a start of 5000, an
            // end of 5600 and 4000 as the present, the end becomes 4600.
            MoveTimebox(timebox, now, now - start);
        } else {
            continue;
        }
        Services::Event()->Dispatch(Norvex::TimeboxEventUpdatedEvent(timebox));
        Services::Client()->Update();
    }
    early.clear();
    // Corrected times can make a resting timebox active again, and features need a new start event
    // for it.
    for (const std::string &id : std::exchange(resting, {}))
        if (const Timebox timebox = GetEvent(id); timebox->IsActive())
            Services::Event()->Dispatch(Norvex::TimeboxEventStartedEvent(timebox));
    // Has to be last, as before the corrections a wrong clock could make a running timebox look
    // expired.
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

// Adds time by the device's clock while the servers' time isn't known. The addition is stored, so that even a later run
// can correct it.
void TBTimeboxService::AddEarly(const Norvex::TimeboxEventConfig &config) {
    const Timebox timebox = GetEvent(config.Id);
    // Must precede state.Add: TakeEarly discards the list if its last end differs from the
    // timebox's end, which Add changes.
    std::vector<EarlyTime> additions = RecordOf(timebox).TakeEarly();
    // The first early addition can't begin before the time already granted has ended. Later ones
    // need no such bound, since Settle lines them up behind each other.
    const int64_t heard = LastHeardTime::Get().value_or(0) / 1000,
                  after = additions.empty() ? std::max(heard, timebox->EndTime()) : heard;
    // Lets the timebox be announced again if this new time runs out too.
    resting.erase(config.Id);
    early[config.Id].emplace_back();
    state.Add(config);
    // Subtracting from the new end gives the start in both cases: 1200 if 300 seconds extend an
    // end of 1200 to 1500, or the present if the timebox wasn't running.
    additions.push_back({timebox->EndTime() - config.Duration, after, config.Duration});
    RecordOf(timebox).SetEarly(additions);
}

void TBTimeboxService::RemoveEvent(std::string_view id) {
    // Otherwise these moments could be matched to additions made after the removal.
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
