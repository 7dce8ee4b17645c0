/*
 * Drives the inspectors for liquids, turn sequences and seekers as a user would, by typing into
 * fields, dragging sliders, undoing and saving. Open writes the JSON of a configuration into the
 * content folder, loads it as an asset and builds the inspector on it. Row finds a field by its
 * label, and Shown and Type read and edit its text. The tests then compare the edited asset, the
 * names in the record list, and what OnUndo, OnSave and Dirty report.
 */
#include "Engine/UI/Desktop/DesktopFixture.h"
#include "Engine/UI/Desktop/DesktopSlider.h"
#include "Foundation/Files.h"
#include "Hostside/Window/Input.h"
#include "LevelEditor/Board/Mechanics/FieldConfigInspectors.h"
#include "LevelEditor/Board/Mechanics/RotateBreakerConfigInspectorController.h"
#include "LevelEditor/Board/Mechanics/SeekerConfigInspectorController.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"

namespace LevelEditor {

namespace {

using Configs = GenericEnumerableDataInspectorController;
using testing::ElementsAre;

// Configurations in files of their own, in the inspectors that the workbench has for them.
class ConfigInspectorTest : public Norvex::DesktopTest {
protected:
    ConfigInspectorTest() {
        for (const char *part :
             {"pexlar/fields", "pexlar/inspectors", "pexlar/notes", "pexlar/pictures", "pexlar/keys"})
            UseContent(part);
        main->uiSettings.saveUndoTemplate = ContentLoader::Current().Load<SaveUndoHelper>("pexlar/inspectors/SaveUndo");
        board->maxBoardSize = {9, 9};
        // These are bare pointers. Since config is declared after main and board, it is destroyed
        // before them and never holds pointers to objects that are gone.
        config->configDB = {main.get(), board.get()};
        PexlarConfig::SetInstance(config.get());
    }

    template <typename Inspector>
    Inspector &Open(const std::string &piece, std::string_view asset) {
        // Each call overwrites the same file, so a test works on one configuration at a time. The
        // file has to exist before Load looks for it by name.
        WriteFile(ContentLoader::Current().Root() / "configured.json", asset);
        auto &inspector =
            Make<Inspector>(R"({"sizeDelta": [500, 700], "template": "pexlar/inspectors/)" + piece + "\"}");
        inspector.Initialize(ContentLoader::Current().Load<DataAsset>("configured").Get(), config.get());
        // The rows of the inspector need some frames before Row can find them.
        Step(3);
        return inspector;
    }
    ListViewGenericDataComponent &Row(std::string_view label) const {
        auto &list = Part<ListViewGenericData>("Fields");
        for (int i = 0; i < list.ItemsCount(); i++) {
            if ((*list.DataSource())[i]->Label() == label)
                return *list.GetItemComponent(i);
        }
        // A label that is missing, or not built yet, ends the test with its name in the message
        // instead of a null row.
        throw ArgumentError(std::string(label));
    }
    std::string Shown(std::string_view label) const {
        return Row(label).Editor()->template GetComponentInChildren<TextField>()->Text();
    }
    void Type(std::string_view label, std::string_view text) {
        auto *const input = Row(label).Editor()->template GetComponentInChildren<TextField>();
        input->SetText(text);
        // Setting the text alone does not stand for a finished entry. Ending the edit does, and
        // the frame after it lets the inspector react.
        input->EndEdit();
        Step();
    }
    static std::vector<std::string> NamesIn(const Component &inspector) {
        std::vector<std::string> names;
        for (const auto &item : *inspector.GetComponent<Configs>()->MainDataSource())
            names.push_back(item->name);
        return names;
    }

    const Owned<PexlarConfigMain> main = CreateAsset<PexlarConfigMain>();
    const Owned<PexlarConfigBoardInspector> board = CreateAsset<PexlarConfigBoardInspector>();
    const Owned<PexlarConfig> config = CreateAsset<PexlarConfig>();
};

}

