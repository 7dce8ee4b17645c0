#pragma once

#include <string_view>

namespace Hostside {

// The name by which stores and other services know this program.
struct AppIdentifier {
    static constexpr std::string_view Current = "com.kelvane.tarrowby";
};

}

using namespace Hostside;
