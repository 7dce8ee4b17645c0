/*
 * Runs the level converter through its inspector and checks the files that it writes and the
 * messages in its console. The fixture puts source levels into a folder under the downloads, along
 * with a shared legend that explains the letters of the boards. Convert starts a run, steps
 * through frames until the inspector unlocks and returns the log. The tests cover renamed blocks,
 * levels that are refused, stopped runs, conversions that fail, and output folders that are out of
 * bounds.
 */
#include "LevelEditor/Converter/LevelConverterInspectorController.h"

#include "Engine/UI/Desktop/DesktopFixture.h"
#include "Foundation/ContentText.h"
#include "Foundation/Files.h"
#include "Foundation/Json.h"
#include "Hostside/Device/Device.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "LevelEditor/Configuration/UserSettingsDefinition.h"

namespace LevelEditor {

namespace {

using testing::HasSubstr;
using testing::Not;
using ConvertType = LevelConverterDefinition::ConvertType;

// The levels and their converted copies lie in the user's downloads folder.
class LevelConverterTest : public Norvex::DesktopTest {
protected:
    LevelConverterTest() {
        for (const char *part :
             {"pexlar/fields", "pexlar/inspectors", "pexlar/tools", "pexlar/pictures", "pexlar/keys"})
            UseContent(part);
        // Files that an earlier run has left behind would otherwise pass for results of this one.
        std::filesystem::remove_all(downloads);
        UserSettingsDefinition::Instance().downloadsPath = downloads;
        main->uiSettings.saveUndoTemplate = ContentLoader::Current().Load<SaveUndoHelper>("pexlar/inspectors/SaveUndo");
        main->assetTypes.push_back({.assetType = "LevelDefinition"});
        config->configDB = {main.get(), converterConfig.get()};
        PexlarConfig::SetInstance(config.get());
        // Boards name this legend in their definitions. Its letters give a crate with one or two
        // layers, a jar and a piece, and the expected rows below are traced from them.
        WriteFile(ContentLoader::Current().Root() / "Legend.json", R"({"blocks": {
            "1": {"blockDefinition": "blocks/Crate", "variants": [{"hp": 1}]},
            "2": {"blockDefinition": "blocks/Crate", "variants": [{"hp": 2}]},
            "j": {"blockDefinition": "blocks/Jar", "variants": [{"hp": 1}]},
            "*": {"blockDefinition": "blocks/Piece", "variants": [{"variantDefinition": "blocks/Piece#Any"}]}}})");

        settings->inputLevelDirectories.push_back(IgnorableEnablableItemInfo(downloads + "/levels"));
        // Keeps the folder "old" out of the run, although the case differs.
        settings->inputLevelDirectories.back().ignorePattern = "Old";
        settings->convertType = ConvertType::_LevelBlockMapping;
        settings->cycleAll = true;
        // The placeholder stands for the downloads path set above, which is where Has and NewText
        // look.
        settings->outputDirectory = "%DOWNLOADS%/new";
        settings->hostsideLevelDefinitionTypeName = "LevelDefinition";
    }
    ~LevelConverterTest() override { std::filesystem::remove_all(downloads); }

    void Write(const std::string &level, std::string_view text) const {
        WriteFile(downloads + "/levels/" + level, text);
    }
    // Runs the conversion, for at most `framesToStop` frames, and returns the text of the console.
    std::string Convert(int framesToStop = 200) {
        auto &converter = Make<LevelConverterInspectorController>(
            R"({"template": "pexlar/tools/converter/Converter", "sizeDelta": [900, 600]})");
        converter.Initialize(settings.get(), config.get());
        Step(2);
        converter.StartConversion();
        // The inspector is locked while a run goes on. With the default, a run that hangs is told
        // to stop at frame 200 and has 100 more frames to end, so the test fails below instead of
        // waiting forever.
        for (int frames = 0; converter.Locked && frames < 300; ++frames) {
            if (frames == framesToStop)
                converter.StopConversion();
            Step();
        }
        EXPECT_FALSE(converter.Locked);
        // The console's text is read by way of the clipboard.
        piece->GetComponentInChildren<Norvex::PexlarConsoleLogger>()->CopyToClipboard();
        return Device::Clipboard();
    }
    bool Has(const std::string &level) const { return std::filesystem::exists(downloads + "/new/" + level); }
    std::string NewText(const std::string &level) const { return ReadFile(downloads + "/new/" + level); }

