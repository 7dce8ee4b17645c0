#pragma once

#include "Foundation/Value.h"

#include <string>

namespace Hostside {

// The type of fields that may name a sorting layer; empty leaves the layer as it is. Files can only name existing
// layers.
struct SortingLayerName : std::string {
    using std::string::string;
    using std::string::operator=;

    static SortingLayerName FromValue(const Value &value);
    Value ToValue() const { return static_cast<const std::string &>(*this); }
};

}

using namespace Hostside;
