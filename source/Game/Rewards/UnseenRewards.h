#pragma once

#include "Engine/Rewards/IRewardFlowManager.h"

namespace Tarrowby {

// What the player was granted and has not been told of yet, as a list in his state. There it is written together with
// the goods, and outlasts a restart.
struct UnseenRewards {
    using RewardList = Norvex::IRewardFlowManager::RewardList;
    static constexpr std::string_view STATE_KEY = "unseenRewards";

    // Whether a popup could show it.
    static bool IsNoted(const Norvex::RewardFlowData &reward);
    // It is from an earlier run, which ended before the player was told, or its source no longer tells him.
    static bool IsOwed(const Norvex::RewardFlowData &reward);
    static void SetOwed(Norvex::RewardFlowData &reward);
    // Whether it waits for a popup until there is one, also through levels: what an earlier run has left, and what
    // comes from a source that `lists/shownRewardSources` name.
    static bool IsLasting(const Norvex::RewardFlowData &reward);
    // So much of a reward waits for a popup on the player's way to the map, such as what is in a chest. The counters
    // of map and level leave it out until then, or until the next level begins. What an earlier run has left is
    // counted from the start.
    static int32_t SecretAmount(std::string_view key);

    // Whoever pays saves it with the rest.
    static void Note(const Norvex::RewardFlowData &reward);
    // The player knows of them.
    static void Forget(const RewardList &known);
    // He has just been told. What lasts for a time begins only now: he gets back what has passed of it.
    // Whether there were any.
    static bool HandOver(const RewardList &shown);
    // What is known by now keeps its entry, which is taken over; the rest is owed. What can't be read is dropped.
    static RewardList Read(RewardList &known);

    // What runs from then on does so later, or earlier.
    static void MoveTime(std::string_view key, int64_t from, int64_t by);
};

}
