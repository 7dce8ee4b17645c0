#pragma once

#include "Foundation/Value.h"

#include <string>

namespace Hostside {

// What a field holds where a layer may also be left as it is: that is empty. Files can only name layers that there are.
struct SortingLayerName : std::string {
    using std::string::string;
    using std::string::operator=;

    static SortingLayerName FromValue(const Value &value);
    Value ToValue() const { return static_cast<const std::string &>(*this); }
};

}

using namespace Hostside;
