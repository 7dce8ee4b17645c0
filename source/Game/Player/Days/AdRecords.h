#pragma once

#include "Game/Player/Days/DayCounts.h"
#include "Game/Player/StateComponent.h"

namespace Tarrowby {

// The videos that the player has watched to their end, by day.
class AdsPerDayComponent final : public StateComponent {
public:
    struct DayInfo {
        int32_t day;
        int32_t count;
        bool isPresent;
    };

    explicit AdsPerDayComponent(int32_t maxDaysToKeep);
    void Initialize() override;
    void UpdateStateDictionary(const Dictionary &state) override { Initialize(); }

    static int32_t CurrentDayNumber() { return DayCounts::Today(); }
    Dictionary AdsDict() const { return GetSubDictionary("adViews", true); }
    bool Contains(int32_t day) const { return Counts().Contains(day); }
    int32_t GetCount(int32_t day) const { return Counts()[day]; }
    int32_t GetTodayAdCount() const { return GetCount(CurrentDayNumber()); }
    // The average of the days before today that have a count; -1 without any.
    float GetRolling7DayAverage() const { return Counts().OfLastDays(maxDaysToKeep - 1).Average(-1); }
    // Yesterday comes first, then the days before it.
    std::vector<DayInfo> GetLast7DaysInfo() const;

    void IncrementAdCount(int32_t day) const;
    // Called when a level was loaded on this day.
    void MarkDayAsActive(int32_t day) const { Set("lastActivity", day); }
    bool IsActivatedToday() const { return LastActivity() == CurrentDayNumber(); }
    // Removes the counts of the days between LastActivity and today, as no level was loaded on them. Of the others,
    // keeps the newest maxDaysToKeep.
    void CleanupOldEntries() const;
    void UpdateGlobalParameters() const;

private:
    STORED_GETTER(LastActivity, "lastActivity", int32_t, 0, LeaveMissing);
    DayCounts Counts() const { return DayCounts(AdsDict()); }
    void OnAdRewardedEvent() { IncrementAdCount(CurrentDayNumber()); }
    void OnLevelLoadComplete();

    const int32_t maxDaysToKeep;
};

// The adverts that are on the screen, by ad unit. One that is still here when the game starts was abandoned.
class AdTrackingState final : public Norvex::AbstractUntypedDictionaryWrapper {
public:
    struct AdData {
        StoredText AdType;
        StoredText AdNetwork;
        StoredText AdPlacement;
        StoredText AdCreativeId;
        // Who has supplied the advert to the network.
        StoredText AdDspName;
        int64_t LoadTimestamp = 0;
        // In Unix seconds.
        std::optional<int64_t> DisplayTimestamp;
        // The advert's step within a sequence of adverts, and the number of steps.
        int32_t SequenceStepIndex = -1;
        int32_t SequenceStepCount = 0;
        StoredText UniqueAdId;
    };

    explicit AdTrackingState(const Dictionary &stats) : AbstractUntypedDictionaryWrapper(stats, "adTracking") {}

    // Notes that the advert is displayed now, in place of the unit's last one.
    void RecordAdDisplay(std::string_view adUnit, const AdData &ad) const;
    std::optional<AdData> GetAdData(std::string_view adUnit) const;
    void Clear(std::string_view adUnit) const { dict.Remove(adUnit); }
    bool HasPendingAd() const { return !dict.IsEmpty(); }
    std::vector<std::string> GetAllPendingAdUnits() const { return StoredKeysOf(dict); }
    Dictionary GetAdUnitDict(std::string_view adUnit, bool createIfMissing) const {
        return GetSubDictionary(adUnit, createIfMissing);
    }
};

}
