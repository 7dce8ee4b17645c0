#pragma once

#include "Foundation/Random.h"

#include <cstdint>

namespace Kelvane::CommonSdk {

// The time to wait before each further attempt, in milliseconds. An object must not be shared between threads.
class IBackOff {
public:
    virtual ~IBackOff() = default;
    // Call this after a success, so that the next interval is the first one again.
    virtual void Reset() = 0;
    virtual int32_t NextBackOff() = 0;
};

class FixedBackoff : public IBackOff {
public:
    explicit FixedBackoff(int32_t backoff) : backoff(backoff) {}
    void Reset() override {}
    int32_t NextBackOff() override { return backoff; }

private:
    int32_t backoff;
};

// The interval grows with every attempt. It is randomised so that many players don't try at the same time.
class ExponentialBackOff : public IBackOff {
public:
    static constexpr int32_t DefaultInitialBackOff = 10000;
    static constexpr int32_t DefaultMaxBackOff = 300000;
    static constexpr float DefaultRandomizationFactor = 0.5f;
    static constexpr float DefaultMultiplier = 2;

    explicit ExponentialBackOff(int64_t initialBackOff = DefaultInitialBackOff, int64_t maxBackOff = DefaultMaxBackOff,
                                float randomizationFactor = DefaultRandomizationFactor,
                                float multiplier = DefaultMultiplier);

    void Reset() override { currentBackOff = initialBackOff; }
    // Throws an OutOfRangeError if even the shortest random interval is above the maximum.
    int32_t NextBackOff() override;

private:
    int64_t initialBackOff;
    int64_t maxBackOff;
    int64_t currentBackOff;
    float randomizationFactor;
    float multiplier;
    RandomGenerator random;
};

}
