/*
 * Distributes a number of objects over prepared rows by switching slots on and off; it creates
 * none. Setup fills the rows in order and records the shown slots, which is the order that
 * GetEnabledObject counts in. Setup doesn't arrange anything itself, so RebuildImmediate belongs
 * after it when positions are needed at once.
 */
#include "Game/UI/Layout/MultiRowLayoutManager.h"

#include "Engine/Utilities/Extensions.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

int32_t MultiRowLayoutManager::RowLimitFor(int32_t numObjects) const {
    int32_t limit = defaultRowLimit;
    for (const LimitEntry &entry : rowLimitOverrides) {
        if (entry.totalObjects == numObjects)
            limit = entry.limitOverride;
    }
    return limit;
}

void MultiRowLayoutManager::Setup(int32_t numObjects) {
    enabledObjects.clear();
    const int32_t limit = RowLimitFor(numObjects);
    for (const Ref<MultiRowLayoutRow> &row : rows) {
        // What is still missing follows from the slots recorded so far. For 5 objects, a limit of
        // 3 and rows of 4 slots, the first row shows 3, the second 2, and a third is hidden.
        // Objects that find no slot in the last row are left out without an error.
        const auto missing = numObjects - int32_t(enabledObjects.size());
        row->Host()->SetActive(missing > 0);
        for (int32_t slot = 0; missing > 0 && slot < std::ssize(row->Objects()); ++slot) {
            const Ref<SceneObject> &object = row->Objects()[size_t(slot)];
            // Slots past the limit are switched off explicitly, as an earlier Setup with another
            // number may have shown them.
            object->SetActive(slot < std::min(limit, missing));
            if (object->IsActiveSelf())
                enabledObjects.push_back(object);
        }
    }
}

SceneObject *MultiRowLayoutManager::GetEnabledObject(int32_t index) const {
    return Norvex::Extensions::TryGet(enabledObjects, index).Get();
}

void MultiRowLayoutManager::SetLayoutEnabled(bool layoutEnabled) {
    for (const Ref<LayoutGroup> &group : layoutGroups)
        group->SetEnabled(layoutEnabled);
}

void MultiRowLayoutManager::RebuildImmediate(bool disableAfterwards) {
    // An earlier call may have left the groups disabled, so they are switched on before the layout
    // is rebuilt.
    SetLayoutEnabled(true);
    Layout::RebuildImmediately(topLevelRect.Get());
    SetLayoutEnabled(!disableAfterwards);
}

void MultiRowLayoutRow::Describe(TypeDescription<MultiRowLayoutRow> type) {
    type.Base<Component>().Fields<&MultiRowLayoutRow::objects>();
}
void MultiRowLayoutManager::LimitEntry::Describe(TypeDescription<LimitEntry> type) {
    type.Fields<&LimitEntry::totalObjects, &LimitEntry::limitOverride>();
}
// enabledObjects isn't described, since Setup builds it anew.
void MultiRowLayoutManager::Describe(TypeDescription<MultiRowLayoutManager> type) {
    type.Base<Component>()
        .Fields<&MultiRowLayoutManager::rows, &MultiRowLayoutManager::defaultRowLimit,
                &MultiRowLayoutManager::rowLimitOverrides, &MultiRowLayoutManager::topLevelRect,
                &MultiRowLayoutManager::layoutGroups>()
        .Methods<&MultiRowLayoutManager::Setup, &MultiRowLayoutManager::RebuildImmediate>();
}

DESCRIBED_TYPE(MultiRowLayoutRow, "Tarrowby.MultiRowLayoutRow")
DESCRIBED_TYPE(MultiRowLayoutManager, "Tarrowby.MultiRowLayoutManager")

}
