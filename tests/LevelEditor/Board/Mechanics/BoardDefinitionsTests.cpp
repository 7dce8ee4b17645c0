/*
 * Tests how a level's board keeps its list of definitions and its goal counts. A test opens a copy
 * of one of the game's levels as an edited file, changes the board state in memory and compares
 * the names in the list, or the counts, with fixed expectations. Shared assets enter the list
 * through List, while configurations that lie in the level file itself enter and leave it through
 * ListOwn. The fixture holds one open file at a time, so a test finishes with one level before it
 * opens the next.
 */
#include "LevelEditor/Board/Mechanics/BoardDefinitions.h"

#include "Game/Levels/LevelDefinition.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/Scene/ContentLoader.h"
#include "LevelEditor/Board/Checks/PexlarProjectHelpers_LevelEditing.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Files/EditedFile.h"
#include "LevelEditor/Files/PexlarAssetDatabase.h"
#include "LevelEditor/FrozenLevels.h"
#include "MatchGame/Board/BlockModelFactories.h"
#include "MatchGame/Levels/BaseBoardServices.h"
#include "MatchGame/Mechanics/Areas/Liquid.h"
#include "MatchGame/Mechanics/MechanicConfigs.h"
#include "MatchGame/Mechanics/Movers/RotateBreaker.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace LevelEditor {

namespace {

using Editing = PexlarProjectHelpers_LevelEditing;
using testing::ElementsAre;

// Copies of the game's own levels. Nothing is saved.
struct EveryLevelsDefinitionsTest : testing::Test {
    EveryLevelsDefinitionsTest() {
        Folders::SetRoot(testing::TempDir() + "BoardDefinitions");
        config->configDB = {ContentLoader::Current().Load<HouseRules>("pexlar/board/HouseRules")};
        // SetInstance gets a bare pointer, so the fixture's own member has to keep the
        // configuration alive while the test runs.
        PexlarConfig::SetInstance(config.get());
    }

    // The cast is to a reference, so a file whose main object is of another type throws
    // std::bad_cast instead of handing out null.
    MatchGame::BoardStateDefinition &Open(const std::string &level) {
        file.emplace("content/levels/" + level + ".json");
        return *dynamic_cast<Tarrowby::LevelDefinition &>(*file->Main()).boardStateDefinition;
    }
    bool List(MatchGame::BoardStateDefinition &state, const std::string &identifier) {
        return BoardDefinitions::ListShared(state, *ContentLoader::Current().Load<DataAsset>(identifier),
                                            state.boardModel);
    }
    static std::vector<std::string> NamesIn(const MatchGame::BoardStateDefinition &state) {
        std::vector<std::string> names;
        for (const Ref<DataAsset> &definition : state.definitions)
            names.push_back(definition->Name());
        return names;
    }

    const Owned<PexlarConfig> config = CreateAsset<PexlarConfig>();
    std::optional<EditedFile> file;
};
struct BoardDefinitionsTest : FrozenLevels, EveryLevelsDefinitionsTest {};

}

TEST_F(EveryLevelsDefinitionsTest, SavesLeaveAllLevelsAsTheyAre) {
    const std::vector<std::string> levels = PexlarAssetDatabase::FindAssets("t:LevelDefinition", {"content/levels"});
    // A search that finds nothing would let the loop below pass without checking anything.
    EXPECT_GE(levels.size(), 105u);
    for (const std::string &guid : levels) {
        // Open adds the folder and the extension itself, so just the part behind the last slash is
        // passed. Without a slash, rfind gives npos, and npos + 1 wraps to 0, which keeps the
        // whole text.
        MatchGame::BoardStateDefinition &state = Open(guid.substr(guid.rfind('/') + 1));
        // The result tells whether the list was changed. A level that nobody has edited must come
        // through this call and the recount with nothing to save.
        EXPECT_FALSE(BoardDefinitions::ListOwn(state)) << guid;
        Editing::UpdateGoalCounts(state);
        EXPECT_FALSE(file->HasChanges()) << guid;
    }
}

