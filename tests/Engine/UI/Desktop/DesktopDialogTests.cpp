/*
 * Drives dialogs and input controls as a user would: a test builds a piece from a template, posts
 * keys or text, lets frames pass, and then reads the controls or the record that a callback has
 * kept. Posted input takes effect while frames are stepped, so an expectation placed before the
 * step would still see the old state. Keys go to whatever holds the selection or the focus, which
 * is why tests select an object, activate a field or open a dialog first. Callbacks write to local
 * variables by reference, so these must exist whenever a callback can still run.
 */
#include "Engine/UI/Desktop/ComboBox.h"
#include "Engine/UI/Desktop/DesktopFileDialog.h"
#include "Engine/UI/Desktop/DesktopFixture.h"
#include "Engine/UI/Desktop/DesktopSlider.h"
#include "Engine/UI/Desktop/DialogParts.h"
#include "Engine/UI/Desktop/KeyboardFocus.h"
#include "Engine/UI/Desktop/ListViewIcons.h"
#include "Engine/UI/Desktop/NotificationsManager.h"
#include "Engine/UI/Desktop/PexlarInputField.h"
#include "Engine/UI/Desktop/PexlarVectorInput.h"
#include "Hostside/Canvas/EventSystem.h"
#include "Hostside/Canvas/Toggle.h"
#include "Hostside/Device/Device.h"
#include "Hostside/Window/Input.h"

#include <gmock/gmock.h>

using namespace Norvex;
using testing::ElementsAre;

namespace {

// Adds text input and a question with two buttons to the base fixture, whose Press sends a single
// key but no strings.
class DesktopDialogTest : public DesktopTest {
protected:
    // The text goes to the control that has the focus, so a field must be active before this is
    // called. Two frames pass, as in Press, before anybody looks at the result.
    void Type(std::string_view text) {
        Input::PostText(text);
        Step(2);
    }
    // Opens a dialog whose buttons add "title label" to the answers, such as "Sure? Yes". Title
    // and label are captured by value because the actions run after this method has returned,
    // while the answers are captured by reference and must live as long as a button can be
    // pressed.
    DesktopDialog *Ask(std::vector<std::string> &answers, const std::string &title) {
        DialogSettings settings;
        settings.title = title;
        settings.canvas = canvas;
        for (const char *label : {"Yes", "No"})
            settings.actions.emplace_back(label, [&answers, title, label] {
                answers.push_back(title + " " + label);
                // True lets the dialog close, which is why ModalCount falls after an answer.
                return true;
            });
        settings.keyboardButtonNameMapping = {{KeyCode('n'), "No"}};
        DesktopDialog *dialog = DesktopDialog::Open(settings);
        Step();
        return dialog;
    }
};

// Two dialogs are stacked and both map the same key, so the order of the answers shows which of
// them was listening.
TEST_F(DesktopDialogTest, OnlyTheTopmostDialogHearsTheKeyboard) {
    std::vector<std::string> answers;
    Ask(answers, "first");
    Ask(answers, "second");
    EXPECT_EQ(DesktopDialog::ModalCount(), 2);
    Press(KeyCode('n'));
    EXPECT_EQ(DesktopDialog::ModalCount(), 1);
    // Return isn't in the key mapping, yet it picks "Yes", the first action, in the dialog that
    // has come to the top.
    Press(KeyCode::Return);
    EXPECT_THAT(answers, ElementsAre("second No", "first Yes"));
    Ask(answers, "third");
    // Escape closes the dialog without running an action, so the answers keep their two entries.
    Press(KeyCode::Escape);
    EXPECT_EQ(DesktopDialog::ModalCount(), 0);
    EXPECT_EQ(answers.size(), 2u);
}

// Walks forward through a row, then inside a dialog above it, and then backward through the row
// again. The disabled button "Off" stands between the two usable controls and must be passed over
// in both directions.
TEST_F(DesktopDialogTest, TheTabKeyGoesThroughWhatCanBeUsed) {
    canvas->AddComponent<KeyboardFocus>();
    auto &field = Show<TextField>(R"({"template": "ui/desktop/layout/Row", "items": [
        {"name": "First", "template": "ui/desktop/controls/Field"},
        {"name": "Off", "template": "ui/desktop/controls/Button", "enabled": false},
        {"name": "Last", "template": "ui/desktop/controls/CheckBox"}]})");
    const auto selected = [] {
        const SceneObject *object = EventSystem::Current()->SelectedObject();
        return object ? object->Name() : "";
    };
    Press(KeyCode::Tab);
    EXPECT_TRUE(field.IsFocused());
    Press(KeyCode::Tab);
    EXPECT_EQ(selected(), "Last");
    Press(KeyCode::Space);
    EXPECT_TRUE(Part<Toggle>("Last").IsOn());
    std::vector<std::string> answers;
    Ask(answers, "Sure?");
    // The row below is out of reach now: two presses go to "No" and then to "Yes", without leaving
    // the dialog.
    Press(KeyCode::Tab);
    EXPECT_EQ(selected(), "No");
    Press(KeyCode::Tab);
    EXPECT_EQ(selected(), "Yes");
    Press(KeyCode::Space);
    EXPECT_THAT(answers, ElementsAre("Sure? Yes"));
    // When the dialog closes, the selection returns to the object that had it before.
    EXPECT_EQ(selected(), "Last");
    // Shift has to be down during the frames that Press steps through, and is released afterwards
    // so that it doesn't change later keys.
    Input::PostKey(KeyCode::LeftShift, true);
    Press(KeyCode::Tab);
    Input::PostKey(KeyCode::LeftShift, false);
    EXPECT_TRUE(field.IsFocused());
}

