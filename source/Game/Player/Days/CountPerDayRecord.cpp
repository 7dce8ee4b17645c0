/*
 * Keeps one number per day for a limited count of days, and pushes figures drawn from it to the
 * segments and analytics. The histories of coin spending, coin balance and interstitial adverts
 * build on this record and fill it from events. SetTodayCount is the central step: it stores the
 * number, then refreshes the readouts of previous days or of today, depending on what changed. A
 * day begun before the server's time was known is corrected once that time arrives.
 */
#include "Game/Player/Days/CountPerDayRecord.h"

#include "Game/Events/StoreEvents.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/Segmentation/StateSegmentationManager.h"
#include "Game/Player/User.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/Native/AdMediation.h"
#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/EventService.h"
#include "GameServices/Client.h"
#include "GameServices/analytics/Analytics.h"

namespace Tarrowby {

using namespace Norvex;
using DaySegments = StateSegmentationManager;

static void PushDayParameter(std::string_view name, const Value &value) {
    Services::Client()->Analytics().PushGlobalParameter(name, value);
}

CountPerDayRecord::CountPerDayRecord(std::string dictionaryKey, int32_t historyLimit)
    : StateComponent(std::move(dictionaryKey)), HistoryLimit(historyLimit) {
    Services::Event()->AddEventHandler<MatchGame::LevelLoadComplete>(this, &CountPerDayRecord::OnLevelLoadComplete);
    ServersTime::BecameKnown().Add(Delegate(this, &CountPerDayRecord::OnTimeKnown));
}

// Trims first, so that the initial readouts do not include days beyond the limit.
void CountPerDayRecord::Initialize() {
    Counts().KeepNewest(HistoryLimit);
    InitDataReadouts();
}

void CountPerDayRecord::SetTodayCount(int32_t count) {
    // Both values must be read before Set, which changes the count and makes today present.
    const int32_t before = TodayCount();
    const bool isNewDay = !Counts().Contains(TodayId());
    // Only a day that is created now is remembered. A day that already had an entry is not moved
    // later.
    if (isNewDay && !ServersTime::IsKnown())
        earlyDay = TodayId();
    Counts().Set(TodayId(), count);
    // KeepNewest has to stand first: behind isNewDay, the short circuit would skip the trimming on
    // each new day.
    if (Counts().KeepNewest(HistoryLimit) || isNewDay)
        UpdatePreviousDaysReadouts();
    if (count != before)
        UpdateTodayReadouts();
}

// Moves what was counted on a wrong day to today.
void CountPerDayRecord::OnTimeKnown(TimeSpan) {
    // Clears earlyDay while reading it, so the same count is not moved twice.
    const std::optional<int32_t> early = std::exchange(earlyDay, std::nullopt);
    if (!early || *early == TodayId())
        return;
    // If 4 were counted on day 200 and today turns out to be 201, day 200 is removed and the 4 are
    // handed to EnterToday.
    const int32_t counted = Counts()[*early];
    Counts().Remove(*early);
    EnterToday(counted);
}

// The limit applies to stored days, not calendar days: with gaps in between, 7 of them can span
// more than a week. If fewer are stored, total.days is lower than numDays.
DayCounts::Total CountPerDayRecord::GetDataFromPreviousDays(int32_t numDays) const {
    DayCounts::Total total;
    for (const int32_t day : Counts().Days()) {
        if (day != TodayId() && total.days < numDays) {
            total.days++;
            total.sum += Counts()[day];
        }
    }
    return total;
}

CoinSpendHistory::CoinSpendHistory() : CountPerDayRecord("coinSpendHistory", 30) {
    Services::Event()->AddEventHandler<CoinBalanceChanged>(this, &CoinSpendHistory::OnCoinBalanceChanged);
}

void CoinSpendHistory::OnCoinBalanceChanged(CoinBalanceChanged &event) {
    // Only a falling balance is spending: from 500 to 380 adds 120, while a rise is ignored.
    if (event.PreviousBalance > event.CurrentBalance)
        IncrementTodayCount(event.PreviousBalance - event.CurrentBalance);
}

void CoinSpendHistory::InitDataReadouts() { PushDayParameter("totalCoinSpentD7", D7Total()); }

void CoinSpendHistory::UpdatePreviousDaysReadouts() {
    DaySegments::Push(&DaySegments::TotalCoinsSpentD7);
    InitDataReadouts();
}

CoinBalanceHistory::CoinBalanceHistory() : CountPerDayRecord("coinBalanceHistory", 30) {
    Services::Event()->AddEventHandler<CoinBalanceChanged>(this, &CoinBalanceHistory::OnCoinBalanceChanged);
}

void CoinBalanceHistory::Initialize() {
    CountPerDayRecord::Initialize();
    // EnterToday needs the user's inventory, so it waits until AppInitialized no longer blocks.
    // This gives today an entry even if the balance does not change all day.
    Services::Blockade()->WhenNotBlocked(BlockadeType::AppInitialized, {this, [this] { EnterToday(0); }});
}

// The number passed in is ignored, because a balance is not a sum of events: today's value is what
// the player has now. Without a coin currency nothing is entered.
void CoinBalanceHistory::EnterToday(int32_t) {
    if (const ICurrency *coins = CoinInventory())
        SetTodayCount(coins->Quantity());
}

ICurrency *CoinBalanceHistory::CoinInventory() {
    return ServiceRef<User>()->GetComponent<Inventory>()->GetCurrency("Coins");
}

// Replaces today's number instead of adding to it, so the day ends up with its last balance.
void CoinBalanceHistory::OnCoinBalanceChanged(CoinBalanceChanged &event) { SetTodayCount(event.CurrentBalance); }

// Pushes today's balance too, since UpdateTodayReadouts does not follow when a new day's balance
// equals what TodayCount returned before.
void CoinBalanceHistory::UpdatePreviousDaysReadouts() {
    DaySegments::Push(&DaySegments::AverageCoinBalanceD7);
    PushDayParameter("coinBalanceToday", TodayCount());
}

void CoinBalanceHistory::UpdateTodayReadouts() {
    DaySegments::Push(&DaySegments::CoinBalanceToday);
    PushDayParameter("coinBalanceToday", TodayCount());
}

InterstitialAdWatchHistory::InterstitialAdWatchHistory() : CountPerDayRecord("interstitialAdHistory", 30) {
    Norvex::AdMediation::Current().OnInterstitialDisplayed.Add(
        Delegate(this, &InterstitialAdWatchHistory::OnInterstitialDisplayed));
}

// Pushes both figures at the start. Later, the average is pushed again when the stored days
// change, and today's number when the count changes.
void InterstitialAdWatchHistory::InitDataReadouts() {
    PushDayParameter("avgInterstitialAdsD7", D7Average());
    PushDayParameter("interstitialAdsViewsToday", TodayCount());
}

void InterstitialAdWatchHistory::UpdatePreviousDaysReadouts() {
    DaySegments::Push(&DaySegments::AverageD7InterstitialAdsViews, &DaySegments::AverageD7TotalAdsViews);
    PushDayParameter("avgInterstitialAdsD7", D7Average());
}

void InterstitialAdWatchHistory::UpdateTodayReadouts() {
    DaySegments::Push(&DaySegments::InterstitialAdsViewsToday, &DaySegments::TotalAdsViewsToday);
    PushDayParameter("interstitialAdsViewsToday", TodayCount());
}

}
