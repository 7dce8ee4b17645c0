#include "Game/Player/Boosters.h"

#include "Game/Player/UnlimitedBoosterController.h"
#include "Game/Player/Wallet/TimedModifier.h"

#include "Engine/Services/Services.h"

#include <algorithm>

namespace Tarrowby {

namespace {

// The player's stock of one kind, which the wallet keeps.
class BaseBooster final : public WalletCurrency<IBooster> {
public:
    using WalletCurrency::WalletCurrency;

    int32_t Quantity() const override { return IsUnlimitedModifierActive() ? UnlimitedAmount() : StoredQuantity(); }
    int32_t StoredQuantity() const override { return WalletCurrency::Quantity(); }
    bool IsUnlimitedModifierActive() const override { return controller && controller->IsActive(Key()); }

private:
    const Norvex::ServiceRef<UnlimitedBoosterController> controller{};
};

// One whose quantity is gone with the end of the program. Whoever grants it sets what it is worth; adding and using
// don't change that.
class BaseNonStoreableBooster : public IBooster {
public:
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

// One of which there is always one more while its timebox runs. Others are only got for a moment.
class BaseTimedOnlyBooster final : public BaseNonStoreableBooster {
public:
    BaseTimedOnlyBooster(std::string_view key, std::string_view timedModifierType)
        : BaseNonStoreableBooster(key, {}),
          timedModifier(std::make_unique<DefaultTimedModifier>(timedModifierType, *this)) {}

    int32_t Quantity() const override { return StoredQuantity() + (IsTimeModifierActive() ? 1 : 0); }
    void Add(int32_t amount, std::string_view) override { SetQuantity(std::max(0, StoredQuantity() + amount)); }
    void Consume(int32_t amount) override { SetQuantity(std::max(0, StoredQuantity() - amount)); }
    DefaultTimedModifier *TimedModifier() const override { return timedModifier.get(); }

private:
    const std::unique_ptr<DefaultTimedModifier> timedModifier;
};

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
    // The timebox that makes it free.
    std::string_view timedModifierType = {};
    int32_t moves = 0;
};

constexpr std::string_view IN_GAME = Boosters::INGAME_BOOSTERS;
constexpr std::string_view PRE_GAME = Boosters::PREGAME_BOOSTERS;

constexpr Row ROWS[] = {
    {WendalInGameBoosters::SPOON, IN_GAME, STORED},
    {WendalInGameBoosters::OVENMITT, IN_GAME, STORED},
    {WendalInGameBoosters::ROLLINGPIN, IN_GAME, STORED},
    {WendalInGameBoosters::PASTRYBAG, IN_GAME, STORED},

    {"RainbowCakeBooster", PRE_GAME, STORED, "UnlimitedRainbow"},
    {"SuperRainbowCakeBooster", PRE_GAME, STORED, "UnlimitedSuperRainbow"},
    {"PlusOneMoveBooster", PRE_GAME, TIMED_ONLY, "UnlimitedPlus1Move", 1},
    {"PlusTwoMovesBooster", PRE_GAME, TIMED_ONLY, "UnlimitedPlus2Moves", 2},
    {"PlusThreeMovesBooster", PRE_GAME, TIMED_ONLY, "UnlimitedPlus3Moves", 3},
    {"PlusFourMovesBooster", PRE_GAME, TIMED_ONLY, "UnlimitedPlus4Moves", 4},
    {"PlusFiveMovesBooster", PRE_GAME, STORED, "UnlimitedPlus5Moves", 5},
    {"PlusTenMovesBooster", PRE_GAME, TIMED_ONLY, "DesperateBuy", 10},
    {"DbPlusXMovesBooster", PRE_GAME, NOT_STOREABLE},
    {"BombBreakerBooster", PRE_GAME, STORED, "UnlimitedBomb"},
    {"CrossBreakerBooster", PRE_GAME, STORED, "UnlimitedCross"},
    {"RowBreakerBooster", PRE_GAME, STORED, "UnlimitedRow"},
    {"ColumnBreakerBooster", PRE_GAME, STORED, "UnlimitedColumn"},
    {"BeeBooster", PRE_GAME, STORED, "UnlimitedBees"},
    {"NewMechanicColumnBreakerBooster", PRE_GAME, TIMED_ONLY, "UnlimitedNewMechanicColumn"},
    {"NewMechanicRowBreakerBooster", PRE_GAME, TIMED_ONLY, "UnlimitedNewMechanicRow"},
    {"NewMechanicBombBreakerBooster", PRE_GAME, TIMED_ONLY, "UnlimitedNewMechanicBomb"},

    {"DailyDouble", {}, TIMED_ONLY, "DailyDouble"},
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
    return name == UnlimitedRewardsType::UNLIMITED_LIVES ||
           (!name.empty() && std::ranges::count(ROWS, name, &Row::timedModifierType) > 0);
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
        boosters.emplace(row.name, row.make(row.name, row.timedModifierType));
}

IBooster *Wallet::Boosters::operator[](std::string_view name) const {
    const auto found = boosters.find(name);
    return found == boosters.end() ? nullptr : found->second.get();
}

std::vector<IBooster *> Wallet::Boosters::All() const {
    std::vector<IBooster *> all;
    for (const auto &[name, booster] : boosters)
        all.push_back(booster.get());
    return all;
}

}