TEST_F(ConfigInspectorTest, LiquidsAreShownInRowsOrInPartsOfThem) {
    constexpr std::string_view asset = R"({"type": "MatchGame.LiquidConfigDefinition", "drainStep": 150})";
    const auto edited = [](const AbstractInspectorController &inspector) -> const auto & {
        return dynamic_cast<const MatchGame::LiquidConfigDefinition &>(*inspector.assetToEdit);
    };
    auto &rows = Open<LiquidConfigInspectorController>("Milk", asset);
    // One row is 100 units. The stored maximum 900 shows as 9, and the drain step 150 shows as 1,
    // its whole rows.
    EXPECT_EQ(Shown("Level Max"), "9");
    EXPECT_EQ(Shown("Drain Step"), "1");
    Type("Level Max", "7");
    EXPECT_EQ(edited(rows).levelMax, 700);
    // Editing one field also rounds the others to whole rows: the drain step goes from 150 to 100
    // although just the maximum was typed. Undo has to bring back both.
    EXPECT_EQ(edited(rows).drainStep, 100);
    rows.OnUndo();
    EXPECT_EQ(edited(rows).levelMax, 900);
    EXPECT_EQ(edited(rows).drainStep, 150);

    // Each drag is one step for undo.
    for (const std::string_view label : {"Level Max", "Level Start"}) {
        // The touch marks where a drag begins and ends. The three slider values inside it, 3, 2
        // and 1 rows, store 300, 200 and 100, but together they make one step.
        Input::PostTouch(TouchPhase::Began, {});
        for (const float value : {3, 2, 1}) {
            Row(label).Editor()->GetComponentInChildren<Norvex::DesktopSlider>()->SetValue(value);
            Step();
        }
        Input::PostTouch(TouchPhase::Ended, {});
        Step(2);
    }
    EXPECT_EQ(edited(rows).levelStart, 100);
    rows.OnUndo();
    // The first undo takes back the drag of the start level alone, so the maximum stays at the 100
    // that its own drag has left.
    EXPECT_EQ(edited(rows).levelStart, 500);
    EXPECT_EQ(edited(rows).levelMax, 100);
    rows.OnUndo();
    EXPECT_EQ(edited(rows).levelMax, 900);

    // If the file is saved in the middle of a drag, undo takes the rest of the drag as a step of its own.
    Input::PostTouch(TouchPhase::Began, {});
    for (const float value : {3, 2}) {
        Row("Level Max").Editor()->GetComponentInChildren<Norvex::DesktopSlider>()->SetValue(value);
        Step();
        // The second value is a change since the first save, so both saves have something to
        // write.
        EXPECT_TRUE(rows.OnSave()) << value;
    }
    Input::PostTouch(TouchPhase::Ended, {});
    Step(2);

    // Row looks for the list by the name "Fields" alone, so the first inspector has to go before
    // another one is opened.
    DestroyImmediate(rows.Host());
    board->boardInspectorUiSettings.allowPartialLiquidLevels = true;
    auto &parts = Open<LiquidConfigInspectorController>("Milk", asset);
    // With partial levels allowed, fields show the stored units, and no edit rounds to rows: the
    // drain step stays at 150 below.
    EXPECT_EQ(Shown("Level Max"), "900");
    Type("Level Step", "-1000");
    // The typed -1000 is cut to -900, the size of the maximum level.
    EXPECT_EQ(edited(parts).levelStep, -900);
    EXPECT_EQ(edited(parts).drainStep, 150);
}

TEST_F(ConfigInspectorTest, RecordsComeChangeAndAreSaved) {
    auto &turns = Open<RotateBreakerConfigInspectorController>(
        "Turns", R"({"type": "MatchGame.RotateBreakerConfigDefinition", "sequenceList": [{"name": "Left"}]})");
    turns.GetComponent<Configs>()->AddItem();
    // The number in brackets is the position in the list. The added record shows a bare
    // provisional name until it is renamed.
    EXPECT_THAT(NamesIn(turns), ElementsAre("Left (0)", "sequence_1"));
    Step(3);
    Type("Sequence Name", "Up and down");
    EXPECT_THAT(NamesIn(turns), ElementsAre("Left (0)", "Up and down (1)"));
    turns.GetComponent<Configs>()->MainDataSource()->Move(1, 0);
    // After the move, the numbers follow the new order. The undo below takes the move back, so the
    // renamed record is saved at index 1.
    EXPECT_THAT(NamesIn(turns), ElementsAre("Up and down (0)", "Left (1)"));
    turns.OnUndo();
    EXPECT_TRUE(turns.OnSave());
    const Ref<MatchGame::RotateBreakerConfigDefinition> live =
        ContentLoader::Current().Load<MatchGame::RotateBreakerConfigDefinition>("configured");
    ASSERT_EQ(live->sequenceList.size(), 2u);
    // The test types no directions, so these two come with the added record.
    EXPECT_THAT(live->sequenceList[1].sequence,
                ElementsAre(MatchGame::Directions::Key::N, MatchGame::Directions::Key::S));
    // Nothing has changed since the save above, so there is nothing to write.
    EXPECT_FALSE(turns.OnSave());
}

TEST_F(ConfigInspectorTest, OnlyANewValueIsAChange) {
    auto &seekers = Open<SeekerConfigInspectorController>(
        "Seekers", R"({"type": "MatchGame.SeekerConfigDefinition", "priorityData": [{"cap": 4}]})");
    // The JSON sets no priority, and 1 is the value that the field has without it. Typing the same
    // value again must not mark the asset as changed.
    Type("Priority", "1");
    EXPECT_FALSE(seekers.Dirty());
    Type("Priority", "3");
    EXPECT_TRUE(seekers.Dirty());
    EXPECT_THAT(NamesIn(seekers), ElementsAre("P3:<None>"));
}

}
