#pragma once

#include "Foundation/Value.h"

namespace Tarrowby {

class LevelData;

// Keeps the stars, gold medals and scores of the main map's levels when their records are removed. Stars and medals are
// stored as texts with a digit for each level, scores as a dictionary.
class LevelStars {
public:
    static constexpr std::string_view KEY = "levelStars";
    static constexpr std::string_view MEDALS_KEY = "levelMedals";
    static constexpr std::string_view SCORES_KEY = "levelScores";

    explicit LevelStars(const Dictionary &state) : state(state) {}

    // The most stars so far. Empty for a level that nobody has won, or whose record was removed without keeping them.
    std::optional<int32_t> Of(int32_t level) const;
    // Keeps the level's stars, medal and score. Called before its record is removed.
    void Keep(int32_t level) const;
    // Gives the level's new record the stars, medal and score that Keep has stored.
    void Restore(int32_t level, const LevelData &record) const;
    // Forgets this level and all after it.
    void Forget(int32_t firstLevel = 1) const;

private:
    Dictionary state;
};

}
