/*
 * Stands behind a page of desktop widgets. It fills the combo boxes and vector inputs when it is
 * created, and then offers methods that open dialogs, menus and notifications or write to the
 * console. All message and input dialogs go through Open, which puts them on the root canvas, and
 * both ways to open the menu share Entries. Nothing here changes a level: the choices lead only to
 * messages or further dialogs.
 */
#include "Engine/UI/Desktop/ComboBox.h"
#include "Engine/UI/Desktop/ContextMenu.h"
#include "Engine/UI/Desktop/DesktopFileDialog.h"
#include "Engine/UI/Desktop/DialogParts.h"
#include "Engine/UI/Desktop/NotificationsManager.h"
#include "Engine/UI/Desktop/PexlarVectorInput.h"
#include "Foundation/Describe.h"
#include "Foundation/Text.h"
#include "Hostside/Canvas/TextField.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/SceneObject.h"

using namespace Norvex;

namespace Tarrowby {

// Gives the widgets of the desktop demo something to show and to do.
class DesktopControlsDemo final : public Component {
public:
    void AskQuestion() { Ask("Delete the level?", "\"Sugar rush\" is used by two events."); }
    void Rename() {
        DialogSettings settings;
        settings.title = "Rename the level";
        settings.message = "Enter new name";
        // The focused button is named by its text, so it has to match one of the actions below.
        // The same constant serves for both.
        settings.focusButton = DialogSettings::BUTTON_CHANGE;
        settings.actions = {{std::string(DialogSettings::BUTTON_CHANGE), {}}, {"Cancel", {}}};
        // The text can be set only after Open, since the input field belongs to the new dialog.
        // The model needs a DialogInputHelper with at least one field.
        Open(settings, "ui/desktop/dialogs/Rename")
            ->GetComponent<DialogInputHelper>()
            ->inputFields.front()
            ->SetText("sugar-rush");
    }
    void AddAsset() {
        DialogSettings settings;
        settings.title = "Add asset?";
        settings.message = "Select asset/template type and enter name.";
        settings.focusButton = DialogSettings::BUTTON_ADD;
        settings.actions = {{std::string(DialogSettings::BUTTON_ADD), {}}, {"Cancel", {}}};
        const auto *inputs = Open(settings, "ui/desktop/dialogs/ComboInput")->GetComponent<DialogInputHelper>();
        // The model needs two of these boxes, the first for the type and the second for the
        // template. The texts go in before the index, which refers to them.
        inputs->iconComboboxes[0]->SetTexts({"Level", "Board rules", "Power", "Event"});
        inputs->iconComboboxes[0]->SetSelectedIndex(0);
        inputs->iconComboboxes[1]->SetTexts({"8 x 8", "9 x 9"});
        inputs->iconComboboxes[1]->SetSelectedIndex(0);
    }
    void ShowResults() {
        // A type of this method alone, which Init accepts as it is, so the rows need no shared
        // base class.
        struct Result {
            std::string result;
            InfoType resultType;
        };
        DialogSettings settings;
        settings.title = "Check of 3 levels";
        settings.message.clear();
        settings.focusButton = DialogSettings::BUTTON_OK;
        settings.actions = {{std::string(DialogSettings::BUTTON_OK), {}}};
        Open(settings, "ui/desktop/dialogs/InfoList")
            ->GetComponent<DialogInfoList>()
            ->Init(std::vector<Result>{{"levels/057: the exit can't be reached", InfoType::Error},
                                       {"levels/058: more than 40 moves", InfoType::Warning},
                                       {"levels/059", InfoType::Success}});
    }
    void PickFile() {
        FilePick pick;
        pick.title = "Choose a level";
        pick.root = ContentLoader::Current().Root();
        // Starts from the same root as the dialog, so the selected file lies within the tree that
        // can be browsed.
        pick.selected = pick.root / "levels" / "057.json";
        pick.pattern = "*.json";
        pick.onChosen = {this, [this](const std::string &path) { console->NewLineShortTS(path); }};
        DesktopFileDialog::OpenFile(pick, *Canvas::Of(*this)->Root());
    }
    void PickFolder() {
        // Sets no selection and no pattern, unlike PickFile.
        FilePick pick;
        pick.title = "Choose a folder";
        pick.root = ContentLoader::Current().Root();
        pick.onChosen = {this, [this](const std::string &path) { console->NewLineShortTS(path); }};
        DesktopFileDialog::OpenFolder(pick, *Canvas::Of(*this)->Root());
    }
    void Log() {
        // One set of options serves the whole group and is changed between the calls, so their
        // order matters. The first message becomes the parent and the three levels are attached to
        // it. The last message overwrites the parent and also clears it, so that later messages
        // don't join this group.
        LogOptions options{Kelvane::CommonSdk::LogLevel::Info, LogParenting::SetAsParent};
        console->LogMessage("Checking the levels", options);
        options.parentingBehavior = LogParenting::AttachToParent;
        for (const char *level : {"057", "058", "059"})
            console->LogMessage("levels/" + std::string(level), options);
        options.success = true;
        options.parentingBehavior = LogParenting::OverwriteParent | LogParenting::ClearActiveParent;
        console->LogMessage("Checked the levels", options);
    }
    void OpenMenu(SceneObject *button) { ContextMenu::OpenBelow(Entries(), RequireRect(*button)); }
    void Notify() {
        notifications->ShowNotifyAutohide("The level has been saved", 4, NotifySequence::None, InfoType::Success);
    }
    void NotifyInTurn() {
        // The three calls follow one another at once. It is NotifySequence::Last that puts each
        // message behind those before it.
        for (const char *name : {"first", "second", "third"})
            notifications->ShowNotifyAutohide("This is the " + std::string(name) + " one of three", 2,
                                              NotifySequence::Last, InfoType::None);
    }
    void NotifyError() {
        notifications->ShowNotifySticky(
            "Level 57 can't be written: the disk is full. Its changes are kept here until there is room.");
    }

