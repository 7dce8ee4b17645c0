#pragma once

#include "Foundation/Value.h"

#include <optional>

namespace Tarrowby {

// The stars on the levels of the main map. They outlast the levels' records, as a text with a digit for each level.
class LevelStars {
public:
    static constexpr std::string_view KEY = "levelStars";

    explicit LevelStars(const Dictionary &state) : state(state) {}

    // The best so far. None for a level that nobody has won, or whose record went without them.
    std::optional<int32_t> Of(int32_t level) const;
    // Before the level's record goes.
    void Keep(int32_t level) const;

private:
    Dictionary state;
};

}
