/*
 * Defines the texts by which code refers to rewards, fallback contexts, payout tables and
 * pictures. The structs only group the constants and are used without an instance, as in
 * RewardAssetKeys::ICON. What gets compared is the exact text, including its case, so renaming a
 * constant is harmless while changing its text is not.
 */
#pragma once

#include <string_view>

// Reward keys that code has to know. More are in BoosterNames.h and Currencies.h.
namespace Tarrowby {

struct Rewards {
    static constexpr std::string_view GENERIC_PRIZE_BOX_REWARD = "GenericPrizeBoxReward";
    static constexpr std::string_view GENERIC_MOVES_REWARD = "GenericMovesReward";
};

// The texts have no common prefix: two begin with "AvatarWearable", the categories with
// "PetWearableCategory". A test for a prefix would miss part of the group.
struct AvatarRewards {
    static constexpr std::string_view WEARABLE = "AvatarWearable";
    static constexpr std::string_view WEARABLE_COLLECTION = "AvatarWearableCollection";
    static constexpr std::string_view WEARABLE_CATEGORY_COMMON = "PetWearableCategoryCommon";
    static constexpr std::string_view WEARABLE_CATEGORY_RARE = "PetWearableCategoryRare";
    static constexpr std::string_view WEARABLE_CATEGORY_EPIC = "PetWearableCategoryEpic";
};

// Such a key names only the kind of reward. Which frame is meant is part of the reward's data, for
// example a pair "id" with the value "gold".
struct PlayerIconRewards {
    static constexpr std::string_view PLAYER_AVATAR = "PlayerAvatar";
    static constexpr std::string_view PLAYER_FRAME = "PlayerFrame";
};

// The contexts of features that want their own substitutes for rewards that can't be given.
struct FallbackRewardContexts {
    static constexpr std::string_view HINT_WORDS = "HintWords";
    // Name and text can differ, so search data for "CollectionV2GemModel", not for the constant's
    // name.
    static constexpr std::string_view COLLECTIONS = "CollectionV2GemModel";
    static constexpr std::string_view DAILY_SPECIALS = "DailySpecialGemModel";
    // Not interchangeable with PayoutTables::DAILY_SPINNER, whose text is
    // "DailySpinnerPayoutTable".
    static constexpr std::string_view DAILY_SPINNER = "DailySpinner";
    static constexpr std::string_view FOMO_BOX = "FomoBox";
};

// The texts follow no single pattern. Some contain "PayoutTable", some end in "Payout" and others
// have neither, so a table's name can't be derived from that of its feature.
struct PayoutTables {
    static constexpr std::string_view BOOSTERS_UNLIMITED_LIVES = "BoostersAndUnlimitedLives";
    static constexpr std::string_view DAILY_SPINNER = "DailySpinnerPayoutTable";
    static constexpr std::string_view DAILY_SPECIALS_EASY = "DailySpecialsEasyPayoutTable";
    static constexpr std::string_view DAILY_SPECIALS_MEDIUM = "DailySpecialsMediumPayoutTable";
    static constexpr std::string_view DAILY_SPECIALS_HARD = "DailySpecialsHardPayoutTable";
    static constexpr std::string_view BISCANEWALK_PAYOUT = "BiscanewalkPayoutTable";
    // The numbers in this group are 1, 2 and 20, so a counter can't produce the names.
    static constexpr std::string_view PIGGYBANK_PAYOUT_USD1 = "PiggyBankPayoutTable_USD1";
    static constexpr std::string_view PIGGYBANK_PAYOUT_USD2 = "PiggyBankPayoutTable_USD2";
    static constexpr std::string_view PIGGYBANK_PAYOUT_USD20 = "PiggyBankPayoutTable_USD20";
    // The texts of this group have an underscore before "PayoutTable", which the other two _MS
    // groups lack.
    static constexpr std::string_view RADOVEVIREV_PAYOUT_MS1 = "RadovevIrev_PayoutTable_MS1";
    static constexpr std::string_view RADOVEVIREV_PAYOUT_MS2 = "RadovevIrev_PayoutTable_MS2";
    static constexpr std::string_view RADOVEVIREV_PAYOUT_MS3 = "RadovevIrev_PayoutTable_MS3";
    static constexpr std::string_view STARBISCANES_PAYOUT_MS1 = "StarBiscanesPayoutTable_MS1";
    static constexpr std::string_view STARBISCANES_PAYOUT_MS2 = "StarBiscanesPayoutTable_MS2";
    static constexpr std::string_view STARBISCANES_PAYOUT_MS3 = "StarBiscanesPayoutTable_MS3";
    static constexpr std::string_view COLLECTIONTIME_PAYOUT_MS1 = "CollectionTimePayoutTable_MS1";
    static constexpr std::string_view COLLECTIONTIME_PAYOUT_MS2 = "CollectionTimePayoutTable_MS2";
    static constexpr std::string_view COLLECTIONTIME_PAYOUT_MS3 = "CollectionTimePayoutTable_MS3";
    static constexpr std::string_view CHOCOLATE_BOX_CHEST_1 = "ChocolateBoxChest1";
    static constexpr std::string_view CHOCOLATE_BOX_CHEST_2 = "ChocolateBoxChest2";
    static constexpr std::string_view OUT_OF_COINS_PAYOUT = "OutOfCoinsPayout";
    static constexpr std::string_view STAMP_CARD_PAYOUT = "StampCardPayoutTable";
    static constexpr std::string_view VIDEO_ADS_PAYOUT = "VideoAdsPayout";
    static constexpr std::string_view REVODIDAZ_EMPLOYEE = "rvd35";
    static constexpr std::string_view REVODIDAZ_CUSTOMER = "rvd180";
};

// The keys of the pictures that a reward's strategy returns from GetAsset.
struct RewardAssetKeys {
    // The reward views pass this to GetAssetFromModel, and RewardHolderView also to GetAsset if
    // the first finds no picture.
    static constexpr std::string_view ICON = "icon";
};

}
