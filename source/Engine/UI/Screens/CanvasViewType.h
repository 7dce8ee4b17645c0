#pragma once

#include <cstdint>

// Ids of the views that the engine library uses. Each game adds its own ids.
namespace Norvex::UserInterface {

struct CanvasViewType {
    enum : int32_t {
        GENERIC = 0,
        SETTINGS = 1,
        DEFAULT_STORE = 2,
        NO_CONNECTION = 3,
        GENERIC_TOAST = 4,
        STORE_ERROR = 6,
        VIDEO_AD = 7,
        CUSTOMER_RELATIONSHIP = 8,
        EXAMPLE_UI_LAYOUT = 22,
    };
};

}

namespace Norvex::UI {

struct CanvasViewType : UserInterface::CanvasViewType {
    enum : int32_t { UNIFIED_REWARD = 112 };
};

}
