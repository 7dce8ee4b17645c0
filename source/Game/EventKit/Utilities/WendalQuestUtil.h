#pragma once

#include "Engine/LiveEvents/IEventModel.h"
#include "Foundation/Time.h"
#include "Foundation/Value.h"

#include <optional>

namespace Tarrowby {

// Functions with which the debug menu describes a quest.
struct WendalQuestUtil {
    static std::string_view GetQuestStateName(Norvex::QuestModelState state);

    // When the current period of a recurring quest began, in local time. The quest's rule itself is read as UTC.
    // nullopt if the quest doesn't recur, or has no period now.
    static std::optional<DateTime> DebugGetCurrentRecurrencePeriodStartTime(const Norvex::IQuestModel &model);
    static std::optional<DateTime> DebugGetCurrentRecurrencePeriodEndTime(const Norvex::IQuestModel &model);
    static std::optional<DateTime> DebugGetNextRecurrencePeriodStartTime(const Norvex::IQuestModel &model);
};

}
