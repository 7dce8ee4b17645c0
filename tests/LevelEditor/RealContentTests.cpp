#include "Game/BoardPieces.h"
#include "LevelEditor/Board/BoardDrawing.h"
#include "LevelEditor/Files/BoardMerge.h"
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
    using Boards = MatchGame::StoredBoard;

    static Boards LettersOf(const MatchGame::BoardStateDefinition &state) {
        Boards letters;
        for (const Ref<DataAsset> &definition : state.definitions) {
            if (const auto *legend = dynamic_cast<const MatchGame::BoardLegend *>(definition.Get()))
                legend->AddTo(letters);
        }
        return letters;
    }
    // What each cell holds, whatever its letter.
    static std::map<std::string, MatchGame::StoredBlock> CellsOf(const MatchGame::BoardStateDefinition &state) {
        Boards board = state.boardModel;
        const Boards letters = LettersOf(state);
        board.blocks.insert(letters.blocks.begin(), letters.blocks.end());
        std::map<std::string, MatchGame::StoredBlock> cells;
        const auto blocks = board.Blocks();
        for (const Vector3Int &key : MatchGame::CubeCells(blocks.Size())) {
            if (blocks[key])
                cells.emplace(MatchGame::CellText(key), *blocks[key]);
        }
        return cells;
    }

    void Place(const Vector3Int &cell, const std::string &block, int32_t variant, int32_t hp = 0) {
        const Boards letters = LettersOf(state);
        MatchGame::StoredBlock placed;
        placed.blockDefinition = Tarrowby::BlockNamed(block);
        placed.variants = {{.variantIndex = variant, .hp = hp}};
        state.boardModel.SetBlock(cell, &placed, &letters);
    }
    void PlaceLetter(const Vector3Int &cell, const std::string &letter) {
        const Boards letters = LettersOf(state);
        state.boardModel.SetBlock(cell, &letters.blocks.at(letter), &letters);
    }
    void Resize(const Vector3Int &delta, bool atOrigin) {
        BoardDrawing drawing(state);
        drawing.Resize(*drawing.CreateBoardModel(), delta, atOrigin);
        state.boardModel = drawing.Original();
    }
    void ListMice() {
        state.definitions.insert(state.definitions.begin(),
                                 ContentLoader::Current().Load<DataAsset>("board/legends/Mice"));
    }

    EditedFile file{"content/levels/057.json"};
    Tarrowby::LevelDefinition &level = dynamic_cast<Tarrowby::LevelDefinition &>(*file.Main());
    MatchGame::BoardStateDefinition &state = *level.boardStateDefinition;
};

}

