#pragma once

#include "Engine/LiveEvents/IEventModel.h"
#include "Foundation/Time.h"
#include "Foundation/Value.h"

#include <optional>

namespace Tarrowby {

// What the debug menu tells of a quest.
struct WendalQuestUtil {
    static std::string_view GetQuestStateName(Norvex::QuestModelState state);

    // In local time, with the rule read as UTC. None for a quest that does not recur, or has no such period.
    static std::optional<DateTime> DebugGetCurrentRecurrencePeriodStartTime(const Norvex::IQuestModel &model);
    static std::optional<DateTime> DebugGetCurrentRecurrencePeriodEndTime(const Norvex::IQuestModel &model);
    static std::optional<DateTime> DebugGetNextRecurrencePeriodStartTime(const Norvex::IQuestModel &model);
};

}
