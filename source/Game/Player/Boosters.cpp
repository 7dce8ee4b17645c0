/*
 * Defines the boosters by one table, ROWS, from which nearly everything else here is derived. The
 * wallet makes one object per row through the row's make function, which chooses between a saved
 * stock, a timebox with an unsaved stock, and a plain unsaved number. Most lists of names are
 * filtered from the same rows, and the checks and the sorting order search those lists.
 * Event-specific boosters have a list of their own and no row, so the wallet's lookup returns null
 * for them.
 */
#include "Game/Player/Boosters.h"

#include "Game/Configuration/Constants/StoreConstants.h"
#include "Game/Player/UnlimitedBoosterController.h"
#include "Game/Player/Wallet/TimedModifier.h"

#include "Engine/Rewards/RewardModel.h"
#include "Engine/Services/Services.h"

#include <algorithm>

namespace Tarrowby {

namespace {

// The player's stock of one kind of booster, which the wallet keeps.
class BaseBooster final : public WalletCurrency<IBooster> {
public:
    using WalletCurrency::WalletCurrency;

    // While unlimited use is active, callers see UnlimitedAmount instead of the stock;
    // StoredQuantity still gives the real one.
    int32_t Quantity() const override { return IsUnlimitedModifierActive() ? UnlimitedAmount() : StoredQuantity(); }
    // The qualified call reaches the wallet's stock. A virtual call to Quantity would come back
    // here without end.
    int32_t StoredQuantity() const override { return WalletCurrency::Quantity(); }
    bool IsUnlimitedModifierActive() const override { return controller && controller->IsActive(Key()); }

private:
    const Norvex::ServiceRef<UnlimitedBoosterController> controller{};
};

// A booster whose quantity isn't saved. It only changes with SetQuantity, not with Add and Consume.
class BaseNonStoreableBooster : public IBooster {
public:
    // The second parameter is ignored; it is there so that Make can build every kind with the same
    // arguments.
    BaseNonStoreableBooster(std::string_view key, std::string_view) : key(key) {}

    const std::string &Key() const override { return key; }
    int32_t Quantity() const override { return balance; }
    int32_t StoredQuantity() const override { return balance; }
    void SetQuantity(int32_t value) override {
        balance = value;
        NotifyListeners();
    }
    void Add(int32_t, std::string_view) override { NotifyListeners(); }
    void Consume(int32_t) override { NotifyListeners(); }

private:
    const std::string key;
    int32_t balance = 0;
};

// A booster that the player has while its timebox runs. Add gives him more of it, but that quantity isn't saved.
class BaseTimedOnlyBooster final : public BaseNonStoreableBooster {
public:
    BaseTimedOnlyBooster(std::string_view key, std::string_view timedModifierType)
        : BaseNonStoreableBooster(key, {}),
          timedModifier(std::make_unique<DefaultTimedModifier>(timedModifierType, *this)) {}

