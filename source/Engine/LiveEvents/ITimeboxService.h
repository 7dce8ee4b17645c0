#pragma once

#include "Engine/LiveEvents/IEventModel.h"
#include "Foundation/Value.h"

namespace Norvex {

// A view onto one timer in the player's state. Its times are whole seconds, also its TimeLeft, which is never negative.
class ITimeboxEventModel : public virtual IEventModel {
public:
    // It has run out, and has not been removed yet.
    virtual bool IsExpired() const = 0;
    // In Unix time; 0 for one that was never started, or is removed.
    virtual int64_t EndTime() const = 0;
    virtual void SetEndTime(int64_t endTime) = 0;
    virtual Dictionary Data() const = 0;
    virtual void SetData(const Dictionary &data) = 0;
};

struct TimeboxEventConfig {
    std::string Id;
    // In seconds: from now, or from the end of one that is running.
    int64_t Duration = 0;
    // Laid over the data that it has.
    Dictionary Data = nullptr;
};

// Keeps the player's timers: timed rewards, cooldowns, the windows of offers. What happens to them is told on the bus
// (TimeboxEvents.h).
class ITimeboxService {
public:
    virtual ~ITimeboxService() = default;
    using Timebox = std::shared_ptr<ITimeboxEventModel>;

    // There is one for any name; an unknown one is not active.
    virtual Timebox GetEvent(std::string_view name) const = 0;
    // Also those that don't run.
    virtual std::vector<Timebox> GetEvents() const = 0;
    // Starts it, or makes a running one last longer.
    virtual void AddEvent(const TimeboxEventConfig &config) = 0;
    virtual void RemoveEvent(std::string_view id) = 0;
    virtual void RemoveExpiredEvents() = 0;
};

}
