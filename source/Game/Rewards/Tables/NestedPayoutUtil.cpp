/*
 * Follows a reward through nested tables until plain rewards are left. Each call of Generate
 * creates one PayoutExpansion, which recurses: EvaluateTable draws from a table or walks it,
 * ProcessReward looks up each entry and returns to EvaluateTable if that is a table too, and
 * Collect takes the results. The keys paid so far and the tables marked to draw once are shared by
 * all levels, so the order of expansion affects the result. ExpandRewards runs a separate
 * expansion for each reward and merges at the end.
 */
#include "Game/Rewards/Tables/NestedPayoutUtil.h"

#include "Engine/Rewards/RewardPath.h"
#include "Engine/Rewards/RewardService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Foundation/ProcessState.h"
#include "Game/Rewards/Strategies/IdleRewards.h"
#include "Game/Rewards/Tables/PayoutTables.h"

namespace Tarrowby {

using namespace Norvex;

namespace {

constinit ProcessWide<NestedPayoutUtil::Keys> rewardBlacklist;

class PayoutExpansion {
public:
    explicit PayoutExpansion(const NestedPayoutUtil::Options &options) : options(options) {}

    void GenerateFromTable(IRewardStrategy &strategy, int32_t count) {
        if (!EvaluateTable(&strategy, count))
            CollectGenerated(strategy.Key(), count);
    }

    RewardModels payouts;

private:
    // Expands the strategy if it is a table, otherwise returns false.
    bool EvaluateTable(const IRewardStrategy *strategy, int32_t count) {
        const auto *weighted = dynamic_cast<const DefaultPayoutTable *>(strategy);
        const auto *list = dynamic_cast<const ListPayoutTable *>(strategy);
        if (!weighted && !list)
            return false;
        // A table whose step tests false pays nothing. It still counts as expanded, so the callers
        // don't go on to generate it as a plain reward.
        if (const RewardPathStep step{openTables, strategy->Key()})
            weighted ? EvaluateWeightedTable(*weighted, count) : EvaluateListTable(*list, count);
        return true;
    }

    void EvaluateWeightedTable(const DefaultPayoutTable &table, int32_t count) {
        auto candidates = FilterValidPayouts(table);
        // The count becomes the quantity of a single draw, in place of the entry's own quantity.
        // With a count of 5, an entry with a quantity of 2 is processed with 5, not 10.
        if (count > 0 && applyQuantityToItemSet.contains(table.Key())) {
            if (const RewardModel *drawn = table.GetNextPayout(candidates);
                drawn && NestedPayoutUtil::IsRewardValid(*drawn))
                ProcessReward(drawn->Key, count);
            return;
        }
        for (int32_t i = 0; i < count; ++i) {
            const RewardModel *drawn = table.GetNextPayout(candidates);
            if (!drawn)
                continue;
            // The key must be marked before ProcessReward, which may expand that same key as a
            // table and then looks for the mark. Marks stay until the whole expansion ends.
            if (table.applyQuantityToItem && NestedPayoutUtil::IsRewardValid(*drawn))
                applyQuantityToItemSet.insert(drawn->Key);
            ProcessReward(drawn->Key, drawn->Quantity);
        }
    }

    // Expands the entries of the list up to the first one that is not valid.
    void EvaluateListTable(const ListPayoutTable &table, int32_t count) {
        for (const RewardModel *entry : FilterValidPayouts(table)) {
            if (!NestedPayoutUtil::IsRewardValid(*entry))
                return;
            if (table.applyQuantityToItem)
                applyQuantityToItemSet.insert(entry->Key);
            // A count of 3 and an entry quantity of 2 pass on 6. A nested weighted table then
            // makes 6 draws, or a single draw with a quantity of 6 if its key is marked.
            ProcessReward(entry->Key, count * entry->Quantity);
        }
    }

    // Returns the entries that the table may pay: without keys that were already paid, for instance. Called once per
    // table, so several draws may still pay the same key.
    template <typename Table>
    typename Table::Candidates FilterValidPayouts(const Table &table) const {
        auto candidates = table.AllCandidates();
        std::erase_if(candidates, [&](const RewardModel *entry) {
            // allUniquePayouts holds the keys of collected rewards, not of the tables passed
            // through. A nested table that was expanded before therefore stays a candidate, and
            // its own entries are filtered when its turn comes.
            return (!table.allowDuplicates && allUniquePayouts.contains(entry->Key)) ||
                   rewardBlacklist.Get().contains(entry->Key) || options.rewardBlacklist.contains(entry->Key);
        });
        return candidates;
    }

