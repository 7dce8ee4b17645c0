/*
 * Drives the inspector for assets through its real controls, from opening a file to saving it.
 * Each test writes cupboard.json, loads it as the live asset and opens an inspector, which edits a
 * copy of its own. The helpers find a row by the path of its field, type or choose a value there
 * and let the interface catch up. The tests then compare three states that are easily confused:
 * the inspector's copy, the live asset and the text on disk. Edits reach the last two only with a
 * save.
 */
#include "LevelEditor/Inspectors/PlainInspector.h"

#include "CommonSdk/Settings/ObjectEditor.h"
#include "Engine/UI/Desktop/ComboBox.h"
#include "Engine/UI/Desktop/DesktopDialog.h"
#include "Engine/UI/Desktop/DesktopFixture.h"
#include "Foundation/ContentText.h"
#include "Foundation/Files.h"
#include "Foundation/Json.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "LevelEditor/Fields/DatedTime.h"
#include "LevelEditor/Fields/GenericDataEditors.h"
#include "LevelEditor/Files/PexlarAssetDatabase.h"

namespace LevelEditor {

namespace {

using Kelvane::CommonSdk::ObjectEditorProperty;
using testing::ElementsAre;

enum class Wood : int32_t { Oak, Ash };
DESCRIBED_ENUM(Wood, "InspectorTests.Wood", {"Oak", Wood::Oak}, {"Ash", Wood::Ash})

struct Plank {
    // Parts are owned through pointers to Plank, so deleting a SpoonTray that way needs the
    // virtual destructor. The cast to SpoonTray in the tests needs a virtual method as well.
    virtual ~Plank() = default;
    // The default is also what a newly added board starts with.
    int32_t width = 4;
    static void Describe(TypeDescription<Plank> type) { type.Fields<&Plank::width>(); }
};
DESCRIBED_TYPE(Plank, "InspectorTests.Plank")
struct SpoonTray final : Plank {
    std::string label;
    static void Describe(TypeDescription<SpoonTray> type) { type.Base<Plank>().Fields<&SpoonTray::label>(); }
};
DESCRIBED_TYPE(SpoonTray, "InspectorTests.SpoonTray")

// A type of values that brings its own editor along.
struct Share {
    int32_t percent = 50;

    bool operator==(const Share &) const = default;
    // In a file a share is just its number, such as "filled": 20, without an object around it.
    static Share FromValue(const Value &value) { return {Convert<int32_t>(value)}; }
    Value ToValue() const { return percent; }
};
class ShareEditor final : public Norvex::GenericAbstractDataEditor {
public:
    void Initialize(const GenericField &field, Action changed) override {
        GenericAbstractDataEditor::Initialize(field, std::move(changed));
        // Filling in the text isn't an edit by the user, so it mustn't raise a change.
        GetComponent<TextField>()->SetTextWithoutNotify(ToText(As<Share>(field)->Value.percent) + " %");
    }
    static void Describe(TypeDescription<ShareEditor> type) {
        type.Base<GenericAbstractDataEditor>().Mark(Edits<Share>());
    }

protected:
    void OnCreated() override {
        GetComponent<TextField>()->EditEnded.Add([this](const std::string &text) {
            // Reads up to the first space, so "30 %" gives 30. Without a space, find returns npos
            // and the whole text is taken.
            As<Share>(dataField)->Value.percent = Parse<int32_t>(text.substr(0, text.find(' ')));
            // The value has to be in the field by now, as listeners learn of the change through
            // this event.
            InvokeDataChangeEvent();
        });
    }
};
DESCRIBED_TYPE(ShareEditor, "InspectorTests.ShareEditor")

struct Cupboard : DataAsset {
    int32_t doorCount = 2;
    Wood wood = Wood::Oak;
    Color paint = Color::White;
    std::vector<Plank> boards;
    std::vector<std::unique_ptr<Plank>> parts;
    std::map<std::string, int32_t> prices;
    // Without a value it still gets a row in the inspector, as the labels in the first test show.
    std::optional<float> height;
    Ref<Cupboard> beside;
    Share filled;
    // Milliseconds since 1970, which the inspector shows and takes as text because of DatedTime
    // below.
    int64_t built = 0;
    bool secret = true;

