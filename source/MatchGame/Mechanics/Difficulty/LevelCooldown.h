#pragma once

#include "MatchGame/Simulator/Simulator.h"

namespace MatchGame {

// After the game has helped the player, this counts the levels until it may help in the same way again.
class LevelCooldown {
public:
    explicit LevelCooldown(int32_t TuningCooldowns::*counter) : counter(counter) {}

    // Counts the levels down. Called at the start of each level; returns whether the help may be given in it.
    bool CountDown(const Simulator &simulator) const {
        int32_t *levels = In(simulator);
        if (levels && *levels > 0)
            --*levels;
        return !levels || *levels == 0;
    }
    // Lets the game help the player again only levelCount levels later. Does nothing if the simulator is a clone.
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
