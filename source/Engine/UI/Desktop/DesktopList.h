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

// One visible row of a list. There are only as many as fit into the view: each shows one item after the other while the
// list is scrolled. A list copies them from its row template.
class DesktopRow : public RectComponent {
public:
    struct State {
        bool isSelected = false;
        bool isHovered = false;
        // The list has the keyboard.
        bool hasKeyboard = false;

        bool operator==(const State &) const = default;
    };

    DesktopList *List() const { return list.Get(); }
    // Of the item that it shows; -1 while it waits for one.
    int Index() const { return index; }

    // Otherwise it can't be selected, such as a line between groups.
    virtual bool IsInteractable() const { return true; }
    // It has ceased to show its item.
    virtual void MovedToCache() {}
    // The parts that get the widths of the list's header, in the order of its columns.
    virtual std::vector<RectTransform *> ObjectsToResize() const { return {}; }

    static void Describe(TypeDescription<DesktopRow> type);

protected:
    // By default the background gets the colour of the state, or the box is ticked.
    virtual void ShowState(const State &state);
    // Behind that box, if there is one.
    float ContentLeft() const;

private:
    friend DesktopList;

    bool IsTicked() const;

    Ref<Graphic> background;
    // A box to be ticked, seen in lists where each click switches one row.
    Ref<SceneObject> box;
    Ref<Graphic> tick;

    Ref<DesktopList> list;
    int index = -1;
    std::optional<State> shown;
};

// Beside a row of the template: these rows can be dragged, alone or with all others that are selected.
class RowDragSupport : public Component {
public:
    // The row hangs on the pointer and shows what is dragged.
    virtual void OnDragged(DesktopRow &image) {}
    // At the end, on the row that was taken. The index is that of the gap where it was put, counted before it left.
    virtual void OnDropped(DesktopRow &row, bool isSuccess, int dropIndex) {}

    static void Describe(TypeDescription<RowDragSupport> type);
};

// Beside a list: rows of this and of other lists of its kind can be dropped into it.
class RowDropSupport : public Component {
public:
    bool Accepts(const DesktopList &source) const;

    static void Describe(TypeDescription<RowDropSupport> type);

private:
    // Rows can only be brought into another order: what other lists of the kind hold is something else.
    bool onlyOwnRows = false;
};

enum class RowSelection {
    Single,
    // Control adds single rows, and Shift all up to one.
    Multiple,
    // Each click switches one row, as with check boxes, and so does the space key.
    Toggled,
};

