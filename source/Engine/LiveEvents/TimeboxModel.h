#pragma once

#include "Engine/Services/Configuration/ConfigRoot.h"

namespace Norvex {

// The units of time for repetitions. Each value is the unit's length in seconds.
enum class RepeatFrequency : int32_t {
    Undefined = 0,
    Hourly = 3600,
    Daily = 86400,
    Weekly = 604800,
    Monthly = 2592000,
    Yearly = 31536000
};

// The times at which something runs, once or repeatedly. Times are Unix seconds; iterations count from 0.
class ITimeboxModel {
public:
    virtual ~ITimeboxModel() = default;
    // The start of the first iteration.
    virtual int64_t StartTime() const = 0;
    virtual void SetStartTime(int64_t value) = 0;
    // The duration of each iteration.
    virtual int64_t Duration() const = 0;
    virtual void SetDuration(int64_t value) = 0;
    // The index of the last iteration, or INDEFINITELY.
    virtual int32_t Repeats() const = 0;
    // The number of units, named by Frequency, between the starts of two iterations.
    virtual int32_t Interval() const = 0;
    virtual RepeatFrequency Frequency() const = 0;
    virtual int32_t CurrentIterationIndex() const = 0;
    virtual void SetCurrentIterationIndex(int32_t value) = 0;
    virtual bool RepeatsIndefinitely() const = 0;
    virtual int32_t MaxIterationIndex() const = 0;
};

class TimeboxModel : public ITimeboxModel, public IFromObject {
public:
    // The value of Repeats if there is no last iteration.
    static constexpr int32_t INDEFINITELY = -1;

    int64_t StartTime() const override { return startTime; }
    void SetStartTime(int64_t value) override { startTime = value; }
    int64_t Duration() const override { return duration; }
    void SetDuration(int64_t value) override { duration = value; }
    int32_t Repeats() const override { return repeats; }
    int32_t Interval() const override { return interval; }
    RepeatFrequency Frequency() const override { return frequency; }
    int32_t CurrentIterationIndex() const override { return currentIterationIndex; }
    void SetCurrentIterationIndex(int32_t value) override { currentIterationIndex = value; }
    bool RepeatsIndefinitely() const override { return repeats == INDEFINITELY; }
    int32_t MaxIterationIndex() const override { return repeats; }

    void FromObject(const Value &value) override;

protected:
    // Reads the frequency from its name or number. An unknown name changes nothing.
    virtual void ParseFrequency(const Value &value);

    RepeatFrequency frequency = RepeatFrequency::Undefined;

private:
    int64_t startTime = 0;
    int64_t duration = 0;
    int32_t repeats = 0;
    int32_t interval = 0;
    int32_t currentIterationIndex = 0;
};

// Calculates when a timebox runs, once or repeatedly. Months and years follow the calendar: a month after the 31st of
// January is the last day of February.
struct TimeboxModelExtensions {
    static bool IsRecurrent(const ITimeboxModel &model);
    // Whether there is an iteration after the current one.
    static bool CanRepeat(const ITimeboxModel &model);
    // When an iteration starts and ends. For an index beyond the last iteration, they log an error and return the times
    // of the first one.
    static int64_t CalculateStartTime(const ITimeboxModel &model, int64_t iterationIndex);
    static int64_t CalculateEndTime(const ITimeboxModel &model, int64_t iterationIndex);
    static int64_t CalculateCurrentEndTime(const ITimeboxModel &model);
    static int64_t CalculateFinalEndTime(const ITimeboxModel &model);
    // Sets the current iteration to the last one that has begun. For months and years, whose lengths differ, the result
    // may be slightly off. Returns false if all iterations are over.
    static bool FastForwardToLatestIteration(ITimeboxModel &model);
};

}
