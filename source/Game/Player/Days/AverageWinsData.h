#pragma once

#include "Engine/State/UntypedDictionaryWrapper.h"

namespace Tarrowby {

// The wins of each day on which the player has played, under the Unix time of its midnight in UTC.
class AverageWinsData final : public Norvex::AbstractUntypedDictionaryWrapper {
public:
    explicit AverageWinsData(const Dictionary &playStats)
        : AbstractUntypedDictionaryWrapper(playStats, "averageWins") {}

    static int64_t RoundDownToDay(int64_t timestamp);
    // Whether the time lies in the years 1 to 9999.
    static bool ValidUnixTimestampSeconds(int64_t timestamp);

    void AddWins(int64_t timestamp, int32_t count) const;
    // Removes the wins of all days but today and the timePeriod days before it.
    void ClearWinsByLastDays(int32_t timePeriod) const;
    // Returns the average wins per day played, over the timePeriod days before today, or 0 if there is none. First
    // removes older days.
    float GetAverageWinsFromLastDays(int32_t timePeriod) const;

private:
    int32_t WinsUnder(std::string_view key) const;
};

}