TEST_F(FrozenContentTest, TwoWhoDrawOnOneBoardNeverChangeWhatTheOtherHasDrawn) {
    const MatchGame::BaseBoardServices services;
    using Edit = std::function<void(Designer &)>;
    const Edit sugar = [](Designer &each) { each.PlaceLetter({2, 5, 0}, "X"); };
    const Edit crate = [](Designer &each) { each.PlaceLetter({4, 4, 1}, "1"); };
    const Edit nextCrate = [](Designer &each) { each.PlaceLetter({5, 4, 1}, "1"); };
    const Edit honey = [](Designer &each) { each.PlaceLetter({4, 4, 1}, "P"); };
    const Edit lemonBee = [](Designer &each) { each.Place({3, 7, 1}, "Bee", 2); };
    const Edit strawberryBee = [](Designer &each) { each.Place({3, 5, 1}, "Bee", 0); };
    const Edit above = [](Designer &each) { each.PlaceLetter({4, 4, 2}, "1"); };
    const Edit farAbove = [](Designer &each) { each.PlaceLetter({4, 4, 4}, "1"); };
    const Edit below = [](Designer &each) { each.PlaceLetter({2, 2, 2}, "1"); };
    const Edit wider = [](Designer &each) { each.Resize({1, 0, 0}, true); };
    const Edit narrower = [](Designer &each) { each.Resize({-1, 0, 0}, false); };
    const Edit moved = [&](Designer &each) { wider(each), narrower(each); };
    const Edit mouse = [](Designer &each) { each.ListMice(), each.PlaceLetter({3, 1, 1}, "S"); };
    const auto withDefinition = [](const Edit &edit, const std::string &definition) -> Edit {
        return [=](Designer &each) {
            edit(each);
            each.state.definitions.push_back(ContentLoader::Current().Load<DataAsset>(definition));
        };
    };
    const Edit walnut = withDefinition(
        [](Designer &each) {
            each.PlaceLetter({4, 4, 1}, "E");
        },
        "board/spawners/Fillings");
    const Edit tin = withDefinition(
        [](Designer &each) {
            each.PlaceLetter({4, 4, 1}, "C");
        },
        "board/spawners/TinContents");
    const Edit hungryMouse = withDefinition(mouse, "board/seekers/Mice#Wishes");
    struct Case {
        std::string name;
        Edit first, second;
        bool areTogether;
    };
    const std::vector<Case> cases{{"shifted by a column, and sugar", wider, sugar, false},
                                  {"a column less, and a crate", narrower, crate, false},
                                  {"a crate, and a column less", crate, narrower, false},
                                  {"moved to the right, and sugar", moved, sugar, false},
                                  {"two bees with one new letter", lemonBee, strawberryBee, true},
                                  {"a legend in which honey's letter is a mouse", mouse, honey, false},
                                  {"honey, and such a legend", honey, mouse, false},
                                  {"two lists of foods, of which one would count", hungryMouse, tin, false},
                                  {"two blocks with definitions of their own", hungryMouse, walnut, true},
                                  {"a mouse and a crate", mouse, crate, true},
                                  {"sugar and a crate", sugar, crate, true},
                                  {"a crate, and another one in its row", crate, nextCrate, true},
                                  {"two new layers", above, farAbove, true},
                                  {"two rows of a new layer", above, below, true},
                                  {"a new letter and a crate", lemonBee, crate, true},
                                  {"a crate and a new letter", crate, lemonBee, true}};
    const std::string original = ReadFile(real / "levels/057.json");
    for (const Case &each : cases) {
        for (const ConflictWinner winner : {ConflictWinner::Wanted, ConflictWinner::Found}) {
            SCOPED_TRACE(each.name + (winner == ConflictWinner::Wanted ? ", mine" : ", theirs"));
            WriteFile(content / "levels/057.json", original);
            Database::Refresh();
            Designer first, second;
            auto expected = Designer::CellsOf(first.state);
            const auto before = expected;
            each.first(first);
            each.second(second);
            second.level.modelPrototype.movesLeft = 31;
            ASSERT_TRUE(first.file.Save().IsSaved());
            const std::string saved = ReadFile(content / "levels/057.json");
            AssetFile::Outcome outcome = second.file.Save();
            ASSERT_EQ(outcome.problem, "");
            EXPECT_EQ(outcome.IsSaved(), each.areTogether);
            if (each.areTogether) {
                // He draws on before he has read what the other one has drawn.
                second.Place({3, 6, 1}, "Bee", 0);
                ASSERT_TRUE(second.file.Save().IsSaved());
                for (const Designer *designer : {&first, &second}) {
                    for (const auto &[cell, block] : Designer::CellsOf(designer->state)) {
                        if (!before.contains(cell) || before.at(cell) != block)
                            expected[cell] = block;
                    }
                }
            } else {
                EXPECT_EQ(ReadFile(content / "levels/057.json"), saved);
                ASSERT_EQ(outcome.conflicts.size(), 1u);
                EXPECT_EQ(outcome.conflicts[0].place, "#board, the whole board");
                ASSERT_EQ(second.file.Save(winner).problem, "");
                expected = Designer::CellsOf((winner == ConflictWinner::Wanted ? second : first).state);
            }
            const auto live = ContentLoader::Current().Load<Tarrowby::LevelDefinition>("levels/057");
            EXPECT_TRUE(Designer::CellsOf(*live->boardStateDefinition) == expected);
            EXPECT_EQ(live->modelPrototype.movesLeft, 31) << "all else goes together";
            EXPECT_THAT(Database::FindProblems("content/levels/057.json"), testing::IsEmpty());
        }
    }
}

// Nobody is asked then.
TEST_F(FrozenContentTest, WhoListsADefinitionLeavesWhatAnotherHasDrawn) {
    const MatchGame::BaseBoardServices services;
    Designer first, second;
    first.PlaceLetter({4, 4, 1}, "P");
    ASSERT_TRUE(first.file.Save().IsSaved());
    second.ListMice();
    EXPECT_NE(second.file.SaveList(second.state, "definitions"), "") << "The letter would stand for a mouse";
    const auto live = ContentLoader::Current().Load<Tarrowby::LevelDefinition>("levels/057");
    EXPECT_TRUE(Designer::CellsOf(*live->boardStateDefinition) == Designer::CellsOf(first.state));
}

// They name cells of the board.
TEST_F(FrozenContentTest, LinksOfBeltsStayWithTheBoardTheyWereMadeFor) {
    const auto read = [this] { return Json::Parse(ReadFile(real / "levels/042.json")).AsDictionary(); };
    const auto boardOf = [](const Dictionary &file) { return file["#board"].AsDictionary()["boardModel"]; };
    const auto link = [](const Dictionary &file, const std::string &links) {
        file["#Links"].AsDictionary().Set("data", Json::Parse(links));
    };
    const Dictionary wider = read(), linked = read();
    boardOf(wider).AsDictionary()["layers"].AsList()[1].AsList().Add("........*");
    link(wider, R"([{"fromGridKey": [8, 5], "toGridKey": [1, 5]}])");
    link(linked, R"([{"fromGridKey": [7, 5], "toGridKey": [0, 2]}])");
    for (const ConflictWinner winner : {ConflictWinner::Wanted, ConflictWinner::Found}) {
        std::vector<ContentConflict> conflicts;
        PlacesInFile places;
        const Dictionary merged =
            MergeWithBoards(ContentLoader::Current(), read(), linked, wider, places, conflicts, winner);
        const Dictionary &expected = winner == ConflictWinner::Wanted ? linked : wider;
        ASSERT_FALSE(conflicts.empty());
        EXPECT_EQ(conflicts[0].place, "#board, the whole board");
        EXPECT_EQ(boardOf(merged), boardOf(expected));
        EXPECT_EQ(merged["#Links"], expected["#Links"]);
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
