#pragma once

#include <map>
#include <string>

namespace Tarrowby {

// Chooses the booster that would help the player now.
class ISuggestedBoosterManager {
public:
    // For each booster's name, a number that isn't 0 if the board has a use for the booster.
    using Parameters = std::map<std::string, int32_t>;
    using Counts = std::map<std::string, int32_t>;

    virtual ~ISuggestedBoosterManager() = default;
    // The type is "igb" in a level and "pgb" before one. Empty if no booster would help.
    virtual std::string GetSuggestedBooster(std::string_view type, const Parameters &parameters) = 0;

    // Clears the counts of how often each booster was suggested, and taken.
    virtual void ClearSuggestedBoosters() = 0;
    virtual const Counts &BoostersSuggested() const = 0;
    virtual const Counts &BoostersUsed() const = 0;
};

}
