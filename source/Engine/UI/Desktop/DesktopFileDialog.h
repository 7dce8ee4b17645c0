#pragma once

#include "Engine/UI/Desktop/DesktopDialog.h"
#include "Engine/UI/Desktop/IconListItem.h"
#include "Hostside/Window/KeyRepeat.h"

#include <filesystem>

namespace Hostside {
class TextField;
}

namespace Norvex {

class DesktopList;
class ListViewIcons;

// Settings and callbacks of a file dialog.
struct FilePick {
    std::string title = "Open";
    // The user can't leave this folder.
    std::filesystem::path root = "/";
    // The folder to start in, or the file to select at the start: a path below the root.
    std::filesystem::path selected;
    // A pattern for the names of files, such as "*.json"; empty for all files.
    std::string pattern;
    // Called with the full path.
    Delegate<void(const std::string &path)> onChosen;
    Action onCanceled;
};

// Lets the user choose a file or a folder below a root. Must be on the same object as a DesktopDialog.
class DesktopFileDialog final : public Component {
public:
    // Opens a copy of the template `model`, such as "ui/desktop/dialogs/File".
    static DesktopFileDialog *Open(const FilePick &pick, Canvas &canvas, const SceneObject &model);
    static DesktopFileDialog *OpenFile(const FilePick &pick, Canvas &canvas);
    static DesktopFileDialog *OpenFolder(const FilePick &pick, Canvas &canvas);

    const std::filesystem::path &Folder() const { return folder; }
    void GoUp();

    static void Describe(TypeDescription<DesktopFileDialog> type);

private:
    void Begin(const FilePick &newPick);
    void Enter(const std::filesystem::path &newFolder);
    void ShowEntries();
    void OnSelected(int index);
    void OnDoubleClicked(int index);
    void OnLateUpdate() override;
    bool Choose();
    void ShowChoice();
    bool IsWithinRoot(const std::filesystem::path &path) const;

    Ref<ListViewIcons> list;
    Ref<TextField> search;
    Ref<Label> place;
    Ref<Button> upButton;
    Ref<Sprite> folderIcon;
    Ref<Sprite> fileIcon;
    // Whether the user chooses a folder, and sees no files.
    bool picksFolders = false;

    FilePick pick;
    std::filesystem::path folder;
    std::vector<std::shared_ptr<IconListItem>> entries;
    bool isChosen = false;
    KeyRepeat keys;
};

}
