#include "LevelEditor/Files/EditedFile.h"
#include "LevelEditor/Files/PexlarAssetDatabase.h"
#include "LevelEditor/FrozenLevels.h"

#include "Foundation/ContentText.h"
#include "Foundation/Files.h"
#include "Foundation/Json.h"
#include "Foundation/Numbers.h"
#include "Foundation/Text.h"
#include "Game/Levels/LevelDefinition.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/Scene/ContentLoader.h"
#include "MatchGame/Board/BoardDefinition.h"
#include "MatchGame/Board/BoardLegend.h"
#include "MatchGame/Levels/BaseBoardServices.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace LevelEditor {

namespace {

namespace fs = std::filesystem;
using Database = PexlarAssetDatabase;

// The game's own content, with copies of what the tests change.
struct RealContentTest : testing::Test {
    RealContentTest() {
        Folders::SetRoot(root / "editor");
        fs::create_directories(content);
        const std::set<std::string> changed{"levels", "configuration", "backend"};
        for (const fs::directory_entry &entry : fs::directory_iterator(real)) {
            const fs::path own = content / entry.path().filename();
            if (changed.contains(own.filename().string()))
                fs::copy(entry, own, fs::copy_options::recursive);
            else
                fs::create_symlink(entry, own);
        }
        ContentLoader::SetFolder(content);
    }
    ~RealContentTest() override { fs::remove_all(root); }

    // "40: text" for each line that the file did not have.
    std::vector<std::string> Changes(const fs::path &file) const {
        const std::vector<std::string> before = Split(ReadFile(real / file), "\n"),
                                       after = Split(ReadFile(content / file), "\n");
        std::multiset<std::string> known(before.begin(), before.end());
        std::vector<std::string> changes;
        for (int line = 0; line < std::ssize(after); ++line) {
            const auto same = known.find(after[line]);
            if (same == known.end())
                changes.push_back(ToText(line + 1) + ": " + Trim(after[line]));
            else
                known.erase(same);
        }
        return changes;
    }

    const fs::path root = testing::TempDir() + "RealContent", content = root / "content";
    const fs::path real = fs::absolute(ContentLoader::Current().Root());
};

struct FrozenContentTest : FrozenLevels, RealContentTest {};

// One of two who have the same level open.
struct Designer {
    void Place(const Vector3Int &cell, const std::string &letter) {
        MatchGame::StoredBoard letters;
        ContentLoader::Current().Load<MatchGame::BoardLegend>("board/Legend")->AddTo(letters);
        state.boardModel.SetBlock(cell, &letters.blocks.at(letter), &letters);
    }

    EditedFile file{"content/levels/057.json"};
    Tarrowby::LevelDefinition &level = dynamic_cast<Tarrowby::LevelDefinition &>(*file.Main());
    MatchGame::BoardStateDefinition &state = *level.boardStateDefinition;
};

}

TEST_F(FrozenContentTest, WhatTwoMakeOfOneBoardNeverMixes) {
    const MatchGame::BaseBoardServices services;
    const std::string original = ReadFile(real / "levels/057.json");
    AssetLoader &loader = ContentLoader::Current();
    for (const ConflictWinner winner : {ConflictWinner::Wanted, ConflictWinner::Found}) {
        WriteFile(content / "levels/057.json", original);
        Database::Refresh();
        Designer first, second, third;
        first.Place({4, 4, 1}, "P");
        ASSERT_EQ(first.file.Save().problem, "");
        const std::string saved = ReadFile(content / "levels/057.json");
        // There the letter stands for a mouse.
        second.state.definitions.insert(second.state.definitions.begin(), loader.Load<DataAsset>("board/legends/Mice"));
        second.level.modelPrototype.movesLeft = 31;
        EXPECT_EQ(second.file.Save().conflicts.size(), 1u);
        // Here nobody can be asked.
        EXPECT_NE(second.file.SaveList(second.state, "definitions"), "");
        EXPECT_EQ(ReadFile(content / "levels/057.json"), saved);
        // Nothing names a new spawner yet, so it goes into the file, unless the others have one of that name.
        std::string problem;
        const auto add = [&](Designer &each, const std::string &model) {
            return each.file.AddToFile(CopyOf(*loader.Load<DataAsset>(model)), "Supply", problem);
        };
        EXPECT_TRUE(add(second, "board/Spawner")) << problem;
        EXPECT_FALSE(add(first, "board/BeeSpawner"));
        EXPECT_EQ(problem, "\"Supply\" can't be a name here, or is taken");

        ASSERT_EQ(second.file.Save(winner).problem, "");
        const Designer &chosen = winner == ConflictWinner::Wanted ? second : first;
        const auto live = loader.Load<Tarrowby::LevelDefinition>("levels/057");
        const auto expectChosen = [&] {
            EXPECT_EQ(live->boardStateDefinition->boardModel.layers, chosen.state.boardModel.layers);
            EXPECT_EQ(live->boardStateDefinition->definitions.size(), chosen.state.definitions.size());
        };
        expectChosen();
        EXPECT_EQ(live->modelPrototype.movesLeft, 31);
        // Who hasn't touched the board isn't asked about it.
        third.level.modelPrototype.difficulty = 3;
        ASSERT_EQ(third.file.Save().problem, "");
        expectChosen();
        EXPECT_EQ(live->modelPrototype.movesLeft, 31);
    }
}

