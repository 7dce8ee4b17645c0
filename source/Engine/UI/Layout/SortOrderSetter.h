#pragma once

#include "Hostside/Drawing/SortingLayers.h"
#include "Hostside/Scene/Component.h"

namespace Norvex {

// Sets the sorting order of the renderer on its object.
class SortOrderSetter final : public Component {
public:
    static void Describe(TypeDescription<SortOrderSetter> type);

protected:
    void OnStart() override;

private:
    SortingLayerNumber SortingLayerName;
    int32_t SortingOrder = 0;
};

}
