/*
 * Turns shorthand text into strict JSON in a single pass and parses it.
 */
#pragma once

#include "Foundation/Json.h"

namespace gs::quest {

// JSON whose keys need no quotes.
inline Dictionary QuestTree(std::string_view text) {
    std::string strict;
    size_t wordStart = 0;
    bool inString = false;
    for (const char character : text) {
        inString ^= character == '"' && !strict.ends_with('\\');
        // wordStart marks the word before the colon, so level: 10 becomes "level": 10. Keys must
        // be bare, as a quoted one would get extra quotes.
        if (character == ':' && !inString)
            strict.insert(wordStart, 1, '"') += '"';
        strict += character;
        if (!std::isalnum(character) && character != '_')
            wordStart = strict.size();
    }
    return Json::Parse(strict).AsDictionary();
}

}
