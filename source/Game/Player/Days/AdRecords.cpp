/*
 * Counts rewarded adverts by day and notes which advert each ad unit is displaying. Rewarded-ad
 * events raise today's count, which then goes out to the segments and the global analytics
 * parameters. Level loads mark the day as active, and the cleanup uses that mark to decide which
 * counts may stay. The display records are separate from the counts: they are written when an
 * advert appears and can be read back until they are cleared.
 */
#include "Game/Player/Days/AdRecords.h"

#include "Game/Events/AdEvents.h"
#include "Game/Player/Segmentation/StateSegmentationManager.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/Services/EventService.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/LastHeardTime.h"
#include "GameServices/Client.h"
#include "GameServices/analytics/Analytics.h"

namespace Tarrowby {

using namespace Norvex;

AdsPerDayComponent::AdsPerDayComponent(int32_t maxDaysToKeep)
    : StateComponent("adsPerDay"), maxDaysToKeep(maxDaysToKeep) {
    Services::Event()->AddEventHandler<AdRewardedEvent>(this, &AdsPerDayComponent::OnAdRewardedEvent);
    Services::Event()->AddEventHandler<MatchGame::LevelLoadComplete>(this, &AdsPerDayComponent::OnLevelLoadComplete);
}

// UpdateStateDictionary calls this too, so it may run more than once. The cleanup comes first so
// that the averages pushed afterwards leave out the removed days.
void AdsPerDayComponent::Initialize() {
    CleanupOldEntries();
    UpdateGlobalParameters();
}

std::vector<AdsPerDayComponent::DayInfo> AdsPerDayComponent::GetLast7DaysInfo() const {
    std::vector<DayInfo> days;
    // On day 100 this lists the days 99 down to 93. Days without a count are listed too, with
    // isPresent false.
    for (int32_t day = CurrentDayNumber() - 1; days.size() < 7; day--)
        days.push_back({day, GetCount(day), Contains(day)});
    return days;
}

void AdsPerDayComponent::IncrementAdCount(int32_t day) const {
    Counts().Set(day, GetCount(day) + 1);
    using Segments = StateSegmentationManager;
    // The two total segments are also pushed by InterstitialAdWatchHistory.
    Segments::Push(&Segments::AverageD7AdsViews, &Segments::AverageD7RewardedAdsViews, &Segments::RewardedAdsViewsToday,
                   &Segments::AverageD7TotalAdsViews, &Segments::TotalAdsViewsToday);
    UpdateGlobalParameters();
}

void AdsPerDayComponent::OnLevelLoadComplete() {
    MarkDayAsActive(CurrentDayNumber());
    CleanupOldEntries();
}

void AdsPerDayComponent::CleanupOldEntries() const {
    const DayCounts counts = Counts();
    for (const int32_t day : counts.Days()) {
        // With the last activity on day 100 and today being 104, the counts of 101 to 103 go,
        // while those of 100 and 104 stay.
        if (day > LastActivity() && day < LastHeardTime::Day())
            counts.Remove(day);
    }
    counts.KeepNewest(maxDaysToKeep);
}

// The averages are -1 as long as no earlier day has a count, so a reader of these parameters must
// not take them for a number of adverts.
void AdsPerDayComponent::UpdateGlobalParameters() const {
    Services::Client()->Analytics().PushGlobalParameter({{"avgAdsD7", GetRolling7DayAverage()},
                                                         {"avgRewardedAdsD7", GetRolling7DayAverage()},
                                                         {"rewardedAdsViewsToday", GetTodayAdCount()}});
}

// Writing and reading both walk this table, so a text field added here is stored and restored
// under the same key.
static constexpr std::pair<std::string_view, StoredText AdTrackingState::AdData::*> textsOfAnAd[] = {
    {"adType", &AdTrackingState::AdData::AdType},           {"adNetwork", &AdTrackingState::AdData::AdNetwork},
    {"adPlacement", &AdTrackingState::AdData::AdPlacement}, {"adCreativeId", &AdTrackingState::AdData::AdCreativeId},
    {"adDspName", &AdTrackingState::AdData::AdDspName},     {"uniqueAdId", &AdTrackingState::AdData::UniqueAdId}};

void AdTrackingState::RecordAdDisplay(std::string_view adUnit, const AdData &ad) const {
    const Dictionary stored = GetAdUnitDict(adUnit, true);
    for (const auto &[key, text] : textsOfAnAd)
        WriteStored<StoredText>(stored, key, ad.*text);
    stored.Set("loadTimestamp", ad.LoadTimestamp);
    // The time is taken from the clock now; ad.DisplayTimestamp is ignored.
    stored.Set("displayTimestamp", DateTimeUtil::GetUnixTime());
    stored.Set("sequenceStepIndex", ad.SequenceStepIndex);
    stored.Set("sequenceStepCount", ad.SequenceStepCount);
}

std::optional<AdTrackingState::AdData> AdTrackingState::GetAdData(std::string_view adUnit) const {
    // Must not create the dictionary: HasPendingAd would then report an advert just because
    // somebody asked for one.
    const Dictionary stored = GetAdUnitDict(adUnit, false);
    if (!stored)
        return std::nullopt;
    AdData ad;
    // Passes the field's present value as the default, so a missing key keeps what AdData starts
    // with, such as -1 for SequenceStepIndex.
    const auto read = [&]<typename T>(std::string_view key, T &field) {
        field = ReadStored<T>(stored, key, field, IfMissing::LeaveMissing);
    };
    for (const auto &[key, text] : textsOfAnAd)
        read(key, ad.*text);
    read("loadTimestamp", ad.LoadTimestamp);
    // emplace() supplies a 0 to read into. If no time is stored it stays 0, and the check below
    // turns it back into an empty optional.
    read("displayTimestamp", ad.DisplayTimestamp.emplace());
    read("sequenceStepIndex", ad.SequenceStepIndex);
    read("sequenceStepCount", ad.SequenceStepCount);
    if (*ad.DisplayTimestamp <= 0)
        ad.DisplayTimestamp.reset();
    return ad;
}

}
