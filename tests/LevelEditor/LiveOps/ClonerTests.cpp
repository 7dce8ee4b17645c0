/*
 * Runs the resource cloner against a test backend. The first test drives the whole tool: it loads
 * resources, plans names, shows a preview and clones in batches, with TestCloner supplying the
 * names and failures. The other tests call WendalTavroResourceClonerSettings directly to check
 * names, changed inputs and the actions that belong to a modification. There, BeginRun has to come
 * before the cloning, and frames have to be stepped before the result of a future is read.
 */
#include "LevelEditor/LiveOps/PexlarTavroResourceCloner.h"

#include "Engine/UI/Desktop/DesktopDialog.h"
#include "Engine/UI/Desktop/DesktopFixture.h"
#include "Engine/UI/Desktop/PexlarDataTable.h"
#include "Foundation/Files.h"
#include "Foundation/Json.h"
#include "Hostside/Device/Device.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "LevelEditor/ProjectHooks/WendalTavroResourceClonerSettings.h"
#include "StandIns/Backend/TestBackend.h"

namespace LevelEditor {
namespace {

using testing::HasSubstr;
using TemplateSale = WendalTavroResourceClonerSettings::TemplateSaleSettings;

// Clones only the resource "a", under several names. One of these is empty, one comes twice, and "broken" throws an
// error.
class TestCloner final : public PexlarTavroResourceClonerSettings {
public:
    std::vector<std::string> sales;

    ColumnHeaderInfo GetDataTableHeaderInfo() override { return {{"id", "name", "url"}, {90, 90, 90}, 0, 1, 2}; }
    std::vector<std::string> GetResourceDataRow(const TavroResourcePtr &resource, const std::string &name) override {
        // The URL cell starts empty. The cloner fills it in once the clone exists, which the first
        // test checks in field 2.
        return {*resource->Id, name, ""};
    }
    void GetGSheetData() override {}
    std::vector<std::string> GetNewResourceNames(const TavroResourcePtr &resource, bool) override {
        return resource->Name == "a" ? std::vector<std::string>{"a1", "broken", "", "a2", "a1"}
                                     : std::vector<std::string>();
    }
    std::string GetPreviewDescription(const std::string &name, const TavroResourcePtr &) override { return name; }
    std::string GetSuccessfulOpLogMessage(ResourceOp op, const TavroResourcePtr &made) override {
        return NameOf(op) + " " + *made->Name;
    }
    ResultFuture CloneTavroResource(const TavroResourcePtr &original, const std::string &name, const ResourcesByKind &,
                                    const HousedAssets &, LogParents &, int32_t) override {
        // This throws before there is a future, so the cloner has to catch exceptions from the
        // call itself as well as handle failed results.
        if (name == "broken")
            throw ArgumentError("broken for good");
        return PexlarTavroManager::For(tavroEnvironment)->DoResourceOp(ResourceOp::Create, original->CloneNew(name));
    }
    ResultFuture AddToTrigger(const std::vector<std::shared_ptr<TavroAction>> &crmActions) override {
        // Keeps the names of the actions that reach this step, so that a test can see which clones
        // counted as made. The null returned below means that there is nothing to wait for.
        for (const auto &action : crmActions)
            sales.push_back(*action->Name);
        return nullptr;
    }
    std::vector<std::string> GetHousedAssetIds(const TavroResourcePtr &) override { return {}; }
    bool IsValidHousedAsset(const TavroResourcePtr &) override { return true; }

