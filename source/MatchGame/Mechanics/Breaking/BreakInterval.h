#pragma once

#include "MatchGame/Mechanics/Mechanic.h"

namespace MatchGame {

struct BreakIntervalSettings : MechanicSettings {
    struct IntervalData {
        Ref<BlockDefinition> blockDefinition;
        // Limits for two data fields of the block: Interval is the number of steps until it breaks, Delay the number of
        // steps before that count starts.
        int32_t minInterval = 0;
        int32_t maxInterval = 0;
        int32_t minDelay = 0;
        int32_t maxDelay = 0;
        // Played one step before the break.
        Ref<Norvex::AnimatorViewParameter> animWarning;
        static void Describe(TypeDescription<IntervalData> type);
    };
    std::vector<IntervalData> intervalData;
    static void Describe(TypeDescription<BreakIntervalSettings> type);
};

struct BreakIntervalState {
    struct Countdown {
        int32_t blockKey;
        int32_t delay;
        int32_t interval;
        // False once the interval has run out. The next step then begins a new one.
        bool isRunning;
    };
    std::vector<Countdown> countdowns;
};

// Blocks that break by themselves from time to time.
class BreakInterval final : public MechanicOf<BreakIntervalSettings, BreakIntervalState> {
public:
    using MechanicOf::MechanicOf;
    bool Apply(Queue &queue) override;

private:
    bool Count(BlockModel &block, const BreakIntervalSettings::IntervalData &data, Queue &queue, Queue &breakQueue);
    BreakIntervalState::Countdown &CountdownOf(const BlockModel &block,
                                               const BreakIntervalSettings::IntervalData &data);

    Blocks activeBlocks;
};

}
