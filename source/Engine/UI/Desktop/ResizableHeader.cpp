/*
 * Places title cells side by side and lets the user drag the lines between them. The widths are
 * the shared state: Refresh fills them, SetColumnWidth changes one, and Arrange turns them into
 * positions and tells the list. A press on a line makes OnPotentialDrag store its column in
 * dragged, OnDrag then sets that column's width, and OnEndDrag ends this. SetColumnCount changes
 * the cells but not the widths, so Refresh has to follow it.
 */
#include "Engine/UI/Desktop/ResizableHeader.h"

#include "Engine/UI/Desktop/DesktopList.h"
#include "Foundation/Describe.h"
#include "Hostside/Drawing/Camera.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Text/Label.h"
#include "Hostside/Window/Input.h"
#include "Hostside/Window/MouseCursor.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace Norvex {

void ResizableHeader::Describe(TypeDescription<ResizableHeader> type) {
    type.Base<RectComponent>().Fields<&ResizableHeader::defaultWidths, &ResizableHeader::minWidth>();
}
DESCRIBED_TYPE(ResizableHeader, "Norvex.ResizableHeader")

void ResizableHeader::OnCreated() {
    if (widths.empty())
        Refresh();
}

static bool IsCell(const Transform &part) { return part.GetComponentInChildren<Label>(true) != nullptr; }

RectTransform *ResizableHeader::Cell(int column) const {
    return static_cast<RectTransform *>(GetTransform()->Child(column));
}

void ResizableHeader::Refresh() {
    const std::vector<Transform *> &parts = GetTransform()->Children();
    // The columns are the children up to the first one without a label; what follows gets no
    // width.
    const auto count =
        size_t(std::ranges::find_if_not(parts, [](Transform *part) { return IsCell(*part); }) - parts.begin());
    const size_t known = widths.size();
    widths.resize(count);
    // A default width wins, a known column without one keeps its width, and a new column takes
    // that of its cell. With one default and three known widths, a fourth cell is measured.
    for (size_t i = 0; i < count; ++i) {
        if (i < defaultWidths.size())
            widths[i] = defaultWidths[i];
        else if (i >= known)
            widths[i] = static_cast<RectTransform *>(parts[i])->Width();
    }
    Arrange();
}

void ResizableHeader::SetColumnCount(int count) {
    const int cells =
        int(std::ranges::count_if(GetTransform()->Children(), [](Transform *part) { return IsCell(*part); }));
    // The index puts copies right after the present cells, before children that aren't titles.
    for (int i = cells; i < count && cells > 0; ++i)
        Instantiate(Cell(cells - 1)->Host(), GetTransform())->GetTransform()->SetSiblingIndex(i);
    // At least one cell remains, as a later call needs it to copy from.
    for (int i = cells; i > std::max(count, 1); --i)
        DestroyImmediate(Cell(i - 1)->Host());
}

void ResizableHeader::SetColumnWidth(int column, float width) {
    widths.at(size_t(column)) = std::max(minWidth, std::round(width));
    Arrange();
    Resized.Raise();
}

float ResizableHeader::ContentWidth() const { return std::accumulate(widths.begin(), widths.end(), 0.f); }

void ResizableHeader::Arrange() {
    float left = 0;
    const std::vector<Transform *> &parts = GetTransform()->Children();
    for (size_t i = 0; i < parts.size(); ++i) {
        RectTransform &cell = static_cast<RectTransform &>(*parts[i]);
        cell.SetAnchorMin({0, 0});
        cell.SetAnchorMax({0, 1});
        cell.SetPivot({0, 0.5f});
        cell.SetAnchoredPosition({left, 0});
        // Widths of 100 and 80 put the cells at 0 and 100; children behind them start at 180 and
        // keep their size.
        if (i < widths.size()) {
            cell.SetSizeDelta({widths[i], 0});
            left += widths[i];
        }
    }
    if (list)
        list->OnColumnsResized();
}

std::string ResizableHeader::ToText() const {
    std::string text;
    for (int column = 0; column < ColumnCount(); ++column)
        text += (column > 0 ? "\t" : "") + Cell(column)->GetComponentInChildren<Label>(true)->Text();
    return text;
}

void ResizableHeader::SetList(DesktopList *newList) { list = newList; }

void ResizableHeader::SetOffset(float offset) {
    RectTransform &rect = *GetRectTransform();
    const Vector2 place(-offset, rect.AnchoredPosition().y);
    if (rect.AnchoredPosition() != place)
        rect.SetAnchoredPosition(place);
}

// --- The lines between the columns ---

int ResizableHeader::FindLine() const {
    const std::optional<Vector2> point =
        GetRectTransform()->ScreenToLocal(Input::PointerPosition(), pointerCamera.Get());
    if (!isPointerInside || !point)
        return -1;
    // Starts at the left edge and adds up the widths: 100 and 80 give lines at 100 and 180 from
    // there, and a pointer at 97 finds column 0.
    float right = GetRectTransform()->Rect().x;
    for (int column = 0; column < ColumnCount(); ++column) {
        right += ColumnWidth(column);
        if (std::abs(point->x - right) <= 4)
            return column;
    }
    return -1;
}

void ResizableHeader::OnUpdate() {
    // During a drag the pointer may leave the line, so dragged is checked as well.
    if (dragged >= 0 || IsInResizeRegion())
        MouseCursor::Show(CursorShape::ResizeAcross);
}

void ResizableHeader::OnPointerEnter(PointerEvent &event) {
    pointerCamera = event.hit.camera;
    isPointerInside = true;
}

void ResizableHeader::OnPointerExit(PointerEvent &) { isPointerInside = false; }

void ResizableHeader::OnPotentialDrag(PointerEvent &event) {
    dragged = event.button == PointerButton::Left ? FindLine() : -1;
    // The drag begins with the press, which then doesn't count as a click on a title.
    event.isDragging = dragged >= 0;
    event.mayClick = dragged < 0;
}

void ResizableHeader::OnDrag(PointerEvent &event) {
    const std::optional<Vector2> point = GetRectTransform()->ScreenToLocal(event.position, event.PressCamera());
    if (dragged < 0 || !point)
        return;
    // The left edge of the dragged column. With a first width of 100, dragging the second line to
    // 230 makes its column 130 wide.
    const float left = std::accumulate(widths.begin(), widths.begin() + dragged, GetRectTransform()->Rect().x);
    SetColumnWidth(dragged, point->x - left);
}

void ResizableHeader::OnEndDrag(PointerEvent &) { dragged = -1; }

}
