#pragma once

#include <algorithm>
#include <cstdint>

namespace Norvex {

// A limited number that is used up and refilled, such as charges, supplies or rounds. Starts full.
class Counter {
public:
    explicit Counter(int32_t maxCount) : maxCount(maxCount), count(maxCount) {}

    int32_t MaxCount() const { return maxCount; }
    int32_t Count() const { return count; }
    bool IsEmpty() const { return count == 0; }
    bool IsFull() const { return count == maxCount; }
    // The used share, from 0 to 1.
    float Progress() const { return float(maxCount - count) / float(maxCount); }

    void Consume(int32_t number = 1) { count = std::max(0, count - number); }
    void Fill(int32_t number = 1) { count = std::min(maxCount, count + number); }
    void Reset() { count = maxCount; }
    // The limits aren't checked.
    void Set(int32_t newCount) { count = newCount; }

private:
    int32_t maxCount;
    int32_t count;
};

}
