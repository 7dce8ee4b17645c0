#pragma once

#include "Game/Player/Currency.h"

#include <map>
#include <memory>
#include <span>

// What helps a player in a level: before it begins, on the board, or once the moves are over.
namespace Tarrowby {

class IBooster;

// The boosters that there are, by name.
struct Boosters {
    // What a booster is used for: the context of its use.
    static constexpr std::string_view PREGAME_BOOSTERS = "pregame";
    static constexpr std::string_view INGAME_BOOSTERS = "ingame";
    static constexpr std::string_view POSTGAME_BOOSTERS = "postgame";

    // Tickets and tokens of live events.
    static bool IsEventSpecificBooster(std::string_view name);

    // In a fixed order.
    static const std::vector<std::string> &InGameBoosters();
    static const std::vector<std::string> &PreGameBoosters();
    static bool IsInGameBooster(std::string_view name);
    static bool IsPreGameBooster(std::string_view name);
    // The keys of rewards that make something free for a while.
    static bool IsUnlimitedRewardBooster(std::string_view name);
    // Where a reward of this key stands among others, the lowest first.
    static int32_t SortingOrder(std::string_view name);
    // The moves that one adds to a level; 0 for those that do something else.
    static int32_t MovesOf(std::string_view name);
};

struct WendalInGameBoosters {
    static constexpr std::string_view SPOON = "SpoonBooster";
    static constexpr std::string_view OVENMITT = "OvenMittBooster";
    static constexpr std::string_view ROLLINGPIN = "RollingPinBooster";
    static constexpr std::string_view PASTRYBAG = "PastryBagBooster";
};

// One use of a booster. Making it does nothing yet.
class TrackableBooster {
public:
    TrackableBooster(IBooster &booster, std::string context, int32_t amount, bool timed, bool isImmediate)
        : booster(&booster), context(std::move(context)), amount(amount), isImmediate(timed || isImmediate) {}

    IBooster &Booster() const { return *booster; }
    const std::string &Context() const { return context; }
    // Takes the amount from what the player owns, if that is wanted, and tells of it with a PowerUpEvent. What is used
    // immediately was got for this one use, and is no loss from the stock to tell of.
    void Use(bool consume, bool immediate) const;

private:
    IBooster *booster;
    std::string context;
    int32_t amount;
    bool isImmediate;
};

// What the player has of one kind of booster.
class IBooster : public ICurrency {
public:
    // A timed one is free because of an event that runs.
    TrackableBooster CreateTrackableBooster(std::string context, int32_t amount, bool timed, bool isImmediate) {
        return {*this, std::move(context), amount, timed, isImmediate};
    }
    // Whether the player may use it without owning it, for the rest of the level.
    virtual bool IsUnlimitedModifierActive() const { return false; }
    // Levels say which boosters they offer; none is locked for the player.
    virtual bool IsLocked() const { return false; }
};

namespace Wallet {

// The player's boosters by name.
class Boosters {
public:
    Boosters();
    // None for a name that is no booster's.
    IBooster *operator[](std::string_view name) const;
    bool IsValidBooster(std::string_view name) const { return (*this)[name] != nullptr; }

    auto begin() const { return boosters.begin(); }
    auto end() const { return boosters.end(); }

private:
    std::map<std::string, std::unique_ptr<IBooster>, std::less<>> boosters;
};

}

}
