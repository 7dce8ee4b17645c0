#pragma once

#include "Foundation/Value.h"

#include <optional>
#include <string>
#include <vector>

namespace StandIns {

// One entry of a batch: an event, or the start or the end of a session.
struct AnalyticsRecord {
    // When its session has started, as the client names it.
    std::string session;
    // Of an event, its number.
    std::optional<int64_t> number;
    // Of an event its name, of a session's end the time; empty for its start.
    std::string name;
    Dictionary data;
};

// What the analytics of the game send: forms, whose inner forms are not escaped a second time. A body that is none is
// an Error.
struct AnalyticsForms {
    // The fields of a form as texts.
    static Dictionary Fields(std::string_view body);
    static std::vector<AnalyticsRecord> Records(std::string_view body);
};

}