    static void Describe(TypeDescription<TestCloner> type) { type.Base<PexlarTavroResourceClonerSettings>(); }
};
DESCRIBED_TYPE(TestCloner, "ClonerTests.TestCloner")

class ClonerTest : public Norvex::DesktopTest {
protected:
    ClonerTest() {
        Folders::SetRoot(std::filesystem::path(testing::TempDir()) / "cloner");
        for (const char *part :
             {"pexlar/fields", "pexlar/inspectors", "pexlar/tools", "pexlar/pictures", "pexlar/keys"})
            UseContent(part);
        ContentLoader &content = ContentLoader::Current();
        main->uiSettings.saveUndoTemplate = content.Load<SaveUndoHelper>("pexlar/inspectors/SaveUndo");
        main->uiSettings.infoListDialogTemplate = content.Load<Template>("ui/desktop/dialogs/InfoList")->Root();
        main->tavroEnvironments.push_back({.baseTavroResourceURL = "{server}/console"});
        config->configDB = {main.get()};
        PexlarConfig::SetInstance(config.get());
    }

    // Creates an action on the backend and returns its id. The request is completed by stepping
    // frames, so the value may be read only after Step. The name hides the fixture's own Make,
    // which is why the test calls DesktopTest::Make in full.
    std::string Make(const char *name) {
        const auto action = TavroAction::Create("tarrowby", name, "prefabSale", Tavro::Template::Create("raw", {}), {});
        const ResultFuture made =
            PexlarTavroManager::For(settings->tavroEnvironment)->DoResourceOp(ResourceOp::Create, action);
        Step(30);
        return *made->Value().data.Unbox<WrittenResource>()->resource->Id;
    }
    // Reads the console by way of the clipboard, so it overwrites what was there. The console
    // pointer must have been set by the test.
    std::string ConsoleText() {
        console->CopyToClipboard();
        return Device::Clipboard();
    }

