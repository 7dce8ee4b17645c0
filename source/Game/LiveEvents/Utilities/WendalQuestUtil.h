#pragma once

#include "Engine/LiveEvents/IEventModel.h"
#include "Foundation/Time.h"
#include "Foundation/Value.h"

#include <optional>

namespace Tarrowby {

// A quest that shows all of its configuration.
class IConfiguredQuestModel {
public:
    virtual ~IConfiguredQuestModel() = default;
    virtual Dictionary Config() const = 0;
};

// What the debug menu tells of a quest.
struct WendalQuestUtil {
    static std::string_view GetQuestStateName(Norvex::QuestModelState state);

    // In local time, with the rule read as UTC. None for a quest that does not recur, or has no such period.
    static std::optional<DateTime> DebugGetCurrentRecurrencePeriodStartTime(const IConfiguredQuestModel &model);
    static std::optional<DateTime> DebugGetCurrentRecurrencePeriodEndTime(const IConfiguredQuestModel &model);
    static std::optional<DateTime> DebugGetNextRecurrencePeriodStartTime(const IConfiguredQuestModel &model);
};

}
