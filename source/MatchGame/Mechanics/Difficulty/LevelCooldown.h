#pragma once

#include "MatchGame/Simulator/Simulator.h"

namespace MatchGame {

// One of the counters that let a kind of help rest for some levels.
class LevelCooldown {
public:
    explicit LevelCooldown(int32_t TuningCooldowns::*counter) : counter(counter) {}

    // At the start of a level: whether the help may be given in it.
    bool CountDown(const Simulator &simulator) const {
        int32_t *levels = In(simulator);
        if (levels && *levels > 0)
            --*levels;
        return !levels || *levels == 0;
    }
    // A look-ahead leaves it as it is.
    void Start(const Simulator &simulator, int32_t levelCount) const {
        if (int32_t *levels = In(simulator))
            *levels = std::max(levelCount, 0);
    }

private:
    int32_t *In(const Simulator &simulator) const {
        TuningCooldowns *cooldowns = simulator.IsClone() ? nullptr : simulator.Services().Cooldowns();
        return cooldowns ? &(cooldowns->*counter) : nullptr;
    }

    int32_t TuningCooldowns::*counter;
};

}
