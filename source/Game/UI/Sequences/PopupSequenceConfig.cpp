/*
 * Turns the live configuration's popup overrides into typed values and answers which limit holds
 * right now. The root object fills a map from override key to sequence override, and these read
 * their popups and limits in turn. Limits tied to sessions and rounds stay as text keys, which
 * GetLimitCount parses on every call and compares with the counts that SessionAndRound::Now
 * reports at that moment.
 */
#include "Game/UI/Sequences/PopupSequenceConfig.h"

#include "Game/Player/ISessionCounts.h"

#include "Engine/Services/Configuration/ConfigRootHandler.h"
#include "Engine/Services/Services.h"
#include "Foundation/Numbers.h"

namespace Tarrowby {

using namespace Norvex;

SessionAndRound SessionAndRound::Now() {
    const ServiceRef<ISessionCounts> counts;
    return counts ? SessionAndRound{counts->SessionsPerDay(), counts->RoundsPerSession()} : SessionAndRound();
}

void SequencedPopupOverride::FromObject(const Value &value) {
    std::string className;
    ConfigReader(value)
        .Read("type", className)
        .Read("enabled", enabled)
        .Read("priority", priority)
        .Read("ignoresLimit", ignoresLimit)
        .Read("ignoredByLimit", ignoredByLimit)
        .Read("repeatable", repeatable)
        .Read("maxSession", maxSession)
        .Read("minSession", minSession)
        .Read("maxRound", maxRound)
        .Read("minRound", minRound);
    type = Type::Find(className);
}

void PopupSequenceOverride::FromObject(const Value &value) {
    ConfigReader(value)
        .Read("popups", Popups)
        .Read("limitPerExecution", LimitPerExecution)
        .Read("limitCount", LimitCount)
        .Read("limitCountPerSessionRound", LimitCountPerSessionRound)
        .Read("enforcesLimitCount", EnforcesLimitCount);
}

// The digit check turns down signs and spaces before the parse. In "2-3-4" the upper part is
// "3-4", whose hyphen makes the whole range fail.
static std::optional<int32_t> ParseBound(std::string_view text) {
    return text.find_first_not_of("0123456789") == text.npos ? TryParse<int32_t>(text) : std::nullopt;
}

// Parses "2-3", or "2" for everything from 2 on.
static bool ParseRange(std::string_view text, int32_t &lowest, int32_t &highest) {
    const size_t hyphen = text.find('-');
    const std::optional<int32_t> from = ParseBound(text.substr(0, hyphen));
    // Without a hyphen the first substr takes the whole text, and 9999 stands for an open end: "2"
    // becomes 2 to 9999, while "2-3" becomes 2 to 3.
    const std::optional<int32_t> to = hyphen == text.npos ? 9999 : ParseBound(text.substr(hyphen + 1));
    lowest = from.value_or(0);
    highest = to.value_or(0);
    return from && to;
}

PopupSequenceOverride::Window PopupSequenceOverride::MinMaxSessionRound(std::string_view key) {
    const size_t gap = key.find('_');
    if (gap == key.npos)
        return {};
    const std::string_view rounds = key.substr(gap + 1);
    Window window;
    const bool fits = ParseRange(key.substr(0, gap), window.minSession, window.maxSession) &&
                      ParseRange(rounds.empty() ? "0" : rounds, window.minRound, window.maxRound);
    // One bad half discards the other: "2-3_x" has valid sessions, yet gives the all-zero window.
    return fits ? window : Window();
}

int32_t PopupSequenceOverride::GetLimitCount() const {
    const auto [session, round] = SessionAndRound::Now();
    for (const auto &[key, limit] : LimitCountPerSessionRound) {
        const Window window = MinMaxSessionRound(key);
        // The all-zero window marks an unreadable key and must be ruled out, or it would match
        // session 0, round 0. In session 2, round 4, the key "2-3_0-5" fits, as 2 <= 2 <= 3 and 0
        // <= 4 <= 5.
        if (window != Window() && window.minSession <= session && session <= window.maxSession &&
            window.minRound <= round && round <= window.maxRound)
            return limit;
    }
    return LimitCount;
}

const PopupSequenceOverride *PopupSequenceConfig::TryGet(std::string_view key) const {
    const auto found = sequences.find(key);
    // Points into the map instead of copying, so the result lasts no longer than its entry.
    return found == sequences.end() ? nullptr : &found->second;
}

void PopupSequenceConfig::FromObject(const Value &value) { ConfigReader::Into(value, sequences); }

void PopupSequenceConfig::Describe(TypeDescription<PopupSequenceConfig> type) {
    type.Mark(ConfigRootAttribute{"popupSequences"});
}
DESCRIBED_TYPE(PopupSequenceConfig, "Tarrowby.PopupSequenceConfig")
DESCRIBED_TYPE(ConfigRootHandler<PopupSequenceConfig>, "Tarrowby.PopupSequenceConfigHandler")

}
