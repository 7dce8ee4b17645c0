/*
 * Samples the frame rate once a second, measures battery drain between entering levels and ending
 * rounds, and reads the disk space once. Initialize subscribes to the events and ticks, which
 * update public fields that PerformanceDataSource reads later. Loading or leaving a level clears
 * the frame figures and the drain rate but not the two battery marks, so a measurement can span a
 * clearing.
 */
#include "Game/Analytics/Sources/PerformanceStatsEventsHandler.h"

#include "Game/Events/LevelFlowEvents.h"
#include "Game/Events/TrackedEvents.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Math.h"
#include "GameServices/Client.h"
#include "Hostside/Device/Battery.h"
#include "Hostside/Frames/FrameTime.h"
#include "MatchGame/Levels/LevelEvents.h"

#include <algorithm>

namespace Tarrowby {

using namespace Norvex;

void PerformanceStatsEventsHandler::Initialize() {
    AbstractAnalyticsEventsHandler::Initialize();
    using Self = PerformanceStatsEventsHandler;
    eventService->AddEventHandler<MatchGame::LevelLoadComplete>(this, &Self::ClearStats);
    eventService->AddEventHandler<ExitingLevel>(this, &Self::ClearStats);
    eventService->AddEventHandler<RoundEndEvent>(this, &Self::OnRoundEnd);
    eventService->AddEventHandler<EnteringLevel>(this, &Self::OnEnteringLevel);
    SecondTicker::Follow({this, &Self::OnSecondTick});
    ClearStats();
    // Equal starting marks let the first measurement run from here instead of from a battery level
    // of 0.
    map = level = {Battery::Level(), FrameTime::SinceStart()};
    FetchSpaceData();
}

void PerformanceStatsEventsHandler::ClearStats() {
    totalFrames = secondsPassed = 0;
    CurrentFPS = AverageFPS = Spikes = 0;
    MinFPS = std::numeric_limits<int32_t>::max();
    BatteryDrainRate = 0;
}

// Samples the frame rate. Takes the unscaled duration, since a faster game speed makes no more frames.
void PerformanceStatsEventsHandler::OnSecondTick() {
    const float duration = FrameTime::UnscaledDelta();
    if (duration <= 0)
        return;
    ++secondsPassed;
    CurrentFPS = Math::RoundToInt(1 / duration);
    totalFrames += CurrentFPS;
    // Whole-number division drops the fraction: samples of 50 and 59 give 109 / 2 = 54.
    AverageFPS = totalFrames / secondsPassed;
    Spikes += CurrentFPS <= SpikeThreshold ? 1 : 0;
    MinFPS = std::min(MinFPS, CurrentFPS);
}

void PerformanceStatsEventsHandler::MarkBattery(BatteryMark &mark, const BatteryMark &since) {
    mark = {Battery::Level(), FrameTime::SinceStart()};
    // The mark has already moved, so the next measurement starts here even when this one leaves
    // the old rate in place.
    if (Battery::Status() != BatteryStatus::Discharging)
        return;
    // A fall from 0.80 to 0.75 in 900 seconds is 0.05 / 0.25 hours, a rate of 0.2.
    const float hours = (mark.time - since.time) / 3600;
    BatteryDrainRate = hours > 0 ? std::optional((since.level - mark.level) / hours) : std::nullopt;
}

void PerformanceStatsEventsHandler::FetchSpaceData() {
    // A failure leaves each size that was not yet read at 0.
    try {
        const auto client = Services::Client();
        availableSpace = client->SpaceAvailable();
        totalSpace = client->Size();
    } catch (...) {
        CaughtExceptionLogger::Error<PerformanceStatsEventsHandler>();
    }
}

void PerformanceStatsEventsHandler::Describe(TypeDescription<PerformanceStatsEventsHandler> type) {
    type.Base<AbstractAnalyticsEventsHandler>();
}
DESCRIBED_TYPE(PerformanceStatsEventsHandler, "Tarrowby.PerformanceStatsEventsHandler")

}
