/*
 * Gathers the fixed texts by which the store's screens, entry points, layout fields and offers are
 * named. Each struct is a scope for one set of texts, and each set has its own style of writing,
 * so a text from one set doesn't match its counterpart in another. The one path through the code
 * is that of a booster: BoosterEntry turns its name into an entry point, and IsBoosterEntry
 * recognises such an entry point later.
 */
#pragma once

#include <string_view>

// The keys and names that the store shares with its layouts, the configuration and analytics.
namespace Tarrowby {

namespace Store {

inline constexpr std::string_view USD_SYMBOL = "$";
// A number format: fixed point.
inline constexpr std::string_view CURRENCY_FORMAT = "F";

// The screens of the store that can be asked for.
struct Type {
    // Screens and entry points are separate sets: the screen for lives is lives_store, while the
    // entry point is LIVES. The constant for that screen is HEARTS, after the currency.
    static constexpr std::string_view MAIN = "main_store";
    static constexpr std::string_view HEARTS = "lives_store";
    static constexpr std::string_view DAILY_SPINS = "daily_spinner_store";
};

// From where the store is opened.
struct StoreEntryPoints {
    // The texts are in capitals without underscores, so DAILY_SPINNER has the text DAILYSPINNER
    // and not its own name.
    static constexpr std::string_view COINS = "COINS";
    static constexpr std::string_view LIVES = "LIVES";
    static constexpr std::string_view DAILY_SPINNER = "DAILYSPINNER";
    static constexpr std::string_view DESPERATE_BUY = "DESPERATEBUY";
    static constexpr std::string_view INGAME_BOOSTER = "INGAMEBOOSTER";
    static constexpr std::string_view PREGAME_BOOSTER = "PREGAMEBOOSTER";
    static constexpr std::string_view EVENT_SPECIFIC_BOOSTER = "EVENTSPECIFICBOOSTER";

    // The entry point for a booster; empty for anything else. Defined in Player/Boosters.cpp.
    static std::string_view BoosterEntry(std::string_view name);
    // Has to list the same three entry points that BoosterEntry can give for a booster; a new
    // group of boosters needs a change in both. The others, such as DESPERATEBUY, give false, as
    // does a text in another case.
    static constexpr bool IsBoosterEntry(std::string_view entryPoint) {
        return entryPoint == INGAME_BOOSTER || entryPoint == PREGAME_BOOSTER || entryPoint == EVENT_SPECIFIC_BOOSTER;
    }
};

// The keys in the data of a layout's section, and of a product there.
struct StoreLayoutFieldKeys {
    // In both structs of layout keys the text is the constant with a small first letter, as in
    // actionId. A key with another spelling isn't found in the data.
    static constexpr std::string_view ActionId = "actionId";
    static constexpr std::string_view BackgroundHexColor = "backgroundHexColor";
    static constexpr std::string_view BackgroundOverlaySprite = "backgroundOverlaySprite";
    static constexpr std::string_view BackgroundSprite = "backgroundSprite";
    static constexpr std::string_view BadgeText = "badgeText";
    static constexpr std::string_view BorderHexColor = "borderHexColor";
    static constexpr std::string_view DisabledWhenMoreButtonActive = "disabledWhenMoreButtonActive";
    static constexpr std::string_view DisabledWhileInLevel = "disabledWhileInLevel";
    static constexpr std::string_view MaxSalePurchase = "maxSalePurchase";
    static constexpr std::string_view Subtext = "subtext";
    static constexpr std::string_view Timer = "timer";
    static constexpr std::string_view Title = "title";
    static constexpr std::string_view TitleHexColor = "titleHexColor";
};

struct StoreProductLayoutFieldKeys {
    static constexpr std::string_view BannerHexColor = "bannerHexColor";
    static constexpr std::string_view BannerTextKey = "bannerTextKey";
    static constexpr std::string_view FilterTags = "filterTags";
    static constexpr std::string_view ItemBackgroundSprite = "itemBackgroundSprite";
    // Coins bought, coins spent and dollars spent have both a lower and an upper limit.
    // MaxTimesPurchased has no lower one, and MinLevel no upper one.
    static constexpr std::string_view MaxCoinAmountPurchased = "maxCoinAmountPurchased";
    static constexpr std::string_view MaxCoinsSpent = "maxCoinsSpent";
    static constexpr std::string_view MaxDollarsSpent = "maxDollarsSpent";
    static constexpr std::string_view MaxTimesPurchased = "maxTimesPurchased";
    static constexpr std::string_view MinCoinAmountPurchased = "minCoinAmountPurchased";
    static constexpr std::string_view MinCoinsSpent = "minCoinsSpent";
    static constexpr std::string_view MinDollarsSpent = "minDollarsSpent";
    static constexpr std::string_view MinLevel = "minLevel";
    // A key of its own beside the two limits on dollars, which keep their own keys. There is no
    // such key for the limits on coins.
    static constexpr std::string_view NegateMinMaxDollarsSpent = "negateMinMaxDollarsSpent";
    static constexpr std::string_view PayerRestriction = "payerRestriction";
    static constexpr std::string_view PlatformRestriction = "platformRestriction";
    static constexpr std::string_view ProductSprite = "productSprite";
    static constexpr std::string_view QuestActive = "questActive";
    static constexpr std::string_view ValueNumberText = "valueNumberText";
    static constexpr std::string_view ValueTextKey = "valueTextKey";
};

}

namespace WendalStore {
using WendalStoreEntryPoints = Store::StoreEntryPoints;
}

namespace OfferConstants {

// Where an offer can appear.
struct Locations {
    // Compare locations whole: preLevel is also the beginning of preLevelOfferPopup, so a test of
    // the prefix would mix up the two.
    static constexpr std::string_view POST_GAME = "postGame";
    static constexpr std::string_view BADGE = "badge";
    static constexpr std::string_view STORE = "store";
    static constexpr std::string_view DESPERATE_BUY = "desperateBuy";
    static constexpr std::string_view PRE_LEVEL = "preLevel";
    static constexpr std::string_view PRE_LEVEL_OFFER_POPUP = "preLevelOfferPopup";
    static constexpr std::string_view TRY_AGAIN = "tryAgain";
    static constexpr std::string_view WIN_LEVEL = "winLevel";
    static constexpr std::string_view DAILY_TAB = "dailyTab";
};

// These can't be made from the timebox ids by adding Reqs. That works for HardExtremeOffer, but
// the other timebox is spelt DesperatBuyOffer, without the second e.
struct LegacyOffers {
    static constexpr std::string_view DESPERATE_BUY_OFFER_REQS = "DesperateBuyOfferReqs";
    static constexpr std::string_view HARD_EXTREME_OFFER_REQS = "HardExtremeOfferReqs";
};

}

}
