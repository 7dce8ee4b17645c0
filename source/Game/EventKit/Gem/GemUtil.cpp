/*
 * Answers questions about the rewards and scores of a user event, and builds and compares reward
 * definitions. The functions keep no state and only read the event that they are given. A missing
 * map of rewards or scores is treated like an empty one. The checks over all rewards go through
 * one helper that takes the rule to test.
 */
#include "Game/EventKit/Gem/GemUtil.h"

#include "Foundation/Lenient.h"

namespace Tarrowby {

using Kelvane::GemSdk::GemEventReward;
using Kelvane::GemSdk::GemUserEventReward;

std::optional<std::string> GemUserEventExtensions::GetClassName(const Kelvane::GemSdk::GemUserEvent &event) {
    // An event without a definition has no class name, so callers must be ready for nullopt.
    return event.Event ? Lenient<std::string>(event.Event->Data, ClassName) : std::nullopt;
}

static bool IsAvailable(const GemUserEventReward &reward) { return reward.AwardedAt && !reward.Claimed; }

// Also true if there are no rewards.
template <typename Rule>
static bool AllRewards(const GemUtil::GemUserEvent &event, Rule rule) {
    // The projection hands the rule just the reward, without its id.
    return !event.Rewards ||
           std::ranges::all_of(*event.Rewards, rule, &GemUtil::GemUserEvent::RewardMap::value_type::second);
}

bool GemUtil::AllRewardsAwarded(const GemUserEvent &event) {
    return AllRewards(event, [](const GemUserEventReward &reward) { return reward.AwardedAt.has_value(); });
}

bool GemUtil::AllRewardsClaimed(const GemUserEvent &event) {
    // A reward that is not yet awarded passes as well. With one reward claimed and one still to be
    // won the result is true; it turns false when the second is awarded, until that is claimed.
    return AllRewards(event, [](const GemUserEventReward &reward) { return !IsAvailable(reward); });
}

bool GemUtil::AreRewardsClaimed(const GemUserEvent &event, std::string_view rewardId) {
    const GemUserEventReward *reward = event.Rewards ? event.Rewards->Find(rewardId) : nullptr;
    // An unknown id gives false, and so does a reward that is marked as claimed but has no award
    // time.
    return reward && reward->AwardedAt && reward->Claimed;
}

std::vector<std::string> GemUtil::GetAvailableRewardIds(const GemUserEvent *event) {
    std::vector<std::string> ids;
    if (event && event->Rewards)
        for (const auto &[id, reward] : *event->Rewards)
            if (IsAvailable(reward))
                ids.push_back(id);
    return ids;
}

bool GemUtil::HasWon(const GemUserEvent &event) {
    const auto hasPoints = [](const auto &score) { return score.second > 0; };
    // Negating "no reward is awarded" means "at least one is". Since AllRewards is true without
    // rewards, an event that has none gives false here and depends on its scores alone. Claimed
    // rewards still count as won.
    return (event.Scores && std::ranges::any_of(*event.Scores, hasPoints)) ||
           !AllRewards(event, [](const GemUserEventReward &reward) { return !reward.AwardedAt; });
}

Dictionary GemUtil::BuildGemUserEventRewardEntry(const Norvex::RewardModels &rewards, std::string_view rewardType,
                                                 std::string_view targetType, std::string_view scoreType,
                                                 int32_t goal) {
    const Dictionary items;
    for (const Norvex::RewardModel &reward : rewards)
        items.Set(reward.Key, reward.Quantity);
    // With scoreType "points" and a goal of 50, atScores becomes {"points": 50}.
    return {{"data", Dictionary()},
            {"type", rewardType},
            {"items", items},
            {"target", targetType},
            {"atScores", Dictionary{{scoreType, goal}}}};
}

static bool HasSameItems(const GemEventReward &a, const GemEventReward &b) {
    // Missing items and an empty set both count as 0, so they are equal. The test for 0 below also
    // keeps the null Items from being dereferenced.
    const size_t count = a.Items ? a.Items->size() : 0;
    if (count != (b.Items ? b.Items->size() : 0))
        return false;
    return count == 0 || std::ranges::all_of(*a.Items, [&](const auto &item) {
               const int32_t *other = b.Items->Find(item.first);
               return other && *other == item.second;
           });
}

bool GemUtil::AreGemEventRewardsEqual(const RewardMap *a, const RewardMap *b) {
    // With equal sizes and unique keys, finding each entry of a in b is enough; b can't hold an
    // extra one. Two empty maps are equal.
    return a && b && a->size() == b->size() && std::ranges::all_of(*a, [&](const auto &entry) {
               const GemEventReward *other = b->Find(entry.first);
               return other && HasSameItems(entry.second, *other);
           });
}

}
