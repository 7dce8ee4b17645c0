#include "Game/Daily/DailyRewardService.h"

#include "Game/Accounts/ICrossPlayManager.h"
#include "Game/Accounts/ServerTimeService.h"
#include "Game/Configuration/Constants/BoosterNames.h"
#include "Game/Configuration/Constants/Currencies.h"
#include "Game/Configuration/Constants/ProductIds.h"
#include "Game/Configuration/Constants/StoreConstants.h"
#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/Events/QuestTrackingEvents.h"
#include "Game/Events/StoreEvents.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/Records/DailyRecords.h"
#include "Game/Player/User.h"
#include "Game/Store/IPurchaseService.h"

#include "Engine/LiveEvents/ITimeboxService.h"
#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Rewards/IRewardService.h"
#include "Engine/Rewards/PaidOnce.h"
#include "Engine/Services/Configuration/ConfigChangeEvent.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "GameServices/configuration/ConfigChangedArgs.h"

namespace Tarrowby {

using namespace Norvex;

// --- Buying a streak back ---

DailyRewardCoinPurchasable::DailyRewardCoinPurchasable(int32_t continueStreakCost)
    : continueStreakCost(continueStreakCost) {
    HideRewardFlow = true;
}

std::string DailyRewardCoinPurchasable::StoreItemId() const {
    return std::string(WendalStore::WendalSku::DAILYREWARDKEEPSTREAKITEM);
}

void DailyRewardCoinPurchasable::SetItem(std::shared_ptr<IPurchasableItem> newItem) {
    if (auto *item = dynamic_cast<SoftStoreItem *>(newItem.get()))
        item->Cost = continueStreakCost;
    IWendalPurchaseContextWithItem::SetItem(std::move(newItem));
}

// --- Reward sequence ---

static void ReportSequence(std::string_view message, CallSite site = std::source_location::current()) {
    Services::GetLogger<DailyRewardService>().Error({message, site});
}

static void Note(std::string_view message, CallSite site = std::source_location::current()) {
    Services::GetLogger<DailyRewardService>().Info({message, site});
}

DailyRewardService::DailyRewardService() {
    SetUpSequence();
    keepStreakPurchasable.UpdateContinueStreakCost(KeepStreakCost());
    Services::Event()->AddEventHandler<ConfigChangeEvent>(this, &DailyRewardService::OnConfigChange);
    ServiceRef<ServerTimeService>()->ServerTimeServiceUpdated.Add(Delegate(this, &DailyRewardService::OnServerTime));
    OnServerTime();
}

const DailyRewardConfig &DailyRewardService::Config() { return *Services::Config()->Get<DailyRewardConfig>(); }

void DailyRewardService::SetUpSequence() {
    const DailyRewardConfig &config = Config();
    if (!config.DailyRewardSequence)
        return ReportSequence("DailyRewardSequence is null. Please check the Tavro config \"dailyRewardSequence\" "
                              "field.");
    const int32_t length = config.DailyRewardSequence->SequenceLength();
    if (length < daysInWeek)
        return ReportSequence(Format("DailyRewardSequence has less than 7 rewards. Please check the Tavro config "
                                     "\"dailyRewardSequence\" field. SequenceLength: {0}",
                                     length));
    currentDailyRewardSequence = config.DailyRewardSequence->DailyRewardInfo;
    if (const int32_t extra = length % daysInWeek; extra > 0) {
        ReportSequence(Format("Daily reward sequence have non matching days for full weeks (i.e. not 7, 14, 21). "
                              "Please check the Tavro config. SequenceLength:{0} ExtraDaysBeingCut:{1}",
                              length, extra));
        currentDailyRewardSequence.erase(currentDailyRewardSequence.end() - extra, currentDailyRewardSequence.end());
    }
    for (const DailyDoubleRewardInfo &offer : config.DailyDoubleRewardList)
        dailyDoubleDefaultQuantityValues.push_back(offer.Rewards.empty() ? 0 : offer.Rewards.front().Quantity);
}

const DailyRewardRewardInfo &DailyRewardService::GetRewardInfo(int32_t sequenceIndex) const {
    return currentDailyRewardSequence.at(size_t(sequenceIndex) % currentDailyRewardSequence.size());
}

int32_t DailyRewardService::GetLastCollectedRewardSequenceIndex() const {
    const auto length = int64_t(currentDailyRewardSequence.size());
    return Streak() < 1 || length == 0 ? 0 : int32_t((Streak() - 1) % length);
}

int32_t DailyRewardService::GetCurrentRewardSequenceIndex() const {
    if (Streak() < 1 || currentDailyRewardSequence.empty())
        return 0;
    const int32_t next = GetLastCollectedRewardSequenceIndex() + (DidRewardForCurrentPeriod() ? 0 : 1);
    return next % int32_t(currentDailyRewardSequence.size());
}

// --- The time of the reset ---

void DailyRewardService::OnServerTime() {
    if (!isTimingFresh && time.IsTimeValid())
        RefreshDailyRewardTimingDetails();
    isTimingFresh = isTimingFresh || time.IsTimeValid();
}

void DailyRewardService::OnConfigChange(const ConfigChangeEvent &event) {
    const auto concernsThis = [](const std::string &path) { return path.substr(0, path.find('.')) == "dailyReward"; };
    // Does nothing until the backend's time is known, as OnServerTime refreshes the timing then.
    if (isTimingFresh && event.ConfigChangedArgs &&
        std::ranges::any_of(event.ConfigChangedArgs->KeysModified, concernsThis))
        RefreshDailyRewardTimingDetails();
}

void DailyRewardService::RefreshDailyRewardTimingDetails() const {
    const BiscaneCalendarUserData &calendar = Calendar();
    const int32_t reset = time.GetCurrentConfigResetTimeOfDayUtcSeconds();
    const int32_t shift = reset - calendar.ResetTimeOfDayUtcSeconds();
    const int64_t next = calendar.NextClaimAvailableTimeUtcSeconds();
    if (next >= 1 && shift == 0)
        return;
    if (next < 1)
        calendar.SetNextClaimAvailableTimeUtcSeconds(time.TomorrowBaseTimeInSeconds());
    else
        calendar.SetNextClaimAvailableTimeUtcSeconds(next + shift + (shift < 0 ? time.secondsPerDay : 0));
    calendar.SetResetTimeOfDayUtcSeconds(reset);
    ServiceRef<User>()->ApplyChanges();
}

// --- Streak ---

const BiscaneCalendarUserData &DailyRewardService::Calendar() {
    return *ServiceRef<User>()->GetComponent<BiscaneCalendarUserData>();
}

int64_t DailyRewardService::Streak() const { return Calendar().ConsecutiveRewardCount(); }

int64_t DailyRewardService::LastRewardTimestamp() const { return Calendar().LastRewardTimestamp(); }

bool DailyRewardService::HasFreeContinue() const { return Calendar().HasFreeContinue(); }

int64_t DailyRewardService::NextClaimAvailableTimeUtcSeconds() const {
    return Calendar().NextClaimAvailableTimeUtcSeconds();
}

bool DailyRewardService::IsEnabledForUser() const {
    const DailyRewardConfig &config = Config();
    return config.Enabled && ServiceRef<User>()->UnlockedLevel() >= config.MinimumLevel &&
           !currentDailyRewardSequence.empty();
}

int64_t DailyRewardService::TimeLeftToClaimInSeconds() const {
    return std::max<int64_t>(0, NextClaimAvailableTimeUtcSeconds() - TimeNowInSeconds());
}

bool DailyRewardService::HasMissedADay() const {
    return Streak() > 0 && TimeNowInSeconds() >= NextClaimAvailableTimeUtcSeconds() + time.secondsPerDay &&
           !HasFreeContinue();
}

bool DailyRewardService::CanClaimReward() const {
    return HasFreeContinue() || (IsRewardCooldownComplete() && !HasMissedADay());
}

bool DailyRewardService::IsWaitingForNextReward() const {
    return Streak() > 0 && !IsRewardCooldownComplete() && !HasMissedADay();
}

bool DailyRewardService::DidRewardForCurrentPeriod() const {
    return Streak() >= 1 && LastRewardTimestamp() >= 1 && !IsRewardCooldownComplete();
}

bool DailyRewardService::EnableKeepStreakAliveOption() const {
    return Streak() >= 1 && Streak() >= Config().MinimumStreakForKeepStreakAlive;
}

int32_t DailyRewardService::KeepStreakCost() const {
    return currentDailyRewardSequence.empty() ? 0 : GetRewardInfo(GetCurrentRewardSequenceIndex()).ContinueStreakCost;
}

// --- The daily double ---

std::shared_ptr<ITimeboxEventModel> DailyRewardService::GetDailyDoubleTimebox() const {
    return ServiceRef<ITimeboxService>()->GetEvent(UnlimitedRewardsType::DAILY_DOUBLE);
}

bool DailyRewardService::IsDailyDoubleRunning() const { return GetDailyDoubleTimebox()->IsActive(); }

int32_t DailyRewardService::GetDailyDoubleEndDayIndex() const {
    const std::shared_ptr<ITimeboxEventModel> timebox = GetDailyDoubleTimebox();
    return timebox->IsActive() ? int32_t(Streak() + timebox->TimeLeft() / time.secondsPerDay) : 1;
}

// --- What the player can do ---

void DailyRewardService::ClaimReward() {
    if (!time.IsTimeValid())
        return Note("Not possible to claim reward, because the time is not valid.");
    if (!CanClaimReward())
        return Note("Trying to claim twice the same day.");
    if (currentDailyRewardSequence.empty())
        return;

    // The claim is recorded before the reward is paid, so that an error while paying can't bring the reward twice.
    const int32_t claimedIndex = GetCurrentRewardSequenceIndex();
    const BiscaneCalendarUserData &calendar = Calendar();
    calendar.SetHasFreeContinue(false);
    calendar.SetConsecutiveRewardCount(Streak() + 1);
    calendar.SetLastRewardTimestamp(time.TimeNowInSeconds());
    calendar.SetNextClaimAvailableTimeUtcSeconds(time.TomorrowBaseTimeInSeconds());
    calendar.SetResetTimeOfDayUtcSeconds(time.GetCurrentConfigResetTimeOfDayUtcSeconds());
    calendar.SetLastReward(DateTimeUtil::GetUnixTime());
    calendar.SetHasFreeContinueBiscaneBiscaneCalendar(true);
    // Earlier rewards from this source must not appear again in the popup of a chest.
    ServiceRef<IRewardFlowManager>()->RemoveRewards(rewardSource);
    PaidOnce::Pay(PaidOnce::TREAT, ToText(time.TomorrowBaseTimeInSeconds()), [&] { Grant(claimedIndex); });

    QuestUpdateEvent update;
    update.EventId = "dailyReward";
    update.CompletionRate = CurrentStreak();
    Services::Event()->Dispatch(update);
    RaiseRewardClaimed();
    ServiceRef<User>()->ApplyChanges();
    if (const ServiceRef<ICrossPlayManager> platform; platform && IsEndOfWeek(claimedIndex))
        platform->GetLastDailyRewardOfTheWeek();
}

void DailyRewardService::Grant(int32_t sequenceIndex) {
    RewardModels rewards;
    for (const RewardInfoData &reward : GetRewardInfo(sequenceIndex).Rewards())
        rewards.emplace_back(reward.Type(), reward.Amount() * (IsDailyDoubleRunning() ? 2 : 1), reward.Data);
    ServiceRef<IRewardService>()->ApplyAll(rewards, &rewardSource);
}

void DailyRewardService::EndStreak() {
    const BiscaneCalendarUserData &calendar = Calendar();
    calendar.SetConsecutiveRewardCount(0);
    calendar.SetLastRewardTimestamp(0);
    calendar.SetHasFreeContinue(false);
    ServiceRef<User>()->ApplyChanges();
}

void DailyRewardService::BuyBackStreak() {
    // Ignores a second tap, for which the player would pay without getting anything.
    if (!HasMissedADay())
        return;
    const int32_t cost = KeepStreakCost();
    if (ServiceRef<User>()->GetComponent<Inventory>()->GetCurrency(Store::Currencies::COINS)->Quantity() < cost) {
        RequestStoreOpen request;
        request.Type = "main_store";
        request.EntryPoint = Store::StoreEntryPoints::COINS;
        request.TargetReward = std::make_shared<RewardModel>(std::string(Store::Currencies::COINS), cost);
        return Services::Event()->Dispatch(request);
    }
    keepStreakPurchasable.UpdateContinueStreakCost(cost);
    ServiceRef<IPurchaseService>()->Purchase(keepStreakPurchasable);
}

void DailyRewardService::ContinueStreak() {
    static constexpr int64_t fourHours = 4 * 3600;
    const BiscaneCalendarUserData &calendar = Calendar();
    calendar.SetHasFreeContinue(true);
    calendar.SetLastRewardTimestamp(time.YesterdayBaseTimeInSeconds() + fourHours);
    RaiseStreakContinued();
    ServiceRef<User>()->ApplyChanges();
}

void DailyRewardService::Describe(TypeDescription<DailyRewardService> type) {
    type.Interface<IDailyRewardService>().Constructor<>();
}
void DailyRewardInstaller::Describe(TypeDescription<DailyRewardInstaller> type) {
    type.Base<AbstractServiceInstaller>();
}
DESCRIBED_TYPE(DailyRewardService, "Tarrowby.DailyRewardService")
DESCRIBED_TYPE(DailyRewardInstaller, "Tarrowby.DailyRewardInstaller")

}
