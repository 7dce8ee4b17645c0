#pragma once

#include "Engine/LiveEvents/IEventModel.h"
#include "Foundation/Value.h"

namespace Norvex {

// Gives access to one timer in the player's state. Its times are whole seconds, also its TimeLeft, which is never
// negative.
class ITimeboxEventModel : public virtual IEventModel {
public:
    // Whether the timer has run out, but has not been removed yet.
    virtual bool IsExpired() const = 0;
    // In Unix time; 0 for a timer that was never started, or is removed.
    virtual int64_t EndTime() const = 0;
    virtual void SetEndTime(int64_t endTime) = 0;
    virtual Dictionary Data() const = 0;
    virtual void SetData(const Dictionary &data) = 0;
};

struct TimeboxEventConfig {
    std::string Id;
    // In seconds, from now, or from the end of the timer if it is running.
    int64_t Duration = 0;
    // Merged into the data that the timer already has.
    Dictionary Data = nullptr;
};

// Keeps the player's timers: timed rewards, cooldowns, the windows of offers. Changes are sent as events on the bus
// (TimeboxEvents.h).
class ITimeboxService {
public:
    virtual ~ITimeboxService() = default;
    using Timebox = std::shared_ptr<ITimeboxEventModel>;

    // Never returns null: for an unknown name, returns a timer that is not active.
    virtual Timebox GetEvent(std::string_view name) const = 0;
    // Returns all timers, also those that don't run.
    virtual std::vector<Timebox> GetEvents() const = 0;
    // Starts the timer, or extends it if it is running.
    virtual void AddEvent(const TimeboxEventConfig &config) = 0;
    virtual void RemoveEvent(std::string_view id) = 0;
    virtual void RemoveExpiredEvents() = 0;
};

}
