/*
 * Reads a timebox's schedule from configuration and works out when its iterations start and end.
 * The calculations all build on CalculateStartTime, which counts from the first start; end times
 * add the duration to it. They depend on the model alone, except that fast-forwarding also reads
 * the clock and stores the resulting index in the model.
 */
#include "Engine/LiveEvents/TimeboxModel.h"

#include "Engine/Services/Configuration/ConfigReader.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace Norvex {

DESCRIBED_ENUM(RepeatFrequency, "Norvex.RepeatFrequency", {"Undefined", RepeatFrequency::Undefined},
               {"Hourly", RepeatFrequency::Hourly}, {"Daily", RepeatFrequency::Daily},
               {"Weekly", RepeatFrequency::Weekly}, {"Monthly", RepeatFrequency::Monthly},
               {"Yearly", RepeatFrequency::Yearly})

void TimeboxModel::FromObject(const Value &value) {
    ConfigReader(value)
        .Read("startTime", startTime)
        .Read("duration", duration)
        .Read("repeats", repeats)
        .Read("interval", interval)
        .ReadWith("frequency", [this](const Value &newFrequency) { ParseFrequency(newFrequency); })
        .Read("currentIterationIndex", currentIterationIndex);
}

void TimeboxModel::ParseFrequency(const Value &value) {
    // Text is looked up among the names described above. A number is taken as it is, so 86400
    // means Daily, and 7200, though it has no name, works as a unit of two hours.
    if (value.IsText())
        ConfigReader::Into(value, frequency);
    else
        frequency = RepeatFrequency(ConfigReader::To<int32_t>(value));
}

bool TimeboxModelExtensions::IsRecurrent(const ITimeboxModel &model) {
    return model.Repeats() != 0 && int32_t(model.Frequency()) >= 1 && model.Interval() > 0;
}

bool TimeboxModelExtensions::CanRepeat(const ITimeboxModel &model) {
    // Repeats is the last index, not a count: with 2, iterations 0, 1 and 2 run, and this is true
    // for 0 and 1 only.
    return IsRecurrent(model) &&
           (model.RepeatsIndefinitely() || model.CurrentIterationIndex() < model.MaxIterationIndex());
}

int64_t TimeboxModelExtensions::CalculateStartTime(const ITimeboxModel &model, int64_t iterationIndex) {
    const int64_t start = model.StartTime();
    if (iterationIndex <= 0 || !IsRecurrent(model))
        return start;
    if (iterationIndex > model.MaxIterationIndex() && !model.RepeatsIndefinitely()) {
        Services::GetLogger(Type::OfObject(model))
            .Error("Cannot calculate out-of-bounds iteration '{0}'", iterationIndex);
        return start;
    }
    // With a daily frequency, an interval of 2 and index 3, this is 6 units, so the iteration
    // starts 518400 seconds after the first.
    const int64_t units = iterationIndex * model.Interval();
    if (model.Frequency() <= RepeatFrequency::Weekly)
        return start + units * int64_t(model.Frequency());

    // Months and years are added to the first start, not to the previous iteration, so a start on
    // the 31st isn't moved for good by a shorter month.
    const DateTime first = DateTimeUtil::GetDateTimeOf(start);
    // Capped so that a huge index can't wrap around in the narrower int.
    const int steps = int(std::min<int64_t>(units, INT32_MAX));
    if (model.Frequency() == RepeatFrequency::Monthly)
        return DateTimeUtil::GetUnixTimeOf(first.AddMonths(steps));
    return model.Frequency() == RepeatFrequency::Yearly ? DateTimeUtil::GetUnixTimeOf(first.AddYears(steps)) : start;
}

int64_t TimeboxModelExtensions::CalculateEndTime(const ITimeboxModel &model, int64_t iterationIndex) {
    return CalculateStartTime(model, iterationIndex) + model.Duration();
}

int64_t TimeboxModelExtensions::CalculateCurrentEndTime(const ITimeboxModel &model) {
    return CalculateEndTime(model, model.CurrentIterationIndex());
}

int64_t TimeboxModelExtensions::CalculateFinalEndTime(const ITimeboxModel &model) {
    return model.RepeatsIndefinitely() ? INT64_MAX : CalculateEndTime(model, model.MaxIterationIndex());
}

bool TimeboxModelExtensions::FastForwardToLatestIteration(ITimeboxModel &model) {
    const int64_t now = DateTimeUtil::GetUnixTime();
    if (now >= CalculateFinalEndTime(model))
        return false;
    // The length of the first interval stands for all of them. It is 0 for a timebox that doesn't
    // recur, which therefore stays at index 0. With a start of 1000, a step of 3600 and the time
    // 9000, the index is 8000 / 3600 = 2, even if that iteration's duration is over.
    const int64_t step = CalculateStartTime(model, 1) - model.StartTime();
    model.SetCurrentIterationIndex(step == 0 ? 0 : int32_t((now - model.StartTime()) / step));
    return true;
}

}
