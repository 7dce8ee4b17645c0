/*
 * Runs the rename and duplicate dialogs as a user would, with text and keys posted to the input.
 * SetUp writes one text asset and the settings for the dialogs; the test then opens a dialog,
 * replies through Answer and looks at the files left behind.
 */
#include "LevelEditor/Inspectors/AssetDialogs.h"

#include "Engine/UI/PieceFixture.h"
#include "Foundation/Files.h"
#include "Hostside/Canvas/EventSystem.h"
#include "Hostside/Canvas/TextField.h"
#include "Hostside/Window/Input.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "LevelEditor/Files/TreeNode.h"
#include "LevelEditor/Workbench/Dialogs.h"

#include <gmock/gmock.h>

namespace LevelEditor {

namespace {

using Norvex::DesktopDialog;

struct AssetDialogsTest : Norvex::PieceTest {
    void SetUp() override {
        UseContent("ui/desktop");
        SceneObject::New("Events")->AddComponent<EventSystem>();
        settings->uiSettings.renameDialogTemplate =
            ContentLoader::Current().Load<Template>("ui/desktop/dialogs/Rename")->Root();
        // Lets the underscore through in typed names. The blank isn't listed, so Way out_2 becomes
        // Wayout_2.
        settings->uiSettings.defaultAllowedAssetPunctuation = {"_"};
        config->configDB = {settings.get()};
        PexlarConfig::SetInstance(config.get());
        WriteFile(Place("b1_Exit"), R"({ "type": "Norvex.TextAsset" })");
    }
    static std::filesystem::path Place(const std::string &name) {
        return ContentLoader::Current().Root() / "notes" / (name + ".json");
    }
    // The frames in between let the dialog open before the text arrives, take it in before the
    // key, and close before the test looks on.
    void Answer(std::string_view text, KeyCode key) {
        Step(2);
        Input::PostText(text);
        Step(2);
        Input::PostKey(key, true);
        Input::PostKey(key, false);
        Step(3);
    }

    const Owned<PexlarConfigMain> settings = Foundation::CreateAsset<PexlarConfigMain>();
    const Owned<PexlarConfig> config = Foundation::CreateAsset<PexlarConfig>();
};

}

TEST_F(AssetDialogsTest, TheTypedNameGoesToTheAssetOrItsCopy) {
    const auto node = std::make_shared<TreeNode>("");
    node->GUID = "notes/b1_Exit";
    const Transform *const place = canvas->GetTransform();
    int renamed = 0;
    const auto rename = [&] {
        PexlarUtils::DoRenameAssetWorkflow(place, node, "Rename?", "b1_", [&](const auto &) { ++renamed; });
    };
    rename();
    // The prefix b1_ is held back and stays out of the field; the rename below puts it in front of
    // the typed name again.
    EXPECT_EQ(DesktopDialog::Topmost()->GetComponentInChildren<TextField>(true)->Text(), "Exit_copy");
    Answer("Way#out", KeyCode::Escape);
    rename();
    Answer("Way out_2", KeyCode::Return);
    // Escape doesn't call back, so only the second rename counts.
    EXPECT_EQ(renamed, 1);
    EXPECT_EQ(DesktopDialog::ModalCount(), 0);
    EXPECT_FALSE(exists(Place("b1_Exit")));
    EXPECT_TRUE(exists(Place("b1_Wayout_2"))) << "a blank is no letter";

    node->GUID = "notes/b1_Wayout_2";
    std::optional<PexlarError> result;
    PexlarUtils::DoDuplicateAssetWorkflow(place, node, "Duplicate?", "", [&](const auto &given) { result = given; });
    Answer("Twin", KeyCode::Return);
    ASSERT_TRUE(result);
    EXPECT_EQ(Convert<Ref<DataAsset>>(result->data)->Identifier(), "notes/Twin");

    // The asset's name doesn't start with b2_, so no dialog opens.
    PexlarUtils::DoRenameAssetWorkflow(place, node, "Rename?", "b2_");
    EXPECT_EQ(DesktopDialog::ModalCount(), 0);
}

}
