/*
 * Checks the editor's helper functions: texts for numbers and dates, validation results, lookup of
 * described members by name, emptying a folder, path macros and key-value sheets. The tests don't
 * build on each other, but some helpers read process-wide state, such as the PexlarConfig
 * instance, the user settings or the ContentLoader folder, so a test sets that state before it
 * calls them. The two tests that need files build a tree under the temporary folder and remove it
 * at the end.
 */
#include "LevelEditor/Files/Csv.h"
#include "LevelEditor/Files/EditedFile.h"
#include "LevelEditor/Files/GSheetInfo.h"
#include "LevelEditor/Files/PexlarAssetDatabase.h"
#include "LevelEditor/Files/ProjectPaths.h"
#include "LevelEditor/Files/SubAssets.h"
#include "LevelEditor/Plugins/Members.h"
#include "LevelEditor/Plugins/ValidationResult.h"
#include "LevelEditor/Workbench/NumbersAndTexts.h"

#include "Foundation/Files.h"
#include "Foundation/Json.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/Scene/ContentLoader.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "LevelEditor/Configuration/UserSettingsDefinition.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace LevelEditor {

using namespace PexlarUtils;
using testing::ElementsAre;

TEST(NumbersAndTexts, ReadAsUsersKnowThem) {
    // Zero means that no time was set, so it gives N/A. One millisecond is a real time and is cut
    // down to whole seconds.
    EXPECT_EQ(FormatEpochMilliseconds(0), "N/A");
    EXPECT_EQ(FormatEpochMilliseconds(1), "1970-01-01 00:00:00");
    EXPECT_EQ(FormatDecimalString(1234.5f, 2), "1,234.50");
    EXPECT_EQ(GetRecurrenceDateStr(DateTime(2026, 7, 4, 9, 5, 0)), "2026/07/04 09:05:00");
    // A full turn is taken off 370, but -10 stays negative: the result isn't forced into 0 to 359.
    EXPECT_EQ(NormalizeAngleInt(370), 10);
    EXPECT_EQ(NormalizeAngleInt(-10), -10);
    // 15 lies halfway from 10 to 20, which gives 50. 25 lies beyond the input range and is clamped
    // to 100, where plain extrapolation would give 150.
    EXPECT_EQ(Interpolate(15, 10, 20, 0, 100), 50);
    EXPECT_EQ(Interpolate(25, 10, 20, 0, 100), 100);
    // An id is the last part of a path without its extension. The entry with a leading minus is
    // left out, and res1, which comes from two folders, is listed once.
    EXPECT_THAT(ExtractTavroResourceIds("a/res1.json, -a/res2.json\nb/res1.json"), ElementsAre("res1"));
    EXPECT_THAT(ExtractTavroResourceIds("a/res1.json", true), ElementsAre("res1.json"));
    EXPECT_THAT(ExtractTavroResourceIds("map http://a/res1 N/A"), ElementsAre("res1"));
    // Digits are compared as numbers, so 9 comes before 10. A comparison by characters would put
    // lv10 first.
    EXPECT_LT(LevelNameComparer("lv9", "lv10"), 0);
    EXPECT_LT(LevelNameComparer("level", "lv1"), 0);
}

TEST(ValidationResult, IsAListOrOneLine) {
    PexlarError result;
    EXPECT_EQ(GetValidationResultStr(result), "Success");
    EXPECT_THAT(GetValidationResultAsList(result, false), testing::IsEmpty());
    result.SetException("No exit");
    EXPECT_EQ(GetValidationResultStr(result), "No exit");
    // Once the data holds a list of results, the text is built from that list and no longer from
    // the exception set above. Entries are joined with " $$", and one without a given type gets no
    // prefix.
    result.data = Value::Box(ValidationResults{{"No exit", Norvex::InfoType::Warning}, {"8 goals"}});
    EXPECT_EQ(GetValidationResultStr(result), "Warning: No exit $$8 goals");
}

