#pragma once

#include "Foundation/Value.h"

#include <string>
#include <string_view>

namespace Tarrowby {

// One kind of the older daily tasks.
class IDailySpecialsDefinition {
public:
    virtual ~IDailySpecialsDefinition() = default;
    // What is to be done. The variant is that of a piece, or none.
    virtual std::string GetDescription(int32_t targetValue, const Value &variant) const = 0;
};

class IDailySpecialsManager {
public:
    virtual ~IDailySpecialsManager() = default;
    // By the name of its class; none for an unknown one.
    virtual IDailySpecialsDefinition *GetDefinition(std::string_view name) const = 0;
};

}