// Selecting index 1 is recorded once, although two handlers were added, because the one for combo
// box 7 doesn't listen to the first box. After OnDialogClose the handlers are gone, so selecting
// index 0 leaves the record at 1.
TEST_F(DesktopDialogTest, HandlersOfChoicesGoWithTheirDialog) {
    DialogSettings settings;
    settings.canvas = canvas;
    DesktopDialog *dialog = DesktopDialog::Open(
        settings, ContentLoader::Current().Load<SceneObject>("ui/desktop/dialogs/ComboInput").Get());
    auto *inputs = dialog->GetComponent<DialogInputHelper>();
    const Ref<ComboBox> combo = inputs->iconComboboxes.front();
    combo->SetTexts({"Level", "Power"});
    std::vector<int> chosen;
    const auto note = [&chosen](int index, const auto &) { chosen.push_back(index); };
    inputs->AddComboSelectHandler(0, note);
    inputs->AddComboSelectHandler(7, note);
    combo->SetSelectedIndex(1);
    inputs->OnDialogClose();
    combo->SetSelectedIndex(0);
    EXPECT_THAT(chosen, ElementsAre(1));
    EXPECT_TRUE(inputs->inputFields.front()->IsFocused());
}

// Follows one choice from opening the list to picking an entry, and then changes the data under
// the selection.
TEST_F(DesktopDialogTest, ComboBoxesAreUsedWithTheKeyboard) {
    auto &combo = Show<ComboBox>(R"({"template": "ui/desktop/controls/ComboBox"})");
    std::vector<std::string> names;
    // With the numbers 0 to 39, "17" and "23" each occur in just one name, so the text typed below
    // leaves two known entries.
    for (int i = 0; i < 40; ++i)
        names.push_back("Block " + std::to_string(i));
    combo.SetTexts(names);
    std::vector<int> chosen;
    combo.OnSelect.Add([&chosen](int index, const auto &) { chosen.push_back(index); });

    // A text that is not among the choices is shown, but not selected.
    combo.ShowOther("Honey");
    EXPECT_EQ(combo.Text(), "Honey");
    EXPECT_EQ(combo.SelectedIndex(), -1);

    EventSystem::Current()->SetSelectedObject(combo.Host());
    // On a closed box the arrow opens the list; further down, with the list open, it moves to the
    // next entry.
    Press(KeyCode::DownArrow);
    ASSERT_TRUE(combo.IsOpen());
    // The comma separates alternatives, which leaves "Block 17" and "Block 23". The arrow then
    // goes to the second, and OnSelect reports 23, the index in the whole list and not the 1 of
    // the filtered one.
    Type("17, 23");
    Press(KeyCode::DownArrow);
    Press(KeyCode::Return);
    EXPECT_FALSE(combo.IsOpen());
    EXPECT_THAT(chosen, ElementsAre(23));
    EXPECT_EQ(EventSystem::Current()->SelectedObject(), combo.Host());

    // The selection belongs to the item: with one item less before it, index 23 becomes 22, and
    // with no items left it is -1.
    combo.DataSource()->RemoveAt(0);
    EXPECT_EQ(combo.SelectedIndex(), 22);
    combo.DataSource()->Clear();
    EXPECT_EQ(combo.SelectedIndex(), -1);
}