namespace {
// A described type with one member of each kind: a field, a constant and a method that is
// registered as a property. With 60 watts, Brightness is 600.
struct Lamp {
    int watts = 40;
    static constexpr int sockets = 2;
    int Brightness() const { return watts * 10; }
    static void Describe(TypeDescription<Lamp> type) {
        type.Fields<&Lamp::watts>().Constant("sockets", sockets).Property<&Lamp::Brightness>("Brightness");
    }
};
DESCRIBED_TYPE(Lamp, "EditorTests.Lamp")
}

TEST(Members, AreFoundByTheirNames) {
    Lamp lamp{60};
    const auto field = [&](std::string_view type, std::string_view name, BindingFlags flags = BindingFlags::Instance) {
        return RetrieveClassField(Instance::Of(lamp), type, name, flags).data;
    };
    EXPECT_EQ(field("EditorTests.Lamp", "watts"), Value(60));
    EXPECT_EQ(field("EditorTests.Lamp", "Brightness", BindingFlags::GetProperty), Value(600));
    // A property is found only with the GetProperty flag. A failed lookup throws nothing: its data
    // is a text that says what was missing.
    EXPECT_EQ(field("EditorTests.Lamp", "Brightness"), Value("field not found"));
    EXPECT_EQ(field("EditorTests.Candle", "watts"), Value("type not found"));
    EXPECT_EQ(RetrieveStaticField("EditorTests.Lamp", "sockets").data, Value(2));
}

TEST(EmptyDirectory, KeepsFoldersNamesAndWhatLinksLeadTo) {
    namespace fs = std::filesystem;
    const fs::path root = testing::TempDir() + "Full";
    for (const char *file : {"out/a", "out/keep", "out/in/b", "out/in/keep", "out/kept/c", "elsewhere/d"})
        WriteFile(root / file, "");
    fs::create_directory_symlink(root / "elsewhere", root / "out/link");
    // Names in the list are kept at any depth, so both out/keep and out/in/keep survive, and
    // out/kept survives with its contents. The link itself goes, but the folder it leads to must
    // keep its file d.
    PexlarAssetDatabase::EmptyDirectory(root / "out", {"keep", "kept"});
    std::vector<std::string> left;
    // This iterator doesn't enter linked folders by default, so a link that was left behind would
    // show up as out/link alone.
    for (const fs::directory_entry &entry : fs::recursive_directory_iterator(root))
        left.push_back(entry.path().lexically_relative(root).string());
    EXPECT_THAT(left, testing::UnorderedElementsAre("out", "out/keep", "out/in", "out/in/keep", "out/kept",
                                                    "out/kept/c", "elsewhere", "elsewhere/d"));
    fs::remove_all(root);
}

TEST(ProjectPaths, MacrosStandForFolders) {
    const Owned<PexlarConfig> config = CreateAsset<PexlarConfig>();
    PexlarConfig::SetInstance(config.get());
    // The configuration gets the address of this local, so it must live as long as paths are
    // expanded.
    RootDirectoryInfo sandbox;
    sandbox.directoryName = "content/pexlar/workspace/Users/ann";
    config->userSandboxFolder = &sandbox;
    bool hasMacro = false;
    EXPECT_EQ(ExpandPath("%SANDBOX%/x", hasMacro), "content/pexlar/workspace/Users/ann/x");
    EXPECT_TRUE(hasMacro);
    // With both flags off, the same path comes back as an absolute one, starting at the working
    // directory.
    EXPECT_EQ(ExpandPath("%SANDBOX%/x", hasMacro, nullptr, false, false),
              (std::filesystem::current_path() / "content/pexlar/workspace/Users/ann/x").string());
    EXPECT_EQ(CombineUserSandboxPath("keys"), "content/pexlar/workspace/Users/ann/keys");
    // Text that isn't a macro the helper can fill in comes back unchanged, and hasMacro is set to
    // false rather than left as it was.
    for (const std::string path : {"%FOO%/x", "50%", "%ASSET_LOC%/x"}) {
        EXPECT_EQ(ExpandPath(path, hasMacro), path);
        EXPECT_FALSE(hasMacro);
    }
    // A known macro with an empty setting also stays in the text, but here hasMacro is true. So
    // the flag tells that a macro was recognised, not that it was replaced.
    UserSettingsDefinition::Instance().downloadsPath = "";
    EXPECT_EQ(ExpandPath("%DOWNLOADS%/a", hasMacro), "%DOWNLOADS%/a");
    EXPECT_TRUE(hasMacro);
    // This setting contains its own macro. Replacing it again and again would never end, so the
    // path is left as it is.
    UserSettingsDefinition::Instance().downloadsPath = "%DOWNLOADS%/new";
    EXPECT_EQ(ExpandPath("%DOWNLOADS%/a", hasMacro), "%DOWNLOADS%/a");
}

