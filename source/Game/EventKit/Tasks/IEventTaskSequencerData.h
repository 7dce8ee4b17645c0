#pragma once

#include "Foundation/Value.h"

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

namespace Tarrowby {

// The base of the data that an event gives the sequencer of its tasks. Each validator of a sequencer uses one class of
// data.

class IEventTaskSequencerData {
public:
    virtual ~IEventTaskSequencerData() = default;
    // Values by name; may be null.
    virtual Dictionary SequencerData() const = 0;
};

// The data of an event with windows: in one the player may join, in the next he has to do the task, and in the last he
// has to wait. Each has a length and the time when it began last, all in milliseconds.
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