    // The order of the fields here is the order of the rows. The limits of doorCount clamp what is
    // typed, and the hidden field gets no row at all.
    static void Describe(TypeDescription<Cupboard> type) {
        type.Base<DataAsset>()
            .Field<&Cupboard::doorCount>("doorCount", ObjectEditorProperty{.MinValue = 1, .MaxValue = 4})
            .Fields<&Cupboard::wood, &Cupboard::paint, &Cupboard::boards, &Cupboard::parts, &Cupboard::prices,
                    &Cupboard::height, &Cupboard::beside, &Cupboard::filled>()
            .Field<&Cupboard::built>("built", DatedTime())
            .Field<&Cupboard::secret>("secret", ObjectEditorProperty{.Hide = true});
    }
};
DESCRIBED_TYPE(Cupboard, "InspectorTests.Cupboard")

class PlainInspectorTest : public Norvex::DesktopTest {
protected:
    PlainInspectorTest() {
        UseContent("pexlar/fields");
        UseContent("pexlar/inspectors");
        UseContent("pexlar/pictures");
        UseContent("pexlar/keys");
        main->uiSettings.saveUndoTemplate = ContentLoader::Current().Load<SaveUndoHelper>("pexlar/inspectors/SaveUndo");
        // This template has to be on disk before the loop below loads it by the name Share.
        WriteFile(ContentLoader::Current().Root() / "Share.json", R"({"type": "Template", "object":
            {"template": "ui/desktop/controls/Field", "components": {"ShareEditor": {}}}})");
        for (const auto &[type, editor] :
             {std::pair("float", "pexlar/fields/fraction/Fraction"), std::pair("Color", "pexlar/fields/color/Color"),
              std::pair("Share", "Share")})
            main->uiSettings.customGenericDataEditors.push_back(
                {type, ContentLoader::Current().Load<Norvex::GenericAbstractDataEditor>(editor), 30});
        // The configuration points to main, which is declared before it and therefore outlives it.
        config->configDB = {main.get()};
        PexlarConfig::SetInstance(config.get());
    }

    // Brings the JSON into the form in which assets are saved, so that files can be compared as
    // text. Tests also call it to play somebody else who changes the file.
    static void Write(std::string_view asset) {
        WriteFile(ContentLoader::Current().Root() / "cupboard.json", ToContentText(Json::Parse(asset)));
    }
    static std::string Text() { return *ContentLoader::Current().LoadText("cupboard.json"); }
    PlainInspector &Open(std::string_view asset) {
        Write(asset);
        // Has to follow the write, since the asset is read from that file.
        live = ContentLoader::Current().Load<Cupboard>("cupboard");
        auto &inspector = Make<PlainInspector>(R"({"template": "pexlar/inspectors/Plain", "sizeDelta": [700, 500]})");
        inspector.Initialize(live.Get(), config.get());
        // Gives the interface a few frames to build its rows before a test looks for them.
        Step(3);
        return inspector;
    }
    static std::vector<std::string> Labels(const PlainInspector &inspector) {
        std::vector<std::string> labels;
        // Each level of depth becomes one leading space, so " Element 0" is a child of the row
        // above it.
        for (const auto &field : inspector.Fields().Rows())
            labels.push_back(std::string(size_t(AssetFields::RowOf(*field).depth), ' ') + field->Label());
        return labels;
    }
    // Types into the editor of the row that shows the field.
    void Type(PlainInspector &inspector, std::string_view path, std::string_view text) {
        // The row has to be in the list at this moment. A nested field therefore needs its parent
        // unfolded, or a search that shows it.
        const int index = inspector.FieldList()->DataSource()->IndexOf(inspector.Fields().Find(path));
        auto *const input =
            inspector.FieldList()->GetItemComponent(index)->Editor()->GetComponentInChildren<TextField>();
        input->SetText(text);
        // The text counts as entered only when the edit ends, as it would when the user leaves the
        // field.
        input->EndEdit();
        Step();
    }
    // The counterpart of Type for rows with a drop-down list: enumerations, classes of records and
    // references to assets.
    void Choose(PlainInspector &inspector, std::string_view path, std::string_view name) {
        const int index = inspector.FieldList()->DataSource()->IndexOf(inspector.Fields().Find(path));
        auto *const combo =
            inspector.FieldList()->GetItemComponent(index)->Editor()->GetComponentInChildren<Norvex::ComboBox>();
        combo->Open();
        combo->SetSelectedIndex(combo->FindItem(name));
        combo->Close();
        Step();
    }
    // AddEntry and RemoveEntry work on the selected row, so this comes before them.
    static void Select(PlainInspector &inspector, std::string_view path) {
        inspector.FieldList()->Select(inspector.FieldList()->DataSource()->IndexOf(inspector.Fields().Find(path)));
    }
    void Unfold(PlainInspector &inspector, std::string_view path) {
        // This toggles, so calling it for a row that is already open folds it up.
        inspector.ToggleOpen(AssetFields::RowOf(*inspector.Fields().Find(path)));
        Step();
    }
    static Cupboard &Edited(const PlainInspector &inspector) {
        // Fetches the inspector's copy anew each time, so tests see the present one after an undo
        // or a reload. The cast throws if it isn't a Cupboard.
        return dynamic_cast<Cupboard &>(*inspector.assetToEdit);
    }

