#include "LevelEditor/Board/Mechanics/BoardDefinitions.h"

#include "Game/Levels/LevelDefinition.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/Scene/ContentLoader.h"
#include "LevelEditor/Board/BoardDrawing.h"
#include "LevelEditor/Board/Checks/PexlarProjectHelpers_LevelEditing.h"
#include "LevelEditor/Board/NumberedLists.h"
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
        PexlarConfig::SetInstance(config.get());
    }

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
    EXPECT_GE(levels.size(), 105u);
    for (const std::string &guid : levels) {
        MatchGame::BoardStateDefinition &state = Open(guid.substr(guid.rfind('/') + 1));
        EXPECT_FALSE(BoardDefinitions::ListOwn(state)) << guid;
        Editing::UpdateGoalCounts(state);
        EXPECT_FALSE(file->HasChanges()) << guid;
    }
}

TEST_F(BoardDefinitionsTest, ALegendIsListedUnlessItWouldChangeTheBoard) {
    MatchGame::BoardStateDefinition &crackers = Open("057");
    EXPECT_TRUE(List(crackers, "board/legends/Belts"));
    EXPECT_FALSE(List(crackers, "board/legends/Belts"));
    EXPECT_TRUE(List(crackers, "board/spawners/Fillings"));
    EXPECT_THAT(NamesIn(crackers), ElementsAre("Belts", "Legend", "Crackers", "Fillings"));

    // There, "U" and "S" are jugs and sponges, and no mice.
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
    EXPECT_THAT(NamesIn(state), ElementsAre("Legend", "Milk", "Factories", "Fillings"));

    for (const std::string_view name : {"Factories", "Milk"})
        ASSERT_EQ(PexlarAssetDatabase::RemoveObjectFromAsset(file->Find(name).Get()), "");
    EXPECT_TRUE(BoardDefinitions::ListOwn(state));
    EXPECT_THAT(NamesIn(state), ElementsAre("Legend", "Fillings"));
}

TEST_F(BoardDefinitionsTest, BlocksKeepTheirSpawnersAndTurnsWhateverBecomesOfTheLists) {
    MatchGame::BoardStateDefinition &state = Open("061");
    const auto add = [&]<typename Config>(Owned<Config> config) -> Config & {
        EXPECT_EQ(PexlarAssetDatabase::AddObjectToAsset(*config, state), "");
        return dynamic_cast<Config &>(*file->Find(config->Name()));
    };
    auto &spawners = add(CreateAsset<MatchGame::FactoriesConfigDefinition>("Factories"));
    auto &turns = add(CreateAsset<MatchGame::RotateBreakerConfigDefinition>("Turns"));
    BoardDefinitions::ListOwn(state);
    const std::map<char, std::string> known{
        {'A', "board/spawners/Fillings#Lines"}, {'B', "board/spawners/Fillings#Specials"}, {'C', "board/Spawner"}};

    using Key = MatchGame::BlockDataField::Key;
    NumberedLists lists;
    NumberedLists::Orders before;
    std::vector<MatchGame::BlockData> &blocks =
        add(CreateAsset<MatchGame::BlockModelFactoryDefinitionOf<MatchGame::SequenceBlockModelFactory>>("Supply"))
            .prototype.blocks;
    blocks.resize(4);
    for (int32_t i = 0; i < 3; i++)
        blocks[size_t(i)].dataFields = {{Key::FactoryId, i}, {Key::SequenceId, i}};
    // It has the second spawner, unless it names another.
    blocks[3].blockDefinition = ContentLoader::Current().Load<MatchGame::BlockDefinition>("board/blocks/walnut/Walnut");
    // One stands on another board of the file, too.
    const MatchGame::BaseBoardServices services;
    constexpr Vector3Int cell{3, 4, 1};
    Owned<MatchGame::BoardStateDefinition> copy = CopyOf(state);
    copy->SetName("Other");
    const MatchGame::StoredBlock stored{blocks[3]};
    copy->boardModel.SetBlock(cell, &stored);
    const MatchGame::BoardStateDefinition &other = add(std::move(copy));
    // Where each block finds its own then: below -1, it is gone.
    const struct {
        std::string spawners;
        std::vector<int32_t> spawnerPlaces;
        std::string turns;
        std::vector<int32_t> turnPlaces;
    } steps[] = {{"ABC", {0, 1, 2}, "ABC", {0, 1, 2}},
                 {"CAB", {1, 2, 0}, "CAB", {1, 2, 0}},
                 // A sequence gets another name, and a place another spawner.
                 {"CAA", {1, -2, 0}, "CAX", {1, 2, 0}},
                 {"-AA", {1, -2, -2}, "XCA", {2, 0, 1}},
                 {"A", {0, -2, -2}, "CA", {1, -2, 0}},
                 {"ABBC", {0, 1, 3}, "CADX", {1, 3, 0}},
                 {"-", {-2, -2, -2}, "X", {-2, 0, -2}}};
    for (const auto &step : steps) {
        SCOPED_TRACE(step.spawners + " " + step.turns);
        spawners.factories.clear();
        for (const char spawner : step.spawners)
            spawners.factories.push_back(
                known.contains(spawner)
                    ? ContentLoader::Current().Load<MatchGame::BlockModelFactoryDefinition>(known.at(spawner))
                    : nullptr);
        turns.sequenceList.clear();
        for (const char turn : step.turns)
            turns.sequenceList.push_back({.name = std::string(1, turn)});
        const NumberedLists::Orders now = lists.Find(state.definitions);
        lists.RenumberBeside(state, before, now);
        std::vector<int32_t> spawnerPlaces, turnPlaces;
        for (size_t i = 0; i < 3; i++) {
            spawnerPlaces.push_back(std::max(-2, GetDataField(blocks[i].dataFields, Key::FactoryId)));
            turnPlaces.push_back(std::max(-2, GetDataField(blocks[i].dataFields, Key::SequenceId)));
        }
        EXPECT_EQ(spawnerPlaces, step.spawnerPlaces);
        MatchGame::BlockData walnut = blocks[3];
        NumberedLists::NameEntries(walnut, {Key::FactoryId});
        EXPECT_EQ(std::max(-2, GetDataField(walnut.dataFields, Key::FactoryId)), spawnerPlaces[1]);
        const auto board = BoardDrawing(other).CreateBoardModel();
        EXPECT_EQ(std::max(-2, board->GetBlockModel(cell)->GetDataField(Key::FactoryId, true)), spawnerPlaces[1]);
        EXPECT_EQ(turnPlaces, step.turnPlaces);
        before = now;
    }
}

TEST_F(BoardDefinitionsTest, GoalsCountWhatLiesOnTheBoard) {
    const auto count = [&](const std::string &level, const std::string &goal) {
        return Editing::GetBoardGoalCounts(Open(level))[goal];
    };
    // As their designers have counted them.
    const struct {
        std::string level, goal;
    } cases[] = {{"008", "Crate"}, {"051", "FruitRoll"}, {"043", "Glaze"}, {"061", "Sugar"}};
    for (const auto &[level, goal] : cases) {
        SCOPED_TRACE(level + " " + goal);
        const int32_t counted = count(level, goal);
        int32_t wanted = -1;
        for (MatchGame::BlockGoal &each : Open(level).blockGoalSet.Goals()) {
            if (each.blockDetector->Name() == goal)
                wanted = each.count;
        }
        EXPECT_EQ(counted, wanted);
    }

    MatchGame::BoardStateDefinition &state = Open("061");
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
