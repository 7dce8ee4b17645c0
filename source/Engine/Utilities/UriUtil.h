#pragma once

#include "Foundation/Value.h"

#include <string>

namespace Norvex {

// Helpers for web addresses. To open an address, use Device::OpenAddress.
class UriUtil {
public:
    // Returns a text such as "id=7&name=Ann%20Lee", in the order of the dictionary; empty if that is null.
    static std::string QueryString(const Dictionary &parameters);
    // Percent-encodes everything except letters, digits and "-._~".
    static std::string Escape(std::string_view text);
};

}
