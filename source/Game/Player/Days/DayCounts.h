#pragma once

#include "Foundation/Value.h"

#include <vector>

namespace Tarrowby {

// A view onto a dictionary of the state that has a count for each of some days. Days are numbered from 1970, and begin
// at midnight in UTC.
class DayCounts {
public:
    // The number of days that have an entry, and the sum of their counts.
    struct Total {
        int32_t days = 0;
        int32_t sum = 0;

        float Average(float withoutDays = 0) const {
            return days > 0 ? static_cast<float>(sum) / static_cast<float>(days) : withoutDays;
        }
    };

    explicit DayCounts(Dictionary counts) : counts(std::move(counts)) {}
    static int32_t Today();

    bool Contains(int32_t day) const;
    // The day's count; 0 without an entry.
    int32_t operator[](int32_t day) const;
    void Set(int32_t day, int32_t count) const;
    void Remove(int32_t day) const;

    // The days that have an entry, newest first. Also removes keys that are no days.
    std::vector<int32_t> Days() const;
    // Returns whether any days were removed.
    bool KeepNewest(int32_t dayCount) const;
    // The total of this many calendar days before today.
    Total OfLastDays(int32_t dayCount) const;

private:
    Dictionary counts;
};

}
