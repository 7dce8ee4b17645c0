/*
 * Tests what featured banners show for pictures, texts and seasonal themes. Banner() builds a
 * template with two labels and two images and takes the component under test as JSON, whose fields
 * refer to those parts by name. Setup hands a banner its layout and Bind then fills the parts, so
 * the tests change a layout or the theme between binds and look again.
 */
#include "Game/Welcome/WelcomeFixture.h"

#include "Game/Map/Worlds/IWorld.h"
#include "Game/Themes/IThemeService.h"
#include "Game/Themes/MapThemeData.h"
#include "Game/Welcome/WelcomeItems.h"

namespace Tarrowby {
namespace {

using namespace Norvex;

struct FakeThemes final : IThemeService {
    bool IsThemeActive() const override { return true; }
    bool IsThemeDataReady() const override { return true; }
    bool ThemeDataMappingExists(const std::string &) const override { return true; }
    // Reports a change without altering the container, so a banner that loads again does so
    // because of the notice, not because of new data.
    void UpdateTheme() override { RaiseThemeDataChanged(false); }
    int32_t ThemeStartTime() const override { return 0; }
    int32_t ThemeEndTime() const override { return 0; }
    std::string ThemeName() const override { return "autumn"; }
    const std::map<std::string, bool> &CurrentThemeBundleStatus() const override { return none; }
    // The callback runs before this returns, so a banner can have its look by the end of Bind
    // without a step of the game.
    void LoadContainer(const Type &, const ContainerCallback &callback, Priority) override {
        ++loads;
        callback(container.get());
    }
    const Owned<WelcomeScreenThemeData> container = CreateAsset<WelcomeScreenThemeData>();
    const std::map<std::string, bool> none;
    int loads = 0;
};

struct WelcomeContentTest : WelcomeTest {
    WelcomeFeaturedItem &Banner(std::string_view component) {
        return *Instantiate(&Make<SceneObject>(Format(R"({{"type": "Template", "object": {{
            "components": {{ {0} }}, "children": [{{"name": "Title", "components": {{"Label": {{"text": "own"}}}}}},
                {{"name": "Text", "components": {{"Label": {{}}}}}}, {{"name": "Back", "components": {{"Image": {{}}}}}},
                {{"name": "Front", "components": {{"Image": {{}}}}}}]}}}})",
                                                      component)))
                    ->GetComponent<WelcomeFeaturedItem>();
    }
    static bool IsOn(const Component &item, const std::string &image) {
        return PartOf(item, image).GetComponent<Image>()->IsEnabled();
    }
};

TEST_F(WelcomeContentTest, PicturesWithoutAKnownKeyAreOffButForATipsBackground) {
    auto &tip = Banner(
        R"("WelcomeFeaturedGameTip": {"description": "Text", "backgroundImage": "Back", "featuredImage": "Front"})");
    auto tipLayout = CreateAsset<WelcomeFeaturedGameTipItemLayout>();
    tipLayout->textBodyKey = "hint";
    tip.Setup(*tipLayout);
    tip.Bind();
    EXPECT_EQ(TextAt(tip, "Text"), "hint");
    EXPECT_TRUE(IsOn(tip, "Back") && !IsOn(tip, "Front"));
    // The layout changes after Setup and the next Bind picks it up, so the banner must keep
    // reading the layout it was given, not values copied in Setup.
    tipLayout->tipImage = "known tip";
    tip.Bind();
    EXPECT_TRUE(IsOn(tip, "Front"));
    EXPECT_EQ(PictureAt(tip, "Front"), &sprites->sprites["known tip"]);

    auto &generic = Banner(
        R"("WelcomeFeaturedGeneric": {"title": "Title", "backgroundImage": "Back", "foregroundImage": "Front"})");
    // A layout of the wrong class is refused in Setup, before anything is bound.
    EXPECT_THROW(generic.Setup(*tipLayout), CastError);
    auto layout = CreateAsset<WelcomeFeaturedGenericItemLayout>();
    layout->backgroundImage = "known sky";
    // "unknown" does not begin with "known", so FakeSprites has no such sprite and Front goes off.
    layout->foregroundImage = "unknown";
    generic.Setup(*layout);
    generic.Bind();
    EXPECT_TRUE(IsOn(generic, "Back") && !IsOn(generic, "Front"));
    // The layout names no title key, so the label keeps the text from the template.
    EXPECT_EQ(TextAt(generic, "Title"), "own");
}

TEST_F(WelcomeContentTest, TheSeasonsBannerFetchesItsLookOnceForEachSeason) {
    const auto themes = std::make_shared<FakeThemes>();
    themes->container->FeaturedTitleTextKey = "autumn";
    services.BindInstance<IThemeService>(themes);
    auto &banner = Banner(R"("WelcomeFeaturedTheme": {"titleText": "Title"})");
    const auto layout = CreateAsset<WelcomeFeaturedItemLayout>();
    banner.Setup(*layout);
    banner.Bind();
    banner.Bind();
    EXPECT_EQ(TextAt(banner, "Title"), "autumn");
    EXPECT_EQ(themes->loads, 1);
    themes->UpdateTheme();
    banner.Bind();
    EXPECT_EQ(themes->loads, 2);
}

}
}
