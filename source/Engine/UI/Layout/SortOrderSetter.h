#pragma once

#include "Hostside/Drawing/SortingLayers.h"
#include "Hostside/Scene/Component.h"

namespace Norvex {

// Gives the renderer on its object a place in the order of drawing.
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
