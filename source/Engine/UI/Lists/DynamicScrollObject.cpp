/*
 * Keeps a shared hold on the item that a view shows, together with its index, from an update until
 * the view is reset for the pool.
 */
#include "Engine/UI/Lists/DynamicScrollObject.h"

#include "Foundation/Describe.h"

namespace Norvex {

void AbstractSingleAxisScrollObject::ResetDynamicScrollObject() {
    // Gives up the view's share of the item, so that an unused view doesn't keep removed data
    // alive.
    cachedData = nullptr;
    selfDataIndex = -1;
}

void AbstractSingleAxisScrollObject::UpdateDynamicScrollObject(const ScrollItem &data, int index) {
    cachedData = data;
    selfDataIndex = index;
}

void AbstractSingleAxisScrollObject::OnRectSizeChanged() {
    // The delegate is optional; without a listener, the change is dropped.
    if (ScrollObjectRectTransformSizeChanged)
        ScrollObjectRectTransformSizeChanged(GetRectTransform()->SizeDelta());
}

void AbstractDynamicScrollObject::Describe(TypeDescription<AbstractDynamicScrollObject> type) {
    type.Base<RectComponent>().Fields<&AbstractDynamicScrollObject::contentRoot>();
}
void AbstractSingleAxisScrollObject::Describe(TypeDescription<AbstractSingleAxisScrollObject> type) {
    type.Base<AbstractDynamicScrollObject>().Abstract();
}
DESCRIBED_TYPE(AbstractDynamicScrollObject, "Norvex.AbstractDynamicScrollObject")
DESCRIBED_TYPE(AbstractSingleAxisScrollObject, "Norvex.AbstractSingleAxisScrollObject")

}
