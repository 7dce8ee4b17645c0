/*
 * Tests the flyer gem models inside a running event, and the colour lookup of the flyer assets on
 * its own. Start registers the model class, gives an event with the settings of the test and steps
 * the game before it hands out the model. The asset test needs no event.
 */
#include "Game/EventKit/Gem/GemModelsFixture.h"

#include "Game/LiveEvents/Flyer/ModularFlyerAssets.h"
#include "Game/LiveEvents/Flyer/ModularFlyerGemModel.h"

namespace Tarrowby {
namespace {

using namespace Norvex;
using testing::ElementsAre;
using testing::Pair;

struct FlyerTest : GemModelsTest {
    template <typename T>
    T &Start(std::string_view settings) {
        Add<T>();
        // The reflected name of T goes into className, so the event data asks for the very class
        // that Add has registered.
        Give("flyer", "Ready", "className: \"" + std::string(Type::Of<T>().Name()) + "\", " + std::string(settings),
             "endsAt: 99999999999999,");
        StartEvents();
        Step(3);
        return Model<T>("flyer");
    }
};

TEST_F(FlyerTest, OnlyPopupsThatComeByThemselvesCount) {
    auto &flyer = Start<ModularFlyerGemModel>("maxAutoPopup: 2");
    EXPECT_EQ(flyer.CurrentState(), PlayerFacingStates::PROGRESS);
    // A popup shown with false leaves the count at 0 and the session at -1; only true writes them.
    flyer.PopupShown(false);
    EXPECT_EQ(flyer.NumAutoPopup(), 0);
    EXPECT_EQ(flyer.PreviousAutoPopupSession(), -1);
    flyer.PopupShown(true);
    EXPECT_EQ(flyer.NumAutoPopup(), 1);
    EXPECT_EQ(flyer.PreviousAutoPopupSession(), Player().Sessions().SessionCount());
    EXPECT_THAT(flyer.GetAnalyticsData(), ElementsAre(Pair("analytics_id", ""), Pair("type", "Global")));
}

TEST_F(FlyerTest, TellsWhereItLeadsAndEndsWithItsCountdown) {
    auto &flyer = Start<ModularFlyerSaleGemModel>(R"(analyticsId: "shop", deepLinkKey: "store")");
    flyer.DidDeepLink = true;
    EXPECT_THAT(flyer.GetAnalyticsData(), ElementsAre(Pair("analytics_id", "shop"), Pair("deeplink", "store"),
                                                      Pair("deeplinkSuccess", "True"), Pair("type", "Sale")));
    // endsAt lies far ahead, so the call below and not the clock ends the countdown. The callback
    // must come once even with the servers down.
    servers->isDown = true;
    int told = 0;
    flyer.OnTimerComplete([&] { ++told; });
    Step(2);
    EXPECT_EQ(told, 1) << "also when that fails";
    TakeErrors();
}

TEST_F(FlyerTest, AKnownColorWinsOverItsName) {
    const Owned<ModularFlyerAssets> made = CreateAsset<ModularFlyerAssets>();
    // "red" is listed twice and the first entry wins, so it gives Green, not Blue and not the
    // colour it names. "#FF0000" is not listed and is read as a colour code, while "sunset" is
    // neither and gives nothing.
    FieldOf<std::vector<ColorMapping>>(made.get(), "colorMappingList") = {{"red", Color::Green}, {"red", Color::Blue}};
    const Owned<ModularFlyerAssets> assets = CopyOf(*made);
    EXPECT_EQ(assets->TryGetColor("red"), Color::Green);
    EXPECT_EQ(assets->TryGetColor("#FF0000"), Color::Red);
    EXPECT_EQ(assets->TryGetColor("sunset"), std::nullopt);
    EXPECT_EQ(assets->TryGetPopupImageData("cake"), nullptr);
}

}
}
