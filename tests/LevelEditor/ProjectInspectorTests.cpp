/*
 * Starts the project inspector on a small content folder and checks what its trees, dialogs and
 * files show after a user's steps. The fixture writes the notes, fills in the user's settings and
 * the configuration, builds the manager from its template and then takes the current inspector
 * from it. The tests act through the manager or the inspector and read the outcome from the rows,
 * the selected node or the disk. The user settings are one shared instance, so a change to them
 * affects whatever reads them next.
 */
#include "LevelEditor/Project/ProjectInspector.h"

#include "Engine/UI/Desktop/DesktopDialog.h"
#include "Engine/UI/Desktop/DesktopTabs.h"
#include "Engine/UI/PieceFixture.h"
#include "Foundation/Files.h"
#include "Hostside/Canvas/EventSystem.h"
#include "Hostside/Scene/Stage.h"
#include "Hostside/Window/WindowClosing.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "LevelEditor/Configuration/UserSettingsDefinition.h"
#include "LevelEditor/Files/PexlarAssetDatabase.h"
#include "LevelEditor/Inspectors/AbstractInspectorController.h"
#include "LevelEditor/Project/ProjectInspectorManager.h"

#include <gmock/gmock.h>

namespace LevelEditor {

namespace {

using Norvex::DesktopDialog;
using Norvex::TreeView;
using testing::ElementsAre;

// A small project, shown with the workbench's own templates.
struct ProjectInspectorTest : Norvex::PieceTest {
    void SetUp() override {
        for (const char *part : {"ui/desktop", "pexlar/project", "pexlar/pictures", "pexlar/notes"})
            UseContent(part);
        SceneObject::New("Events")->AddComponent<EventSystem>();
        // "honey" occurs in three of these names, at different depths, which gives the search
        // tests their hits. Level 10 is written before level 9, so the order of the rows has to
        // come from sorting.
        for (const char *name : {"level 10", "level 9", "bees/honey", "bees/wax/honeycomb", "milk/honey cake"})
            WriteFile(ContentLoader::Current().Root() / "notes" / (std::string(name) + ".json"),
                      R"({ "type": "Norvex.TextAsset" })");
        UserSettingsDefinition &user = UserSettingsDefinition::Instance();
        user.userRoles = {"QA"};
        user.name = "mk";
        user.doFTUE = false;
        user.releaseVersionShown = 1;
        // The user is QA, so the notes are listed and the secret root, whose roles are replaced
        // below by Dev alone, is not. The workspace root appears as the rows "mk" and "Staging"
        // instead of under its own name.
        settings->rootDirectories = {Root("content/notes"), Root("content/secret"), Root("content/desk")};
        settings->rootDirectories[1].availableTo = {UserRole::Dev};
        settings->rootDirectories[2].isWorkspace = true;
        AssetTypeInfo text;
        text.assetType = "TextAsset";
        text.availableTo = {UserRole::QA};
        text.editCapability = {AssetEditCapability::Inspectable, AssetEditCapability::Searchable};
        settings->assetTypes = {text};
        settings->folderTypeInfo = text;
        settings->folderTypeInfo.assetType = "folder";
        settings->defaultSearchSubRoots = subRoots.get();
        // Search results get a row for bees because it is listed here. The blank line adds none.
        subRoots->SetLines({"content/notes/bees", ""});
        config->configDB = {settings.get()};
        PexlarConfig::SetInstance(config.get());
        manager = &Make<ProjectInspectorManager>(R"({ "template": "pexlar/project/Project" })");
        manager->Initialize(config.get());
        Step(2);
        inspector = manager->CurrentProjectInspector();
    }
    static RootDirectoryInfo Root(std::string name) {
        RootDirectoryInfo root;
        root.directoryName = std::move(name);
        root.availableTo = {UserRole::QA};
        return root;
    }
    // The names of all rows, from the top down.
    static std::vector<std::string> Rows(TreeView &tree) {
        std::vector<std::string> names;
        for (int row = 0; row < tree.ItemsCount(); ++row)
            names.push_back(TreeView::As<TreeNode>(tree.ItemAt(row))->NodeName());
        return names;
    }

