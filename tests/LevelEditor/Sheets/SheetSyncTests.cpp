#include "GameServices/ClientFixture.h"

#include "CommonSdk/Logging/LoggerManager.h"
#include "Foundation/Files.h"
#include "Hostside/Scene/ContentLoader.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Sheets/PexlarTavroGSheetSyncSettings.h"

namespace LevelEditor {

namespace {

using EnvironmentType = PexlarTavroManager::EnvironmentType;
using Settings = PexlarTavroGSheetSyncSettings;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// A sheet, the workbench's configuration for it, and the administration service.
class SheetSyncTest : public GSClientTest {
protected:
    SheetSyncTest() {
        main->tavroEnvironments.push_back(
            {.environmentType = EnvironmentType::Staging, .baseTavroResourceURL = "{server}/console"});
        main->namespaces.namespaceList.push_back(
            {.key = "Templates", .typeNamespace = "LevelEditor.PexlarProjectHelpers_Tavro", .allowRPC = true});
        // The placeholder stands without quotes because a whole JSON list takes its place, not a
        // text.
        json->SetLines({R"({"deltas": %deltas})"});
        PexlarConfigTavro::SchemaInfo schema{.schema = "<Default>"};
        schema.gSheetInfo.keyColName = "action_name";
        schema.gSheetInfo.valColNames = {"path", "value"};
        schema.gSheetInfo.rawColumnStart = "A";
        schema.gSheetInfo.rawColumnEnd = "G";
        schema.tavroActionTemplateProcessors.push_back({.subType = "config",
                                                        .actionType = "configChange",
                                                        .templateJson = json.get(),
                                                        .templateJsonProcessor = {"ProcessConfigChange", "Templates"}});
        tavro->tavroActionProcessingSchemas = {schema};
        config->configDB = {main.get(), tavro.get()};
        PexlarConfig::SetInstance(config.get());

        // The values in the sheet are checked against the types in this file: maxEpisodes must
        // stay a number and isLong true or false. It has nothing for sale.title, which is sent as
        // the text it is.
        WriteFile(folder / "content/roots/game.json", R"({"maxEpisodes": 8, "map": {"isLong": true}})");
        ContentLoader::SetFolder(folder / "content");
        // The two rows for Islands become one action with two deltas. No template processor is set
        // up for the sub_type of Strange, so that row has to fail without holding up Islands.
        Write("Actions", "action_name,Sync Tavro,Url (STG),sub_type,path,value\n"
                         "Islands,TRUE,,config,game.maxEpisodes,9\n"
                         "Islands,TRUE,,config,sale.title,50% off\n"
                         "Strange,TRUE,,unknown,,\n");
        // The tab begins with a UTF-8 byte order mark, which must not become part of the first
        // column's name. Map also names Snow, for which there is no action, Draft has a word as
        // its priority, and Later isn't marked for the sync.
        Write("Mods", "\xEF\xBB\xBF"
                      "mod_name,Sync Tavro,Url (STG),state (STG),priority,cohort_names,action_names\n"
                      "Map,TRUE,,,5,,\"Islands, Snow\"\n"
                      "Draft,TRUE,,,soon,,\n"
                      "Later,FALSE,,,5,,\n");
        // Three rows with the same name make one test. The first gives its priority, salt and
        // variant A, and the others add variants, of which the second B is a repetition.
        Write("Tests", "ab_test_name,Sync Tavro,Url (STG),state (STG),priority,cohort_names,action_names,salt,"
                       "identifier_mod,analytics_test_id,variant_name,bucket_range,description\n"
                       "Test,TRUE,,,7,,,s,clientId,t,A,\"[0,49],[60,50],[7],[99,100]\",\n"
                       "Test,TRUE,,,,,Islands,,,,B,\"[50,59]\",\n"
                       "Test,TRUE,,,,,,,,,B,\"[60,69]\",\n");
        for (auto &[sheet, tab] : {std::pair(&settings->actionsDataSourceSheetInfo, "Actions"),
                                   std::pair(&settings->modsDataSourceSheetInfo, "Mods"),
                                   std::pair(&settings->abTestsDataSourceSheetInfo, "Tests")}) {
            sheet->sheetId = "plans";
            sheet->tabName = tab;
        }
    }

