/*
 * Keeps two separate counts of the player's wins. ValuesPerDay fills a ring of slots in which only
 * days with a win take a place, and WinsPerDayTracker feeds it from win events and turns the
 * finished days into a target. WinsPerDayComponent keys its counts by calendar day instead, and a
 * level load is enough to give a day an entry. After each change it drops old days and passes the
 * new average on to segments and analytics.
 */
#include "Game/Player/Days/WinsPerDay.h"

#include "Game/Configuration/ValuesPerDayTrackerConfig.h"
#include "Game/Player/Days/BellCurveUtil.h"
#include "Game/Player/Segmentation/StateSegmentationManager.h"
#include "Game/Player/User.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Foundation/Describe.h"
#include "Foundation/LastHeardTime.h"
#include "Foundation/TimeLeft.h"
#include "GameServices/Client.h"
#include "GameServices/analytics/Analytics.h"

namespace Tarrowby {

using namespace Norvex;

void ValuesPerDay::AddValue() const {
    const bool isNewDay = TimeSince(TodayTimestamp(), DayCounts::Today()) > 0;
    if (isNewDay) {
        // The index wraps, so with 7 places slot 6 is followed by slot 0. Without a positive
        // number of places it just counts up, as the remainder of a division by 0 is undefined.
        const int32_t places = Config().trackNumberOfDays;
        SetDayIndex(places > 0 ? (DayIndex() + 1) % places : DayIndex() + 1);
        SetTodayTimestamp(DayCounts::Today());
    }
    const std::string key = ValuesDay() + ToText(DayIndex());
    // A new day starts at 1 whatever the slot holds, since after a full round it still has the
    // count of an older day.
    Set(key, isNewDay ? 1 : ReadStored<int32_t>(dict, key, 0, IfMissing::WriteBack) + 1);
}

std::vector<int32_t> ValuesPerDay::GetValuesOnDays() const {
    std::vector<int32_t> values;
    for (int32_t place = 0; place < Config().trackNumberOfDays; place++) {
        // The latest day may still be growing and would pull the average down. With 7 places and a
        // valid index, 6 values come back.
        if (place != DayIndex())
            values.push_back(ReadStored<int32_t>(dict, ValuesDay() + ToText(place), Config().defaultValuesPerDay,
                                                 IfMissing::WriteBack));
    }
    return values;
}

ValuesPerDay::Spread ValuesPerDay::GetAverageAndStdDeviation() const {
    const std::vector<int32_t> values = GetValuesOnDays();
    // Avoids a division by 0 when no slot besides the latest day's is tracked.
    if (values.empty())
        return {};
    const float mean = std::accumulate(values.begin(), values.end(), 0.f) / static_cast<float>(values.size());
    return {mean, BellCurveUtil::StandardDeviation(values, mean)};
}

const ValuesPerDayTrackerConfig &WinsPerDay::Config() const {
    return *Services::Config()->Get<WinsPerDayTrackerConfig>();
}

WinsPerDayTracker::WinsPerDayTracker()
    : config(*Services::Config()->Get<WinsPerDayTrackerConfig>()),
      data(*ServiceRef<User>()->GetComponent<WinsPerDay>()) {
    if (config.enabled)
        Services::Event()->AddEventHandler<MatchGame::LevelPreWinEvent>(this, &WinsPerDayTracker::OnLevelWinEvent);
}

void WinsPerDayTracker::OnLevelWinEvent() {
    if (config.enabled)
        data.AddValue();
}

int32_t WinsPerDayTracker::GetTargetWin(float zTableConstant) const {
    const std::vector<int32_t> samples = data.GetValuesOnDays();
    return samples.empty() ? config.defaultValuesPerDay
                           : BellCurveUtil::GetTargetByZTableConstant(samples, zTableConstant);
}

void WinsPerDayTracker::Describe(TypeDescription<WinsPerDayTracker> type) { type.Constructor<>(); }
DESCRIBED_TYPE(WinsPerDayTracker, "Tarrowby.WinsPerDayTracker")

WinsPerDayComponent::WinsPerDayComponent(int32_t maxDaysToKeep) : StateComponent("wpd"), maxDaysToKeep(maxDaysToKeep) {
    Services::Event()->AddEventHandler<MatchGame::LevelLoadComplete>(this, &WinsPerDayComponent::OnLevelLoadComplete);
    Services::Event()->AddEventHandler<MatchGame::LevelPreWinEvent>(this, &WinsPerDayComponent::OnLevelPreWinEvent);
}

void WinsPerDayComponent::Initialize() {
    CleanupOldEntries();
    Services::Client()->Analytics().PushGlobalParameter("avgWinsD7", GetAverageLast7Days());
}

void WinsPerDayComponent::AddCount(int32_t count) {
    // A count of 0, as on a level load, still writes an entry. That day then lowers the average as
    // a day without wins, rather than being left out of it.
    SetCount(CurrentDayNumber(), GetCount(CurrentDayNumber()) + count);
    StateSegmentationManager::Push(&StateSegmentationManager::AverageD7WinCount);
    Initialize();
}

void WinsPerDayComponent::CleanupOldEntries() const {
    const DayCounts counts(dict);
    for (const int32_t day : counts.Days()) {
        // Goes by the last time heard from the servers, as a device clock that is ahead would make
        // recent days look old. If both clocks say day 100 and maxDaysToKeep is 8, days up to 92
        // go, while the average reads 93 to 99.
        if (day <= LastHeardTime::Day() - maxDaysToKeep)
            counts.Remove(day);
    }
}

}
