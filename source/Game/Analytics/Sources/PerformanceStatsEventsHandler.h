#pragma once

#include "Game/Analytics/AnalyticsEventsHandler.h"

#include <limits>

namespace Tarrowby {

// How smoothly the game has run since the player last came into a level or out of it, what it takes of the battery, and
// how full the device is.
class PerformanceStatsEventsHandler final : public AbstractAnalyticsEventsHandler {
public:
    // In frames per second. Each second with this rate or a lower one counts as a spike.
    static constexpr int32_t SpikeThreshold = 10;

    void Initialize() override;

    // Frames per second, measured once a second.
    int32_t CurrentFPS = 0;
    int32_t AverageFPS = 0;
    int32_t Spikes = 0;
    int32_t MinFPS = std::numeric_limits<int32_t>::max();
    // The part of the battery that an hour on the map, or in a level, would take. May be null.
    std::optional<float> BatteryDrainRate = 0;
    // In bytes, measured when the game started.
    int64_t TotalSpace() const { return totalSpace; }
    int64_t AvailableSpace() const { return availableSpace; }

    static void Describe(TypeDescription<PerformanceStatsEventsHandler> type);

private:
    struct BatteryMark {
        float level = 0;
        // In seconds of game time.
        float time = 0;
    };

    void ClearStats();
    void OnSecondTick();
    void OnEnteringLevel() { MarkBattery(map, level); }
    void OnRoundEnd() { MarkBattery(level, map); }
    // Updates the mark, and measures how fast the battery was drained since the other mark.
    void MarkBattery(BatteryMark &mark, const BatteryMark &since);
    void FetchSpaceData();

    int32_t totalFrames = 0;
    int32_t secondsPassed = 0;
    int64_t totalSpace = 0;
    int64_t availableSpace = 0;
    // The battery when the player last left the map, and when he last left a level.
    BatteryMark map;
    BatteryMark level;
};

}
