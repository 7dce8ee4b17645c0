#pragma once

#include <cstdint>
#include <string>

namespace Tarrowby {

class IBooster;

// One use of a booster. Creating the object does nothing yet.
class TrackableBooster {
public:
    TrackableBooster(IBooster &booster, std::string context, int32_t amount, bool timed, bool isImmediate)
        : booster(&booster), context(std::move(context)), amount(amount), isTimeModifierActive(timed),
          isImmediate(isImmediate) {}

    IBooster &Booster() const { return *booster; }
    const std::string &Context() const { return context; }
    // If consume is true, takes the amount from what the player owns. Reports an owned booster with a PowerUpEvent, and
    // a free one (immediate or timed) with a TBRewardReceivedEvent, as the player receives it only now.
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
