/*
 * Gives the badges' names as compile-time constants, so that code can refer to a badge without
 * repeating its text. There is no state and nothing to call. A badge is known by the text, not by
 * the constant: renaming a constant affects only the code that uses it, while changing its text
 * makes it a different name for any configuration that lists the old one.
 */
#pragma once

#include <string_view>

// The names of the badges on the map. BadgePlacementConfig lists them in the order in which the badges are shown.
namespace Tarrowby {

// The views point to string literals, which last as long as the program, so they can be copied and
// kept freely.
struct BadgeModel {
    static constexpr std::string_view AIRSHIP_CHALLENGE = "airshipChallenge";
    static constexpr std::string_view AIRSHIP_CHASE = "airshipChase";
    static constexpr std::string_view AIRSHIP_VAULT = "airshipVault";
    static constexpr std::string_view BAKING_CHALLENGE = "bakingChallenge";
    static constexpr std::string_view BATTLE_LEADERBOARD = "battleLeaderboard";
    static constexpr std::string_view BINGO_CHALLENGE = "bingoChallenge";
    static constexpr std::string_view BINGO_V2 = "bingoV2";
    static constexpr std::string_view DAVE_VIRU = "daveViru";
    // The capitals in the text don't follow from the constant: BOOST_ACOIN stands for
    // "boostACoin", not "boostAcoin". The same holds for the three names after it.
    static constexpr std::string_view BOOST_ACOIN = "boostACoin";
    static constexpr std::string_view BOOST_AMOVE = "boostAMove";
    static constexpr std::string_view BOOST_ATICKET = "boostATicket";
    static constexpr std::string_view BUILD_ABUNDLE = "buildABundle";
    // Stands between names with B and C, so the list isn't strictly alphabetical. Search all of it
    // before adding a name.
    static constexpr std::string_view HINT_WORDS = "hintWords";
    static constexpr std::string_view CHEF_SPECIAL = "chefSpecial";
    static constexpr std::string_view COLOR_SCRAMBLE = "colorScramble";
    static constexpr std::string_view BISCANE_CLIMB = "biscaneClimb";
    static constexpr std::string_view BISCANE_TIME = "biscaneTime";
    static constexpr std::string_view BISCANE_WALK = "biscaneWalk";
    static constexpr std::string_view CRM_MAP_READY_ACTION = "crmMapReadyAction";
    static constexpr std::string_view CRM_SALE_ACTION = "crmSaleAction";
    static constexpr std::string_view CROWN_RACE = "crownRace";
    // This text is also the beginning of the next one, "dailySpecialsV2". Names must be compared
    // as a whole, as a test of the beginning would take one badge for the other.
    static constexpr std::string_view DAILY_SPECIALS = "dailySpecials";
    static constexpr std::string_view DAILY_SPECIALS_V2 = "dailySpecialsV2";
    static constexpr std::string_view DESPERATE_BUY = "desperateBuy";
    static constexpr std::string_view DADAV_UVORI = "dadavUvori";
    static constexpr std::string_view DUAL_OFFERS = "dualOffers";
    static constexpr std::string_view FLEXIBLE_SIDE_CONTENT = "flexibleSideContent";
    static constexpr std::string_view HAPPY_HOUR = "happyHour";
    static constexpr std::string_view INSTALL_RETENSION = "installRetension";
    // There is no constant without the V2 beside this one, unlike for the daily specials.
    static constexpr std::string_view ISLAND_V2 = "islandV2";
    static constexpr std::string_view KENO = "keno";
    static constexpr std::string_view LADDER_SALE = "ladderSale";
    static constexpr std::string_view LAPSED_USER = "lapsedUser";
    static constexpr std::string_view LEADERBOARD_EVENT_GEM_PVP = "leaderboardEventGemPvp";
    static constexpr std::string_view LEADERBOARD_MULTIPLIER_GEM_PVP = "leaderboardMultiplierGemPvp";
    static constexpr std::string_view RADOVEV_IREV = "radovevIrev";
    static constexpr std::string_view MAGIC_MIXING_BOWL = "magicMixingBowl";
    // The beginning of the two names that follow, which are badges of their own: listing this one
    // doesn't list them.
    static constexpr std::string_view MODULAR_FLYER = "modularFlyer";
    static constexpr std::string_view MODULAR_FLYER_EVENT = "modularFlyerEvent";
    static constexpr std::string_view MODULAR_FLYER_SALE = "modularFlyerSale";
    static constexpr std::string_view PASTRY_CLASS = "pastryClass";
    static constexpr std::string_view PASTRY_PASS = "pastryPass";
    static constexpr std::string_view PIGGY_BANK = "piggyBank";
    static constexpr std::string_view TEMPLATE_SALE_ACTION = "templateSaleAction";
    static constexpr std::string_view RAINBOW_CAKE_LEADERBOARD_GEM_PVP = "rainbowCakeLeaderboardGemPvp";
    static constexpr std::string_view RAINBOW_CHALLENGE = "rainbowChallenge";
    static constexpr std::string_view STARTER_PACK = "starterPack";
    static constexpr std::string_view STAR_BISCANE = "starBiscane";
    static constexpr std::string_view VAZED_URERAD_V2 = "vazedUreradV2";
    static constexpr std::string_view SUGAR_STREAK = "sugarStreak";
    static constexpr std::string_view SURF_STREAK = "surfStreak";
    static constexpr std::string_view SWEET_RACE = "sweetRace";
    static constexpr std::string_view TEAMWORK_TREASURE = "teamworkTreasure";
    static constexpr std::string_view TIMED_EVENTS = "timedEvents";
    // As with the daily specials, this name and its V2 are two separate badges that differ only in
    // their ending.
    static constexpr std::string_view TREASURE_HUNT = "treasureHunt";
    static constexpr std::string_view TREASURE_HUNT_V2 = "treasureHuntV2";
    static constexpr std::string_view WELCOME = "welcome";
    // Has capitals inside, unlike the airship id "airship_zozivaduvuvire", so neither text can be
    // made from the other by just changing the prefix.
    static constexpr std::string_view ZOZIV_AD_UVUVIRE = "zozivAdUvuvire";
};

}
