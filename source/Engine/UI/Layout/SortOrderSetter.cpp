/*
 * Copies the described layer and order to the object's renderer in OnStart, so later changes of
 * the fields have no effect by themselves; without a renderer, nothing happens.
 */
#include "Engine/UI/Layout/SortOrderSetter.h"

#include "Foundation/Describe.h"
#include "Hostside/Drawing/Mesh.h"

namespace Norvex {

void SortOrderSetter::OnStart() {
    if (auto *renderer = GetComponent<Renderer>()) {
        renderer->SetSortingLayer(SortingLayerName.number);
        renderer->SetSortingOrder(SortingOrder);
    }
}

void SortOrderSetter::Describe(TypeDescription<SortOrderSetter> type) {
    type.Base<Component>().Fields<&SortOrderSetter::SortingLayerName, &SortOrderSetter::SortingOrder>();
}
DESCRIBED_TYPE(SortOrderSetter, "Norvex.SortOrderSetter")

}
