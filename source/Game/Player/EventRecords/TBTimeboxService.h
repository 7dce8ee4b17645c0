#pragma once

#include "Engine/LiveEvents/ITimeboxService.h"
#include "Engine/Services/IUpdateReceiver.h"
#include "Foundation/RunMoment.h"
#include "Foundation/Types.h"

#include <map>
#include <set>
#include <vector>

namespace Norvex {
struct TimeboxEventFinishedEvent;
struct TimeboxEventStartedEvent;
}

namespace Tarrowby {

class BaseUser;
class Timebox;
struct EarlyTime;

// Has each timebox removed as soon as it ends. Goes by the servers' time, not by a delay in game time, which stands
// still in the background and is sped up during long turns.
class TimeboxExpirationMonitor final : public Norvex::IUpdateReceiver, public Target {
public:
    explicit TimeboxExpirationMonitor(Norvex::ITimeboxService &service);

private:
    // Makes the next frame search for the earliest end: once, however many timeboxes have changed.
    void OnTimeboxChanged() { nextExpirationTime = 0; }
    void OnUpdate() override;
    int64_t FindNextExpirationTime() const;

    Norvex::ITimeboxService &service;
    int64_t nextExpirationTime = 0;
};

// The player's timeboxes, which are kept in his saved state. Until the servers' time is known, none is removed for
// having run out, as the device's clock may be wrong.
class TBTimeboxService final : public Norvex::ITimeboxService, public Target {
public:
    explicit TBTimeboxService(BaseUser &user);
    static void Describe(TypeDescription<TBTimeboxService> type);

    Timebox GetEvent(std::string_view name) const override;
    std::vector<Timebox> GetEvents() const override;
    void AddEvent(const Norvex::TimeboxEventConfig &config) override;
    void RemoveEvent(std::string_view id) override;
    void RemoveExpiredEvents() override;

private:
    void Initialize();
    void AddEarly(const Norvex::TimeboxEventConfig &config);
    void OnTimeKnown(TimeSpan);
    void Settle(const Timebox &timebox, const std::vector<EarlyTime> &additions);
    void OnStarted(Norvex::TimeboxEventStartedEvent &event);
    void OnFinished(Norvex::TimeboxEventFinishedEvent &event);

    const Tarrowby::Timebox &state;
    std::set<std::string> running;
    std::set<std::string> resting;
    // The moments at which AddEvent was called before the servers' time was known, by the timebox's id.
    std::map<std::string, std::vector<RunMoment>> early;
    TimeboxExpirationMonitor timeboxExpirationMonitor{*this};
};

}
