#pragma once

#include "Engine/UI/Lists/ListWindow.h"
#include "Foundation/Signal.h"
#include "Hostside/Canvas/Graphic.h"
#include "Hostside/Canvas/PointerEvent.h"
#include "Hostside/Window/KeyRepeat.h"

#include <memory>
#include <optional>
#include <utility>
#include <vector>

namespace Hostside {
class Scrollbar;
}

namespace Norvex {

class DesktopList;
class ResizableHeader;

// One visible row of a list, a copy of the list's template. While the list is scrolled, each row shows one item after
// the other.
class DesktopRow : public RectComponent {
public:
    struct State {
        bool isSelected = false;
        bool isHovered = false;
        // Whether the list has the keyboard focus.
        bool hasKeyboard = false;

        bool operator==(const State &) const = default;
    };

    DesktopList *List() const { return list.Get(); }
    // The index of the item that the row shows; -1 if it shows none.
    int Index() const { return index; }

    // Whether the row can be selected. False for a line between groups, for example.
    virtual bool IsInteractable() const { return true; }
    // Called when the row no longer shows its item.
    virtual void MovedToCache() {}
    // The parts whose widths follow the columns of the list's header, in the order of the columns.
    virtual std::vector<RectTransform *> ObjectsToResize() const { return {}; }

    static void Describe(TypeDescription<DesktopRow> type);

protected:
    // Shows whether the row is selected or under the pointer: by default with the colour of the background, or by
    // ticking the box.
    virtual void ShowState(const State &state);
    // The left edge of the row's content, to the right of the check box if there is one.
    float ContentLeft() const;

private:
    friend DesktopList;

    bool IsTicked() const;

    Ref<Graphic> background;
    // A check box, visible in lists where each click selects or deselects one row.
    Ref<SceneObject> box;
    Ref<Graphic> tick;

    Ref<DesktopList> list;
    int index = -1;
    std::optional<State> shown;
};

// Lets the user drag a row, together with all others that are selected. Must be on the object of a row template.
class RowDragSupport : public Component {
public:
    // Called for the copy of a row that follows the pointer while dragging.
    virtual void OnDragged(DesktopRow &image) {}
    // Called for the dragged row when the drag has ended. dropIndex is the gap between rows where it was dropped,
    // counted with the row still in its old place.
    virtual void OnDropped(DesktopRow &row, bool isSuccess, int dropIndex) {}

    static void Describe(TypeDescription<RowDragSupport> type);
};

// Allows dropping rows of this list, and of other lists of the same kind. Must be on the list's object.
class RowDropSupport : public Component {
public:
    bool Accepts(const DesktopList &source) const;

