/*
 * Runs the newer daily wheel, whose spins are free, paid with coins or earned by watching an
 * advert. A spin draws its prize at once and stores it as text in the player's DailySpinnerV2Data;
 * GrantSavedReward pays it later, or at the next start if the program ended in between. Spin and
 * TryRespin both go through Draw, so saving and statistics are the same for each kind of spin. The
 * free spin depends on the time of the last one plus the configured cooldown, not on a timebox.
 */
#include "Game/DailySpinner/DailySpinnerV2Manager.h"

#include "Game/Accounts/CrossPlayManager.h"
#include "Game/Adverts/IVideoAdService.h"
#include "Game/Daily/DailyRewardConfig.h"
#include "Game/DailySpinner/SpinnerConditions.h"
#include "Game/Events/DailyEvents.h"
#include "Game/Events/EconomyEvents.h"
#include "Game/Events/TaskEvents.h"
#include "Game/Events/TrackedEvents.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/Records/DailyRecords.h"
#include "Game/Player/User.h"
#include "Game/Rewards/RewardKeys.h"
#include "Game/Rewards/UnseenRewards.h"

#include "Engine/Assets/FeatureService.h"
#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Rewards/IRewardService.h"
#include "Engine/Rewards/PaidOnce.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Connection/IConnectionService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Launch/RootProjectContext.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Describe.h"
#include "Foundation/Json.h"
#include "Foundation/Text.h"
#include "GameServices/Client.h"
#include "GameServices/servertime/ServerTime.h"
#include "Hostside/Device/Device.h"

