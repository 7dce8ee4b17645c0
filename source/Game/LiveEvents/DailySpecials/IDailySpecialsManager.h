#pragma once

#include "Foundation/Value.h"

#include <string>
#include <string_view>

namespace Tarrowby {

// One kind of the older daily tasks.
class IDailySpecialsDefinition {
public:
    virtual ~IDailySpecialsDefinition() = default;
    // The text that tells what to do. The variant is that of a piece, or null.
    virtual std::string GetDescription(int32_t targetValue, const Value &variant) const = 0;
};

class IDailySpecialsManager {
public:
    virtual ~IDailySpecialsManager() = default;
    // Returns the definition with this class name, or null.
    virtual IDailySpecialsDefinition *GetDefinition(std::string_view name) const = 0;
};

}
