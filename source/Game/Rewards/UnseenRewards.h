#pragma once

#include "Engine/Rewards/IRewardFlowManager.h"

namespace Tarrowby {

// What the player was granted and no screen has shown yet, as a list in his state. There it is written together with
// the goods, and outlasts a restart. Only the sources that `lists/shownRewardSources` name are noted.
struct UnseenRewards {
    using RewardList = Norvex::IRewardFlowManager::RewardList;
    static constexpr std::string_view STATE_KEY = "unseenRewards";

    static bool IsNoted(const Norvex::RewardFlowData &reward);
    // Whoever pays saves it with the rest.
    static void Note(const Norvex::RewardFlowData &reward);
    // They have been shown, and never come again, even if the game is killed now.
    static void Forget(const RewardList &shown);
    // What is known by now keeps its entry. What can't be read, or comes from a source that is no longer named, is
    // dropped.
    static RewardList Read(RewardList known);
};

}
