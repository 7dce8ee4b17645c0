/*
 * Shows a hierarchy of items as the flat list of rows that DesktopList expects. Nodes hold the
 * hierarchy, and shown lists those whose parents are all expanded, in row order. Changes to the
 * nodes end in OnNodesChanged, which rebuilds shown and lets the base list follow, unless
 * BeginUpdate postpones it. The selection is kept as items rather than indices, so it survives
 * when rows move or disappear. Handlers supply children on expanding and the look of a row on
 * binding; since they may change the tree, nodes are looked up again afterwards.
 */
#include "Engine/UI/Desktop/TreeView.h"

#include "Engine/UI/Desktop/DesktopStyle.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Drawing/Camera.h"
#include "Hostside/Text/Label.h"

#include <algorithm>

namespace Norvex {

// --- Rows ---

void TreeRow::Describe(TypeDescription<TreeRow> type) {
    type.Base<DesktopRow>().Fields<&TreeRow::expander, &TreeRow::icon, &TreeRow::text>();
}
DESCRIBED_TYPE(TreeRow, "Norvex.TreeRow")

void TreeRow::SetText(std::string_view newText) {
    Host()->SetName(std::string(newText));
    text->SetText(newText);
}

// ShowPlace reserves room for an icon only if a sprite is set, so a row's icon has to be set
// before it runs. Without a sprite the image is made transparent.
void TreeRow::SetIcon(Sprite *newIcon, const Color &tint) {
    icon->SetSprite(newIcon);
    icon->SetColor(newIcon ? tint : Color::Clear);
}

void TreeRow::SetTextColor(const std::optional<Color> &color) {
    text->SetColor(color.value_or(DesktopStyle::Current().colors.text));
}

void TreeRow::SetBold(bool is) { text->SetBold(is); }

void TreeRow::ShowPlace(int newDepth, bool hasChildren, bool isExpanded) {
    const DesktopStyle::Sizes &sizes = DesktopStyle::Current().sizes;
    expander->SetColor(hasChildren ? DesktopStyle::Current().colors.dimText : Color::Clear);
    expander->GetRectTransform()->SetLocalEulerAngles({0, 0, isExpanded ? -90.f : 0.f});
    const bool hasIcon = icon->Sprite() != nullptr;
    const float left = sizes.gap / 2 + float(newDepth) * sizes.indent;
    // With a gap of 8, and 16 for both icon and indent, a row at depth 2 has left at 36. The arrow
    // is centred at 44, the icon at 64, and the text begins at 80, or at 56 without an icon.
    const float textLeft = left + sizes.icon + (hasIcon ? sizes.icon + sizes.gap : 0) + sizes.gap / 2;
    RectTransform &textRect = *text->GetRectTransform();
    if (textRect.OffsetMin().x != textLeft)
        textRect.SetOffsetMin({textLeft, textRect.OffsetMin().y});
    // The arrow and the icon move only with the depth, while the text also depends on the icon and
    // is therefore placed before this return. The depth starts at -1, so a new row always gets its
    // positions.
    if (std::exchange(depth, newDepth) == newDepth)
        return;
    // Places the middle of the arrow and of the icon, where their pivots are.
    expander->GetRectTransform()->SetAnchoredPosition({left + sizes.icon / 2, 0});
    icon->GetRectTransform()->SetAnchoredPosition({left + sizes.icon * 1.5f + sizes.gap / 2, 0});
}

bool TreeRow::IsOnExpander(const Vector2 &screen, const Camera *camera) const {
    const std::optional<Vector2> point = GetRectTransform()->ScreenToLocal(screen, camera);
    const RectTransform &rect = *expander->GetRectTransform();
    // Only the horizontal distance counts, so the full height of the row reacts. The zone is a
    // little wider than the arrow: a width of 20 gives 12 to either side.
    return point && std::abs(point->x - rect.AnchoredPosition().x) <= rect.Width() * 0.6f;
}

// --- Tree ---

void TreeView::Describe(TypeDescription<TreeView> type) { type.Base<DesktopList>().Fields<&TreeView::canDrag>(); }
DESCRIBED_TYPE(TreeView, "Norvex.TreeView")

TreeView::TreeView() { SelectionChanged.Add(Delegate(this, &TreeView::TellSelection)); }

TreeView::~TreeView() { EndLife(); }

// The root isn't in the map. Methods that accept null for the top level have to choose the root
// themselves.
TreeView::Node *TreeView::Find(const TreeItem &item) const {
    const auto found = nodes.find(item.get());
    return found == nodes.end() ? nullptr : found->second;
}

// Registers the node at once, but the caller must put it among the parent's children. The root has
// depth -1, which gives the top level depth 0.
std::unique_ptr<TreeView::Node> TreeView::MakeNode(TreeItem item, Node &parent) {
    auto node = std::make_unique<Node>();
    node->parent = &parent;
    node->depth = parent.depth + 1;
    node->item = std::move(item);
    nodes[node->item.get()] = node.get();
    return node;
}

void TreeView::Forget(const Node &node) {
    for (const std::unique_ptr<Node> &child : node.children)
        Forget(*child);
    // A newer node for the same item may have taken over the entry in MakeNode. That entry must
    // stay, or the item could no longer be found.
    if (const auto known = nodes.find(node.item.get()); known != nodes.end() && known->second == &node)
        nodes.erase(known);
}

// Replaces the node's children. Those that stay keep their own children.
void TreeView::SetChildren(Node &node, const std::vector<TreeItem> &items) {
    // Going from children A, B to B, C moves B's node over with its expanded state, makes a node
    // for C, and leaves A in this map to be removed.
    std::unordered_map<const Target *, std::unique_ptr<Node>> former;
    for (std::unique_ptr<Node> &child : node.children) {
        const Target *item = child->item.get();
        former[item] = std::move(child);
    }
    node.children.clear();
    for (const TreeItem &item : items) {
        const auto known = former.find(item.get());
        node.children.push_back(known != former.end() && known->second ? std::move(known->second)
                                                                       : MakeNode(item, node));
    }
    for (auto &[item, child] : former) {
        if (!child)
            continue;
        Forget(*child);
        // The list of shown nodes may still point to this node, so it must live until
        // OnNodesChanged has rebuilt that list.
        removed.push_back(std::move(child));
    }
    node.hasChildren = !node.children.empty();
}

void TreeView::SetItems(std::vector<TreeItem> roots) {
    // Emptying the root first means that no old node is reused, so items that were there before
    // come back collapsed.
    SetChildren(root, {});
    SetChildren(root, roots);
    OnNodesChanged();
}

std::vector<TreeItem> TreeView::Children(const TreeItem &item) const {
    std::vector<TreeItem> items;
    if (const Node *node = item ? Find(item) : &root) {
        for (const std::unique_ptr<Node> &child : node->children)
            items.push_back(child->item);
    }
    return items;
}

TreeItem TreeView::Parent(const TreeItem &item) const {
    const Node *node = Find(item);
    // For an item at the top level this is the root's item, which is null.
    return node ? node->parent->item : nullptr;
}

void TreeView::InsertChild(const TreeItem &parent, int index, TreeItem item) {
    Node *node = parent ? Find(parent) : &root;
    if (!node)
        throw ArgumentError("The tree doesn't have the parent of a new item");
    // A negative index appends. Any other index must not exceed the number of children.
    const auto place = index < 0 ? node->children.end() : node->children.begin() + index;
    Node &child = **node->children.insert(place, MakeNode(std::move(item), *node));
    node->hasChildren = true;
    // The shortcut below needs the new row to be the last one. That holds only for an item
    // appended at the top level, and only outside an update, when the shown list matches the
    // nodes.
    if (index >= 0 || node != &root || updates > 0)
        return OnNodesChanged();
    // Only the new row is added here, since a log gets thousands of lines at its end.
    child.row = int(shown.size());
    shown.push_back(&child);
    FollowNodes();
}

void TreeView::RemoveItem(const TreeItem &item) {
    Node *node = Find(item);
    if (!node)
        return;
    // The item can't be found from here on, but its node moves to the removed ones below, since
    // the shown list still points to it.
    Forget(*node);
    Node &parent = *node->parent;
    const auto place = std::ranges::find(parent.children, node, &std::unique_ptr<Node>::get);
    removed.push_back(std::move(*place));
    parent.children.erase(place);
    parent.hasChildren = !parent.children.empty();
    OnNodesChanged();
}

void TreeView::DataBindItem(const TreeItem &item) {
    const int index = IndexOf(item);
    // An item without a row in view needs nothing now: ShowItem binds it when it gets a row.
    if (DesktopRow *row = index >= 0 ? RowAt(index) : nullptr)
        ShowItem(*row, index);
}

void TreeView::EndUpdate() {
    // Only the outermost call rebuilds the rows, once for all changes in between, and not at all
    // if nothing changed.
    if (--updates == 0 && std::exchange(isChanged, false))
        OnNodesChanged();
}

void TreeView::AddShown(Node &node) {
    // Each item is followed directly by its visible descendants. If A is expanded with children B
    // and C, and D comes after A, the rows are A 0, B 1, C 2 and D 3.
    for (const std::unique_ptr<Node> &child : node.children) {
        child->row = int(shown.size());
        shown.push_back(child.get());
        if (child->isExpanded)
            AddShown(*child);
    }
}

void TreeView::OnNodesChanged() {
    if (updates > 0) {
        isChanged = true;
        return;
    }
    // Nodes that lose their row would otherwise keep an old index. This also touches removed
    // nodes, so they may only be freed further down.
    for (Node *node : shown)
        node->row = -1;
    shown.clear();
    AddShown(root);
    removed.clear();
    FollowNodes();
}

void TreeView::FollowNodes() {
    // While this is set, OnSelectionSet leaves the selected items alone, so those hidden below a
    // collapsed parent stay selected. Changes are announced only after the list has settled.
    isFollowing = true;
    OnItemsChanged();
    isFollowing = false;
    TellSelection();
}

// --- Expanding ---

bool TreeView::Expand(const TreeItem &item) {
    Node *node = Find(item);
    if (!node)
        return false;
    // Starts with the present children, so a handler that changes nothing keeps them.
    TreeItemExpandingArgs args{node->item, Children(node->item)};
    ItemExpanding.Raise(args);
    node = Find(item);
    if (!node)
        return false;
    SetChildren(*node, args.children);
    // The arrow may have promised children that the handler didn't supply. The item then stays
    // collapsed, and the rebuild below is still needed to update its row.
    node->isExpanded = node->hasChildren;
    OnNodesChanged();
    return node->isExpanded;
}

void TreeView::Collapse(const TreeItem &item) {
    Node *node = Find(item);
    // The child nodes stay with their own expanded state, so branches that were open below can
    // reappear on the next expansion.
    if (!node || !std::exchange(node->isExpanded, false))
        return;
    OnNodesChanged();
}

bool TreeView::IsExpanded(const TreeItem &item) const {
    const Node *node = Find(item);
    return node && node->isExpanded;
}

void TreeView::ExpandAll(const TreeItem &item) {
    BeginUpdate();
    // A stack takes the place of recursion. Children are read only after Expand, because the
    // handler may just have created them.
    std::vector<TreeItem> waiting{item};
    while (!waiting.empty()) {
        const TreeItem next = std::move(waiting.back());
        waiting.pop_back();
        if (Expand(next))
            std::ranges::copy(Children(next), std::back_inserter(waiting));
    }
    EndUpdate();
}

void TreeView::ToggleExpanded(const TreeItem &item) {
    if (IsExpanded(item))
        Collapse(item);
    else
        Expand(item);
}

// --- Selection ---

int TreeView::IndexOf(const TreeItem &item) const {
    const Node *node = Find(item);
    return node ? node->row : -1;
}

TreeItem TreeView::ItemAt(int index) const {
    return index >= 0 && index < int(shown.size()) ? shown[size_t(index)]->item : nullptr;
}

void TreeView::SetSelectedItem(const TreeItem &item) {
    SetSelectedItems(item ? std::vector{item} : std::vector<TreeItem>());
}

void TreeView::SetSelectedItems(const std::vector<TreeItem> &items) {
    for (const TreeItem &item : items) {
        // Collects the collapsed parents before opening them, since each rebuild of the rows may
        // run handlers that change the nodes being walked. They are opened without ItemExpanding,
        // as their children are already in the tree.
        std::vector<TreeItem> closed;
        for (const Node *node = Find(item); node && node->parent && node->parent != &root; node = node->parent) {
            if (!node->parent->isExpanded)
                closed.push_back(node->parent->item);
        }
        for (const TreeItem &parent : closed) {
            Find(parent)->isExpanded = true;
            OnNodesChanged();
        }
    }
    std::vector<int> indices;
    for (const TreeItem &item : items)
        indices.push_back(IndexOf(item));
    // Drops earlier selected items that are hidden below a collapsed parent.
    selectedItems.clear();
    SetSelectedIndices(indices);
    OnSelectionSet();
    TellSelection();
}

void TreeView::ScrollIntoView(const TreeItem &item) { ScrollTo(IndexOf(item)); }

std::vector<int> TreeView::FindSelected() {
    // Items that left the tree are dropped for good. Hidden ones stay selected but give no index,
    // so there can be fewer indices than selected items.
    std::erase_if(selectedItems, [this](const TreeItem &item) { return !Find(item); });
    std::vector<int> indices;
    for (const TreeItem &item : selectedItems) {
        if (const int index = IndexOf(item); index >= 0)
            indices.push_back(index);
    }
    return indices;
}

void TreeView::OnSelectionSet() {
    if (isFollowing)
        return;
    selectedItems.clear();
    for (const int index : SelectedIndices())
        selectedItems.push_back(ItemAt(index));
}

void TreeView::TellSelection() {
    if (isFollowing || toldItems == selectedItems)
        return;
    // The told items are replaced before the signal is raised, so a nested call from a handler
    // doesn't announce the same change again.
    TreeSelectionChangedArgs args{std::exchange(toldItems, selectedItems), selectedItems};
    ItemSelectionChanged.Raise(args);
}

// --- Rows ---

void TreeView::ShowItem(DesktopRow &shownRow, int index) {
    TreeRow &row = static_cast<TreeRow &>(shownRow);
    Node *node = shown[size_t(index)];
    // A copy, because the handler may remove the node and its reference to the item.
    const TreeItem item = node->item;
    row.item = item;
    TreeItemDataBindingArgs args{item, row, node->hasChildren, false};
    ItemDataBinding.Raise(args);
    node = Find(item);
    if (!node)
        return;
    node->hasChildren = args.hasChildren;
    node->canDrag = args.canDrag;
    // Comes after the handler, which decides whether there is an icon and an arrow. An arrow can
    // thus appear before any children are loaded.
    row.ShowPlace(node->depth, node->hasChildren, node->isExpanded);
}

bool TreeView::ShowsItem(const DesktopRow &row, int index) const {
    return static_cast<const TreeRow &>(row).item == ItemAt(index);
}

void TreeView::OnRowPressed(int index, PointerEvent &event) {
    const auto row = static_cast<const TreeRow *>(RowAt(index));
    const TreeItem item = ItemAt(index);
    if (event.button != PointerButton::Left || !row || !shown[size_t(index)]->hasChildren ||
        !row->IsOnExpander(event.position, event.PressCamera()))
        return;
    KeepSelection();
    if (IsExpanded(item))
        return Collapse(item);
    // Asks only for presses on the arrow whether to expand everything below; the arrow keys open a
    // single level.
    TreeItemTryExpandingArgs args{item};
    ItemTryExpandingAll.Raise(args);
    if (args.expandsAll)
        ExpandAll(item);
    else
        Expand(item);
}

void TreeView::OnRowDoubleClicked(int index, PointerEvent &event) {
    DesktopList::OnRowDoubleClicked(index, event);
    if (const TreeItem item = ItemAt(index))
        ItemDoubleClick.Raise(item);
}

bool TreeView::HandleKeys() {
    const int index = SelectedIndex();
    const Node *node = index >= 0 ? shown[size_t(index)] : nullptr;
    if (!node)
        return false;
    // The right arrow first expands the item, and when pressed again moves to its first child,
    // which has the next row. The left arrow collapses, or moves to the parent; at the top level
    // there is none, and the selection stays.
    if (IsTyped(KeyCode::RightArrow)) {
        if (node->hasChildren && !node->isExpanded)
            Expand(node->item);
        else if (node->isExpanded)
            MoveSelection(index + 1, false), ScrollTo(index + 1);
        return true;
    }
    if (IsTyped(KeyCode::LeftArrow)) {
        if (node->isExpanded)
            Collapse(node->item);
        else if (const int parent = IndexOf(node->parent->item); parent >= 0)
            MoveSelection(parent, false), ScrollTo(parent);
        return true;
    }
    return false;
}

// --- Dragging ---

bool TreeView::MayDrag(int index) { return canDrag && RowAt(index) && shown[size_t(index)]->canDrag; }

std::optional<DesktopList::DropPlace> TreeView::FindDropPlace(const DesktopList &source, int index, float part) const {
    const auto *tree = dynamic_cast<const TreeView *>(&source);
    if (!canDrag || !tree || index < 0)
        return {};
    // An item can't be dropped into itself.
    for (const Node *node = shown[size_t(index)]; node && tree == this; node = node->parent) {
        if (std::ranges::any_of(tree->Dragged(), [&](int i) { return tree->shown[size_t(i)] == node; }))
            return {};
    }
    // The outer quarters of a row mean beside the item and the middle half means into it: 0.1 is
    // before, 0.5 into, 0.8 after.
    return DropPlace{index, part < 0.25f ? DropPart::Before : part > 0.75f ? DropPart::After : DropPart::Into};
}

bool TreeView::Drop(DesktopList &source, const std::vector<int> &dragged, const DropPlace &place) {
    // Relies on FindDropPlace, which only accepts another TreeView as the source.
    TreeView &from = static_cast<TreeView &>(source);
    TreeItemDropArgs args;
    // Turns the indices into items before anything changes, since removing or expanding items
    // shifts the rows.
    for (const int index : dragged)
        args.dragItems.push_back(from.ItemAt(index));
    args.dropTarget = ItemAt(place.index);
    args.action = place.part == DropPart::Into     ? TreeDropAction::SetLastChild
                  : place.part == DropPart::Before ? TreeDropAction::SetPrevSibling
                                                   : TreeDropAction::SetNextSibling;
    ItemBeginDrop.Raise(args);
    if (args.cancel || !Find(args.dropTarget))
        return false;
    const bool isChild = args.action == TreeDropAction::SetLastChild;
    // The target may not have loaded its children yet.
    if (isChild && !IsExpanded(args.dropTarget))
        Expand(args.dropTarget);
    BeginUpdate();
    // The items get new nodes when they are inserted again, so they arrive collapsed.
    for (const TreeItem &item : args.dragItems)
        from.RemoveItem(item);
    const TreeItem parent = isChild ? args.dropTarget : Parent(args.dropTarget);
    int index = -1;
    if (!isChild) {
        const std::vector<TreeItem> siblings = Children(parent);
        // Must be counted after the removal. When A is dragged behind C in A, B, C, D, the
        // siblings are now B, C, D; C is at 1, so A goes to 2 and the result is B, C, A, D.
        index = int(std::ranges::find(siblings, args.dropTarget) - siblings.begin()) +
                (args.action == TreeDropAction::SetNextSibling);
    }
    for (const TreeItem &item : args.dragItems)
        InsertChild(parent, index < 0 ? index : index++, item);
    EndUpdate();
    // Follows EndUpdate because the inserted items have no rows to select before it.
    SetSelectedItems(args.dragItems);
    ItemDrop.Raise(args);
    return true;
}

}
