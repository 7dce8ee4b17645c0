/*
 * Splits a posted form into its fields and, for batches, reads each field as an inner form that
 * describes an event or a session. Records() builds on Fields(), which has already undone the
 * escaping, so RecordOf() works on plain text and cuts it at fixed marks from left to right.
 * Whatever doesn't fit the expected shape ends in a FormatError.
 */
#include "StandIns/Backend/Analytics/AnalyticsForms.h"

#include "Foundation/Json.h"
#include "Foundation/Numbers.h"
#include "Foundation/Text.h"
#include "Foundation/Uri.h"

namespace StandIns {

namespace {

[[noreturn]] void RefuseForm(std::string_view part) { throw FormatError("Malformed: " + std::string(part)); }

// Removes the text up to the mark, and the mark itself. Returns the text.
std::string_view TakeUntil(std::string_view &rest, std::string_view mark) {
    // With the mark "[", "events[1700000000][7]" gives "events" and leaves "1700000000][7]". With
    // "]" that gives the session and leaves "[7]".
    const size_t end = rest.find(mark);
    if (end == std::string_view::npos)
        RefuseForm(rest);
    const std::string_view taken = rest.substr(0, end);
    rest.remove_prefix(end + mark.size());
    return taken;
}

std::string_view Without(std::string_view start, std::string_view text, std::string_view end) {
    // The length is checked first, since the sizes are unsigned and the subtraction below would
    // wrap around if start and end overlapped in a short text.
    if (text.size() < start.size() + end.size() || !text.starts_with(start) || !text.ends_with(end))
        RefuseForm(text);
    return text.substr(start.size(), text.size() - start.size() - end.size());
}

// Reads an entry. Its key is "events[1700000000][7]" or "sessions[1700000000]", and its content
// "event_cd=NAME&json_val={...}", "json_val={...}" or "1700000042=&json_val={...}".
AnalyticsRecord RecordOf(std::string_view key, std::string_view inner) {
    const std::string_view kind = TakeUntil(key, "[");
    AnalyticsRecord record{.session = std::string(TakeUntil(key, "]"))};
    // All that follows the first "json_val=" is JSON, so a "&" or "=" within it does no harm. The
    // head is "event_cd=NAME&" for an event, "1700000042=&" for the end of a session and empty for
    // its start.
    const std::string_view head = TakeUntil(inner, "json_val=");
    if (kind == "events") {
        record.number = Parse<int64_t>(Without("[", key, "]"), NumberStyle::Digits);
        record.name = Without("event_cd=", head, "&");
    } else if (kind != "sessions" || !key.empty()) {
        // A session must have nothing after its "]", so "sessions[1700000000][7]" is refused.
        RefuseForm(kind);
    } else if (!head.empty()) {
        record.name = Without("", head, "=&");
    }
    const Value data = Json::Parse(inner);
    if (record.session.empty() || !data.IsDictionary())
        RefuseForm(inner);
    record.data = data.AsDictionary();
    return record;
}

}

Dictionary AnalyticsForms::Fields(std::string_view body) {
    const Dictionary fields;
    // Splitting must come before unescaping: the "&" of an inner form is still "%26" here and
    // would otherwise cut the field in two.
    for (const std::string &pair : Split(body, '&')) {
        std::string_view value = pair;
        const std::string_view key = TakeUntil(value, "=");
        fields.Add(Uri::UnescapeDataString(key), Uri::UnescapeDataString(value));
    }
    return fields;
}

std::vector<AnalyticsRecord> AnalyticsForms::Records(std::string_view body) {
    std::vector<AnalyticsRecord> records;
    for (const auto &[key, inner] : Fields(body))
        records.push_back(RecordOf(key, inner.AsText()));
    return records;
}

}
