/*
 * Builds the lists of ids for products sold for money from compact tables. IdsOf expands a table
 * into full ids with the common prefix, and WithProducts appends such an expansion to a list.
 * Price points come first, the named products follow, and the list for the device's store is that
 * result with some ids taken out and others added. Each call parses the tables again and returns a
 * new list, so there is no shared state and no order of calls to keep.
 */
#include "Game/Configuration/Constants/ProductIds.h"

#include "Game/Configuration/Constants/IdFamilies.h"

namespace Tarrowby::WendalStore {

namespace {

// Keep the groups and the two rows in rising order: IdsOf preserves it, and PricePoints promises
// the cheapest first. The first row gives 0_29 to 3_99; the range in the second gives 4_99, 5_99
// and so on to 44_99, then 49_99 to 99_99.
constexpr IdFamily PRICE_POINTS[] = {
    {"#_#", "0 29, 0 39, 0 49, 0 59, 0 69, 0 79, 0 89, 0 99, 1 49, 1 99, 2 49, 2 99, 3 49, 3 99"},
    {"#_99", "4-44, 49, 54, 59, 74, 99"},
};

// A group needs as many words as its pattern has "#"s: "6 100 2" turns leaderboard_#to#_#usd into
// leaderboard_6to100_2usd. With a word too few, a "#" stays in the id; with one too many, the
// replacement throws. Where a long literal is broken inside a group, the space before the break
// counts: without it, "12 49 " and "99" would join to "12 4999".
constexpr IdFamily NAMED_PRODUCTS[] = {
    {"#crm#coins", "2 75, 2 100, 2 120, 3 115, 3 135"},
    {"1crm135coins1spoon1pin1cake"},
    {"#crm#coins#ul",
     "3 115 24, 3 135 24, 5 150 24, 5 180 24, 5 205 24, 10 275 24, 10 305 24, 10 330 24, 10 440 24, 20 575 24"},
    {"3crm135coins24ul2"},
    {"2crm3spoon3pin3cake"},
    {"#crm#ul", "2 2, 4 4, 12 12, 24 24"},
    {"SnackPack15"},
    {"airship_googleplaycupcake_2026"},
    {"airship_googleplaydonut_2026"},
    {"boosterbundle_#usd", "6, 10, 16, 20, 32, 40"},
    {"buildabundle_9_99"},
    {"bundle_#usd", "2, 3, 7, 14, 28, 70, 100"},
    {"bundle_#usd_v#", "2 2, 3 2, 5 2, 5 3, 6 2, 7 2, 9 2, 9 3, 10 2, 10 3, 14 2, 20 2, 20 3, 25 2, 25 3, 28 2, 35 2, "
                       "35 3, 40 2, 40 3, 65 2, 65 3, 70 2, 75 2, 75 3, 100 2, 100 3"},
    {"bundlepiggy_lp0_3usd"},
    {"bundlepiggy_np0_3usd"},
    {"bundlepiggy_p0_12usd"},
    {"bundletier#", "1, 2, 4, 5, 6"},
    {"bundletier#_#", "3 1, 3 2"},
    {"bundletier#_#_#", "1 1 99, 2 5 99, 3 9 99, 4 14 99, 5 19 99, 6 34 99, 7 79 99, 8 99 99"},
    {"bundletier#_#_#usd", "1 0 99, 2 2 99, 3 3 99, 4 4 99, 5 6 99, 6 7 99, 7 8 99, 8 14 99, 9 24 99, 10 39 99, 12 49 "
                           "99, 12 79 99, 13 99 99"},
    {"bundletier_single_container_test"},
    {"coinpacktier#_#_#", "1 1 99, 1 14 99, 1 29 99, 1 79 99, 1 99 99, 2 7 99, 3 13 99, 4 24 99, 5 54 99, 6 74 99"},
    {"crm#d#mc", "220 60, 300 20, 325 30, 325 70, 350 40, 375 50, 400 60, 450 80, 665 15"},
    {"crmbundle#", "1-20, 32, 36, 55, 60, 100"},
    {"crmtripleplay"},
    {"currencypiggytier#", "1-8"},
    {"currencytier#", "1-12"},
    {"currencytier#coins", "50, 2150"},
    {"currencytier#d#mc", "2 60, 4 15"},
    {"currencytier#d#pm", "1 100, 2 100"},
    {"currencytier#d#sp", "1 100, 2 20, 2 40, 2 60, 2 80, 5 80"},
    {"currencytier#d#sp#ul", "2 80 2, 2 80 4, 2 80 24, 5 80 24"},
    {"currencytier#d#ss", "2 20, 2 40, 3 10, 3 20, 3 30, 3 40, 3 50, 4 10, 4 20, 4 30, 4 40, 4 50, 5 10, 5 20, 5 30, 5 "
                          "40, 5 50, 5 70, 6 10, 6 20, 6 30, 6 40"},
    {"currencytier2sp24ul"},
    {"desperatebuybundle_#_#usd", "1 99, 14 99, 24 99"},
    {"desperatebuybundle_#usd", "3, 4, 6, 8, 9, 10, 11, 13, 14, 16, 17, 19, 20"},
    {"dualoffer_nonpayer_#usd", "5, 6"},
    {"dualoffer_payer_#usd", "7, 9, 16, 20"},
    {"hardextreme_offer_nonpayer_#_#usd", "3 99, 6 99"},
    {"hardextreme_offer_nonpayer_#usd", "4, 6"},
    {"hardextreme_offer_payer_#_#usd", "8 99, 10 99, 15 99, 26 99"},
    {"hardextreme_offer_payer_#usd", "7, 8, 20, 27"},
    {"iapcostume_#usd", "4, 8, 14, 19, 23, 26, 27"},
    {"iapcostume_chineselion_#usd", "4, 8, 14, 19, 23, 26, 27"},
    {"iapcostume_nutcracker_#usd", "4, 8, 14, 19, 23, 26, 27"},
    {"iapcostume_viking_#usd", "19, 23, 26"},
    {"islandoffer_#usd", "2, 3, 4, 5, 6, 7, 8, 10"},
    {"islandoffer_payer_#usd", "5, 7, 9, 12, 14, 19, 28, 32"},
    {"leaderboard_#to#_#usd", "6 100 2, 6 100 4, 6 100 13"},
    {"leaderboard_top#_#usd", "5 2, 5 3, 5 9"},
    {"lto_bundle_#usd", "3, 6, 8, 15"},
    {"nativesalegenerictier1"},
    {"nativesaleoobtier#", "1, 2"},
    {"nativesaleooltier#", "1, 2"},
    {"nativesaleoomtier#", "1, 2"},
    {"pastrypasstier#_#_#", "0 0 99, 1 1 99, 2 2 99, 3 4 99, 4 6 99, 5 9 99"},
    {"piggy#", "1-35"},
    {"seasonpasstier#_usd#", "1 2, 2 3, 3 5, 4 7, 5 10"},
    {"special40"},
    {"starterpack_#usd_v#", "3 2, 10 2"},
    {"store_bundle_#usd", "3, 100"},
    {"themed_bundle_#usd", "3, 4, 6, 10, 16, 18, 20"},
};

// Ids that All takes out again, so each must match one made by the tables above, letter for
// letter. Of the bundle_ ids with a plain amount in usd, one for each amount is left: bundle_2usd
// stays while bundle_2usd_v2 goes, and bundle_5usd_v2 stays while bundle_5usd_v3 goes.
constexpr IdFamily UNKNOWN_TO_STORE_KIT[] = {
    {"bundle_#usd_v2", "2, 3, 7, 14, 28, 70, 100"},
    {"bundle_#usd_v3", "5, 9, 10, 20, 25, 35, 40, 65, 75, 100"},
    {"currencytier6"},
    {"SnackPack15"},
};
// These take the place of currencytier6 and SnackPack15. They are missing from RealMoneyIds, so a
// lookup there doesn't find them.
constexpr IdFamily ONLY_IN_STORE_KIT[] = {{"currencytier6_2"}, {"snackpack15"}};

// Takes the list by value so that a caller can move its own in. The strings can be moved out of
// the expansion because it is a temporary that nothing else uses.
std::vector<std::string> WithProducts(std::vector<std::string> ids, std::span<const IdFamily> families) {
    for (std::string &id : IdsOf(WendalSku::PRODUCT_PREFIX, families))
        ids.push_back(std::move(id));
    return ids;
}

}

std::vector<std::string> WendalSku::PricePoints() { return IdsOf(PRODUCT_PREFIX, PRICE_POINTS); }

std::vector<std::string> WendalSku::RealMoneyIds() { return WithProducts(PricePoints(), NAMED_PRODUCTS); }

std::vector<std::string> WendalStorekitSku::All() {
    std::vector<std::string> ids = WendalSku::RealMoneyIds();
    // Compares whole ids, so removing currencytier6 leaves currencytier5 and currencytier7 alone.
    // An id that isn't in the list is passed over without an error.
    for (const std::string &unknown : IdsOf(WendalSku::PRODUCT_PREFIX, UNKNOWN_TO_STORE_KIT))
        std::erase(ids, unknown);
    return WithProducts(std::move(ids), ONLY_IN_STORE_KIT);
}

}
