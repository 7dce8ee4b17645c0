#include "CommonSdk/Utils/BackOff.h"

#include "Foundation/Bytes.h"
#include "Foundation/Errors.h"
#include "Foundation/Numbers.h"

#include <algorithm>
#include <bit>

namespace Kelvane::CommonSdk {

static RandomGenerator UnpredictableGenerator() {
    std::array<uint8_t, sizeof(int32_t)> seed;
    FillRandom(seed);
    return RandomGenerator(std::bit_cast<int32_t>(seed));
}

ExponentialBackOff::ExponentialBackOff(int64_t initialBackOff, int64_t maxBackOff, float randomizationFactor,
                                       float multiplier)
    : initialBackOff(initialBackOff), maxBackOff(maxBackOff), currentBackOff(initialBackOff),
      randomizationFactor(randomizationFactor), multiplier(multiplier), random(UnpredictableGenerator()) {}

int32_t ExponentialBackOff::NextBackOff() {
    const float current = float(currentBackOff);
    const float spread = randomizationFactor * current;
    const int32_t lower = Wrap<int32_t>(current - spread);
    const int32_t upper = Wrap<int32_t>(std::min(current + spread, float(maxBackOff)));
    if (lower > upper)
        throw OutOfRangeError("The shortest interval is above the longest");
    currentBackOff = std::min<int64_t>(maxBackOff, Wrap<int32_t>(multiplier * current));
    return random.NextInt(lower, upper);
}

}
