#pragma once

#include "Foundation/Value.h"

#include <optional>
#include <string>
#include <vector>

namespace StandIns {

// One entry of a batch: an event, or the start or the end of a session.
struct AnalyticsRecord {
    // Identifies the session by the time of its start, as the client writes it.
    std::string session;
    // The running number of an event; nullopt for a session.
    std::optional<int64_t> number;
    // The name of an event, or the time of a session's end; empty for a session's start.
    std::string name;
    Dictionary data;
};

// Reads what the game's analytics send: a form whose values are forms again. These inner forms are escaped only once,
// together with the outer one. A body that is no form throws an Error.
struct AnalyticsForms {
    // The fields of a form as texts.
    static Dictionary Fields(std::string_view body);
    static std::vector<AnalyticsRecord> Records(std::string_view body);
};

}
