#pragma once

#include "Foundation/Value.h"

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

namespace Tarrowby {

// What an event tells the sequencer of its tasks. Each validator of a sequencer looks at one of these.

class IEventTaskSequencerData {
public:
    virtual ~IEventTaskSequencerData() = default;
    // Values by name; may be none.
    virtual Dictionary SequencerData() const = 0;
};

// Windows in which the player may join, then has to do the task, and then has to wait: how long each is, and when the
// present one began. All in milliseconds.
class IOptInEventTaskSequencerData : public virtual IEventTaskSequencerData {
public:
    using Range = std::pair<int64_t, int64_t>;

    virtual int64_t OptInVal() const = 0;
    virtual int64_t TaskVal() const = 0;
    virtual int64_t LockedVal() const = 0;
    virtual int64_t CurrentOptInStartedVal() const = 0;
    virtual int64_t CurrentTaskStartedVal() const = 0;
    virtual int64_t CurrentLockedStartedVal() const = 0;
    // After a won task the player may join again from here on.
    virtual int64_t OptInEndWonVal() const = 0;
    // When the player may not join, from start to end, both included.
    virtual std::vector<Range> SuppressionRanges() const = 0;
};

class IWinStreakEventTaskSequencerData : public virtual IEventTaskSequencerData {
public:
    virtual int32_t CurrentWinStreakCount() const = 0;
    virtual int32_t WinStreakGoal() const = 0;
};

// A tier of the climb.
class IBiscaneClimbEventTaskSequencerData : public IOptInEventTaskSequencerData,
                                            public IWinStreakEventTaskSequencerData {};

}
