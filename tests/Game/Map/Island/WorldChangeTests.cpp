/*
 * Checks the change from one island or world to another, including what is loaded for it and what
 * happens when something can't be loaded. A test sets progress and configuration, asks for a
 * change and waits for the map, then looks at the island that took its place. Changes take several
 * frames, so some checks are made right after the request and others only once the map has
 * arrived. Errors that a test provokes are taken and compared with those expected.
 */
#include "Game/Configuration/GameConfig.h"
#include "Game/Configuration/LevelMappingConfig.h"
#include "Game/Events/LoadingEvents.h"
#include "Game/Events/MapEvents.h"
#include "Game/Levels/Sources/WorldLevels.h"
#include "Game/Map/Island/IslandFixture.h"
#include "Game/Map/Screen/IslandPagination.h"

#include "Engine/Assets/AssetService.h"
#include "Hostside/Drawing/SpriteRenderer.h"

namespace Tarrowby {

namespace {

using Norvex::Services;
using testing::Contains;
using testing::HasSubstr;

// Listen adds a handler for each given event type, and all of them append to the same list, so
// heard shows the order in which the events were sent and whether one came twice.
class WorldChangeTest : public IslandTest {
protected:
    template <typename... Events>
    void Listen() {
        (Services::Event()->AddEventHandler<Events>([this] { heard.emplace_back(Type::Of<Events>().Name()); }), ...);
    }
    std::vector<std::string> heard;
};

TEST_F(WorldChangeTest, OnlyTheLaterOfTwoChangesEndsAndNoBlockadeIsLeft) {
    Player().SetUnlockedLevel(20);
    Manager().TransitionToIsland(WorldType::DEFAULT);
    EXPECT_TRUE(IsInputBlocked());

    // Listening begins after the first change was requested, so the list holds the start of the
    // second. A single complete event then shows that the first change never finished, and the
    // free input shows that it left no blockade behind.
    Listen<IslandTransitionStartEvent, GameEventLoadingStarted, WorldTypeChanged, LoadWorld, GameEventFinishedLoading,
           IslandTransitionCompleteEvent, MapReady>();
    EnterMap();
    Step(60);
    EXPECT_THAT(heard, testing::ElementsAre("IslandTransitionStartEvent", "GameEventLoadingStarted", "WorldTypeChanged",
                                            "LoadWorld", "GameEventFinishedLoading", "IslandTransitionCompleteEvent",
                                            "MapReady"));
    EXPECT_FALSE(IsInputBlocked());
    EXPECT_EQ(Island().Buttons().size(), 15);
}

TEST_F(WorldChangeTest, AWorldWithoutATemplateLeadsToTheMainMap) {
    Manager().TransitionToIsland(WorldType::FLEXIBLE_SIDE_CONTENT);
    AwaitMap();
    EXPECT_EQ(Island().Type(), WorldType::DEFAULT);
    EXPECT_THAT(TakeErrors(),
                testing::ElementsAre(HasSubstr("TransitionToIsland 103 failed due to missing prototype")));
}

TEST_F(WorldChangeTest, ATurnedPageIsSeenWholeUntilThePlayerComesBackFromALevel) {
    ShowMap(7);
    // Kept to show later that coming back makes a new island object and doesn't reuse this one.
    const Ref<IslandDefault> first = &Island();
    IslandPagination::Find()->LoadNext();
    AwaitMap();
    EXPECT_EQ(Island().Id(), 3);
    // The turned page is scaled to be seen whole: 2 * 1080 / 1920 / 20 = 0.05625. Island 3 begins
    // at level 16, beyond the player's level 7, so it is locked, clouded and without the airship.
    EXPECT_FLOAT_EQ(Island().IslandScale(), 2.0f * 1080 / 1920 / 20);
    EXPECT_EQ(ButtonOf(16).ButtonState(), LevelButton::LevelButtonState::Locked);
    EXPECT_FALSE(Island().Airship()->IsSelfActive());
    EXPECT_TRUE(Island().GetTransform()->Find("Cover/Clouds")->Host()->IsActiveSelf());
    // The definition of level 7 stays loaded, as the play button needs it.
    EXPECT_TRUE(WorldLevels::Current()->HasLoadedLevelDefinition());

    Manager().TransitionToIsland(WorldType::DEFAULT);
    // The new island and its levels are in place as soon as the change is requested; the wait
    // below is for the view to be ready.
    EXPECT_NE(first, &Island());
    EXPECT_EQ(WorldLevels::Current()->Host(), Island().Host());
    AwaitMap();
    EXPECT_THAT(PlaceOf(ButtonOf(7)), IsAt(0, 0));
}

// There is no backend, so each download ends in a failure.
TEST_F(WorldChangeTest, APageFetchesTheNextFiftyLevelsUnlessTheyCameWithTheGame) {
    std::set<std::string> fetched;
    Services::Asset()->OnBundleDownloadFailed.Add(
        [&](const std::string &bundle, const std::string &) { fetched.insert(bundle); });
    auto &mapping = Services::Config()->Get<LevelMappingConfig>()->DefaultProgression;
    // Each case starts again from this copy, since the loop writes into the live mapping.
    const LevelMappingConfig::Mapping delivered = mapping;

    // Makes level 105 the last one.
    Services::Config()->Get<GameConfig>()->SetMaxEpisodes(8);
    struct Case {
        int32_t unlocked, firstToDownload, lastFetched;
    };
    // The fifty levels are counted from the end of the player's island. At level 7 it ends at 15,
    // giving 16 to 65. At level 20 it ends at 30, giving 31 to 80, of which only those from 70 on
    // have to be downloaded. At level 76 it ends at 90, giving 91 to 140, cut short at the last
    // level, 105.
    for (const auto [unlocked, firstToDownload, lastFetched] : {Case{7, 16, 65}, {20, 70, 80}, {76, 91, 105}}) {
        mapping = delivered;
        std::set<std::string> expected;
        // Levels up to 120 get a bundle, more than any case may fetch, so that fetching too far
        // would show.
        for (int32_t level = firstToDownload; level <= 120; ++level) {
            const std::string &name = mapping[ToText(level)] = "later" + ToText(level);
            if (level <= lastFetched)
                expected.insert(name);
        }
        ShowMap(unlocked);
        Step(300);
        EXPECT_EQ(std::exchange(fetched, {}), expected);
    }
}

TEST_F(WorldChangeTest, AMissingPageIsReplacedByTheSpareAndThatByAnEmptyOne) {
    auto &bundles = Services::Config()->Get<IslandMappingConfig>()->mapBundleNameMapping;
    bundles["map2"] = bundles["map3"] = "map/islands/gone";
    ShowMap(7);
    // Ten buttons, for levels 6 to 15: the spare page still provides the right levels, although
    // its layout and picture come from elsewhere.
    EXPECT_EQ(Island().Buttons().size(), 10);
    EXPECT_EQ(Island().GetComponentInChildren<SpriteRenderer>()->Sprite()->Name(), "nowhere");
    EXPECT_THAT(TakeErrors(), testing::AllOf(Contains(HasSubstr("gone has no map layout")),
                                             Contains(HasSubstr("gone has no picture"))));

    // Without map0 there is no spare left either. The island then has no buttons, but the level
    // definition must still load so that the player can go on playing.
    bundles.erase("map0");
    ShowMap(20);
    EXPECT_TRUE(Island().Buttons().empty());
    EXPECT_TRUE(WorldLevels::Current()->HasLoadedLevelDefinition());
    EXPECT_THAT(TakeErrors(), Contains(HasSubstr("map0 has no map layout")));
}

}

}