// Just two reports are expected at the end, because SetValue raises no OnValuesChange and an edit
// that gives no number is dropped.
TEST_F(DesktopDialogTest, VectorsAreEditedByTheirComponents) {
    auto &input = Show<PexlarVectorInput>(R"({"template": "ui/desktop/controls/Vector"})");
    std::vector<VectorValue> values;
    input.OnValuesChange.Add([&values](const VectorValue &value) { values.push_back(value); });
    // Typed text replaces what the component held, and the value is reported once for the whole
    // edit, not for each character.
    const auto edit = [&](size_t component, std::string_view text) {
        input.Inputs()[component]->Activate();
        Type(text);
        input.Inputs()[component]->Deactivate();
    };
    // No value has been set yet, so there is no vector whose component could change.
    edit(0, "5");
    EXPECT_TRUE(values.empty());

    const std::string labels[] = {"left"};
    input.SetValue(Vector4(1.5f, 0.00001f, 3, 4));
    // Small numbers are written out instead of as 1e-05.
    EXPECT_EQ(input.Inputs()[1]->Text(), "0.00001");
    // One label is enough for three components; "Z" still appears, and "W" goes away with the
    // fourth component.
    input.SetValue(Vector3Int(1, 2, 3), labels);
    EXPECT_TRUE(IsOn("Z"));
    EXPECT_FALSE(IsOn("W"));
    // A whole number takes no point, so "-7.5" arrives as -75. The lone "-" that follows isn't a
    // number and reports nothing.
    edit(1, "-7.5");
    edit(1, "-");
    input.SetValue(Vector2(1, 2));
    EXPECT_FALSE(IsOn("Z"));
    // The comma is left out here as well, so "1,5" becomes 15.
    edit(0, "1,5");
    EXPECT_THAT(values, ElementsAre(VectorValue(Vector3Int(1, -75, 3)), VectorValue(Vector2(15, 2))));
}

// The field takes the focus by itself, but only after frames have passed. Return submits the text
// and keeps the focus, and the next character starts a new search: "d" replaces "abc" instead of
// making "abcd".
TEST_F(DesktopDialogTest, SearchFieldsTakeAndKeepTheKeyboard) {
    auto &field = Make<PexlarInputField>(R"({"template": "ui/desktop/controls/Search"})");
    EXPECT_FALSE(field.IsFocused());
    Step(2);
    EXPECT_TRUE(field.IsFocused());
    EXPECT_FALSE(IsOn("Clear"));
    Type("abc");
    EXPECT_TRUE(IsOn("Clear"));
    std::string submitted;
    field.Submitted.Add([&submitted](const std::string &text) { submitted = text; });
    Press(KeyCode::Return);
    EXPECT_EQ(submitted, "abc");
    EXPECT_TRUE(field.IsFocused());
    Type("d");
    EXPECT_EQ(field.Text(), "d");
}

// With limits of -10 and 90, each side of zero gets half of the track. 45 is half of 90 and lies
// at 0.5 + 0.5 * 45 / 90 = 0.75. On the full range it lies at (45 + 10) / 100 = 0.55.
TEST_F(DesktopDialogTest, ZeroStandsInTheMiddleUnlessTheRangeIsFull) {
    auto &slider = Show<DesktopSlider>(R"({"template": "ui/desktop/controls/Slider", "min": -10, "max": 90})");
    const auto place = [this] { return Part<RectTransform>("Track/Way/Knob").AnchorMin().x; };
    EXPECT_EQ(place(), 0.5f);
    slider.SetValue(45);
    EXPECT_EQ(place(), 0.75f);
    slider.SetFullRange(true);
    EXPECT_EQ(place(), 0.55f);
    EventSystem::Current()->SetSelectedObject(slider.Host());
    Press(KeyCode::LeftArrow);
    EXPECT_EQ(slider.Number(), 44);
    // The value 44 is above the new maximum and is pulled down to 40.
    slider.SetLimits(0, 40);
    EXPECT_EQ(slider.Number(), 40);
}

