/*
 * Shows a long list with few row objects: rows exist for the part in view, and those that leave it
 * wait in a cache for another item. Changes to items, size, columns or scrolling mostly set flags,
 * and ArrangeRows does the work once per late update, or earlier if a row is asked for. Mouse and
 * keyboard input ends in ChangeSelection, which alone raises the signals for single rows. Dragging
 * works between lists: the source keeps the dragged indices, and the target keeps the drop place
 * and its marker. Subclasses supply, measure and fill the items.
 */
#include "Engine/UI/Desktop/DesktopList.h"

#include "Engine/UI/Desktop/DesktopStyle.h"
#include "Engine/UI/Desktop/DesktopTooltip.h"
#include "Engine/UI/Desktop/ResizableHeader.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Canvas/CanvasGroup.h"
#include "Hostside/Canvas/EventSystem.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Canvas/Slider.h"
#include "Hostside/Canvas/TextField.h"
#include "Hostside/Drawing/Camera.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Text/Label.h"
#include "Hostside/Window/Input.h"

#include <algorithm>
#include <cmath>

namespace Norvex {

// --- Rows ---

void DesktopRow::Describe(TypeDescription<DesktopRow> type) {
    type.Base<RectComponent>().Fields<&DesktopRow::background, &DesktopRow::box, &DesktopRow::tick>();
}
DESCRIBED_TYPE(DesktopRow, "Norvex.DesktopRow")

bool DesktopRow::IsTicked() const { return box && tick && list && list->SelectionMode() == RowSelection::Toggled; }

float DesktopRow::ContentLeft() const {
    const DesktopStyle::Sizes &sizes = DesktopStyle::Current().sizes;
    // With a gap of 4 and an icon of 16, for example, the content begins at 4, or at 24 if the row
    // has a box to tick.
    return sizes.gap + (IsTicked() ? sizes.icon + sizes.gap : 0);
}

void DesktopRow::ShowState(const State &state) {
    const DesktopStyle::Colors &colors = DesktopStyle::Current().colors;
    const bool isTicked = IsTicked();
    if (box && box->IsActiveSelf() != isTicked)
        box->SetActive(isTicked);
    // The tick is made transparent and the box stays, so an unticked row still shows where to
    // click.
    if (isTicked)
        tick->SetColor(state.isSelected ? colors.accent : Color::Clear);
    if (!background)
        return;
    // A selection outranks hovering, and its color tells whether the list has the keyboard. Rows
    // with a box show their selection by the tick, so their background only reacts to hovering.
    background->SetColor(state.isSelected && !isTicked ? state.hasKeyboard ? colors.selection : colors.idleSelection
                         : state.isHovered             ? colors.hover
                                                       : Color::Clear);
}

void RowDragSupport::Describe(TypeDescription<RowDragSupport> type) { type.Base<Component>(); }
DESCRIBED_TYPE(RowDragSupport, "Norvex.RowDragSupport")

bool RowDropSupport::Accepts(const DesktopList &source) const {
    return IsActiveAndEnabled() && (!onlyOwnRows || source.Host() == Host());
}
void RowDropSupport::Describe(TypeDescription<RowDropSupport> type) {
    type.Base<Component>().Fields<&RowDropSupport::onlyOwnRows>();
}
DESCRIBED_TYPE(RowDropSupport, "Norvex.RowDropSupport")

// --- The list ---

DESCRIBED_ENUM(RowSelection, "Norvex.RowSelection", {"Single", RowSelection::Single},
               {"Multiple", RowSelection::Multiple}, {"Toggled", RowSelection::Toggled})

void DesktopList::Describe(TypeDescription<DesktopList> type) {
    using Self = DesktopList;
    type.Base<RectComponent>()
        .Abstract()
        .Field<&Self::rowTemplate>("row")
        .Fields<&Self::viewport, &Self::content, &Self::verticalScrollbar, &Self::horizontalScrollbar, &Self::header,
                &Self::placeholder>()
        .Field<&Self::selectionMode>("selection")
        .Field<&Self::isSelectionForced>("forcesSelection")
        .Field<&Self::isReselecting>("reselects")
        .Fields<&Self::rowHeight>();
}
DESCRIBED_TYPE(DesktopList, "Norvex.DesktopList")

DesktopList::DesktopList()
    : rows([this](int index, int place) { return TakeRow(index, place); },
           [this](DesktopRow &row) { ReleaseRow(row); }) {}

void DesktopList::OnEnabled() {
    for (const Ref<Scrollbar> &bar : {verticalScrollbar, horizontalScrollbar}) {
        if (bar)
            bar->ValueChanged.Add(Delegate(this, &DesktopList::OnScrollbarMoved));
    }
    if (header)
        header->SetList(this);
    // ArrangeRows does nothing while the list is disabled, so whatever has changed meanwhile is
    // caught up on now.
    needsArranging = true;
}

void DesktopList::OnDisabled() {
    for (const Ref<Scrollbar> &bar : {verticalScrollbar, horizontalScrollbar}) {
        if (bar)
            bar->ValueChanged.Remove(Delegate(this, &DesktopList::OnScrollbarMoved));
    }
    // A disabled list may not see the end of the drag, so the image and the marker are removed
    // here.
    EndDrag();
    isPointerInside = false;
}

void DesktopList::OnRectSizeChanged() {
    needsArranging = true;
    // The frame is drawn right after the layout, so the rows can't wait for an update.
    if (Layout::IsRebuilding())
        ArrangeRows();
}

void DesktopList::OnLateUpdate() {
    // The order matters: the first step may select a row and ask to scroll to it, the second moves
    // the rows, and the third finds the row that is then under the pointer.
    SelectRowWithKeyboard();
    ArrangeRows();
    ShowStates();
    // ArrangeRows renews the time whenever the content moves, so the signal comes once the list
    // has rested for 0.15 seconds.
    if (isScrolling && FrameTime::UnscaledSinceStart() - scrolledAt > 0.15f) {
        isScrolling = false;
        ScrollEnded.Raise();
    }
    if (dragged.empty())
        return;
    if (Input::Take(KeyCode::Escape))
        return EndDrag();
    // Scrolls while rows are dragged near the upper or lower edge.
    if (dropTarget) {
        const DesktopList &target = *dropTarget;
        const std::optional<Vector2> point =
            target.viewport->ScreenToLocal(Input::PointerPosition(), pointerCamera.Get());
        const Rect view = target.viewport->Rect();
        // With rows 20 high, the zone is 15 units deep and the list moves 240 units per second.
        // The target can be another list, which then scrolls by its own row height.
        const float zone = UsualHeight() * 0.75f;
        if (point && point->y > view.YMax() - zone)
            dropTarget->ScrollBy({0, -UsualHeight() * 12 * FrameTime::UnscaledDelta()});
        else if (point && point->y < view.y + zone)
            dropTarget->ScrollBy({0, UsualHeight() * 12 * FrameTime::UnscaledDelta()});
    }
}

// An estimate for paging, for the edges while dragging and for IsAtEnd. The true heights of the
// items come from MeasureItem.
float DesktopList::UsualHeight() const {
    if (rowHeight > 0)
        return rowHeight;
    const float own = rowTemplate ? rowTemplate->GetRectTransform()->Height() : 0;
    return own > 0 ? own : DesktopStyle::Current().sizes.row;
}

void DesktopList::SetInteractable(bool is) {
    isInteractable = is;
    if (!viewport)
        return;
    // The group dims the viewport and blocks the widgets within it. The list's own handlers don't
    // depend on it and ask MayBeUsed.
    CanvasGroup *group = viewport->GetOrAddComponent<CanvasGroup>();
    group->SetInteractable(is);
    group->SetAlpha(is ? 1 : 0.55f);
}

bool DesktopList::MayBeUsed() const { return isInteractable && CanvasGroup::AllowInteraction(*this); }

// --- Selection ---

void DesktopList::SetSelectionForced(bool is) {
    isSelectionForced = is;
    // Sets the same selection again, so that an empty one gets its forced row at once.
    ChangeSelection(selection, true);
}

void DesktopList::Select(int index, bool raisesEvents, bool clearsOthers) {
    if (index < 0 || index >= count)
        return;
    std::vector<int> wanted = clearsOthers ? std::vector<int>() : selection;
    // The index moves to the end, where the row selected last belongs. In Single mode,
    // ChangeSelection keeps just that one.
    std::erase(wanted, index);
    wanted.push_back(index);
    anchor = cursor = index;
    // Passing the index raises Selected for it even if the row was selected before.
    ChangeSelection(wanted, raisesEvents, index);
}

void DesktopList::Deselect(int index, bool raisesEvents) {
    std::vector<int> wanted = selection;
    std::erase(wanted, index);
    ChangeSelection(wanted, raisesEvents);
}

void DesktopList::SelectAll() {
    std::vector<int> all;
    for (int index = 0; index < count; ++index) {
        if (MaySelect(index))
            all.push_back(index);
    }
    ChangeSelection(all, true);
}

// Returns the nearest index that can be selected, or -1.
template <typename MaySelect>
static int NearestPlace(int wanted, int count, const MaySelect &maySelect) {
    // The count must be at least 1, or the bounds would be reversed; both callers check this. Of
    // two rows equally near, the lower one on the screen wins: from 4 in a list of 6, the order is
    // 4, 5, 3, 2, 1, 0.
    wanted = std::clamp(wanted, 0, count - 1);
    for (int distance = 0; distance < count; ++distance) {
        for (const int place : {wanted + distance, wanted - distance}) {
            if (place >= 0 && place < count && maySelect(place))
                return place;
        }
    }
    return -1;
}

// The one place that compares the old and the new selection. It drops indices out of range and
// duplicates, keeps the order in which rows were chosen, and stores the result before raising
// signals, so that handlers see the new state.
void DesktopList::ChangeSelection(const std::vector<int> &indices, bool raisesEvents, int selectedAnew) {
    std::vector<int> now;
    std::vector<bool> marks(size_t(count), false);
    for (const int index : indices) {
        if (index < 0 || index >= count || marks[size_t(index)])
            continue;
        // The last index wins in Single mode: from 2 and 5, only 5 remains, and the mark of 2 is
        // taken back.
        if (selectionMode == RowSelection::Single && !now.empty()) {
            marks[size_t(now.back())] = false;
            now.clear();
        }
        marks[size_t(index)] = true;
        now.push_back(index);
    }
    // Starts from the row that is selected until now, so a forced selection stays as near to it as
    // possible.
    const int forced = isSelectionForced && now.empty() && count > 0
                           ? NearestPlace(SelectedIndex(), count, [this](int index) { return MaySelect(index); })
                           : -1;
    if (forced >= 0) {
        now.push_back(forced);
        marks[size_t(forced)] = true;
    }
    // The order counts as well: the same rows chosen in another order are a change, though no row
    // then gets a signal of its own.
    if (now == selection && selectedAnew < 0)
        return;
    const std::vector<int> before = std::exchange(selection, now);
    const std::vector<bool> formerMarks = std::exchange(selected, std::move(marks));
    // The arrow keys also go on from a row that the program has selected.
    if (!now.empty() && !IsSelected(cursor))
        anchor = cursor = now.back();
    OnSelectionSet();
    if (!raisesEvents)
        return;
    // A handler may change the selection again, so each row is checked before its signal.
    for (const int index : before) {
        if (!IsSelected(index))
            Deselected.Raise(index);
    }
    for (const int index : now) {
        // The former marks may be shorter than the list is now; an index beyond them was not
        // selected.
        const bool wasSelected = size_t(index) < formerMarks.size() && formerMarks[size_t(index)];
        if ((!wasSelected || index == selectedAnew) && IsSelected(index))
            Selected.Raise(index);
    }
    SelectionChanged.Raise();
}

void DesktopList::OnItemsChanged() {
    // Both this and FindSelected have to run before the count and the selection are replaced,
    // because they refer to the former state.
    const int former = SelectedIndex();
    std::vector<int> now = FindSelected();
    const bool hasLost = now.size() < selection.size();
    count = CountItems();
    needsMeasuring = needsItems = needsArranging = true;
    selection = std::move(now);
    selected.assign(size_t(count), false);
    for (const int index : selection)
        selected[size_t(index)] = true;
    // Without a selection the cursor keeps its place, but no further than the last row. In an
    // empty list it becomes -1, which the arrow keys take as no row reached yet.
    cursor = selection.empty() ? std::min(cursor, count - 1) : selection.back();
    anchor = cursor;
    OnSelectionSet();
    if (placeholder)
        placeholder->SetActive(count == 0);
    // The replacement is the nearest row to the lost one, and ChangeSelection raises its signals.
    // If nothing is forced, the loss of rows is still reported.
    if (isSelectionForced && selection.empty() && count > 0)
        ChangeSelection({NearestPlace(former, count, [this](int index) { return MaySelect(index); })}, true);
    else if (hasLost)
        SelectionChanged.Raise();
}

// --- Mouse ---

static bool IsControlHeld() {
    return Input::IsHeld(KeyCode::LeftControl) || Input::IsHeld(KeyCode::RightControl) ||
           Input::IsHeld(KeyCode::LeftCommand) || Input::IsHeld(KeyCode::RightCommand);
}

static bool IsShiftHeld() { return Input::IsHeld(KeyCode::LeftShift) || Input::IsHeld(KeyCode::RightShift); }

void DesktopList::Focus() {
    if (EventSystem *events = EventSystem::Current())
        events->SetSelectedObject(Host());
}

void DesktopList::OnSelect() { hasKeyboard = true; }

void DesktopList::OnDeselect() { hasKeyboard = false; }

void DesktopList::OnPointerEnter(PointerEvent &event) {
    isPointerInside = true;
    pointerCamera = event.hit.camera;
}

void DesktopList::OnPointerExit(PointerEvent &) { isPointerInside = false; }

void DesktopList::OnPointerDown(PointerEvent &event) {
    pointerCamera = event.hit.camera;
    // Both flags describe one press and are read again at its click or drag, so they are cleared
    // before anything can return.
    reducesOnClick = keepsSelection = false;
    if (!MayBeUsed() || event.button == PointerButton::Middle)
        return;
    Focus();
    const int index = IndexAt(event.position);
    if (index >= 0)
        OnRowPressed(index, event);
    if (!keepsSelection)
        Press(index, event);
}

void DesktopList::Switch(int index) {
    if (IsSelected(index))
        Deselect(index);
    else
        Select(index, true, false);
    // Deselect leaves the cursor where it was. Setting it here lets the arrow keys and a range
    // with shift go on from the row just clicked.
    anchor = cursor = index;
}

void DesktopList::Press(int index, PointerEvent &event) {
    if (index < 0) {
        // A press below the rows clears the selection in Multiple mode only; the other modes keep
        // what is selected.
        if (selectionMode == RowSelection::Multiple)
            SetSelectedIndices({});
        return;
    }
    DesktopRow *row = RowAt(index);
    if (!MaySelect(index) || (row && !row->IsInteractable()))
        return;
    if (event.button == PointerButton::Right) {
        // A right click on a selected row keeps the whole selection, so that a context menu can
        // apply to all of it.
        if (!IsSelected(index))
            Select(index);
    } else if (selectionMode == RowSelection::Toggled || (selectionMode == RowSelection::Multiple && IsControlHeld())) {
        Switch(index);
    } else if (selectionMode == RowSelection::Multiple && IsShiftHeld()) {
        MoveSelection(index, true);
    } else if (!IsSelected(index) || isReselecting) {
        Select(index);
    } else {
        // Other rows stay selected until the click, since this press may begin to drag them. With
        // 2, 3 and 4 selected, pressing 3 and dragging moves all three, while releasing it in
        // place leaves only 3.
        reducesOnClick = selection.size() > 1;
    }
}

void DesktopList::OnPointerClick(PointerEvent &event) {
    const int index = IndexAt(event.position);
    if (!MayBeUsed() || keepsSelection)
        return;
    // The index is negative beside the rows, so a handler can offer a menu for the list itself.
    if (event.button == PointerButton::Right)
        return ContextClicked.Raise(index, event.position);
    if (event.button != PointerButton::Left || index < 0)
        return;
    if (std::exchange(reducesOnClick, false))
        Select(index);
    const float now = FrameTime::UnscaledSinceStart();
    const bool isSecond = clickedIndex == index && now - clickedAt < 0.4f;
    // After a double click the index is forgotten. A third quick click thus begins a new pair
    // instead of making another double click.
    clickedIndex = isSecond ? -1 : index;
    clickedAt = now;
    if (isSecond)
        OnRowDoubleClicked(index, event);
}

void DesktopList::OnScroll(PointerEvent &event) {
    const float step = DesktopStyle::Current().sizes.row * 3;
    // Shift exchanges the axes, so that an ordinary wheel scrolls sideways. One line moves three
    // rows: with rows 20 high, a delta of 1 takes 60 units off the position.
    const Vector2 lines = IsShiftHeld() ? Vector2(event.scrollDelta.y, event.scrollDelta.x) : event.scrollDelta;
    const Vector2 view = ViewSize();
    const bool scrollsUp = lines.y != 0 && ContentHeight() > view.y;
    const bool scrollsAcross = lines.x != 0 && ContentWidth() > view.x;
    if (scrollsUp || scrollsAcross)
        return ScrollBy({-lines.x * step, -lines.y * step});
    // If everything fits into the view, the wheel scrolls the surrounding view instead.
    const Transform *outer = GetTransform()->Parent();
    if (SceneObject *handler = EventSystem::FindHandler<IScrollHandler>(outer ? outer->Host() : nullptr))
        EventSystem::Send(handler, &IScrollHandler::OnScroll, event);
}

// --- Keyboard ---

void DesktopList::OnUpdateSelected() {
    if (!MayBeUsed() || count == 0 || HandleKeys())
        return;
    const bool extends = selectionMode == RowSelection::Multiple && IsShiftHeld();
    // One row less than fits, so that a row of the former page stays in view: 9 for ten visible
    // rows. It is at least 1, or the keys would do nothing in a small view.
    const int page = std::max(1, int(ViewSize().y / UsualHeight()) - 1);
    // The distances for Home and End exceed the list, so that the clamp below ends at its edge
    // from any cursor. In a list of 10, Home from row 9 gives -2 and thus 0.
    const std::pair<KeyCode, int> moves[] = {{KeyCode::UpArrow, -1},      {KeyCode::DownArrow, 1},
                                             {KeyCode::PageUp, -page},    {KeyCode::PageDown, page},
                                             {KeyCode::Home, -count - 1}, {KeyCode::End, count + 1}};
    for (const auto &[key, distance] : moves) {
        if (!keys.IsTyped(key))
            continue;
        // If no row was reached yet, an arrow key downwards goes to the first row, and one upwards to the last.
        const int from = cursor < 0 ? (distance > 0 ? -1 : count) : cursor;
        const int step = distance > 0 ? 1 : -1;
        int index = std::clamp(from + distance, 0, count - 1);
        // Rows that can't be selected are passed over in the direction of the key. If none is left
        // that way, the cursor stays.
        while (index >= 0 && index < count && !MaySelect(index))
            index += step;
        if (index < 0 || index >= count)
            continue;
        MoveSelection(index, extends);
        ScrollTo(index);
    }
    if (selectionMode == RowSelection::Multiple && IsControlHeld() && Input::WentDown(KeyCode('a')))
        SelectAll();
    if (selectionMode == RowSelection::Toggled && cursor >= 0 && Input::Take(KeyCode::Space))
        Switch(cursor);
}

void DesktopList::MoveSelection(int index, bool extends) {
    if (selectionMode == RowSelection::Toggled) {
        // Moving must not change any ticks in this mode; the space key switches the row at the
        // cursor.
        cursor = index;
        return;
    }
    if (!extends || anchor < 0) {
        // Select would raise Selected again, so nothing happens if the row is already the only one
        // selected.
        if (index != SelectedIndex() || selection.size() > 1)
            Select(index);
        return;
    }
    std::vector<int> range;
    // The range begins at the anchor and ends with the reached row, so that one counts as selected
    // last. With the anchor at 5, moving to 2 selects 5, 4, 3, 2; moving on to 7 then selects 5,
    // 6, 7.
    const int step = index < anchor ? -1 : 1;
    for (int i = anchor; i != index + step; i += step) {
        if (MaySelect(i))
            range.push_back(i);
    }
    // Set first, because ChangeSelection would move the anchor if it found the cursor on an
    // unselected row.
    cursor = index;
    ChangeSelection(range, true);
}

// If a widget within a row gets the keyboard focus, the row is selected.
void DesktopList::SelectRowWithKeyboard() {
    const EventSystem *events = EventSystem::Current();
    SceneObject *object = events ? events->SelectedObject() : nullptr;
    // Acts only when the focus has moved. Otherwise a widget that keeps the focus would select its
    // row again in every frame, whatever the user or the program selects.
    if (lastSelectedObject == object)
        return;
    lastSelectedObject = object;
    // After a click on a scrollbar, the keys scroll the list.
    for (const Ref<Scrollbar> &bar : {verticalScrollbar, horizontalScrollbar}) {
        if (object && bar && bar->Host() == object)
            return Focus();
    }
    const DesktopRow *row = object && object != Host() ? object->GetComponentInParent<DesktopRow>() : nullptr;
    // The row may belong to a list nested in this one, and a negative index marks a row in the
    // cache.
    if (row && row->List() == this && row->index >= 0 && !IsSelected(row->index) &&
        selectionMode != RowSelection::Toggled) {
        Select(row->index);
        // Doesn't scroll while the mouse button is down, so that the pressed widget stays under the pointer and gets
        // its click.
        if (Input::Touches().empty())
            ScrollTo(row->index);
    }
}

// --- Layout ---

Vector2 DesktopList::ViewSize() const { return viewport ? viewport->Size() : Vector2(); }

// At least as wide as the view, so that rows fill it even if the columns are narrower.
float DesktopList::ContentWidth() const { return std::max(ViewSize().x, header ? header->ContentWidth() : 0); }

void DesktopList::MeasureRows() {
    if (!std::exchange(needsMeasuring, false))
        return;
    // One entry more than there are rows: the last is the total height, so the height of any row
    // is the difference to its successor. Heights of 20, 30 and 20 give 0, 20, 50, 70.
    tops.resize(size_t(count) + 1);
    float top = 0;
    for (int index = 0; index < count; ++index) {
        tops[size_t(index)] = top;
        top += MeasureItem(index);
    }
    tops.back() = top;
}

int DesktopList::FindIndex(float y) const {
    // Finds the first top beyond y and goes back one row. With the tops 0, 20, 50, 70, the
    // position 20 already belongs to row 1. Positions outside give the first or last row, and an
    // empty list gives 0.
    const auto next = std::upper_bound(tops.begin(), tops.end(), y);
    return std::clamp(int(next - tops.begin()) - 1, 0, std::max(0, count - 1));
}

DesktopList::PointedRow DesktopList::PointAt(const Vector2 &screen) const {
    const std::optional<Vector2> point =
        content ? content->ScreenToLocal(screen, pointerCamera.Get()) : std::optional<Vector2>();
    // In the content, y grows upwards from its upper edge, so the negated value is the distance
    // from the top. Points outside the viewport don't count, though rows may reach there, and
    // neither does anything while the tops are outdated.
    if (!point || !viewport->ContainsScreenPoint(screen, pointerCamera.Get()) || needsMeasuring || -point->y < 0 ||
        -point->y >= ContentHeight())
        return {};
    const int index = FindIndex(-point->y);
    // The second value runs from 0 at the top of the row to 1 at its bottom: position 35 in a row
    // from 20 to 50 gives 0.5.
    return {index, (-point->y - Top(index)) / (Top(index + 1) - Top(index))};
}

int DesktopList::IndexAt(const Vector2 &screen) const { return PointAt(screen).index; }

void DesktopList::SetRowHeight(int index, float height) {
    // The difference is only right with current tops. If measuring were still due, it would also
    // overwrite the new height later.
    MeasureRows();
    const float growth = height - (Top(index + 1) - Top(index));
    if (growth == 0)
        return;
    // Shifts the rows below without measuring them again. If row 1 of the tops 0, 20, 50, 70 grows
    // from 30 to 40, they become 0, 20, 60, 80.
    for (size_t i = size_t(index) + 1; i < tops.size(); ++i)
        tops[i] += growth;
    needsArranging = true;
}

// --- Scrolling ---

void DesktopList::ScrollTo(int index) {
    if (index < 0 || index >= count)
        return;
    // Only noted here, since the rows may not be measured yet and the view may have no size.
    // ArrangeRows turns it into a position.
    scrollTarget = index;
    needsArranging = true;
}

void DesktopList::SetScrollPosition(float position) {
    scroll.y = position;
    // A position set directly replaces a pending ScrollTo, which would otherwise win in
    // ArrangeRows. That method also limits the position to the content.
    scrollTarget = -1;
    needsArranging = true;
}

void DesktopList::SetSidewaysPosition(float position) {
    scroll.x = position;
    needsArranging = true;
}

void DesktopList::ScrollBy(const Vector2 &distance) {
    scroll += distance;
    scrollTarget = -1;
    needsArranging = true;
}

bool DesktopList::IsAtEnd() const {
    // One and a half rows of tolerance, so a list with rows 20 high is at its end when less than
    // 30 units remain. One that isn't measured counts as being there.
    return needsMeasuring || ContentHeight() - ViewSize().y - scroll.y < UsualHeight() * 1.5f;
}

bool DesktopList::ScrollbarShowing() const { return ContentHeight() > ViewSize().y; }

void DesktopList::OnScrollbarMoved(float) {
    const Vector2 room(ContentWidth() - ViewSize().x, ContentHeight() - ViewSize().y);
    // The vertical bar has the value 1 at the top, while the position grows downwards. Both bars
    // share this handler, so the passed value is ignored and each bar is read itself.
    if (verticalScrollbar && room.y > 0)
        scroll.y = (1 - verticalScrollbar->Value()) * room.y;
    if (horizontalScrollbar && room.x > 0)
        scroll.x = horizontalScrollbar->Value() * room.x;
    scrollTarget = -1;
    needsArranging = true;
}

// Shows the scrollbars that are needed. Each makes the view smaller, so that the other one may be needed, too.
void DesktopList::ShowScrollbars() {
    // Remembered once, before any bar takes its share. Reading the current offsets each time would
    // make the viewport smaller with every call.
    if (!margins)
        margins = {viewport->OffsetMin(), viewport->OffsetMax()};
    const float thickness = DesktopStyle::Current().sizes.scrollbar;
    const RectTransform *frame = viewport->ParentRect();
    const Vector2 room = (frame ? frame->Size() : ViewSize()) - margins->first + margins->second;
    const float width = header ? header->ContentWidth() : 0;
    // Checked twice, because the horizontal bar takes height. In a room of 100 by 100 with bars 10
    // thick, a content height of 95 fits at first; if the columns are 105 wide, only 90 units
    // remain, and the vertical bar is needed as well.
    const bool isHigh = verticalScrollbar && ContentHeight() > room.y;
    const bool isWide = horizontalScrollbar && width > room.x - (isHigh ? thickness : 0);
    const bool isHighBeside = verticalScrollbar && ContentHeight() > room.y - (isWide ? thickness : 0);
    if (verticalScrollbar && verticalScrollbar->Host()->IsActiveSelf() != isHighBeside)
        verticalScrollbar->Host()->SetActive(isHighBeside);
    if (horizontalScrollbar && horizontalScrollbar->Host()->IsActiveSelf() != isWide)
        horizontalScrollbar->Host()->SetActive(isWide);
    viewport->SetOffsetMin(margins->first + Vector2(0, isWide ? thickness : 0));
    viewport->SetOffsetMax(margins->second - Vector2(isHighBeside ? thickness : 0, 0));
}

static void ShowOn(const Ref<Scrollbar> &bar, float view, float length, float part) {
    if (!bar || length <= view)
        return;
    // The handle keeps a minimum size, however long the list is.
    const auto way = static_cast<const RectTransform *>(bar->GetTransform());
    const float track = std::max(way->Width(), way->Height());
    // The handle is at least 24 units long: a view of 100 in a list of 10000 would give 0.01, but
    // on a track of 200 the size becomes 0.12.
    const float size = std::max(view / length, track > 0 ? 24 / track : 0);
    if (std::abs(bar->Size() - size) > 1e-5f)
        bar->SetSize(size);
    // Set silently, since OnScrollbarMoved would take it for a move by the user and drop a pending
    // ScrollTo.
    bar->SetValueWithoutNotify(part);
}

// --- Rows in view ---

void DesktopList::SetRowTemplate(DesktopRow *row) {
    // Comes first, because any row it releases lands in the cache through ReleaseRow. The loop
    // then destroys what was made from the former template.
    rows.Clear();
    for (const Ref<DesktopRow> &former : cache) {
        if (!former)
            continue;
        OnRowRemoved(*former);
        Destroy(former->Host());
    }
    cache.clear();
    rowTemplate = row;
    needsArranging = true;
}

DesktopRow *DesktopList::NewRow() {
    if (!rowTemplate)
        return nullptr;
    DesktopRow *row = Instantiate(rowTemplate, content.Get());
    row->list = this;
    RectTransform &rect = *row->GetRectTransform();
    // Anchored to the upper edge across the whole width, so that PlaceRow has to set only the
    // distance from the top and the height.
    rect.SetAnchorMin({0, 1});
    rect.SetAnchorMax({1, 1});
    rect.SetPivot({0, 1});
    ApplyColumns(*row);
    OnRowAdded(*row);
    return row;
}

DesktopRow *DesktopList::TakeRow(int index, int place) {
    DesktopRow *row = nullptr;
    // Skips cached rows that have been destroyed meanwhile. A new row is made only when the cache
    // has none left, and without a template there is no row at all.
    while (!row && !cache.empty()) {
        row = cache.back().Get();
        cache.pop_back();
    }
    if (!row)
        row = NewRow();
    if (!row)
        return nullptr;
    if (!row->Host()->IsActiveSelf())
        row->Host()->SetActive(true);
    // Set before ShowItem, so that the row already knows its index while it is being filled.
    row->index = index;
    // The scene objects have the order of the rows, so that the tab key goes from row to row.
    row->GetTransform()->SetSiblingIndex(place);
    PlaceRow(*row, index);
    ShowItem(*row, index);
    return row;
}

void DesktopList::ReleaseRow(DesktopRow &row) {
    row.MovedToCache();
    // Unused rows come after those in view.
    row.GetTransform()->SetAsLastSibling();
    // Tells the other methods that the row shows no item. It stays active for now, as it may be
    // taken again in the same pass.
    row.index = -1;
    cache.emplace_back(&row);
}

void DesktopList::PlaceRow(DesktopRow &row, int index) {
    RectTransform &rect = *row.GetRectTransform();
    const Vector2 place(0, -Top(index));
    const Vector2 size(0, Top(index + 1) - Top(index));
    if (rect.SizeDelta() != size)
        rect.SetSizeDelta(size);
    if (rect.AnchoredPosition() != place)
        rect.SetAnchoredPosition(place);
}

// Ends an input in a row that is about to show another item, since the text belongs to the old one.
bool DesktopList::EndEditOfLeavingRow(int first, int last) {
    EventSystem *events = EventSystem::Current();
    const SceneObject *object = events ? events->SelectedObject() : nullptr;
    const DesktopRow *row = object ? object->GetComponentInParent<DesktopRow>() : nullptr;
    if (!row || row->List() != this || row->index < 0 ||
        (row->index >= first && row->index <= last && ShowsItem(*row, row->index)))
        return false;
    // Taking the focus away may run the handlers of the input, and these can change the items. The
    // result tells ArrangeRows to check for that.
    events->SetSelectedObject(nullptr);
    return true;
}

void DesktopList::RefreshRows() {
    const EventSystem *events = EventSystem::Current();
    const SceneObject *object = events ? events->SelectedObject() : nullptr;
    const bool isTyping = object && object->GetComponent<TextField>();
    for (int index = rows.First(); index <= rows.Last(); ++index) {
        DesktopRow *row = rows.At(index);
        if (!row)
            continue;
        // Skips the row in which the user is typing.
        if (isTyping && object->GetTransform()->IsChildOf(row->GetTransform()) && ShowsItem(*row, index))
            continue;
        row->MovedToCache();
        ShowItem(*row, index);
    }
}

void DesktopList::UpdateItems() {
    needsItems = needsMeasuring = needsArranging = true;
    ArrangeRows();
}

void DesktopList::ArrangeRows() {
    // Filling a row can lead back here, through RowAt or a change of size. The guard ends such a
    // call at once, and a flag set meanwhile is handled by the next pass. While the list is
    // disabled, the flags stay set.
    if (isArranging || !IsActiveAndEnabled() || !viewport || !content)
        return;
    isArranging = true;
    // Repeated, since a row may turn out higher than it was measured. Also, an edit ends when its row leaves the view,
    // which may change the items.
    for (int pass = 0; pass < 4 && std::exchange(needsArranging, false); ++pass) {
        MeasureRows();
        ShowScrollbars();
        const Vector2 view = ViewSize();
        // Scrolls to the last row if the wanted one has been removed.
        const int target = view.y > 0 ? std::min(std::exchange(scrollTarget, -1), count - 1) : -1;
        // Scrolls no further than needed. With a view of 100, a row from 180 to 200 moves the
        // position from 0 to 100, or from 300 to 180. For a row higher than the view, its top
        // wins.
        if (target >= 0)
            scroll.y = std::min(std::max(scroll.y, Top(target + 1) - view.y), Top(target));
        const Vector2 room = Math::Max(Vector2::Zero, Vector2(ContentWidth(), ContentHeight()) - view);
        // Text is only sharp at whole units.
        scroll = Math::Max(Vector2::Zero, Math::Min(Vector2(std::round(scroll.x), std::round(scroll.y)), room));

        int first = 0, last = -1;
        if (count > 0 && view.y > 0) {
            first = FindIndex(scroll.y);
            // One more row than is visible, so that the number of rows is the same at any scroll position.
            last = FindIndex(Top(first) + view.y + Top(first + 1) - Top(first));
        }
        // The handlers of the ended input have changed the items, so the range above is outdated
        // and the pass begins again.
        if (EndEditOfLeavingRow(first, last) && needsMeasuring) {
            needsArranging = true;
            continue;
        }
        rows.MoveTo(std::min(first, std::max(0, count - 1)), last);
        // Done after the move, so that rows which have left the view aren't filled for nothing.
        if (std::exchange(needsItems, false))
            RefreshRows();
        // Places the rows that stayed in view as well, since the tops may have changed above them.
        for (int index = rows.First(); index <= rows.Last(); ++index) {
            if (DesktopRow *row = rows.At(index))
                PlaceRow(*row, index);
        }
        const Vector2 place(-scroll.x, scroll.y);
        if (content->AnchoredPosition() != place) {
            isScrolling = true;
            scrolledAt = FrameTime::UnscaledSinceStart();
        }
        content->SetAnchoredPosition(place);
        if (content->SizeDelta() != Vector2(ContentWidth(), 0))
            content->SetSizeDelta({ContentWidth(), 0});
        ShowOn(verticalScrollbar, view.y, ContentHeight(), room.y > 0 ? 1 - scroll.y / room.y : 1);
        ShowOn(horizontalScrollbar, view.x, ContentWidth(), room.x > 0 ? scroll.x / room.x : 0);
        if (header)
            header->SetOffset(scroll.x);
    }
    // Rows are switched off only now, after the last pass. One that was released and taken again
    // on the way is thus never switched off and on.
    for (const Ref<DesktopRow> &row : cache) {
        if (row && row->Host()->IsActiveSelf())
            row->Host()->SetActive(false);
    }
    isArranging = false;
}

DesktopRow *DesktopList::RowAt(int index) {
    // Creates the row if a change is still pending. The result is null for a row that isn't in
    // view, so callers have to check it.
    ArrangeRows();
    return rows.At(index);
}

void DesktopList::ShowStates() {
    // Looked up in every frame, because rows can also scroll under a resting pointer. Nothing is
    // hovered while rows are being dragged.
    const int hovered = isPointerInside && MayBeUsed() && dragged.empty() ? IndexAt(Input::PointerPosition()) : -1;
    for (int index = rows.First(); index <= rows.Last(); ++index) {
        DesktopRow *row = rows.At(index);
        if (!row)
            continue;
        // With boxes to tick, the cursor can stand on an unticked row. It is shown like hovering,
        // so that the user sees what the space key will switch.
        const bool isReached = hasKeyboard && selectionMode == RowSelection::Toggled && index == cursor;
        const DesktopRow::State state{IsSelected(index), isReached || (index == hovered && row->IsInteractable()),
                                      hasKeyboard};
        // Colors are set only when the state differs from the one shown last.
        if (row->shown == state)
            continue;
        row->shown = state;
        row->ShowState(state);
    }
    if (isPointerInside)
        ExplainCutText(hovered);
}

void DesktopList::ExplainCutText(int hovered) {
    DesktopTooltip *tooltip = GetComponent<DesktopTooltip>();
    // Works only after the pointer has moved, since measuring the texts of a row in every frame
    // would be wasteful.
    if (!tooltip || std::exchange(seenPointer, Input::PointerPosition()) == Input::PointerPosition())
        return;
    std::string hidden;
    const DesktopRow *row = rows.At(hovered);
    for (Label *label : row ? row->GetComponentsInChildren<Label>() : std::vector<Label *>()) {
        const RectTransform &rect = *label->GetRectTransform();
        const Vector2 size = label->PreferredSize();
        // One unit of tolerance keeps rounding from counting as cut. A text is explained only if
        // it ends in an ellipsis and lies under the pointer; otherwise the tooltip becomes empty.
        if ((size.x > rect.Width() + 1 || size.y > rect.Height() + 1) && label->Overflow() == TextOverflow::Ellipsis &&
            rect.ContainsScreenPoint(seenPointer, pointerCamera.Get()))
            hidden = label->Text();
    }
    tooltip->SetText(std::move(hidden));
}

// --- Columns ---

void DesktopList::SetHeader(ResizableHeader *newHeader) {
    header = newHeader;
    if (header)
        header->SetList(this);
    OnColumnsResized();
}

void DesktopList::OnColumnsResized() {
    for (int index = rows.First(); index <= rows.Last(); ++index) {
        if (DesktopRow *row = rows.At(index))
            ApplyColumns(*row);
    }
    // Cached rows need the new widths too, because TakeRow doesn't apply the columns when it uses
    // them again.
    for (const Ref<DesktopRow> &row : cache) {
        if (row)
            ApplyColumns(*row);
    }
    needsArranging = true;
}

void DesktopList::ApplyColumns(DesktopRow &row) {
    if (!header)
        return;
    const std::vector<RectTransform *> parts = row.ObjectsToResize();
    float left = 0;
    // Columns and parts are matched by their order, and a surplus on either side is left alone.
    // Widths of 100, 50 and 80 put the parts at 0, 100 and 150.
    for (size_t i = 0; i < parts.size() && int(i) < header->ColumnCount(); ++i) {
        const float width = header->ColumnWidth(int(i));
        RectTransform &part = *parts[i];
        part.SetAnchorMin({0, 0});
        part.SetAnchorMax({0, 1});
        part.SetPivot({0, 0.5f});
        part.SetSizeDelta({width, 0});
        part.SetAnchoredPosition({left, 0});
        left += width;
    }
}

// --- Dragging rows ---

bool DesktopList::MayDrag(int index) {
    const DesktopRow *row = RowAt(index);
    // The support for dragging sits on the row, whereas the one for dropping sits on the list.
    const RowDragSupport *support = row ? row->GetComponent<RowDragSupport>() : nullptr;
    return support && support->IsActiveAndEnabled();
}

std::optional<DesktopList::DropPlace> DesktopList::FindDropPlace(const DesktopList &source, int index,
                                                                 float part) const {
    const RowDropSupport *support = GetComponent<RowDropSupport>();
    if (!support || !support->Accepts(source))
        return {};
    // Beside the rows, the place is after the last one. Otherwise the halves of a row decide: a
    // part of 0.3 in row 4 means before it, 0.7 after it.
    return index < 0 ? DropPlace{count, DropPart::Before}
                     : DropPlace{index, part < 0.5f ? DropPart::Before : DropPart::After};
}

void DesktopList::OnPotentialDrag(PointerEvent &event) { pointerCamera = event.hit.camera; }

void DesktopList::OnBeginDrag(PointerEvent &event) {
    // Uses the point of the press, as the pointer may have reached another row by now.
    const int index = IndexAt(event.pressPosition);
    if (event.button != PointerButton::Left || !MayBeUsed() || keepsSelection || index < 0 || !MayDrag(index))
        return;
    // Without a click, OnPointerClick neither reduces the selection nor counts this press towards
    // a double click.
    event.mayClick = false;
    draggedRow = RowAt(index);
    // Pressing a selected row drags the whole selection, any other row goes alone. The selection
    // is in the order of choosing, so it is sorted into the order of the list.
    dragged = IsSelected(index) ? selection : std::vector{index};
    std::ranges::sort(dragged);
}

void DesktopList::OnDrag(PointerEvent &event) {
    if (dragged.empty())
        return;
    ShowDragImage(event.position);
    const SceneObject *object = event.hit.object.Get();
    DesktopList *target = object ? object->GetComponentInParent<DesktopList>() : nullptr;
    if (dropTarget && dropTarget != target)
        dropTarget->ShowDropPlace({});
    dropTarget = target;
    if (!target)
        return;
    // The target calculates with its own camera, which its pointer events may not have set for
    // this drag.
    target->pointerCamera = pointerCamera;
    const PointedRow pointed = target->PointAt(event.position);
    // An empty place hides the marker, and OnEndDrag then finds nothing to drop on.
    target->ShowDropPlace(target->MayBeUsed() ? target->FindDropPlace(*this, pointed.index, pointed.part)
                                              : std::nullopt);
}

void DesktopList::OnEndDrag(PointerEvent &event) {
    if (dragged.empty())
        return;
    // Takes the place that the marker showed last, so the rows land where the user saw it. Copied
    // first, since EndDrag clears it.
    const std::optional<DropPlace> place = dropTarget ? dropTarget->dropPlace : std::nullopt;
    const bool isSuccess = place && dropTarget->Drop(*this, dragged, *place);
    if (RowDragSupport *support = draggedRow ? draggedRow->GetComponent<RowDragSupport>() : nullptr)
        support->OnDropped(*draggedRow, isSuccess, place ? place->Gap() : -1);
    EndDrag();
}

// Also called when nothing is being dragged, so each step copes with that. After escape, the empty
// indices make OnDrag and OnEndDrag ignore the rest of the gesture.
void DesktopList::EndDrag() {
    if (dropTarget)
        dropTarget->ShowDropPlace({});
    dropTarget = nullptr;
    dragged.clear();
    if (dragImage)
        Destroy(dragImage->Host());
    dragImage = nullptr;
}

void DesktopList::ShowDropPlace(const std::optional<DropPlace> &place) {
    if (dropPlace == place)
        return;
    dropPlace = place;
    if (!dropMarker) {
        SceneObject *marker = SceneObject::New<RectTransform>("DropMarker", content.Get());
        // The marker lies above the rows and must not catch the pointer, or it would hide them
        // from it.
        marker->AddComponent<Image>()->SetRaycastTarget(false);
        dropMarker = static_cast<RectTransform *>(marker->GetTransform());
        dropMarker->SetAnchorMin({0, 1});
        dropMarker->SetAnchorMax({1, 1});
    }
    dropMarker->Host()->SetActive(place.has_value());
    if (!place)
        return;
    const bool isInto = place->part == DropPart::Into;
    const Color &accent = DesktopStyle::Current().colors.accent;
    dropMarker->GetComponent<Image>()->SetColor(accent.WithAlpha(isInto ? 0.25f : 1));
    dropMarker->SetAsLastSibling();
    dropMarker->SetPivot({0.5f, isInto ? 1 : 0.5f});
    dropMarker->SetSizeDelta({0, isInto ? Top(place->index + 1) - Top(place->index) : 2});
    dropMarker->SetAnchoredPosition({0, -Top(isInto ? place->index : std::min(place->Gap(), count))});
}

void DesktopList::ShowDragImage(const Vector2 &screen) {
    const Canvas *canvas = Canvas::Of(*this);
    if (!canvas || !rowTemplate)
        return;
    // The image belongs to the root canvas rather than to the viewport, so it can follow the
    // pointer out of the list.
    RectTransform &surface = *canvas->Root()->GetRectTransform();
    if (!dragImage) {
        SceneObject *image = SceneObject::New<RectTransform>("Dragged", &surface);
        dragImage = static_cast<RectTransform *>(image->GetTransform());
        CanvasGroup *group = image->AddComponent<CanvasGroup>();
        group->SetAlpha(0.9f);
        // The image is near the pointer, and OnDrag has to find the list below it.
        group->SetBlocksRaycasts(false);
        Image *face = image->AddComponent<Image>();
        face->SetColor(DesktopStyle::Current().colors.selection);
        // The image at the pointer shows at most four rows.
        float height = 0;
        for (size_t i = 0; i < std::min<size_t>(dragged.size(), 4); ++i) {
            // These copies belong to neither the rows in view nor the cache. They are destroyed
            // together with the image, and their index isn't set.
            DesktopRow *row = Instantiate(rowTemplate, dragImage.Get());
            row->Host()->SetActive(true);
            row->list = this;
            ApplyColumns(*row);
            ShowItem(*row, dragged[i]);
            if (RowDragSupport *support = row->GetComponent<RowDragSupport>())
                support->OnDragged(*row);
            RectTransform &rect = *row->GetRectTransform();
            const float own = Top(dragged[i] + 1) - Top(dragged[i]);
            rect.SetAnchorMin({0, 1});
            rect.SetAnchorMax({1, 1});
            rect.SetPivot({0, 1});
            rect.SetSizeDelta({0, own});
            rect.SetAnchoredPosition({0, -height});
            height += own;
        }
        dragImage->SetPivot({0, 1});
        dragImage->SetSizeDelta({std::min(ContentWidth(), 320.f), height});
    }
    dragImage->SetAsLastSibling();
    // The image is built once and afterwards only moved. Its position counts from the middle of
    // the canvas, hence the subtraction; the offset puts its upper left corner 14 units right of
    // the pointer and 6 below.
    if (const std::optional<Vector2> point = surface.ScreenToLocal(screen, pointerCamera.Get()))
        dragImage->SetAnchoredPosition(*point - surface.Rect().Center() + Vector2(14, -6));
}

}
