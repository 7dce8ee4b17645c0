/*
 * Maps the number of a debug group to its title and to the key that its open state is saved under.
 * Both lookups go through one constant table: DebugGroupOf searches it by number, and each public
 * method returns one field of the row it finds. A number without a row gets the first row, so
 * callers need no error case. The description of the enum at the end is a separate list, which the
 * lookups don't use.
 */
#include "Game/UI/DebugTools/DebugMenuGroupTypes.h"

#include "Foundation/Describe.h"

#include <algorithm>

namespace Tarrowby {

namespace {

using Groups = DebugMenuGroupTypes;

// One row of the table. The views point at string literals, which live as long as the program, so
// they can be returned without a copy.
struct DebugGroup {
    Groups::Id id;
    std::string_view title;
    // Can't be computed from the title or the enumerator: GAME_PROGRESS, for example, has the key
    // "expand_progress".
    std::string_view key;
};

// DEFAULT must stay the first row, because DebugGroupOf falls back on it by position. The order of
// the other rows doesn't matter to the lookup. If two rows had the same number, only the first
// would be found. An enumerator without a row would still compile, but get the default title and
// key.
constexpr DebugGroup debugGroups[] = {
    {Groups::DEFAULT, "Default Group", "expand_default"},
    {Groups::EVENT, "Events", "expand_event"},
    {Groups::PIGGY, "Piggy Bank", "expand_piggy"},
    {Groups::INVENTORY, "Inventory", "expand_inventory"},
    {Groups::GAME_PROGRESS, "Game Progress", "expand_progress"},
    {Groups::PRIZE_SHOP, "Prize Shop", "expand_prize_shop"},
    {Groups::CURRENT_LEVEL, "Current Level", "expand_current_level"},
    {Groups::ACTIVE_TESTS, "Active Experiments", "expand_active_tests"},
    {Groups::PVP, "PVP", "expand_pvp"},
    {Groups::STAMP_CARD, "Stamp Card", "expand_stamp_card"},
    {Groups::LEVEL_TUNING, "Level Tuning", "expand_tuning"},
    {Groups::THEME, "Theme", "expand_theme"},
    {Groups::STORE, "Store", "expand_store"},
    {Groups::CRAFTING, "Crafting", "expand_default"},
    {Groups::BINGO, "Bingo", "expand_bingo"},
    {Groups::PROGRESSION, "Progression", "expand_progression"},
    {Groups::ACHIEVEMENT, "Achievements", "expand_default"},
    {Groups::CHOCOLATE_BOX, "ChocolateBox", "expand_chocolateBox"},
    {Groups::TAVRO_AND_GS_CONFIG, "Tavro and GS Config", "expand_tavro_and_gs_config"},
    {Groups::GS_CONFIG, "GS Config", "expand_gs_config"},
    {Groups::SEASONAL_REWARDS, "Seasonal Rewards", "expand_seasonal_reward"},
    {Groups::SOAK_TESTER, "Soak Tester", "expand_soak_tester"},
    {Groups::TAVRO_DEVICE_GROUP, "Tavro Device Group", "expand_tavro_device_group"},
    {Groups::LOCAL_NOTIFICATIONS, "Local Notifications", "expand_local_notifications"},
    {Groups::SAVE_STATE_TOOL, "Save State Tool", "expand_save_state_tool"},
    {Groups::ADS_SKIP, "Skip Ad Play", "expand_ads_skip"},
    {Groups::ZEDEDA_DELIVERIES, "Zededa Deliveries", "expand_zededa_deliveries"},
    {Groups::CLUBS, "Clubs", "expand_clubs_widgets"},
    {Groups::GEM, "GEM", "expand_gem_widgets"},
    {Groups::OFFERS, "Offers", "expand_offers"},
    {Groups::BATTLE_PASS, "Battle Pass", "expand_battle_pass"},
    {Groups::LEAGUES, "Leagues", "leagues_clubs_widgets"},
    {Groups::SUGAR_SPRINT_V2, "Vazed Urerad V2", "expand_sugar_sprint_v2"},
    {Groups::DONUT_BREAK, "Dadav Uvori", "expand_donut_break"},
    {Groups::DAILY_REWARD, "Daily Reward", "expand_daily_reward"},
    {Groups::LADDER_SALES, "Ladder Sales", "expand_ladder_sales"},
    {Groups::CONFIG_WATCHER, "Config Watcher", "expand_config_watcher"},
    {Groups::RIRA_SALE, "Daveviru", "expand_rira_sale"},
    {Groups::TREASURE_HUNT_V2, "Treasure Hunt V2", "expand_treasure_hunt_v2"},
    {Groups::BISCANE_CLIMB, "Biscane Climb", "expand_biscane_climb"},
    {Groups::BAB_SALE, "Babsale", "exapnd_bab_sale"},
    {Groups::DAILY_SPECIAL_V2, "Daily Specials V2", "expand_daily_specials_v2"},
    {Groups::ACCELERATOR, "Accelerator", "expand_accelerator"},
};

// Takes a plain number, so values outside the enum can be passed. The numbers have gaps: 15 lies
// between BINGO (14) and PROGRESSION (16), matches no row and gives the DEFAULT row.
const DebugGroup &DebugGroupOf(int32_t id) {
    // Searches by the id field, since a number is not an index into the table: PROGRESSION is 16,
    // but its row has index 15.
    const auto *group = std::ranges::find(debugGroups, id, &DebugGroup::id);
    return group == std::end(debugGroups) ? debugGroups[0] : *group;
}

}

std::string_view DebugMenuGroupTypes::GroupString(int32_t id) { return DebugGroupOf(id).title; }
// For 13 (CRAFTING) this is "expand_default", as for DEFAULT and ACHIEVEMENT, so these three share
// what is saved under it.
std::string_view DebugMenuGroupTypes::GroupExpandedKey(int32_t id) { return DebugGroupOf(id).key; }

// Ties each number to its name in text. A new group needs an entry here as well as a row in
// debugGroups, since neither list is derived from the other.
DESCRIBED_ENUM(DebugMenuGroupTypes::Id, "Tarrowby.DebugMenuGroupTypes", {"DEFAULT", Groups::DEFAULT},
               {"EVENT", Groups::EVENT}, {"PIGGY", Groups::PIGGY}, {"INVENTORY", Groups::INVENTORY},
               {"GAME_PROGRESS", Groups::GAME_PROGRESS}, {"PRIZE_SHOP", Groups::PRIZE_SHOP},
               {"CURRENT_LEVEL", Groups::CURRENT_LEVEL}, {"ACTIVE_TESTS", Groups::ACTIVE_TESTS}, {"PVP", Groups::PVP},
               {"STAMP_CARD", Groups::STAMP_CARD}, {"LEVEL_TUNING", Groups::LEVEL_TUNING}, {"THEME", Groups::THEME},
               {"STORE", Groups::STORE}, {"CRAFTING", Groups::CRAFTING}, {"BINGO", Groups::BINGO},
               {"PROGRESSION", Groups::PROGRESSION}, {"ACHIEVEMENT", Groups::ACHIEVEMENT},
               {"CHOCOLATE_BOX", Groups::CHOCOLATE_BOX}, {"TAVRO_AND_GS_CONFIG", Groups::TAVRO_AND_GS_CONFIG},
               {"GS_CONFIG", Groups::GS_CONFIG}, {"SEASONAL_REWARDS", Groups::SEASONAL_REWARDS},
               {"SOAK_TESTER", Groups::SOAK_TESTER}, {"TAVRO_DEVICE_GROUP", Groups::TAVRO_DEVICE_GROUP},
               {"LOCAL_NOTIFICATIONS", Groups::LOCAL_NOTIFICATIONS}, {"SAVE_STATE_TOOL", Groups::SAVE_STATE_TOOL},
               {"ADS_SKIP", Groups::ADS_SKIP}, {"ZEDEDA_DELIVERIES", Groups::ZEDEDA_DELIVERIES},
               {"CLUBS", Groups::CLUBS}, {"GEM", Groups::GEM}, {"OFFERS", Groups::OFFERS},
               {"BATTLE_PASS", Groups::BATTLE_PASS}, {"LEAGUES", Groups::LEAGUES},
               {"SUGAR_SPRINT_V2", Groups::SUGAR_SPRINT_V2}, {"DONUT_BREAK", Groups::DONUT_BREAK},
               {"DAILY_REWARD", Groups::DAILY_REWARD}, {"LADDER_SALES", Groups::LADDER_SALES},
               {"CONFIG_WATCHER", Groups::CONFIG_WATCHER}, {"RIRA_SALE", Groups::RIRA_SALE},
               {"TREASURE_HUNT_V2", Groups::TREASURE_HUNT_V2}, {"BISCANE_CLIMB", Groups::BISCANE_CLIMB},
               {"BAB_SALE", Groups::BAB_SALE}, {"DAILY_SPECIAL_V2", Groups::DAILY_SPECIAL_V2},
               {"ACCELERATOR", Groups::ACCELERATOR})

}
