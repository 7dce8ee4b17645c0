/*
 * Checks how an edited asset goes back to its JSON files while somebody else may have changed
 * them. Load reads the asset and keeps its state in saved; Edit changes a copy, hands the content
 * to Save and, if that wrote anything, takes the new state as the base for the next edit. The
 * tests then compare the files, the live asset and the texts that lost in a conflict. A conflict
 * leaves the files as they are until the caller names the version that stays.
 */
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

// Fields at their default are left out of the file, so Shelf{6} appears as a width alone and an
// untouched one as {}.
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
    // Counts the loads of this object. It isn't in Describe, so it stays out of the files.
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
        Load();
    }
    ~AssetFileTest() override { std::filesystem::remove_all(folder); }

    // Unloads first, so that the file is read again instead of the asset already held.
    void Load() {
        loader.Unload("pantry");
        pantry = loader.Load<Pantry>("pantry");
        saved.emplace(loader, "pantry", loader.PartsOf("pantry"));
    }
    // Prints the text in the same format as a save, so that tests can compare whole files.
    void Write(std::string_view text) { WriteFile(folder / "pantry.json", ToContentText(Json::Parse(text))); }
    std::string Text() const { return ReadFile(folder / "pantry.json"); }
    static std::string Printed(std::string_view text) { return ToContentText(Json::Parse(text)); }
    // The whole content, with the defaults that the text leaves out.
    std::string ContentOf(const std::string &text) {
        return ToContentText(loader.Write("pantry", AssetFile::Read(loader, "pantry", text)->Parts()));
    }

    // Edits a copy, as an inspector does. The live asset stays as it is until the save.
    template <typename F>
    AssetFile::Outcome Edit(const F &change, std::optional<AssetFile::Version> staying = std::nullopt) {
        std::vector<AssetLoader::Part> parts = loader.PartsOf("pantry");
        const Owned<Pantry> copy = CopyOf(*pantry);
        // The main asset is the last part, after the inner ones, so the copy takes its place
        // there.
        parts.back().asset = copy.get();
        if constexpr (std::is_invocable_v<F, Pantry &>)
            change(*copy);
        else
            change(*copy, parts);
        const AssetFile::Outcome outcome =
            saved->Save(saved->ContentOf(parts), staying, [this](const AssetFile::Texts &texts) { lost = texts; });
        // The save has changed the live asset, so the base is taken from it anew.
        if (outcome.hasWritten)
            saved.emplace(loader, "pantry", loader.PartsOf("pantry"));
        return outcome;
    }
    const std::filesystem::path folder = testing::TempDir() + "EditedContent";
    AssetLoader loader{folder};
    Ref<Pantry> pantry;
    std::optional<AssetFile> saved;
    // The files of the version that gave way, by their path within folder.
    AssetFile::Texts lost;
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
                    // 1 is the default, so door disappears from the file.
                    copy.door = 1;
                }).hasWritten);
    EXPECT_EQ(Text(), Printed(R"({"type": "Pantry", "rows": ["..", "**"],
        "shelves": [{"width": 5}, {"width": 6}, {"wood": "ash"}], "other": "#inner", "named": {"top": {}},
        "#inner": {"type": "Pantry"}})"));
    EXPECT_EQ(pantry->shelves[1].width, 6) << "the live one has it too";
    // One load comes from the constructor and one from the save, which updates the live object
    // instead of replacing it.
    EXPECT_EQ(pantry->loads, 2);
    EXPECT_EQ(pantry->other->Identifier(), "pantry#inner");
}

