#pragma once

#include <cstdint>

namespace gs::system {
class SystemServices;
}

namespace gs::util {

// How many milliseconds to wait before each further try. The time grows, and has a random part, so that the tries of
// many players don't come together.
class ExponentialBackOff {
public:
    static constexpr int32_t DEFAULT_INITIAL_BACK_OFF = 10000;
    static constexpr int32_t DEFAULT_MAX_BACK_OFF = 300000;
    static constexpr float DEFAULT_RANDOMIZATION_FACTOR = 0.5f;
    static constexpr float DEFAULT_MULTIPLIER = 2;

    explicit ExponentialBackOff(system::SystemServices &sys, int32_t initialBackOff = DEFAULT_INITIAL_BACK_OFF,
                                int32_t maxBackOff = DEFAULT_MAX_BACK_OFF,
                                float randomizationFactor = DEFAULT_RANDOMIZATION_FACTOR,
                                float multiplier = DEFAULT_MULTIPLIER)
        : sys(sys), initialBackOff(initialBackOff), maxBackOff(maxBackOff), randomizationFactor(randomizationFactor),
          multiplier(multiplier) {}

    // Must be called after a success.
    void Reset() { currentBackOff = initialBackOff; }
    int32_t NextBackOff();
    void IncrementCurrentInterval();

private:
    system::SystemServices &sys;
    const int32_t initialBackOff;
    const int32_t maxBackOff;
    const float randomizationFactor;
    const float multiplier;
    int32_t currentBackOff = initialBackOff;
};

}
