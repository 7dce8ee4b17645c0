#pragma once

#include "Hostside/Canvas/LayoutGroup.h"

namespace Tarrowby {

class MultiRowLayoutRow final : public Component {
public:
    // The slots of the row, from left to right.
    const std::vector<Ref<SceneObject>> &Objects() const { return objects; }

    static void Describe(TypeDescription<MultiRowLayoutRow> type);

private:
    std::vector<Ref<SceneObject>> objects;
};

// Shows a given number of the slots that designers have laid out in rows. The limit for each row may depend on that
// number.
class MultiRowLayoutManager final : public Component {
public:
    void Setup(int32_t numObjects);
    // The object with this index among the shown ones, or null.
    SceneObject *GetEnabledObject(int32_t index) const;

    void SetLayoutEnabled(bool layoutEnabled);
    // Arranges the slots at once. With disableAfterwards, the layout groups are then disabled, so that the slots keep
    // their positions.
    void RebuildImmediate(bool disableAfterwards);

    static void Describe(TypeDescription<MultiRowLayoutManager> type);

private:
    struct LimitEntry {
        int32_t totalObjects = 0;
        int32_t limitOverride = 0;

        static void Describe(TypeDescription<LimitEntry> type);
    };

    int32_t RowLimitFor(int32_t numObjects) const;

    // The rows, from top to bottom.
    std::vector<Ref<MultiRowLayoutRow>> rows;
    int32_t defaultRowLimit = 0;
    // Row limits for certain numbers of slots. Of two entries for the same number, the later one counts.
    std::vector<LimitEntry> rowLimitOverrides;
    Ref<RectTransform> topLevelRect;
    std::vector<Ref<LayoutGroup>> layoutGroups;

    std::vector<Ref<SceneObject>> enabledObjects;
};

}