    void ProcessReward(const std::string &key, int32_t quantity) {
        // If no strategy is found, the casts here and in EvaluateTable give null and the key goes
        // to CollectGenerated, so the service's Generate decides whether anything is paid.
        IRewardStrategy *strategy = service->GetReward(key, options.doValidation, options.context);
        if (const auto *dynamic = dynamic_cast<const DynamicReward *>(strategy)) {
            for (const RewardModel &reward : dynamic->Generate(quantity).value_or(RewardModels()))
                Collect(reward);
        } else if (!EvaluateTable(strategy, quantity)) {
            CollectGenerated(key, quantity);
        }
    }

    void CollectGenerated(const std::string &key, int32_t quantity) {
        if (const auto reward = service->Generate(key, quantity, options.doValidation, options.context))
            Collect(*reward);
    }

    void Collect(const RewardModel &reward) {
        payouts.push_back(reward);
        allUniquePayouts.insert(reward.Key);
    }

    const NestedPayoutUtil::Options &options;
    const ServiceRef<IRewardService> service{};
    // Keys of the weighted tables that draw a single reward, and multiply it instead of drawing several times.
    NestedPayoutUtil::Keys applyQuantityToItemSet;
    NestedPayoutUtil::Keys allUniquePayouts;
    std::vector<std::string> openTables;
};

}

NestedPayoutUtil::Keys &NestedPayoutUtil::RewardBlacklist() { return rewardBlacklist.Get(); }

PayoutTableRewardModel NestedPayoutUtil::Generate(IRewardStrategy &strategy, int32_t count) {
    return Generate(strategy, count, {});
}

PayoutTableRewardModel NestedPayoutUtil::Generate(IRewardStrategy &strategy, int32_t count, const Options &options) {
    const RewardService::SeedScope seeded(options.seed);
    PayoutExpansion expansion(options);
    expansion.GenerateFromTable(strategy, count);
    PayoutTableRewardModel result(strategy.Key(), count);
    result.Payouts = options.doMerge ? MergeSameKey(expansion.payouts) : std::move(expansion.payouts);
    return result;
}

RewardModels NestedPayoutUtil::ExpandRewards(const RewardModels &rewards, int32_t seed, bool doValidation,
                                             const std::string &context) {
    // Merging waits until the end, because the loop first has to compare each payout with the
    // reward that it came from and hand over the data.
    const Options options{.seed = seed, .doMerge = false, .doValidation = doValidation, .context = context};
    RewardModels payouts;
    for (const RewardModel &reward : rewards) {
        IRewardStrategy *strategy = ServiceRef<IRewardService>()->GetReward(reward.Key);
        if (!strategy)
            continue;
        for (RewardModel &payout : Generate(*strategy, reward.Quantity, options).Payouts) {
            // A reward that isn't a table is its own payout. It keeps its data, which says, for instance, which avatar
            // is meant.
            if (payout.Key == reward.Key && !payout.Data)
                payout.Data = reward.Data;
            payouts.push_back(std::move(payout));
        }
    }
    return MergeSameKey(payouts);
}

RewardModels NestedPayoutUtil::MergeSameKey(const RewardModels &rewards) {
    // A single reward comes back as it is, even with an empty key, which is otherwise logged and
    // left out.
    if (rewards.size() < 2)
        return rewards;
    RewardModels merged;
    for (const RewardModel &reward : rewards) {
        if (reward.Key.empty()) {
            Services::GetLogger<NestedPayoutUtil>().Error("MergeSameKey: reward key is null or empty for reward {0}",
                                                          reward.ToString());
        } else if (const auto same = std::ranges::find(merged, reward.Key, &RewardModel::Key); same != merged.end()) {
            // Only the quantity is added, and the other fields stay those of the first reward with
            // the key. Coins 5, gems 1, coins 3 become coins 8, gems 1.
            same->Quantity += reward.Quantity;
        } else {
            merged.push_back(*reward.Clone());
        }
    }
    return merged;
}

}