TEST_F(AssetFileTest, WhereSomebodyElseHasChangedTheFileOneVersionStaysWhole) {
    const std::string before = Text();
    const auto openWider = [](Pantry &copy) { copy.door = 5; };
    const std::string mine = Replace(before, "\"door\": 3", "\"door\": 5");
    // Neither of these versions touches door, and still the save is contested: versions aren't
    // merged, one stays as a whole. The second even swaps the inner part for one that refers to
    // itself.
    for (
        const std::string_view others :
        {R"({"type": "Pantry", "door": 3, "rows": ["..", "*2", "new"], "other": "#inner", "#inner": {"type": "Pantry"}})",
         R"({"type": "Pantry", "door": 3, "other": "#attic", "#attic": {"type": "Pantry", "other": "#attic"}})"}) {
        const std::string theirs = Printed(others);
        for (const AssetFile::Version staying : {AssetFile::Version::Theirs, AssetFile::Version::Mine}) {
            WriteFile(folder / "pantry.json", theirs);
            // Without a chosen version nothing is written; the same edit is then repeated with a
            // choice.
            const AssetFile::Outcome asked = Edit(openWider);
            EXPECT_TRUE(asked.isContested);
            EXPECT_FALSE(asked.IsSaved());
            EXPECT_EQ(Text(), theirs);

            const bool isMine = staying == AssetFile::Version::Mine;
            EXPECT_EQ(Edit(openWider, staying).problem, "");
            EXPECT_EQ(ContentOf(Text()), ContentOf(isMine ? mine : theirs));
            EXPECT_EQ(ContentOf(lost.at("pantry.json")), ContentOf(isMine ? theirs : mine));
        }
        WriteFile(folder / "pantry.json", before);
        Load();
    }
    // The same content in another format.
    WriteFile(folder / "pantry.json", Json::Stringify(Json::Parse(before)));
    // Only a change of content makes a conflict, so a different layout doesn't matter, and the
    // save restores the usual format.
    EXPECT_TRUE(Edit(openWider).hasWritten);
    EXPECT_EQ(Text(), mine);
    // Somebody else has already added the same row to the file.
    const std::string longer = Replace(mine, "\"*1\"", "\"*1\", \"new\"");
    WriteFile(folder / "pantry.json", longer);
    // Both sides want the same result, so there is no conflict and the row isn't added twice.
    EXPECT_EQ(Edit([](Pantry &copy) { copy.rows.push_back("new"); }).problem, "");
    EXPECT_EQ(Text(), longer);
}

TEST_F(AssetFileTest, WhatIsGatheredIsChangedInItsOwnFiles) {
    WriteFile(folder / "shop/lists/shelves.json",
              ToContentText(Json::Parse(R"({"type": "ListPart", "entries": [{"width": 1}, {"width": 2}]})")));
    Write(R"({"type": "Pantry", "shelves": [{"width": 5}, {"gather": "lists/shelves"}, {"width": 6}]})");
    Load();
    // The gather entry stands for the two entries of its list, which gives the widths 5, 1, 2, 6.
    // Indices 1 and 2 therefore belong to shelves.json, 0 and 3 to pantry.json.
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
    // Somebody else changes shelves.json, but the edit below only changes pantry.json, so there is no conflict.
    const std::string more = Replace(changed, "{ \"width\": 3 }", "{ \"width\": 3 }, { \"width\": 9 }");
    WriteFile(folder / "shop/lists/shelves.json", more);
    EXPECT_TRUE(Edit([](Pantry &copy) { copy.shelves.front().width = copy.shelves.back().width = 2; }).hasWritten);
    // The save also brings the shelf added by somebody else into the live asset: 2, 1, 3, 9, 6, 2.
    // Before it there were five.
    EXPECT_EQ(pantry->shelves.size(), 6);
    const std::string both = Replace(Replace(expected, "7", "2"), "8", "2");
    EXPECT_EQ(Text(), both);
    // Now somebody else has changed the same entry of shelves.json, so the save is contested.
    for (const AssetFile::Version staying : {AssetFile::Version::Theirs, AssetFile::Version::Mine}) {
        const std::string theirs = Replace(more, "\"width\": 3", "\"width\": 6");
        WriteFile(folder / "shop/lists/shelves.json", theirs);
        const auto change = [](Pantry &copy) { copy.shelves[2].width = 5; };
        EXPECT_TRUE(Edit(change).isContested);
        EXPECT_EQ(Edit(change, staying).problem, "");
        const std::string mine = Replace(more, "\"width\": 3", "\"width\": 5");
        EXPECT_EQ(shelves(), staying == AssetFile::Version::Mine ? mine : theirs);
        EXPECT_EQ(lost.at("shop/lists/shelves.json"), staying == AssetFile::Version::Mine ? theirs : mine);
    }
    WriteFile(folder / "shop/lists/shelves.json", more);
    // The save fails, as it isn't clear to which file the inserted shelf belongs.
    EXPECT_NE(Edit([](Pantry &copy) {
                  copy.shelves[1].width = 4;
                  copy.shelves.insert(copy.shelves.begin() + 2, Shelf());
              }).problem,
              "");
    EXPECT_EQ(shelves(), more);
    EXPECT_EQ(Text(), both);
}

TEST_F(AssetFileTest, PartsComeAndGo) {
    const Owned<Pantry> attic = CreateAsset<Pantry>();
    attic->door = 7;
    EXPECT_TRUE(Edit([&](Pantry &copy, std::vector<AssetLoader::Part> &parts) {
                    // Takes the place of #inner, the first part, which thereby leaves the file.
                    parts.front() = {"#attic", attic.get()};
                    copy.other = attic.get();
                }).hasWritten);
    EXPECT_EQ(pantry->other->Identifier(), "pantry#attic");
    EXPECT_EQ(pantry->other->door, 7);
    // The save gives the live asset a part of its own; the one made here stays with the test.
    EXPECT_NE(pantry->other.Get(), attic.get());
    EXPECT_EQ(loader.PartsOf("pantry").size(), 2);
}

// References to missing assets survive a save. For instance, a level may name colours that aren't on this branch.
TEST_F(AssetFileTest, AFileThatNamesWhatIsGoneCanStillBeSaved) {
    Write(R"({"type": "Pantry", "door": 3, "other": "gone/pantry", "#inner": {"type": "Pantry"}})");
    // Edits a draft directly, without the live asset. There is no asset for gone/pantry, so the
    // name itself has to be kept for the save.
    const std::unique_ptr<AssetLoader::Draft> copies = AssetFile::Read(loader, "pantry", Text());
    saved.emplace(loader, "pantry", copies->Parts());
    auto &copy = dynamic_cast<Pantry &>(*copies->Parts().back().asset);
    copy.door = 5;
    EXPECT_TRUE(saved->Save(saved->ContentOf(copies->Parts())).hasWritten);
    EXPECT_EQ(Text(),
              Printed(R"({"type": "Pantry", "door": 5, "other": "gone/pantry", "#inner": {"type": "Pantry"}})"));
    // Once other points to a real part, the kept name has to give way. saved wasn't rebuilt after
    // the first save, so it must have taken over what that one wrote.
    copy.other = dynamic_cast<Pantry *>(copies->Parts().front().asset.Get());
    EXPECT_TRUE(saved->Save(saved->ContentOf(copies->Parts())).hasWritten);
    EXPECT_THAT(Text(), testing::HasSubstr("\"other\": \"#inner\""));
}

TEST_F(AssetFileTest, ASaveThatFailsChangesNothingAndSaysWhy) {
    const auto openWider = [](Pantry &copy) { copy.door = 5; };
    const std::string whole = Text();
    {
        // Only this block has a full disk; leaving it lets later saves write again.
        const FullDisk disk(4);
        EXPECT_THAT(Edit(openWider).problem, testing::HasSubstr("pantry"));
    }
    EXPECT_EQ(Text(), whole);
    // Pantry has no field called doors, so the save is refused with a problem that names it, and
    // neither the file nor the live asset changes.
    Write(R"({"type": "Pantry", "doors": 2})");
    const std::string broken = Text();
    EXPECT_THAT(Edit(openWider).problem, testing::HasSubstr("doors"));
    EXPECT_EQ(Text(), broken);
    EXPECT_EQ(pantry->door, 3);
    // A file that somebody has deleted is only written again if that is wanted.
    std::filesystem::remove(folder / "pantry.json");
    // A missing file counts as somebody else's version, so it needs a decision like any other
    // conflict.
    EXPECT_TRUE(Edit(openWider).isContested);
    EXPECT_FALSE(exists(folder / "pantry.json"));
    EXPECT_TRUE(Edit(openWider, AssetFile::Version::Mine).hasWritten);
    EXPECT_EQ(pantry->door, 5);
    // The whole text comes back, not only the changed door.
    EXPECT_EQ(Text(), Replace(whole, "\"door\": 3", "\"door\": 5"));
}

}