    // Declared first and so destroyed last, after the configuration and the settings that were
    // used with it.
    TestBackend backend;
    const Owned<PexlarConfigMain> main = CreateAsset<PexlarConfigMain>();
    const Owned<PexlarConfig> config = CreateAsset<PexlarConfig>();
    const Owned<TestCloner> settings = CreateAsset<TestCloner>();
    Norvex::PexlarConsoleLogger *console = nullptr;
};

TEST_F(ClonerTest, EachNameMakesOneCloneAndFailuresStayAlone) {
    settings->logLevel = Kelvane::CommonSdk::LogLevel::Info;
    // The five names for "a" without the empty one leave four rows, so batches of two need a
    // second batch.
    settings->batchSizePerPartition = 2;
    settings->resourceUrlsStaging = Make("a") + "\n" + Make("b");
    auto &inspector = DesktopTest::Make<PexlarTavroResourceCloner>(R"({"template": "pexlar/tools/cloner/Cloner"})");
    console = inspector.GetComponentInChildren<Norvex::PexlarConsoleLogger>();
    inspector.Initialize(settings.get(), config.get());
    // The tool stays locked until the listed resources have been loaded.
    EXPECT_FALSE(inspector.IsInteractable());
    Step(60);
    EXPECT_TRUE(inspector.IsInteractable());
    EXPECT_THAT(ConsoleText(), AllOf(HasSubstr("Invalid new name for resource a:"),
                                     HasSubstr("No new name generated for resource b:")));
    const auto *const table = inspector.GetComponentInChildren<Norvex::PexlarDataTable>();
    // The rows are a1, broken, a2 and a1 again. The empty name and the resource b, which got no
    // names, add none.
    EXPECT_EQ(table->ItemsCount(), 4);

    inspector.OnPreview();
    Step(30);
    auto *const preview = Norvex::DesktopDialog::Topmost();
    ASSERT_TRUE(preview);
    preview->GetComponentInChildren<Norvex::PexlarConsoleLogger>()->CopyToClipboard();
    // The preview plans the first a1 and already marks the second one as skipped.
    EXPECT_THAT(Device::Clipboard(), AllOf(HasSubstr("[CREATE] a1"), HasSubstr("[SKIP] a1: it needs another name")));
    // The cloning starts only when the preview is confirmed.
    preview->Press("Ok");
    Step(200);
    EXPECT_TRUE(inspector.IsInteractable());
    // The error of "broken" in the first batch must not keep a2 from being made, and the repeated
    // a1 is reported as a duplicate.
    EXPECT_THAT(ConsoleText(),
                AllOf(HasSubstr("Batch 2"), HasSubstr("broken for good"), HasSubstr("Create a2"),
                      HasSubstr("Trying to create resource with identical name and type: TavroAction_a1")));
    // Only clones that were made get here, each of them once.
    EXPECT_THAT(settings->sales, testing::ElementsAre("a1", "a2"));
    EXPECT_THAT((*table->DataSource())[0]->fields[2]->ToString(), HasSubstr("/console/adjustments/actions/"));
}

TEST_F(ClonerTest, ClonedEventsAndSalesGetTheirNewTimes) {
    const auto wendal = CreateAsset<WendalTavroResourceClonerSettings>();
    // The space is dropped and an underscore goes in front, so names end in "_Jul2".
    wendal->nameUpdateInfo.valueSuffix = "Jul 2";
    wendal->gemSettings.until = 9;
    TemplateSale &sale = wendal->templateSaleSettings;
    sale.startTime = 5;
    sale.endTime = 8;
    // A run time of 0 is worked out from the other two: 8 - 5 = 3.
    sale.runTime = 0;
    sale.expressions = {"payer"};
    // A limit of 0 leaves the original's value alone, so the total of 3 stays, while the session
    // limit of 5 is added.
    sale.completedLimits = {.allTotal = 0, .sessionTotal = 5};
    const auto art = CreateAsset<Norvex::TextAsset>();
    // The art is merged into the sale's data. The colour is replaced, null keeps the original size
    // of 2, and the list of steps is replaced as a whole instead of being merged entry by entry.
    art->SetLines({R"({"banner": {"colour": "red", "size": null}, "steps": [3]})"});
    sale.artSettingsJson = art.get();
    // Clones an action, and returns the inputs of the clone.
    const auto clone = [&](const char *type, const std::string &inputs) {
        const auto content = Tavro::Template::Create("raw", Json::Parse(inputs).AsDictionary());
        const auto original = TavroAction::Create("tarrowby", "a", type, content, {});
        original->Id = "1";
        WendalTavroResourceClonerSettings::LogParents lines;
        // A run has to be begun with the manager of the same environment before anything is
        // cloned.
        wendal->BeginRun(*PexlarTavroManager::For(wendal->tavroEnvironment));
        const ResultFuture made = wendal->CloneTavroResource(original, "b", {}, {}, lines, 0);
        Step(30);
        // The original must keep its inputs, so the changes may be made only to a copy.
        EXPECT_EQ(Json::Stringify(original->Template->TemplateInputs), inputs);
        const auto written = made->Value().data.Unbox<WrittenResource>()->resource;
        return Json::Stringify(std::dynamic_pointer_cast<TavroAction>(written)->Template->TemplateInputs);
    };
    // The event's id gets the suffix and the end time changes from 2 to 9, while the start time
    // stays.
    EXPECT_EQ(clone("gemEvent", R"({"eventId":"e","triggers":{"repeat":{"startCadence":{"dtstart":1,"until":2}}}})"),
              R"({"eventId":"e_Jul2","triggers":{"repeat":{"startCadence":{"dtstart":1,"until":9}}}})");
    // Only the quest entry gets the suffix; the plain entry "a" is copied as it is.
    EXPECT_EQ(clone("configChange", R"({"deltas":[["a",1],["__gs.quests.q",{}]]})"),
              R"({"deltas":[["a",1],["__gs.quests.q_Jul2",{}]]})");
    // The timer limit and the cooldowns have no value in the settings, and the clone loses them.
    // The limits, in contrast, are merged with those of the original.
    EXPECT_EQ(clone("prefabSale", R"({"startTime":1,"endTime":2,"runTime":1,"maxTimerStarts":4,)"
                                  R"("completedLimits":{"all":{"total":3}},"completedCooldowns":{"all":{"total":3}},)"
                                  R"("data":{"banner":{"colour":"blue","size":2},"steps":[1,2]}})"),
              R"({"startTime":5,"endTime":8,"runTime":3,"expressions":["payer"],)"
              R"("completedLimits":{"all":{"total":3},"session":{"total":5}},)"
              R"("data":{"banner":{"colour":"red","size":2},"steps":[3]}})");
}

TEST_F(ClonerTest, AModificationKeepsItsActionsWhereOneOfThemCantBeCloned) {
    const auto wendal = CreateAsset<WendalTavroResourceClonerSettings>();
    std::vector<std::string> lines;
    // Collects the log lines, since the reason for a failed action is told there and not in the
    // modification's result.
    wendal->SetLogAction([&](std::string_view line, const auto &) { lines.emplace_back(line); });
    const auto mod = std::make_shared<TavroModification>();
    mod->Id = "mod";
    mod->Name = "Sale";
    mod->Actions = std::vector<std::string>{"a", "b"};
    WendalTavroResourceClonerSettings::HousedAssets housed;
    for (const char *const id : {"a", "b"}) {
        const auto action = TavroAction::Create("tarrowby", id, "gift", Tavro::Template::Create("raw", {}), {});
        action->Id = id;
        // Keyed by the modification's id, then by the action's id. Each entry holds the action and
        // the name for its clone, such as "a2".
        housed["mod"][id] = {action, std::string(id) + "2"};
    }
    // Clones the modification under this name and returns the ids of the actions that the written
    // clone refers to. Each call begins a new run, so no clones are carried over from the call
    // before.
    const auto actionsOfClone = [&](const char *name) {
        WendalTavroResourceClonerSettings::LogParents parents;
        wendal->BeginRun(*PexlarTavroManager::For(wendal->tavroEnvironment));
        const ResultFuture made = wendal->CloneTavroResource(mod, name, {}, housed, parents, 0);
        Step(60);
        const auto written = made->Value().data.Unbox<WrittenResource>()->resource;
        return Tavro::OrEmpty(std::dynamic_pointer_cast<TavroModification>(written)->Actions);
    };
    EXPECT_THAT(actionsOfClone("Sale 2"), testing::AllOf(testing::SizeIs(2), testing::Not(testing::Contains("a"))));
    // One of the two requests that create actions fails. The modification is still made, but with
    // both original actions: a mixture of old and new ones would be a half-changed sale.
    backend.AddFault("POST /administration/staging/actions", StandIns::Fault::Status(400));
    EXPECT_THAT(actionsOfClone("Sale 3"), testing::ElementsAre("a", "b"));
    EXPECT_THAT(lines,
                testing::IsSupersetOf(
                    {HasSubstr("[Housed] Failed to clone/update housed asset for mod 'Sale 3': Check http error"),
                     HasSubstr("Errors with Cloned/Updated housed actions; unchanged actions in mod Sale 3")}));
}

TEST_F(ClonerTest, EachActionIsClonedOnceInARunAndNeverIntoItself) {
    const auto wendal = CreateAsset<WendalTavroResourceClonerSettings>();
    // Begun once, outside the lambda, so that both modifications belong to the same run. That is
    // what lets the second one reuse the clone made for the first.
    wendal->BeginRun(*PexlarTavroManager::For(wendal->tavroEnvironment));
    WendalTavroResourceClonerSettings::HousedAssets housed;
    const auto clone = [&](const char *name) {
        const auto mod = std::make_shared<TavroModification>();
        mod->Id = name;
        mod->Name = name;
        // "shared" gets a new name, while "same" would be cloned under the name it already has.
        for (const auto &[id, newName] : {std::pair("shared", "shared 2"), {"same", "same"}}) {
            const auto action = TavroAction::Create("tarrowby", id, "gift", Tavro::Template::Create("raw", {}), {});
            action->Id = id;
            housed[name][id] = {action, newName};
        }
        WendalTavroResourceClonerSettings::LogParents parents;
        const ResultFuture made = wendal->CloneTavroResource(mod, std::string(name) + " 2", {}, housed, parents, 0);
        Step(60);
        const auto written = made->Value().data.Unbox<WrittenResource>()->resource;
        return Tavro::OrEmpty(std::dynamic_pointer_cast<TavroModification>(written)->Actions);
    };
    const std::vector<std::string> first = clone("a");
    // The first action is replaced by its clone. The second keeps its id, since its new name is
    // its own.
    EXPECT_THAT(first, testing::ElementsAre(testing::Ne("shared"), "same"));
    EXPECT_EQ(clone("b"), first);
    // Two modifications with two actions each lead to a single new action.
    EXPECT_THAT(backend.Requests("POST /administration/staging/actions"), testing::SizeIs(1));
}

TEST_F(ClonerTest, ASheetPlansCopiesOfASaleForManyDays) {
    const auto wendal = CreateAsset<WendalTavroResourceClonerSettings>();
    // The suffix is the fallback for names in which no date can be replaced.
    wendal->nameUpdateInfo.valueSuffix = "copy";
    const auto sale = std::make_shared<TavroAction>();
    sale->Type = "prefabSale";
    const auto names = [&](const char *original) {
        sale->Name = original;
        return wendal->GetNewResourceNames(sale);
    };
    // The date replaces the sixth and seventh parts between dashes. With one part fewer, the date
    // isn't in that place and the name gets the suffix. The same happens if the date is already
    // the wanted one, since the clone would otherwise have the original's name.
    wendal->templateSaleSettings.templateSaleDate = "07-14";
    EXPECT_THAT(names("a-b-c-d-e-06-01-h-i"), testing::ElementsAre("a-b-c-d-e-07-14-h-i"));
    EXPECT_THAT(names("a-b-c-d-06-01-h-i"), testing::ElementsAre("a-b-c-d-06-01-h-i_copy"));
    EXPECT_THAT(names("a-b-c-d-e-07-14-h-i"), testing::ElementsAre("a-b-c-d-e-07-14-h-i_copy"));

    ContentLoader::SetFolder(std::filesystem::path(testing::TempDir()) / "schedule");
    // The sheet's id is the folder and the tab's name is the file. The row for 07-16 is active but
    // has no suffix, and the one for 07-17 is inactive, so neither gives a name.
    WriteFile(std::filesystem::path(testing::TempDir()) / "schedule/pexlar/sheets/plans/Days.csv",
              "Active,date,ActionSuffix,Art,UnixStartTime,UnixEndTime\n"
              "TRUE,07-15,red,content/art/Roses.json,86400000,\n"
              "TRUE,07-16,,,,\n"
              "FALSE,07-17,blue,,,\n"
              "TRUE,07-18,green,,,\n");
    auto &sheet = wendal->templateSaleSettings.gSheetDailyRotatingSchedule;
    sheet.sheetId = "plans";
    sheet.tabName = "Days";
    // The schedule has to be read before names are asked for. From then on, its rows decide the
    // names instead of the single date set above.
    wendal->GetGSheetData();
    // The suffix of the row takes the place of "_old" instead of being added to it.
    EXPECT_THAT(names("a-b-c-d-e-06-01-h-i_old"),
                testing::ElementsAre("a-b-c-d-e-07-15-h-i_red", "a-b-c-d-e-07-18-h-i_green"));
    // The planned name leads back to its row in the schedule. The table shows the art without
    // folder and extension, and the description shows a missing time as a dash.
    EXPECT_EQ(wendal->GetResourceDataRow(sale, "a-b-c-d-e-07-15-h-i_red")[7], "Roses");
    EXPECT_THAT(wendal->GetPreviewDescription("a-b-c-d-e-07-18-h-i_green", sale),
                HasSubstr("(Schedule - Date: 07-18, Suffix: green, Art: , StartTime: -, EndTime: -)"));
}

}
}
