#pragma once

#include "Foundation/Math.h"

#include <numeric>
#include <span>

namespace Tarrowby {

struct BellCurveUtil {
    // The standard deviation of a sample, which divides by the count minus 1. Returns 0 for fewer than two values.
    static float StandardDeviation(std::span<const int32_t> samples, float mean) {
        float squares = 0;
        for (const int32_t sample : samples)
            squares += (static_cast<float>(sample) - mean) * (static_cast<float>(sample) - mean);
        return samples.size() < 2 ? 0 : std::sqrt(squares / static_cast<float>(samples.size() - 1));
    }
    // The mean as a whole number plus zConstant standard deviations, rounded down; 0 for fewer than two values.
    static int32_t GetTargetByZTableConstant(std::span<const int32_t> samples, float zConstant) {
        if (samples.size() < 2)
            return 0;
        const auto mean =
            static_cast<float>(std::accumulate(samples.begin(), samples.end(), int64_t(0)) / std::ssize(samples));
        return Math::FloorToInt(StandardDeviation(samples, mean) * zConstant + mean);
    }
};

}
