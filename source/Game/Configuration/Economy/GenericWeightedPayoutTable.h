#pragma once

#include "Engine/Rewards/WeightedRewardModel.h"
#include "Foundation/Random.h"

#include <concepts>

namespace Tarrowby {

// The part of a GenericWeightedPayoutTable that doesn't depend on the type of its entries: it draws their indices.
class WeightedDraws {
public:
    int32_t PayoutCount() const { return int32_t(entries.size()); }
    // The sum of the weights of all entries that can be drawn now.
    int32_t CurrentTotalWeight() const;
    void RestoreNonRepeatablePayouts();

protected:
    void Clear() { entries.clear(); }
    void Add(const Norvex::IWeight &entry);
    // Draws an entry. Returns its index, or -1 if none is left.
    int32_t DrawIndex(bool restorePayoutsOnComplete);
    int32_t DrawCount(int32_t minAmount, int32_t maxAmount);

private:
    struct Entry {
        int32_t weight;
        bool isRepeatable;
        bool isSpent = false;
    };

    RandomGenerator &Seeded(std::optional<RandomGenerator> &generator);
    int32_t GenerateRandomSeed();

    std::vector<Entry> entries;
    int32_t seedInput = 1;
    std::optional<RandomGenerator> payoutRandom;
    std::optional<RandomGenerator> payoutCountRandom;
};

// A table of the configuration with entries of any kind, {"payouts": [...], "defaultPayout": ...}. An entry that is an
// IRepeatableReward and not repeatable stays out of later draws until the table is restored. The draws are seeded by
// the player and the time.
template <std::derived_from<Norvex::IWeight> T>
class GenericWeightedPayoutTable : public WeightedDraws, public Norvex::IFromObject {
public:
    struct PayoutWithPercentage {
        T Payout;
        double Chance;
    };

    // Entries without a weight are dropped.
    void FromObject(const Value &from) override {
        if (!from.IsDictionary())
            return;
        sourceData = from.AsDictionary();
        payouts.clear();
        Clear();
        std::vector<T> listed;
        Norvex::ConfigReader(from).ReadAnew("defaultPayout", defaultPayout).Read("payouts", listed);
        for (T &payout : listed) {
            if (payout.Weight() > 0)
                Add(payouts.emplace_back(std::move(payout)));
        }
    }
    Dictionary ToObject() const { return sourceData; }

    const std::vector<T> &Payouts() const { return payouts; }
    // Returns every entry, with its weight as a percentage of the total that can still be drawn. Spent entries are
    // listed, too, so the sum can exceed 100.
    std::vector<PayoutWithPercentage> PayoutsWithPercentages() const {
        const int32_t total = CurrentTotalWeight();
        std::vector<PayoutWithPercentage> odds;
        for (const T &payout : payouts)
            odds.push_back({payout, total > 0 ? payout.Weight() * 100.0 / total : 0});
        return odds;
    }

    // Draws an entry. If none is left, returns the default payout or null, with the index -1.
    const T *GetNextPayout(int32_t &payoutIndex, bool restorePayoutsOnComplete) {
        payoutIndex = DrawIndex(restorePayoutsOnComplete);
        if (payoutIndex >= 0)
            return &payouts[payoutIndex];
        return defaultPayout ? &*defaultPayout : nullptr;
    }
    const T *GetNextPayout(bool restorePayoutsOnComplete) {
        int32_t payoutIndex = 0;
        return GetNextPayout(payoutIndex, restorePayoutsOnComplete);
    }
    // The number of draws is random, from the minimum up to, but without, the maximum. Draws that yield nothing are
    // left out.
    std::vector<T> GetRandomAmountOfPayouts(int32_t minAmount, int32_t maxAmount, bool restorePayoutsOnComplete) {
        std::vector<T> drawn;
        for (int32_t left = DrawCount(minAmount, maxAmount); left > 0; --left) {
            if (const T *payout = GetNextPayout(false))
                drawn.push_back(*payout);
        }
        if (restorePayoutsOnComplete)
            RestoreNonRepeatablePayouts();
        return drawn;
    }

private:
    std::optional<T> defaultPayout;
    std::vector<T> payouts;
    Dictionary sourceData = nullptr;
};

}
