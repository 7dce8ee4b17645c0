#pragma once

#include <cstdint>
#include <string>

namespace Tarrowby {

class IBooster;

// One use of a booster. Making it does nothing yet.
class TrackableBooster {
public:
    TrackableBooster(IBooster &booster, std::string context, int32_t amount, bool timed, bool isImmediate)
        : booster(&booster), context(std::move(context)), amount(amount), isTimeModifierActive(timed),
          isImmediate(isImmediate) {}

    IBooster &Booster() const { return *booster; }
    const std::string &Context() const { return context; }
    // Takes the amount from what the player owns, if that is wanted, and tells of it with a PowerUpEvent. What is timed
    // or used immediately was got for this one use: that is told as a TBRewardReceivedEvent instead.
    void Use(bool consume, bool immediate);

private:
    void TrackSuggestion() const;
    void TrackImmediate() const;
    void TrackStorable() const;

    IBooster *booster;
    std::string context;
    int32_t amount;
    bool isTimeModifierActive;
    bool isImmediate;
};

}