namespace Tarrowby {

using namespace Norvex;

// Shared by the reward source and by Draw, so that a prize is generated and booked under the same
// context.
static const std::string spinnerContext(FallbackRewardContexts::DAILY_SPINNER);

DailySpinnerV2Manager::RewardContext::RewardContext(bool fallback) : isFallback(fallback) {
    SourceData().context = spinnerContext;
}

DailySpinnerV2Manager::DailySpinnerV2Manager(Config &config) : payoutTable(config.basePayoutTable) {
    Services::Event()->AddEventHandler<ConnectionChanged>(this, &DailySpinnerV2Manager::TellOfChange);
    Services::Client()->ServerTime().OnServerTimeSecurityChange.Add(
        Delegate(this, &DailySpinnerV2Manager::TellOfChange));
    // Saved prizes wait for this signal instead of being granted in the constructor.
    RootProjectContext::OnAppInitialized().Add(Delegate(this, &DailySpinnerV2Manager::OnAppInitialized));
    // Enabled asks for this feature to be ready, so its loading is started here.
    if (const ServiceRef<FeatureService> features; features)
        features->LoadBundleOnlyFeature(std::string(FEATURE_NAME));
}

// Grants what was won before the program ended. The player sees it together with all other rewards that an earlier run
// has left.
void DailySpinnerV2Manager::OnAppInitialized() try {
    // The source is null if nothing was saved. Otherwise the rewards booked under it are marked as
    // owed to the player's eyes.
    if (const auto source = GrantSavedReward(true))
        for (const auto &reward : ServiceRef<IRewardFlowManager>()->GetRewards({source.get()}))
            UnseenRewards::SetOwed(*reward);
} catch (...) {
    // A failure here is logged and does not stop the start of the program.
    CaughtExceptionLogger::Error<DailySpinnerV2Manager>();
}

const DailySpinnerV2Config &DailySpinnerV2Manager::SpinnerConfig() const {
    return *Services::Config()->Get<DailySpinnerV2Config>();
}
const Tarrowby::DailyRewardConfig &DailySpinnerV2Manager::DailyRewardConfig() const {
    return *Services::Config()->Get<Tarrowby::DailyRewardConfig>();
}
DailySpinnerV2Data &DailySpinnerV2Manager::State() const {
    return *ServiceRef<User>()->GetComponent<DailySpinnerV2Data>();
}
void DailySpinnerV2Manager::TellOfChange() const { Services::Event()->Dispatch<DailySpinnerV2Changed>(); }

// --- Whether the player can use the wheel ---

bool DailySpinnerV2Manager::ConfigEnabled() const { return SpinnerConfig().Enabled; }
int32_t DailySpinnerV2Manager::UnlockLevel() const { return SpinnerConfig().UnlockLevel; }

bool DailySpinnerV2Manager::FTUECompleted() const {
    return ServiceRef<User>()->Tutorials().HasCompleted(std::string(DAILY_SPINNER_V2_TUTORIAL_NAME));
}

void DailySpinnerV2Manager::SetFTUECompleted(bool completed) {
    const ServiceRef<User> user;
    user->Tutorials().SetCompleted(DAILY_SPINNER_V2_TUTORIAL_NAME, completed);
    user->ApplyChanges();
    // Completing the introduction can turn Enabled from false to true, so listeners are told,
    // after the change has been applied.
    if (completed)
        TellOfChange();
}

bool DailySpinnerV2Manager::CanShowFTUE() const {
    // Unlike Enabled, this asks for neither connection nor clock. The level counts only here: once
    // the introduction is completed, Enabled does not look at it.
    return ConfigEnabled() && !FTUECompleted() && ServiceRef<User>()->UnlockedLevel() >= UnlockLevel();
}

// The result says whether the wheel may be used; isClockIssue tells the caller whether to blame
// the clock. A bad clock while offline gives false for both.
bool DailySpinnerV2Manager::IsValid(bool &isClockIssue) const {
    const bool isClockGood = IsSpinnersClockGood();
    // Without a connection nobody can judge the clock.
    isClockIssue = !isClockGood && ServiceRef<IConnectionService>()->Connected();
    return isClockGood && IsSpinnerConnected();
}

bool DailySpinnerV2Manager::Enabled() const {
    // Needed only as an argument; the reason does not matter here.
    bool isClockIssue = false;
    return ConfigEnabled() && FTUECompleted() && IsValid(isClockIssue) &&
           ServiceRef<FeatureService>()->IsBundleOnlyFeatureReady(std::string(FEATURE_NAME), true);
}

int64_t DailySpinnerV2Manager::SecondsUntilNextFreeSpin() const {
    const int64_t next = State().LastFreeSpinTimestampS() + SpinnerConfig().CooldownTimeSeconds;
    // With a last spin at 1000000 and a cooldown of 86400, the next is due at 1086400: at 1080000
    // this gives 6400, and from 1086400 on 0.
    return std::max<int64_t>(0, next - DateTimeUtil::GetUnixTime());
}

bool DailySpinnerV2Manager::MapHudTimerEnabled() const {
    const int64_t threshold = SpinnerConfig().TimerPipTimeLeftThresholdSeconds;
    // A threshold of 3600 shows the timer during the last hour, 0 only once the free spin is due,
    // and -1 at any time.
    return threshold < 0 || threshold >= SecondsUntilNextFreeSpin();
}

bool DailySpinnerV2Manager::UseOddsDisclosureLink() const {
    // The disclosure inside the game takes precedence, and without an address there is no link to
    // offer.
    return !SpinnerConfig().UseInGameOddsDisclosure && !SpinnerConfig().OddsDisclosureURL.empty();
}

void DailySpinnerV2Manager::OpenOddsDisclosureURL() const {
    if (const std::string &address = SpinnerConfig().OddsDisclosureURL; !address.empty())
        Device::OpenAddress(address);
}

// --- Spins ---

SimpleWeightedPayoutTable &DailySpinnerV2Manager::PayoutTable() {
    // Filled anew at each call, so a changed configuration takes effect with the next draw.
    // Callers share the one table and should not keep its entries beyond the next call.
    payoutTable.FromObject(SpinnerConfig().PayoutConfig);
    return payoutTable;
}

int32_t DailySpinnerV2Manager::SpinCostCoins() const { return SpinnerConfig().SpinCostCoins; }

static ICurrency &PlayersCoinPurse() {
    return *ServiceRef<User>()->GetComponent<Inventory>()->GetCurrency(Store::Currencies::COINS);
}

bool DailySpinnerV2Manager::CanAffordSpin(int32_t &coinsNeeded) const {
    // At a cost of 15, a purse of 10 gives 5 and false; a purse of 40 gives 0 and true.
    coinsNeeded = std::max(0, SpinCostCoins() - PlayersCoinPurse().Quantity());
    return coinsNeeded == 0;
}

// Errors in listeners and statistics are logged: they must not keep the player from his prize.
template <typename Report>
static void ReportSpin(const Report &report) {
    try {
        report();
    } catch (...) {
        CaughtExceptionLogger::Error<DailySpinnerV2Manager>();
    }
}

// Starts a new round and returns the slot on which the wheel must stop. Neither the cooldown nor
// the purse is checked here, so the caller must have asked FreeSpinAvailable or CanAffordSpin
// before.
int32_t DailySpinnerV2Manager::Spin(bool isFreeSpin, Reward &reward) {
    DailySpinnerV2Data &state = State();
    // GrantSavedReward takes a count above 0 as a sign of an advert spin, so each round must start
    // from 0.
    state.SetRespinCount(0);
    // Raised before any tracking, because the start event and the updates of a round are linked by
    // this number. Advert spins keep it.
    state.SetSpinID(state.SpinID() + 1);
    if (isFreeSpin) {
        // Set before listeners are told, so they already see the cooldown running.
        state.SetLastFreeSpinTimestampS(DateTimeUtil::GetUnixTime());
        ReportSpin([this] { TellOfChange(); });
    } else {
        // Not wrapped in ReportSpin: if taking the coins throws, the spin ends here without a
        // draw.
        Pay();
    }
    const std::string_view spinType = isFreeSpin ? "free" : "coin";
    ReportSpin([&] { TrackStart(spinType); });
    return Draw(spinType, reward);
}

void DailySpinnerV2Manager::Pay() const {
    // Read once, so that the amount taken and the amount reported agree.
    const int32_t cost = SpinCostCoins();
    PlayersCoinPurse().Consume(cost);
    TBGameItemBuyEvent bought;
    bought.Source = RewardContext::id;
    bought.ItemID = "extra_spin";
    bought.LegacyItemID = "";
    bought.BundleID = BUNDLE_ID;
    bought.PlacementID = "daily_spinner_v2";
    bought.Currency = Store::Currencies::COINS;
    bought.Amount = cost;
    bought.ItemQuantity = 1;
    bought.IsImmediate = true;
    ReportSpin([&] { Services::Event()->Dispatch(bought); });
}

void DailySpinnerV2Manager::TrackStart(std::string_view spinType) const {
    GenericTaskStartEvent start;
    start.EventId = COOLDOWN_ID;
    start.SubEventId = ToText(State().SpinID());
    // Directly after a free spin this is the whole cooldown, for example 86400; for a coin spin it
    // is what remains of it.
    start.TaskRequiredQuantity = int32_t(SecondsUntilNextFreeSpin());
    start.data = std::map<std::string, std::string>{{"spin_type", std::string(spinType)}};
    Services::Event()->Dispatch(start);
}

// Writes the text that TryGetSavedReward reads back, so the keys here must match what
// WeightedRewardModel reads. Data and weight are written only if the reward has them.
static std::string WriteReward(const RewardModel &reward) {
    const Dictionary saved{{"key", reward.Key}, {"quantity", reward.Quantity}};
    if (reward.Data)
        saved.Set("data", reward.Data);
    if (const auto *weighted = dynamic_cast<const WeightedRewardModel *>(&reward))
        saved.Set("weight", weighted->weight);
    return Json::Stringify(saved);
}

// Draws a prize, saves it without granting it and returns its slot. The text saved here replaces
// an earlier one, so a prize must be granted before the next draw. With no payout drawn, reward is
// null and the saved text is empty.
int32_t DailySpinnerV2Manager::Draw(std::string_view spinType, Reward &reward) {
    int32_t slot = -1;
    const RewardModel *drawn = PayoutTable().GetNextPayout(slot, true);
    // A clone, because key and quantity are changed below and the table's own entry must stay as
    // it is.
    reward = drawn ? drawn->Clone() : nullptr;
    std::string saved;
    if (reward) {
        // The reward is made concrete before it is saved, so that what the wheel shows and what is
        // granted later are the same. An empty key in the result keeps the drawn key, but the
        // quantity is taken over in either case.
        const Reward concrete =
            ServiceRef<IRewardService>()->Generate(reward->Key, reward->Quantity, false, spinnerContext);
        if (concrete) {
            if (!concrete->Key.empty())
                reward->Key = concrete->Key;
            reward->Quantity = concrete->Quantity;
        }
        saved = WriteReward(*reward);
    }
    State().SetSavedReward(saved);
    ReportSpin([&] {
        TrackDraw(spinType, reward.get());
        Services::Event()->Dispatch<DailySpinnerConsumeSpin>();
        ServiceRef<CrossPlayManager>()->SpinDailySpinner();
    });
    // The one ApplyChanges for the whole spin: it covers the coins taken, the counters and the
    // saved prize. Since ReportSpin catches errors, a failing listener cannot prevent it.
    ServiceRef<User>()->ApplyChanges();
    return slot;
}

void DailySpinnerV2Manager::TrackDraw(std::string_view spinType, const RewardModel *reward) const {
    GenericTaskUpdateEvent update;
    update.EventId = EVENT_ID;
    update.SubEventId = ToText(State().SpinID());
    update.TaskCurrentQuantity = State().RespinCount();
    // Reads payoutTable directly, which Draw has just filled through PayoutTable. Without a
    // reward, key and quantity are sent as empty texts and the weight is left out.
    std::map<std::string, std::string> data{{"spin_type", std::string(spinType)},
                                            {"reward_key", reward ? reward->Key : ""},
                                            {"reward_qty", reward ? ToText(reward->Quantity) : ""},
                                            {"spinner_weight", ToText(payoutTable.TotalWeight())}};
    if (const auto *weighted = dynamic_cast<const WeightedRewardModel *>(reward))
        data["reward_weight"] = ToText(weighted->weight);
    update.data = std::move(data);
    Services::Event()->Dispatch(update);
}

bool DailySpinnerV2Manager::RespinLimitHit() const {
    const int32_t limit = SpinnerConfig().RespinLimit;
    // A limit of 3 is hit once 3 adverts have been used in this round; a limit of 0 is hit from
    // the start.
    return limit != DailySpinnerV2Config::unlimitedRespins && State().RespinCount() >= limit;
}

static ServiceRef<IVideoAdService> RespinAdverts() {
    ServiceRef<IVideoAdService> adverts;
    // Chosen each time before the service is used, so that eligibility, loading and playing all
    // concern this placement.
    adverts->SetPlacement(WendalVideoAdsPlacements::EXS2, true);
    return adverts;
}

bool DailySpinnerV2Manager::EligibleForRespin() const { return !RespinLimitHit() && RespinAdverts()->IsUserEligible(); }

// Returns true if an advert was started; the outcome then comes through the callback. On false the
// callback is not called. The limit is not tested here, so EligibleForRespin has to be asked
// first.
bool DailySpinnerV2Manager::TryRespin(const RespinCallback &onAdWatchComplete) {
    const ServiceRef<IVideoAdService> adverts = RespinAdverts();
    if (!adverts->CanPlay()) {
        // Requests an advert, so that a later try can succeed.
        adverts->LoadInterstitial();
        return false;
    }
    // The callback is captured by copy, since it may run after this method has returned. If the
    // advert was not completed, it gets false, slot 0 and no reward, and nothing is drawn or
    // counted.
    adverts->Play({this, [this, onAdWatchComplete](bool success) {
                       Reward reward;
                       int32_t slot = 0;
                       if (success) {
                           ServiceRef<IVideoAdService>()->TakeRewards(WendalVideoAdsPlacements::EXS2);
                           // Counted before Draw, which reports the number and applies it together
                           // with the prize.
                           State().SetRespinCount(State().RespinCount() + 1);
                           slot = Draw("ad", reward);
                       }
                       onAdWatchComplete(success, slot, reward);
                   }});
    return true;
}

// --- The prize ---

bool DailySpinnerV2Manager::TryGetSavedReward(Reward &reward) const try {
    const std::string saved = State().SavedReward();
    if (saved.empty())
        return false;
    // Assigned only after parsing has succeeded; on an error the caller's reward stays untouched,
    // the error is logged and the result is false.
    reward = std::make_shared<WeightedRewardModel>(ConfigReader::To<WeightedRewardModel>(Json::Parse(saved)));
    return true;
} catch (...) {
    CaughtExceptionLogger::Error<DailySpinnerV2Manager>();
    return false;
}

// Pays the saved prize and returns the source it was booked under, which the caller needs to find
// and show the rewards. Null means there was nothing to grant.
std::shared_ptr<DailySpinnerV2Manager::RewardContext> DailySpinnerV2Manager::GrantSavedReward(bool fallback) {
    Reward reward;
    if (!TryGetSavedReward(reward))
        return nullptr;
    // Cleared before the grant, so that a second call finds nothing to pay. ApplyChanges below
    // then covers both the clearing and the gain.
    State().SetSavedReward("");
    const auto source = std::make_shared<RewardContext>(fallback);
    // A day's first spin is free. PaidOnce lets it count only once, even if the player has spun on two devices. Further
    // spins are earned or bought one by one, and all count.
    const auto grant = [&] { ServiceRef<IRewardService>()->Apply(*reward, source.get()); };
    // The day is that of the last free spin, not of the grant, so a prize paid after a restart on
    // a later day still counts for its own day. A spin at 1700000000 gives "spin/19675".
    const std::string freeSpin = Format("spin/{0}", State().LastFreeSpinTimestampS() / 86400);
    // A coin spin has a respin count of 0 like the free one, but finds the day's key already paid
    // and is granted directly.
    if (State().RespinCount() > 0 || PaidOnce::HasPaid(PaidOnce::TREAT, freeSpin))
        grant();
    else
        PaidOnce::Pay(PaidOnce::TREAT, freeSpin, grant);
    ServiceRef<User>()->ApplyChanges();
    return source;
}

// --- For testers ---

DailySpinnerV2Manager::Reward DailySpinnerV2Manager::DebugGetSavedReward() const {
    Reward reward;
    return TryGetSavedReward(reward) ? reward : nullptr;
}

void DailySpinnerV2Manager::DebugResetCooldown() {
    // Puts the last free spin at 1970, so that its cooldown is long over and
    // SecondsUntilNextFreeSpin gives 0.
    State().SetLastFreeSpinTimestampS(0);
    TellOfChange();
}

void DailySpinnerV2Manager::DebugSetCooldownToSeconds(int64_t seconds) {
    // Solves the formula of SecondsUntilNextFreeSpin for the timestamp. At time 1000000, with 60
    // seconds wanted and a cooldown of 86400, it stores 913660, and 913660 + 86400 - 1000000 gives
    // 60 again.
    State().SetLastFreeSpinTimestampS(DateTimeUtil::GetUnixTime() + seconds - SpinnerConfig().CooldownTimeSeconds);
    TellOfChange();
}

// --- Installing ---

void DailySpinnerV2ManagerInstaller::InstallBindings() {
    // Created without waiting for a first request, since the constructor must register for the
    // start of the program to pay a saved prize.
    Services().Bind<DailySpinnerV2Manager>().NonLazy();
    Services().Bind<IDailySpinnerV2Manager, DailySpinnerV2Manager>();
    if (auto *config = Services().GetServiceConfigurationObject<DailySpinnerV2Manager, DailySpinnerV2Manager::Config>())
        config->basePayoutTable = basePayoutTable;
}

void DailySpinnerV2Manager::Describe(TypeDescription<DailySpinnerV2Manager> type) {
    // Names the constructor and its configuration type, which must match the Config that
    // InstallBindings fills.
    type.Interface<IDailySpinnerV2Manager>().Constructor<Config &>().Mark(ServiceConfigurationAttribute::Of<Config>());
}
void DailySpinnerV2Manager::RewardContext::Describe(TypeDescription<RewardContext> type) {
    type.Interface<IRewardSource>();
}
void DailySpinnerV2ManagerInstaller::Describe(TypeDescription<DailySpinnerV2ManagerInstaller> type) {
    type.Base<AssetInstaller>().Fields<&DailySpinnerV2ManagerInstaller::basePayoutTable>();
}
DESCRIBED_TYPE(DailySpinnerV2Manager, "Tarrowby.DailySpinnerV2Manager")
DESCRIBED_TYPE(DailySpinnerV2Manager::RewardContext, "Tarrowby.DailySpinnerV2Manager.RewardContext")
DESCRIBED_TYPE(DailySpinnerV2ManagerInstaller, "Tarrowby.DailySpinnerV2ManagerInstaller")

}
