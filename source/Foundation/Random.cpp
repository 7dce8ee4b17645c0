/*
 * Makes the shared generator on first use, and again after a reset, seeded from
 * std::random_device.
 */
#include "Foundation/Random.h"

#include "Foundation/ProcessState.h"

#include <random>

namespace Foundation {

static constinit ProcessWide<RandomGenerator> sharedRandom([] {
    return std::make_unique<RandomGenerator>(static_cast<int32_t>(std::random_device()()));
});

RandomGenerator &SharedRandom() { return sharedRandom.Get(); }

}
