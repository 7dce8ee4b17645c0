/*
 * Translates the game's own names for boosters, rewards, items and sources into the names that
 * analytics expects. Each constexpr array holds the pairs of one subject, and the Table defined
 * after it is a view of that array through which other code looks names up. The tables are
 * independent: the same game name can stand in several of them with different results, so the
 * caller must pick the right one.
 */
#include "Game/Player/Wallet/AnalyticsMapping.h"

#include <algorithm>

namespace Tarrowby {

// Scans the entries in order for exactly this spelling, case included, and returns the first
// match. An unknown name gives nullopt, so the caller chooses the fallback: TrackImmediate, for
// one, reports an unlisted context under its own name.
std::optional<std::string_view> AnalyticsMapping::Table::operator[](std::string_view gameName) const {
    const auto found = std::ranges::find(entries, gameName, &Entry::gameName);
    return found == entries.end() ? std::nullopt : std::optional(found->analyticsName);
}

// The key with the prefix "pregame" is not a booster's own key. TrackStorable builds it to get
// "pre_extra_moves" where the plain key would give "plus_extra_moves".
static constexpr AnalyticsMapping::Entry BOOSTER_NAMES[] = {
    {"SpoonBooster", "single_block_breaker"},
    {"OvenMittBooster", "swap_anywhere"},
    {"RollingPinBooster", "row_breaker"},
    {"PastryBagBooster", "column_breaker"},
    {"RainbowCakeBooster", "rainbow"},
    {"PlusTwoMovesBooster", "plus_extra_two_moves"},
    {"pregamePlusFiveMovesBooster", "pre_extra_moves"},
    {"PlusFiveMovesBooster", "plus_extra_moves"},
    {"PlusTenMovesBooster", "plus_extra_ten_moves"},
    {"BombBreakerBooster", "generic_bomb_breaker"},
    {"ColumnBreakerBooster", "generic_column_breaker"},
    {"RowBreakerBooster", "generic_row_breaker"},
    {"CrossBreakerBooster", "generic_x_breaker"},
    {"BeeBooster", "generic_bee"},
};
// The table's span only points into the array, so the array needs static storage.
const AnalyticsMapping::Table AnalyticsMapping::Boosters{BOOSTER_NAMES};

// These can't be derived by putting "timed_" before a name from Boosters: two extra moves are
// "plus_extra_two_moves" there, but "timed_plus_two_moves" here.
static constexpr AnalyticsMapping::Entry TIMED_REWARD_NAMES[] = {
    {"UnlimitedLives", "timed_unlimited_live"},
    {"UnlimitedBomb", "timed_generic_bomb_breaker"},
    {"UnlimitedRainbow", "timed_rainbow"},
    {"UnlimitedCross", "timed_generic_x_breaker"},
    {"UnlimitedColumn", "timed_generic_column_breaker"},
    {"UnlimitedRow", "timed_generic_row_breaker"},
    {"UnlimitedPlus5Moves", "timed_plus_extra_moves"},
    {"UnlimitedPlus2Moves", "timed_plus_two_moves"},
    {"DesperateBuy", "timed_plus_10_moves"},
    {"UnlimitedBees", "timed_generic_bee"},
    {"DailyDouble", "daily_double"},
};
const AnalyticsMapping::Table AnalyticsMapping::TimedRewards{TIMED_REWARD_NAMES};

static constexpr AnalyticsMapping::Entry ITEM_NAMES[] = {
    {"PrizeShopTickets", "tickets"},
    {"PlusFiveMovesBooster", "pre_extra_moves"},
    {"Hearts", "life"},
    {"DailySpins", "extra_spin_storeable"},
    {"BiscaneCalendarStreak", "buyback"},
    {"UnlimitedLives", "unlimited_lives"},
    {"GenericMovesReward", "moves"},
    {"PetRecharge", "pet_recharge"},
};
const AnalyticsMapping::Table AnalyticsMapping::Items{ITEM_NAMES};

// Several sources may share one name, as both streak models do with "Win Streak", so the mapping
// can't be reversed.
static constexpr AnalyticsMapping::Entry SOURCE_NAMES[] = {
    {"IncentivizedContentUpdate", "incentivized update"},
    {"DailySpinnerWidget", "Daily Spinner"},
    {"WendalBiscaneCalendarManager", "Biscane Calendar"},
    {"BiscaneWalkQuestModel", "Biscane Walk"},
    {"AirShipChallengeQuestModel", "Airship Challenge"},
    {"CrownRacePVPModel", "Crown Race"},
    {"TeamworkTreasurePVPModel", "Teamwork Treasure"},
    {"SweetRacePVPModel", "Sweet Race"},
    {"RainbowChallengePVPModel", "Rainbow Challenge"},
    {"SugarStreakQuestModel", "Win Streak"},
    {"SurfStreakQuestModel", "Win Streak"},
    {"StarBiscaneQuestModel", "Star Biscane"},
    {"TierChallengeQuestModel", "BakingChallenge"},
    {"TierChallengeOptInQuestModel", "BakingChallenge"},
    {"PrizeShopPurchaseContext", "Prize Shop"},
    {"OOLPlacementHandler", "OOL"},
    {"OOMPlacementHandler", "OOM"},
    {"OOMPlacementHandlerFailed", "OOM_fail"},
    {"EXSPlacementHandler", "DAILY_SPINNER"},
    {"PGBPlacementHandler", "PREGAME_BOOSTER"},
    {"EABPlacementHandler", "PREGAME_BOOSTER"},
    {"PIEPlacementHandler", "PREGAME_BOOSTER"},
    {"postgame", "Desperate Buys"},
};
const AnalyticsMapping::Table AnalyticsMapping::Sources{SOURCE_NAMES};

// Most keys are game names, but "Win Streak" and "Desperate Buys" are results of Sources.
// TrackImmediate relies on the entry for "Desperate Buys".
static constexpr AnalyticsMapping::Entry SOURCE_PREFIXES[] = {
    {"BiscaneWalkQuestModel", "cw"}, {"AirShipChallengeQuestModel", "ship"}, {"CrownRacePVPModel", "cr"},
    {"SugarStreakQuestModel", "ws"}, {"SurfStreakQuestModel", "ws"},         {"Win Streak", "ws"},
    {"Desperate Buys", "kp"},        {"StarBiscaneQuestModel", "sc"},
};
const AnalyticsMapping::Table AnalyticsMapping::Prefixes{SOURCE_PREFIXES};

}
