#pragma once

#include "Foundation/Value.h"

#include <cstdint>
#include <optional>
#include <string>

namespace Tarrowby {

class EventSettings;

// What a won level earns in a race, by the attempts that it took:
//
//     "trophies": [{ "attempt": 1, "trophies": 5, "crownType": "gold" },
//                  { "attempt": 2, "trophies": 3, "crownType": "silver" },
//                  { "attempt": 1, "trophies": 10, "crownType": "gold", "levelDifficulty": "Hard" }]
//
// It is read from its end: the last entry counts that fits the level, and whose attempt has been reached.
class TrophyTable {
public:
    static constexpr std::string_view KEY_TROPHIES = "trophies";
    static constexpr std::string_view KEY_ATTEMPT = "attempt";
    static constexpr std::string_view KEY_CROWN_TYPE = "crownType";
    static constexpr std::string_view KEY_LEVEL_DIFFICULTY = "levelDifficulty";

    // May be none.
    explicit TrophyTable(List entries) : entries(std::move(entries)) {}

    // What each entry may say.
    static EventSettings EntrySettings();
    // Of an event's settings.
    static TrophyTable Of(const Dictionary &settings);

    const List &Entries() const { return entries; }
    // None where nothing is earned. Attempts count from 1; the difficulty is 0 for normal, 1 for hard, 2 for super
    // hard, or none where it doesn't matter.
    Dictionary Find(int32_t attempt, std::optional<int32_t> difficulty) const;
    // What such an entry says: 0 or empty where it says nothing.
    static int32_t NumberOf(const Dictionary &entry, std::string_view key);
    static std::string CrownTypeOf(const Dictionary &entry);

private:
    List entries;
};

}
