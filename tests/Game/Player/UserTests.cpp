/*
 * Tests how the player's stored state gets through loading, repair and saving: values of the wrong
 * kind, stale records, writes at a pause or at the end, and overrides that may or may not outlast
 * a start. The plain tests work on small trees parsed from JSON. Those on PlayerTest run a game,
 * and some end it, write files into its store and start it again. A Dictionary is a handle to a
 * shared tree, so a change made through one is seen through its parent too.
 */
#include "Game/Pets/DesignedPets.h"
#include "Game/Player/LevelStars.h"
#include "Game/Player/PersistentTiersManager.h"
#include "Game/Player/PlayerFixture.h"
#include "Game/Player/RainbowRun.h"
#include "Game/Player/Segmentation/StateSegmentationManager.h"
#include "Game/Player/StateRepairs.h"
#include "Game/Player/Stats.h"

#include "Engine/Services/Launch/PauseDispatcher.h"
#include "Engine/State/FileStoreV3.h"
#include "Foundation/Files.h"
#include "Foundation/Json.h"
#include "GameServices/GS.h"
#include "GameServices/di/DefaultInjector.h"

namespace Tarrowby {

using Norvex::ServiceRef;
using Norvex::Services;

namespace {

Dictionary TreeOf(std::string_view json) { return Json::Parse(json).AsDictionary(); }

// Spoils one value after the other, at any depth: gives it a wrong type, calls `visit` with its path, and restores it.
void ForEachSpoiledKey(const Dictionary &tree, const std::string &path,
                       const std::function<void(const std::string &path)> &visit) {
    for (const auto &[key, value] : tree) {
        // Text turns into a list, since another text would still be of the right kind; any other
        // value turns into text.
        const Value sound = std::exchange(value, value.IsText() ? Value(List{1}) : Value("spoiled"));
        visit(path + std::string(key));
        value = sound;
        // Goes down only after the dictionary is back in place, so visit meets one spoiled value
        // at a time, with a path such as stats.adViews.
        if (sound.IsDictionary())
            ForEachSpoiledKey(sound.AsDictionary(), path + std::string(key) + ".", visit);
    }
}

}

TEST(StoredKeyTest, ReadsConvertOrGiveTheDefault) {
    const Dictionary tree = TreeOf(R"({"text": "12", "word": "twelve", "huge": 5000000000, "list": [], "null": null})");
    // The clone is needed because Value(tree) shares the tree and would compare equal to itself
    // after any change.
    const Value before = Value(tree).Clone();
    // The text 12 converts, while 5000000000 is above the int32_t limit of 2147483647 and gives
    // the default. WriteBack must leave an existing value alone even when it can't be read, as the
    // comparison with before shows.
    for (const auto &[key, expected] : {std::pair("text", 12), {"word", 7}, {"huge", 7}, {"list", 7}, {"null", 7}})
        EXPECT_EQ(ReadStored<int32_t>(tree, key, 7, IfMissing::WriteBack), expected) << key;
    EXPECT_EQ(ReadStored<std::string>(tree, "null", "default", IfMissing::WriteBack), "");
    EXPECT_EQ(ReadStored<int32_t>(tree, "missing", 7, IfMissing::LeaveMissing), 7);
    EXPECT_EQ(Value(tree), before);

    ReadStored<int64_t>(tree, "missing", 7, IfMissing::WriteBack);
    EXPECT_EQ(tree["missing"], Value(int64_t(7)));
    ResetProcessState();
}

TEST(StateRepairsTest, OnlyWhatIsStaleOrUnreadableGoes) {
    // The second case stays as it is, since the text 5 can be read as a number. In the third, one
    // unreadable timestamp resets both, also the readable 9.
    const std::pair<std::string_view, std::string_view> cases[] = {
        {R"({"user":1,"":2,"events":{},"flo":3,"stats":{"adViews":{},"purchaseStats":{"purchaseLog":[],"a":1}}})",
         R"({"flo":3,"stats":{"adViews":{},"purchaseStats":{"a":1}}})"},
        {R"({"achievements":{"lapsedUser":{"startTimestampSeconds":"5"}}})",
         R"({"achievements":{"lapsedUser":{"startTimestampSeconds":"5"}}})"},
        {R"({"achievements":{"lapsedUser":{"startTimestampSeconds":"soon","lastRewardTimestampSeconds":9}}})",
         R"({"achievements":{"lapsedUser":{"startTimestampSeconds":0,"lastRewardTimestampSeconds":0}}})"}};
    for (const auto &[before, after] : cases) {
        const Dictionary state = TreeOf(before);
        StateRepairs::ResetUnreadableLapse(state);
        StateRepairs::RemoveFormerKeys(state);
        EXPECT_EQ(Json::Stringify(state), after);
    }

    const Dictionary levels, state{{"levels", levels}};
    for (int32_t level = 1; level <= 20; ++level)
        levels.Set(ToText(level), Dictionary());
    // Twenty empty records stay as they are. Once bonus makes twenty-one, the same call leaves 16
    // to 20 and removes the rest, whether numbered or not.
    StateRepairs::PruneLevelRecords(state, 16);
    EXPECT_EQ(levels.Count(), 20u);
    levels.Set("bonus", Dictionary());
    levels.Set("2", Dictionary{{"score", 900}, {"stars", 3}});
    levels.Set("3", Dictionary{{"score", 100}});
    levels.Set("4", Dictionary{{"score", 0}});
    StateRepairs::PruneLevelRecords(state, 16);
    EXPECT_EQ(Json::Stringify(levels), R"({"16":{},"17":{},"18":{},"19":{},"20":{}})");

    // Playing a level again never lowers its stars.
    levels.Set("2", Dictionary{{"score", 500}, {"stars", 1}});
    levels.Set("3", Dictionary{{"score", 700}, {"stars", 2}});
    const LevelStars stars(state);
    // The higher of the pruned and the present stars counts: 3 against 1 for level 2. Level 3 was
    // pruned without stars, so its new 2 stands. Levels with no stars on record give no value
    // rather than 0.
    EXPECT_EQ(stars.Of(2), 3);
    EXPECT_EQ(stars.Of(3), 2);
    for (const int32_t unknown : {-1, 0, 1, 4, 5, 16, 99})
        EXPECT_EQ(stars.Of(unknown), std::nullopt) << unknown;
}

TEST_F(PlayerTest, AFinishedIslandKeepsItsStarsMedalsAndScores) {
    const Levels &levels = *Player().GetComponent<Levels>();
    for (int32_t level = 1; level <= 30; ++level)
        levels[level].SetStars(level == 2 ? 3 : 0);
    levels[2].SetGoldMedalState(GoldMedalStateEnum::Success);
    levels[2].SetScore(4200);
    StateRepairs::PruneLevelRecords(Player().StateData(), 16);
    EXPECT_EQ(levels.StateData().Count(), 15u);
    EXPECT_EQ(levels[2].Stars(), 3);
    EXPECT_EQ(levels[2].GoldMedalState(), GoldMedalStateEnum::Success);
    EXPECT_EQ(levels[2].Score(), 4200);
    EXPECT_EQ(Player().GetComponent<RainbowRun>()->Levels()[2].Stars(), 0) << "The run numbers its own anew";
}

TEST_F(PlayerTest, AFarPlayerWithoutPetsGetsThemAll) {
    const DesignedPets pets(data, "{avatars: ['#a', '#b'], '#a': {type: 'PetDefinition', storageId: 'a'}, "
                                  "'#b': {type: 'PetDefinition', storageId: 'b', unlockLevel: 200}}");
    // Both conditions are tested at their edge: level 91 is too low and five unlocked pets are too
    // many, but level 92 with four unlocks both designed pets, even b, whose unlockLevel is 200.
    StateRepairs::CatchUpOnPets(Dictionary(), 91);
    StateRepairs::CatchUpOnPets(TreeOf(R"({"pets": {"unlocked": {"a": 1, "b": 1, "c": 1, "d": 1, "e": 1}}})"), 92);
    EXPECT_EQ(pets.Unlocked(), "");
    StateRepairs::CatchUpOnPets(TreeOf(R"({"pets": {"unlocked": {"a": 1, "b": 1, "c": 1, "d": 1}}})"), 92);
    EXPECT_EQ(pets.Unlocked(), "ab");
}

TEST_F(PlayerTest, WhatWasNotAppliedIsSavedAtAPauseAndAtTheEnd) {
    SceneObject::New("Pauses")->AddComponent<Norvex::PauseDispatcher>();
    Step(2);
    // Empties the queue of other entries, because writing those would save the player's change, too.
    dynamic_cast<Norvex::FileStoreV3 &>(gs::GS::GetInjector()->GetService<gs::store::Store>()).WriteStoreToDocuments();
    const std::filesystem::path file = Norvex::FileStoreV3::FolderIn(data / "data") / "gs.state.LocalState.json";
    Player().SetLanguage("at a pause");
    // The file is read with no ApplyChanges and no step in between, so the pause itself has to
    // write the change.
    Stage::Current().SetPaused(true);
    EXPECT_THAT(ReadFile(file), testing::HasSubstr("at a pause"));
    Player().SetLanguage("at the end");
    Stage::Current().Quit();
    EXPECT_THAT(ReadFile(file), testing::HasSubstr("at the end"));
}

TEST_F(PlayerTest, TutorialsOfTheDeviceStayThereUntilTheTreeIsOnTheDisk) {
    const std::filesystem::path store = Norvex::FileStoreV3::FolderIn(data / "data");
    const std::filesystem::path entry = store / "Norvex.State.DefaultTutorials.json";
    End();
    WriteFile(entry, R"({"Bomb": true})");
    // A folder with a file in it takes a path that saving the state needs, so the tree can't reach
    // the disk and the device's entry has to remain.
    WriteFile(store / "gs.state.LocalState.new" / "in the way", "");
    Start();
    EXPECT_TRUE(Player().Tutorials().HasCompleted("Bomb"));
    EXPECT_TRUE(exists(entry));

    End();
    remove_all(store / "gs.state.LocalState.new");
    Start();
    EXPECT_TRUE(Player().Tutorials().HasCompleted("Bomb"));
    EXPECT_FALSE(exists(entry));
    TakeErrors();
}

// The test spoils all keys that components write during play, so new components are covered as well.
TEST_F(PlayerTest, WithAnyKeyOfAWrongKindALevelCanBeWon) {
    const auto play = [&] {
        Step();
        const int32_t level = Player().UnlockedLevel();
        Lose(level);
        Get<Inventory>().GetCurrency("Coins")->Add(20);
        Get<Inventory>().GetCurrency("Coins")->Consume(10);
        Win(level, 3, 1000);
        ServiceRef<StateSegmentationManager>()->GemContext();
        EXPECT_EQ(Player().UnlockedLevel(), level + 1);
    };
    play();
    const Dictionary full = Value(State()).Clone().AsDictionary();
    const std::filesystem::path file = Norvex::FileStoreV3::FolderIn(data / "data") / "gs.state.LocalState.json";
    ForEachSpoiledKey(full, "", [&](const std::string &path) {
        SCOPED_TRACE(path);
        End();
        // Written after End, since ending the game can save the state and would then replace this
        // file.
        WriteFile(file, Json::Stringify(Dictionary{{"s", full}}));
        Start();
        // The first play left level 2 unlocked. Spoiling that one key costs the progress, and
        // spoiling another must not.
        EXPECT_EQ(Player().UnlockedLevel(), path == "unlockedLevel" ? 1 : 2);
        play();
        EXPECT_THAT(TakeErrors(), testing::IsEmpty());
    });
}

TEST_F(PlayerTest, TiersStayWithinTheirBounds) {
    const PersistentTiersManager &tiers = *ServiceRef<PersistentTiersManager>();
    EXPECT_EQ(tiers.GetTier("bingo"), 0);
    EXPECT_THROW(tiers.Promote("bingo", 1, 2), ArgumentError);
    EXPECT_FALSE(tiers.HasDataFor("bingo"));
    // From 0 the first promotion lands on the lower bound 2, the next on the upper bound 3, where
    // the third stays. The call above throws because its upper bound 1 lies below 2, and it must
    // store nothing.
    for (const int32_t expected : {2, 3, 3}) {
        tiers.Promote("bingo", 3, 2);
        EXPECT_EQ(tiers.GetTier("bingo"), expected);
    }
    tiers.Demote("bingo", 3, 2);
    tiers.SetCustomData("bingo", "a", true);
    tiers.SetCustomData("bingo", "b", false);
    Restart();
    EXPECT_EQ(Get<PersistentTiersManager>().GetTier("bingo"), 2);
    EXPECT_EQ(Get<PersistentTiersManager>().GetCustomDataReadout("bingo"), "a: True\nb: False");
}

TEST_F(PlayerTest, OnlyStickyOverridesOfSegmentsOutlastAStart) {
    const ServiceRef<StateSegmentationManager> segments;
    const auto identifiers = [&] {
        Step();
        return Services::Client()->GetIdentifier<std::string>("roundsToday") + " " +
               Services::Client()->GetIdentifier<std::string>("avgSRCWinStreak");
    };
    Lose(1);
    segments->RoundsToday.PushValue();
    const std::string actual = identifiers();
    EXPECT_THAT(actual, testing::StartsWith("1 "));
    segments->RoundsToday.EnableDebug();
    segments->AverageSRCWinStreak.EnableDebug();
    segments->SetStickyDebugValuesEnabled(true);
    segments->AverageSRCWinStreak.SetDebugValueAndPushToState(3.5f);
    // This second round makes the true count 2, but the sticky override keeps 1 over the restart.
    Lose(1);
    Restart();
    EXPECT_EQ(identifiers(), "1 3.50");
    EXPECT_EQ(segments->GemContext()["avgSRCWinStreak"], Value(3.5f));

    // Turning stickiness off leaves the override in force until the next start, which brings back
    // the true 2 and the earlier average.
    segments->SetStickyDebugValuesEnabled(false);
    EXPECT_EQ(segments->RoundsToday.Value(), 1);
    Restart();
    EXPECT_EQ(identifiers(), "2" + actual.substr(1));
}

}