// The base of all lists, trees and tables for mouse and keyboard. Only the rows in view exist, so any number of items
// of any heights will do. A tooltip beside it tells what an ellipsis hides. It is scrolled by the wheel, its scrollbars
// and the arrow keys, never by dragging.
//
// Derived classes know the items: see ListViewCustom, which is made for lists of one's own.
class DesktopList : public RectComponent,
                    public IPointerDownHandler,
                    public IPointerClickHandler,
                    public IPointerEnterHandler,
                    public IPointerExitHandler,
                    public IDragHandler,
                    public IScrollHandler,
                    public ISelectHandler {
public:
    // One row each, when it has been selected or ceases to be.
    Signal<DesktopList, int> Selected;
    Signal<DesktopList, int> Deselected;
    // Once for everything that changes together, also where selected items have left the list.
    Signal<DesktopList> SelectionChanged;
    Signal<DesktopList, int> DoubleClicked;
    // With the right button, at this point of the screen. The row has been selected by then; -1 lies below the last.
    Signal<DesktopList, int, const Vector2 &> ContextClicked;
    // The rows have come to rest.
    Signal<DesktopList> ScrollEnded;

    int ItemsCount() const { return count; }

    // --- The selection ---

    RowSelection SelectionMode() const { return selectionMode; }
    void SetSelectionMode(RowSelection mode) { selectionMode = mode; }
    // As long as there are items, one of them is selected.
    bool IsSelectionForced() const { return isSelectionForced; }
    void SetSelectionForced(bool is);
    // A click on the selected row selects it once more, and everybody hears of it.
    void SetReselecting(bool does) { isReselecting = does; }

    // The one that was selected last; -1 for none.
    int SelectedIndex() const { return selection.empty() ? -1 : selection.back(); }
    void SetSelectedIndex(int index) { SetSelectedIndices(index < 0 ? std::vector<int>() : std::vector{index}); }
    // In the order in which they were selected. What lies outside the list is passed over.
    const std::vector<int> &SelectedIndices() const { return selection; }
    void SetSelectedIndices(const std::vector<int> &indices) { ChangeSelection(indices, true); }
    bool IsSelected(int index) const { return index >= 0 && index < count && selected[size_t(index)]; }
    // Also tells of a row that is selected already.
    void Select(int index, bool raisesEvents = true, bool clearsOthers = true);
    void Deselect(int index, bool raisesEvents = true);
    void SelectAll();

    // Otherwise it is grey and only scrolls. So it does within a group that isn't interactable.
    bool Interactable() const { return isInteractable; }
    void SetInteractable(bool is);

    // --- Rows and scrolling ---

    // Moves no further than it must.
    void ScrollTo(int index);
    // In canvas units from the top.
    float ScrollPosition() const { return scroll.y; }
    void SetScrollPosition(float position);
    // The last row is in view, or nearly so.
    bool IsAtEnd() const;
    bool IsScrolling() const { return isScrolling; }
    // There is more than fits.
    bool ScrollbarShowing() const;
    Scrollbar *VerticalScrollbar() const { return verticalScrollbar.Get(); }

    // None where the item isn't in view.
    DesktopRow *RowAt(int index);
    // Those in view.
    template <typename Action>
    void ForEachRow(Action &&action) {
        ArrangeRows();
        for (int index = rows.First(); index <= rows.Last(); ++index) {
            if (DesktopRow *row = rows.At(index))
                action(*row);
        }
    }
    // The item under a point of the screen; -1 for none.
    int IndexAt(const Vector2 &screen) const;

    // Copies what its rows have beside the template, and begins anew.
    void SetRowTemplate(DesktopRow *row);
    DesktopRow *RowTemplate() const { return rowTemplate.Get(); }
    // The row shows more or less than its item said it would.
    void SetRowHeight(int index, float height);
    // All rows show their items anew, within the call.
    virtual void UpdateItems();

    // It decides on the widths of the columns, and moves sideways with the rows.
    void SetHeader(ResizableHeader *header);
    ResizableHeader *Header() const { return header.Get(); }
    void OnColumnsResized();
    void SetSidewaysPosition(float position);

    // Takes the keyboard.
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

        // As a gap between rows: before the first one it is 0.
        int Gap() const { return part == DropPart::Before ? index : index + 1; }
        bool operator==(const DropPlace &) const = default;
    };

    DesktopList();

    void OnEnabled() override;
    void OnDisabled() override;
    void OnRectSizeChanged() override;

    // --- What derived classes know ---

    virtual int CountItems() const = 0;
    virtual float MeasureItem(int index) const { return UsualHeight(); }
    virtual void ShowItem(DesktopRow &row, int index) = 0;
    // Whether the row shows the very item that stands at this index now.
    virtual bool ShowsItem(const DesktopRow &row, int index) const = 0;
    // Where the selected items have gone, after a change of the items.
    virtual std::vector<int> FindSelected() = 0;
    // A row begins and ceases to belong to the list.
    virtual void OnRowAdded(DesktopRow &row) {}
    virtual void OnRowRemoved(DesktopRow &row) {}
    // After each change, before anybody hears of it.
    virtual void OnSelectionSet() {}
    virtual bool MaySelect(int index) const { return true; }
    // Before the press selects anything.
    virtual void OnRowPressed(int index, PointerEvent &event) {}
    virtual void OnRowDoubleClicked(int index, PointerEvent &event) { DoubleClicked.Raise(index); }
    // True where the key has been used.
    virtual bool HandleKeys() { return false; }

    virtual bool MayDrag(int index);
    // None where these can't be dropped.
    virtual std::optional<DropPlace> FindDropPlace(const DesktopList &source, int index, float part) const;
    virtual bool Drop(DesktopList &source, const std::vector<int> &dragged, const DropPlace &place) { return false; }

    // The items are others, or stand in another order.
    void OnItemsChanged();
    float UsualHeight() const;
    // Of what shows the rows.
    Vector2 ViewSize() const;
    // A press that means something else than its row.
    void KeepSelection() { keepsSelection = true; }
    bool IsTyped(KeyCode key) { return keys.IsTyped(key); }
    void MoveSelection(int index, bool extends);
    const std::vector<int> &Dragged() const { return dragged; }

private:
    struct PointedRow {
        int index = -1;
        // From 0 at its top to 1.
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
    // Shown while there are no items.
    Ref<SceneObject> placeholder;
    RowSelection selectionMode = RowSelection::Single;
    bool isSelectionForced = false;
    bool isReselecting = false;
    bool isInteractable = true;
    // 0 is that of the row template, and if that has none, of the style.
    float rowHeight = 0;

    int count = 0;
    // The upper end of each row, and the end of the last.
    std::vector<float> tops{0};
    std::vector<int> selection;
    std::vector<bool> selected;
    // Where Shift begins, and where the arrow keys go on from.
    int anchor = -1;
    int cursor = -1;
    // A press on one of several selected rows reduces the selection only if it doesn't become a drag.
    bool reducesOnClick = false;
    bool keepsSelection = false;
    float clickedAt = -1;
    int clickedIndex = -1;

    ListWindow<DesktopRow> rows;
    std::vector<Ref<DesktopRow>> cache;
    // How far the content has been moved up and to the left.
    Vector2 scroll;
    // To be brought into view; -1 for none.
    int scrollTarget = -1;
    // Of the view in its frame, without scrollbars.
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

    // While rows of this list are dragged.
    std::vector<int> dragged;
    Ref<DesktopRow> draggedRow;
    Ref<RectTransform> dragImage;
    Ref<DesktopList> dropTarget;
    // While something is dragged over this list.
    std::optional<DropPlace> dropPlace;
    Ref<RectTransform> dropMarker;
};

}
