#pragma once

#include "Foundation/Random.h"

#include <cstdint>

namespace Kelvane::CommonSdk {

// How long to wait before each further try, in milliseconds. Not to be shared between threads.
class IBackOff {
public:
    virtual ~IBackOff() = default;
    // Back to the start, after a success.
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

// Grows with every try, and spreads the tries of many players around the growing interval.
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
    // An initial interval far above the maximum leaves nothing to draw from: an OutOfRangeError.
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