// Reads the console through the clipboard, where a line attached to a parent is indented by a tab.
TEST_F(DesktopDialogTest, ConsoleLinesHangOnOthersAndAreRewritten) {
    auto &console = Show<PexlarConsoleLogger>(R"({"template": "ui/desktop/Console"})");
    const auto copied = [&] {
        console.CopyToClipboard();
        return Device::Clipboard();
    };
    LogOptions options{.logLevel = Kelvane::CommonSdk::LogLevel::Info,
                       .parentingBehavior = LogParenting::SetAsParent,
                       .timestampFormat = ""};
    console.LogMessage("Checking", options);
    options.parentingBehavior = LogParenting::AttachToParent;
    console.LogMessage("levels/1", options);
    // Rewrites "Checking" in place, so its child stays below it, and then ends the parenthood for
    // later lines.
    options.parentingBehavior = LogParenting::OverwriteParent | LogParenting::ClearActiveParent;
    console.LogMessage("Checked", options);
    EXPECT_EQ(copied(), "Checked\n\tlevels/1\n");
    // No line has this number, so there is nothing to overwrite and the message becomes a line of
    // its own.
    options.parentOverride = 99;
    console.LogMessage("Without a parent", options);
    options.logLevel = Kelvane::CommonSdk::LogLevel::Debug;
    console.LogMessage("Too small", options);
    console.NewLine("Third");
    EXPECT_EQ(copied(), "Checked\n\tlevels/1\nWithout a parent\nThird\n");

    // Four lines are there and a fifth is added; the oldest go until three are left.
    console.SetMaxConsoleLines(3);
    console.NewLine("Fourth");
    EXPECT_EQ(copied(), "Without a parent\nThird\nFourth\n");

    // A line may be removed while other lines still refer to it as their parent.
    const LogOptions batch{.parentingBehavior = LogParenting::SetAsParent, .timestampFormat = ""};
    // Three more lines push "Batch" out of the limit of 3. Attaching to it or overwriting it then
    // adds plain lines without a tab.
    console.LogMessage("Batch", batch);
    for (const char *line : {"5", "6", "7"})
        console.NewLine(line);
    for (const LogParenting behavior : {LogParenting::AttachToParent, LogParenting::OverwriteParent})
        console.LogMessage(
            "Result", {.parentingBehavior = behavior, .parentOverride = batch.parentOverride, .timestampFormat = ""});
    EXPECT_EQ(copied(), "7\nResult\nResult\n");
    console.Clear();
    EXPECT_EQ(copied(), "");
}

// Sticky notifications stand outside the sequence. "First" is requested after "Second" but goes
// ahead of it, and "Second" waits until the 2 seconds of "First" are over. A Ref turns empty once
// its notification is destroyed, so the later checks test the Ref itself.
TEST_F(DesktopDialogTest, NotificationsOfASequenceComeInTurn) {
    auto &manager = Show<NotificationsManager>(R"({"template": "ui/desktop/notifications/Manager"})");
    const Ref<DesktopNotification> sticky = manager.ShowNotifySticky("Stays");
    const Ref<DesktopNotification> second = manager.ShowNotifyAutohide("Second", 5, NotifySequence::Last);
    const Ref<DesktopNotification> first = manager.ShowNotifyAutohide("First", 2, NotifySequence::First);
    Step();
    EXPECT_TRUE(sticky->IsShown() && first->IsShown() && !second->IsShown());
    Pass(2.5);
    EXPECT_TRUE(sticky->IsShown() && !first && second->IsShown());
    sticky->Hide();
    Pass(6);
    EXPECT_FALSE(sticky || second);
}

// The dialog starts in the folder of the selected file, "levels", and lists the folder "old"
// before the two matching files; "notes.txt" doesn't fit the pattern.
TEST_F(DesktopDialogTest, FilesArePickedBelowTheRootOnly) {
    namespace fs = std::filesystem;
    const fs::path root = fs::path(testing::TempDir()) / "Picks";
    fs::create_directories(root / "levels" / "old");
    for (const char *name : {"levels/2.json", "levels/10.json", "levels/notes.txt"})
        std::ofstream(root / name) << "{}";
    std::string chosen;
    FilePick pick;
    pick.root = root;
    pick.selected = "levels/2.json";
    pick.pattern = "*.json";
    pick.onChosen = [&chosen](const std::string &path) { chosen = path; };

    DesktopFileDialog *dialog = DesktopFileDialog::OpenFile(pick, *canvas);
    Step();
    auto *list = dialog->GetComponentInChildren<ListViewIcons>();
    const auto names = [list] {
        std::vector<std::string> shown;
        for (const auto &item : *list->DataSource())
            shown.push_back(item->name);
        return shown;
    };
    EXPECT_EQ(names().front(), "old");
    EXPECT_EQ(names().size(), 3u);
    EXPECT_EQ(list->SelectedItem()->name, "2.json");
    dialog->GoUp();
    // The first call reaches the root and the second has no effect. The folder that was just left
    // is selected, so "Choose" leads back into it.
    dialog->GoUp();
    EXPECT_EQ(dialog->Folder(), root);
    EXPECT_EQ(list->SelectedItem()->name, "levels");
    // Choosing a folder opens it; choosing a file ends the dialog.
    dialog->GetComponent<DesktopDialog>()->Press("Choose");
    // The index is looked up by name after the folder was opened, because the list has been filled
    // anew.
    list->SetSelectedIndex(list->FindItem("10.json"));
    dialog->GetComponent<DesktopDialog>()->Press("Choose");
    EXPECT_EQ(chosen, root / "levels" / "10.json");

    // A selection outside the root is not followed; the dialog opens at the root instead.
    pick.selected = root.parent_path();
    EXPECT_EQ(DesktopFileDialog::OpenFolder(pick, *canvas)->Folder(), root);
    fs::remove_all(root);
}

}