    // The sheet's id is the folder and the tab's name is the file, so Mods is read from
    // content/pexlar/sheets/plans/Mods.csv.
    std::filesystem::path FileOf(const std::string &tab) const {
        return folder / "content/pexlar/sheets/plans" / (tab + ".csv");
    }
    void Write(const std::string &tab, std::string_view text) const { WriteFile(FileOf(tab), text); }
    // Starts from the file as it is now, so links and states that a sync has written into it are
    // kept.
    void Replace(const std::string &tab, std::string_view before, std::string_view after) const {
        Write(tab, Foundation::Replace(ReadFile(FileOf(tab)), before, after));
    }

    // Returns the messages for the user.
    std::vector<std::string> Sync(std::optional<Settings::SyncInfoSet> chosen = std::nullopt) {
        std::vector<std::string> lines;
        bool isOver = false;
        settings->SyncTavroAssets(
            std::move(chosen), [&] { isOver = true; },
            [&](std::string_view line, const auto &) { lines.emplace_back(line); });
        // The limit is 1200 steps of 100 ms, two minutes of game time. A sync that doesn't report
        // its end then fails the test instead of blocking it.
        for (int frames = 0; !isOver && frames < 1200; ++frames)
            Step(1, TimeSpan::FromMilliseconds(100));
        EXPECT_TRUE(isOver);
        return lines;
    }
    // The resources with this name in the preview.
    Settings::SyncInfoSet Shown(const std::string &name) {
        bool isOver = false;
        // Messages are dropped here, as only the infos that this builds are of interest.
        settings->PreprocessData([&] { isOver = true; }, [](auto, const auto &) {});
        for (int frames = 0; !isOver && frames < 1200; ++frames)
            Step(1, TimeSpan::FromMilliseconds(100));
        Settings::SyncInfoSet shown;
        // Looks under each kind, since a name alone doesn't tell whether it belongs to an action,
        // a modification or a test.
        for (const auto &[kind, infos] : settings->SyncInfos())
            if (const Settings::SyncInfoPtr *const info = infos.Find(name))
                shown.insert(*info);
        return shown;
    }
    // Asks the service by way of the manager, so the tests see what has arrived there and not what
    // the sheet says.
    template <typename Kind>
    std::vector<std::shared_ptr<Kind>> All() {
        const auto manager = PexlarTavroManager::For(EnvironmentType::Staging);
        const ResultFuture future = manager->GetResources<Kind>("");
        for (int frames = 0; !future->IsDone() && frames < 1200; ++frames)
            Step(1, TimeSpan::FromMilliseconds(100));
        std::vector<std::shared_ptr<Kind>> found;
        // A resource of another type would become a null entry, not be left out, and so would
        // still count in the size.
        for (const auto &[name, resource] : *future->Value().data.template Unbox<ResourceMap>())
            found.push_back(std::dynamic_pointer_cast<Kind>(resource));
        return found;
    }

