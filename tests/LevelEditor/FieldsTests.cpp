/*
 * Drives the editor's widgets as a user would, by typing into inputs, selecting rows and letting
 * frames pass, and then checks what arrives in the data behind them. The fixture supplies the
 * content folder and the config instance. Its tests build a component from a JSON description and
 * hand it data; where rows are fetched, a Step comes first so that they exist. The last test needs
 * no fixture, as it checks plain functions on sequences.
 */
#include "LevelEditor/Fields/BlockSnapshotTaker.h"
#include "LevelEditor/Fields/GenericDataListEditors.h"
#include "LevelEditor/Fields/ListViewGenericData.h"
#include "LevelEditor/Inspectors/GenericEnumerableDataInspectorController.h"
#include "LevelEditor/Workbench/Sequences.h"

#include "Engine/UI/Desktop/DesktopFixture.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"

namespace LevelEditor {

namespace {

using Norvex::GenericDataField;
using testing::ElementsAre;
using testing::IsEmpty;
using Texts = std::vector<std::string>;

class FieldsTest : public Norvex::DesktopTest {
protected:
    // Although config is declared further down, it is already built when this body runs, so its
    // pointer can be handed out here.
    FieldsTest() {
        UseContent("pexlar/fields");
        PexlarConfig::SetInstance(config.get());
    }
    template <typename T>
    static std::shared_ptr<GenericDataField<T>> FieldOf(T value, Norvex::GenericDataFieldOptions options = {}) {
        return std::make_shared<GenericDataField<T>>(std::move(value), "Label", std::move(options));
    }
    // Uses the first input below the editor. For a vector that is x, which is why typing "3" into
    // (1, 2) gives (3, 2). Setting the text is followed by the end of the edit, as when a user
    // leaves the input.
    static void Type(Component *editor, std::string_view text) {
        auto *const input = editor->GetComponentInChildren<TextField>();
        input->SetText(text);
        input->EndEdit();
    }

