#pragma once

#include "Hostside/Canvas/LayoutGroup.h"

namespace Tarrowby {

// What stands on a page of the developers' menu, in columns like those of a newspaper: a new one begins where the last
// has filled the view, as long as there is room beside it. One within another hands on what it has, so that the rows of
// all tools of a page stand in the same columns.
class DebugColumns final : public LayoutGroup {
public:
    void ArrangeLayout(Axis axis) override;

    static void Describe(TypeDescription<DebugColumns> type);

protected:
    LayoutLength Measure(Axis axis) override;

private:
    struct Block {
        RectTransform *rect;
        // Of the columns within this one that it comes from; none for its own.
        const DebugColumns *owner;
    };

    const DebugColumns *Outer() const;
    void AddBlocks(std::vector<Block> &blocks, const DebugColumns *owner) const;
    int ColumnCount() const;
    float ColumnWidth() const;
    float ViewHeight() const;
    // The height of the longest column, none of which may be higher if that is possible; places the blocks if asked to.
    float Fill(float height, bool places, int &columns) const;
    static void StretchInner(RectTransform &inner);
    void OnLateUpdate() override;

    float columnWidth = 420;
    float spacing = 6;
    // Between columns, and between tools.
    float gap = 20;
    float viewHeight = 0;
    // At which a column ends.
    float columnHeight = 0;
};

}
