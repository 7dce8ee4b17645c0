#pragma once

#include "Foundation/Value.h"

#include <string>
#include <string_view>

namespace Tarrowby {

// One kind of task of DailySpecialsSubQuestModel, such as collecting stars.
class IDailySpecialsDefinition {
public:
    virtual ~IDailySpecialsDefinition() = default;
    // Returns the task as a text for the player. The variant is that of the pieces to collect; null if the task names
    // none.
    virtual std::string GetDescription(int32_t targetValue, const Value &variant) const = 0;
};

class IDailySpecialsManager {
public:
    virtual ~IDailySpecialsManager() = default;
    // Returns the definition with this class name, or null.
    virtual IDailySpecialsDefinition *GetDefinition(std::string_view name) const = 0;
};

}
