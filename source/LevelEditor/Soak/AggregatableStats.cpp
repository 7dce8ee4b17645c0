/*
 * Sums whole numbers and reduces a list of floats to one figure. The header's templates pick the
 * values from the records before Aggregate gets them, so nothing is filtered here. An empty list
 * gives 0.
 */
#include "LevelEditor/Soak/AggregatableStats.h"

#include <numeric>

namespace LevelEditor {

int32_t AggregatableStats::Sum(std::span<const int32_t> values) {
    return std::accumulate(values.begin(), values.end(), 0);
}

int32_t AggregatableStats::Sum(const std::vector<std::vector<int32_t>> &values) {
    int32_t sum = 0;
    for (const std::vector<int32_t> &row : values)
        sum += Sum(row);
    return sum;
}

static float StandardDeviation(const std::vector<float> &values) {
    if (values.size() < 2)
        return 0;
    float mean = 0, squares = 0, count = 0;
    // Updates mean and squared deviations in one pass. For 2 and 4, the mean goes from 2 to 3 and
    // squares from 0 to 2, so the result is the root of 2 / 1.
    for (const float value : values) {
        const float difference = value - mean;
        mean += difference / ++count;
        squares += difference * (value - mean);
    }
    return std::sqrt(squares / (count - 1));
}

float AggregatableStats::Aggregate(std::vector<float> values, AggregateType aggregateType) {
    const float total = std::accumulate(values.begin(), values.end(), 0.0F);
    switch (aggregateType) {
    case AggregateType::Total:
        return total;
    case AggregateType::Average:
        return values.empty() ? 0 : total / static_cast<float>(values.size());
    case AggregateType::Median: {
        if (values.empty())
            return 0;
        // With four values this is index 2. nth_element reorders the list, which is the function's
        // own copy.
        const auto middle = values.begin() + std::ssize(values) / 2;
        std::nth_element(values.begin(), middle, values.end());
        return *middle;
    }
    case AggregateType::StdDev:
        return StandardDeviation(values);
    case AggregateType::NumCount:
        break;
    }
    return 0;
}

}
