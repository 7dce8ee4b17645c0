#pragma once

#include "Foundation/Value.h"

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

namespace Tarrowby {

// The base class of the data by which an event's sequencer decides when a task changes its state.

class IEventTaskSequencerData {
public:
    virtual ~IEventTaskSequencerData() = default;
    // The event's flags by name, for BooleanDataEventTaskSequencerValidator. May be null.
    virtual Dictionary SequencerData() const = 0;
};

// The data of an event with three periods: for joining, for the task, and for waiting. Each has a length and the time
// when it last began, both in milliseconds.
class IOptInEventTaskSequencerData : public virtual IEventTaskSequencerData {
public:
    using Range = std::pair<int64_t, int64_t>;

    virtual int64_t OptInVal() const = 0;
    virtual int64_t TaskVal() const = 0;
    virtual int64_t LockedVal() const = 0;
    virtual int64_t CurrentOptInStartedVal() const = 0;
    virtual int64_t CurrentTaskStartedVal() const = 0;
    virtual int64_t CurrentLockedStartedVal() const = 0;
    // The time from which on the player may join again after a won task.
    virtual int64_t OptInEndWonVal() const = 0;
    // The times in which the player may not join, from start to end, both included.
    virtual std::vector<Range> SuppressionRanges() const = 0;
};

class IWinStreakEventTaskSequencerData : public virtual IEventTaskSequencerData {
public:
    virtual int32_t CurrentWinStreakCount() const = 0;
    virtual int32_t WinStreakGoal() const = 0;
};

// The data for a tier of the biscuit climb.
class IBiscaneClimbEventTaskSequencerData : public IOptInEventTaskSequencerData,
                                            public IWinStreakEventTaskSequencerData {};

}