    const Owned<PexlarConfig> config = CreateAsset<PexlarConfig>();
};

}

TEST_F(FieldsTest, EachTypeOfValueHasAnEditorThatWritesIntoTheField) {
    auto &list = Show<ListViewGenericData>(R"({"template": "pexlar/fields/List", "sizeDelta": [500, 400]})");
    const auto number = FieldOf(5), ranged = FieldOf(5, {.RangeInt = {0, 10}});
    const auto natural = FieldOf(7u);
    const auto text = FieldOf<std::string>("a");
    // The value is deliberately not among the choices: showing it must not replace it with "one"
    // or "two".
    const auto choice = std::make_shared<GenericDataField<std::string>>("other", "Label", Texts{"one", "two"});
    const auto vector = FieldOf(Vector2Int(1, 2));
    list.SetDataSource(std::make_shared<ListViewGenericData::Items>(
        std::vector<ListViewGenericData::Field>{number, ranged, natural, text, choice, vector}));
    Step(2);
    int changes = 0;
    list.OnDataChanged.Add([&] { ++changes; });
    const auto type = [&](int row, std::string_view typed) { Type(list.GetItemComponent(row)->Editor(), typed); };
    // The same value changes nothing, and neither does a text that isn't a number of the field's type.
    type(0, "5");
    type(0, "five");
    type(2, "-1");
    EXPECT_EQ(changes, 0);
    // One change for each of these five rows. The 99 lies outside the range of 0 to 10 and is
    // stored as 10, which still counts as a change from 5.
    type(0, "-6");
    type(1, "99");
    type(2, "8");
    type(3, "b");
    type(5, "3");
    EXPECT_EQ(changes, 5);
    EXPECT_EQ(number->Value, -6);
    EXPECT_EQ(ranged->Value, 10);
    EXPECT_EQ(natural->Value, 8u);
    EXPECT_EQ(text->Value, "b");
    EXPECT_EQ(choice->Value, "other");
    EXPECT_EQ(vector->Value, Vector2Int(3, 2));
}

TEST_F(FieldsTest, ListsOfTextsGrowBehindTheSelectedOneUpToTheirLimit) {
    auto &list = Show<ListViewGenericData>(R"({"template": "pexlar/fields/List", "sizeDelta": [500, 400]})");
    const auto texts = FieldOf(Texts{"a", "b", "c"}, {.StringListEditComboMode = false, .MaxItems = 4});
    // Each row gets a field with its own copy of the string, so text typed into a row reaches
    // texts only if the editor writes it back. The callback is stored inside texts, so it captures
    // the pointer by reference; a copy would make the field keep itself alive.
    texts->Options.InitializeEditorCallback = [&](Norvex::GenericAbstractDataEditor &editor) {
        std::vector<Norvex::ListViewTextInputItem> items;
        for (const std::string &each : texts->Value)
            items.push_back(std::make_shared<Norvex::ListViewTextInputDescription>(FieldOf(each)));
        dynamic_cast<GenericDataStringList &>(editor).InputListView()->SetDataSource(
            std::make_shared<Norvex::ListViewTextInput::Items>(std::move(items)));
    };
    list.DataSource()->Add(texts);
    Step(2);
    auto &editor = dynamic_cast<GenericDataStringList &>(*list.GetItemComponent(0)->Editor());
    EXPECT_EQ(static_cast<RectTransform *>(list.RowAt(0)->GetTransform())->Height(), 300);
    editor.InputListView()->Select(1);
    // With "b" selected, the first call inserts "0" behind it and brings the list to its limit of
    // four; the second call must then add nothing.
    editor.OnAddItem();
    editor.OnAddItem();
    EXPECT_THAT(texts->Value, ElementsAre("a", "b", "0", "c"));
    editor.InputListView()->Select(0);
    editor.OnDeleteItem();
    // The selection stays at index 0, where "b" has moved up. After a frame that row takes the
    // typed "B", which must land in the first remaining string and not in the deleted one.
    EXPECT_EQ(editor.InputListView()->SelectedIndex(), 0);
    Step();
    Type(editor.InputListView()->GetItemComponent(0), "B");
    EXPECT_THAT(texts->Value, ElementsAre("B", "0", "c"));
}

TEST_F(FieldsTest, AnEnumerableIsEditedByItsElements) {
    auto &inspector = Make<GenericEnumerableDataInspectorController>(R"({
        "sizeDelta": [600, 300],
        "components": {"RectTransform": {}, "GenericEnumerableDataInspectorController":
                           {"itemsListView": "Elements", "itemDataListView": "Fields", "DoInitialSelect": true}},
        "children": [{"name": "Elements", "template": "ui/desktop/lists/Icons"},
                     {"name": "Fields", "template": "pexlar/fields/List"}]})");
    Texts model;
    inspector.CreateItemInstDelegate = [] { return std::string("new"); };
    inspector.InitializeItemListViewDelegate = [](const std::any &element, ListViewGenericData &fields) {
        fields.DataSource()->Replace({FieldOf(std::any_cast<std::string>(element))});
    };
    inspector.SyncEnumerableDataSourceToModelDelegate = [&](const auto &items) {
        model.clear();
        for (const auto &item : items)
            model.push_back(std::any_cast<std::string>(item->data));
    };
    // Reads the list of fields and not the selection, so it proves that the details were filled
    // again for the element now selected. Without fields it gives an empty text, as expected once
    // the last element is gone.
    const auto shown = [&] {
        const ListViewGenericData::Items &fields = *inspector.ItemDataListView()->DataSource();
        return fields.IsEmpty() ? "" : fields[0]->ToString();
    };
    inspector.Initialize({std::string("a"), std::string("b")});
    EXPECT_EQ(shown(), "a");
    inspector.AddItem();
    EXPECT_EQ(shown(), "new");
    EXPECT_EQ(inspector.SelectedItem()->name, "Element 2");
    inspector.DeleteItem();
    EXPECT_EQ(shown(), "b");
    EXPECT_THAT(model, ElementsAre("a", "b"));
    // If the selected index no longer exists, the last element is selected.
    inspector.Initialize({std::string("c")}, true);
    // The selection was "b" at index 1, but the new list ends at index 0, so "c" is shown.
    EXPECT_EQ(shown(), "c");
    inspector.DeleteItem();
    EXPECT_EQ(shown(), "");
    EXPECT_THAT(model, IsEmpty());
}

