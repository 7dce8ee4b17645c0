/*
 * Checks the drop-down banner of a level, which blocks the BannerInput blockade while it is on the
 * screen. Begin unlocks a level, starts it and lets five steps pass, after which Banners reads the
 * scene and IsHeld the blockade service. Both are checked at the end of each test, so a banner
 * that goes but leaves the blockade behind is noticed.
 */
#include "Game/Configuration/WendalSmallFeatureConfig.h"
#include "Game/Events/GameSpecificBlockadeType.h"
#include "Game/GameFixture.h"
#include "Game/Hud/Banners/InGameBannerBinders.h"

#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Hostside/Window/Screen.h"

namespace Tarrowby {
namespace {

struct InGameBannerTest : GameTest {
    InGameBannerTest() { Screen::SetSize({1080, 1920}); }

    void Begin(int32_t level) {
        Player().SetUnlockedLevel(level);
        Play();
        Step(5);
    }
    auto Banners() { return Stage::Current().FindComponents<DropDownInGameBannerBinder>(); }
    bool IsHeld() { return Norvex::Services::Blockade()->IsBlocked(int32_t(GameSpecificBlockadeType::BannerInput)); }
};

TEST_F(InGameBannerTest, ItComesAnewWhenTheScreenTurnsAndATapSendsItAway) {
    Begin(10);
    ASSERT_EQ(Banners().size(), 1);
    Screen::SetSize({1920, 1080});
    Step(10);
    ASSERT_EQ(Banners().size(), 1);
    EXPECT_EQ(Banners()[0]->GetComponentInParent<Norvex::CanvasView>()->Name(), "Landscape");
    EXPECT_TRUE(IsHeld());
    PointerEvent tap;
    // The second tap needs a banner that is still there ten steps after the first, and twenty
    // steps after the first it has to be gone. A way out of ten steps or fewer would leave
    // Banners()[0] without an element.
    for (int taps = 0; taps < 2; ++taps) {
        Banners()[0]->OnPointerDown(tap);
        Step(10);
    }
    EXPECT_TRUE(Banners().empty()) << "The second tap does not begin its way out again";
    EXPECT_FALSE(IsHeld());
}

TEST_F(InGameBannerTest, ItEndsWithTheLevel) {
    Begin(10);
    ASSERT_TRUE(IsHeld());
    Norvex::Services::Event()->Dispatch<MatchGame::LevelQuitEvent>();
    Step();
    EXPECT_TRUE(Banners().empty());
    EXPECT_FALSE(IsHeld());
}

TEST_F(InGameBannerTest, TheConfigurationSwitchesThemOff) {
    // The flag has to be off before Begin, because the banner comes within the first steps of a
    // level.
    Norvex::Services::Config()->Get<WendalSmallFeatureConfig>()->inLevelBannerEnabled = false;
    Begin(10);
    EXPECT_TRUE(Banners().empty());
    EXPECT_FALSE(IsHeld());
}

}
}