TEST_F(BoardDefinitionsTest, ALegendIsListedUnlessItWouldChangeTheBoard) {
    MatchGame::BoardStateDefinition &crackers = Open("057");
    EXPECT_TRUE(List(crackers, "board/legends/Belts"));
    // It is in the list by now, so the second call adds nothing and returns false.
    EXPECT_FALSE(List(crackers, "board/legends/Belts"));
    EXPECT_TRUE(List(crackers, "board/spawners/Fillings"));
    // The place depends on the kind of asset, not on the order of the calls: Belts lands before
    // the level's own Legend, Fillings at the end.
    EXPECT_THAT(NamesIn(crackers), ElementsAre("Belts", "Legend", "Crackers", "Fillings"));

    // In level 61, "U" and "S" are jugs and sponges, not mice.
    MatchGame::BoardStateDefinition &milk = Open("061");
    EXPECT_FALSE(List(milk, "board/legends/Mice"));
    EXPECT_TRUE(List(milk, "board/seekers/Mice#Wishes"));
    EXPECT_FALSE(List(milk, "board/spawners/TinContents"));
    EXPECT_THAT(NamesIn(milk), ElementsAre("Legend", "Milk", "Wishes"));
}

TEST_F(BoardDefinitionsTest, ConfigurationsOfTheFileComeAndGoAndTakeTheFirstPlaceOfTheirKind) {
    MatchGame::BoardStateDefinition &state = Open("061");
    List(state, "board/spawners/Fillings");
    const Owned<MatchGame::FactoriesConfigDefinition> own =
        CreateAsset<MatchGame::FactoriesConfigDefinition>("Factories");
    ASSERT_EQ(PexlarAssetDatabase::AddObjectToAsset(*own, state), "");
    EXPECT_TRUE(BoardDefinitions::ListOwn(state));
    // Factories was listed after Fillings and still stands before it.
    EXPECT_THAT(NamesIn(state), ElementsAre("Legend", "Milk", "Factories", "Fillings"));

    for (const std::string_view name : {"Factories", "Milk"})
        ASSERT_EQ(PexlarAssetDatabase::RemoveObjectFromAsset(file->Find(name).Get()), "");
    // The same call also drops names whose objects have left the file. Fillings is a shared asset
    // and stays.
    EXPECT_TRUE(BoardDefinitions::ListOwn(state));
    EXPECT_THAT(NamesIn(state), ElementsAre("Legend", "Fillings"));
}

TEST_F(BoardDefinitionsTest, GoalsCountWhatLiesOnTheBoard) {
    const auto count = [&](const std::string &level, const std::string &goal) {
        return Editing::GetBoardGoalCounts(Open(level))[goal];
    };
    // Goals whose counts designers have set. GetBoardGoalCounts must return the same counts.
    const struct {
        std::string level, goal;
    } cases[] = {{"008", "Crate"}, {"051", "FruitRoll"}, {"043", "Glaze"}, {"061", "Sugar"}};
    for (const auto &[level, goal] : cases) {
        SCOPED_TRACE(level + " " + goal);
        // Counted before the level is opened again below, since each Open replaces the file that
        // the other one returned its state from.
        const int32_t counted = count(level, goal);
        // No count is negative, so a goal that the level lacks fails the comparison instead of
        // passing as 0.
        int32_t wanted = -1;
        for (MatchGame::BlockGoal &each : Open(level).blockGoalSet.Goals()) {
            if (each.blockDetector->Name() == goal)
                wanted = each.count;
        }
        EXPECT_EQ(counted, wanted);
    }

    MatchGame::BoardStateDefinition &state = Open("061");
    // Each goal starts from the wrong number 99, and one of them collects all. The recount
    // replaces that one with 10 and leaves the two others at 99.
    for (MatchGame::BlockGoal &goal : state.blockGoalSet.Goals()) {
        goal.collectAll = goal.blockDetector->Name() == "Jug";
        goal.count = 99;
    }
    Editing::UpdateGoalCounts(state);
    std::vector<int32_t> counts;
    for (const MatchGame::BlockGoal &goal : state.blockGoalSet.Goals())
        counts.push_back(goal.count);
    EXPECT_THAT(counts, ElementsAre(10, 99, 99));
}

}
