/*
 * Fixes the texts by which boosters, tickets and free-for-a-time rewards are known, as
 * compile-time views of string literals that stay valid for the whole run and can be kept without
 * copying. The structs hold no data and serve as scopes; one that derives from another also offers
 * the names of its base. Because these texts stand in stored state and configuration, a constant
 * can be renamed freely, but a changed text no longer matches what was stored under the old one.
 * The one piece of logic tells the boosters that fly to the move counter from the others.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

// The boosters by name, as the player's state, rewards and the configuration have them. Player/Boosters.h sorts them
// into groups.
namespace Tarrowby {

// The constants can't be turned into their texts by changing case: OVENMITT is one word here, but
// its text is OvenMittBooster.
struct WendalInGameBoosters {
    static constexpr std::string_view SPOON = "SpoonBooster";
    static constexpr std::string_view OVENMITT = "OvenMittBooster";
    static constexpr std::string_view ROLLINGPIN = "RollingPinBooster";
    static constexpr std::string_view PASTRYBAG = "PastryBagBooster";
};

// The number of moves is a word here but a digit in the matching unlimited rewards:
// PlusFiveMovesBooster goes with UnlimitedPlus5Moves. Neither text can be made from the other by
// adding a prefix.
struct WendalKeepPlayingBoosters {
    static constexpr std::string_view PLUS_ONE_MOVE = "PlusOneMoveBooster";
    static constexpr std::string_view PLUS_TWO_MOVES = "PlusTwoMovesBooster";
    static constexpr std::string_view PLUS_THREE_MOVES = "PlusThreeMovesBooster";
    static constexpr std::string_view PLUS_FOUR_MOVES = "PlusFourMovesBooster";
    static constexpr std::string_view PLUS_FIVE_MOVES = "PlusFiveMovesBooster";
    static constexpr std::string_view PLUS_TEN_MOVES = "PlusTenMovesBooster";
    static constexpr std::string_view DB_PLUS_X_MOVES = "DbPlusXMovesBooster";
};

// Through the base, WendalPreGameBoosters::PLUS_ONE_MOVE is the same constant as
// WendalKeepPlayingBoosters::PLUS_ONE_MOVE. A constant of the same name added here would hide the
// inherited one.
struct WendalPreGameBoosters : WendalKeepPlayingBoosters {
    static constexpr std::string_view RAINBOW_CAKE = "RainbowCakeBooster";
    static constexpr std::string_view SUPER_RAINBOW_CAKE = "SuperRainbowCakeBooster";
    static constexpr std::string_view BOMB_BREAKER = "BombBreakerBooster";
    static constexpr std::string_view CROSS_BREAKER = "CrossBreakerBooster";
    static constexpr std::string_view ROW_BREAKER = "RowBreakerBooster";
    static constexpr std::string_view COLUMN_BREAKER = "ColumnBreakerBooster";
    static constexpr std::string_view BEE = "BeeBooster";
    // Compare these names whole: NewMechanicRowBreakerBooster contains RowBreakerBooster, so a
    // search for a part would take one for the other.
    static constexpr std::string_view NEW_MECHANIC_COLUMN_BREAKER = "NewMechanicColumnBreakerBooster";
    static constexpr std::string_view NEW_MECHANIC_ROW_BREAKER = "NewMechanicRowBreakerBooster";
    static constexpr std::string_view NEW_MECHANIC_BOMB_BREAKER = "NewMechanicBombBreakerBooster";

    // Boosters that add moves don't land on the board: the effect with this id carries them to the counter.
    static std::optional<int32_t> BoosterToCanvasEffect(std::string_view name);
    // Tests whether an id was found, not its value, so an effect with the id 0 counts too. Code
    // that also needs the id can call BoosterToCanvasEffect once and test the optional.
    static bool IsCanvasEffect(std::string_view name) { return BoosterToCanvasEffect(name).has_value(); }
};

// These texts don't end in Booster, and one is in lower case with underscores, so the form of a
// name doesn't tell whether it is a booster.
struct WendalEventSpecificBoosters {
    static constexpr std::string_view BINGO_MARKER = "BingoMarker";
    static constexpr std::string_view TREASURE_HUNT_V2_STREAK_REPAIR = "TreasureHuntV2StreakRepair";
    static constexpr std::string_view BINGO_V2_SPIN_TOKEN_REWARD = "BingoV2SpinTokenReward";
    static constexpr std::string_view HINT_WORD_GUESS_REWARD = "hint_word_guess";
};

struct WendalSweepsTicketBoosters {
    static constexpr std::string_view PASTRY_CLASS_TICKET = "PastryClassTicket";
    static constexpr std::string_view PASTRY_CLASS_BONUS_TICKET = "PastryClassBonusTicket";
    static constexpr std::string_view CHEFS_SPECIAL_TICKET = "ChefSpecialTicket";
    // The same text as Store::Currencies::ZAU_TICKETS, so the text alone can't tell the two apart.
    // Both constants have to change together.
    static constexpr std::string_view ZOZIV_AD_UVUVIRE_TICKETS = "ZauTickets";
};

// The ids of timeboxes that make something free.
struct UnlimitedRewardsType {
    static constexpr std::string_view DAILY_DOUBLE = "DailyDouble";
    static constexpr std::string_view UNLIMITED_LIVES = "UnlimitedLives";
};

// The kind of booster is shortened here, as in UnlimitedBomb for BombBreakerBooster, so a mapping
// between the two has to be written out pair by pair.
struct WendalUnlimitedRewardsType : UnlimitedRewardsType {
    static constexpr std::string_view UNLIMITED_BOMB = "UnlimitedBomb";
    static constexpr std::string_view UNLIMITED_RAINBOW = "UnlimitedRainbow";
    static constexpr std::string_view UNLIMITED_SUPER_RAINBOW = "UnlimitedSuperRainbow";
    static constexpr std::string_view UNLIMITED_CROSS = "UnlimitedCross";
    static constexpr std::string_view UNLIMITED_COLUMN = "UnlimitedColumn";
    static constexpr std::string_view UNLIMITED_ROW = "UnlimitedRow";
    static constexpr std::string_view UNLIMITED_PLUS_5 = "UnlimitedPlus5Moves";
    static constexpr std::string_view UNLIMITED_PLUS_4 = "UnlimitedPlus4Moves";
    static constexpr std::string_view UNLIMITED_PLUS_3 = "UnlimitedPlus3Moves";
    static constexpr std::string_view UNLIMITED_PLUS_2 = "UnlimitedPlus2Moves";
    static constexpr std::string_view UNLIMITED_PLUS_1 = "UnlimitedPlus1Move";
    static constexpr std::string_view UNLIMITED_BEES = "UnlimitedBees";
    static constexpr std::string_view UNLIMITED_NEW_MECHANIC_COLUMN = "UnlimitedNewMechanicColumn";
    static constexpr std::string_view UNLIMITED_NEW_MECHANIC_ROW = "UnlimitedNewMechanicRow";
    static constexpr std::string_view UNLIMITED_NEW_MECHANIC_BOMB = "UnlimitedNewMechanicBomb";
};

struct FeaturedUnlimitedRewardsType : UnlimitedRewardsType {
    // The store's entry point DESPERATEBUY and the offer location desperateBuy differ from this
    // text in case, and a comparison of string views heeds case.
    static constexpr std::string_view DESPERATE_BUY = "DesperateBuy";
};

}
