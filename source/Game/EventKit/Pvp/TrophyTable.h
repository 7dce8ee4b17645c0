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
// Of the entries that fit the level's difficulty, and whose "attempt" isn't above the player's, the last one counts.
class TrophyTable {
public:
    static constexpr std::string_view KEY_TROPHIES = "trophies";
    static constexpr std::string_view KEY_ATTEMPT = "attempt";
    static constexpr std::string_view KEY_CROWN_TYPE = "crownType";
    static constexpr std::string_view KEY_LEVEL_DIFFICULTY = "levelDifficulty";

    // May be null.
    explicit TrophyTable(List entries) : entries(std::move(entries)) {}

    static EventSettings EntrySettings();
    // Returns an empty table if the event's settings have no trophies.
    static TrophyTable Of(const Dictionary &settings);

    const List &Entries() const { return entries; }
    // Returns the entry for a level won at this attempt; null if there is none. Attempts count from 1. The difficulty
    // is 0 for normal, 1 for hard, 2 for super hard, or nullopt if it doesn't matter.
    Dictionary Find(int32_t attempt, std::optional<int32_t> difficulty) const;
    // Returns a number in the entry; 0 if it is missing. CrownTypeOf returns an empty text then.
    static int32_t NumberOf(const Dictionary &entry, std::string_view key);
    static std::string CrownTypeOf(const Dictionary &entry);

private:
    List entries;
};

}
