#include "LevelEditor/LiveOps/PexlarTavroResourceCloner.h"

#include "Engine/UI/Desktop/DesktopDialog.h"
#include "Engine/UI/Desktop/DesktopFixture.h"
#include "Engine/UI/Desktop/PexlarDataTable.h"
#include "Hostside/Device/Device.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "StandIns/Backend/TestBackend.h"

namespace LevelEditor {
namespace {

using testing::HasSubstr;

// Clones "a" under three names, one of them twice, "b" not at all, and nothing else.
class TestCloner final : public PexlarTavroResourceClonerSettings {
public:
    std::vector<std::string> sales;

    ColumnHeaderInfo GetDataTableHeaderInfo() override { return {{"id", "name", "url"}, {90, 90, 90}, 0, 1, 2}; }
    std::vector<std::string> GetResourceDataRow(const TavroResourcePtr &resource, const std::string &name) override {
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
        if (name == "broken")
            throw ArgumentError("broken for good");
        return PexlarTavroManager::For(tavroEnvironment)->DoResourceOp(ResourceOp::Create, original->CloneNew(name));
    }
    ResultFuture AddToTrigger(const std::vector<std::shared_ptr<TavroAction>> &crmActions) override {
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
        for (const char *part : {"pexlar/fields", "pexlar/inspectors", "pexlar/pictures", "pexlar/keys"})
            UseContent(part);
        ContentLoader &content = ContentLoader::Current();
        main->uiSettings.saveUndoTemplate = content.Load<SaveUndoHelper>("pexlar/inspectors/SaveUndo");
        main->uiSettings.infoListDialogTemplate = content.Load<Template>("ui/desktop/dialogs/InfoList")->Root();
        main->tavroEnvironments.push_back({.baseTavroResourceURL = "{server}/console"});
        config->configDB = {main.get()};
        PexlarConfig::SetInstance(config.get());
    }

    std::string Make(const char *name) {
        const auto action = TavroAction::Create("tarrowby", name, "prefabSale", Tavro::Template::Create("raw", {}), {});
        const ResultFuture made =
            PexlarTavroManager::For(settings->tavroEnvironment)->DoResourceOp(ResourceOp::Create, action);
        Step(30);
        return *made->Value().data.Unbox<WrittenResource>()->resource->Id;
    }
    std::string ConsoleText() {
        console->CopyToClipboard();
        return Device::Clipboard();
    }

    TestBackend backend;
    const Owned<PexlarConfigMain> main = CreateAsset<PexlarConfigMain>();
    const Owned<PexlarConfig> config = CreateAsset<PexlarConfig>();
    const Owned<TestCloner> settings = CreateAsset<TestCloner>();
    Norvex::PexlarConsoleLogger *console = nullptr;
};

TEST_F(ClonerTest, EachNameMakesOneCloneAndFailuresStayAlone) {
    settings->logLevel = Kelvane::CommonSdk::LogLevel::Info;
    settings->batchSizePerPartition = 2;
    settings->resourceUrlsStaging = Make("a") + "\n" + Make("b");
    auto &inspector = DesktopTest::Make<PexlarTavroResourceCloner>(R"({"template": "pexlar/inspectors/Cloner"})");
    console = inspector.GetComponentInChildren<Norvex::PexlarConsoleLogger>();
    inspector.Initialize(settings.get(), config.get());
    EXPECT_FALSE(inspector.IsInteractable());
    Step(60);
    EXPECT_TRUE(inspector.IsInteractable());
    EXPECT_THAT(ConsoleText(), AllOf(HasSubstr("Invalid new name for resource a:"),
                                     HasSubstr("No new name generated for resource b:")));
    const auto *const table = inspector.GetComponentInChildren<Norvex::PexlarDataTable>();
    EXPECT_EQ(table->ItemsCount(), 4);

    inspector.OnPreview();
    Step(30);
    ASSERT_TRUE(Norvex::DesktopDialog::Topmost());
    Norvex::DesktopDialog::Topmost()->Press("Ok");
    Step(200);
    EXPECT_TRUE(inspector.IsInteractable());
    EXPECT_THAT(ConsoleText(),
                AllOf(HasSubstr("Batch 2"), HasSubstr("broken for good"), HasSubstr("Create a2"),
                      HasSubstr("Trying to create resource with identical name and type: TavroAction_a1")));
    EXPECT_THAT(settings->sales, testing::ElementsAre("a1", "a2", "a1"));
    EXPECT_THAT((*table->DataSource())[0]->fields[2]->ToString(), HasSubstr("/console/adjustments/actions/"));
}

}
}
