#include "Game/Player/Wallet/Hearts.h"

#include "Game/Configuration/Constants/Currencies.h"
#include "Game/Configuration/SmallFeatureConfig.h"
#include "Game/Events/EconomyEvents.h"
#include "Game/Leagues/ILeagueFeatureModifiers.h"
#include "Game/Player/Boosters.h"
#include "Game/Player/StoredKey.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/Services/Services.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "GameServices/currency/Wallet.h"
#include "GameServices/data/Lenient.h"
#include "GameServices/state/StateManager.h"

namespace Tarrowby {

using Norvex::DateTimeUtil;
using Norvex::Services;

namespace {

constexpr std::string_view LAST_AWARD_KEY = "ts", LAST_USE_KEY = "used", DATA_KEY = "d";
constexpr int32_t UNCONFIGURED_MAX_REGEN = 5;
constexpr int32_t UNCONFIGURED_COOLDOWN = 1800;

const std::optional<SmallFeatureConfig::HeartConfig> &HeartSettings() {
    static const std::optional<SmallFeatureConfig::HeartConfig> none;
    const auto config = Services::Config();
    return config ? config->Get<SmallFeatureConfig>()->heartConfig : none;
}

template <typename Modifier>
int32_t WithPerk(int32_t value) {
    const Norvex::ServiceRef<Modifier> league;
    return league ? league->Apply(value) : value;
}

void AnnounceHearts(int32_t current, int32_t previous) {
    HeartsChangedEvent event;
    event.current = current;
    event.previous = previous;
    Services::Event()->Dispatch(event);
}

}

Hearts::Hearts() : BaseCurrency(Store::Currencies::HEARTS, UnlimitedRewardsType::UNLIMITED_LIVES) {
    Services::Event()->AddEventHandler<Norvex::ApplicationPauseEvent>(this, &Hearts::OnPause);
}

void Hearts::Initialize() {
    if (LastTimeHeartAwarded() == 0)
        Services::Async()->OnNextFrame(Action(this, [this] { StampAndSet(MaxRegen()); }));
    Services::Blockade()->WhenNotBlocked(Norvex::BlockadeType::AppInitialized, Delegate(this, &Hearts::Replenish));
}

// The balance

std::string_view Hearts::DefaultCurrencySource() const { return gs::currency::CurrencySource::SOFT; }

void Hearts::Add(int32_t amount, std::string_view source) {
    const int32_t before = Quantity();
    if (amount <= 0 || int64_t(before) + amount > MaxHearts())
        return;
    currency.Add(amount, source.empty() ? DefaultCurrencySource() : source);
    AnnounceHearts(before + amount, before);
    NotifyListeners();
}

void Hearts::Consume(int32_t amount) {
    const int32_t before = Quantity();
    const auto taken = int32_t(std::min<int64_t>(std::abs(int64_t(amount)), before));
    if (taken <= 0 || IsTimeModifierActive())
        return;
    if (!IsBelowSoftCap())
        SetLastTimeHeartAwarded(DateTimeUtil::GetUnixTime());
    WriteStored<int64_t>(Data(), LAST_USE_KEY, DateTimeUtil::GetUnixTime());
    AnnounceHearts(before - taken, before);
    currency.Consume(taken);
    ReplenishOverTime();
    NotifyListeners();
}

// The settings

int32_t Hearts::MaxHeartsModifiers() { return WithPerk<ILeagueTierMaxHeartsFeatureModifier>(0); }

int32_t Hearts::MaxHearts() {
    const auto &settings = HeartSettings();
    if (!settings || settings->maxHearts < 1)
        return INT32_MAX;
    return settings->maxHearts + MaxHeartsModifiers();
}

int32_t Hearts::MaxRegen() {
    const auto &settings = HeartSettings();
    // What passed the hard cap would be refused whole, and a new player would have none.
    return settings ? std::min(settings->maxRegen + MaxHeartsModifiers(), MaxHearts()) : UNCONFIGURED_MAX_REGEN;
}

int32_t Hearts::SecondsPerHeart() {
    const auto &settings = HeartSettings();
    return WithPerk<ILeagueTierHeartsFeatureModifier>(settings ? settings->heartCooldown : UNCONFIGURED_COOLDOWN);
}

bool Hearts::ConsumeHeartOnEnterLevel() const { return HeartSettings() && HeartSettings()->consumeHeartOnEnterLevel; }

bool Hearts::ValidPurchaseOffer(int32_t offer) const {
    if (IsTimeModifierActive())
        return false;
    if (offer == HeartsRemainingUntilSoftCap())
        return true;
    if (!HeartSettings() || !HeartSettings()->canPurchasePastSoftCap || IsBelowSoftCap())
        return false;
    return offer == std::min(MaxRegen(), HeartsRemainingUntilHardCap());
}

// Coming back

int64_t Hearts::LastTimeHeartAwarded() const {
    return ReadStored<int64_t>(Data(), LAST_AWARD_KEY, 0, IfMissing::LeaveMissing);
}

void Hearts::SetLastTimeHeartAwarded(int64_t time) { WriteStored<int64_t>(Data(), LAST_AWARD_KEY, time); }

int32_t Hearts::SecondsUntilNextHeart() const {
    if (!IsBelowSoftCap())
        return -1;
    return int32_t(
        std::clamp<int64_t>(LastTimeHeartAwarded() + SecondsPerHeart() - DateTimeUtil::GetUnixTime(), 0, INT32_MAX));
}

int32_t Hearts::SecondsUntilFullHearts() const {
    return SecondsUntilNextHeart() + std::max(0, HeartsRemainingUntilSoftCap() - 1) * SecondsPerHeart();
}

static int64_t IntervalsSince(int64_t time) {
    const int32_t cooldown = Hearts::SecondsPerHeart();
    return cooldown > 0 ? std::max<int64_t>(0, DateTimeUtil::GetUnixTime() - time) / cooldown : 0;
}

static int64_t IntervalsPassed(Hearts &hearts) {
    const int64_t now = DateTimeUtil::GetUnixTime();
    // The clock was set back since. The next heart must not take as long as that.
    if (hearts.LastTimeHeartAwarded() > now)
        hearts.SetLastTimeHeartAwarded(now);
    return IntervalsSince(hearts.LastTimeHeartAwarded());
}

void Hearts::Replenish() {
    if (const int64_t due = std::min<int64_t>(IntervalsPassed(*this), HeartsRemainingUntilSoftCap()); due > 0)
        StampAndSet(Quantity() + int32_t(due));
    ReplenishOverTime();
}

// The stamp comes first, because it is saved with the balance: else the same hearts could come again.
void Hearts::StampAndSet(int32_t quantity) {
    SetLastTimeHeartAwarded(DateTimeUtil::GetUnixTime());
    SetQuantity(quantity);
}

// Once begun, it goes on for good.
void Hearts::ReplenishOverTime() {
    if (replenishing || !IsBelowSoftCap())
        return;
    replenishing = true;
    Norvex::ServiceRef<Norvex::SecondTicker>()->OnSecond.Add(Delegate(this, &Hearts::OnSecond));
}

void Hearts::OnSecond() {
    if (!IsBelowSoftCap())
        return;
    // Nobody tells the seconds while the computer sleeps, so several hearts may be due.
    const int64_t passed = IntervalsPassed(*this);
    if (SecondsUntilNextHeart() > 0)
        NotifyListeners();
    else
        StampAndSet(Quantity() + int32_t(std::clamp<int64_t>(passed, 1, HeartsRemainingUntilSoftCap())));
}

void Hearts::OnPause(Norvex::ApplicationPauseEvent &event) {
    if (!event.paused)
        Replenish();
}

// In a saved record

using gs::data::Lenient;

static int64_t TimeIn(const Dictionary &record, std::string_view key) {
    return Lenient<int64_t>(gs::data::DictionaryAt(record, DATA_KEY), key).value_or(0);
}

int32_t Hearts::QuantityIn(const Dictionary &record) {
    using gs::currency::CurrencySource;
    int32_t quantity = 0;
    for (const std::string_view source : {CurrencySource::LEGACY, CurrencySource::HARD, CurrencySource::SOFT})
        quantity += Lenient<int32_t>(record, source).value_or(0);
    return quantity;
}

void Hearts::CatchUp(const Dictionary &record) {
    const int64_t last = TimeIn(record, LAST_AWARD_KEY),
                  due = std::min<int64_t>(IntervalsSince(last), MaxRegen() - QuantityIn(record));
    if (due <= 0)
        return;
    constexpr std::string_view soft = gs::currency::CurrencySource::SOFT;
    record.Set(soft, int32_t(Lenient<int32_t>(record, soft).value_or(0) + due));
    if (const Dictionary data = gs::data::DictionaryAt(record, DATA_KEY))
        data.Set(LAST_AWARD_KEY, last + due * SecondsPerHeart());
}

int32_t Hearts::BackSinceLastUse(const Dictionary &record) {
    return int32_t(std::min<int64_t>(IntervalsSince(TimeIn(record, LAST_USE_KEY)), MaxRegen()));
}

void Hearts::OnStateChange(const gs::state::StateEventArgs &args) {
    // A state that is replaced whole names only its topmost keys, or none.
    const auto holdsHearts = [](const std::string &key) { return key == "wallet" || key.starts_with("wallet.Hearts"); };
    if (args.KeysModified.empty() || std::ranges::any_of(args.KeysModified, holdsHearts))
        OnStateRecovered(args);
}

void Hearts::OnStateRecovered(const gs::state::StateEventArgs &) {
    // By then the wallet has the other state's amounts, too.
    Services::Async()->AtEndOfFrame(Delegate(this, &Hearts::Replenish));
    NotifyAtEndOfFrame();
}

}
