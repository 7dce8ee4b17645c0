#pragma once

#include <string_view>

namespace Hostside {

// What stores and other services know this program by.
struct AppIdentifier {
    static constexpr std::string_view Current = "com.kelvane.tarrowby";
};

}

using namespace Hostside;
