#pragma once

#include "Foundation/Signal.h"
#include "Hostside/Canvas/PointerEvent.h"
#include "Hostside/Canvas/RectTransform.h"

#include <string>
#include <vector>

namespace Norvex {

class DesktopList;

// Titles above the columns of a list. The user can drag the lines between them, and the rows adapt.
//
// Its first children are the cells, one for each column; any further children are placed after the last cell.
class ResizableHeader final : public RectComponent,
                              public IPointerEnterHandler,
                              public IPointerExitHandler,
                              public IDragHandler {
public:
    Signal<ResizableHeader> Resized;

    int ColumnCount() const { return int(widths.size()); }
    float ColumnWidth(int column) const { return widths.at(size_t(column)); }
    void SetColumnWidth(int column, float width);
    void SetDefaultWidths(std::vector<float> newWidths) { defaultWidths = std::move(newWidths); }
    // The width of all columns together.
    float ContentWidth() const;

    // Updates the cells after some were added or removed. Cells with a default width get it; all others keep their
    // current width.
    void Refresh();
    RectTransform *Cell(int column) const;
    // Copies the last cell, or removes the last cells, until there are this many.
    void SetColumnCount(int count);

    // Whether the mouse is where a press would drag a line.
    bool IsInResizeRegion() const { return FindLine() >= 0; }
    // Returns all titles, with tabs between them.
    std::string ToText() const;

    // Called by the list, which also scrolls the header horizontally.
    void SetList(DesktopList *newList);
    void SetOffset(float offset);

    void OnPointerEnter(PointerEvent &event) override;
    void OnPointerExit(PointerEvent &event) override;
    void OnPotentialDrag(PointerEvent &event) override;
    void OnDrag(PointerEvent &event) override;
    void OnEndDrag(PointerEvent &event) override;

    static void Describe(TypeDescription<ResizableHeader> type);

protected:
    void OnCreated() override;

private:
    void OnUpdate() override;
    void Arrange();
    // Returns the column whose right edge is under the mouse, or -1.
    int FindLine() const;

    std::vector<float> defaultWidths;
    float minWidth = 32;

    std::vector<float> widths;
    Ref<DesktopList> list;
    Ref<Camera> pointerCamera;
    bool isPointerInside = false;
    int dragged = -1;
};

}
