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
    // The contexts in which boosters are used.
    static constexpr std::string_view PREGAME_BOOSTERS = "pregame";
    static constexpr std::string_view INGAME_BOOSTERS = "ingame";
    static constexpr std::string_view POSTGAME_BOOSTERS = "postgame";

    // The names of all boosters of this type, always in the same order.
    static const std::vector<std::string> &InGameBoosters();
    static const std::vector<std::string> &PreGameBoosters();
    // Tickets and tokens of live events.
    static const std::vector<std::string> &EventSpecificBoosters();
    // Always empty: tickets of sweepstakes count as EventSpecificBoosters.
    static const std::vector<std::string> &SweepsTicketBoosters();
    // The boosters that add moves.
    static const std::vector<std::string> &KeepPlayingBoosters();
    // The keys of rewards that last for a while, such as unlimited lives or a free booster.
    static const std::vector<std::string> &UnlimitedRewardBoosters();

    static bool IsInGameBooster(std::string_view name);
    static bool IsPreGameBooster(std::string_view name);
    static bool IsEventSpecificBooster(std::string_view name);
    static bool IsSweepsTicketBooster(std::string_view name);
    static bool IsKeepPlayingBooster(std::string_view name);
    static bool IsKeepPlayingBooster(const Norvex::RewardModel &reward);
    static bool IsUnlimitedRewardBooster(std::string_view name);
    // Returns INGAME_BOOSTERS for an in-game booster, and PREGAME_BOOSTERS for every other name.
    static std::string_view GetBoosterType(std::string_view name);

    // The sort order for a reward of this key, the lowest first.
    static int32_t SortingOrder(std::string_view name);
    // Compares two rewards by their sort order: below 0 if a comes first.
    static int32_t RewardComparer(const Norvex::RewardModel &a, const Norvex::RewardModel &b);
    // The moves that the booster adds to a level; 0 for boosters that do something else.
    static int32_t MovesOf(std::string_view name);
};

// What the player has of one kind of booster.
class IBooster : public ICurrency {
public:
    // timed means that the booster is free because of a running event.
    TrackableBooster CreateTrackableBooster(std::string context, int32_t amount, bool timed, bool isImmediate) {
        return {*this, std::move(context), amount, timed, isImmediate};
    }
    // Whether the player may use the booster without owning it, for the rest of the level.
    virtual bool IsUnlimitedModifierActive() const { return false; }
    // The quantity that is shown while the booster is unlimited.
    int32_t UnlimitedAmount() const { return Boosters::IsPreGameBooster(Key()) ? 3 : 1; }
    // Whether the player has the booster only while a timebox runs.
    virtual bool IsTimedOnly() const { return false; }
    // False for every booster: levels say which ones they offer.
    virtual bool IsLocked() const { return false; }
};

namespace Wallet {

// The player's boosters by name.
class Boosters {
public:
    Boosters();
    // Null if no booster has this name.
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