    const std::string downloads = testing::TempDir() + "ConvertedLevels";
    const Owned<PexlarConfigMain> main = CreateAsset<PexlarConfigMain>();
    const Owned<PexlarConfigLevelConverter> converterConfig = CreateAsset<PexlarConfigLevelConverter>();
    const Owned<PexlarConfig> config = CreateAsset<PexlarConfig>();
    const Owned<LevelConverterDefinition> settings = CreateAsset<LevelConverterDefinition>();
};

// Parses and prints again, so that inputs and expectations have the converter's own layout and can
// be compared as plain text.
std::string Printed(std::string_view text) { return ToContentText(Json::Parse(text)); }

}

TEST_F(LevelConverterTest, BlocksAreRenamedWhereverTheirLettersAreExplained) {
    // An entry without toName lets the block keep its name but still counts as a mapping. Egg is
    // mapped twice on purpose: Nut is used, Stone is reported and ignored.
    settings->blockDataMapper = {{.fromName = "Crate", .toName = "Jar"},
                                 {.fromName = "Jar"},
                                 {.fromName = "Piece", .variantMap = {{"Any", "Some"}}},
                                 {.fromName = "Egg", .toName = "Nut"},
                                 {.fromName = "Egg", .toName = "Stone"}};
    settings->levelAssetMapper = {{.fromGuid = "goals/Egg", .mapToAsset = main.get()}, {.fromGuid = "blocks/Egg"}};
    Write("7.json", Printed(R"({"boardDefinition": "Rules", "definitions": ["Legend", "Others"],
        "blockGoalSet": {"goals": [{"blockDetector": "goals/Egg", "count": 2}]},
        "boardModel": {"layers": [[], ["12j.", "**E*"]]},
        "#eggs": {"prototype": {"blocks": [{"block": {"blockDefinition": "blocks/Egg"}, "weight": 1}]}},
        "#board": {"definitions": ["Legend"],
            "boardModel": {"blocks": {"E": {"blockDefinition": "blocks/Egg",
                "variants": [{"variantDefinition": "blocks/Egg#Big"}]}}, "layers": [["E.", "12"]]}}})"));
    EXPECT_THAT(Convert(), HasSubstr("\"Egg\" is mapped twice; the first time counts"));
    // Crates with one layer become jars with one layer, for which the legend already has the letter "j".
    EXPECT_EQ(NewText("7.json"), Printed(R"({"boardDefinition": "Rules", "definitions": ["Legend", "Others"],
        "blockGoalSet": {"goals": [{"blockDetector": "goals/Egg", "count": 2}]},
        "boardModel": {
            "blocks": {
                "A": {"blockDefinition": "blocks/Piece", "variants": [{"variantDefinition": "blocks/Piece#Some"}]},
                "B": {"blockDefinition": "blocks/Jar", "variants": [{"hp": 2}]}},
            "layers": [[], ["jBj.", "AAEA"]]},
        "#eggs": {"prototype": {"blocks": [{"block": {"blockDefinition": "blocks/Egg"}, "weight": 1}]}},
        "#board": {"definitions": ["Legend"],
            "boardModel": {"blocks": {"E": {"blockDefinition": "blocks/Nut",
                    "variants": [{"variantDefinition": "blocks/Nut#Big"}]},
                "A": {"blockDefinition": "blocks/Jar", "variants": [{"hp": 2}]}}, "layers": [["E.", "jA"]]}}})"));
}

