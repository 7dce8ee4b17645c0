#include "Game/Player/Boosters.h"

#include "Game/Events/BoosterEvents.h"
#include "Game/Player/UnlimitedBoosterController.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"

#include <algorithm>

namespace Tarrowby {

using Norvex::Services;

namespace {

// The player's stock of one kind, which the wallet keeps.
class BaseBooster final : public WalletCurrency<IBooster> {
public:
    using WalletCurrency::WalletCurrency;

    int32_t Quantity() const override {
        if (IsUnlimitedModifierActive())
            return Boosters::IsPreGameBooster(Key()) ? 3 : 1;
        return WalletCurrency::Quantity();
    }
    int32_t StoredQuantity() const override { return WalletCurrency::Quantity(); }
    bool IsUnlimitedModifierActive() const override { return controller && controller->IsActive(Key()); }

private:
    const Norvex::ServiceRef<UnlimitedBoosterController> controller{};
};

// One that is got for a time only, and is gone with the end of the program.
class BaseTimedOnlyBooster : public IBooster {
public:
    explicit BaseTimedOnlyBooster(std::string key) : key(std::move(key)) {}

    const std::string &Key() const override { return key; }
    int32_t Quantity() const override { return quantity; }
    void SetQuantity(int32_t value) override {
        quantity = value;
        NotifyListeners();
    }
    void Add(int32_t amount, std::string_view) override { SetQuantity(std::max(0, quantity + amount)); }
    void Consume(int32_t amount) override { SetQuantity(std::max(0, quantity - amount)); }

private:
    const std::string key;
    int32_t quantity = 0;
};

// Whoever grants it sets what it is worth; using it doesn't change that.
class BaseNonStoreableBooster final : public BaseTimedOnlyBooster {
public:
    using BaseTimedOnlyBooster::BaseTimedOnlyBooster;
    void Add(int32_t, std::string_view) override { NotifyListeners(); }
    void Consume(int32_t) override { NotifyListeners(); }
};

template <typename Booster>
std::unique_ptr<IBooster> Make(std::string_view name) {
    return std::make_unique<Booster>(std::string(name));
}
constexpr auto STORED = &Make<BaseBooster>;
constexpr auto TIMED_ONLY = &Make<BaseTimedOnlyBooster>;
constexpr auto NOT_STOREABLE = &Make<BaseNonStoreableBooster>;

struct Row {
    std::string_view name;
    std::string_view group;
    std::unique_ptr<IBooster> (*make)(std::string_view name);
    int32_t moves = 0;
};

constexpr std::string_view IN_GAME = Boosters::INGAME_BOOSTERS;
constexpr std::string_view PRE_GAME = Boosters::PREGAME_BOOSTERS;

constexpr Row ROWS[] = {
    {WendalInGameBoosters::SPOON, IN_GAME, STORED},
    {WendalInGameBoosters::OVENMITT, IN_GAME, STORED},
    {WendalInGameBoosters::ROLLINGPIN, IN_GAME, STORED},
    {WendalInGameBoosters::PASTRYBAG, IN_GAME, STORED},

    {"RainbowCakeBooster", PRE_GAME, STORED},
    {"SuperRainbowCakeBooster", PRE_GAME, STORED},
    {"PlusOneMoveBooster", PRE_GAME, TIMED_ONLY, 1},
    {"PlusTwoMovesBooster", PRE_GAME, TIMED_ONLY, 2},
    {"PlusThreeMovesBooster", PRE_GAME, TIMED_ONLY, 3},
    {"PlusFourMovesBooster", PRE_GAME, TIMED_ONLY, 4},
    {"PlusFiveMovesBooster", PRE_GAME, STORED, 5},
    {"PlusTenMovesBooster", PRE_GAME, TIMED_ONLY, 10},
    {"DbPlusXMovesBooster", PRE_GAME, NOT_STOREABLE},
    {"BombBreakerBooster", PRE_GAME, STORED},
    {"CrossBreakerBooster", PRE_GAME, STORED},
    {"RowBreakerBooster", PRE_GAME, STORED},
    {"ColumnBreakerBooster", PRE_GAME, STORED},
    {"BeeBooster", PRE_GAME, STORED},
    {"NewMechanicColumnBreakerBooster", PRE_GAME, TIMED_ONLY},
    {"NewMechanicRowBreakerBooster", PRE_GAME, TIMED_ONLY},
    {"NewMechanicBombBreakerBooster", PRE_GAME, TIMED_ONLY},

    {"DailyDouble", {}, TIMED_ONLY},
};

const Row *Find(std::string_view name) {
    const Row *row = std::ranges::find(ROWS, name, &Row::name);
    return row == std::end(ROWS) ? nullptr : row;
}

bool IsInGroup(std::string_view name, std::string_view group) {
    const Row *row = Find(name);
    return row && row->group == group;
}

std::vector<std::string> NamesOf(std::string_view group) {
    std::vector<std::string> names;
    for (const Row &row : ROWS)
        if (row.group == group)
            names.emplace_back(row.name);
    return names;
}

}

const std::vector<std::string> &Boosters::InGameBoosters() {
    static const std::vector<std::string> names = NamesOf(IN_GAME);
    return names;
}
const std::vector<std::string> &Boosters::PreGameBoosters() {
    static const std::vector<std::string> names = NamesOf(PRE_GAME);
    return names;
}
bool Boosters::IsEventSpecificBooster(std::string_view name) {
    static constexpr std::string_view names[] = {
        "BingoMarker",       "TreasureHuntV2StreakRepair", "BingoV2SpinTokenReward", "hint_word_guess",
        "PastryClassTicket", "PastryClassBonusTicket",     "ChefSpecialTicket",      "ZauTickets"};
    return std::ranges::count(names, name) > 0;
}

bool Boosters::IsInGameBooster(std::string_view name) { return IsInGroup(name, IN_GAME); }
bool Boosters::IsPreGameBooster(std::string_view name) { return IsInGroup(name, PRE_GAME); }
bool Boosters::IsUnlimitedRewardBooster(std::string_view name) {
    static constexpr std::string_view keys[] = {"DailyDouble",
                                                "UnlimitedLives",
                                                "UnlimitedBomb",
                                                "UnlimitedRainbow",
                                                "UnlimitedSuperRainbow",
                                                "UnlimitedCross",
                                                "UnlimitedColumn",
                                                "UnlimitedRow",
                                                "UnlimitedPlus5Moves",
                                                "UnlimitedPlus4Moves",
                                                "UnlimitedPlus3Moves",
                                                "UnlimitedPlus2Moves",
                                                "UnlimitedPlus1Move",
                                                "UnlimitedBees",
                                                "UnlimitedNewMechanicColumn",
                                                "UnlimitedNewMechanicRow",
                                                "UnlimitedNewMechanicBomb"};
    return std::ranges::count(keys, name) > 0;
}
int32_t Boosters::SortingOrder(std::string_view name) {
    const std::pair<bool, int32_t> ranks[] = {{name == "Coins", 0},
                                              {name == "UnlimitedLives", 8},
                                              {IsEventSpecificBooster(name), 1},
                                              {IsUnlimitedRewardBooster(name), 7},
                                              {IsInGameBooster(name), 3},
                                              {IsPreGameBooster(name), 4}};
    const auto rank = std::ranges::find(ranks, true, &std::pair<bool, int32_t>::first);
    return rank == std::end(ranks) ? 999 : rank->second;
}
int32_t Boosters::MovesOf(std::string_view name) {
    const Row *row = Find(name);
    return row ? row->moves : 0;
}

Wallet::Boosters::Boosters() {
    for (const Row &row : ROWS)
        boosters.emplace(row.name, row.make(row.name));
}

IBooster *Wallet::Boosters::operator[](std::string_view name) const {
    const auto found = boosters.find(name);
    return found == boosters.end() ? nullptr : found->second.get();
}

void TrackableBooster::Use(bool consume, bool immediate) const {
    if (amount == 0)
        return;
    if (consume)
        booster->Consume(amount);
    if (immediate || isImmediate || context == Boosters::POSTGAME_BOOSTERS)
        return;
    PowerUpEvent event;
    event.ItemID = booster->Key();
    event.TypeCD = context;
    event.ItemQuantity = amount;
    Services::Event()->Dispatch(event);
}

}
