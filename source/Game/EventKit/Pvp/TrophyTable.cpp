/*
 * Looks up what a won level earns. Of wraps the list from the event's settings, Find picks the
 * entry for an attempt and difficulty, and NumberOf and CrownTypeOf read that entry leniently.
 */
#include "Game/EventKit/Pvp/TrophyTable.h"

#include "Game/EventKit/EventSettings.h"

#include "Foundation/Lenient.h"

#include <algorithm>
#include <array>

namespace Tarrowby {

EventSettings TrophyTable::EntrySettings() {
    return EventSettings()
        .Has<int32_t>(KEY_ATTEMPT, KEY_TROPHIES)
        .Has<std::string>(KEY_CROWN_TYPE, KEY_LEVEL_DIFFICULTY);
}

TrophyTable TrophyTable::Of(const Dictionary &settings) {
    const Value entries = ValueAt(settings, KEY_TROPHIES);
    return TrophyTable(entries.IsList() ? entries.AsList() : List());
}

int32_t TrophyTable::NumberOf(const Dictionary &entry, std::string_view key) {
    return Lenient<int32_t>(entry, key).value_or(0);
}

std::string TrophyTable::CrownTypeOf(const Dictionary &entry) {
    return Lenient<std::string>(entry, KEY_CROWN_TYPE).value_or("");
}

// Whether the entry is for this difficulty. Without a difficulty it is for all levels, with an unknown one for none.
static bool FitsDifficulty(const Dictionary &entry, int32_t difficulty) {
    constexpr std::array<std::string_view, 3> names{"Normal", "Hard", "SuperHard"};
    const auto name = Lenient<std::string>(entry, TrophyTable::KEY_LEVEL_DIFFICULTY);
    // The order of the names gives the difficulty's number. An unknown name yields index 3, which
    // equals none of 0 to 2.
    return !name || *name == "null" || std::ranges::find(names, *name) - names.begin() == difficulty;
}

Dictionary TrophyTable::Find(int32_t attempt, std::optional<int32_t> difficulty) const {
    const size_t count = entries ? entries.Count() : 0;
    // Going backwards makes the last fitting entry win: in the header's example, attempt 3 on a
    // normal level gives 3 trophies, on a hard one 10. Attempts below 1 count as 1.
    for (size_t i = count; i-- > 0;) {
        const Dictionary entry = entries[i].IsDictionary() ? entries[i].AsDictionary() : nullptr;
        if (entry && (!difficulty || FitsDifficulty(entry, *difficulty)) &&
            NumberOf(entry, KEY_ATTEMPT) <= std::max(attempt, 1))
            return entry;
    }
    return nullptr;
}

}
