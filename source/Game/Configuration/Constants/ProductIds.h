/*
 * Names what the store can sell, in two separate ways. Items sold for coins are single constants
 * without a prefix, so that code can refer to each of them. Products sold for money are too many
 * for that and come as lists of full ids, which start with PRODUCT_PREFIX and are built on
 * request. WendalStorekitSku starts from the money list and adapts it to what the device's store
 * knows.
 */
#pragma once

#include <string>
#include <string_view>
#include <vector>

// The ids of everything that can be for sale. content/economy says what is, and for how much.
namespace Tarrowby {

namespace WendalStore {

// The ids of what is sold for coins. For what is sold for money, see RealMoneyIds.
struct WendalSku {
    // Apart from the two ids in camel case, the text of each item is its constant in lower case.
    // The timebox of the vault has another text, AirshipVault.
    static constexpr std::string_view ITEM_AIRSHIP_VAULT = "item_airship_vault";
    static constexpr std::string_view BAKING_CHALLENGE_OPT_IN = "baking_challenge_opt_in";
    // These are ids of things to buy. The booster itself is
    // WendalEventSpecificBoosters::BINGO_MARKER, with the text BingoMarker, so the id can't stand
    // in for the booster's name.
    static constexpr std::string_view BINGO_MARKER_1 = "bingo_marker_1";
    static constexpr std::string_view BINGO_MARKER_2 = "bingo_marker_2";
    static constexpr std::string_view BINGO_MARKER_3 = "bingo_marker_3";
    static constexpr std::string_view BUNDLE_THEMED_LARGE = "bundle_themed_large";
    static constexpr std::string_view BUNDLE_THEMED_SMALL = "bundle_themed_small";
    // One of the two ids in camel case, with dailyRewardKeepStreakItem below. An id made by
    // lowering the case of the constant would miss both.
    static constexpr std::string_view BISCANECALENDARBUYBACKITEM = "biscaneCalendarBuyBackItem";
    static constexpr std::string_view ITEM_DAILY_SPIN_15 = "item_daily_spin_15";
    static constexpr std::string_view ITEM_DAILY_SPIN_20 = "item_daily_spin_20";
    static constexpr std::string_view ITEM_DAILY_SPIN_25 = "item_daily_spin_25";
    static constexpr std::string_view DAILYREWARDKEEPSTREAKITEM = "dailyRewardKeepStreakItem";
    // The happy hour ids share the beginning item_bundle_ and the ending _happy_hour, but the part
    // between is no booster name: oven_mitt_booster here is OvenMittBooster in BoosterNames.h.
    static constexpr std::string_view ITEM_BUNDLE_GENERIC_BOMB_BREAKER_HAPPY_HOUR =
        "item_bundle_generic_bomb_breaker_happy_hour";
    static constexpr std::string_view ITEM_BUNDLE_OVEN_MITT_BOOSTER_HAPPY_HOUR =
        "item_bundle_oven_mitt_booster_happy_hour";
    static constexpr std::string_view ITEM_BUNDLE_PASTRY_BAG_BOOSTER_HAPPY_HOUR =
        "item_bundle_pastry_bag_booster_happy_hour";
    static constexpr std::string_view ITEM_BUNDLE_PLUS_EXTRA_MOVES_HAPPY_HOUR =
        "item_bundle_plus_extra_moves_happy_hour";
    static constexpr std::string_view ITEM_BUNDLE_RAINBOW_HAPPY_HOUR = "item_bundle_rainbow_happy_hour";
    static constexpr std::string_view ITEM_BUNDLE_ROLLING_PIN_BOOSTER_HAPPY_HOUR =
        "item_bundle_rolling_pin_booster_happy_hour";
    static constexpr std::string_view ITEM_BUNDLE_SPOON_BOOSTER_HAPPY_HOUR = "item_bundle_spoon_booster_happy_hour";
    // Numbered from 1 to 3, like the dual and the pre-level bundles below. Code that makes the id
    // from an index counted from 0 has to add 1.
    static constexpr std::string_view ITEM_BUNDLE_DESPERATE_BUY_1 = "item_bundle_desperate_buy_1";
    static constexpr std::string_view ITEM_BUNDLE_DESPERATE_BUY_2 = "item_bundle_desperate_buy_2";
    static constexpr std::string_view ITEM_BUNDLE_DESPERATE_BUY_3 = "item_bundle_desperate_buy_3";
    // The bad and the good bundles have the same numbers, 1 to 3, so a number alone doesn't
    // identify one: item_bundle_dual_bad_2 and item_bundle_dual_good_2 are different items.
    static constexpr std::string_view ITEM_BUNDLE_DUAL_BAD_1 = "item_bundle_dual_bad_1";
    static constexpr std::string_view ITEM_BUNDLE_DUAL_BAD_2 = "item_bundle_dual_bad_2";
    static constexpr std::string_view ITEM_BUNDLE_DUAL_BAD_3 = "item_bundle_dual_bad_3";
    static constexpr std::string_view ITEM_BUNDLE_DUAL_GOOD_1 = "item_bundle_dual_good_1";
    static constexpr std::string_view ITEM_BUNDLE_DUAL_GOOD_2 = "item_bundle_dual_good_2";
    static constexpr std::string_view ITEM_BUNDLE_DUAL_GOOD_3 = "item_bundle_dual_good_3";
    // The island bundles come in four groups of eight, 32 ids in all, each made of
    // item_bundle_island_, the group and a number from 1 to 8. The third for lapsed payers, for
    // example, is item_bundle_island_lapsed_payer_3.
    static constexpr std::string_view ITEM_BUNDLE_ISLAND_ACTIVE_PAYER_HIGH_1 = "item_bundle_island_active_payer_high_1";
    static constexpr std::string_view ITEM_BUNDLE_ISLAND_ACTIVE_PAYER_HIGH_2 = "item_bundle_island_active_payer_high_2";
    static constexpr std::string_view ITEM_BUNDLE_ISLAND_ACTIVE_PAYER_HIGH_3 = "item_bundle_island_active_payer_high_3";
    static constexpr std::string_view ITEM_BUNDLE_ISLAND_ACTIVE_PAYER_HIGH_4 = "item_bundle_island_active_payer_high_4";
    static constexpr std::string_view ITEM_BUNDLE_ISLAND_ACTIVE_PAYER_HIGH_5 = "item_bundle_island_active_payer_high_5";
    static constexpr std::string_view ITEM_BUNDLE_ISLAND_ACTIVE_PAYER_HIGH_6 = "item_bundle_island_active_payer_high_6";
    static constexpr std::string_view ITEM_BUNDLE_ISLAND_ACTIVE_PAYER_HIGH_7 = "item_bundle_island_active_payer_high_7";
    static constexpr std::string_view ITEM_BUNDLE_ISLAND_ACTIVE_PAYER_HIGH_8 = "item_bundle_island_active_payer_high_8";
    // This group has atv before the number, while the high group goes straight from high to the
    // number. Putting low in place of high in an id therefore doesn't give a valid one.
    static constexpr std::string_view ITEM_BUNDLE_ISLAND_ACTIVE_PAYER_LOW_ATV_1 =
        "item_bundle_island_active_payer_low_atv_1";
    static constexpr std::string_view ITEM_BUNDLE_ISLAND_ACTIVE_PAYER_LOW_ATV_2 =
        "item_bundle_island_active_payer_low_atv_2";
    static constexpr std::string_view ITEM_BUNDLE_ISLAND_ACTIVE_PAYER_LOW_ATV_3 =
        "item_bundle_island_active_payer_low_atv_3";
    static constexpr std::string_view ITEM_BUNDLE_ISLAND_ACTIVE_PAYER_LOW_ATV_4 =
        "item_bundle_island_active_payer_low_atv_4";
    static constexpr std::string_view ITEM_BUNDLE_ISLAND_ACTIVE_PAYER_LOW_ATV_5 =
        "item_bundle_island_active_payer_low_atv_5";
    static constexpr std::string_view ITEM_BUNDLE_ISLAND_ACTIVE_PAYER_LOW_ATV_6 =
        "item_bundle_island_active_payer_low_atv_6";
    static constexpr std::string_view ITEM_BUNDLE_ISLAND_ACTIVE_PAYER_LOW_ATV_7 =
        "item_bundle_island_active_payer_low_atv_7";
    static constexpr std::string_view ITEM_BUNDLE_ISLAND_ACTIVE_PAYER_LOW_ATV_8 =
        "item_bundle_island_active_payer_low_atv_8";
    static constexpr std::string_view ITEM_BUNDLE_ISLAND_LAPSED_PAYER_1 = "item_bundle_island_lapsed_payer_1";
    static constexpr std::string_view ITEM_BUNDLE_ISLAND_LAPSED_PAYER_2 = "item_bundle_island_lapsed_payer_2";
    static constexpr std::string_view ITEM_BUNDLE_ISLAND_LAPSED_PAYER_3 = "item_bundle_island_lapsed_payer_3";
    static constexpr std::string_view ITEM_BUNDLE_ISLAND_LAPSED_PAYER_4 = "item_bundle_island_lapsed_payer_4";
    static constexpr std::string_view ITEM_BUNDLE_ISLAND_LAPSED_PAYER_5 = "item_bundle_island_lapsed_payer_5";
    static constexpr std::string_view ITEM_BUNDLE_ISLAND_LAPSED_PAYER_6 = "item_bundle_island_lapsed_payer_6";
    static constexpr std::string_view ITEM_BUNDLE_ISLAND_LAPSED_PAYER_7 = "item_bundle_island_lapsed_payer_7";
    static constexpr std::string_view ITEM_BUNDLE_ISLAND_LAPSED_PAYER_8 = "item_bundle_island_lapsed_payer_8";
    static constexpr std::string_view ITEM_BUNDLE_ISLAND_NON_PAYER_1 = "item_bundle_island_non_payer_1";
    static constexpr std::string_view ITEM_BUNDLE_ISLAND_NON_PAYER_2 = "item_bundle_island_non_payer_2";
    static constexpr std::string_view ITEM_BUNDLE_ISLAND_NON_PAYER_3 = "item_bundle_island_non_payer_3";
    static constexpr std::string_view ITEM_BUNDLE_ISLAND_NON_PAYER_4 = "item_bundle_island_non_payer_4";
    static constexpr std::string_view ITEM_BUNDLE_ISLAND_NON_PAYER_5 = "item_bundle_island_non_payer_5";
    static constexpr std::string_view ITEM_BUNDLE_ISLAND_NON_PAYER_6 = "item_bundle_island_non_payer_6";
    static constexpr std::string_view ITEM_BUNDLE_ISLAND_NON_PAYER_7 = "item_bundle_island_non_payer_7";
    static constexpr std::string_view ITEM_BUNDLE_ISLAND_NON_PAYER_8 = "item_bundle_island_non_payer_8";
    // Extreme and hard levels have three ids each. The products for money that start with
    // hardextreme_offer_ cover both kinds of level in one name.
    static constexpr std::string_view ITEM_BUNDLE_PRE_LEVEL_EXTREME_1 = "item_bundle_pre_level_extreme_1";
    static constexpr std::string_view ITEM_BUNDLE_PRE_LEVEL_EXTREME_2 = "item_bundle_pre_level_extreme_2";
    static constexpr std::string_view ITEM_BUNDLE_PRE_LEVEL_EXTREME_3 = "item_bundle_pre_level_extreme_3";
    static constexpr std::string_view ITEM_BUNDLE_PRE_LEVEL_HARD_1 = "item_bundle_pre_level_hard_1";
    static constexpr std::string_view ITEM_BUNDLE_PRE_LEVEL_HARD_2 = "item_bundle_pre_level_hard_2";
    static constexpr std::string_view ITEM_BUNDLE_PRE_LEVEL_HARD_3 = "item_bundle_pre_level_hard_3";
    // The number is part of the id and isn't read from it here. These five are separate from LIFE
    // below, whose text is life without a number.
    static constexpr std::string_view LIVES_1 = "lives_1";
    static constexpr std::string_view LIVES_2 = "lives_2";
    static constexpr std::string_view LIVES_3 = "lives_3";
    static constexpr std::string_view LIVES_4 = "lives_4";
    static constexpr std::string_view LIVES_5 = "lives_5";
    static constexpr std::string_view ITEM_REQUEST_LIVES = "item_request_lives";
    static constexpr std::string_view ITEM_SEND_LIVES = "item_send_lives";
    static constexpr std::string_view ITEM_UNLIMITED_LIVES = "item_unlimited_lives";
    static constexpr std::string_view ITEM_VIDEO_AD_LIVES = "item_video_ad_lives";
    // The item to buy. The currency of the same constant name in Store::Currencies has the text
    // PetRecharge, so mind which of the two a function expects.
    static constexpr std::string_view PET_RECHARGE = "pet_recharge";
    static constexpr std::string_view PRIZE_SHOP_PURCHASE = "prize_shop_purchase";
    // Not the same item as GENERIC_COLUMN_BREAKER, whose text generic_column_breaker ends with
    // this one. The row breakers are paired in the same way, so compare whole ids.
    static constexpr std::string_view COLUMN_BREAKER = "column_breaker";
    static constexpr std::string_view ROW_BREAKER = "row_breaker";
    static constexpr std::string_view SINGLE_BLOCK_BREAKER = "single_block_breaker";
    static constexpr std::string_view SWAP_ANYWHERE = "swap_anywhere";
    // The same text as Store::Currencies::HEARTS_LEGACY, so the text alone doesn't tell an item
    // from a currency's old key.
    static constexpr std::string_view LIFE = "life";
    static constexpr std::string_view GENERIC_BEE = "generic_bee";
    static constexpr std::string_view GENERIC_BOMB_BREAKER = "generic_bomb_breaker";
    static constexpr std::string_view GENERIC_COLUMN_BREAKER = "generic_column_breaker";
    static constexpr std::string_view GENERIC_ROW_BREAKER = "generic_row_breaker";
    static constexpr std::string_view GENERIC_X_BREAKER = "generic_x_breaker";
    static constexpr std::string_view PLUS_EXTRA_MOVES = "plus_extra_moves";
    static constexpr std::string_view PLUS_EXTRA_TWO_MOVES = "plus_extra_two_moves";
    static constexpr std::string_view RAINBOW = "rainbow";
    // The item has the ending _item; the booster TreasureHuntV2StreakRepair in BoosterNames.h is
    // named without it.
    static constexpr std::string_view TREASURE_HUNT_V2_STREAK_REPAIR_ITEM = "treasure_hunt_v2_streak_repair_item";

    // The prefix of the ids of everything that is sold for money.
    static constexpr std::string_view PRODUCT_PREFIX = "com.pelloq.tarrowby.";

    // The price points first, then the named products, all with the prefix. The list is built anew
    // on each call and belongs to the caller, so keep it when it is needed repeatedly.
    static std::vector<std::string> RealMoneyIds();
    // Products that are nothing but a price, such as "com.pelloq.tarrowby.4_99", from the cheapest.
    static std::vector<std::string> PricePoints();
};

// Kept apart from WendalSku because the two lists differ in both directions: this one lacks some
// ids of RealMoneyIds and has two that are not there, such as snackpack15 in lower case.
struct WendalStorekitSku {
    // All products that the store of the device is asked for.
    static std::vector<std::string> All();
};

}

}
