#pragma once

#include "Hostside/Canvas/LayoutGroup.h"

namespace Tarrowby {

// Lays out a page of the developers' menu in columns, like a newspaper: when one has filled the view, the next begins
// beside it, as long as there is room. A DebugColumns within another one leaves its rows to the outer one, so that all
// tools of a page share the same columns.
class DebugColumns final : public LayoutGroup {
public:
    void ArrangeLayout(Axis axis) override;

    static void Describe(TypeDescription<DebugColumns> type);

protected:
    LayoutLength Measure(Axis axis) override;

private:
    struct Block {
        RectTransform *rect;
        // The inner DebugColumns that the block comes from; null for a block of this object.
        const DebugColumns *owner;
    };

    const DebugColumns *Outer() const;
    void AddBlocks(std::vector<Block> &blocks, const DebugColumns *owner) const;
    int ColumnCount() const;
    float ColumnWidth() const;
    float ViewHeight() const;
    // Returns the height of the longest column. No column is higher than "height", unless a single block is. If
    // "places" is true, this also places the blocks.
    float Fill(float height, bool places, int &columns) const;
    static void StretchInner(RectTransform &inner);
    void OnLateUpdate() override;

    float columnWidth = 420;
    float spacing = 6;
    // Between columns, and between tools.
    float gap = 20;
    float viewHeight = 0;
    // The height at which a column ends.
    float columnHeight = 0;
};

}
