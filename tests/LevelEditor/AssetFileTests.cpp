#include "LevelEditor/Files/AssetFile.h"

#include "Foundation/ContentText.h"
#include "Foundation/Describe.h"
#include "Foundation/Files.h"
#include "Foundation/FullDisk.h"
#include "Foundation/Json.h"
#include "Foundation/Text.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace LevelEditor {

namespace {

struct Shelf {
    int width = 4;
    std::string wood = "oak";
    static void Describe(TypeDescription<Shelf> type) { type.Fields<&Shelf::width, &Shelf::wood>(); }
};

class Pantry : public DataAsset {
public:
    int door = 1;
    std::vector<std::string> rows;
    std::vector<Shelf> shelves;
    std::map<std::string, Shelf> named;
    Ref<Pantry> other;
    int loads = 0;

    static void Describe(TypeDescription<Pantry> type) {
        type.Base<DataAsset>().Fields<&Pantry::door, &Pantry::rows, &Pantry::shelves, &Pantry::named, &Pantry::other>();
    }
    void OnLoaded() override { ++loads; }
};
DESCRIBED_TYPE(Pantry, "EditorTests.Pantry")

struct AssetFileTest : testing::Test {
    AssetFileTest() {
        Write(R"({"type": "Pantry", "door": 3, "rows": ["..", "*1"], "shelves": [{"width": 5}, {"wood": "ash"}],
                  "other": "#inner", "#inner": {"type": "Pantry"}})");
        pantry = loader.Load<Pantry>("pantry");
        saved.emplace(loader, "pantry");
    }
    ~AssetFileTest() override { std::filesystem::remove_all(folder); }

    void Write(std::string_view text) { WriteFile(folder / "pantry.json", ToContentText(Json::Parse(text))); }
    std::string Text() const { return ReadFile(folder / "pantry.json"); }
    static std::string Printed(std::string_view text) { return ToContentText(Json::Parse(text)); }

    // As an inspector does: a copy is edited, and the live one stays until the save.
    template <typename F>
    AssetFile::Outcome Edit(const F &change, std::optional<ConflictWinner> winner = std::nullopt) {
        std::vector<AssetLoader::Part> parts = loader.PartsOf("pantry");
        const Owned<Pantry> copy = CopyOf(*pantry);
        parts.back().asset = copy.get();
        if constexpr (std::is_invocable_v<F, Pantry &>)
            change(*copy);
        else
            change(*copy, parts);
        const AssetFile::Outcome outcome = saved->Save(parts, winner);
        if (outcome.hasWritten)
            saved.emplace(loader, "pantry");
        return outcome;
    }
    const std::filesystem::path folder = testing::TempDir() + "EditedContent";
    AssetLoader loader{folder};
    Ref<Pantry> pantry;
    std::optional<AssetFile> saved;
};

}

TEST_F(AssetFileTest, OnlyWhatWasChangedIsWritten) {
    const std::string before = Text();
    EXPECT_FALSE(Edit([](Pantry &) {}).hasWritten);
    EXPECT_EQ(Text(), before);

    EXPECT_TRUE(Edit([](Pantry &copy) {
                    copy.rows[1] = "**";
                    copy.shelves.insert(copy.shelves.begin() + 1, Shelf{6});
                    copy.named["top"] = {};
                    copy.door = 1;
                }).hasWritten);
    EXPECT_EQ(Text(), Printed(R"({"type": "Pantry", "rows": ["..", "**"],
        "shelves": [{"width": 5}, {"width": 6}, {"wood": "ash"}], "other": "#inner", "named": {"top": {}},
        "#inner": {"type": "Pantry"}})"));
    EXPECT_EQ(pantry->shelves[1].width, 6) << "the live one has it too";
    EXPECT_EQ(pantry->loads, 2);
    EXPECT_EQ(pantry->other->Identifier(), "pantry#inner");
}

TEST_F(AssetFileTest, WhatOthersHaveWrittenMeanwhileStays) {
    Write(R"({"type": "Pantry", "door": 8, "rows": ["..", "*1"], "shelves": [{"width": 5}, {"wood": "elm"}]})");
    EXPECT_TRUE(Edit([](Pantry &copy) { copy.shelves[0].width = 9; }).hasWritten);
    EXPECT_EQ(Text(), Printed(R"({"type": "Pantry", "door": 8, "rows": ["..", "*1"],
                                  "shelves": [{"width": 9}, {"wood": "elm"}]})"));
    EXPECT_EQ(pantry->door, 8);

    Write(R"({"type": "Pantry", "door": 2})");
    const auto openWider = [](Pantry &copy) { copy.door = 5; };
    const AssetFile::Outcome asked = Edit(openWider);
    EXPECT_FALSE(asked.IsSaved());
    ASSERT_EQ(asked.conflicts.size(), 1);
    EXPECT_EQ(asked.conflicts[0].place, "door");
    EXPECT_EQ(asked.conflicts[0].found, Value(2));
    EXPECT_TRUE(Edit(openWider, ConflictWinner::Found).IsSaved());
    EXPECT_EQ(Text(), Printed(R"({"type": "Pantry", "door": 2})"));
}