    // The configuration database gets plain pointers to main and tavro. Both are declared before
    // config and are therefore destroyed after it.
    const Owned<PexlarConfigMain> main = CreateAsset<PexlarConfigMain>();
    const Owned<PexlarConfigTavro> tavro = CreateAsset<PexlarConfigTavro>();
    const Owned<Norvex::TextAsset> json = CreateAsset<Norvex::TextAsset>();
    const Owned<PexlarConfig> config = CreateAsset<PexlarConfig>();
    const Owned<Settings> settings = CreateAsset<Settings>();
};

}

TEST_F(SheetSyncTest, RowsBecomeResourcesAndThenChangeThem) {
    const std::vector<std::string> lines = Sync();
    EXPECT_THAT(lines, Contains("Failed to create/update TavroAction: Strange"));
    EXPECT_THAT(lines, Contains("Failed to create/update TavroModification: Draft (no priority from 1 on)"));
    EXPECT_THAT(lines, Contains("Desired TavroAction not found for TavroModification Map: Snow"));
    EXPECT_THAT(lines, Contains("Invalid range values for ab test Test variant A: [60,50"));
    EXPECT_THAT(lines, Contains("Invalid range format for ab test Test variant A: [7"));
    EXPECT_THAT(lines, Contains("Skipping repeated variant for ab test Test: B ([60,69])"));

    const auto actions = All<TavroAction>();
    ASSERT_EQ(actions.size(), 1u);
    // The cell 9 is sent as a number, while "50% off" stays a text, and its percent sign survives
    // the filling in of the template.
    EXPECT_EQ(Json::Stringify(actions[0]->Template->TemplateInputs),
              R"({"deltas":[["game.maxEpisodes",9],["sale.title","50% off"]]})");
    const auto mods = All<TavroModification>();
    ASSERT_EQ(mods.size(), 1u);
    // Map is created all the same with the one action that exists. Snow is only reported.
    EXPECT_THAT(*mods[0]->Actions, ElementsAre(*actions[0]->Id));
    const auto tests = All<TavroABTest>();
    ASSERT_EQ(tests.size(), 1u);
    // Of the four ranges of A, [60,50] runs backwards and [7] has no end, which leaves [0,49] and
    // [99,100].
    EXPECT_EQ(tests[0]->Groups->Find("A")->ModulusResults->Ranges->size(), 2u);
    EXPECT_THAT(*tests[0]->Groups->Find("B")->Actions, ElementsAre(*actions[0]->Id));
    // The sync fills in the two empty cells before the priority: a link that ends in the new id,
    // and the state Setup.
    EXPECT_THAT(ReadFile(FileOf("Mods")), HasSubstr("/" + *mods[0]->Id + ",Setup,5"));

    // The link in the sheet tells which resource has a new name.
    Replace("Mods", "Map,", "Great map,");
    Replace("Actions", ",9\n", ",10\n");
    Sync();
    const auto renamed = All<TavroModification>();
    // If rows were matched by name alone, Map would still be there next to a new "Great map",
    // which makes two.
    ASSERT_EQ(renamed.size(), 1u);
    EXPECT_EQ(renamed[0]->Name, "Great map");
    EXPECT_THAT(Json::Stringify(All<TavroAction>().at(0)->Template->TemplateInputs), HasSubstr("10"));
}

TEST_F(SheetSyncTest, OnlyWhatWasChosenIsSent) {
    // An empty set isn't the same as no set: it sends nothing, while Sync() without an argument
    // sends what is marked in the sheet.
    Sync(Settings::SyncInfoSet());
    EXPECT_THAT(All<TavroAction>(), IsEmpty());
    const Settings::SyncInfoSet map = Shown("Map");
    // A new log level must reach the client libraries, too, although the first sync has already prepared the service.
    settings->logLevel = Kelvane::CommonSdk::LogLevel::Debug;
    Sync(map);
    EXPECT_EQ(Kelvane::CommonSdk::LoggerManager::Instance().DefaultLogLevel(), settings->logLevel);
    EXPECT_THAT(All<TavroAction>(), IsEmpty());
    // Map arrives although its action isn't there, because Islands wasn't chosen. In the next test
    // Islands is chosen but held back, and then Map has to wait.
    EXPECT_EQ(All<TavroModification>().size(), 1u);
}

// An action whose row has changed since the preview waits for the next sync, and so does a modification that needs it.
TEST_F(SheetSyncTest, ARowThatHasChangedSinceThePreviewWaits) {
    // Each call makes new previews, so the call at the end of the test sees the changed row.
    const auto shown = [&] {
        Settings::SyncInfoSet both = Shown("Islands");
        both.merge(Shown("Map"));
        return both;
    };
    // Has to be taken before the change: this preview belongs to the value 9, while the sheet says
    // 10 when the sync runs.
    const Settings::SyncInfoSet before = shown();
    Replace("Actions", ",9\n", ",10\n");
    // Other messages may come as well, such as the one about Snow, so only these two are required.
    EXPECT_THAT(Sync(before),
                testing::IsSupersetOf({"TavroAction Islands waits for the next sync: the sheet has changed since the "
                                       "preview",
                                       "TavroModification Map waits for the next sync: its action \"Islands\" isn't "
                                       "there yet"}));
    EXPECT_THAT(All<TavroAction>(), IsEmpty());
    EXPECT_THAT(All<TavroModification>(), IsEmpty());
    // The new preview agrees with the sheet again, and one run is enough for the action and the
    // modification that needs it.
    Sync(shown());
    EXPECT_EQ(All<TavroAction>().size(), 1u);
    EXPECT_EQ(All<TavroModification>().size(), 1u);
}

// A modification for a misspelt segment must not reach all players, and a missing column must not remove anything.
TEST_F(SheetSyncTest, SlipsInTheSheetAreNotSent) {
    // Creates Map with its action first, so that the slips below have something they could spoil.
    Sync();
    const auto actionsOfMap = [&] { return *All<TavroModification>().at(0)->Actions; };
    const std::vector<std::string> before = actionsOfMap();
    ASSERT_EQ(before.size(), 1u);

    // The row for "New map" goes in above Map, whose own row keeps its link. Its action exists, so
    // the segment is the one thing wrong with it.
    Replace("Mods", "Map,TRUE", "New map,TRUE,,,5,Newcommers,Islands\nMap,TRUE");
    EXPECT_THAT(Sync(), Contains("Failed to create/update TavroModification: New map (no segment \"Newcommers\")"));
    EXPECT_EQ(All<TavroModification>().size(), 1u);

    // The last column is pushed out of the range that is read.
    Replace("Mods", "priority,cohort_names,", "priority,cohort_names,a,b,c,");
    // Three more commas keep the cells of Map under their headers, so the header's width is the
    // only thing that changes.
    Replace("Mods", "5,,\"", "5,,,,,\"");
    EXPECT_THAT(Sync(), Contains("Mods aren't sent: content/pexlar/sheets/plans/Mods.csv has no column "
                                 "\"action_names\" in A to I, which is what is read"));
    // Still the one action from the first sync. A missing column taken for an empty cell would
    // have cleared the list.
    EXPECT_EQ(actionsOfMap(), before);

    // The second cell is a JSON object, with its quotes doubled as CSV demands. The check goes
    // down into it, which is why the message names game.map.isLong and not just game.map.
    for (const auto &[cell, problem] :
         {std::pair("game.maxEpisodes,abc", "game.maxEpisodes: expected a number, found a text"),
          {"game.map,\"{\"\"isLong\"\":[]}\"", "game.map.isLong: expected true or false, found a list"}}) {
        Write("Actions", std::string("action_name,Sync Tavro,sub_type,path,value\nIslands,TRUE,config,") + cell + "\n");
        EXPECT_THAT(Sync(), Contains(problem));
    }
    // Neither wrong cell has replaced the 9 from the first sync.
    EXPECT_THAT(Json::Stringify(All<TavroAction>().at(0)->Template->TemplateInputs), HasSubstr("9"));
}

TEST_F(SheetSyncTest, ACopiedRowMakesSomethingNew) {
    Sync();
    const std::string id = *All<TavroModification>().at(0)->Id;
    // This is how the row of Map ends once the sync has written the link and the state into it.
    const std::string row = "/" + id + ",Setup,5,,\"Islands, Snow\"\n";
    const std::string sheet = ReadFile(FileOf("Mods"));
    const size_t begin = sheet.find("Map,TRUE"), end = sheet.find(row) + row.size();
    // The whole row with its line break. The copy below replaces its first three characters,
    // "Map", and keeps the rest, so for a moment two rows have a link to the same id.
    const std::string original = sheet.substr(begin, end - begin);
    const auto names = [&] {
        std::map<std::string, std::string> idsByName;
        for (const auto &mod : All<TavroModification>())
            idsByName[*mod->Name] = *mod->Id;
        return idsByName;
    };
    // The copied row stands above the original, and only the copy is marked for the sync.
    Write("Mods", Foundation::Replace(sheet, original,
                                      "Copy" + original.substr(3) + Foundation::Replace(original, "TRUE", "FALSE")));
    Sync();
    // If the link alone decided, the copy would have renamed Map, and there would still be one
    // modification.
    EXPECT_EQ(names().size(), 2u);
    EXPECT_EQ(names()["Map"], id);
    // The copied link has been replaced by one to the new resource, so the next sync can tell the
    // two rows apart.
    EXPECT_THAT(ReadFile(FileOf("Mods")), HasSubstr("/" + names()["Copy"] + ",Setup"));
}

TEST_F(SheetSyncTest, ARunThatFailsIsOverAndTellsWhy) {
    // No batch can be formed with a size of 0. The callback for the end must come even so, which
    // Sync itself checks.
    settings->batchSizePerPartition = 0;
    EXPECT_THAT(Sync(), Contains("Tavro asset sync is incomplete"));
}

TEST_F(SheetSyncTest, NothingIsWrittenWhereALookupFails) {
    // Puts the action and the modification in place, so that a second sync has something to look
    // up.
    Sync();
    backend.AddFault("GET /administration/staging/actions", StandIns::Fault::Status(500));
    EXPECT_THAT(Sync(), Contains("Tavro asset sync is incomplete"));
    // If the failed lookup passed for an empty list, Islands would be created a second time and
    // Map would lose its action.
    EXPECT_EQ(All<TavroAction>().size(), 1u);
    EXPECT_THAT(*All<TavroModification>().at(0)->Actions, testing::SizeIs(1));
}

TEST_F(SheetSyncTest, WithoutAnswersNoFurtherBatchIsSent) {
    // Makes a second modification ready to be sent besides Map, and with a batch size of 1 each
    // needs a request of its own.
    Replace("Mods", "Later,FALSE", "Later,TRUE");
    settings->batchSizePerPartition = 1;
    backend.AddFault("POST /administration/staging/modifications", StandIns::Fault::Lost());
    EXPECT_THAT(Sync(), Contains("The service doesn't answer. What is left of Mods isn't sent."));
    // One request for two waiting modifications shows that the second batch was held back.
    EXPECT_THAT(backend.Requests("POST /administration/staging/modifications"), testing::SizeIs(1));
    TakeErrors();
}

TEST_F(SheetSyncTest, WithoutTheServiceNothingIsSent) {
    // The path is given without a method, so reads and writes fail alike, and Always keeps it so
    // for the whole run.
    backend.AddFault("/administration/staging", StandIns::Fault::Status(500), StandIns::Backend::Always);
    EXPECT_THAT(Sync(),
                ElementsAre("The service doesn't answer, or refuses its key.", "Tavro asset sync is incomplete"));
    // The run ends with its first refused request, before it tries to send any row.
    EXPECT_THAT(backend.Requests("/administration/staging"), testing::SizeIs(1));
    TakeErrors();
}

TEST(SheetRows, ReleasedModificationsAndThoseWithoutAPriorityAreLeftAlone) {
    const auto existing = std::make_shared<TavroModification>();
    Settings::ModSyncInfo info;
    info.tavroResourceName = "Map";
    info.existingTavroResource = existing;
    const auto isValid = [&](const char *priority, const char *state) {
        const Dictionary row{{"cohort_names", ""}, {"priority", priority}};
        info.rowData = {row};
        info.TakeRow(row);
        // info shares this object, so IsValid sees the state set here, although it was assigned to
        // info before.
        existing->State = state;
        return info.IsValid();
    };
    // 1 is the lowest priority allowed, and PendingRelease still permits changes. The next two
    // lines keep the priority and change only the state.
    EXPECT_TRUE(isValid("1", "PendingRelease"));
    EXPECT_FALSE(isValid("1", "Released"));
    EXPECT_FALSE(isValid("1", "PendingRemove"));
    // Setup is the state that a sync leaves behind and can change later, so these two fail for
    // their priority: 0 is below 1, and "high" is no number.
    EXPECT_FALSE(isValid("0", "Setup"));
    EXPECT_FALSE(isValid("high", "Setup"));
}

}