    // The asset as others see it. It stays as loaded until a save succeeds or the version on disk
    // is taken over.
    Ref<Cupboard> live;
    const Owned<PexlarConfigMain> main = CreateAsset<PexlarConfigMain>();
    const Owned<PexlarConfig> config = CreateAsset<PexlarConfig>();
};

}

TEST_F(PlainInspectorTest, ValuesAreEditedUndoneAndSaved) {
    PlainInspector &inspector = Open(R"({"type": "Cupboard", "doorCount": 3})");
    EXPECT_THAT(Labels(inspector), ElementsAre("Door count", "Wood", "Paint", "Boards", "Parts", "Prices", "Height",
                                               "Beside", "Filled", "Built"));
    Type(inspector, "doorCount", "9");
    // The 9 is clamped to the upper limit of 4 and not refused.
    EXPECT_EQ(Edited(inspector).doorCount, 4);
    Choose(inspector, "wood", "Ash");
    Type(inspector, "paint", "#102030");
    // Text that is no colour leaves the value alone and adds no step to undo.
    Type(inspector, "paint", "no colour");
    EXPECT_EQ(Edited(inspector).paint, Color::TryParse("#102030"));
    EXPECT_EQ(live->doorCount, 3);

    // The two steps back are the paint and the wood. Had the unreadable colour been a step of its
    // own, the wood would still be Ash here.
    inspector.OnUndo();
    inspector.OnUndo();
    EXPECT_EQ(Edited(inspector).wood, Wood::Oak);
    EXPECT_EQ(Edited(inspector).doorCount, 4);
    inspector.OnRedo();
    EXPECT_TRUE(inspector.OnSave());
    EXPECT_FALSE(inspector.Dirty());
    EXPECT_EQ(live->wood, Wood::Ash);
    EXPECT_EQ(live->doorCount, 4);
    // The paint is back at its default and so is missing from the file, like the other fields
    // nobody has changed.
    EXPECT_EQ(Text(), ToContentText(Json::Parse(R"({"type": "Cupboard", "doorCount": 4, "wood": "Ash"})")));
}

TEST_F(PlainInspectorTest, AnotherNameIsntUndone) {
    PlainInspector &inspector = Open(R"({"type": "Cupboard", "doorCount": 3})");
    Type(inspector, "doorCount", "4");
    // The rename falls between an edit and its undo. Undo and redo then go over the door count
    // alone, and the save lands in chest.json rather than bringing the old name back.
    EXPECT_EQ(PexlarAssetDatabase::RenameAsset("content/cupboard.json", "chest"), "");
    inspector.OnUndo();
    inspector.OnRedo();
    EXPECT_TRUE(inspector.OnSave());
    EXPECT_EQ(*ContentLoader::Current().LoadText("chest.json"),
              ToContentText(Json::Parse(R"({"type": "Cupboard", "doorCount": 4})")));
}

TEST_F(PlainInspectorTest, TheFirstChangePushesNothingAside) {
    PlainInspector &inspector = Open(R"({"type": "Cupboard"})");
    const Transform &beside = *inspector.GetTransform()->Find("Bar/Find");
    const Vector3 before = beside.Position();
    Type(inspector, "doorCount", "3");
    // Showing the buttons may shift the layout only some frames later, so the position is compared
    // after these.
    Step(2);
    // There is nothing to redo after a first change, so that button isn't among them.
    EXPECT_EQ(inspector.saveUndoInstance->ButtonStates(), SaveUndoHelper::State::Save | SaveUndoHelper::State::Undo);
    EXPECT_EQ(beside.Position(), before);
}

TEST_F(PlainInspectorTest, ATypeOfValuesIsEditedByWhicheverEditorNamesIt) {
    PlainInspector &inspector = Open(R"({"type": "Cupboard", "filled": 20})");
    // The text goes through ShareEditor, which drops the percent sign. The file gets the bare
    // number 30.
    Type(inspector, "filled", "30 %");
    EXPECT_EQ(Edited(inspector).filled, Share{30});
    inspector.OnUndo();
    EXPECT_EQ(Edited(inspector).filled, Share{20});
    inspector.OnRedo();
    EXPECT_TRUE(inspector.OnSave());
    EXPECT_EQ(Text(), ToContentText(Json::Parse(R"({"type": "Cupboard", "filled": 30})")));
}