    static void Describe(TypeDescription<DesktopControlsDemo> type);

private:
    void OnCreated() override {
        for (PexlarVectorInput *input : GetComponentsInChildren<PexlarVectorInput>(true))
            input->SetValue(Vector3(1.5f, 0.25f, -3));
        const auto pieces = std::make_shared<IconList>();
        for (const char *name : {"apricot-croissant", "blueberry-muffin", "lemon-macaron", "pistachio-eclair",
                                 "plum-cupcake", "strawberry-tart"})
            pieces->Add(std::make_shared<IconListItem>(
                name, ContentLoader::Current().Load<Sprite>("pictures/pieces/" + std::string(name)).Get()));
        // The icons and the area may be left unset, but the levels and their combo box may not.
        // Index 2 is the lemon macaron.
        if (icons) {
            icons->SetDataSource(pieces);
            icons->SetSelectedIndex(2);
        }
        std::vector<std::string> names;
        // Pads the numbers to three digits, so 7 becomes levels/007. Since they start from 1 and
        // the indexes from 0, index 56 selects levels/057, the level that PickFile selects too.
        for (int level = 1; level <= 105; ++level)
            names.push_back("levels/" + PadStart(std::to_string(level), 3, '0'));
        levels->SetTexts(names);
        levels->SetSelectedIndex(56);
        if (area)
            area->Requested.Add({this, [this](const Vector2 &at) { ContextMenu::Open(Entries(), *area, at); }});
    }

    // Writes the canvas into the caller's settings, so callers needn't set it. This component has
    // to lie under a canvas itself.
    DesktopDialog *Open(DialogSettings &settings, std::string_view model) {
        settings.canvas = Canvas::Of(*this)->Root();
        return DesktopDialog::Open(settings, ContentLoader::Current().Load<SceneObject>(model).Get());
    }
    void Ask(std::string title, std::string message) {
        DialogSettings settings;
        settings.title = std::move(title);
        settings.message = std::move(message);
        settings.focusButton = "Delete";
        // Returns false so that the dialog stays open and the next one lies over it. The new
        // dialog comes from Ask as well and has the same button, so they can be stacked further.
        const auto askAgain = [this] {
            Ask("Really?", "This dialog lies over the first one.");
            return false;
        };
        settings.actions = {{"Delete", {}}, {"Once more", {this, askAgain}}, {"Cancel", {}}};
        Open(settings, "ui/desktop/dialogs/Message");
    }

    // Makes new entries for each opening, so the menu remembers nothing: the entry for hidden
    // files is ticked every time, even after a click on it.
    std::vector<MenuItem> Entries() {
        MenuItem copy{"Duplicate", {this, [this] { Notify(); }}};
        copy.shortcut = "Ctrl+D";
        MenuItem remove{"Delete …", {this, [this] { AskQuestion(); }}};
        remove.shortcut = "Del";
        MenuItem paste{"Paste", {}};
        paste.isEnabled = false;
        MenuItem hidden{"Show hidden files", {this, [this] { Notify(); }}};
        hidden.isChecked = true;
        // Has entries of its own in place of an action.
        MenuItem add{"Add", {}};
        add.items = {{"Level", {this, [this] { Notify(); }}}, {"Folder", {this, [this] { Notify(); }}}};
        return {add, copy, paste, MenuItem::Separator(), hidden, MenuItem::Separator(), remove};
    }

    Ref<ComboBox> levels;
    Ref<ComboBox> icons;
    Ref<ContextMenuArea> area;
    Ref<NotificationsManager> notifications;
    Ref<PexlarConsoleLogger> console;
};

void DesktopControlsDemo::Describe(TypeDescription<DesktopControlsDemo> type) {
    using Self = DesktopControlsDemo;
    type.Base<Component>()
        .Fields<&Self::levels, &Self::icons, &Self::area, &Self::notifications, &Self::console>()
        .Methods<&Self::AskQuestion, &Self::Rename, &Self::AddAsset, &Self::ShowResults, &Self::PickFile,
                 &Self::PickFolder, &Self::Log, &Self::OpenMenu, &Self::Notify, &Self::NotifyInTurn,
                 &Self::NotifyError>();
}
DESCRIBED_TYPE(DesktopControlsDemo, "Tarrowby.DesktopControlsDemo")

}
