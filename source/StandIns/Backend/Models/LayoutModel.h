#pragma once

#include "StandIns/Backend/Frame.h"

namespace StandIns {

// Stands in for a model that has learnt the shapes of playing fields: it draws them by rules.
//
//     POST /shapes/generate {"count": 17} -> {"images": ["iVBORw0KGgo..."]}
class LayoutModel : public Service {
public:
    explicit LayoutModel(Frame &frame);
};

}
