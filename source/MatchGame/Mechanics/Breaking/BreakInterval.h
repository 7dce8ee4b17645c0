#pragma once

#include "MatchGame/Mechanics/Mechanic.h"

namespace MatchGame {

struct BreakIntervalSettings : MechanicSettings {
    struct IntervalData {
        Ref<BlockDefinition> blockDefinition;
        // How often it is applied before a block of the kind breaks, and before that starts to count. The block's own
        // fields say it, within these bounds.
        int32_t minInterval = 0;
        int32_t maxInterval = 0;
        int32_t minDelay = 0;
        int32_t maxDelay = 0;
        // One time before the break.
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
        // After a break it begins anew.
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
