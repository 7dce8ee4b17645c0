#pragma once

#include "Foundation/Signal.h"
#include "Hostside/Canvas/PointerEvent.h"
#include "Hostside/Canvas/RectTransform.h"

#include <string>
#include <vector>

namespace Norvex {

class DesktopList;

// Titles over the columns of a list. The user drags the lines between them, and the rows follow.
//
// Its first children are the cells, one for each column; what comes behind them is placed after the last.
class ResizableHeader final : public RectComponent,
                              public IPointerEnterHandler,
                              public IPointerExitHandler,
                              public IDragHandler {
public:
    Signal<ResizableHeader> Resized;

    int ColumnCount() const { return int(widths.size()); }
    float ColumnWidth(int column) const { return widths.at(size_t(column)); }
    void SetColumnWidth(int column, float width);
    // For the columns from the first on.
    void SetDefaultWidths(std::vector<float> newWidths) { defaultWidths = std::move(newWidths); }
    // Of all columns together.
    float ContentWidth() const;

    // Finds its cells anew, each as wide as its default says, or else as it is.
    void Refresh();
    RectTransform *Cell(int column) const;
    // Copies the last cell, or ends the last ones.
    void SetColumnCount(int count);

    // The mouse is where a press would take a line.
    bool IsInResizeRegion() const { return FindLine() >= 0; }
    // All titles, with tabs between them.
    std::string ToText() const;

    // The list whose columns these are moves it sideways.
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
    // Of the column whose right end lies under the mouse; -1 for none.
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