TEST_F(FieldsTest, SnapshotsAreTakenInTurnOneInEachFrame) {
    auto &taker = Show<BlockSnapshotTaker>(R"({
        "components": {"BlockSnapshotTaker": {"container": "Place", "cameraComponent": "Camera"}},
        "children": [{"name": "Place"}, {"name": "Camera", "components": {"Camera": {"orthographic": true}}}]})");
    std::vector<int> taken;
    std::vector<Ref<SceneObject>> views;
    for (int i = 0; i < 3; ++i) {
        views.push_back(SceneObject::New("View"));
        // The number tells which view was taken and how wide its texture is: 8 is the first view,
        // 208 the third, and the second would give 108.
        taker.GetSnapshotDelayed(
            *views[size_t(i)]->GetTransform(), {8, 8}, {2, 3}, {1, 0},
            [&taken, i](Owned<Texture2D> texture) { taken.push_back(i * 100 + texture->Width()); });
    }
    // Destroyed while its request still waits. The queue has to pass over it without calling back,
    // and must go on to the third view.
    Destroy(views[1]);
    Step();
    EXPECT_THAT(taken, ElementsAre(8));
    EXPECT_EQ(taker.CameraComponent()->OrthographicSize(), 0.64f);
    // The view had no parent before its snapshot and must not keep one afterwards.
    EXPECT_EQ(views[0]->GetTransform()->Parent(), nullptr);
    Step(3);
    EXPECT_THAT(taken, ElementsAre(8, 208));
}

TEST(SequencesTest, ListsAreWrittenCombinedAndParted) {
    using namespace PexlarUtils;
    const std::vector<float> floats{1.5f, 2};
    EXPECT_EQ(ArrayToString(&floats, "F2"), "[1.50, 2.00]");
    EXPECT_EQ(ListToString<std::string>(nullptr), "");
    const auto collect = [](const auto &sequence) {
        std::vector<std::vector<int>> all;
        for (const auto &each : sequence)
            all.push_back(each);
        return all;
    };
    using V = std::vector<int>;
    // The last list changes fastest. A product of no lists has one empty result, while one empty
    // list among others leaves no result at all.
    EXPECT_THAT(collect(CartesianProduct<int>({{1, 2}, {3, 4}})), ElementsAre(V{1, 3}, V{1, 4}, V{2, 3}, V{2, 4}));
    EXPECT_THAT(collect(CartesianProduct<int>({})), ElementsAre(V{}));
    EXPECT_THAT(collect(CartesianProduct<int>({{1}, {}})), IsEmpty());
    EXPECT_THAT(collect(Combinations<int>({1, 2})), ElementsAre(V{}, V{1}, V{2}, V{1, 2}));
    const V seven{0, 1, 2, 3, 4, 5, 6};
    // With true the parts are runs of neighbours, and the last may be shorter. With false the
    // elements are dealt out in turn, so 0, 3 and 6 share a part because they leave the same
    // remainder when divided by three.
    EXPECT_THAT(PartitionList(seven, 3, true), ElementsAre(V{0, 1, 2}, V{3, 4, 5}, V{6}));
    EXPECT_THAT(PartitionList(seven, 3, false), ElementsAre(V{0, 3, 6}, V{1, 4}, V{2, 5}));
    EXPECT_THROW(PartitionList(seven, 0, true), ArgumentError);
}

}