    // A running timebox counts as one more: with 2 in stock the quantity is 3.
    int32_t Quantity() const override { return StoredQuantity() + (IsTimeModifierActive() ? 1 : 0); }
    bool IsTimedOnly() const override { return true; }
    void Add(int32_t amount, std::string_view) override { SetQuantity(std::max(0, StoredQuantity() + amount)); }
    // Takes from the stock only. With an empty stock and a running timebox, consuming 1 gives
    // max(0, -1) = 0, and Quantity stays 1.
    void Consume(int32_t amount) override { SetQuantity(std::max(0, StoredQuantity() - amount)); }
    DefaultTimedModifier *TimedModifier() const override { return timedModifier.get(); }

private:
    const std::unique_ptr<DefaultTimedModifier> timedModifier;
};

// Gives the construction of all kinds one signature, so that a row can hold it as a plain function
// pointer.
template <typename Booster>
std::unique_ptr<IBooster> Make(std::string_view name, std::string_view timedModifierType) {
    return std::make_unique<Booster>(name, timedModifierType);
}
constexpr auto STORED = &Make<BaseBooster>;
constexpr auto TIMED_ONLY = &Make<BaseTimedOnlyBooster>;
constexpr auto NOT_STOREABLE = &Make<BaseNonStoreableBooster>;

struct Row {
    std::string_view name;
    std::string_view group;
    std::unique_ptr<IBooster> (*make)(std::string_view name, std::string_view timedModifierType);
    // The timebox that makes the booster free.
    std::string_view timedModifierType = {};
    // A row may have 0 here and still carry an effect, as DB_PLUS_X_MOVES does.
    int32_t moves = 0;
    // The type of the effect that carries the booster's extra moves to their counter.
    std::optional<int32_t> canvasEffect = {};
};

constexpr std::string_view IN_GAME = Boosters::INGAME_BOOSTERS;
constexpr std::string_view PRE_GAME = Boosters::PREGAME_BOOSTERS;

using Pre = WendalPreGameBoosters;
using Unlimited = WendalUnlimitedRewardsType;

// The order of the rows is the order of the lists of names. Names must be unique, because Find
// stops at the first match. Giving a row a timebox also puts that timebox into
// UnlimitedRewardBoosters, and giving it an effect puts the booster into KeepPlayingBoosters.
constexpr Row ROWS[] = {
    {WendalInGameBoosters::SPOON, IN_GAME, STORED},
    {WendalInGameBoosters::OVENMITT, IN_GAME, STORED},
    {WendalInGameBoosters::ROLLINGPIN, IN_GAME, STORED},
    {WendalInGameBoosters::PASTRYBAG, IN_GAME, STORED},

    {Pre::RAINBOW_CAKE, PRE_GAME, STORED, Unlimited::UNLIMITED_RAINBOW},
    {Pre::SUPER_RAINBOW_CAKE, PRE_GAME, STORED, Unlimited::UNLIMITED_SUPER_RAINBOW},
    {Pre::PLUS_ONE_MOVE, PRE_GAME, TIMED_ONLY, Unlimited::UNLIMITED_PLUS_1, 1, 51},
    {Pre::PLUS_TWO_MOVES, PRE_GAME, TIMED_ONLY, Unlimited::UNLIMITED_PLUS_2, 2, 52},
    {Pre::PLUS_THREE_MOVES, PRE_GAME, TIMED_ONLY, Unlimited::UNLIMITED_PLUS_3, 3, 53},
    {Pre::PLUS_FOUR_MOVES, PRE_GAME, TIMED_ONLY, Unlimited::UNLIMITED_PLUS_4, 4, 54},
    {Pre::PLUS_FIVE_MOVES, PRE_GAME, STORED, Unlimited::UNLIMITED_PLUS_5, 5, 2},
    {Pre::PLUS_TEN_MOVES, PRE_GAME, TIMED_ONLY, FeaturedUnlimitedRewardsType::DESPERATE_BUY, 10, 10},
    {Pre::DB_PLUS_X_MOVES, PRE_GAME, NOT_STOREABLE, {}, 0, 55},
    {Pre::BOMB_BREAKER, PRE_GAME, STORED, Unlimited::UNLIMITED_BOMB},
    {Pre::CROSS_BREAKER, PRE_GAME, STORED, Unlimited::UNLIMITED_CROSS},
    {Pre::ROW_BREAKER, PRE_GAME, STORED, Unlimited::UNLIMITED_ROW},
    {Pre::COLUMN_BREAKER, PRE_GAME, STORED, Unlimited::UNLIMITED_COLUMN},
    {Pre::BEE, PRE_GAME, STORED, Unlimited::UNLIMITED_BEES},
    {Pre::NEW_MECHANIC_COLUMN_BREAKER, PRE_GAME, TIMED_ONLY, Unlimited::UNLIMITED_NEW_MECHANIC_COLUMN},
    {Pre::NEW_MECHANIC_ROW_BREAKER, PRE_GAME, TIMED_ONLY, Unlimited::UNLIMITED_NEW_MECHANIC_ROW},
    {Pre::NEW_MECHANIC_BOMB_BREAKER, PRE_GAME, TIMED_ONLY, Unlimited::UNLIMITED_NEW_MECHANIC_BOMB},

    {Unlimited::DAILY_DOUBLE, {}, TIMED_ONLY, Unlimited::DAILY_DOUBLE},
};

const Row *Find(std::string_view name) {
    const Row *row = std::ranges::find(ROWS, name, &Row::name);
    return row == std::end(ROWS) ? nullptr : row;
}

std::vector<std::string> NamesOf(bool (*fits)(const Row &)) {
    std::vector<std::string> names;
    for (const Row &row : ROWS)
        if (fits(row))
            names.emplace_back(row.name);
    return names;
}

bool IsAmong(const std::vector<std::string> &names, std::string_view name) {
    return std::ranges::find(names, name) != names.end();
}

}

// This list and the ones below are static: each is filled at the first call, and the references
// stay valid until the program ends.
const std::vector<std::string> &Boosters::InGameBoosters() {
    static const auto names = NamesOf([](const Row &row) { return row.group == IN_GAME; });
    return names;
}
const std::vector<std::string> &Boosters::PreGameBoosters() {
    static const auto names = NamesOf([](const Row &row) { return row.group == PRE_GAME; });
    return names;
}
const std::vector<std::string> &Boosters::EventSpecificBoosters() {
    using Tokens = WendalEventSpecificBoosters;
    using Tickets = WendalSweepsTicketBoosters;
    static constexpr std::string_view NAMES[] = {
        Tokens::BINGO_MARKER,           Tokens::TREASURE_HUNT_V2_STREAK_REPAIR, Tokens::BINGO_V2_SPIN_TOKEN_REWARD,
        Tokens::HINT_WORD_GUESS_REWARD, Tickets::PASTRY_CLASS_TICKET,           Tickets::PASTRY_CLASS_BONUS_TICKET,
        Tickets::CHEFS_SPECIAL_TICKET,  Tickets::ZOZIV_AD_UVUVIRE_TICKETS};
    static const std::vector<std::string> names(std::begin(NAMES), std::end(NAMES));
    return names;
}
// Empty, so no name counts as a sweeps ticket. The tickets are in EventSpecificBoosters and sort
// with rank 1.
const std::vector<std::string> &Boosters::SweepsTicketBoosters() {
    static const std::vector<std::string> none;
    return none;
}
const std::vector<std::string> &Boosters::KeepPlayingBoosters() {
    static const auto names = NamesOf([](const Row &row) { return row.canvasEffect.has_value(); });
    return names;
}
// Holds the names of timeboxes, not of the boosters they make free. UNLIMITED_LIVES has no row and
// is added separately; DAILY_DOUBLE is booster and timebox under one name.
const std::vector<std::string> &Boosters::UnlimitedRewardBoosters() {
    static const auto names = [] {
        std::vector<std::string> timeboxes{std::string(Unlimited::UNLIMITED_LIVES)};
        for (const Row &row : ROWS)
            if (!row.timedModifierType.empty())
                timeboxes.emplace_back(row.timedModifierType);
        return timeboxes;
    }();
    return names;
}

bool Boosters::IsInGameBooster(std::string_view name) { return IsAmong(InGameBoosters(), name); }
bool Boosters::IsPreGameBooster(std::string_view name) { return IsAmong(PreGameBoosters(), name); }
bool Boosters::IsEventSpecificBooster(std::string_view name) { return IsAmong(EventSpecificBoosters(), name); }
bool Boosters::IsSweepsTicketBooster(std::string_view name) { return IsAmong(SweepsTicketBoosters(), name); }
bool Boosters::IsKeepPlayingBooster(std::string_view name) { return IsAmong(KeepPlayingBoosters(), name); }
bool Boosters::IsKeepPlayingBooster(const Norvex::RewardModel &reward) { return IsKeepPlayingBooster(reward.Key); }
bool Boosters::IsUnlimitedRewardBooster(std::string_view name) { return IsAmong(UnlimitedRewardBoosters(), name); }

// Whatever isn't an in-game booster counts as pre-game, even an unknown name, so check with
// IsPreGameBooster where that matters.
std::string_view Boosters::GetBoosterType(std::string_view name) { return IsInGameBooster(name) ? IN_GAME : PRE_GAME; }

// The first true entry wins, so the order of the entries matters, not only their ranks.
// UNLIMITED_LIVES is also among the unlimited rewards: tested after them, it would get 7 instead
// of 8. A name that fits nothing gets 999 and comes last.
int32_t Boosters::SortingOrder(std::string_view name) {
    const std::pair<bool, int32_t> ranks[] = {{name == "Coins", 0},
                                              {name == Unlimited::UNLIMITED_LIVES, 8},
                                              {IsEventSpecificBooster(name), 1},
                                              {IsUnlimitedRewardBooster(name), 7},
                                              {IsInGameBooster(name), 3},
                                              {IsPreGameBooster(name), 4},
                                              {IsSweepsTicketBooster(name), 2}};
    const auto rank = std::ranges::find(ranks, true, &std::pair<bool, int32_t>::first);
    return rank == std::end(ranks) ? 999 : rank->second;
}
// Negative if the first reward comes first: Coins against SPOON is 0 - 3 = -3. Ranks lie between 0
// and 999, so the difference can't overflow. Equal ranks give 0, so only a stable sort keeps their
// order.
int32_t Boosters::RewardComparer(const Norvex::RewardModel &a, const Norvex::RewardModel &b) {
    return SortingOrder(a.Key) - SortingOrder(b.Key);
}

std::optional<int32_t> WendalPreGameBoosters::BoosterToCanvasEffect(std::string_view name) {
    const Row *row = Find(name);
    return row ? row->canvasEffect : std::nullopt;
}

std::string_view Store::StoreEntryPoints::BoosterEntry(std::string_view name) {
    if (Boosters::IsInGameBooster(name))
        return INGAME_BOOSTER;
    if (Boosters::IsPreGameBooster(name))
        return PREGAME_BOOSTER;
    // DAILY_DOUBLE, which has no group, gets an empty text here, as do unknown names.
    return Boosters::IsEventSpecificBooster(name) ? EVENT_SPECIFIC_BOOSTER : "";
}

int32_t Boosters::MovesOf(std::string_view name) {
    const Row *row = Find(name);
    return row ? row->moves : 0;
}

Wallet::Boosters::Boosters() {
    // Every booster is made up front, so operator[] returns null only for a name without a row.
    for (const Row &row : ROWS)
        boosters.emplace(row.name, row.make(row.name, row.timedModifierType));
}

IBooster *Wallet::Boosters::operator[](std::string_view name) const {
    const auto found = boosters.find(name);
    return found == boosters.end() ? nullptr : found->second.get();
}

// The wallet keeps ownership, so the pointers are valid only as long as it holds the boosters. The
// order is that of the container, not necessarily that of ROWS.
std::vector<IBooster *> Wallet::Boosters::All() const {
    std::vector<IBooster *> all;
    for (const auto &[name, booster] : boosters)
        all.push_back(booster.get());
    return all;
}

}
