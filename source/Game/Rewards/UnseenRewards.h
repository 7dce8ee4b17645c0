#pragma once

#include "Engine/Rewards/IRewardFlowManager.h"

namespace Tarrowby {

// Rewards that the player has got but not been told of, as a list in his state. They are saved together with the goods,
// and outlast a restart.
struct UnseenRewards {
    using RewardList = Norvex::IRewardFlowManager::RewardList;
    static constexpr std::string_view STATE_KEY = "unseenRewards";

    // Whether the reward belongs in the list, because a popup could show it.
    static bool IsNoted(const Norvex::RewardFlowData &reward);
    // Whether a popup still has to show the reward, because an earlier run ended too soon, or because its source no
    // longer shows it.
    static bool IsOwed(const Norvex::RewardFlowData &reward);
    static void SetOwed(Norvex::RewardFlowData &reward);
    // Whether the reward goes on waiting for its popup while levels are played. This is so if IsOwed is true, or if
    // `lists/shownRewardSources` names the reward's source.
    static bool IsLasting(const Norvex::RewardFlowData &reward);
    // The amount that the counters on the map and in levels leave out, because a popup on the way to the map will show
    // it. It is counted once it has been shown, or when the next level begins. Rewards for which IsOwed is true are
    // never left out.
    static int32_t SecretAmount(std::string_view key);

    // Adds the reward to the list without saving it. Whoever grants the reward saves both together.
    static void Note(const Norvex::RewardFlowData &reward);
    // Removes rewards that the player knows of.
    static void Forget(const RewardList &known);
    // Removes rewards that the player has just been shown. Timed ones get back the time that ran out before that.
    // Returns whether any were removed.
    static bool HandOver(const RewardList &shown);
    // Reads the stored rewards. If `known` has one of them, its entry is moved from there to the result. All others get
    // a new entry, for which IsOwed is true. Stored rewards that can't be read are dropped.
    static RewardList Read(RewardList &known);

    // Adds `by` seconds to the start of each timed reward with this key that begins at `from` or later.
    static void MoveTime(std::string_view key, int64_t from, int64_t by);
};

}
