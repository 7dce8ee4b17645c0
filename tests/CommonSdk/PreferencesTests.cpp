/*
 * Checks that preferences start from defaults, take over what a JSON file contains, set the logger
 * levels and save in a fixed order. The fixture writes the file into a temporary content folder,
 * and Instance, Create or Reload reads it, so the file has to be written before that call.
 * OvenPrefs is a small preference type that records the steps of a save.
 */
#include "CommonSdk/Logging/LoggerManager.h"
#include "CommonSdk/Settings/CommonSdkPrefs.h"
#include "Foundation/Files.h"
#include "Foundation/Json.h"
#include "Foundation/ProcessState.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Scene/ContentLoader.h"

#include <gmock/gmock.h>

namespace Kelvane::CommonSdk {

namespace {

// Instances outlive a single test, so the destructor resets the process state. Otherwise a later
// test would see the values of an earlier one.
struct CommonPrefs : testing::Test {
    CommonPrefs() { ContentLoader::SetFolder(folder); }
    ~CommonPrefs() override {
        std::filesystem::remove_all(folder);
        ResetProcessState();
    }

    void Author(std::string_view json) { WriteFile(folder / "kv-settings" / "commonSdk.json", json); }

    const std::filesystem::path folder = testing::TempDir() + "CommonPrefsContent";
};

}

TEST_F(CommonPrefs, HaveDefaultsThatAFileOverlays) {
    Author(R"({"defaultLogLevel":"Warn","httpServiceTimeout":2500,"httpCacheMaxStorageBytes":2000000,"unknown":1})");
    const CommonSdkPrefs &prefs = CommonSdkPrefs::Instance();
    EXPECT_EQ(prefs.defaultLogLevel, LogLevel::Warn);
    EXPECT_EQ(prefs.logServiceMinLogLevel, LogLevel::Info);
    // The file gives milliseconds, so 2500 becomes 2.5 seconds.
    EXPECT_EQ(*prefs.httpServiceTimeout, TimeSpan::FromSeconds(2.5));
    EXPECT_EQ(prefs.httpCacheMaxStorageBytes.UnsignedBytes(), 2000000u);
    EXPECT_EQ(*prefs.httpCacheMaxAge, TimeSpan::FromHours(1));
}

TEST_F(CommonPrefs, KeepTheDefaultsWhenTheFileIsBroken) {
    std::vector<std::string> reports;
    const Connection connection =
        Console::AddHandler([&](const ConsoleEntry &entry) { reports.push_back(entry.text); });
    // In the first text the size 5 is valid and stands before the bad level, yet the default 10000
    // stays: a file with an error is dropped as a whole, with one report.
    for (const char *broken :
         {R"({"httpCacheMaxSize":5,"defaultLogLevel":"Loud"})", R"({"httpCacheMaxSize":5)", "[]"}) {
        reports.clear();
        Author(broken);
        const std::unique_ptr<CommonSdkPrefs> prefs = CommonSdkPrefs::Create();
        EXPECT_EQ(prefs->httpCacheMaxSize, 10000);
        EXPECT_THAT(reports, testing::ElementsAre(testing::HasSubstr("kv-settings/commonSdk.json")));
    }
    // The handler refers to the local list, so it must go before the list does.
    Console::RemoveHandler(connection);
}

TEST_F(CommonPrefs, SetLogLevelsForTheEnvironment) {
    Author(
        R"({"defaultLogLevel":"Error","logLevels":{"All":{"a":"Debug","b":"Debug"},"Production":{"b":"Warn"},"Qa":{"c":1}}})");
    const auto levelsIn = [](RuntimeEnvironment environment) {
        // Levels under All apply first and those of the environment's group go on top, so b turns
        // from Debug to Warn in Production. Each call replaces the earlier categories, which is
        // why c from Qa is gone by then. Environment 9 has no group and gets just All.
        CommonSdkPrefs::Instance().SetLoggers(environment);
        return LoggerManager::Instance().Categories();
    };
    using Levels = LoggerManagerImpl::LevelsByPrefix;
    EXPECT_EQ(levelsIn(RuntimeEnvironment::Qa1),
              (Levels{{"a", LogLevel::Debug}, {"b", LogLevel::Debug}, {"c", LogLevel::Debug}}));
    EXPECT_EQ(levelsIn(RuntimeEnvironment::Production), (Levels{{"a", LogLevel::Debug}, {"b", LogLevel::Warn}}));
    EXPECT_EQ(levelsIn(RuntimeEnvironment(9)), (Levels{{"a", LogLevel::Debug}, {"b", LogLevel::Debug}}));
    EXPECT_EQ(LoggerManager::Instance().DefaultLogLevel(), LogLevel::Error);
}

TEST_F(CommonPrefs, ReloadFromTheDefaultsAndWriteOnlyWhatTheGameReads) {
    Author(R"({"httpCacheMaxSize":5})");
    CommonSdkPrefs &prefs = CommonSdkPrefs::Instance();
    Author(R"({"defaultLogLevel":"Warn"})");
    prefs.Reload();
    // Reloading starts from the defaults, so the 5 of the first file does not survive.
    EXPECT_EQ(prefs.httpCacheMaxSize, 10000);
    EXPECT_EQ(CommonSdkPublicPrefs::Instance().DefaultLogLevel(), LogLevel::Warn);
    EXPECT_EQ(prefs.packageCatalog.repos.value().size(), 1u);
    EXPECT_TRUE(prefs.HasResources());
    EXPECT_THAT(ToJson(prefs, AdvancedFormatting::None, KelvanePrefs::SerializerSettings),
                testing::AllOf(testing::HasSubstr(R"("Production":{}},"defaultLogLevel":"Warn")"),
                               testing::Not(testing::HasSubstr("packageCatalog"))));
}

namespace {

struct OvenPrefs : AbstractPrefs<OvenPrefs> {
    static constexpr std::string_view PrefsKey = "kitchen.oven";
    // Only heat is described, so loading leaves steps alone.
    static void Describe(TypeDescription<OvenPrefs> type) { type.Field<&OvenPrefs::heat>("heat"); }

    bool Validate() override { return heat >= 0; }
    void DoSave() override {
        if (heat > 300)
            throw FileError("Burnt");
        steps += "store ";
    }

    int32_t heat = 100;
    std::string steps;
};

}

TEST_F(CommonPrefs, SavingValidatesStoresAndLoadsBetweenItsEvents) {
    KelvanePrefs::UseDocument(Json::Parse(R"({"kitchen":{"oven":{"heat":180}}})").AsDictionary());
    OvenPrefs &prefs = OvenPrefs::Instance();
    // Assigned, not appended, so that the record starts anew with each save.
    prefs.PreSave.Add([&] { prefs.steps = "pre "; });
    prefs.PostSave.Add([&] { prefs.steps += "post"; });
    prefs.heat = 400;
    // PostSave is raised even when storing throws, and the error still reaches the caller.
    EXPECT_THROW(prefs.Save(), FileError);
    EXPECT_EQ(prefs.steps, "pre post");
    // A failed validation skips the storing without an error.
    prefs.heat = -1;
    prefs.Save();
    EXPECT_EQ(prefs.steps, "pre post");
    prefs.heat = 200;
    prefs.Save();
    EXPECT_EQ(prefs.steps, "pre store post");
    // DoSave writes nothing to the document here, so the load that belongs to a save brings back
    // 180 in place of 200.
    EXPECT_EQ(prefs.heat, 180);
}

}