// A number of eight digits, such as 20270108, is a date. Other numbers are milliseconds since 1970.
TEST_F(PlainInspectorTest, ATimeIsTypedAsADate) {
    PlainInspector &inspector = Open(R"({"type": "Cupboard", "built": 5})");
    // The field holds text although the asset holds a number. The 5 is shown as it is, not as a
    // moment in 1970.
    const auto *const field = As<std::string>(inspector.Fields().Find("built"));
    ASSERT_TRUE(field);
    EXPECT_EQ(field->Value, "5");
    // The dates are in UTC: 18:30 is 66,600,000 milliseconds after midnight. A time with an odd
    // millisecond is shown as a number, since a date down to the minute would lose it, and so are
    // 0 and -1.
    const std::tuple<const char *, int64_t, const char *> cases[] = {
        {"2027-01-08", 1'799'366'400'000, "2027-01-08 00:00"},
        {"20270108", 1'799'366'400'000, "2027-01-08 00:00"},
        {"2027-01-08 18:30", 1'799'433'000'000, "2027-01-08 18:30"},
        {"2027-13-08", 1'799'433'000'000, "2027-01-08 18:30"},
        {"-1", -1, "-1"},
        {"1799433000001", 1'799'433'000'001, "1799433000001"},
        {"0", 0, "0"},
    };
    // The cases share one inspector and build on each other. The thirteenth month is refused, so
    // the time of the case before it remains.
    for (const auto &[typed, time, shown] : cases) {
        Type(inspector, "built", typed);
        EXPECT_EQ(Edited(inspector).built, time) << typed;
        EXPECT_EQ(As<std::string>(inspector.Fields().Find("built"))->Value, shown) << typed;
    }
}

TEST_F(PlainInspectorTest, ListsAndMapsGrowShrinkAndKeepTheirOrder) {
    PlainInspector &inspector =
        Open(R"({"type": "Cupboard", "boards": [{"width": 1}, {"width": 2}], "prices": {"b": 5}})");
    Unfold(inspector, "boards");
    EXPECT_THAT(Labels(inspector), testing::IsSupersetOf({"Boards", " Element 0", " Element 1"}));
    const auto widths = [&] {
        std::vector<int> all;
        for (const Plank &board : Edited(inspector).boards)
            all.push_back(board.width);
        return all;
    };
    Select(inspector, "boards");
    // With the list itself selected, the new entry goes to the end and becomes the selection. Its
    // width is the default 4.
    inspector.AddEntry();
    EXPECT_EQ(inspector.FieldList()->SelectedItem()->Label(), "Element 2");
    EXPECT_THAT(widths(), ElementsAre(1, 2, 4));
    // The new board starts folded, and its width has no row to type into until it is opened.
    Unfold(inspector, "boards[2]");
    Type(inspector, "boards[2].width", "3");
    Select(inspector, "boards[1]");
    // Removes the board of width 2. The selection moves to the entry before it, and the later
    // board moves up to index 1.
    inspector.RemoveEntry();
    EXPECT_EQ(inspector.FieldList()->SelectedItem()->Label(), "Element 0");
    EXPECT_THAT(widths(), ElementsAre(1, 3));
    inspector.OnUndo();
    // The removed board returns to its old place in the middle, not to the end.
    EXPECT_THAT(widths(), ElementsAre(1, 2, 3));

    Unfold(inspector, "prices");
    Unfold(inspector, "prices{b}");
    // The key has a row of its own below the entry. Changing it renames the entry and keeps its
    // value 5.
    Type(inspector, "prices{b}/key", "a");
    EXPECT_THAT(Edited(inspector).prices, ElementsAre(std::pair("a", 5)));
    Select(inspector, "prices");
    inspector.AddEntry();
    // The new entry needs a key that isn't taken yet, or the map would still have a size of 1.
    EXPECT_EQ(Edited(inspector).prices.size(), 2);
}

