/*
 * Works the progress and segmentation tools through their pages, then checks what the player's
 * services and saved state hold. Levels are typed or picked from a search, and are read back as a
 * world type, an unlocked level and a count of beaten levels. The block and goal search is called
 * directly on a loaded level, without a page.
 */
#include "Game/Debug/DebugPage.h"
#include "Game/Debug/LevelSeeker.h"
#include "Game/Player/PlayerFixture.h"

#include "Game/Configuration/GameConfig.h"
#include "Game/Levels/LevelDefinition.h"
#include "Game/Player/Levels.h"
#include "Game/Player/Records/PurchaseStats.h"
#include "Game/Player/Segmentation/StateSegmentationManager.h"
#include "Game/Player/Stats.h"
#include "Game/RainbowRun/RainbowRunManager.h"

#include "Engine/Services/Configuration/ConfigService.h"

namespace Tarrowby {
namespace {

using Norvex::Services;

struct GameProgressToolsTest : PlayerTest {
    GameProgressToolsTest() { Services::Container().Bind<IRainbowRunManager, RainbowRunManager>(); }

    void Type(std::string_view caption, std::string_view text) {
        // Each entry gets a new page that is gone on return, so none depends on what an earlier
        // page still shows.
        const DebugPage page("GameProgressWidget");
        page.Type(caption, text);
    }
    int32_t BeatenLevels() { return Get<Stats>().BeatenLevels(); }
    int32_t Level() { return Get<ILevelProgressionManager>().UnlockedLevel(); }
};

TEST_F(GameProgressToolsTest, BeatenLevelsFollowTheLevelThatIsTyped) {
    const int32_t last = Player().MaxLevel();
    // Gives every level a record, so that it shows below which of them are taken away.
    for (int32_t level = 1; level <= last; ++level)
        Get<Levels>()[level].SetScore(100);
    Type("Riruriz Ida Level:", "7");
    EXPECT_EQ(Get<ILevelProgressionManager>().Type(), WorldType::RAINBOW_RUN);
    EXPECT_EQ(Level(), 7);
    // Level 7 of the rainbow run means that all the ordinary levels are beaten and 6 more after
    // them.
    EXPECT_EQ(BeatenLevels(), last + 6);

    Type("Unlocked Level:", "30");
    EXPECT_EQ(Get<ILevelProgressionManager>().Type(), WorldType::DEFAULT);
    EXPECT_EQ(Level(), 30);
    EXPECT_EQ(BeatenLevels(), 36);
    const Dictionary records = State()["levels"].AsDictionary();
    // Going back to level 30 removes the records from there on: 29 still has one, 30 has none.
    for (int32_t level = 1; level <= last; ++level)
        EXPECT_EQ(records.Has(ToText(level)), level < 30) << level;

    // None of the three fields takes a number below 1. The checks after the loop would show a
    // change to the level or to the greatest level.
    for (const char *refused : {"0", "-3"}) {
        Type("Unlocked Level:", refused);
        Type("Riruriz Ida Level:", refused);
        Type("Max Runtime Episode:", refused);
    }
    EXPECT_EQ(Level(), 30);
    EXPECT_EQ(Player().MaxLevel(), last);
    // A number that is too high is not refused but cut to the last level.
    Type("Unlocked Level:", ToText(last + 400));
    EXPECT_EQ(Level(), last);
    EXPECT_EQ(BeatenLevels(), last + 6) << "there are no more levels";
}

TEST_F(GameProgressToolsTest, TheMappingFinderLeadsToTheLevelOfItsList) {
    const DebugPage page("GameProgressWidget");
    page.Click("Find Levels");
    EXPECT_TRUE(page.Has("Please enter a level definition to search for (e.g., lv2684d)"));
    // The spaces around the name are dropped before the search, as the message shows.
    page.Type("Level Definition:", " No Such Level ");
    page.Click("Find Levels");
    EXPECT_TRUE(page.Has("No mappings found for 'No Such Level'"));
    // Capitals don't matter in the search. What it finds is listed as a button with the level's
    // number, and a click on it moves the player there.
    page.Type("Level Definition:", "LEVELS/019");
    page.Click("Find Levels");
    page.Click("19");
    EXPECT_EQ(Get<ILevelProgressionManager>().Type(), WorldType::DEFAULT);
    EXPECT_EQ(Level(), 19);
}

TEST_F(GameProgressToolsTest, ALevelIsSearchedForBlocksAndGoals) {
    const auto level = ContentLoader::Current().Load<LevelDefinition>("levels/020");
    const auto any = LevelSeeker::ANY_VARIANT;
    EXPECT_TRUE(LevelSeeker::LevelHasBlock(*level, "Crate", any));
    // A named variant narrows the search: the level has crates, but none of this kind.
    EXPECT_FALSE(LevelSeeker::LevelHasBlock(*level, "Crate", "NoSuchVariant"));
    EXPECT_FALSE(LevelSeeker::LevelHasBlock(*level, "Oven", any));
    EXPECT_TRUE(LevelSeeker::LevelHasBlockGoal(*level, "Crate", any));
    EXPECT_FALSE(LevelSeeker::LevelHasBlockGoal(*level, "Piece", any)) << "it has some, but doesn't count them";
}

TEST_F(GameProgressToolsTest, OverridesHoldUntilTheActualValueIsSet) {
    auto &segments = *Norvex::ServiceRef<StateSegmentationManager>();
    // Waits until the player's state is ready.
    Step(2);
    const DebugPage page("StateSegmentationWidget");
    // Finds a field by the name of its object, where DebugPage::Type goes by the caption. A name
    // that fits nothing is passed over silently, so a misspelt one shows only in a later check.
    const auto type = [&page](std::string_view field, std::string_view text) {
        for (Transform *child : page.root.GetComponentsInChildren<Transform>())
            if (child->Name() == field) {
                child->GetComponent<TextField>()->SetTextWithoutNotify(text);
                child->GetComponent<TextField>()->EndEdit();
            }
    };
    type("roundsToday", "5");
    EXPECT_EQ(segments.RoundsToday.Value(), 5);
    EXPECT_FALSE(segments.StickyDebugValuesEnabled());
    type("daysSinceInstall", "x");
    type("ltv", "3");
    // Setting the actual value ends the override typed just before, so the value is 12.5 and not
    // 3.
    type("ltv-actual", "12.5");
    EXPECT_FALSE(segments.LTV.DebugEnabled);
    EXPECT_EQ(segments.LTV.Value(), 12.5);
    // The button's text tells the present state, so clicking "OFF" turns sticky overrides on. Only
    // then is the 5 looked for in the saved state.
    page.Click("Sticky Overrides OFF");
    EXPECT_EQ(State()["segmentation"].AsDictionary()["debugOverrides"].AsDictionary()["roundsToday"], Value(5));
    page.Click("Reset Overrides");
    EXPECT_FALSE(segments.RoundsToday.DebugEnabled);
}

}
}
