/*
 * Checks when SubInspectorContainer shows, reuses and replaces the inspector of an asset. The
 * container finds the inspector through the asset types in PexlarConfigMain, so the test registers
 * a minimal asset class and an inspector that counts its refreshes. The fixture has to load the
 * dialog content and install the configuration first.
 */
#include "Engine/UI/PieceFixture.h"
#include "Foundation/Describe.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "LevelEditor/Inspectors/SubInspectorContainer.h"

using namespace LevelEditor;

namespace {

class PlainNote final : public DataAsset {
public:
    static void Describe(TypeDescription<PlainNote> type) { type.Base<DataAsset>(); }
};
DESCRIBED_TYPE(PlainNote, "LevelEditor.PlainNote")

class PlainNoteInspector final : public AbstractInspectorController {
public:
    int refreshes = 0;

    void Refresh() override { ++refreshes; }

    static void Describe(TypeDescription<PlainNoteInspector> type) { type.Base<AbstractInspectorController>(); }
};
DESCRIBED_TYPE(PlainNoteInspector, "LevelEditor.PlainNoteInspector")

class SubInspectorTest : public Norvex::PieceTest {
protected:
    SubInspectorTest() {
        UseContent("ui/desktop");
        UseContent("pexlar/dialogs");
        config.configDB = {&main};
        PexlarConfig::SetInstance(&config);
    }

    PexlarConfig config;
    PexlarConfigMain main;
};

TEST_F(SubInspectorTest, AnInspectorStaysAsLongAsItsAsset) {
    auto &container = Make<SubInspectorContainer>(R"({"template": "pexlar/dialogs/SubInspector"})");
    PlainNote first, second;
    // No inspector is registered for this type yet, so the container returns null and hides
    // itself.
    EXPECT_EQ(container.ShowAssetInspector(first, "Note"), nullptr);
    EXPECT_FALSE(container.Host()->IsActiveSelf());

    AssetTypeInfo type;
    type.assetType = "PlainNote";
    type.inspector = Define("Inspector", R"({"components": {"PlainNoteInspector": {}}})")
                         ->GetComponent<AbstractInspectorController>();
    main.assetTypes.push_back(type);
    // This reference turns false when the inspector is destroyed, which the last check relies on.
    const Ref<AbstractInspectorController> shown = container.ShowAssetInspector(first, "Note", {{"Ok", {}}});
    Step();
    EXPECT_EQ(container.CurrentAsset(), &first);
    EXPECT_EQ(Norvex::DesktopDialog::ModalCount(), 0);
    // Ok hides the container but doesn't destroy the inspector, as the next call shows.
    EXPECT_TRUE(container.Press("Ok"));
    EXPECT_FALSE(container.Host()->IsActiveSelf());

    EXPECT_EQ(container.ShowAssetInspector(first, "Note"), shown.Get());
    // The count is 1 after two showings, so reuse refreshes the inspector once instead of making
    // it anew.
    EXPECT_EQ(static_cast<PlainNoteInspector &>(*shown).refreshes, 1);
    // Another asset needs its own inspector, and the one for the first asset is destroyed.
    EXPECT_NE(container.ShowAssetInspector(second, "Other"), nullptr);
    EXPECT_FALSE(shown);
}

}
