#pragma once

#include "Hostside/Canvas/LayoutGroup.h"

namespace Tarrowby {

class MultiRowLayoutRow final : public Component {
public:
    // From the left to the right.
    const std::vector<Ref<SceneObject>> &Objects() const { return objects; }

    static void Describe(TypeDescription<MultiRowLayoutRow> type);

private:
    std::vector<Ref<SceneObject>> objects;
};

// Shows so many of the slots that designers have laid out in rows. How many go into a row may depend on their number.
class MultiRowLayoutManager final : public Component {
public:
    void Setup(int32_t numObjects);
    // Of those that are shown, or none.
    SceneObject *GetEnabledObject(int32_t index) const;

    void SetLayoutEnabled(bool layoutEnabled);
    // With the groups switched off afterwards, the slots stay where they are, whatever happens to them.
    void RebuildImmediate(bool disableAfterwards);

    static void Describe(TypeDescription<MultiRowLayoutManager> type);

private:
    struct LimitEntry {
        int32_t totalObjects = 0;
        int32_t limitOverride = 0;

        static void Describe(TypeDescription<LimitEntry> type);
    };

    int32_t RowLimitFor(int32_t numObjects) const;

    // From the top.
    std::vector<Ref<MultiRowLayoutRow>> rows;
    int32_t defaultRowLimit = 0;
    // Of two for the same number the later one counts.
    std::vector<LimitEntry> rowLimitOverrides;
    Ref<RectTransform> topLevelRect;
    std::vector<Ref<LayoutGroup>> layoutGroups;

    std::vector<Ref<SceneObject>> enabledObjects;
};

}
