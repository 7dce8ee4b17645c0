#pragma once

#include "Game/Configuration/Constants/BoosterNames.h"
#include "Game/Player/Currency.h"
#include "Game/Player/Wallet/TrackableBooster.h"

#include <map>
#include <memory>
#include <span>

namespace Norvex {
struct RewardModel;
}

// What helps a player in a level: before it begins, on the board, or once the moves are over.
namespace Tarrowby {

// The boosters that there are, by name.
struct Boosters {
    // What a booster is used for: the context of its use.
    static constexpr std::string_view PREGAME_BOOSTERS = "pregame";
    static constexpr std::string_view INGAME_BOOSTERS = "ingame";
    static constexpr std::string_view POSTGAME_BOOSTERS = "postgame";

    // In a fixed order.
    static const std::vector<std::string> &InGameBoosters();
    static const std::vector<std::string> &PreGameBoosters();
    // Tickets and tokens of live events.
    static const std::vector<std::string> &EventSpecificBoosters();
    // There are none: the tickets of sweepstakes count among those of events.
    static const std::vector<std::string> &SweepsTicketBoosters();
    // Those that add moves.
    static const std::vector<std::string> &KeepPlayingBoosters();
    // The keys of rewards that make something free for a while.
    static const std::vector<std::string> &UnlimitedRewardBoosters();

    static bool IsInGameBooster(std::string_view name);
    static bool IsPreGameBooster(std::string_view name);
    static bool IsEventSpecificBooster(std::string_view name);
    static bool IsSweepsTicketBooster(std::string_view name);
    static bool IsKeepPlayingBooster(std::string_view name);
    static bool IsKeepPlayingBooster(const Norvex::RewardModel &reward);
    static bool IsUnlimitedRewardBooster(std::string_view name);
    // INGAME_BOOSTERS, or for anything else PREGAME_BOOSTERS.
    static std::string_view GetBoosterType(std::string_view name);

    // Where a reward of this key stands among others, the lowest first.
    static int32_t SortingOrder(std::string_view name);
    // Below 0 when the first one stands before the second.
    static int32_t RewardComparer(const Norvex::RewardModel &a, const Norvex::RewardModel &b);
    // The moves that one adds to a level; 0 for those that do something else.
    static int32_t MovesOf(std::string_view name);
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
    // The player has it only while a timebox runs.
    virtual bool IsTimedOnly() const { return false; }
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
