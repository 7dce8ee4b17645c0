/*
 * Draws a random wait around the current interval, then lengthens the interval for the next call,
 * up to the maximum.
 */
#include "GameServices/util/ExponentialBackOff.h"

#include "GameServices/system/SystemServices.h"

#include <algorithm>

namespace gs::util {

int32_t ExponentialBackOff::NextBackOff() {
    const double spread = randomizationFactor * float(currentBackOff);
    // With the defaults the bounds are 5000 and 15000 at first, and 150000 and 300000 at the cap.
    const int32_t delay =
        sys.RandomInt(int32_t(currentBackOff - spread), int32_t(std::min<double>(currentBackOff + spread, maxBackOff)));
    IncrementCurrentInterval();
    return delay;
}

void ExponentialBackOff::IncrementCurrentInterval() {
    currentBackOff = int32_t(std::min<double>(multiplier * float(currentBackOff), maxBackOff));
}

}
