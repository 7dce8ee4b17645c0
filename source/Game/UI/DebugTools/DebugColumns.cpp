/*
 * Stacks the blocks of a page from top to bottom and starts a new column where the next block
 * would pass the column height. Measure searches for that height and keeps it in columnHeight,
 * which the vertical pass of ArrangeLayout reads, so measuring has to come first. Both go through
 * Fill, which keeps the measured and the placed columns the same. Nested objects report no length
 * and place nothing.
 */
#include "Game/UI/DebugTools/DebugColumns.h"

#include "Foundation/Describe.h"
#include "Hostside/Canvas/ScrollView.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

void DebugColumns::Describe(TypeDescription<DebugColumns> type) {
    type.Base<LayoutGroup>().Fields<&DebugColumns::columnWidth, &DebugColumns::spacing, &DebugColumns::gap>();
}
DESCRIBED_TYPE(DebugColumns, "Tarrowby.DebugColumns")

const DebugColumns *DebugColumns::Outer() const {
    const Transform *parent = GetTransform()->Parent();
    return parent ? parent->GetComponent<DebugColumns>() : nullptr;
}

// The first nested object stays the owner at deeper levels, so its blocks and those nested further
// down count as one group in Fill.
void DebugColumns::AddBlocks(std::vector<Block> &blocks, const DebugColumns *owner) const {
    for (RectTransform *child : Children()) {
        if (const auto *inner = child->GetComponent<DebugColumns>())
            inner->AddBlocks(blocks, owner ? owner : inner);
        else
            blocks.push_back({child, owner});
    }
}

int DebugColumns::ColumnCount() const {
    // The last column needs no gap, hence the extra one: with the default sizes, a length of 1300
    // gives 1320 / 440 = 3 columns, but 1299 gives 2.
    return std::max(int((InnerLength(Axis::Horizontal) + gap) / (columnWidth + gap)), 1);
}

// A narrow window has one column, which fills it.
float DebugColumns::ColumnWidth() const { return ColumnCount() == 1 ? InnerLength(Axis::Horizontal) : columnWidth; }

float DebugColumns::ViewHeight() const {
    const auto *scroll = GetComponentInParent<ScrollView>(true);
    const RectTransform *view = scroll ? scroll->Viewport() : nullptr;
    return view ? view->Height() : 0;
}

LayoutLength DebugColumns::Measure(Axis axis) {
    if (Outer())
        return {0, 0, 0};
    if (axis == Axis::Horizontal)
        return {0, columnWidth + Padding().Of(axis), 1};
    viewHeight = ViewHeight();
    int columns = 0;
    float height = viewHeight - Padding().Of(axis);
    // Each round adds at least 24, so the loop ends at the latest when one column holds all
    // blocks.
    for (float next = Fill(height, false, columns); columns > ColumnCount(); next = Fill(height, false, columns))
        height = std::max(next, height) + 24;
    columnHeight = height;
    const float longest = Fill(height, false, columns) + Padding().Of(axis);
    return {longest, longest, 0};
}

float DebugColumns::Fill(float height, bool places, int &columns) const {
    std::vector<Block> blocks;
    AddBlocks(blocks, nullptr);
    const DebugColumns *owner = blocks.empty() ? nullptr : blocks.front().owner;
    float end = 0, longest = 0;
    columns = 1;
    for (const Block &block : blocks) {
        const float length = Hostside::Layout::LengthOf(*block.rect, Axis::Vertical).preferred;
        // With a height of 100, a spacing of 6 and blocks of 40, the second block ends at 86. The
        // third would end at 132, so it begins column 2 at 0, without the spacing.
        if (end > 0)
            end += block.owner == owner ? spacing : gap;
        owner = block.owner;
        if (end > 0 && end + length > height) {
            ++columns;
            end = 0;
        }
        if (places) {
            Place(*block.rect, Axis::Horizontal,
                  Padding().Before(Axis::Horizontal) + float(columns - 1) * (ColumnWidth() + gap));
            Place(*block.rect, Axis::Vertical, Padding().Before(Axis::Vertical) + end, length);
        }
        end += length;
        longest = std::max(longest, end);
    }
    return longest;
}

void DebugColumns::ArrangeLayout(Axis axis) {
    if (Outer())
        return;
    for (RectTransform *child : Children())
        if (child->GetComponent<DebugColumns>())
            StretchInner(*child);
    if (axis == Axis::Vertical) {
        int columns = 0;
        Fill(columnHeight, true, columns);
        return;
    }
    // All blocks get the first column's position here; the vertical pass moves them, since their
    // columns depend on their heights.
    std::vector<Block> blocks;
    AddBlocks(blocks, nullptr);
    for (const Block &block : blocks)
        Place(*block.rect, axis, Padding().Before(axis), ColumnWidth());
}

// Makes `inner` and each DebugColumns within it fill their parents, so that a position means the same place in all.
void DebugColumns::StretchInner(RectTransform &inner) {
    inner.Stretch();
    for (Transform *child : inner.Children())
        if (auto *rect = dynamic_cast<RectTransform *>(child); rect && rect->GetComponent<DebugColumns>())
            StretchInner(*rect);
}

// Looks at the view's height in every frame, since the content isn't told when it changes.
void DebugColumns::OnLateUpdate() {
    if (!Outer() && viewHeight != ViewHeight())
        SetDirty();
}

}