TEST_F(FrozenContentTest, ABoardStaysADrawingWhenItIsSaved) {
    EditedFile file("content/levels/057.json");
    const auto &level = dynamic_cast<Tarrowby::LevelDefinition &>(*file.Main());
    MatchGame::StoredBoard &board = level.boardStateDefinition->boardModel;
    MatchGame::StoredBoard legends;
    for (const Ref<DataAsset> &definition : level.boardStateDefinition->definitions) {
        if (const auto *legend = dynamic_cast<const MatchGame::BoardLegend *>(definition.Get()))
            legend->AddTo(legends);
    }
    board.SetBlock({2, 0, 1}, &legends.blocks.at("1"), &legends);
    ASSERT_EQ(file.Save().problem, "");
    EXPECT_THAT(Changes("levels/057.json"), testing::ElementsAre(R"(42: ".11**21.")"));

    MatchGame::StoredBlock strawberryUnderIce = legends.blocks.at("s");
    strawberryUnderIce.modifiers = legends.blocks.at("i").modifiers;
    board.SetBlock({3, 4, 1}, &strawberryUnderIce, &legends);
    const std::string text = ReadFile(content / "levels/057.json");
    WriteFile(content / "levels/057.json", Replace(text, R"("movesLeft": 24)", R"("movesLeft": 22)"));
    ASSERT_EQ(file.Save().problem, "");
    EXPECT_THAT(Changes("levels/057.json"),
                testing::IsSupersetOf({R"(4: "movesLeft": 22,)", R"(38: "***G****",)", R"(42: ".11**21.")",
                                       R"(59: "modifiers": [{ "modifierDefinition": "board/blocks/ice/Ice" }])"}));
}

TEST_F(FrozenContentTest, ALevelLivesOnWithoutASpawnerThatItsTilesUse) {
    EditedFile file("content/levels/023.json");
    MatchGame::BoardStateDefinition &state =
        *dynamic_cast<Tarrowby::LevelDefinition &>(*file.Main()).boardStateDefinition;
    state.boardModel.tileRows[0] = "__d______";
    ASSERT_EQ(file.RemoveFromFile({file.Find("Deliveries")}), "");
    EXPECT_THAT(Database::FindProblems("content/levels/023.json"), testing::IsEmpty());
    EXPECT_FALSE(state.boardModel.tiles.at("d").spawnerFactory);
    const auto level = ContentLoader::Current().Load<Tarrowby::LevelDefinition>("levels/023");
    EXPECT_FALSE(level->boardStateDefinition->boardModel.tiles.at("d").spawnerFactory);
    // What was being painted is still to be saved.
    EXPECT_EQ(level->boardStateDefinition->boardModel.tileRows[0], "__d___d__");
    EXPECT_TRUE(file.HasChanges());
}

TEST_F(RealContentTest, ARenamedLevelIsKnownEverywhere) {
    ASSERT_EQ(Database::RenameAsset("content/levels/075.json", "875"), "");
    EXPECT_THAT(Changes("configuration/roots/levelMapping.json"), testing::ElementsAre(R"(77: "75": "levels/875",)"));
    EXPECT_THAT(Changes("backend/config/levelDeltas.json"),
                testing::ElementsAre(R"(1: { "dp": { "levels/875": { "moveAdjustment": 1 } } })"));
}

// All that can be edited comes through a save as it was.
TEST_F(RealContentTest, EveryLevelCanBeSaved) {
    for (const std::string &guid : Database::FindAssets("t:LevelDefinition", {"content/levels"})) {
        EditedFile file(Database::GUIDToAssetPath(guid));
        ASSERT_TRUE(file.Main()) << guid;
        auto &level = dynamic_cast<Tarrowby::LevelDefinition &>(*file.Main());
        level.modelPrototype.movesLeft = 99;
        EXPECT_EQ(file.Save().problem, "") << guid;
        EXPECT_THAT(Changes(guid + ".json"), testing::ElementsAre(testing::HasSubstr(R"("movesLeft": 99)"))) << guid;
    }
}

}
