/*
 * Checks what config objects hold after FromObject reads JSON into them, above all when one object
 * is read into several times. Each test keeps a single object throughout, so the reads must stay
 * in order: later expectations rest on what earlier reads left behind.
 */
#include "Game/Configuration/PreLevelPopupConfig.h"
#include "Game/Configuration/WendalSmallFeatureConfig.h"

#include "Engine/ScreensFixture.h"
#include "Foundation/Json.h"

using testing::ElementsAre;

namespace Tarrowby {

using SmallSettingsTest = Norvex::ScreensTest;

TEST_F(SmallSettingsTest, RecordsAreMadeAnewAndListsStayUnlessAnotherComes) {
    WendalSmallFeatureConfig config;
    config.FromObject(Json::Parse(R"({"enableCrossPlay": true, "enableGameCenter": false,
        "pgbGeneric": {"a": true, "b": false, "c": 1}, "oolButtonsOrder": ["ask", "buy"],
        "newPetAnimation": [{"key": "wave", "active": true}, {"key": "wave"}, {"active": true}],
        "animationSpeed": {"options": [1, 2], "optionsOverride": [{"configSpeed": 2}]},
        "accelerator": {"step": {"numMatch": 4}, "reduceTierScales": [{"magnitudeScale": 0}, {"numMatch": 6}]}})"));
    EXPECT_TRUE(config.enableCrossPlay);
    // The number 1 counts as true here, while "b" is dropped for its false.
    EXPECT_THAT(config.pgbGeneric.genericPGBs, ElementsAre("a", "c"));
    // The second "wave" has no "active" but doesn't switch off the first, and the entry without a
    // key doesn't count under "".
    EXPECT_TRUE(config.IsNewPetAnimationActive("wave") && !config.IsNewPetAnimationActive(""));
    EXPECT_EQ(config.animationSpeed->optionsOverrideList.at(0).actualSpeed, 1);
    const auto accelerator = config.GetAcceleratorConfig();
    EXPECT_EQ(accelerator->stepNumMatch, 4);
    // Tests presence, not value: a scale of 0 that is given still counts as set.
    EXPECT_TRUE(accelerator->reduceTierScales.at(0).magnitudeScale &&
                !accelerator->reduceTierScales.at(1).magnitudeScale);

    config.FromObject(Json::Parse(R"({"pgbGeneric": null, "oolButtonsOrder": null, "accelerator": {}})"));
    EXPECT_TRUE(config.pgbGeneric.genericPGBs.empty() && config.GetAcceleratorConfig()->reduceTierScales.empty());
    EXPECT_THAT(config.oolButtonsOrder, ElementsAre("ask", "buy"));
    // The negative delay makes the read throw midway. Members are read in the reader's own order,
    // not the text's: useShortUrl is set though it stands last.
    EXPECT_ANY_THROW(config.FromObject(
        Json::Parse(R"({"oomBannerEnable": true, "accelerator": {"decelerateStartDelay": -1}, "useShortUrl": true})")));
    EXPECT_TRUE(config.useShortUrl && !config.oomBannerEnable) << "as far as the reading came";
}

TEST_F(SmallSettingsTest, ThePopupBeforeALevelAlwaysHasItsBoosters) {
    PreLevelPopupConfig config;
    // Only the first text is usable. The null discards "B" along with it, and 7 is no dictionary,
    // so "A" outlasts both.
    for (const char *text : {R"({"preGameBoosters": ["A"]})", R"({"preGameBoosters": ["B", null]})", "7"}) {
        config.FromObject(Json::Parse(text));
        EXPECT_THAT(config.PreGameBoosterNames, ElementsAre("A")) << text;
    }
    EXPECT_EQ(TakeErrors().size(), 1);
    // An empty list, unlike an unusable one, does replace "A", but with three names instead of
    // none.
    config.FromObject(Json::Parse(R"({"preGameBoosters": []})"));
    EXPECT_EQ(config.PreGameBoosterNames.size(), 3);
}

}
