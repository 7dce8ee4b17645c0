/*
 * Checks how VideoAdsConfigV2 reads JSON and how a placement's variation is laid over its default.
 * ReadAdverts parses a text into a fresh config; a second FromObject on the same config adds to
 * what it holds. Input of the wrong type is converted, dropped or left at its default, depending
 * on the field.
 */
#include "Game/Adverts/VideoAdsConfigV2.h"

#include "Foundation/Json.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace Tarrowby {
namespace {

using testing::ElementsAre;
using testing::Pair;

VideoAdsConfigV2 ReadAdverts(std::string_view json) {
    VideoAdsConfigV2 config;
    config.FromObject(Json::Parse(json));
    return config;
}

TEST(VideoAdsConfig, OnlyWhatCanBeMeantIsTaken) {
    VideoAdsConfigV2 config = ReadAdverts(
        R"({"enabled": "true", "adsInterstitialsEnabled": "true", "blacklist": {"tab": false, "fridge": 1},
            "placements": {"OOM": {"default": {"properties": {}}}, "OOL": 5}, "apps": {"a": 1},
            "zones": {"android": {"OOM": "zone7"}, "ios": 3},
            "adUnits": {"rewardedVideo": {"android": "abc"}},
            "globalLimits": {"reward": {"timeInterval": 59.5, "viewsPerInterval": "4"}, "banner": {"timeInterval": 1}}})");
    // The same text "true" switches enabled on but leaves adsInterstitialsEnabled off: the two
    // fields aren't read alike.
    EXPECT_TRUE(config.enabled);
    EXPECT_FALSE(config.adsInterstitialsEnabled);
    // The keys count, not their values: tab is listed though it is false. The order is
    // alphabetical, not that of the text.
    EXPECT_THAT(config.blacklist, ElementsAre("fridge", "tab"));
    // 59.5 is rounded up to 60, where cutting it off would give 59.
    EXPECT_EQ(config.TryGetGlobalLimit("reward")->TimeInterval, 60);
    EXPECT_EQ(config.TryGetGlobalLimit("reward")->ViewsPerInterval, 4);
    EXPECT_FALSE(config.TryGetGlobalLimit("interstitial") || config.TryGetGlobalLimit("banner"));
    // The number 5 is no placement, so OOL isn't found at all.
    EXPECT_FALSE(config.TryGetPlacement("OOL") || config.TryGetPlacement(""));
    const VideoAdsConfigV2::Placement &placement = *config.TryGetPlacement("OOM");
    // Without an "active" of its own the placement is off, while its properties are on by default.
    EXPECT_FALSE(placement.Active);
    EXPECT_EQ(placement.Default->Properties.Active, true);
    EXPECT_EQ(placement.Default->Properties.SequenceData.Enabled, false);
    EXPECT_EQ(config.Zones["android"]["OOM"], "zone7");
    EXPECT_TRUE(config.Zones["ios"].empty());

    config.FromObject(Json::Parse(R"({"adUnits": {"rewardedVideo": {"ios": "x"}}, "placements": 1})"));
    EXPECT_EQ(config.RewardedVideoAdUnit.Android, "abc") << "what a later reading doesn't name stays";
    EXPECT_TRUE(config.TryGetPlacement("OOM"));
}

TEST(VideoAdsConfig, AVariationLaysOverTheDefaultWhatItHasSet) {
    const VideoAdsConfigV2 config = ReadAdverts(R"({"placements": {"OOM": {
        "default": {"order": 9, "targeting": {"afterLevel": 3, "minAge": 1}, "properties": {"timeInterval": 10,
            "probability": 0.5, "data": {"a": 1, "b": {"c": 3}, "sequence": {"enabled": true,
                "steps": [{"rewards": [{"key": "Coins", "quantity": 1}]}, {}]}}}},
        "variations": {"late": {"targeting": {"minAge": 7}, "properties": {"active": false, "timeInterval": 20,
            "data": {"a": 2, "sequence": {"steps": []}}}}, "odd": 4}}}})");
    using Placement = VideoAdsConfigV2::Placement;
    const Placement &placement = *config.TryGetPlacement("OOM");
    const auto laid = Placement::ApplyVariation(*placement.Default, *placement.Variations.Find("late"));
    EXPECT_EQ(laid.Order, 9);
    EXPECT_EQ(laid.Targeting.AfterLevel, 3);
    EXPECT_EQ(laid.Targeting.MinAge, 7);
    // The variation's "active": false doesn't get through, nor does its empty list of steps: the
    // default's true and its two steps stay.
    EXPECT_EQ(laid.Properties.Active, true);
    EXPECT_EQ(laid.Properties.TimeInterval, 20);
    EXPECT_EQ(laid.Properties.Probability, 0.5f);
    EXPECT_EQ(laid.Properties.SequenceData.Enabled, true);
    EXPECT_EQ(laid.Properties.SequenceData.Steps.size(), 2);
    EXPECT_EQ(laid.Properties.Data["a"], Value(int64_t(2)));

    // Writing into the result's nested dictionary must not reach the default's, so nested data has
    // to be copied too.
    laid.Properties.Data["b"].AsDictionary().Set("c", 4);
    EXPECT_EQ(Json::Stringify(placement.Default->Properties.Data["b"]), R"({"c":3})") << "the base is left alone";
    EXPECT_EQ(placement.Variations.Find("odd")->Order, 0);
}

}
}
