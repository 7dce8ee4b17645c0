/*
 * Gives names to the text keys that tell the store's rows and sections apart. The structs hold no
 * data: they only group constants, and their inheritance sorts the groups into bundles and
 * sections under one common base. Each constant is a view of a literal, so it costs no allocation
 * and stays valid for the whole run. Since the keys are compared as text, changing a literal
 * breaks whatever data still uses the old one, while renaming a constant doesn't.
 */
#pragma once

#include "Game/UI/Templates/FactoryProductType.h"

#include <string_view>

// The keys of the store's rows and sections.
namespace Tarrowby {

// Adds no keys of its own; it is the common base of bundle and section types.
struct StoreItemType : FactoryProductType {};
struct BaseStoreBundleType : StoreItemType {};

// In this set each literal repeats the name of its constant, so both should be changed together.
struct StoreBundleType : BaseStoreBundleType {
    static constexpr std::string_view PRODUCT_BUNDLE_LARGE = "PRODUCT_BUNDLE_LARGE";
    static constexpr std::string_view PRODUCT_BUNDLE_SMALL = "PRODUCT_BUNDLE_SMALL";
    static constexpr std::string_view PRODUCT_BUNDLE_BOOSTER = "PRODUCT_BUNDLE_BOOSTER";
    static constexpr std::string_view PRODUCT_BUNDLE_BOOSTER_HAPPY_HOUR = "PRODUCT_BUNDLE_BOOSTER_HAPPY_HOUR";
    static constexpr std::string_view PRODUCT_BUNDLE_LIVES_BOOSTER = "PRODUCT_BUNDLE_LIVES_BOOSTER";
    static constexpr std::string_view PRODUCT_MORE_BUTTON = "PRODUCT_MORE_BUTTON";
    static constexpr std::string_view PRODUCT_BUNDLE_SEND_RECEIVE_LIVES = "PRODUCT_BUNDLE_SEND_RECEIVE_LIVES";
    static constexpr std::string_view PRODUCT_BUNDLE_VIDEO_AD_LIVES = "PRODUCT_BUNDLE_VIDEO_AD_LIVES";
    static constexpr std::string_view PRODUCT_BUNDLE_ZAU = "PRODUCT_BUNDLE_ZAU";
    static constexpr std::string_view PRODUCT_BUNDLE_LARGE_OFFER = "PRODUCT_BUNDLE_LARGE_OFFER";
    static constexpr std::string_view PRODUCT_BUNDLE_LARGE_STARTER_PACK_OFFER =
        "PRODUCT_BUNDLE_LARGE_STARTER_PACK_OFFER";
    static constexpr std::string_view PRODUCT_BUNDLE_LARGE_THIN_OFFER = "PRODUCT_BUNDLE_LARGE_THIN_OFFER";
    static constexpr std::string_view PRODUCT_BUNDLE_LARGE_THIN_DIFFICULTY_OFFER =
        "PRODUCT_BUNDLE_LARGE_THIN_DIFFICULTY_OFFER";
    static constexpr std::string_view PRODUCT_BUNDLE_LARGE_THIN_MOVES_OFFER = "PRODUCT_BUNDLE_LARGE_THIN_MOVES_OFFER";
    static constexpr std::string_view PRODUCT_BUNDLE_LARGE_THEMED_OFFER = "PRODUCT_BUNDLE_LARGE_THEMED_OFFER";
    static constexpr std::string_view PRODUCT_BUNDLE_LARGE_THEMED_LEFT_OFFER = "PRODUCT_BUNDLE_LARGE_THEMED_LEFT_OFFER";
    static constexpr std::string_view PRODUCT_BUNDLE_LARGE_THEMED_THIN_OFFER = "PRODUCT_BUNDLE_LARGE_THEMED_THIN_OFFER";
    static constexpr std::string_view PRODUCT_BUNDLE_LARGE_DAILY_OFFER = "PRODUCT_BUNDLE_LARGE_DAILY_OFFER";
    static constexpr std::string_view PRODUCT_BUNDLE_LARGE_TEAM_OFFER = "PRODUCT_BUNDLE_LARGE_TEAM_OFFER";
};

// Here the literals differ from the names: MORE_BUTTON is "StoreMoreButton". The set is a sibling
// of StoreBundleType, not an extension, so PRODUCT_MORE_BUTTON and MORE_BUTTON are two different
// keys.
struct NewStoreBundleType : BaseStoreBundleType {
    static constexpr std::string_view MORE_BUTTON = "StoreMoreButton";
    static constexpr std::string_view STORE_COIN_PACK = "StoreCoinPack";
    static constexpr std::string_view STORE_BANNER = "StoreBanner";
    static constexpr std::string_view STORE_BOOSTER = "StoreBooster";
    static constexpr std::string_view STORE_SEND_RECEIVE = "StoreSendReceive";
    static constexpr std::string_view STORE_BUNDLE = "StoreBundle";
    static constexpr std::string_view STORE_SALE = "StoreSale";
    static constexpr std::string_view STORE_THEMED_BUNDLE = "StoreThemedBundle";
    static constexpr std::string_view STORE_LIVES = "StoreLives";
    static constexpr std::string_view STORE_VIDEO_AD_LIVES = "StoreVideoAdLives";
    static constexpr std::string_view STORE_UNLIMITED_LIVES = "StoreUnlimitedLives";
    static constexpr std::string_view STORE_HAPPY_HOUR = "StoreHappyHour";
};

// Has no keys yet, and doesn't inherit those of its two siblings.
struct WendalStoreBundleType : BaseStoreBundleType {};

// Sections branch off before the bundles, so a section type can't be passed where a
// BaseStoreBundleType is expected.
struct BaseStoreSectionType : StoreItemType {};
struct StoreSectionType : BaseStoreSectionType {
    static constexpr std::string_view SECTION_DEFAULT = "SECTION_DEFAULT";
};

}