TEST_F(PlainInspectorTest, ASearchKeepsWhatItHasFoundInSight) {
    PlainInspector &inspector =
        Open(R"({"type": "Cupboard", "boards": [{"width": 1}, {"width": 2}], "prices": {"b": 777, "c": 4}})");
    inspector.OnSearch("boards");
    // A match is shown together with everything below it, already unfolded.
    EXPECT_THAT(Labels(inspector), ElementsAre("Boards", " Element 0", "  Width", " Element 1", "  Width"));
    Select(inspector, "boards");
    inspector.AddEntry();
    EXPECT_EQ(inspector.FieldList()->SelectedItem()->Label(), "Element 2");
    // Boards, three elements and a width for each make 1 + 3 + 3 = 7, so the new entry is in sight
    // although the search ran before it existed.
    EXPECT_EQ(Labels(inspector).size(), 7);
    // The search has opened the row, so this folds it.
    Unfold(inspector, "boards");
    EXPECT_THAT(Labels(inspector), ElementsAre("Boards"));

    // A found value may become another one, and an entry may get another name.
    inspector.OnSearch("777");
    EXPECT_THAT(Labels(inspector), ElementsAre("Prices", " b", "  Key"));
    // Nothing matches 777 after this. The row has to stay all the same, or the next line would
    // find no key to type into.
    Type(inspector, "prices{b}", "8");
    Type(inspector, "prices{b}/key", "a");
    EXPECT_THAT(Labels(inspector), ElementsAre("Prices", " a", "  Key"));
    // The entry c never matched and had no row, but it is still in the map.
    EXPECT_THAT(Edited(inspector).prices, ElementsAre(std::pair("a", 8), std::pair("c", 4)));
}

TEST_F(PlainInspectorTest, RecordsTakeAClassAndReferencesAnAsset) {
    PlainInspector &inspector =
        Open(R"({"type": "Cupboard", "parts": [{"width": 7}], "#shelf": {"type": "Cupboard"}})");
    Unfold(inspector, "parts");
    // Picking a class puts a new record of that class in the place of the Plank, which gives the
    // row a label to edit. None empties the place but keeps the entry in the list.
    Choose(inspector, "parts[0]", "SpoonTray");
    Unfold(inspector, "parts[0]");
    Type(inspector, "parts[0].label", "spoons");
    EXPECT_EQ(dynamic_cast<SpoonTray &>(*Edited(inspector).parts[0]).label, "spoons");
    Choose(inspector, "parts[0]", "None");
    EXPECT_EQ(Edited(inspector).parts[0], nullptr);

    // The shelf is a second asset within the same file, hence the identifier with the file's name
    // before the #.
    Choose(inspector, "beside", "#shelf");
    EXPECT_EQ(Edited(inspector).beside->Identifier(), "cupboard#shelf");
    inspector.OnUndo();
    EXPECT_FALSE(Edited(inspector).beside);
}

TEST_F(PlainInspectorTest, WhoeverTakesTheOthersVersionSeesItAtOnce) {
    PlainInspector &inspector = Open(R"({"type": "Cupboard", "doorCount": 3})");
    Type(inspector, "doorCount", "4");
    // Somebody else saves while the inspector holds an edit of its own. The save must then refuse
    // to overwrite the file and leave the edit pending.
    Write(R"({"type": "Cupboard", "doorCount": 1})");
    EXPECT_FALSE(inspector.OnSave());
    EXPECT_TRUE(inspector.Dirty());
    // The dialog needs some frames to appear, and its answer needs some to take effect.
    Step(2);
    ASSERT_NE(Norvex::DesktopDialog::Topmost(), nullptr);
    Norvex::DesktopDialog::Topmost()->Press("Take theirs");
    Step(2);
    EXPECT_FALSE(inspector.Dirty());
    EXPECT_EQ(Edited(inspector).doorCount, 1);
    // Taking the other version replaces both the inspector's copy and the live asset, and the 4 is
    // gone.
    EXPECT_EQ(live->doorCount, 1);
}

TEST_F(PlainInspectorTest, WhatCantBeWrittenIsKeptAndTheUserHearsWhy) {
    PlainInspector &inspector = Open(R"({"type": "Cupboard", "doorCount": 3})");
    Type(inspector, "doorCount", "4");
    // Replaces all permissions of the file, which leaves it readable but not writable.
    std::filesystem::permissions(ContentLoader::Current().Root() / "cupboard.json", std::filesystem::perms::owner_read);
    EXPECT_FALSE(inspector.OnSave());
    // The message has to name the asset, so that the user knows which one wasn't saved.
    EXPECT_THAT(TakeErrors(), testing::Contains(testing::HasSubstr("cupboard")));
    EXPECT_TRUE(inspector.Dirty());
    EXPECT_EQ(live->doorCount, 3);
    // The content is the same as when the inspector opened, so the next save finds no foreign
    // change, and the edit it has kept gets through.
    Write(R"({"type": "Cupboard", "doorCount": 3})");
    EXPECT_TRUE(inspector.OnSave());
    EXPECT_EQ(live->doorCount, 4);
}

}
