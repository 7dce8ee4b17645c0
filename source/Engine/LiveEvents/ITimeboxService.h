#pragma once

#include "Foundation/Value.h"

namespace Norvex {

// A timer in the player's state. Times are Unix seconds.
class ITimeboxEventModel {
public:
    virtual ~ITimeboxEventModel() = default;
    virtual std::string Id() const = 0;
    virtual bool IsActive() const = 0;
    virtual int64_t EndTime() const = 0;
    // May be none.
    virtual Dictionary Data() const = 0;
};

struct TimeboxEventConfig {
    std::string Id;
    int64_t Duration = 0;
    Dictionary Data = nullptr;
};

class ITimeboxService {
public:
    virtual ~ITimeboxService() = default;
    using Timebox = std::shared_ptr<ITimeboxEventModel>;

    // One that is not known is none, or is not active.
    virtual Timebox GetEvent(std::string_view name) const = 0;
    virtual std::vector<Timebox> GetEvents() const = 0;
    // Starts it, or makes a running one last longer.
    virtual void AddEvent(const TimeboxEventConfig &config) = 0;
    virtual void RemoveEvent(std::string_view id) = 0;
};

}
