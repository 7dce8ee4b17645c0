#pragma once

#include <map>
#include <string>

namespace Tarrowby {

// Chooses the booster that would help the player now.
class ISuggestedBoosterManager {
public:
    // By the boosters' names: what the board says of each.
    using Parameters = std::map<std::string, int32_t>;
    using Counts = std::map<std::string, int32_t>;

    virtual ~ISuggestedBoosterManager() = default;
    // The type is "igb" in a level and "pgb" before one. Empty where none would.
    virtual std::string GetSuggestedBooster(std::string_view type, const Parameters &parameters) = 0;

    // How often each booster was suggested, and taken, since the counts were cleared.
    virtual void ClearSuggestedBoosters() = 0;
    virtual const Counts &BoostersSuggested() const = 0;
    virtual const Counts &BoostersUsed() const = 0;
};

}
