/*
 * Runs the older daily wheel: it decides whether a spin is available, consumes it, draws the prize
 * and pays it out. A timebox event serves as the cooldown, so the free spin exists exactly while
 * that event is not active. Owned spins are a currency in the inventory, and the count of bought
 * spins lies in the player's DailySpinnerData. For each turn ConsumeSpin must come before
 * GrantReward, because it records whether the spin was free. Changes of the timer, the connection
 * or the server clock are passed on as DailySpinnerChanged.
 */
#include "Game/DailySpinner/DailySpinnerManager.h"

#include "Game/Accounts/CrossPlayManager.h"
#include "Game/Configuration/Constants/TimeboxNames.h"
#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/DailySpinner/SpinnerConditions.h"
#include "Game/Events/DailyEvents.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/Records/DailyRecords.h"
#include "Game/Player/User.h"
#include "Game/Store/IPurchaseService.h"

#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Rewards/IRewardService.h"
#include "Engine/Rewards/PaidOnce.h"
#include "Engine/Rewards/PayoutTable.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Connection/IConnectionService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "GameServices/Client.h"
#include "GameServices/servertime/ServerTime.h"
#include "Hostside/Device/Device.h"
#include "Hostside/Device/Platform.h"

namespace Tarrowby {

using namespace Norvex;

DailySpinnerManager::DailySpinnerManager() {
    const auto events = Services::Event();
    events->AddEventHandler<TimeboxEventStartedEvent>(this, &DailySpinnerManager::OnTimeboxStarted);
    events->AddEventHandler<TimeboxEventFinishedEvent>(this, &DailySpinnerManager::OnTimeboxFinished);
    events->AddEventHandler<ConnectionChanged>(this, &DailySpinnerManager::TellOfChange);
    Services::Client()->ServerTime().OnServerTimeSecurityChange.Add(Delegate(this, &DailySpinnerManager::TellOfChange));
    // With no cooldown running, the count of bought spins starts at 0, the same state that
    // OnTimeboxFinished leaves behind.
    if (!IsCoolingDown())
        SetExtraSpinsPurchased(0);
}

// Config and State look their object up at each call instead of keeping a pointer to it.
const DailySpinnerConfig &DailySpinnerManager::Config() const { return *Services::Config()->Get<DailySpinnerConfig>(); }
DailySpinnerData &DailySpinnerManager::State() const { return *ServiceRef<User>()->GetComponent<DailySpinnerData>(); }

void DailySpinnerManager::TellOfChange() { Services::Event()->Dispatch<DailySpinnerChanged>(); }

void DailySpinnerManager::OnTimeboxStarted(TimeboxEventStartedEvent &event) {
    if (event.Model->Id() == TimeboxEventType::DAILY_SPINNER_COOLDOWN)
        TellOfChange();
}

void DailySpinnerManager::OnTimeboxFinished(TimeboxEventFinishedEvent &event) {
    // Other features use timeboxes too, so both handlers must filter by id.
    if (event.Model->Id() != TimeboxEventType::DAILY_SPINNER_COOLDOWN)
        return;
    // The reset comes before the event, so that listeners asking for the store item or the
    // purchase limit already see the new count.
    SetExtraSpinsPurchased(0);
    TellOfChange();
}

// --- Whether the player can spin ---

// Whether the player still has to wait for the next free spin.
bool DailySpinnerManager::IsCoolingDown() const {
    return ServiceRef<ITimeboxService>()->GetEvent(TimeboxEventType::DAILY_SPINNER_COOLDOWN)->IsActive();
}

bool DailySpinnerManager::IsValid() const { return IsSpinnersClockGood() && IsSpinnerConnected(); }

bool DailySpinnerManager::SpinnerEnabled() const {
    return Config().Enabled && ServiceRef<User>()->Tutorials().HasCompleted(std::string(DAILY_SPINNER_TUTORIALNAME));
}

// All three conditions must hold: the feature is on and introduced, clock and connection are good,
// and at least one spin is left.
bool DailySpinnerManager::CanSpin() const { return SpinnerEnabled() && IsValid() && DailySpins() > 0; }

int32_t DailySpinnerManager::OwnedSpins() const {
    return ServiceRef<User>()->GetComponent<Inventory>()->GetCurrency(Store::Currencies::DAILY_SPINS)->Quantity();
}
int32_t DailySpinnerManager::FreeSpin() const { return IsCoolingDown() ? 0 : 1; }
// Two owned spins and no cooldown make 3; during the cooldown the same player has 2.
int32_t DailySpinnerManager::DailySpins() const { return OwnedSpins() + FreeSpin(); }

int32_t DailySpinnerManager::ExtraSpinsPurchased() const { return State().ExtraSpinsPurchased(); }
void DailySpinnerManager::SetExtraSpinsPurchased(int32_t count) { State().SetExtraSpinsPurchased(count); }

bool DailySpinnerManager::CanBuyExtraSpin() const {
    // In the editor neither the store items nor the purchase limit counts.
    return Platform::IsEditor || (!Config().StoreItemIds.empty() && ExtraSpinsPurchased() < Config().maxNumPurchases);
}

// Picks the offer for the next extra spin by how many were bought already. The result stays null
// if no ids are configured.
std::shared_ptr<SoftStoreItem> DailySpinnerManager::StoreItem() const {
    const std::vector<std::string> &ids = Config().StoreItemIds;
    std::shared_ptr<SoftStoreItem> item;
    if (!ids.empty()) {
        // With three ids, 0 purchases give index 0 and 5 purchases give index 2, the last. A
        // negative count is treated as 0.
        const size_t index = std::min(size_t(std::max(ExtraSpinsPurchased(), 0)), ids.size() - 1);
        ServiceRef<IStoreItemProvider>()->TryGetItem(ids[index], item);
    }
    return item;
}

void DailySpinnerManager::OpenOddsDisclosure() {
    if (const auto &address = Config().oddsDisclosureURL; address && !address->empty())
        Device::OpenAddress(*address);
}

// --- A spin ---

void DailySpinnerManager::ConsumeSpin() {
    const ServiceRef<User> user;
    // The free spin goes first: an owned one is taken only while the cooldown runs and the player
    // has one. The flag is kept for GrantReward, since by then the timer has been started anew and
    // IsCoolingDown would give another answer.
    isFree = !IsCoolingDown() || OwnedSpins() <= 0;
    if (!isFree) {
        user->GetComponent<Inventory>()->GetCurrency(Store::Currencies::DAILY_SPINS)->Consume(1);
    } else {
        // The old event is removed before a new one with the same id is added.
        StopTimer();
        StartTimer();
    }
    Services::Event()->Dispatch<DailySpinnerConsumeSpin>();
    ServiceRef<CrossPlayManager>()->SpinDailySpinner();
    // Applied last, so that the consumed spin and the new counts are saved in one go.
    user->ApplyChanges();
}

void DailySpinnerManager::StartTimer() {
    constexpr int64_t secondsOfDay = 86400;
    const DailySpinnerConfig &config = Config();
    TimeboxEventConfig timer;
    timer.Id = TimeboxEventType::DAILY_SPINNER_COOLDOWN;
    timer.Duration = config.cooldownTime;
    // The cooldown ends after cooldownTime or at the daily reset, whichever comes first. A
    // negative offset leaves the reset out.
    if (config.dailyCooldownResetOffsetSec >= 0) {
        const int64_t sinceMidnight = DateTimeUtil::GetUnixTime() % secondsOfDay;
        // Adding a day before the modulo keeps the result from going negative. With an offset of
        // 3600, a spin 7200 seconds after midnight gives (86400 + 3600 - 7200) % 86400 = 82800
        // seconds; one at 1800 gives 1800. Midnight is that of Unix time, so UTC.
        const int64_t untilReset = (secondsOfDay + config.dailyCooldownResetOffsetSec - sinceMidnight) % secondsOfDay;
        timer.Duration = std::min(timer.Duration, untilReset);
    }
    ServiceRef<ITimeboxService>()->AddEvent(timer);
}

// Ends the timer, but keeps the number of spins that were bought today, which the timer's end resets.
void DailySpinnerManager::StopTimer() {
    // Must be read before RemoveEvent, as OnTimeboxFinished sets the count to 0; it is written
    // back afterwards.
    const int32_t purchased = ExtraSpinsPurchased();
    ServiceRef<ITimeboxService>()->RemoveEvent(TimeboxEventType::DAILY_SPINNER_COOLDOWN);
    SetExtraSpinsPurchased(purchased);
}

WeightedPayoutTable *DailySpinnerManager::PayoutTable() const {
    const auto &id = Config().payoutTableId;
    // Null if no id is configured or if the reward found there is not a weighted table;
    // GrantReward then grants nothing.
    return id ? dynamic_cast<WeightedPayoutTable *>(ServiceRef<IRewardService>()->GetReward(*id)) : nullptr;
}

// Draws from the table and pays the prize at once. If fallbackMap has a replacement for the drawn
// key, the replacement is paid, but the drawn reward is still what the caller gets back. An empty
// result means that nothing was drawn or paid.
std::optional<RewardModel> DailySpinnerManager::GrantReward(const FallbackMap &fallbackMap) {
    const WeightedPayoutTable *table = PayoutTable();
    if (!table)
        return std::nullopt;
    WeightedPayoutTable::Candidates candidates = table->AllCandidates();
    const RewardModel *next = table->GetNextPayout(candidates);
    if (!next)
        return std::nullopt;
    // A copy, because granted may refer to it and it is also the return value.
    const RewardModel drawn = *next;
    const auto fallback = fallbackMap.find(drawn.Key);
    const RewardModel &granted = fallback != fallbackMap.end() && fallback->second ? *fallback->second : drawn;
    SourceData().Reset(false);
    // The key of a free spin holds the number of the day since 1970, so it is the same for all
    // free spins of one UTC day: 1700000000 / 86400 gives 19675.
    PaidOnce::Pay(PaidOnce::TREAT, isFree ? Format("older wheel/{0}", DateTimeUtil::GetUnixTime() / 86400) : "",
                  [&] { ServiceRef<IRewardService>()->Apply(granted.Key, granted.Quantity, this); });
    ServiceRef<User>()->ApplyChanges();
    return drawn;
}

void DailySpinnerManager::ShowRewardPopup(const Action &onComplete) {
    const ServiceRef<IRewardFlowManager> flow;
    // Only rewards that have this manager as their source are looked at and shown.
    if (flow->HasRewards({this}))
        flow->ShowPopup({this}, {.onComplete = onComplete});
}

void DailySpinnerManager::Describe(TypeDescription<DailySpinnerManager> type) {
    type.Interface<IDailySpinnerManager>().Interface<IRewardSource>();
}
void DailySpinnerManagerInstaller::Describe(TypeDescription<DailySpinnerManagerInstaller> type) {
    type.Base<AbstractServiceInstaller<IDailySpinnerManager, DailySpinnerManager>>();
}
DESCRIBED_TYPE(DailySpinnerManager, "Tarrowby.DailySpinnerManager")
DESCRIBED_TYPE(DailySpinnerManagerInstaller, "Tarrowby.DailySpinnerManagerInstaller")

}