    const Owned<PexlarConfigMain> settings = Foundation::CreateAsset<PexlarConfigMain>();
    const Owned<PexlarConfig> config = Foundation::CreateAsset<PexlarConfig>();
    const Owned<Norvex::TextAsset> subRoots = Foundation::CreateAsset<Norvex::TextAsset>();
    ProjectInspectorManager *manager = nullptr;
    ProjectInspector *inspector = nullptr;
};

}

TEST_F(ProjectInspectorTest, WhatIsOpenAndSelectedStaysSoWhenFilesChange) {
    TreeView &tree = *inspector->ProjectTreeView();
    EXPECT_THAT(Rows(tree), ElementsAre("notes", "mk", "Staging"));
    EXPECT_TRUE(PexlarAssetDatabase::IsValidFolder("content/desk/Users/mk"));

    inspector->SelectTreeViewItem({"notes", "bees", "honey"});
    // Selecting honey opens notes and bees on the way, while wax and milk stay closed. Folders
    // come before files, and numbers in names are compared by value, so level 9 precedes level 10.
    const std::vector<std::string> open{"notes",   "bees",     "wax", "honey",  "milk",
                                        "level 9", "level 10", "mk",  "Staging"};
    EXPECT_EQ(Rows(tree), open);
    // Folders made while reloading is off must not disturb the rows. They appear once it is on
    // again.
    manager->DisableHierarchyReload();
    for (const char *name : {"added", "also"})
        PexlarAssetDatabase::CreateFolder("content/notes", name);
    EXPECT_EQ(Rows(tree), open);
    manager->EnableHierarchyReload(true);
    std::vector<std::string> changed = open;
    changed.insert(changed.begin() + 1, {"added", "also"});
    EXPECT_EQ(Rows(tree), changed);
    EXPECT_EQ(inspector->selectedNode()->AssetPath(), "content/notes/bees/honey.json");

    // milk exists but holds no "Missing", so the selection ends at the deepest node that was
    // found.
    inspector->SelectTreeViewItem({"notes", "milk", "Missing"});
    EXPECT_EQ(inspector->selectedNode()->RootPath(), "content/notes/milk");
    EXPECT_EQ(inspector->refreshContext, ProjectInspector::RefreshContext::Normal);

    UserSettingsDefinition::Instance().onlyShowWorkspaceDir = true;
    manager->ForceReloadProjectHierarchy();
    EXPECT_THAT(Rows(tree), ElementsAre("mk", "Staging"));
    // The workspace rows depend on the user's name. With the notes hidden as well, nothing is
    // left.
    UserSettingsDefinition::Instance().name = "";
    manager->ForceReloadProjectHierarchy();
    EXPECT_THAT(Rows(tree), ElementsAre());
}

TEST_F(ProjectInspectorTest, ResultsAreGroupedAndLeadBackToTheProject) {
    inspector->OnFilterFilesStringChange("honey");
    inspector->OnFilterFilesStringSubmit("honey");
    TreeView &found = *inspector->CurrentTreeView();
    // The bees group starts closed. Once opened it also shows honeycomb, though that lies deeper,
    // in bees/wax. milk gets no row of its own, so its cake stands directly under notes.
    const std::vector<std::string> results{"notes", "bees", "honey cake"};
    EXPECT_EQ(Rows(found), results);
    found.Expand(found.ItemAt(1));
    EXPECT_THAT(Rows(found), ElementsAre("notes", "bees", "honey", "honeycomb", "honey cake"));
    const auto &answer = *inspector->GetTransform()->Find("Project/Found/Answer")->GetComponent<Label>();
    inspector->OnFilterFilesStringSubmit("nothing like it");
    EXPECT_THAT(Rows(found), ElementsAre());
    EXPECT_EQ(answer.Text(), "Nothing found for \"nothing like it\"");
    // The hits for honey lie in the notes, outside the workspace, so the same search now finds
    // nothing.
    UserSettingsDefinition::Instance().onlyShowWorkspaceDir = true;
    inspector->OnFilterFilesStringSubmit("honey");
    EXPECT_EQ(answer.Text(), "Nothing found for \"honey\"");
    UserSettingsDefinition::Instance().onlyShowWorkspaceDir = false;

    inspector->OnFilterFilesStringSubmit("honey");
    found.Expand(found.ItemAt(1));
    // With bees open the rows are notes 0, bees 1, honey 2, honeycomb 3 and honey cake 4.
    found.SetSelectedIndex(3);
    // Emptying the filter brings back the project tree and carries the selection over, although
    // wax was never opened there.
    inspector->OnFilterFilesStringChange("");
    EXPECT_EQ(inspector->CurrentTreeView(), inspector->ProjectTreeView());
    EXPECT_EQ(inspector->selectedNode()->AssetPath(), "content/notes/bees/wax/honeycomb.json");
}

TEST_F(ProjectInspectorTest, AFavoriteFromAmongTheResultsIsThereAfterwards) {
    settings->rootDirectories.insert(settings->rootDirectories.begin(), Root(std::string(TreeNode::FAVORITES_FOLDER)));
    manager->ForceReloadProjectHierarchy();
    TreeView &tree = *inspector->ProjectTreeView();
    inspector->OnFilterFilesStringChange("honey");
    manager->ModifyFavorites({PexlarAssetDatabase::AssetPathToGUID("content/notes/bees/honey.json")}, true);
    inspector->OnFilterFilesStringChange("");
    tree.Expand(tree.ItemAt(0));
    EXPECT_THAT(Rows(tree), ElementsAre(TreeNode::FAVORITES_FOLDER, "honey", "notes", "mk", "Staging"));
}

TEST_F(ProjectInspectorTest, UnsavedChangesAreNeverLost) {
    for (const char *part : {"pexlar/inspectors", "pexlar/fields"})
        UseContent(part);
    const auto model = [](const char *name) { return ContentLoader::Current().Load<Template>(name)->Root(); };
    // The text type has no inspector after SetUp. It has to get one before a note is selected.
    settings->assetTypes[0].inspector = model("pexlar/inspectors/Plain")->GetComponent<AbstractInspectorController>();
    settings->uiSettings.saveUndoTemplate = model("pexlar/inspectors/SaveUndo")->GetComponent<SaveUndoHelper>();
    inspector->SelectTreeViewItem({"notes", "level 9"});
    Step(2);
    AbstractInspectorController &edited = *inspector->GetCurrentInspector();
    // The lines are set on the asset itself, past the inspector, so SetDirty has to report the
    // change.
    dynamic_cast<Norvex::TextAsset &>(*edited.assetToEdit).SetLines({"Bring milk"});
    edited.SetDirty();

    const std::filesystem::path file = ContentLoader::Current().Root() / "notes/level 9.json";
    const std::string before = ReadFile(file);
    // A lone brace is not valid JSON. The save is refused and the edit stays pending. The old text
    // is put back afterwards so that the later save can go through.
    WriteFile(file, "{");
    manager->OnForceSaveAssets();
    EXPECT_THAT(TakeErrors().back(), testing::HasSubstr("Not saved: level 9"));
    EXPECT_TRUE(inspector->HasUnsavedChanges());
    WriteFile(file, before);

    // Leaving a note with unsaved changes asks first. Cancel must keep both the node and the very
    // same inspector object, which still holds the edit.
    inspector->SelectTreeViewItem({"notes", "level 10"});
    EXPECT_TRUE(DesktopDialog::Topmost()->Press("Cancel"));
    Step(2);
    EXPECT_EQ(inspector->selectedNode()->NodeName(), "level 9");
    EXPECT_EQ(inspector->GetCurrentInspector(), &edited);

    // Closing is refused at first and the user is asked. Choosing Save writes the file and then
    // asks the stage to quit, so the window need not be closed a second time.
    EXPECT_FALSE(WindowClosing::IsAllowed());
    EXPECT_TRUE(DesktopDialog::Topmost()->Press("Save"));
    EXPECT_TRUE(Stage::Current().IsAskedToQuit());
    EXPECT_THAT(ReadFile(file), testing::HasSubstr("Bring milk"));
    EXPECT_TRUE(WindowClosing::IsAllowed());
}

TEST_F(ProjectInspectorTest, ADamagedFileStaysInSightAndSaysWhatIsWrong) {
    for (const char *part : {"pexlar/inspectors", "pexlar/fields"})
        UseContent(part);
    const auto model = [](const char *name) { return ContentLoader::Current().Load<Template>(name)->Root(); };
    settings->assetTypes[0].inspector = model("pexlar/inspectors/Plain")->GetComponent<AbstractInspectorController>();
    settings->uiSettings.saveUndoTemplate = model("pexlar/inspectors/SaveUndo")->GetComponent<SaveUndoHelper>();
    const std::filesystem::path file = ContentLoader::Current().Root() / "notes/level 9.json";
    const std::string before = ReadFile(file);
    const auto write = [&](const std::string &text) {
        WriteFile(file, text);
        PexlarAssetDatabase::Refresh();
        Step(2);
    };
    // A hidden label counts as no problem, whatever text it still holds.
    const auto problem = [&] {
        const Label *const label = inspector->GetTransform()->Find("Asset/Problem")->GetComponent<Label>();
        return label->IsActiveAndEnabled() ? label->Text() : "";
    };
    inspector->SelectTreeViewItem({"notes", "level 9"});
    Step(2);
    const std::vector<std::string> rows = Rows(*inspector->ProjectTreeView());
    write("{\n \"type\": }");
    EXPECT_THAT(TakeErrors(), testing::Not(testing::IsEmpty()));
    EXPECT_EQ(Rows(*inspector->ProjectTreeView()), rows);
    // The value is missing on the second line of the text. The path contains no 2, so that digit
    // must come from elsewhere in the message.
    EXPECT_THAT(problem(), testing::AllOf(testing::HasSubstr("content/notes/level 9.json"), testing::HasSubstr("2")));
    EXPECT_FALSE(inspector->GetCurrentInspector());
    write(before);
    EXPECT_EQ(problem(), "");
    ASSERT_TRUE(inspector->GetCurrentInspector());

    // The user's changes survive while the file is damaged.
    dynamic_cast<Norvex::TextAsset &>(*inspector->GetCurrentInspector()->assetToEdit).SetLines({"Bring milk"});
    inspector->GetCurrentInspector()->SetDirty();
    // Here the damage comes while an edit is pending. Once the old text is back, the edit must
    // still be there and a save must bring it to disk.
    write("{");
    TakeErrors();
    ASSERT_TRUE(inspector->HasUnsavedChanges());
    write(before);
    EXPECT_TRUE(inspector->GetCurrentInspector()->OnSave());
    EXPECT_THAT(ReadFile(file), testing::HasSubstr("Bring milk"));
}

TEST_F(ProjectInspectorTest, TheNotesOfAReleaseAreOfferedOnce) {
    // With -1 instead of the 1 from SetUp, the next choice of a tab offers the notes. Cancelling
    // counts as having seen them, so the second choice opens no dialog.
    UserSettingsDefinition::Instance().releaseVersionShown = -1;
    manager->OnTabSelect(0);
    EXPECT_TRUE(DesktopDialog::Topmost()->Press("Cancel"));
    Step(2);
    manager->OnTabSelect(0);
    EXPECT_EQ(DesktopDialog::ModalCount(), 0);
}

TEST_F(ProjectInspectorTest, ThereAreOneToTenTabs) {
    const auto &tabs = manager->GetComponentInChildren<Norvex::DesktopTabs>()->TabObjects();
    manager->OnDeleteTab();
    EXPECT_EQ(tabs.size(), 1u);
    // With one tab open, nine of the twelve calls succeed and the last three do nothing.
    for (int i = 0; i < 12; ++i)
        manager->OnAddTab();
    EXPECT_EQ(tabs.size(), 10u);
    EXPECT_EQ(tabs.back()->name, "Tab 10");
    // Nine tabs remain, yet the new one is 11 and not 10: numbers are not used again, and the
    // refused calls used none up.
    manager->OnDeleteTab();
    manager->OnAddTab();
    EXPECT_EQ(tabs.back()->name, "Tab 11");
}

}
