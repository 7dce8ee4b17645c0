/*
 * Gives names in code to the strings that identify the templates of the welcome screen's tiles and
 * banners. The structs add no data to their instances and serve as scopes for constants, grouped
 * by inheritance. A template's definition carries such a key as its type, and a banner's layout
 * carries the key of the template to use, so the same text has to stand in the authored data. The
 * installer joins the definitions of tiles and banners into one list, and WelcomeManager keeps one
 * template for a key, so a key has to be unique across the groups, not just within its struct.
 */
#pragma once

#include "Game/UI/Templates/FactoryProductType.h"

#include <string_view>

// The keys of the welcome screen's tiles and banners.
namespace Tarrowby {

// The common base of the groups. It declares no keys, so that a group shows only its own keys and
// those of a group it derives from.
struct WelcomeScreenItemType : FactoryProductType {};

// The keys of tiles. The text of a key repeats the constant's name, so a key met in data or in a
// log can be searched for in the code. A constant may be renamed with the compiler's help, but a
// changed text no longer matches the definitions authored with the old one. The views point to
// literals, which live as long as the program, so they can be kept without copying.
struct WelcomeEventType : WelcomeScreenItemType {
    static constexpr std::string_view WELCOME_EVENT_DAILY_SPECIAL = "WELCOME_EVENT_DAILY_SPECIAL";
    // The other keys of this struct begin with this text. WelcomeManager looks at whole keys when
    // it drops duplicates, so this one does not collide with the longer ones.
    static constexpr std::string_view WELCOME_EVENT = "WELCOME_EVENT";
    static constexpr std::string_view WELCOME_EVENT_BISCANE_TIME = "WELCOME_EVENT_BISCANE_TIME";
    static constexpr std::string_view WELCOME_EVENT_ZOZIV_AD_UVUVIRE = "WELCOME_EVENT_ZOZIV_AD_UVUVIRE";
    static constexpr std::string_view WELCOME_EVENT_PRIZE_SHOP = "WELCOME_EVENT_PRIZE_SHOP";
    static constexpr std::string_view WELCOME_EVENT_STAMP_CARD = "WELCOME_EVENT_STAMP_CARD";
    static constexpr std::string_view WELCOME_EVENT_DESPERATE_BUY = "WELCOME_EVENT_DESPERATE_BUY";
    static constexpr std::string_view WELCOME_EVENT_PIGGY_BANK = "WELCOME_EVENT_PIGGY_BANK";
    static constexpr std::string_view WELCOME_EVENT_TIMED_REWARDS = "WELCOME_EVENT_TIMED_REWARDS";
    static constexpr std::string_view WELCOME_EVENT_BOOST_A_REWARD = "WELCOME_EVENT_BOOST_A_REWARD";
    static constexpr std::string_view WELCOME_EVENT_HAPPY_HOUR = "WELCOME_EVENT_HAPPY_HOUR";
    static constexpr std::string_view WELCOME_EVENT_BINGO_CHALLENGE = "WELCOME_EVENT_BINGO_CHALLENGE";
    // Names the tile's template only. The banner has WELCOME_FEATURED_PVP, so the two can be
    // authored independently of each other.
    static constexpr std::string_view WELCOME_EVENT_PVP = "WELCOME_EVENT_PVP";
    static constexpr std::string_view WELCOME_EVENT_TIER_CHALLENGE = "WELCOME_EVENT_TIER_CHALLENGE";
    static constexpr std::string_view WELCOME_EVENT_LEVEL_POMBLE = "WELCOME_EVENT_LEVEL_POMBLE";
    static constexpr std::string_view WELCOME_EVENT_RULO_PUZZLE = "WELCOME_EVENT_RULO_PUZZLE";
    static constexpr std::string_view WELCOME_EVENT_DONUT_DELIVERY = "WELCOME_EVENT_DONUT_DELIVERY";
    static constexpr std::string_view WELCOME_EVENT_DIZODO_VAZU = "WELCOME_EVENT_DIZODO_VAZU";
    static constexpr std::string_view WELCOME_EVENT_VUDAVERO = "WELCOME_EVENT_VUDAVERO";
    static constexpr std::string_view WELCOME_EVENT_PASTRY_CLASS = "WELCOME_EVENT_PASTRY_CLASS";
    static constexpr std::string_view WELCOME_EVENT_PEGFALL = "WELCOME_EVENT_PEGFALL";
    static constexpr std::string_view WELCOME_EVENT_TOURNAMENT = "WELCOME_EVENT_TOURNAMENT";
    // Not a replacement by name for WELCOME_EVENT_DAILY_SPECIAL: the texts differ, so both can
    // have a template at the same time.
    static constexpr std::string_view WELCOME_EVENT_DAILY_SPECIALS_V2 = "WELCOME_EVENT_DAILY_SPECIALS_V2";
    static constexpr std::string_view WELCOME_EVENT_SEASONAL_REWARDS = "WELCOME_EVENT_SEASONAL_REWARDS";
    static constexpr std::string_view WELCOME_EVENT_CHOCOLATE_BOX = "WELCOME_EVENT_CHOCOLATE_BOX";
    static constexpr std::string_view WELCOME_EVENT_HARVEST_FESTIVAL = "WELCOME_EVENT_HARVEST_FESTIVAL";
    static constexpr std::string_view WELCOME_EVENT_AIRSHIP_CHASE = "WELCOME_EVENT_AIRSHIP_CHASE";
    static constexpr std::string_view WELCOME_EVENT_SUGAR_SPRINT = "WELCOME_EVENT_SUGAR_SPRINT";
    static constexpr std::string_view WELCOME_EVENT_CHEF_SPECIAL = "WELCOME_EVENT_CHEF_SPECIAL";
    static constexpr std::string_view WELCOME_EVENT_COLLECTION_V2 = "WELCOME_EVENT_COLLECTION_V2";
    static constexpr std::string_view WELCOME_EVENT_MOD_PIECE_GAMEPLAY_FTUE = "WELCOME_EVENT_MOD_PIECE_GAMEPLAY_FTUE";
    static constexpr std::string_view WELCOME_EVENT_NEW_MECHANICS_REVEAL = "WELCOME_EVENT_NEW_MECHANICS_REVEAL";
};

// Through the base, the event keys can be reached from here as well, as in
// WelcomeAchievementType::WELCOME_EVENT_PVP. The reverse does not hold: WelcomeEventType does not
// know the keys below.
struct WelcomeAchievementType : WelcomeEventType {
    // The achievement keys have a prefix of their own, although the struct derives from the
    // events' one. A test for the prefix WELCOME_EVENT would miss them.
    static constexpr std::string_view WELCOME_ACHIEVEMENT_RAINBOW_RUN_TRACKER =
        "WELCOME_ACHIEVEMENT_RAINBOW_RUN_TRACKER";
    static constexpr std::string_view WELCOME_ACHIEVEMENT_ZIVOZIR_JAR_POMBLE = "WELCOME_ACHIEVEMENT_ZIVOZIR_JAR_POMBLE";
};

// The keys of banners, as a layout gives them in its featuredType. The struct derives from the
// common base, so tile keys cannot be reached through it. Key and layout class have to fit
// together in the data: a banner that asks for its class by RequireLayout throws a CastError when
// the key is set on a layout of another class.
struct WelcomeFeaturedType : WelcomeScreenItemType {
    static constexpr std::string_view WELCOME_FEATURED_EVENT = "WELCOME_FEATURED_EVENT";
    static constexpr std::string_view WELCOME_FEATURED_GAME_TIP = "WELCOME_FEATURED_GAME_TIP";
    static constexpr std::string_view WELCOME_FEATURED_PIGGY_BANK = "WELCOME_FEATURED_PIGGY_BANK";
    // Has no counterpart among the tiles. A tile's key can therefore not be derived from a
    // banner's by exchanging the prefix.
    static constexpr std::string_view WELCOME_FEATURED_THEME = "WELCOME_FEATURED_THEME";
    static constexpr std::string_view WELCOME_FEATURED_PRIZE_SHOP = "WELCOME_FEATURED_PRIZE_SHOP";
    static constexpr std::string_view WELCOME_FEATURED_STAMP_CARD = "WELCOME_FEATURED_STAMP_CARD";
    static constexpr std::string_view WELCOME_FEATURED_PLUS_TEN = "WELCOME_FEATURED_PLUS_TEN";
    static constexpr std::string_view WELCOME_FEATURED_PVP = "WELCOME_FEATURED_PVP";
    static constexpr std::string_view WELCOME_FEATURED_GENERIC = "WELCOME_FEATURED_GENERIC";
    static constexpr std::string_view WELCOME_FEATURED_BISCANE_TIME = "WELCOME_FEATURED_BISCANE_TIME";
    static constexpr std::string_view WELCOME_FEATURED_PETS_TEASER = "WELCOME_FEATURED_PETS_TEASER";
    static constexpr std::string_view WELCOME_FEATURED_PROMO = "WELCOME_FEATURED_PROMO";
    static constexpr std::string_view WELCOME_FEATURED_RAINBOW_RUN = "WELCOME_FEATURED_RAINBOW_RUN";
    static constexpr std::string_view WELCOME_FEATURED_FACEBOOK = "WELCOME_FEATURED_FACEBOOK";
    static constexpr std::string_view WELCOME_FEATURED_BINGO_CHALLENGE = "WELCOME_FEATURED_BINGO_CHALLENGE";
    static constexpr std::string_view WELCOME_FEATURED_SUPER_STAR = "WELCOME_FEATURED_SUPER_STAR";
    // Also the beginning of the next key, so the two can be told apart only by comparing whole
    // texts.
    static constexpr std::string_view WELCOME_FEATURED_SEASONAL_INGREDIENT = "WELCOME_FEATURED_SEASONAL_INGREDIENT";
    static constexpr std::string_view WELCOME_FEATURED_SEASONAL_INGREDIENT_COMING_SOON =
        "WELCOME_FEATURED_SEASONAL_INGREDIENT_COMING_SOON";
    static constexpr std::string_view WELCOME_FEATURED_TIER_CHALLENGE = "WELCOME_FEATURED_TIER_CHALLENGE";
    static constexpr std::string_view WELCOME_FEATURED_DIZODO_VAZU = "WELCOME_FEATURED_DIZODO_VAZU";
    static constexpr std::string_view WELCOME_FEATURED_VUDAVERO = "WELCOME_FEATURED_VUDAVERO";
    static constexpr std::string_view WELCOME_FEATURED_PASTRY_CLASS = "WELCOME_FEATURED_PASTRY_CLASS";
    static constexpr std::string_view WELCOME_FEATURED_PEGFALL = "WELCOME_FEATURED_PEGFALL";
    static constexpr std::string_view WELCOME_FEATURED_RULO_PUZZLE = "WELCOME_FEATURED_RULO_PUZZLE";
    static constexpr std::string_view WELCOME_FEATURED_DONUT_DELIVERY = "WELCOME_FEATURED_DONUT_DELIVERY";
    static constexpr std::string_view WELCOME_FEATURED_DAILY_SPECIALS_V2 = "WELCOME_FEATURED_DAILY_SPECIALS_V2";
    static constexpr std::string_view WELCOME_FEATURED_SEASONAL_REWARDS = "WELCOME_FEATURED_SEASONAL_REWARDS";
    static constexpr std::string_view WELCOME_FEATURED_HARVEST_FESTIVAL = "WELCOME_FEATURED_HARVEST_FESTIVAL";
    static constexpr std::string_view WELCOME_FEATURED_AIRSHIP_CHASE = "WELCOME_FEATURED_AIRSHIP_CHASE";
    static constexpr std::string_view WELCOME_FEATURED_SUGAR_SPRINT = "WELCOME_FEATURED_SUGAR_SPRINT";
    static constexpr std::string_view WELCOME_FEATURED_CHEF_SPECIAL = "WELCOME_FEATURED_CHEF_SPECIAL";
    static constexpr std::string_view WELCOME_FEATURED_USE_BOOSTER = "WELCOME_FEATURED_USE_BOOSTER";
    static constexpr std::string_view WELCOME_FEATURED_NEW_MECHANICS_REVEAL = "WELCOME_FEATURED_NEW_MECHANICS_REVEAL";
    static constexpr std::string_view WELCOME_FEATURED_BISCANE_CLIMB = "WELCOME_FEATURED_BISCANE_CLIMB";
};

// These two groups are empty and derive from the common base directly, so the keys of
// WelcomeEventType and WelcomeFeaturedType cannot be reached through them.
struct WendalWelcomeEventType : WelcomeScreenItemType {};
struct WendalWelcomeFeaturedType : WelcomeScreenItemType {};

}
