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

// What a file dialog offers, and whom it tells.
struct FilePick {
    std::string title = "Open";
    // Nothing outside of it can be reached.
    std::filesystem::path root = "/";
    // Where it begins, or what it begins with: a path below the root.
    std::filesystem::path selected;
    // Of the files, such as "*.json"; empty for all.
    std::string pattern;
    // Called with the full path.
    Delegate<void(const std::string &path)> onChosen;
    Action onCanceled;
};

// Beside a dialog: lets the user pick a file, or a folder. Both lie below a root, which can't be left.
class DesktopFileDialog final : public Component {
public:
    // The template is one of "ui/desktop/dialogs/File" and "Folder", or like them.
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
    // It picks folders, and shows no files.
    bool picksFolders = false;

    FilePick pick;
    std::filesystem::path folder;
    std::vector<std::shared_ptr<IconListItem>> entries;
    bool isChosen = false;
    KeyRepeat keys;
};

}
