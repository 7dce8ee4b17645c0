#pragma once

#include "Game/Player/Days/DayCounts.h"
#include "Game/Player/StateComponent.h"

#include "Foundation/Types.h"

// How many levels the player wins on a day.
namespace Tarrowby {

class ValuesPerDayTrackerConfig;

// A circular buffer of counts for the last days on which something has happened. Days without anything take no slot in
// it.
class ValuesPerDay : public StateComponent {
public:
    struct Spread {
        float mean = 0;
        // The standard deviation of a sample; 0 for a single value.
        float standardDeviation = 0;
    };

    // The index of the latest day's count in the buffer, and that day itself, in days since 1970.
    STORED_KEY(DayIndex, "dayIndex", int32_t, 0, WriteBack);
    STORED_KEY(TodayTimestamp, "todayTS", int32_t, 0, WriteBack);

    // Adds 1 to today's count.
    void AddValue() const;
    // The counts of all days but the latest. Slots that are still empty give defaultValuesPerDay.
    std::vector<int32_t> GetValuesOnDays() const;
    Spread GetAverageAndStdDeviation() const;

protected:
    using StateComponent::StateComponent;

    virtual const ValuesPerDayTrackerConfig &Config() const = 0;
    // The prefix of the buffer's keys in the player's state, to which the index is added.
    virtual std::string ValuesDay() const = 0;
};

class WinsPerDay final : public ValuesPerDay {
public:
    WinsPerDay() : ValuesPerDay("winsPerDay") {}

private:
    const ValuesPerDayTrackerConfig &Config() const override;
    std::string ValuesDay() const override { return "winsDay"; }
};

// Counts wins in WinsPerDay, if the configuration enables that when this is created. GetTargetWin works out a daily
// goal from the counts, for live events.
class WinsPerDayTracker final : public Target {
public:
    WinsPerDayTracker();
    static void Describe(TypeDescription<WinsPerDayTracker> type);

    // The mean of the wins per day, plus zTableConstant standard deviations.
    int32_t GetTargetWin(float zTableConstant) const;

private:
    void OnLevelWinEvent();

    const ValuesPerDayTrackerConfig &config;
    const WinsPerDay &data;
};

// Wins by calendar day: today and the days before it. The player's segments depend on them.
class WinsPerDayComponent final : public StateComponent {
public:
    explicit WinsPerDayComponent(int32_t maxDaysToKeep);
    void Initialize() override;
    void UpdateStateDictionary(const Dictionary &state) override { Initialize(); }

    static int32_t CurrentDayNumber() { return DayCounts::Today(); }
    bool Contains(int32_t day) const { return DayCounts(dict).Contains(day); }
    int32_t GetCount(int32_t day) const { return DayCounts(dict)[day]; }
    void SetCount(int32_t day, int32_t count) const { DayCounts(dict).Set(day, count); }
    void AddCount(int32_t count);
    // The average number of wins on the days before today. Days on which the player hasn't played are left out.
    float GetAverageLast7Days() const { return DayCounts(dict).OfLastDays(maxDaysToKeep - 1).Average(); }
    void CleanupOldEntries() const;

private:
    void OnLevelLoadComplete() { AddCount(0); }
    void OnLevelPreWinEvent() { AddCount(1); }

    const int32_t maxDaysToKeep;
};

}
