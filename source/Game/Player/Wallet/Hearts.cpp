#include "Game/Player/Wallet/Hearts.h"

#include "Game/Configuration/Constants/Currencies.h"
#include "Game/Configuration/SmallFeatureConfig.h"
#include "Game/Events/EconomyEvents.h"
#include "Game/Leagues/ILeagueFeatureModifiers.h"
#include "Game/Player/Boosters.h"
#include "Game/Player/FreshState.h"
#include "Game/Player/StoredKey.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/Services/Services.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Lenient.h"
#include "GameServices/currency/Wallet.h"
#include "GameServices/state/StateManager.h"

namespace Tarrowby {

using Norvex::DateTimeUtil;
using Norvex::Services;

namespace {

constexpr std::string_view LAST_AWARD_KEY = "ts", DATA_KEY = "d";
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
        Services::Async()->OnNextFrame(Action(this, [this] {
            SetLastTimeHeartAwarded(DateTimeUtil::GetUnixTime());
            SetQuantity(MaxRegen());
        }));
    Services::Blockade()->WhenNotBlocked(Norvex::BlockadeType::AppInitialized, Delegate(this, &Hearts::Replenish));
}

// --- Balance ---

std::string_view Hearts::DefaultCurrencySource() const { return gs::currency::CurrencySource::SOFT; }

void Hearts::Add(int32_t amount, std::string_view source) {
    const int32_t before = Quantity();
    if (amount <= 0 || int64_t(before) + amount > MaxHearts())
        return;
    currency.Add(amount, source.empty() ? DefaultCurrencySource() : source);
    // Regenerated hearts are saved later, so that PaidOnce doesn't record them as part of a payment.
    Services::Async()->AtEndOfFrame(Delegate(this, &Hearts::Save));
    AnnounceHearts(before + amount, before);
    NotifyListeners();
}

void Hearts::Consume(int32_t amount) {
    const int32_t before = Quantity();
    const auto taken = int32_t(std::min<int64_t>(std::abs(int64_t(amount)), before));
    if (taken <= 0 || IsTimeModifierActive())
        return;
    Save();
    if (!IsBelowSoftCap())
        SetLastTimeHeartAwarded(DateTimeUtil::GetUnixTime());
    AnnounceHearts(before - taken, before);
    currency.Consume(taken);
    ReplenishOverTime();
    NotifyListeners();
}

// --- Settings ---

int32_t Hearts::MaxHeartsModifiers() { return WithPerk<ILeagueTierMaxHeartsFeatureModifier>(0); }

int32_t Hearts::MaxHearts() {
    const auto &settings = HeartSettings();
    if (!settings || settings->maxHearts < 1)
        return INT32_MAX;
    return settings->maxHearts + MaxHeartsModifiers();
}

int32_t Hearts::MaxRegen() {
    const auto &settings = HeartSettings();
    // Never above the hard cap: Add would refuse such an amount as a whole, and a new player would have no hearts.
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

// --- Hearts that come back with time ---

int64_t Hearts::LastTimeHeartAwarded() const {
    return unsaved.lastAward > 0 ? unsaved.lastAward
                                 : ReadStored<int64_t>(Data(), LAST_AWARD_KEY, 0, IfMissing::LeaveMissing);
}

void Hearts::SetLastTimeHeartAwarded(int64_t time) {
    Save();
    WriteStored<int64_t>(Data(), LAST_AWARD_KEY, time);
}

int32_t Hearts::SecondsUntilNextHeart() const {
    if (!IsBelowSoftCap())
        return -1;
    return int32_t(
        std::clamp<int64_t>(LastTimeHeartAwarded() + SecondsPerHeart() - DateTimeUtil::GetUnixTime(), 0, INT32_MAX));
}

int32_t Hearts::SecondsUntilFullHearts() const {
    return SecondsUntilNextHeart() + std::max(0, HeartsRemainingUntilSoftCap() - 1) * SecondsPerHeart();
}

static int64_t IntervalsBetween(int64_t start, int64_t end) {
    const int32_t cooldown = Hearts::SecondsPerHeart();
    return cooldown > 0 ? std::max<int64_t>(0, end - start) / cooldown : 0;
}

static int64_t IntervalsPassed(Hearts &hearts) {
    const int64_t now = DateTimeUtil::GetUnixTime();
    // The clock was set back since. The next heart must not take that much longer.
    if (hearts.LastTimeHeartAwarded() > now)
        hearts.SetLastTimeHeartAwarded(now);
    return IntervalsBetween(hearts.LastTimeHeartAwarded(), now);
}

void Hearts::Replenish() {
    if (const int64_t due = std::min<int64_t>(IntervalsPassed(*this), HeartsRemainingUntilSoftCap()); due > 0)
        ComeBack(int32_t(due));
    ReplenishOverTime();
}

void Hearts::ComeBack(int32_t amount) {
    const int32_t before = Quantity();
    unsaved = {unsaved.hearts + amount, DateTimeUtil::GetUnixTime()};
    AnnounceHearts(before + amount, before);
    NotifyListeners();
    WhenStateIsFresh(Delegate(this, &Hearts::Save));
}

// Adds the unsaved hearts to the balance. lastAward is set first, so that it is saved with them: otherwise the same
// hearts could be granted again.
void Hearts::Save() {
    const auto [hearts, lastAward] = std::exchange(unsaved, {});
    if (hearts <= 0)
        return;
    SetLastTimeHeartAwarded(lastAward);
    currency.Add(hearts, DefaultCurrencySource());
}

// Begins to look every second for hearts that are due. This never ends again.
void Hearts::ReplenishOverTime() {
    if (IsBelowSoftCap())
        Norvex::SecondTicker::Follow({this, &Hearts::OnSecond});
}

void Hearts::OnSecond() {
    if (!IsBelowSoftCap())
        return;
    // There are no ticks while the computer sleeps, so several hearts may be due.
    const int64_t passed = IntervalsPassed(*this);
    if (SecondsUntilNextHeart() > 0)
        NotifyListeners();
    else
        ComeBack(int32_t(std::clamp<int64_t>(passed, 1, HeartsRemainingUntilSoftCap())));
}

void Hearts::OnPause(Norvex::ApplicationPauseEvent &event) {
    if (!event.paused)
        Replenish();
}

// --- Saved record ---

int64_t Hearts::LastAwardIn(const Dictionary &record) {
    return Lenient<int64_t>(DictionaryAt(record, DATA_KEY), LAST_AWARD_KEY).value_or(0);
}

void Hearts::SetLastAwardIn(const Dictionary &record, int64_t time) {
    if (!DictionaryAt(record, DATA_KEY))
        record.Set(DATA_KEY, Dictionary());
    DictionaryAt(record, DATA_KEY).Set(LAST_AWARD_KEY, time);
}

void Hearts::CatchUp(const Dictionary &record, int64_t time) {
    using gs::currency::CurrencySource;
    int32_t quantity = 0;
    for (const std::string_view source : {CurrencySource::LEGACY, CurrencySource::HARD, CurrencySource::SOFT})
        quantity += Lenient<int32_t>(record, source).value_or(0);
    const int64_t last = LastAwardIn(record), missing = MaxRegen() - quantity,
                  due = std::min(IntervalsBetween(last, time), missing);
    if (due > 0)
        record.Set(CurrencySource::SOFT, int32_t(Lenient<int32_t>(record, CurrencySource::SOFT).value_or(0) + due));
    // The wait for the next heart begins when the last one came back or, if none is missing any more, at `time`. It
    // never begins after `time`.
    SetLastAwardIn(record, due < missing ? std::min(time, last + due * SecondsPerHeart()) : time);
}

void Hearts::OnStateChange(const gs::state::StateEventArgs &args) {
    // If the whole state was replaced, KeysModified has only its topmost keys, or none.
    const auto holdsHearts = [](const std::string &key) { return key == "wallet" || key.starts_with("wallet.Hearts"); };
    if (args.KeysModified.empty() || std::ranges::any_of(args.KeysModified, holdsHearts))
        OnStateRecovered(args);
}

void Hearts::OnStateRecovered(const gs::state::StateEventArgs &) {
    unsaved = {};
    // Waits until the wallet has taken over the new state's amounts, too.
    Services::Async()->AtEndOfFrame(Delegate(this, &Hearts::Replenish));
    NotifyAtEndOfFrame();
}

}