TEST(ProjectPaths, OnlyWholeNamesAreFolders) {
    // The folder is found anywhere in the path and without regard to case. The result is what
    // follows it.
    EXPECT_EQ(GetRelativePath("Levels", "content/levels/a.json"), "a.json");
    // A path that is the folder itself has nothing after it, which counts as no match unless the
    // third argument is 0.
    EXPECT_EQ(GetRelativePath("content/levels", "content/levels"), std::nullopt);
    EXPECT_EQ(GetRelativePath("content/levels", "content/levels", 0), "");
    EXPECT_EQ(GetRelativePath("content/levels", "content/levels-2/a.json"), std::nullopt);
    // "side-levels" ends with the name but isn't the folder, so the search has to go on to the
    // next part.
    EXPECT_EQ(GetRelativePath("levels", "content/side-levels/levels/a.json"), "a.json");
}

TEST(Sheets, RowsCountByTheirKeys) {
    const std::filesystem::path root = testing::TempDir() + "Sheets";
    Folders::SetRoot(root / "editor");
    // The key heading has spaces around it and is still found as "name" below. The third row has
    // no key, and one cell holds a comma, quotes and a line break, which the CSV text has to
    // quote.
    const CsvRows rows{{"notes", " name ", "Text", "late"},
                       {"", "a", "one, \"two\"\nthree", "x"},
                       {"", "", "lost", ""},
                       {"", "b", "", ""}};
    WriteFile(root / "content/pexlar/sheets/prices/cakes.csv", WriteCsv(rows));
    ContentLoader::SetFolder(root / "content");
    EXPECT_EQ(ReadCsv(WriteCsv(rows)), rows);

    GSheetKeyValueInfo info;
    info.sheetId = "prices";
    info.tabName = "cakes";
    info.keyColName = "name";
    info.valColNames = {"Text", "late"};
    // Columns B to C cover " name " and "Text", while "late" stands in D.
    info.rawColumnStart = "B";
    info.rawColumnEnd = "C";
    std::vector<std::string> found;
    // A column outside the range that is read is an error. Otherwise, its cells would count as empty.
    EXPECT_THAT(ProcessGSheetKeyValueData(info, {}).first, testing::Optional(testing::HasSubstr("no column \"late\"")));
    info.rawColumnEnd = "D";
    const auto [problem, count] = ProcessGSheetKeyValueData(
        info,
        [&](const auto &key, const Dictionary &values, int row) {
            found.push_back(key + " " + ToText(row) + " " + Json::Stringify(values));
        },
        "", true, true);
    EXPECT_EQ(problem, std::nullopt);
    // Rows a and b have keys; the row between them is skipped. It still counts for the numbering,
    // where the heading is row 1, so b is reported as row 4. The value names arrive in lower case.
    EXPECT_EQ(count, 2);
    EXPECT_THAT(found, ElementsAre(R"(a 2 {"text":"one, \"two\"\nthree","late":"x"})", R"(b 4 {"text":"","late":""})"));
    // A tab name that climbs out of the sheets folder has to end in a reported problem.
    info.tabName = "../../../../secret";
    EXPECT_NE(ProcessGSheetKeyValueData(info, {}).first, std::nullopt);
    std::filesystem::remove_all(root);
}

}