    static void Describe(TypeDescription<RowDropSupport> type);

private:
    // Whether rows can only be reordered within this list, because other lists of the same kind have different
    // contents.
    bool onlyOwnRows = false;
};

enum class RowSelection {
    Single,
    // Control adds or removes single rows, and Shift selects a range.
    Multiple,
    // Each click selects or deselects one row, as with check boxes. The space key does the same.
    Toggled,
};

// The base class of all lists, trees and tables for mouse and keyboard. Derive your own lists from ListViewCustom,
// which also keeps the items. Only the rows in view exist, so there can be any number of items, of any heights. A
// tooltip shows texts that are cut off. The wheel, the scrollbars and the arrow keys scroll; dragging is for moving
// rows.
class DesktopList : public RectComponent,
                    public IPointerDownHandler,
                    public IPointerClickHandler,
                    public IPointerEnterHandler,
                    public IPointerExitHandler,
                    public IDragHandler,
                    public IScrollHandler,
                    public ISelectHandler {
public:
    // Raised once for each row that has been selected or deselected.
    Signal<DesktopList, int> Selected;
    Signal<DesktopList, int> Deselected;
    // Raised once for all simultaneous changes, also if selected items were removed from the list.
    Signal<DesktopList> SelectionChanged;
    Signal<DesktopList, int> DoubleClicked;
    // Raised for a click with the right button, with the row and the position on the screen. The row is selected by
    // then; it is -1 below the last row.
    Signal<DesktopList, int, const Vector2 &> ContextClicked;
    Signal<DesktopList> ScrollEnded;

    int ItemsCount() const { return count; }

    // --- Selection ---

    RowSelection SelectionMode() const { return selectionMode; }
    void SetSelectionMode(RowSelection mode) { selectionMode = mode; }
    // Whether an item is always selected, if there are any.
    bool IsSelectionForced() const { return isSelectionForced; }
    void SetSelectionForced(bool is);
    // Whether a click on the selected row raises the signals again.
    void SetReselecting(bool does) { isReselecting = does; }

    // The row that was selected last; -1 if there is none.
    int SelectedIndex() const { return selection.empty() ? -1 : selection.back(); }
    void SetSelectedIndex(int index) { SetSelectedIndices(index < 0 ? std::vector<int>() : std::vector{index}); }
    // The rows, in the order in which they were selected. Indices outside the list are ignored.
    const std::vector<int> &SelectedIndices() const { return selection; }
    void SetSelectedIndices(const std::vector<int> &indices) { ChangeSelection(indices, true); }
    bool IsSelected(int index) const { return index >= 0 && index < count && selected[size_t(index)]; }
    // Selects a row. With raisesEvents, the signals are raised even if it is selected already.
    void Select(int index, bool raisesEvents = true, bool clearsOthers = true);
    void Deselect(int index, bool raisesEvents = true);
    void SelectAll();

    // A list that isn't interactable is grey and can only be scrolled. The same is true within a CanvasGroup that isn't
    // interactable.
    bool Interactable() const { return isInteractable; }
    void SetInteractable(bool is);

    // --- Rows and scrolling ---

    // Scrolls only as far as needed to show the row.
    void ScrollTo(int index);
    // In canvas units from the top.
    float ScrollPosition() const { return scroll.y; }
    void SetScrollPosition(float position);
    // Whether the last row is in view, or nearly so.
    bool IsAtEnd() const;
    bool IsScrolling() const { return isScrolling; }
    // Whether there are more rows than fit into the view.
    bool ScrollbarShowing() const;
    Scrollbar *VerticalScrollbar() const { return verticalScrollbar.Get(); }

    // Returns null if the item isn't in view.
    DesktopRow *RowAt(int index);
    // Calls the action for all rows in view.
    template <typename Action>
    void ForEachRow(Action &&action) {
        ArrangeRows();
        for (int index = rows.First(); index <= rows.Last(); ++index) {
            if (DesktopRow *row = rows.At(index))
                action(*row);
        }
    }
    // Returns the index of the item at a position on the screen, or -1.
    int IndexAt(const Vector2 &screen) const;

    // Replaces all rows by copies of another template.
    void SetRowTemplate(DesktopRow *row);
    DesktopRow *RowTemplate() const { return rowTemplate.Get(); }
    // Corrects the height that was measured for a row's item.
    void SetRowHeight(int index, float height);
    // Updates all rows in view before this call returns.
    virtual void UpdateItems();

    // The header sets the widths of the columns, and scrolls sideways with the rows.
    void SetHeader(ResizableHeader *header);
    ResizableHeader *Header() const { return header.Get(); }
    void OnColumnsResized();
    void SetSidewaysPosition(float position);

    void Focus();
    bool HasKeyboard() const { return hasKeyboard; }

    void OnPointerDown(PointerEvent &event) override;
    void OnPointerClick(PointerEvent &event) override;
    void OnPointerEnter(PointerEvent &event) override;
    void OnPointerExit(PointerEvent &event) override;
    void OnPotentialDrag(PointerEvent &event) override;
    void OnBeginDrag(PointerEvent &event) override;
    void OnDrag(PointerEvent &event) override;
    void OnEndDrag(PointerEvent &event) override;
    void OnScroll(PointerEvent &event) override;
    void OnSelect() override;
    void OnDeselect() override;
    void OnUpdateSelected() override;

    static void Describe(TypeDescription<DesktopList> type);

protected:
    enum class DropPart { Before, Into, After };
    struct DropPlace {
        int index = -1;
        DropPart part = DropPart::Before;

        // Returns the index of the gap between rows; the gap before the first row is 0.
        int Gap() const { return part == DropPart::Before ? index : index + 1; }
        bool operator==(const DropPlace &) const = default;
    };

    DesktopList();

    void OnEnabled() override;
    void OnDisabled() override;
    void OnRectSizeChanged() override;

    // --- Functions of subclasses ---

    virtual int CountItems() const = 0;
    virtual float MeasureItem(int index) const { return UsualHeight(); }
    virtual void ShowItem(DesktopRow &row, int index) = 0;
    // Whether the row shows the item that has this index now.
    virtual bool ShowsItem(const DesktopRow &row, int index) const = 0;
    // Returns the new indices of the selected items, after the items have changed.
    virtual std::vector<int> FindSelected() = 0;
    // Called when a row was created for the list, and before it is removed.
    virtual void OnRowAdded(DesktopRow &row) {}
    virtual void OnRowRemoved(DesktopRow &row) {}
    // Called after each change of the selection, before the signals are raised.
    virtual void OnSelectionSet() {}
    virtual bool MaySelect(int index) const { return true; }
    // Called before the click selects anything.
    virtual void OnRowPressed(int index, PointerEvent &event) {}
    virtual void OnRowDoubleClicked(int index, PointerEvent &event) { DoubleClicked.Raise(index); }
    // Returns true if a key was used.
    virtual bool HandleKeys() { return false; }

    virtual bool MayDrag(int index);
    // Returns where the dragged rows would be dropped; null if they can't be dropped here.
    virtual std::optional<DropPlace> FindDropPlace(const DesktopList &source, int index, float part) const;
    virtual bool Drop(DesktopList &source, const std::vector<int> &dragged, const DropPlace &place) { return false; }

    // Must be called when items were added, removed or reordered.
    void OnItemsChanged();
    float UsualHeight() const;
    // The size of the area that shows the rows.
    Vector2 ViewSize() const;
    // Called by parts of a row for a press that shouldn't change the selection.
    void KeepSelection() { keepsSelection = true; }
    bool IsTyped(KeyCode key) { return keys.IsTyped(key); }
    void MoveSelection(int index, bool extends);
    const std::vector<int> &Dragged() const { return dragged; }

private:
    struct PointedRow {
        int index = -1;
        // The position within the row, from 0 at its top to 1.
        float part = 0;
    };

    void OnLateUpdate() override;
    bool MayBeUsed() const;

    void ChangeSelection(const std::vector<int> &indices, bool raisesEvents, int selectedAnew = -1);
    void Switch(int index);
    void Press(int index, PointerEvent &event);
    void SelectRowWithKeyboard();

    DesktopRow *TakeRow(int index, int place);
    void ReleaseRow(DesktopRow &row);
    DesktopRow *NewRow();
    void ArrangeRows();
    void MeasureRows();
    void RefreshRows();
    bool EndEditOfLeavingRow(int first, int last);
    void PlaceRow(DesktopRow &row, int index);
    void ApplyColumns(DesktopRow &row);
    void ShowScrollbars();
    void OnScrollbarMoved(float value);
    void ShowStates();
    void ExplainCutText(int hovered);

    float Top(int index) const { return tops[size_t(index)]; }
    float ContentHeight() const { return tops.back(); }
    float ContentWidth() const;
    int FindIndex(float y) const;
    PointedRow PointAt(const Vector2 &screen) const;
    void ScrollBy(const Vector2 &distance);

    void ShowDropPlace(const std::optional<DropPlace> &place);
    void ShowDragImage(const Vector2 &screen);
    void EndDrag();

    Ref<DesktopRow> rowTemplate;
    Ref<RectTransform> viewport;
    Ref<RectTransform> content;
    Ref<Scrollbar> verticalScrollbar;
    Ref<Scrollbar> horizontalScrollbar;
    Ref<ResizableHeader> header;
    // Visible while there are no items.
    Ref<SceneObject> placeholder;
    RowSelection selectionMode = RowSelection::Single;
    bool isSelectionForced = false;
    bool isReselecting = false;
    bool isInteractable = true;
    // The usual height of a row. 0 stands for that of the row template, or if the template has none, for that of
    // DesktopStyle.
    float rowHeight = 0;

    int count = 0;
    // The upper edge of each row, and the lower edge of the last.
    std::vector<float> tops{0};
    std::vector<int> selection;
    std::vector<bool> selected;
    // The row at which a range selected with Shift begins, and the one from which the arrow keys go on.
    int anchor = -1;
    int cursor = -1;
    // Whether one of several selected rows was pressed. Then only this row stays selected, unless the press becomes a
    // drag.
    bool reducesOnClick = false;
    bool keepsSelection = false;
    float clickedAt = -1;
    int clickedIndex = -1;

    ListWindow<DesktopRow> rows;
    std::vector<Ref<DesktopRow>> cache;
    // How far the content is scrolled to the right and down.
    Vector2 scroll;
    // The row to scroll to in the next layout; -1 if there is none.
    int scrollTarget = -1;
    // The view's OffsetMin and OffsetMax while no scrollbar is shown; null until they are needed.
    std::optional<std::pair<Vector2, Vector2>> margins;
    bool needsMeasuring = true;
    bool needsArranging = true;
    bool needsItems = true;
    bool isArranging = false;
    bool isScrolling = false;
    float scrolledAt = 0;

    Ref<Camera> pointerCamera;
    Vector2 seenPointer;
    bool isPointerInside = false;
    bool hasKeyboard = false;
    Ref<SceneObject> lastSelectedObject;
    KeyRepeat keys;

    // The rows of this list that are being dragged.
    std::vector<int> dragged;
    Ref<DesktopRow> draggedRow;
    Ref<RectTransform> dragImage;
    Ref<DesktopList> dropTarget;
    // Where the rows would be dropped, while something is dragged over this list.
    std::optional<DropPlace> dropPlace;
    Ref<RectTransform> dropMarker;
};

}
