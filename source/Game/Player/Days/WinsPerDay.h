#pragma once

#include "Game/Player/Days/DayCounts.h"
#include "Game/Player/StateComponent.h"

#include "Foundation/Types.h"

// How many levels the player wins on a day.
namespace Tarrowby {

class ValuesPerDayTrackerConfig;

// A ring of counts for the last days on which something has happened. Days without anything take no place in it.
class ValuesPerDay : public StateComponent {
public:
    struct Spread {
        float mean = 0;
        // That of a sample: 0 for a single value.
        float standardDeviation = 0;
    };

    // The place of the latest day, and that day.
    STORED_KEY(DayIndex, "dayIndex", int32_t, 0, WriteBack);
    STORED_KEY(TodayTimestamp, "todayTS", int32_t, 0, WriteBack);

    // One more today.
    void AddValue() const;
    // Without the latest day. Places that were never used have the configuration's default.
    std::vector<int32_t> GetValuesOnDays() const;
    Spread GetAverageAndStdDeviation() const;

protected:
    using StateComponent::StateComponent;

    virtual const ValuesPerDayTrackerConfig &Config() const = 0;
    // What the keys of the places begin with.
    virtual std::string ValuesDay() const = 0;
};

class WinsPerDay final : public ValuesPerDay {
public:
    WinsPerDay() : ValuesPerDay("winsPerDay") {}

private:
    const ValuesPerDayTrackerConfig &Config() const override;
    std::string ValuesDay() const override { return "winsDay"; }
};

// Counts into that, if it was enabled at the start, and sizes the goals of events by it.
class WinsPerDayTracker final : public Target {
public:
    WinsPerDayTracker();
    static void Describe(TypeDescription<WinsPerDayTracker> type);

    // The mean plus so many standard deviations.
    int32_t GetTargetWin(float zTableConstant) const;

private:
    void OnLevelWinEvent();

    const ValuesPerDayTrackerConfig &config;
    const WinsPerDay &data;
};

// By the calendar, for the segments: today and the days before it.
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
    // Without today, over the days on which the player has played.
    float GetAverageLast7Days() const { return DayCounts(dict).OfLastDays(maxDaysToKeep - 1).Average(); }
    void CleanupOldEntries() const;

private:
    void OnLevelLoadComplete() { AddCount(0); }
    void OnLevelPreWinEvent() { AddCount(1); }

    const int32_t maxDaysToKeep;
};

}
