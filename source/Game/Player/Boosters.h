#pragma once

#include "Game/Player/Currency.h"
#include "Game/Player/Wallet/TrackableBooster.h"

#include <map>
#include <memory>
#include <span>

// What helps a player in a level: before it begins, on the board, or once the moves are over.
namespace Tarrowby {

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

// The ids of timeboxes that make something free. Those of the boosters stand in their table.
struct UnlimitedRewardsType {
    static constexpr std::string_view DAILY_DOUBLE = "DailyDouble";
    static constexpr std::string_view UNLIMITED_LIVES = "UnlimitedLives";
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
    // What its quantity reads as meanwhile.
    int32_t UnlimitedAmount() const { return Boosters::IsPreGameBooster(Key()) ? 3 : 1; }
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
    size_t Count() const { return boosters.size(); }
    std::vector<IBooster *> All() const;

    auto begin() const { return boosters.begin(); }
    auto end() const { return boosters.end(); }

private:
    std::map<std::string, std::unique_ptr<IBooster>, std::less<>> boosters;
};

}

}
