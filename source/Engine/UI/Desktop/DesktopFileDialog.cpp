/*
 * Lets the user browse folders below a root inside a DesktopDialog on the same object. Open
 * creates the dialog, binds its "Choose" button and calls Begin, which connects the signals and
 * enters the first folder. Enter reads a folder from the disk into the entries, and ShowEntries
 * filters these by the search text into the list. Choose reports the result through the callbacks
 * of the pick, and closing without a choice counts as canceling.
 */
#include "Engine/UI/Desktop/DesktopFileDialog.h"

#include "Engine/UI/Desktop/DesktopStyle.h"
#include "Engine/UI/Desktop/ListViewIcons.h"
#include "Foundation/Culture.h"
#include "Foundation/Describe.h"
#include "Foundation/Text.h"
#include "Hostside/Canvas/TextField.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Text/Label.h"
#include "Hostside/Window/Input.h"

#include <fnmatch.h>

namespace Norvex {

namespace fs = std::filesystem;

void DesktopFileDialog::Describe(TypeDescription<DesktopFileDialog> type) {
    using Self = DesktopFileDialog;
    type.Base<Component>()
        .Fields<&Self::list, &Self::search, &Self::place, &Self::upButton, &Self::folderIcon, &Self::fileIcon,
                &Self::picksFolders>()
        .Methods<&Self::GoUp>();
}
DESCRIBED_TYPE(DesktopFileDialog, "Norvex.DesktopFileDialog")

DesktopFileDialog *DesktopFileDialog::OpenFile(const FilePick &pick, Canvas &canvas) {
    return Open(pick, canvas, *ContentLoader::Current().Load<SceneObject>("ui/desktop/dialogs/File"));
}

DesktopFileDialog *DesktopFileDialog::OpenFolder(const FilePick &pick, Canvas &canvas) {
    return Open(pick, canvas, *ContentLoader::Current().Load<SceneObject>("ui/desktop/dialogs/Folder"));
}

DesktopFileDialog *DesktopFileDialog::Open(const FilePick &pick, Canvas &canvas, const SceneObject &model) {
    DialogSettings settings;
    settings.title = pick.title;
    settings.message.clear();
    settings.canvas = &canvas;
    settings.focusButton = "Choose";
    // The actions are empty at first, because the component that handles "Choose" exists only once
    // the template has been copied. The buttons are then built again with the real action.
    // "Cancel" stays without one, which simply closes the dialog.
    settings.actions = {{"Choose", {}}, {std::string(DialogSettings::BUTTON_CANCEL), {}}};
    DesktopDialog *dialog = DesktopDialog::Open(settings, &model);
    auto *files = dialog->GetComponent<DesktopFileDialog>();
    settings.actions.front().second = {files, [files] { return files->Choose(); }};
    dialog->SetButtons(settings.actions, settings.focusButton);
    files->Begin(pick);
    return files;
}

void DesktopFileDialog::Begin(const FilePick &newPick) {
    pick = newPick;
    // IsWithinRoot compares paths as text, so the root has to be absolute and free of dots:
    // "/data/x/../maps" becomes "/data/maps".
    pick.root = fs::absolute(pick.root).lexically_normal();
    list->Selected.Add(Delegate(this, &DesktopFileDialog::OnSelected));
    list->DoubleClicked.Add(Delegate(this, &DesktopFileDialog::OnDoubleClicked));
    search->ValueChanged.Add({this, [this](const std::string &) { ShowEntries(); }});
    // The signal is also raised after a successful choice, so the flag tells the two apart.
    GetComponent<DesktopDialog>()->OnDialogClose.Add({this, [this] {
                                                          if (!isChosen)
                                                              pick.onCanceled();
                                                      }});

    const fs::path wanted = pick.selected.empty() ? pick.root : (pick.root / pick.selected).lexically_normal();
    std::error_code error;
    if (!IsWithinRoot(wanted))
        return Enter(pick.root);
    if (fs::is_directory(wanted, error))
        return Enter(wanted);
    // What isn't a folder is taken for a file. With the root "/data" and the selection
    // "maps/a.json", this enters "/data/maps" and selects "a.json". If that folder doesn't exist,
    // the root is shown.
    Enter(fs::is_directory(wanted.parent_path(), error) ? wanted.parent_path() : pick.root);
    if (const int index = list->FindItem(wanted.filename().string()); index >= 0) {
        list->SetSelectedIndex(index);
        list->ScrollTo(index);
    }
}

bool DesktopFileDialog::IsWithinRoot(const fs::path &path) const {
    // Starts with ".." for a path outside: "/database" relative to "/data" is "../database", so a
    // common beginning isn't enough. The root itself gives "." and counts as inside.
    const fs::path inside = path.lexically_relative(pick.root);
    return !inside.empty() && *inside.begin() != "..";
}

// --- The folder ---

void DesktopFileDialog::GoUp() {
    // A copy, since Enter overwrites the folder. The name is needed afterwards to select the
    // folder that was just left.
    const fs::path left = folder;
    if (!IsWithinRoot(folder.parent_path()) || folder == pick.root)
        return;
    Enter(folder.parent_path());
    list->SetSelectedIndex(list->FindItem(left.filename().string()));
}

void DesktopFileDialog::Enter(const fs::path &newFolder) {
    folder = newFolder;
    entries.clear();
    const Color &tint = DesktopStyle::Current().colors.dimText;
    std::error_code error;
    // With the error code, an unreadable folder gives an empty or shorter list instead of an
    // exception.
    for (fs::directory_iterator entry(folder, fs::directory_options::skip_permission_denied, error), end;
         !error && entry != end; entry.increment(error)) {
        const std::string name = entry->path().filename().string();
        // Separate from the loop's error, so that one entry of unknown kind counts as a file and
        // doesn't end the listing.
        std::error_code unknown;
        const bool isFolder = entry->is_directory(unknown);
        const bool fits = pick.pattern.empty() || fnmatch(pick.pattern.c_str(), name.c_str(), 0) == 0;
        // The pattern applies to files only; folders stay visible, or the user couldn't reach the
        // files within them.
        if (name.starts_with('.') || (!isFolder && (picksFolders || !fits)))
            continue;
        const auto item = std::make_shared<IconListItem>(name, isFolder ? folderIcon.Get() : fileIcon.Get(), isFolder);
        item->iconColor = tint;
        entries.push_back(item);
    }
    // Folders come before files, and within each group the names follow the order of the language.
    std::ranges::sort(entries, [](const auto &a, const auto &b) {
        const bool isFolder = a->template DataAs<bool>();
        return isFolder != b->template DataAs<bool>() ? isFolder : CompareCulture(a->name, b->name) < 0;
    });
    const fs::path inside = folder.lexically_relative(pick.root);
    // Shows the place from the root's own name on: for the root "/data/maps", the folder
    // "/data/maps/old" reads "maps/old". The root "/" has no name and is shown whole.
    const std::string base = pick.root.has_filename() ? pick.root.filename().string() : pick.root.string();
    place->SetText(inside == "." ? base : (fs::path(base) / inside).string());
    upButton->SetInteractable(folder != pick.root);
    // Cleared silently, because the signal would call ShowEntries a second time.
    search->SetTextWithoutNotify({});
    ShowEntries();
}

void DesktopFileDialog::ShowEntries() {
    std::vector<std::shared_ptr<IconListItem>> shown;
    std::ranges::copy_if(entries, std::back_inserter(shown),
                         [this](const auto &item) { return ContainsIgnoringCase(item->name, search->Text()); });
    list->SetDataSource(std::make_shared<IconList>(std::move(shown)));
    ShowChoice();
}

// --- Selection ---

void DesktopFileDialog::OnSelected(int) { ShowChoice(); }

void DesktopFileDialog::ShowChoice() {
    // If no folder is selected, a folder dialog chooses the open one.
    if (Button *button = GetComponent<DesktopDialog>()->FindButton("Choose"))
        button->SetInteractable(picksFolders || list->SelectedIndex() >= 0);
}

void DesktopFileDialog::OnDoubleClicked(int index) {
    // Holds on to the item, as Enter replaces the entries and the data source.
    const std::shared_ptr<IconListItem> item = (*list->DataSource())[index];
    if (item->DataAs<bool>())
        Enter(folder / item->name);
    else
        GetComponent<DesktopDialog>()->Press("Choose");
}

// The result decides whether the dialog closes. A folder in a file dialog is entered, which keeps
// it open. A folder dialog without a selection returns the folder that is shown.
bool DesktopFileDialog::Choose() {
    const std::shared_ptr<IconListItem> item = list->SelectedItem();
    if (item && item->DataAs<bool>() && !picksFolders) {
        Enter(folder / item->name);
        return false;
    }
    if (!item && !picksFolders)
        return false;
    // Set before the dialog closes, since the handler of OnDialogClose reads it.
    isChosen = true;
    pick.onChosen((item ? folder / item->name : folder).string());
    return true;
}

void DesktopFileDialog::OnLateUpdate() {
    if (DesktopDialog::Topmost() != GetComponent<DesktopDialog>())
        return;
    // The arrow keys move through the list even while the search field has the keyboard focus.
    if (search->IsFocused()) {
        // Both keys at once cancel each other out. While the field has the focus, the code below
        // isn't reached, so backspace and the right arrow keep editing the text.
        const int step = int(keys.IsTyped(KeyCode::DownArrow)) - int(keys.IsTyped(KeyCode::UpArrow));
        const int index = list->SelectedIndex() + step;
        if (step == 0 || index < 0 || index >= list->ItemsCount())
            return;
        list->SetSelectedIndex(index);
        return list->ScrollTo(index);
    }
    if (Input::Take(KeyCode::Backspace))
        GoUp();
    const std::shared_ptr<IconListItem> item = list->SelectedItem();
    if (item && item->DataAs<bool>() && Input::Take(KeyCode::RightArrow))
        Enter(folder / item->name);
}

}
