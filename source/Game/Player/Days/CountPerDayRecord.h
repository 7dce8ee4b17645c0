#pragma once

#include "Game/Player/Days/DayCounts.h"
#include "Game/Player/StateComponent.h"

#include "Foundation/Time.h"

// Histories with a number for each of the last days on which the player has played, for player segments and analytics.
namespace Tarrowby {

class ICurrency;
struct CoinBalanceChanged;

class CountPerDayRecord : public StateComponent {
public:
    // How many entries are kept, one for each day played.
    const int32_t HistoryLimit;

    void Initialize() override;
    void UpdateStateDictionary(const Dictionary &state) override { CountPerDayRecord::Initialize(); }

    static int32_t TodayId() { return DayCounts::Today(); }
    int32_t TodayCount() const { return Counts()[TodayId()]; }
    void SetTodayCount(int32_t count);
    void IncrementTodayCount(int32_t amount) { SetTodayCount(TodayCount() + amount); }

    // The total of the last numDays entries before today's, however old.
    DayCounts::Total GetDataFromPreviousDays(int32_t numDays) const;
    float GetDailyAverageCount(int32_t sampleSize) const { return GetDataFromPreviousDays(sampleSize).Average(); }
    int32_t GetSumFromPreviousDays(int32_t numDays) const { return GetDataFromPreviousDays(numDays).sum; }
    // The total of the last numDays calendar days before today.
    DayCounts::Total GetRollingDataFromPreviousDays(int32_t numDays) const { return Counts().OfLastDays(numDays); }
    int32_t GetRollingNumPreviousDaysWithData(int32_t sampleSize) const {
        return GetRollingDataFromPreviousDays(sampleSize).days;
    }

protected:
    CountPerDayRecord(std::string dictionaryKey, int32_t historyLimit);

    // Report the numbers to player segments and analytics: the first function at the start, the second when a day has
    // been added or removed, the third when today's number has changed.
    virtual void InitDataReadouts() {}
    virtual void UpdatePreviousDaysReadouts() {}
    virtual void UpdateTodayReadouts() {}
    // Makes today's entry even if nothing is counted.
    virtual void EnterToday(int32_t counted) { IncrementTodayCount(counted); }

private:
    DayCounts Counts() const { return DayCounts(dict); }
    void OnLevelLoadComplete() { EnterToday(0); }
    void OnTimeKnown(TimeSpan);

    // The day of an entry that was made by the device's clock, before the servers had told the time.
    std::optional<int32_t> earlyDay;
};

class CoinSpendHistory final : public CountPerDayRecord {
public:
    CoinSpendHistory();
    int32_t D7Total() const { return GetSumFromPreviousDays(7); }

private:
    void OnCoinBalanceChanged(CoinBalanceChanged &event);
    void InitDataReadouts() override;
    void UpdatePreviousDaysReadouts() override;
};

// The last balance of each day.
class CoinBalanceHistory final : public CountPerDayRecord {
public:
    CoinBalanceHistory();
    void Initialize() override;
    static ICurrency *CoinInventory();
    float D7Average() const { return GetDailyAverageCount(7); }

private:
    void OnCoinBalanceChanged(CoinBalanceChanged &event);
    void UpdatePreviousDaysReadouts() override;
    void UpdateTodayReadouts() override;
    void EnterToday(int32_t) override;
};

// The adverts that were shown between levels.
class InterstitialAdWatchHistory final : public CountPerDayRecord {
public:
    InterstitialAdWatchHistory();
    float D7Average() const { return GetDailyAverageCount(7); }
    void OnInterstitialDisplayed() { IncrementTodayCount(1); }

private:
    void InitDataReadouts() override;
    void UpdatePreviousDaysReadouts() override;
    void UpdateTodayReadouts() override;
};

}
