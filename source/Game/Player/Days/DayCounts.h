#pragma once

#include "Foundation/Value.h"

#include <vector>

namespace Tarrowby {

// A view onto a dictionary of the state that has a count for each of some days. Days are numbered from 1970, and begin
// at midnight in UTC.
class DayCounts {
public:
    // Over the days that have an entry.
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
    // 0 without an entry.
    int32_t operator[](int32_t day) const;
    void Set(int32_t day, int32_t count) const;
    void Remove(int32_t day) const;

    // The newest first. Keys that are no days are removed on the way.
    std::vector<int32_t> Days() const;
    // Whether any had to go.
    bool KeepNewest(int32_t dayCount) const;
    // Of so many days of the calendar before today.
    Total OfLastDays(int32_t dayCount) const;

private:
    Dictionary counts;
};

}
