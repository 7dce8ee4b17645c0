/*
 * Checks which theme is current as time passes, when a change is announced, and which airship an
 * opponent gets. Schedule replaces the configured entries and dispatches the change, and GoTo
 * moves the clock and steps the game. The theme's name follows both without a further call, but
 * `announced` grows only after UpdateTheme.
 */
#include "Game/Configuration/ThemeSetConfig.h"
#include "Game/GameFixture.h"
#include "Game/Themes/EventThemeData.h"
#include "Game/Themes/IThemeService.h"

#include "Engine/Services/Configuration/ConfigChangeEvent.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Utilities/DateTimeUtil.h"

namespace Tarrowby {
namespace {

class ThemeTest : public GameTest {
protected:
    ThemeTest() {
        ServersTime::Hear(clock.UtcNow());
        themes.OnThemeDataChanged.Add([this](bool isNew) { announced.push_back(isNew); });
    }
    void Schedule(std::vector<ThemeConfig> entries) {
        Norvex::Services::Config()->Get<ThemeSetConfig>()->Themes = std::move(entries);
        Norvex::Services::Event()->Dispatch<Norvex::ConfigChangeEvent>();
    }
    void GoTo(int64_t seconds) {
        // The target is an absolute second, so it is turned into the distance from the present
        // time.
        clock.Advance(TimeSpan::FromSeconds(seconds - Norvex::DateTimeUtil::GetUnixTime()));
        Step(70);
    }

    IThemeService &themes = *Norvex::ServiceRef<IThemeService>();
    const int64_t T = Norvex::DateTimeUtil::GetUnixTime();
    std::vector<bool> announced;
};

TEST_F(ThemeTest, ThemesFollowTheClockAndAreAnnouncedOnlyWhenAsked) {
    GoTo(T + 100);
    // An end of 0 leaves A open until B starts at T + 600. B does end, at T + 1200, which leaves a
    // gap before C.
    Schedule({{"A", T, 0, {}}, {"B", T + 600, T + 1200, {}}, {"C", T + 1800, 0, {}}});
    EXPECT_EQ(themes.ThemeName(), "A");
    EXPECT_EQ(themes.ThemeEndTime(), T + 600);
    GoTo(T + 601);
    EXPECT_EQ(themes.ThemeName(), "B");
    GoTo(T + 1201);
    EXPECT_EQ(themes.ThemeName(), "default");
    EXPECT_FALSE(themes.IsThemeActive());
    EXPECT_TRUE(announced.empty());
    themes.UpdateTheme();
    themes.UpdateTheme();
    EXPECT_THAT(announced, testing::ElementsAre(true));
    GoTo(T + 1801);
    EXPECT_EQ(themes.ThemeName(), "C") << "it begins while the game has its usual look";
}

TEST_F(ThemeTest, OnlyAnotherNameOrOtherBundlesAreAChange) {
    const auto change = [&](const std::string &bundle) {
        Schedule({{"First", T, 0, {{"CRMThemeData", bundle}}}, {"Second", T, 0, {}}});
        themes.UpdateTheme();
    };
    change("title");
    EXPECT_EQ(themes.ThemeName(), "First");
    EXPECT_TRUE(themes.IsThemeDataReady());
    // The same name and bundle announce nothing. With "fonts" the name is still "First", so the
    // announcement carries false.
    change("title");
    change("fonts");
    EXPECT_THAT(announced, testing::ElementsAre(true, false));
}

TEST(ThemeData, AnOpponentNeverHasThePlayersAirshipWhereThereIsAnother) {
    AirshipChaseOpponentAirshipPoolThemedData pool;
    EXPECT_EQ(pool.GetAirshipKeyFromHash("b", 7), "");
    pool.opponentAirshipKeyPool = {"a", "b", "c"};
    // The results fit a start at hash % 3 that moves on by one, with a wrap, when it meets the
    // player's own key: 7 % 3 is "b", and 8 % 3 is "c", which gives way to "a".
    EXPECT_EQ(pool.GetAirshipKeyFromHash("a", 7), "b");
    EXPECT_EQ(pool.GetAirshipKeyFromHash("b", 7), "c");
    EXPECT_EQ(pool.GetAirshipKeyFromHash("c", 8), "a");
}

}
}
