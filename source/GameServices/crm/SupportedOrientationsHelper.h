#pragma once

#include <cstdint>
#include <string_view>

namespace gs::crm {

// Which ways up the popups of campaigns can be shown.
class SupportedOrientationsHelper {
public:
    enum class SupportedOrientations : int32_t { PORTRAIT, LANDSCAPE, BOTH };

    // Under "crm" in the descriptor.
    static constexpr std::string_view SUPPORTED_ORIENTATION_KEY = "so";
};

}
