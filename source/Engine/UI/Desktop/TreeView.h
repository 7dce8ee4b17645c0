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

// Items can be of any class: the owner gets its own class back with TreeView::As.
using TreeItem = std::shared_ptr<Target>;

class TreeRow;

struct TreeItemDataBindingArgs {
    const TreeItem &item;
    // The handler sets this row's text and icon.
    TreeRow &row;
    bool hasChildren;
    bool canDrag;
};
struct TreeItemExpandingArgs {
    const TreeItem &item;
    // The item's current children. If they are only created when the item is expanded, the handler puts them here.
    std::vector<TreeItem> children;
};
struct TreeItemTryExpandingArgs {
    const TreeItem &item;
    // Whether to expand everything below the item, too.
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
    // If a handler sets this, the tree doesn't move anything.
    bool cancel = false;
};

// A row of a tree: an arrow if the item has children, an icon and a text, indented by its depth.
class TreeRow : public DesktopRow {
public:
    void SetText(std::string_view newText);
    void SetIcon(Sprite *newIcon, const Color &tint = Color::White);
    // Null stands for the text colour of the style.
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

// A tree whose items get their children when they are first expanded, and their text and icon when they come into view
// (ItemDataBinding). An item can be in the tree only once.
class TreeView final : public DesktopList {
public:
    Signal<TreeView, TreeItemDataBindingArgs &> ItemDataBinding;
    // Raised each time before an item is expanded.
    Signal<TreeView, TreeItemExpandingArgs &> ItemExpanding;
    // Raised when the user presses an item's arrow. A handler can set expandsAll.
    Signal<TreeView, TreeItemTryExpandingArgs &> ItemTryExpandingAll;
    Signal<TreeView, const TreeItem &> ItemDoubleClick;
    Signal<TreeView, TreeSelectionChangedArgs &> ItemSelectionChanged;
    // Raised before and after the tree moves the dragged items.
    Signal<TreeView, TreeItemDropArgs &> ItemBeginDrop;
    Signal<TreeView, const TreeItemDropArgs &> ItemDrop;

    TreeView();
    ~TreeView() override;

    template <typename T>
    static std::shared_ptr<T> As(const TreeItem &item) {
        return std::dynamic_pointer_cast<T>(item);
    }

    // --- Items ---

    // Sets the items at the top level, all collapsed.
    void SetItems(std::vector<TreeItem> roots);
    template <typename T>
    void SetItems(const std::vector<std::shared_ptr<T>> &roots) {
        SetItems(std::vector<TreeItem>(roots.begin(), roots.end()));
    }
    // Returns the item's children; for null, the items at the top level. An item may have no children until it is
    // expanded.
    std::vector<TreeItem> Children(const TreeItem &item = nullptr) const;
    TreeItem Parent(const TreeItem &item) const;
    bool Contains(const TreeItem &item) const { return Find(item) != nullptr; }
    // Adds the item as the last child; with a null parent, at the top level.
    void AddChild(const TreeItem &parent, TreeItem item) { InsertChild(parent, -1, std::move(item)); }
    void InsertChild(const TreeItem &parent, int index, TreeItem item);
    // Removes the item with all its descendants.
    void RemoveItem(const TreeItem &item);
    void Clear() { SetItems(std::vector<TreeItem>()); }
    // Must be called after a change of an item's text or icon.
    void DataBindItem(const TreeItem &item);
    // After BeginUpdate, no rows appear or disappear until EndUpdate. The calls may be nested.
    void BeginUpdate() { ++updates; }
    void EndUpdate();

    // --- Expanding ---

    // Returns false if the item has no children.
    bool Expand(const TreeItem &item);
    void Collapse(const TreeItem &item);
    bool IsExpanded(const TreeItem &item) const;
    void ExpandAll(const TreeItem &item);
    void ToggleExpanded(const TreeItem &item);

    // --- Selection ---

    // Items stay selected even if their parent is collapsed.
    TreeItem SelectedItem() const { return selectedItems.empty() ? nullptr : selectedItems.back(); }
    const std::vector<TreeItem> &SelectedItems() const { return selectedItems; }
    // Expands the parents if necessary.
    void SetSelectedItem(const TreeItem &item);
    void SetSelectedItems(const std::vector<TreeItem> &items);
    void ScrollIntoView(const TreeItem &item);

    // Returns the index of the item's row; -1 if it has none.
    int IndexOf(const TreeItem &item) const;
    TreeItem ItemAt(int index) const;
    // Returns null if the item isn't in view.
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
        // The index of the item's row; -1 if it has none.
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
    // The items that have rows, from the top.
    std::vector<Node *> shown;
    // Removed nodes, kept until the next change is shown, since rows may still refer to them.
    std::vector<std::unique_ptr<Node>> removed;
    std::vector<TreeItem> selectedItems;
    std::vector<TreeItem> toldItems;
    int updates = 0;
    bool isChanged = false;
    bool isFollowing = false;
    bool canDrag = false;
};

}
