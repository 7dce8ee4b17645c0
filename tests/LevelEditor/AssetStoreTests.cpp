/*
 * Runs the level editor's asset database against a small content folder in a temp directory. Each
 * test starts from the same three JSON files, acts through the database, an edited copy of one
 * file or the file transaction, and then compares files on disk, objects in memory and returned
 * problems. Two ways of editing run side by side: live assets that tools change in place, and
 * EditedFile copies that reach the disk when they are saved. Text compares work because the
 * fixture writes its files in the same printed form as the store. Changes by other people are
 * imitated by writing straight to disk, usually followed by Refresh.
 */
#include "LevelEditor/Files/AssetStore.h"
#include "LevelEditor/Files/EditedFile.h"
#include "LevelEditor/Files/FileTransaction.h"
#include "LevelEditor/Files/PexlarAssetDatabase.h"
#include "LevelEditor/Files/PexlarAssetPostprocessor.h"
#include "LevelEditor/Files/SubAssets.h"

#include "Foundation/ContentText.h"
#include "Foundation/Describe.h"
#include "Foundation/Files.h"
#include "Foundation/Json.h"
#include "Foundation/Text.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/Drawing/Sprite.h"
#include "Hostside/Scene/ContentLoader.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace LevelEditor {

namespace {

namespace fs = std::filesystem;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using Database = PexlarAssetDatabase;

// Carries a plain value, a reference and a map, so that a test can see whether a change, a link or
// a default was saved. Fields that still have their default are left out of the file: a new drawer
// with 5 knobs is saved as type and knobs alone.
struct Drawer : DataAsset {
    int knobs = 1;
    // May lead to another file, as "desk/Left" does, or to a part of the same file, as "#key"
    // does.
    Ref<DataAsset> inside;
    std::map<std::string, int> counts;
    static void Describe(TypeDescription<Drawer> type) {
        type.Base<DataAsset>().Fields<&Drawer::knobs, &Drawer::inside, &Drawer::counts>();
    }
};
// Files may name the class by its last word, as the fixture does with "Drawer". Assets made by the
// code are saved with the full name, so both spellings occur in the expected texts.
DESCRIBED_TYPE(Drawer, "EditorTests.Drawer")

struct SecretDrawer : Drawer {
    // Adds no fields of its own. It exists to be found in searches for its base class, and to let
    // a part change its class between two readings.
    static void Describe(TypeDescription<SecretDrawer> type) { type.Base<Drawer>(); }
};
DESCRIBED_TYPE(SecretDrawer, "EditorTests.SecretDrawer")

struct AssetStoreTest : testing::Test {
    // Builds the content anew for each test. The editor's own folder lies beside the content and
    // not in it, so trash and move notes never show up in Files().
    AssetStoreTest() {
        Folders::SetRoot(root / "editor");
        // Top refers to another file and has the part "lock", to which nothing refers at first.
        Write("desk/Top", R"({"type": "Drawer", "knobs": 2, "inside": "desk/Left", "#lock": {"type": "Drawer"}})");
        Write("desk/Left", R"({"type": "SecretDrawer", "inside": "#key", "#key": {"type": "Drawer"}})");
        // This file has no type, so class searches pass it by, but references in it are still
        // found and rewritten. It holds them as map keys and as list entries. "desk/Leftover" and
        // the bare "desk" are there to catch a rename that replaces mere text.
        Write("desk-2/List", R"({"counts": {"desk/Left": 1, "desk/Leftover": 2}, "all": ["desk/Left#key", "desk"]})");
        ContentLoader::SetFolder(content);
    }
    // Removes the editor's folder along with the content, so that trash or notes of one test can't
    // reach the next.
    ~AssetStoreTest() override { fs::remove_all(root); }

    void Write(const std::string &name, std::string_view text) {
        // Parsing and printing again brings the text into the store's own layout. Without that, a
        // file that was rewritten but not changed would differ from the one written here.
        WriteFile(content / (name + ".json"), ToContentText(Json::Parse(text)));
    }
    std::string Text(const std::string &name) const { return ReadFile(content / (name + ".json")); }
    static std::string Printed(std::string_view text) { return ToContentText(Json::Parse(text)); }
    // All that lies in the content.
    std::vector<std::string> Files() const {
        std::vector<std::string> files;
        for (const fs::directory_entry &entry : fs::recursive_directory_iterator(content)) {
            // Folders are left out, so an empty folder that stays behind isn't noticed by tests
            // that compare this list.
            if (!entry.is_directory())
                files.push_back(entry.path().lexically_relative(content).string());
        }
        // The order in which a directory is iterated is unspecified, so the names are sorted
        // before they are compared.
        std::ranges::sort(files);
        return files;
    }

    // Must stay above content, which is initialized from it.
    const fs::path root = testing::TempDir() + "AssetStore";
    const fs::path content = root / "content";
};

}

TEST_F(AssetStoreTest, SearchesKnowClassesNamesAndLabels) {
    // A search for a class finds derived classes too: Left is a SecretDrawer.
    EXPECT_THAT(Database::FindAssets("t:Drawer"), ElementsAre("desk/Left", "desk/Top"));
    // Several "t:" terms are alternatives, otherwise nothing could match here. The folder that is
    // searched isn't itself among the results, and desk-2 isn't taken for a part of desk.
    EXPECT_THAT(Database::FindAssets("t:SecretDrawer t:folder", {"content/desk"}), ElementsAre("desk/Left"));
    // Folders are written with a slash at the end. "desk-2/" comes first because '-' sorts before
    // '/'.
    EXPECT_THAT(Database::FindAssets("t:folder"), ElementsAre("desk-2/", "desk/"));
    // Plain words are looked for inside the name, whatever their case, and must match in addition
    // to the class.
    EXPECT_THAT(Database::FindAssets("eF t:Drawer"), ElementsAre("desk/Left"));

    const Ref<DataAsset> top = Database::LoadMainAssetAtPath("content/desk/Top.json");
    // The '$' is an ordinary character of the label that marks its end. A search for "goals=1$"
    // therefore misses "goals=12$", while "goals=1" finds it as the beginning of that label.
    Database::SetLabels(top.Get(), {"mode=Moves$", "goals=12$"});
    EXPECT_THAT(Database::FindAssets("l:mode=moves$ t:Drawer"), ElementsAre("desk/Top"));
    EXPECT_THAT(Database::FindAssets("l:goals=1$"), IsEmpty());
    EXPECT_THAT(Database::FindAssets("l:goals=1"), ElementsAre("desk/Top"));

    std::string guid, part;
    EXPECT_TRUE(Database::TryGetGUIDAndLocalFileIdentifier(
        Database::LoadAllAssetRepresentationsAtPath("content/desk/Top.json").at(0).Get(), guid, part));
    // The identifier of an asset is its path without "content/" and ".json", and that of a part is
    // its name without the '#'.
    EXPECT_EQ(guid + " " + part, "desk/Top lock");
    EXPECT_EQ(Database::GetMainAssetTypeFromGUID("desk/"), &Database::FolderType());
    EXPECT_EQ(Database::GUIDToAssetPath(Database::AssetPathToGUID("content/desk")), "content/desk");
}

// Tries each way out of the content: "..", a symbolic link, a path with another first folder and
// an absolute path. "content//desk/Top.json" leads to a file inside, but it is refused too,
// because a path must have its one regular form.
TEST_F(AssetStoreTest, NothingOutsideOfTheContentIsReached) {
    WriteFile(root / "outside/Diary.json", R"({ "type": "Drawer" })");
    fs::create_directory_symlink(root / "outside", content / "desk/linked");
    Database::Refresh();
    for (const std::string path : {"content/../outside/Diary.json", "content/desk/linked/Diary.json",
                                   "outside/Diary.json", "/etc/passwd", "content//desk/Top.json"}) {
        EXPECT_FALSE(Database::LoadMainAssetAtPath(path)) << path;
        EXPECT_FALSE(Database::MoveAssetToTrash(path)) << path;
        EXPECT_FALSE(Database::CopyAsset("content/desk/Left.json", path)) << path;
        // MoveAsset returns the problem as text, so an empty string means success. The calls above
        // it return a bool or a reference instead.
        EXPECT_NE(Database::MoveAsset("content/desk/Left.json", path), "") << path;
    }
    EXPECT_NE(Database::MoveAsset("content/desk/Left.json", "content/desk/linked/New.json"), "");
    // Here an empty string means failure: CreateFolder returns the identifier of the new folder,
    // not a problem.
    EXPECT_EQ(Database::CreateFolder("content/desk/linked", "new"), "");
    EXPECT_FALSE(Database::MoveAssetToTrash("content"));
    // Diary.json is still the one entry, so nothing was moved out of the folder or created in it.
    EXPECT_EQ(std::distance(fs::directory_iterator(root / "outside"), {}), 1);
}

TEST_F(AssetStoreTest, ARenameLeadsAllReferencesAlong) {
    // Loaded before the rename, to show below that an object already in memory gets the new name
    // as well.
    const Ref<Drawer> top = Database::LoadAssetAtPath<Drawer>("content/desk/Top.json");
    std::vector<std::vector<std::string>> told;
    // Each call replaces what was told before, so the check below sees the last notification,
    // which is that of the rename.
    PexlarAssetPostprocessor::PostProcessAllAssetsDelegate().Add([&](const auto &paths) { told = paths; });
    // A file that differs from the asset just in its extension belongs to it and has to move
    // along.
    WriteFile(content / "desk/Left.svg", "<svg/>");
    Database::Refresh();

    EXPECT_THAT(Database::GetReferencingPaths("content/desk/Left.json"),
                ElementsAre("content/desk-2/List.json", "content/desk/Top.json"));
    EXPECT_EQ(Database::RenameAsset("content/desk/Left.json", "Right"), "");
    // The name is replaced as a map key and in front of a '#', but "desk/Leftover" stays, since a
    // name must match as a whole or up to the '#'.
    EXPECT_EQ(Text("desk-2/List"),
              Printed(R"({"counts": {"desk/Right": 1, "desk/Leftover": 2}, "all": ["desk/Right#key", "desk"]})"));
    EXPECT_EQ(top->inside->Identifier(), "desk/Right");
    // The lists are, in this order, the files whose references were rewritten, an empty one, the
    // new paths and the old paths. Old and new paths stand at the same index.
    EXPECT_THAT(told, ElementsAre(ElementsAre("content/desk-2/List.json", "content/desk/Top.json"), IsEmpty(),
                                  ElementsAre("content/desk/Right.json", "content/desk/Right.svg"),
                                  ElementsAre("content/desk/Left.json", "content/desk/Left.svg")));

    // For a folder, everything that begins with "desk/" follows, even "desk/Leftover", for which
    // there is no file. The bare "desk" is ordinary text and stays, and the folder desk-2 isn't
    // touched.
    EXPECT_EQ(Database::RenameAsset("content/desk", "shelf"), "");
    EXPECT_EQ(Text("desk-2/List"),
              Printed(R"({"counts": {"shelf/Right": 1, "shelf/Leftover": 2}, "all": ["shelf/Right#key", "desk"]})"));
    EXPECT_THAT(Files(), ElementsAre("desk-2/List.json", "shelf/Right.json", "shelf/Right.svg", "shelf/Top.json"));
}

TEST_F(AssetStoreTest, AMoveThatFailsChangesNothing) {
    // Both files refer to Left, so a rename has to rewrite them both. They are compared again
    // after the failures below.
    const std::string list = Text("desk-2/List"), top = Text("desk/Top");
    const std::vector<std::string> files = Files();
    EXPECT_THAT(Database::RenameAsset("content/desk/Left.json", "Top"), HasSubstr("is there already"));
    // A folder can't be moved into itself.
    EXPECT_NE(Database::MoveAsset("content/desk", "content/desk/inner"), "");
    // The '#' separates a file from its part in a reference, so a file name can't contain it.
    EXPECT_NE(Database::RenameAsset("content/desk/Left.json", "a#b"), "");

    // Top can't be rewritten, but List could be. If files were written one by one without a check
    // beforehand, List would already name "desk/Right" while the asset is still called Left.
    fs::permissions(content / "desk/Top.json", fs::perms::owner_read);
    EXPECT_THAT(Database::RenameAsset("content/desk/Left.json", "Right"), HasSubstr("read-only"));
    EXPECT_EQ(Text("desk-2/List"), list);
    EXPECT_EQ(Text("desk/Top"), top);
    fs::permissions(content / "desk/Top.json", fs::perms::owner_all);

    // A damaged file may refer to the asset too, so nothing is renamed.
    WriteFile(content / "desk/Top.json", R"({"inside": "desk/Left")");
    EXPECT_THAT(Database::RenameAsset("content/desk/Left.json", "Right"),
                HasSubstr("content/desk/Top.json is damaged"));
    // Puts the right text back, so that the last check also shows that no temporary file was left
    // behind by the failed attempts.
    WriteFile(content / "desk/Top.json", top);
    EXPECT_EQ(Text("desk-2/List"), list);
    EXPECT_EQ(Files(), files);
}

// The program is killed at each step of a move, and started again.
TEST_F(AssetStoreTest, TheNextStartFinishesAMoveThatWasCutOff) {
    const fs::path notes = root / "editor/moves";
    // Imitates what a move leaves on disk before its first step: new texts in hidden files beside
    // the old ones, and a note of what is to be done. In a write, "file" is the place after the
    // moves and "before" the place ahead of them, as the folder may or may not have been moved
    // yet.
    const auto note = [&](bool isReady) {
        WriteFile(content / "desk/.Top.json.new", "new");
        WriteFile(content / "desk-2/.List.json.new", "new list");
        WriteFile(notes / "1.json",
                  Json::Stringify(Dictionary{
                      {"isReady", isReady},
                      {"moves",
                       List{Dictionary{{"from", (content / "desk").native()}, {"to", (content / "shelf").native()}}}},
                      {"writes", List{Dictionary{{"file", (content / "shelf/Top.json").native()},
                                                 {"before", (content / "desk/Top.json").native()}},
                                      Dictionary{{"file", (content / "desk-2/List.json").native()},
                                                 {"before", (content / "desk-2/List.json").native()}}}}}));
    };
    const std::vector<std::string> files = Files();
    // A note that isn't ready means that the preparation was cut off. The move is then dropped and
    // the hidden files are removed, so the content is as it was.
    note(false);
    FileTransaction::FinishAll(notes);
    EXPECT_EQ(Files(), files);

    // With 0 steps done nothing has been moved, with 1 the folder has its new name, and with 2 the
    // new Top.json is in place as well. FinishAll must reach the same end from each of these, so
    // it has to accept that a source is already gone.
    for (int stepsDone = 0; stepsDone < 3; ++stepsDone) {
        note(true);
        if (stepsDone > 0)
            fs::rename(content / "desk", content / "shelf");
        if (stepsDone > 1)
            fs::rename(content / "shelf/.Top.json.new", content / "shelf/Top.json");
        FileTransaction::FinishAll(notes);
        EXPECT_THAT(Files(), ElementsAre("desk-2/List.json", "shelf/Left.json", "shelf/Top.json"));
        EXPECT_EQ(Text("shelf/Top") + " " + Text("desk-2/List"), "new new list");
        // The note has to go once the move is finished, or the next start would carry it out
        // again.
        EXPECT_TRUE(fs::is_empty(notes));
        // Brings the folder back to its old name, because note() writes into desk in the next
        // round.
        fs::rename(content / "shelf", content / "desk");
    }
}

TEST_F(AssetStoreTest, NewCopiedAndDeletedFiles) {
    const Owned<Drawer> drawer = CreateAsset<Drawer>();
    drawer->knobs = 5;
    EXPECT_EQ(Database::CreateAsset(*drawer, "content/desk/New.json"), "");
    // The full class name is written, and the fields with default values are missing.
    EXPECT_EQ(Text("desk/New"), Printed(R"({"type": "EditorTests.Drawer", "knobs": 5})"));
    EXPECT_EQ(Database::LoadAssetAtPath<Drawer>("content/desk/New.json")->knobs, 5);
    EXPECT_THAT(Database::CreateAsset(*drawer, "content/desk/New.json"), HasSubstr("is there already"));

    // The number starts at 2, since the file without a number counts as the first.
    EXPECT_EQ(Database::GenerateUniqueAssetPath("content/desk/New.json"), "content/desk/New-2.json");
    // A folder may have the same name as the one that it is in.
    EXPECT_EQ(Database::CreateFolder("content/desk", "desk"), "desk/desk/");
    EXPECT_TRUE(Database::CopyAsset("content/desk/Top.json", "content/desk/desk/Top.json"));
    EXPECT_TRUE(Database::CopyAsset("content/desk/desk", "content/desk/copy"));
    // A copy keeps its references as they are: Top in the new folder still refers to "desk/Left".
    EXPECT_EQ(Text("desk/copy/Top"), Text("desk/Top"));

    EXPECT_TRUE(Database::MoveAssetToTrash("content/desk/desk"));
    EXPECT_TRUE(Database::MoveAssetToTrash("content/desk/New.json"));
    // The folder desk/desk went to the trash with its content, while the copy made of it before is
    // independent and stays.
    EXPECT_THAT(Files(), ElementsAre("desk-2/List.json", "desk/Left.json", "desk/Top.json", "desk/copy/Top.json"));
    EXPECT_FALSE(Database::LoadMainAssetAtPath("content/desk/New.json"));
    size_t kept = 0;
    // Looks through subfolders, as the trash keeps the folders of what was deleted. Two files are
    // expected: the Top of desk/desk and New.json.
    for (const fs::directory_entry &entry : fs::recursive_directory_iterator(root / "editor/trash"))
        kept += entry.is_regular_file();
    EXPECT_EQ(kept, 2);
}

TEST_F(AssetStoreTest, WhoeverGivesWayFindsHisVersionInTheTrash) {
    const std::string theirs = Printed(R"({"type": "Drawer", "knobs": 3, "counts": {"theirs": 1}})"),
                      mine = Printed(R"({"type": "Drawer", "knobs": 5})");
    // Both versions start from 2 knobs. Theirs has 3 and mine 5, so each text shows who has won.
    for (const AssetFile::Version staying : {AssetFile::Version::Theirs, AssetFile::Version::Mine}) {
        Write("desk/Top", R"({"type": "Drawer", "knobs": 2})");
        Database::Refresh();
        EditedFile file("content/desk/Top.json");
        dynamic_cast<Drawer &>(*file.Main()).knobs = 5;
        // There is no Refresh after this write, so Save itself has to notice that the file isn't
        // the one that the copy was made from.
        Write("desk/Top", theirs);
        // Without a chosen version a contested save decides nothing. The call below answers the
        // question that this one raises.
        EXPECT_TRUE(file.Save().isContested);
        EXPECT_TRUE(file.Save(staying).IsSaved());
        const bool isMineLost = staying == AssetFile::Version::Theirs;
        EXPECT_EQ(Text("desk/Top"), isMineLost ? theirs : mine);
        // The trash keeps the path below the content, and the version that lost is found there,
        // whichever it was.
        EXPECT_EQ(ReadFile(AssetStore::Current().LastTrash() / "desk/Top.json"), isMineLost ? mine : theirs);
    }
    // Version::Theirs drops the user's change even if the others have undone their own meanwhile.
    {
        EditedFile file("content/desk/Top.json");
        dynamic_cast<Drawer &>(*file.Main()).knobs = 7;
        EXPECT_TRUE(file.Save(AssetFile::Version::Theirs).IsSaved());
        // The last round of the loop has left mine, with 5 knobs, on disk. Nobody has changed it
        // since, so it stays, and the 7 knobs are found in the trash.
        EXPECT_EQ(Text("desk/Top"), mine);
        EXPECT_THAT(ReadFile(AssetStore::Current().LastTrash() / "desk/Top.json"), HasSubstr("7"));
    }
    // If the trash can't take the version that would be overwritten, the save fails.
    EditedFile file("content/desk/Top.json");
    dynamic_cast<Drawer &>(*file.Main()).knobs = 6;
    Write("desk/Top", theirs);
    // A plain file in place of the trash folder makes it impossible to put anything there.
    fs::remove_all(root / "editor/trash");
    WriteFile(root / "editor/trash", "in the way");
    EXPECT_NE(file.Save(AssetFile::Version::Mine).problem, "");
    EXPECT_EQ(Text("desk/Top"), theirs);
}

TEST_F(AssetStoreTest, WhatOthersHaveAddedStaysWhereItIsInUse) {
    // The closing brace is missing on purpose, so that the added parts can be appended before it.
    const std::string mine = R"({"type": "SecretDrawer", "knobs": 5, "inside": "#key", "#key": {"type": "Drawer"})";
    // The ring refers to the lock. The lock is thus needed if the ring is, but the ring alone
    // doesn't make it needed.
    const std::string added = R"(, "#ring": {"type": "Drawer", "inside": "#lock"}, "#lock": {"type": "Drawer"})";
    for (const bool isInUse : {false, true}) {
        Write("desk/Left", R"({"type": "SecretDrawer", "inside": "#key", "#key": {"type": "Drawer"}})");
        Database::Refresh();
        EditedFile file("content/desk/Left.json");
        dynamic_cast<Drawer &>(*file.Main()).knobs = 5;
        Write("desk/Left", R"({"type": "SecretDrawer", "knobs": 3)" + added + "}");
        // This reference decides the outcome. With it, the ring stays and takes the lock along;
        // without it, both are dropped with the rest of their version.
        Write("desk-2/List", isInUse ? R"({"all": ["desk/Left#ring"]})" : R"({"all": []})");
        Database::Refresh();
        EXPECT_EQ(file.Save(AssetFile::Version::Mine).problem, "");
        // Compares parsed values, because the order in which kept parts are written doesn't matter
        // here.
        EXPECT_EQ(Json::Parse(Text("desk/Left")), Json::Parse(mine + (isInUse ? added : "") + "}"));
    }
    // A part is kept if an unsaved edit of another file refers to it. But what this part itself refers to may be
    // removed.
    EditedFile file("content/desk/Left.json"), other("content/desk/Top.json");
    file.Remove(*file.Find("key"));
    Write("desk/Left", R"({"type": "SecretDrawer", "inside": "#key", "#key": {"type": "Drawer"},
                           "#box": {"type": "Drawer", "knobs": 4, "inside": "#key"}})");
    Write("desk-2/List", R"({"all": ["desk/Left#key"]})");
    Database::Refresh();
    // This change is in memory alone. No file on disk refers to the box, so the save below has to
    // ask the other open copies as well.
    dynamic_cast<Drawer &>(*other.Main()).inside = ContentLoader::Current().Load("desk/Left#box");
    // The box isn't mentioned, as it is kept anyway. The key is, because saving mine would remove
    // a part that List still uses.
    EXPECT_EQ(file.Save().needs, "\nOnly theirs has key, which is used by content/desk-2/List.json.");
    EXPECT_EQ(file.Save(AssetFile::Version::Mine).problem, "");
    // The key must not appear even as a reference, so the box's own "inside" has been cleared as
    // well.
    EXPECT_THAT(Text("desk/Left"), AllOf(HasSubstr("#box"), Not(HasSubstr("#key"))));
    EXPECT_EQ(other.Save().problem, "");
    EXPECT_THAT(Text("desk/Top"), HasSubstr("desk/Left#box"));
}

TEST_F(AssetStoreTest, AssetsThatToolsChangeInPlaceAreSavedTogether) {
    const Ref<Drawer> top = Database::LoadAssetAtPath<Drawer>("content/desk/Top.json");
    top->knobs = 7;
    // A field that is set directly tells nobody, so the tool has to mark the asset for SaveAssets
    // to write it.
    Database::SetAssetDirty(top.Get());
    EXPECT_TRUE(Database::IsAssetDirty(top.Get()));
    Database::RemoveObjectFromAsset(Database::LoadAllAssetRepresentationsAtPath("content/desk/Top.json").at(0).Get());
    const Owned<Drawer> hook = CreateAsset<Drawer>("hook");
    // The part gets the name that the object already has, here "hook".
    EXPECT_EQ(Database::AddObjectToAsset(*hook, *Database::LoadMainAssetAtPath("content/desk/Left.json")), "");
    // Returns one text for each problem, so an empty list means that both files were written.
    EXPECT_THAT(Database::SaveAssets(), IsEmpty());
    EXPECT_FALSE(Database::IsAssetDirty(top.Get()));
    EXPECT_EQ(Text("desk/Top"), Printed(R"({"type": "Drawer", "knobs": 7, "inside": "desk/Left"})"));
    EXPECT_EQ(Text("desk/Left"), Printed(R"({"type": "SecretDrawer", "inside": "#key", "#key": {"type": "Drawer"},
                                             "#hook": {"type": "EditorTests.Drawer"}})"));
    EXPECT_EQ(
        Database::RenameObject(*Database::LoadAssetAtPath<SecretDrawer>("content/desk/Left.json")->inside, "clef"), "");
    // No SaveAssets is needed here: renaming a live part writes its file and those that refer to
    // it at once.
    EXPECT_EQ(Text("desk/Left"), Printed(R"({"type": "SecretDrawer", "inside": "#clef", "#clef": {"type": "Drawer"},
                                             "#hook": {"type": "EditorTests.Drawer"}})"));
    EXPECT_THAT(Text("desk-2/List"), HasSubstr("desk/Left#clef"));

    // References to a removed part are cleared.
    const Ref<SecretDrawer> left = Database::LoadAssetAtPath<SecretDrawer>("content/desk/Left.json");
    // With true as the second argument the removal is on disk right after the call, again without
    // SaveAssets.
    EXPECT_EQ(Database::RemoveObjectFromAsset(left->inside.Get(), true), "");
    EXPECT_FALSE(left->inside);
    EXPECT_EQ(Text("desk/Left").find("clef"), std::string::npos);
}

TEST_F(AssetStoreTest, WhatAToolHasChangedInPlaceGivesWayToOthersAndHoldsNothingUp) {
    const Ref<Drawer> top = Database::LoadAssetAtPath<Drawer>("content/desk/Top.json");
    top->knobs = 7;
    Database::SetAssetDirty(top.Get());
    Write("desk/Top", R"({"type": "Drawer", "knobs": 5})");
    // The file was changed after the asset had been loaded, so it isn't overwritten, and the
    // problem names it.
    EXPECT_THAT(Database::SaveAssets(), ElementsAre(HasSubstr("desk/Top")));
    EXPECT_EQ(Database::RenameAsset("content/desk/Left.json", "Right"), "");
    // The object stays the same but now has the values from disk. The unsaved change didn't block
    // the rename of another file, and it isn't lost either, as it lies in the trash.
    EXPECT_EQ(top->knobs, 5);
    EXPECT_THAT(ReadFile(AssetStore::Current().LastTrash() / "desk/Top.json"), HasSubstr("\"knobs\": 7"));
}

TEST_F(AssetStoreTest, PartsOfACopyGetNewNamesAtTheSave) {
    EditedFile file("content/desk/Left.json");
    const Ref<DataAsset> key = file.Find("key");
    // The main object belongs to the copy, so the part is added to the copy and not to the live
    // asset.
    EXPECT_EQ(Database::AddObjectToAsset(*CreateAsset<Drawer>("hook"), *file.Main()), "");
    // Refused, as the part added just before already has that name, though it isn't saved yet.
    EXPECT_NE(Database::RenameObject(*key, "hook"), "");
    EXPECT_EQ(Database::RenameObject(*key, "clef"), "");
    dynamic_cast<Drawer &>(*key).knobs = 3;
    const std::string before = Text("desk/Left");
    PexlarUtils::ReferencingAssets references;
    PexlarUtils::CacheReferencingAssets(file.Main().Get(), references);
    // Maps a part to the objects that refer to it. Both helpers work on the copy, so they see its
    // unsaved names.
    EXPECT_THAT(references, ElementsAre(testing::Pair(key.Get(), ElementsAre(file.Main()))));
    EXPECT_THAT(PexlarUtils::GetSubAssetNameSet<Drawer>(key.Get()), ElementsAre("clef", "hook"));
    // Nothing has been written until now, neither by the renames nor by the queries.
    EXPECT_EQ(Text("desk/Left"), before);

    EXPECT_EQ(file.Save().problem, "");
    EXPECT_EQ(Text("desk/Left"), Printed(R"({"type": "SecretDrawer", "inside": "#clef", "#clef":
                                             {"type": "Drawer", "knobs": 3}, "#hook": {"type": "EditorTests.Drawer"}})"));
    // References in other files follow when the copy is saved, not when its part is renamed.
    EXPECT_THAT(Text("desk-2/List"), HasSubstr("desk/Left#clef"));
}

TEST_F(AssetStoreTest, ANameThatAPartHasGivenUpIsFreeAtOnce) {
    Write("desk/Left",
          R"({"type": "SecretDrawer", "#a": {"type": "Drawer", "knobs": 2}, "#b": {"type": "Drawer", "knobs": 3},
                           "#c": {"type": "Drawer", "knobs": 4}, "#d": {"type": "Drawer", "knobs": 5}})");
    Write("desk-2/List", R"({"all": ["desk/Left#a", "desk/Left#b", "desk/Left#c", "desk/Left#d"]})");
    Database::Refresh();
    EditedFile file("content/desk/Left.json");
    // Parts a and b swap their names, and d takes that of the removed c.
    const Ref<DataAsset> a = file.Find("a"), b = file.Find("b"), d = file.Find("d");
    // While b still has its name, a can't take it, so the swap needs a third name. The steps below
    // depend on their order.
    EXPECT_FALSE(file.Rename(*a, "b"));
    EXPECT_TRUE(file.Rename(*a, "x") && file.Rename(*b, "a") && file.Rename(*a, "b"));
    file.Remove(*file.Find("c"));
    EXPECT_TRUE(file.Rename(*d, "c"));
    EXPECT_EQ(file.Save().problem, "");
    EXPECT_EQ(Json::Parse(Text("desk/Left")),
              Json::Parse(R"({"type": "SecretDrawer", "#b": {"type": "Drawer", "knobs": 2},
                              "#a": {"type": "Drawer", "knobs": 3}, "#c": {"type": "Drawer", "knobs": 5}})"));
    // Each reference is changed once, from the old name straight to the final one. Going rename by
    // rename would turn "a" into "b" and then back into "a". The reference to the removed c keeps
    // its text and thereby now means d, so "c" stands there twice.
    EXPECT_EQ(Text("desk-2/List"), Printed(R"({"all": ["desk/Left#b", "desk/Left#a", "desk/Left#c", "desk/Left#c"]})"));
    EXPECT_FALSE(file.HasChanges());
    // The list's reference to "a" means the removed part, so it must not follow the new part "a" when that is renamed.
    EXPECT_TRUE(file.Rename(*b, "y"));
    file.Remove(*b);
    const Ref<DataAsset> added = file.Add(CreateAsset<Drawer>(), "a");
    EXPECT_TRUE(file.Rename(*added, "e"));
    EXPECT_EQ(file.Save().problem, "");
    EXPECT_EQ(Text("desk-2/List"), Printed(R"({"all": ["desk/Left#b", "desk/Left#a", "desk/Left#c", "desk/Left#c"]})"));
    // If a file with references can't be written, the next save puts the new name into it.
    fs::permissions(content / "desk-2/List.json", fs::perms::owner_read);
    EXPECT_TRUE(file.Rename(*a, "z"));
    EXPECT_THAT(file.Save().problem, HasSubstr("read-only"));
    fs::permissions(content / "desk-2/List.json", fs::perms::owner_all);
    // The copy itself needs no further edit: the rename that couldn't be carried into the list is
    // still pending and is made up for here.
    EXPECT_EQ(file.Save().problem, "");
    EXPECT_THAT(Text("desk-2/List"), HasSubstr("desk/Left#z"));
    EXPECT_FALSE(file.HasChanges());
}

TEST_F(AssetStoreTest, ACopyIsSavedUnderTheNameThatItsPartGetsInTheProject) {
    EditedFile file("content/desk/Left.json");
    const Ref<DataAsset> key = file.Find("key");
    dynamic_cast<Drawer &>(*key).knobs = 5;
    // Renames the live part and writes the file while the copy has an unsaved change to the same
    // part.
    EXPECT_EQ(
        Database::RenameObject(*Database::LoadAssetAtPath<SecretDrawer>("content/desk/Left.json")->inside, "clef"), "");
    // The copy's object is the same as before, now under its new name. The save below isn't
    // contested, since the change on disk came from the editor itself.
    EXPECT_EQ(file.Find("clef"), key);
    EXPECT_EQ(file.Save().problem, "");
    EXPECT_EQ(Text("desk/Left"), Printed(R"({"type": "SecretDrawer", "inside": "#clef",
                                             "#clef": {"type": "Drawer", "knobs": 5}})"));
}

TEST_F(AssetStoreTest, PartsComeAndGoWithTheSave) {
    EditedFile file("content/desk/Left.json");
    auto &left = dynamic_cast<Drawer &>(*file.Main());
    const std::string before = Text("desk/Left");
    // The empty name, the name of an existing part, "..", and names with a '/' or '#' are refused,
    // and Add then returns null.
    for (const std::string_view name : {"", "key", "..", "a/b", "a#b"})
        EXPECT_FALSE(file.Add(CreateAsset<Drawer>(), name)) << name;
    const Ref<DataAsset> hook = file.Add(CreateAsset<Drawer>(), "hook");
    ASSERT_TRUE(hook);
    // References to a removed part are cleared.
    dynamic_cast<Drawer &>(*hook).inside = file.Find("key");
    file.Remove(*file.Find("key"));
    EXPECT_FALSE(left.inside);
    EXPECT_EQ(Text("desk/Left"), before);
    EXPECT_EQ(file.Save().problem, "");
    EXPECT_EQ(Text("desk/Left"), Printed(R"({"type": "SecretDrawer", "#hook": {"type": "EditorTests.Drawer"}})"));
    EXPECT_THAT(Database::FindProblems("content/desk/Left.json"), IsEmpty());
}

TEST_F(AssetStoreTest, APictureThatOthersHaveRedrawnIsShownAnew) {
    // Just the width varies, so the height of 8 can't be mistaken for a new picture.
    const auto draw = [&](const std::string &size) {
        WriteFile(content / "desk/Pen.svg", "<svg xmlns='http://www.w3.org/2000/svg' width='" + size +
                                                "' height='8'><rect width='4' height='4'/></svg>");
    };
    draw("8");
    const Ref<Sprite> pen = Database::GetCachedIcon("content/desk/Pen.svg");
    ASSERT_TRUE(pen);
    EXPECT_EQ(pen->Rect().width, 8);
    draw("16");
    Database::Refresh();
    ASSERT_TRUE(pen->Texture());
    // The sprite is not fetched again. Whoever kept the reference sees the new size once the
    // content has been refreshed.
    EXPECT_EQ(pen->Rect().width, 16);
}

TEST_F(AssetStoreTest, CopiesAreEditedWhileTheFileIsMoved) {
    EditedFile file("content/desk/Left.json");
    const Ref<Drawer> live = Database::LoadAssetAtPath<Drawer>("content/desk/Left.json");
    Drawer &copy = dynamic_cast<Drawer &>(*file.Main());
    // References inside the file lead to the copy's own parts. If they led to the live ones, an
    // edit of the key would change the project before the save.
    EXPECT_EQ(copy.inside, file.Find("key"));
    EXPECT_EQ(file.CopyOf(*live->inside), file.Find("key"));
    EXPECT_FALSE(file.HasChanges());
    copy.knobs = 4;
    EXPECT_TRUE(file.HasChanges());
    // The live asset still has the default of 1, since its file names no knobs.
    EXPECT_EQ(live->knobs, 1);
    // The copy has an unsaved change during the rename. Its path, name and part identifiers must
    // follow, or the save would bring the old file back.
    EXPECT_EQ(Database::RenameAsset("content/desk/Left.json", "Right"), "");
    EXPECT_EQ(file.Path(), "content/desk/Right.json");
    EXPECT_EQ(copy.Name(), "Right");
    EXPECT_EQ(file.Find("key")->Identifier(), "desk/Right#key");

    EXPECT_TRUE(file.Save().IsSaved());
    EXPECT_FALSE(file.HasChanges());
    EXPECT_EQ(Text("desk/Right"), Printed(R"({"type": "SecretDrawer", "inside": "#key", "knobs": 4,
                                              "#key": {"type": "Drawer"}})"));
    EXPECT_EQ(Database::LoadAssetAtPath<Drawer>("content/desk/Right.json")->knobs, 4);
}

TEST_F(AssetStoreTest, ACopyNamesWhatHasBeenRenamedSince) {
    EditedFile file("content/desk/Left.json");
    Drawer &copy = dynamic_cast<Drawer &>(*file.Main());
    copy.inside = Database::LoadMainAssetAtPath("content/desk/Top.json");
    EXPECT_EQ(Database::RenameAsset("content/desk/Top.json", "Lid"), "");
    EXPECT_EQ(Database::RenameAsset("content/desk", "shelf"), "");
    EXPECT_TRUE(file.Save().IsSaved());
    // The reference was set to "desk/Top" and has since been through two renames, of the file and
    // of its folder. The key stays in the file although nothing refers to it any more.
    EXPECT_EQ(Text("shelf/Left"), Printed(R"({"type": "SecretDrawer", "inside": "shelf/Lid",
                                              "#key": {"type": "Drawer"}})"));
    EXPECT_FALSE(file.HasChanges());
}

TEST_F(AssetStoreTest, ANameThatSomethingElseHasGotMeansThatFromThenOn) {
    // Both copies are opened before the renames, so they know the files by the names that are
    // given to new assets below.
    EditedFile left("content/desk/Left.json"), top("content/desk/Top.json");
    EXPECT_EQ(Database::RenameAsset("content/desk/Top.json", "Lid"), "");
    EXPECT_EQ(Database::RenameAsset("content/desk/Left.json", "Right"), "");
    for (const std::string name : {"Top", "Left"})
        EXPECT_EQ(Database::CreateAsset(*std::make_unique<SecretDrawer>(), "content/desk/" + name + ".json"), "");
    // This is the new asset named Top, not the one that is called Lid by now. Replacing names by a
    // list of past renames would wrongly turn it into "desk/Lid".
    dynamic_cast<Drawer &>(*left.Main()).inside = Database::LoadMainAssetAtPath("content/desk/Top.json");
    dynamic_cast<Drawer &>(*top.Main()).knobs = 3;
    EXPECT_TRUE(left.Save().IsSaved());
    EXPECT_TRUE(top.Save().IsSaved());
    EXPECT_THAT(Text("desk/Right"), HasSubstr(R"("inside": "desk/Top")"));
    // Top has referred to the old Left from the start, so it follows that to "desk/Right" and
    // doesn't switch to the new Left.
    EXPECT_THAT(Text("desk/Lid"), HasSubstr(R"("inside": "desk/Right")")) << "It was chosen before";
}

TEST_F(AssetStoreTest, ACopyFollowsAPartOfAnotherFileToItsNewNames) {
    Write("desk/Left", R"({"type": "SecretDrawer", "inside": "desk/Top#lock"})");
    Database::Refresh();
    EditedFile file("content/desk/Left.json"), other("content/desk/Top.json");
    Drawer &copy = dynamic_cast<Drawer &>(*file.Main());
    EXPECT_THAT(Database::GetReferencingPaths(*other.Find("lock")), ElementsAre("content/desk/Left.json"));
    copy.knobs = 4;
    // The reference is removed here and put back below, as an undo may do.
    const Ref<DataAsset> lock = std::exchange(copy.inside, nullptr);
    // The part gets its new names in two ways: first in the project, then in the other file's
    // copy, where it counts from that copy's save on. The path is from lock over bolt to latch.
    EXPECT_EQ(AssetStore::Current().RenamePart("desk/Top#lock", "bolt"), "");
    EXPECT_TRUE(other.Rename(*other.Find("bolt"), "latch"));
    EXPECT_EQ(other.Save().problem, "");
    copy.inside = lock;
    EXPECT_EQ(file.Save().problem, "");
    EXPECT_EQ(Text("desk/Left"), Printed(R"({"type": "SecretDrawer", "inside": "desk/Top#latch", "knobs": 4})"));
}

TEST_F(AssetStoreTest, AReferenceToAPartIsntLostUnaskedWhenOthersGiveThatAnotherName) {
    Write("desk/Left", R"({"type": "SecretDrawer", "inside": "desk/Top#lock"})");
    Database::Refresh();
    EditedFile file("content/desk/Left.json");
    dynamic_cast<Drawer &>(*file.Main()).knobs = 4;
    // Others have renamed the part outside the editor, so there is no record that "bolt" was once
    // "lock".
    Write("desk/Top", R"({"type": "Drawer", "#bolt": {"type": "Drawer"}})");
    Write("desk/Left", R"({"type": "SecretDrawer", "inside": "desk/Top#bolt"})");
    Database::Refresh();
    // Saving without asking would replace their valid reference with one that leads nowhere.
    EXPECT_TRUE(file.Save().isContested);
    EXPECT_EQ(Text("desk/Left"), Printed(R"({"type": "SecretDrawer", "inside": "desk/Top#bolt"})"));
    // The user's own version can be saved, although it refers to the part by the old name. FindProblems then reports
    // that.
    const std::string mine = Printed(R"({"type": "SecretDrawer", "knobs": 4, "inside": "desk/Top#lock"})");
    EXPECT_EQ(file.Save(AssetFile::Version::Mine).problem, "");
    EXPECT_EQ(Json::Parse(Text("desk/Left")), Json::Parse(mine));
    EXPECT_THAT(Database::FindProblems("content/desk/Left.json"), ElementsAre(HasSubstr("desk/Top#lock")));
    EditedFile again("content/desk/Left.json");
    // A file with a reference that can't be resolved must still open.
    ASSERT_TRUE(again.Main());
    dynamic_cast<Drawer &>(*again.Main()).knobs = 5;
    EXPECT_EQ(again.Save().problem, "");
    // The unresolved "desk/Top#lock" is written back as it was, instead of being cleared by an
    // edit of another field. The knobs are the one place with a 4, so Replace changes nothing
    // else.
    EXPECT_EQ(Json::Parse(Text("desk/Left")), Json::Parse(Replace(mine, "4", "5")));
}

TEST_F(AssetStoreTest, WhoHoldsACopyStillHoldsItWhenItsFileIsReadAnew) {
    EditedFile file("content/desk/Left.json");
    // These references stand for a user interface that keeps hold of the copy's objects. They must
    // stay valid when the file is read again.
    const Ref<Drawer> left = dynamic_cast<Drawer *>(file.Main().Get()),
                      key = dynamic_cast<Drawer *>(file.Find("key").Get());
    const Ref<DataAsset> hook = file.Add(CreateAsset<Drawer>(), "hook");
    EXPECT_TRUE(file.Rename(*key, "clef"));
    left->knobs = 9;
    Write("desk/Left", R"({"type": "SecretDrawer", "knobs": 2, "inside": "#box", "#key": {"type": "Drawer", "knobs": 3},
                           "#box": {"type": "Drawer", "inside": "#key"}})");
    Database::Refresh();
    file.Revert();
    // The objects are filled again and not replaced. The key is recognized by its name in the
    // file, although the copy had renamed it to "clef".
    EXPECT_EQ(file.Main(), left.Get());
    EXPECT_EQ(left->knobs, 2);
    EXPECT_EQ(file.Find("key"), key.Get());
    EXPECT_EQ(key->knobs, 3);
    EXPECT_EQ(left->inside, file.Find("box"));
    EXPECT_EQ(dynamic_cast<Drawer &>(*left->inside).inside, key.Get());
    // The added part was never saved, so reverting destroys it, and a reference to a destroyed
    // object counts as empty.
    EXPECT_FALSE(hook);
    EXPECT_FALSE(file.HasChanges());

    // Reverting destroys a part that is no longer in the file, and a part whose class has changed.
    Write("desk/Left", R"({"type": "SecretDrawer", "#box": {"type": "SecretDrawer"}})");
    ASSERT_EQ(Database::RenameAsset("content/desk/Left.json", "Right"), "");
    const Ref<DataAsset> box = left->inside;
    file.Revert();
    EXPECT_FALSE(key);
    // The file still has a part of this name, but an object can't change its class, so a new one
    // takes its place.
    EXPECT_FALSE(box);
    EXPECT_TRUE(file.Find("box"));
    EXPECT_EQ(Database::GetAssetPath(left.Get()), "content/desk/Right.json");
}

}