TEST_F(LevelConverterTest, WhatCannotBeConvertedIsNotWritten) {
    const std::string sound = Printed(R"({"boardModel": {"layers": [["*"]]}, "definitions": ["Legend"]})");
    // Just Piece is mapped. The legend also explains crates and jars, but that matters only to
    // levels that use those letters.
    settings->blockDataMapper = {{.fromName = "Piece"}};
    Write("1.json", sound);
    // "j" is a jar, which has no mapping, so the level is refused as a whole rather than written
    // with one letter unresolved.
    Write("2.json", Printed(R"({"boardModel": {"layers": [["*j"]]}, "definitions": ["Legend"]})"));
    // Text that breaks off, and below it a file in another format, must not stop the levels after
    // them.
    Write("3.json", "{ \"boardModel\": ");
    Write("4.json", "%YAML 1.1\n--- !u!114 &1\nMonoBehaviour:\n  m_Name: four\n");
    // Goals refer to assets, which are looked up in levelAssetMapper. It is empty here.
    Write("5.json", Printed(R"({"blockGoalSet": {"goals": [{"blockDetector": "goals/Jar"}]}})"));
    Write("more/1.json", "{}");
    Write("old/6.json", sound);
    const std::string log = Convert();
    EXPECT_EQ(NewText("1.json"), sound);
    EXPECT_THAT(log, HasSubstr("No mapping found for Jar"));
    EXPECT_THAT(log, HasSubstr("Can't find mapping for guid: goals/Jar"));
    EXPECT_THAT(log, HasSubstr("Another level has become " + downloads + "/new/1.json already"));
    for (const char *level : {"2.json", "3.json", "4.json", "5.json", "6.json"})
        EXPECT_FALSE(Has(level)) << level;
}

TEST_F(LevelConverterTest, AStoppedRunEndsAfterTheLevelThatItIsAt) {
    for (const char *level : {"1.json", "2.json", "3.json", "4.json", "5.json", "6.json"})
        Write(level, "{}");
    // The stop comes in the middle of the run. The level in progress is still written, and how
    // many follow before the sixth is left open.
    EXPECT_THAT(Convert(2), HasSubstr("Stopped conversion!"));
    EXPECT_TRUE(Has("1.json"));
    EXPECT_FALSE(Has("6.json"));
    // Without cycleAll, only the first level is converted.
    settings->cycleAll = false;
    // A folder of its own, so that files from the stopped run cannot count as results of this one.
    settings->outputDirectory = "%DOWNLOADS%/single";
    EXPECT_THAT(Convert(), HasSubstr("Completed Save/Refresh.."));
    EXPECT_TRUE(std::filesystem::exists(downloads + "/single/1.json"));
    EXPECT_FALSE(std::filesystem::exists(downloads + "/single/2.json"));
}

TEST_F(LevelConverterTest, AConversionWithoutAFunctionFails) {
    Write("1.json", "{}");
    for (const std::string &conversion :
         {std::string(ConvertType::_SetSearchMetaData), std::string(ConvertType::_ConvertLegacyJsonToHostside),
          std::string("Mirror")}) {
        // The setting takes any text, so a name without a conversion behind it has to end in an
        // error in the log, just as the two listed kinds do.
        settings->convertType = conversion;
        EXPECT_THAT(Convert(), HasSubstr("Error converting ")) << conversion;
    }
}

TEST_F(LevelConverterTest, NothingIsWrittenOutsideOfTheContentAndTheDownloads) {
    Write("1.json", "{}");
    // The path begins with the downloads folder as text but leads out of it, so comparing the
    // beginnings of the paths would not be enough.
    settings->outputDirectory = downloads + "/../elsewhere";
    EXPECT_THAT(Convert(), Not(HasSubstr("Converted")));
    EXPECT_FALSE(std::filesystem::exists(testing::TempDir() + "elsewhere"));
}

}