TEST_F(AssetFileTest, ListsThatTwoHaveChangedLoseNothingUnasked) {
    const std::string_view others[]{R"(["..", "*2"])", R"(["..", "*1", "new"])"};
    for (const std::string_view rows : others) {
        const std::string text = R"({"type": "Pantry", "rows": )" + std::string(rows) + "}";
        for (const ConflictWinner winner : {ConflictWinner::Wanted, ConflictWinner::Found}) {
            Write(R"({"type": "Pantry", "rows": ["..", "*1"]})");
            loader.Unload("pantry");
            pantry = loader.Load<Pantry>("pantry");
            saved.emplace(loader, "pantry");
            Write(text);
            const auto prolong = [](Pantry &copy) { copy.rows = {"mine", "..", "*3"}; };
            const AssetFile::Outcome asked = Edit(prolong);
            ASSERT_EQ(asked.conflicts.size(), 1);
            EXPECT_EQ(asked.conflicts[0].place, "rows");
            EXPECT_TRUE(Edit(prolong, winner).IsSaved());
            EXPECT_EQ(Text(), winner == ConflictWinner::Found
                                  ? Printed(text)
                                  : Printed(R"({"type": "Pantry", "rows": ["mine", "..", "*3"]})"));
        }
    }
}

TEST_F(AssetFileTest, APartThatSomebodyElseHasTakenAwayComesBackWholeOrNotAtAll) {
    const std::string_view others[]{
        R"({"type": "Pantry"})", R"({"type": "Pantry", "other": "#attic", "#attic": {"type": "Pantry", "door": 4}})",
        R"({"type": "Pantry", "#attic": {"type": "Pantry", "other": "#loft"}, "#loft": {"type": "Pantry"}})"};
    for (const std::string_view theirs : others) {
        for (const ConflictWinner winner : {ConflictWinner::Wanted, ConflictWinner::Found}) {
            Write(R"({"type": "Pantry", "other": "#inner", "#inner": {"type": "Pantry", "door": 2, "rows": ["a"]}})");
            loader.Unload("pantry");
            pantry = loader.Load<Pantry>("pantry");
            saved.emplace(loader, "pantry");
            Write(theirs);
            const Owned<Pantry> inner = CopyOf(*pantry->other);
            inner->door = 5;
            const auto change = [&](Pantry &copy, std::vector<AssetLoader::Part> &parts) {
                parts.front().asset = copy.other = inner.get();
            };
            EXPECT_EQ(Edit(change).conflicts.size(), 1);
            EXPECT_EQ(Edit(change, winner).problem, "");
            EXPECT_EQ(Text(), Printed(winner == ConflictWinner::Found
                                          ? theirs
                                          : R"({"type": "Pantry", "other": "#inner", "#inner": )"
                                            R"({"type": "EditorTests.Pantry", "door": 5, "rows": ["a"]}})"));
        }
    }
}

TEST_F(AssetFileTest, WithoutABoardPartsGoTogetherLikeOtherFields) {
    const std::string_view inner = R"("#inner": {"type": "Pantry", "door": 4}})";
    WriteFile(folder / "cellar.json", R"({"type": "Pantry"})");
    for (const ConflictWinner winner : {ConflictWinner::Wanted, ConflictWinner::Found}) {
        Write(R"({"type": "Pantry", "rows": ["#1", "#2"], "#inner": {"type": "Pantry"}})");
        loader.Unload("pantry");
        pantry = loader.Load<Pantry>("pantry");
        saved.emplace(loader, "pantry");
        // A text may begin like the name of a part.
        Write(R"({"type": "Pantry", "rows": ["#1", "#3"], )" + std::string(inner));
        EXPECT_TRUE(Edit([](Pantry &copy) { copy.rows[0] = "#4"; }).IsSaved());
        EXPECT_EQ(Text(), Printed(R"({"type": "Pantry", "rows": ["#4", "#3"], )" + std::string(inner)));

        // Only one names a part there.
        Write(R"({"type": "Pantry", "other": "cellar", )" + std::string(inner));
        const auto change = [&](Pantry &copy) { copy.other = loader.Load<Pantry>("pantry#inner"); };
        const AssetFile::Outcome asked = Edit(change);
        ASSERT_EQ(asked.conflicts.size(), 1);
        EXPECT_EQ(asked.conflicts[0].place, "other");
        EXPECT_EQ(Edit(change, winner).problem, "");
        EXPECT_EQ(Text(), Printed((winner == ConflictWinner::Found ? R"({"type": "Pantry", "other": "cellar", )"
                                                                   : R"({"type": "Pantry", "other": "#inner", )") +
                                  std::string(inner)));
    }
}

TEST_F(AssetFileTest, WhatIsGatheredIsChangedInItsOwnFiles) {
    WriteFile(folder / "shop/lists/shelves.json",
              ToContentText(Json::Parse(R"({"type": "ListPart", "entries": [{"width": 1}, {"width": 2}]})")));
    Write(R"({"type": "Pantry", "shelves": [{"width": 5}, {"gather": "lists/shelves"}, {"width": 6}]})");
    loader.Unload("pantry");
    pantry = loader.Load<Pantry>("pantry");
    saved.emplace(loader, "pantry");
    ASSERT_EQ(pantry->shelves.size(), 4);

    EXPECT_TRUE(Edit([](Pantry &copy) { copy.shelves.front().width = 7; }).hasWritten);
    EXPECT_TRUE(Edit([](Pantry &copy) { copy.shelves.push_back({8}); }).hasWritten);
    const std::string expected = Printed(
        R"({"type": "Pantry", "shelves": [{"width": 7}, {"gather": "lists/shelves"}, {"width": 6}, {"width": 8}]})");
    EXPECT_EQ(Text(), expected);
    EXPECT_TRUE(Edit([](Pantry &copy) { copy.shelves[2].width = 3; }).hasWritten);
    EXPECT_EQ(pantry->shelves[2].width, 3);
    const auto shelves = [&] { return ReadFile(folder / "shop/lists/shelves.json"); };
    const std::string changed = Printed(R"({"type": "ListPart", "entries": [{"width": 1}, {"width": 3}]})");
    EXPECT_EQ(shelves(), changed);
    // Nobody says in which file a new one would lie.
    EXPECT_NE(Edit([](Pantry &copy) {
                  copy.shelves[1].width = 4;
                  copy.shelves.insert(copy.shelves.begin() + 2, Shelf());
              }).problem,
              "");
    EXPECT_EQ(shelves(), changed);
    EXPECT_EQ(Text(), expected);
}

TEST_F(AssetFileTest, PartsComeAndGo) {
    const Owned<Pantry> attic = CreateAsset<Pantry>();
    attic->door = 7;
    EXPECT_TRUE(Edit([&](Pantry &copy, std::vector<AssetLoader::Part> &parts) {
                    parts.front() = {"#attic", attic.get()};
                    copy.other = attic.get();
                }).hasWritten);
    EXPECT_EQ(pantry->other->Identifier(), "pantry#attic");
    EXPECT_EQ(pantry->other->door, 7);
    EXPECT_NE(pantry->other.Get(), attic.get());
    EXPECT_EQ(loader.PartsOf("pantry").size(), 2);
}

// Such as a level whose colours aren't on this branch.
TEST_F(AssetFileTest, AFileThatNamesWhatIsGoneCanStillBeSaved) {
    Write(R"({"type": "Pantry", "door": 3, "other": "gone/pantry", "#inner": {"type": "Pantry"}})");
    EXPECT_TRUE(Edit([](Pantry &copy) { copy.door = 5; }).hasWritten);
    EXPECT_EQ(Text(),
              Printed(R"({"type": "Pantry", "door": 5, "other": "gone/pantry", "#inner": {"type": "Pantry"}})"));
    EXPECT_TRUE(Edit([](Pantry &copy, std::vector<AssetLoader::Part> &parts) {
                    copy.other = dynamic_cast<Pantry *>(parts.front().asset.Get());
                }).hasWritten);
    EXPECT_THAT(Text(), testing::HasSubstr("\"other\": \"#inner\""));
}

TEST_F(AssetFileTest, ASaveThatFailsChangesNothingAndSaysWhy) {
    const auto openWider = [](Pantry &copy) { copy.door = 5; };
    const std::string whole = Text();
    {
        const FullDisk disk(4);
        EXPECT_THAT(Edit(openWider).problem, testing::HasSubstr("pantry"));
    }
    EXPECT_EQ(Text(), whole);
    Write(R"({"type": "Pantry", "doors": 2})");
    const std::string broken = Text();
    EXPECT_THAT(Edit(openWider).problem, testing::HasSubstr("doors"));
    EXPECT_EQ(Text(), broken);
    EXPECT_EQ(pantry->door, 3);
    // Where somebody has taken the file away, it is written anew.
    std::filesystem::remove(folder / "pantry.json");
    EXPECT_TRUE(Edit(openWider).hasWritten);
    EXPECT_EQ(pantry->door, 5);
    EXPECT_EQ(Text(), Replace(whole, "\"door\": 3", "\"door\": 5"));
}

}
