#pragma once

#include "Engine/UI/Desktop/DesktopList.h"

#include <string_view>
#include <unordered_map>

namespace Hostside {
class Image;
class Label;
class Sprite;
}

namespace Norvex {

// Anything can stand in a tree: its owner knows the class, and gets it back by TreeView::As.
using TreeItem = std::shared_ptr<Target>;

class TreeRow;

struct TreeItemDataBindingArgs {
    const TreeItem &item;
    // To be given its text and icon.
    TreeRow &row;
    bool hasChildren;
    bool canDrag;
};
struct TreeItemExpandingArgs {
    const TreeItem &item;
    // Those that it has in the tree so far. Whoever builds them only now gives others.
    std::vector<TreeItem> children;
};
struct TreeItemTryExpandingArgs {
    const TreeItem &item;
    // Everything below it too.
    bool expandsAll = false;
};
struct TreeSelectionChangedArgs {
    std::vector<TreeItem> oldItems;
    std::vector<TreeItem> newItems;
};

enum class TreeDropAction { None, SetLastChild, SetPrevSibling, SetNextSibling };
struct TreeItemDropArgs {
    std::vector<TreeItem> dragItems;
    TreeItem dropTarget;
    TreeDropAction action = TreeDropAction::None;
    // Then the tree leaves everything where it is.
    bool cancel = false;
};

// A row of a tree: an arrow for what has children, an icon and a text, further to the right the deeper it is.
class TreeRow : public DesktopRow {
public:
    void SetText(std::string_view newText);
    void SetIcon(Sprite *newIcon, const Color &tint = Color::White);
    // None is that of the style.
    void SetTextColor(const std::optional<Color> &color);
    void SetBold(bool is);

    Label *Text() const { return text.Get(); }
    Image *Icon() const { return icon.Get(); }
    const TreeItem &Item() const { return item; }

    static void Describe(TypeDescription<TreeRow> type);

private:
    friend class TreeView;

    void ShowPlace(int depth, bool hasChildren, bool isExpanded);
    bool IsOnExpander(const Vector2 &screen, const Camera *camera) const;

    Ref<Image> expander;
    Ref<Image> icon;
    Ref<Label> text;
    TreeItem item;
    int depth = -1;
};

// A tree whose items get their children when they are expanded for the first time. What an item looks like is told by
// the handlers of ItemDataBinding, for the rows in view only. An item stands in it once.
class TreeView final : public DesktopList {
public:
    Signal<TreeView, TreeItemDataBindingArgs &> ItemDataBinding;
    // Each time it is about to be expanded.
    Signal<TreeView, TreeItemExpandingArgs &> ItemExpanding;
    // The user has pressed its arrow.
    Signal<TreeView, TreeItemTryExpandingArgs &> ItemTryExpandingAll;
    Signal<TreeView, const TreeItem &> ItemDoubleClick;
    Signal<TreeView, TreeSelectionChangedArgs &> ItemSelectionChanged;
    // Before the tree moves what was dragged, and after it.
    Signal<TreeView, TreeItemDropArgs &> ItemBeginDrop;
    Signal<TreeView, const TreeItemDropArgs &> ItemDrop;

    TreeView();
    ~TreeView() override;

    template <typename T>
    static std::shared_ptr<T> As(const TreeItem &item) {
        return std::dynamic_pointer_cast<T>(item);
    }

    // --- Items ---

    // Those at the top, all collapsed.
    void SetItems(std::vector<TreeItem> roots);
    template <typename T>
    void SetItems(const std::vector<std::shared_ptr<T>> &roots) {
        SetItems(std::vector<TreeItem>(roots.begin(), roots.end()));
    }
    // Below none they are those at the top; others have them once they were expanded or added.
    std::vector<TreeItem> Children(const TreeItem &item = nullptr) const;
    TreeItem Parent(const TreeItem &item) const;
    bool Contains(const TreeItem &item) const { return Find(item) != nullptr; }
    // As the last one, below none at the top.
    void AddChild(const TreeItem &parent, TreeItem item) { InsertChild(parent, -1, std::move(item)); }
    void InsertChild(const TreeItem &parent, int index, TreeItem item);
    // With everything below it.
    void RemoveItem(const TreeItem &item);
    void Clear() { SetItems(std::vector<TreeItem>()); }
    // It looks different now.
    void DataBindItem(const TreeItem &item);
    // Until the last of as many ends, rows stay as they are.
    void BeginUpdate() { ++updates; }
    void EndUpdate();

    // --- Expanding ---

    // False where nothing is below it.
    bool Expand(const TreeItem &item);
    void Collapse(const TreeItem &item);
    bool IsExpanded(const TreeItem &item) const;
    void ExpandAll(const TreeItem &item);
    void ToggleExpanded(const TreeItem &item);

    // --- Selection ---

    // They stay selected below a collapsed parent.
    TreeItem SelectedItem() const { return selectedItems.empty() ? nullptr : selectedItems.back(); }
    const std::vector<TreeItem> &SelectedItems() const { return selectedItems; }
    // Parents are expanded where it takes that.
    void SetSelectedItem(const TreeItem &item);
    void SetSelectedItems(const std::vector<TreeItem> &items);
    void ScrollIntoView(const TreeItem &item);

    // Of a row that is seen; -1 for none.
    int IndexOf(const TreeItem &item) const;
    TreeItem ItemAt(int index) const;
    // None where the item isn't in view.
    TreeRow *RowOf(const TreeItem &item) { return static_cast<TreeRow *>(RowAt(IndexOf(item))); }

    bool CanDrag() const { return canDrag; }
    void SetCanDrag(bool can) { canDrag = can; }

    static void Describe(TypeDescription<TreeView> type);

protected:
    int CountItems() const override { return int(shown.size()); }
    void ShowItem(DesktopRow &row, int index) override;
    bool ShowsItem(const DesktopRow &row, int index) const override;
    std::vector<int> FindSelected() override;
    void OnSelectionSet() override;
    void OnRowPressed(int index, PointerEvent &event) override;
    void OnRowDoubleClicked(int index, PointerEvent &event) override;
    bool HandleKeys() override;
    bool MayDrag(int index) override;
    std::optional<DropPlace> FindDropPlace(const DesktopList &source, int index, float part) const override;
    bool Drop(DesktopList &source, const std::vector<int> &dragged, const DropPlace &place) override;

private:
    struct Node {
        TreeItem item;
        Node *parent = nullptr;
        std::vector<std::unique_ptr<Node>> children;
        int depth = -1;
        // The one that it is seen in.
        int row = -1;
        bool isExpanded = false;
        bool hasChildren = false;
        bool canDrag = false;
    };

    Node *Find(const TreeItem &item) const;
    std::unique_ptr<Node> MakeNode(TreeItem item, Node &parent);
    void Forget(const Node &node);
    void SetChildren(Node &node, const std::vector<TreeItem> &items);
    void AddShown(Node &node);
    void OnNodesChanged();
    void FollowNodes();
    void TellSelection();

    Node root;
    std::unordered_map<const Target *, Node *> nodes;
    // Those in rows, from the top.
    std::vector<Node *> shown;
    // Rows may still stand for them until the next change is shown.
    std::vector<std::unique_ptr<Node>> removed;
    std::vector<TreeItem> selectedItems;
    std::vector<TreeItem> toldItems;
    int updates = 0;
    bool isChanged = false;
    bool isFollowing = false;
    bool canDrag = false;
};

}
