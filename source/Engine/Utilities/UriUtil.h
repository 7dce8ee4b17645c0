#pragma once

#include "Foundation/Value.h"

#include <string>

namespace Norvex {

// Web addresses. Device::OpenAddress opens one.
class UriUtil {
public:
    // "id=7&name=Ann%20Lee", in the order of the dictionary. None gives an empty text.
    static std::string QueryString(const Dictionary &parameters);
    // Everything but letters, digits and "-._~" as the codes of its bytes.
    static std::string Escape(std::string_view text);
};

}
