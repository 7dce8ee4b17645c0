#pragma once

#include <concepts>
#include <cstdint>
#include <functional>
#include <span>
#include <vector>

namespace LevelEditor {

// A number for each member of an enumeration. A number below 0 isn't set, and most sums over several records skip it.
//
//     class BoxStats : public AggregatableStats {
//     public:
//         enum class StatType { Weight, Price, Count };
//         BoxStats() : AggregatableStats(int32_t(StatType::Count)) {}
//     };
//     AggregatableStats::AverageStat(std::span<const BoxStats>(boxes), BoxStats::StatType::Price);
class AggregatableStats {
public:
    enum class AggregateType : int32_t { Total, Average, Median, StdDev, NumCount };

    // Chooses the records to include. Without a predicate, all are included.
    template <typename Record>
    using Predicate = std::function<bool(const Record &)>;

    explicit AggregatableStats(int32_t typeCount, float defaultVal = -1) : stats(size_t(typeCount), defaultVal) {}

    void Reset(float defaultVal = -1) { stats.assign(stats.size(), defaultVal); }
    template <typename Stat>
    float GetStat(Stat stat) const {
        return stats.at(size_t(stat));
    }
    template <typename Stat>
    float SetStat(Stat stat, float value) {
        return stats.at(size_t(stat)) = value;
    }
    // Adds to a number, which starts from 0 if it isn't set.
    template <typename Stat>
    float AddStat(Stat stat, float value = 1) {
        return SetStat(stat, std::max(GetStat(stat), 0.0F) + value);
    }

    static int32_t Sum(std::span<const int32_t> values);
    static int32_t Sum(const std::vector<std::vector<int32_t>> &values);

    // Returns the total, average, median or standard deviation of one number over several records. For NumCount, use
    // TotalCountStat instead.
    template <std::derived_from<AggregatableStats> Record, typename Stat>
    static float AggregateStat(std::span<const Record> list, Stat stat, AggregateType aggregateType,
                               const Predicate<Record> &predicate = {}) {
        return Aggregate(Pick(list, stat, predicate, aggregateType == AggregateType::StdDev), aggregateType);
    }
    template <std::derived_from<AggregatableStats> Record, typename Stat>
    static float TotalStat(std::span<const Record> list, Stat stat, int32_t &numValidItems,
                           const Predicate<Record> &predicate = {}) {
        const std::vector<float> values = Pick(list, stat, predicate);
        numValidItems = static_cast<int32_t>(values.size());
        return Aggregate(values, AggregateType::Total);
    }
    template <std::derived_from<AggregatableStats> Record, typename Stat>
    static float AverageStat(std::span<const Record> list, Stat stat, const Predicate<Record> &predicate = {}) {
        return AggregateStat(list, stat, AggregateType::Average, predicate);
    }
    // If there are two numbers in the middle, returns the greater one.
    template <std::derived_from<AggregatableStats> Record, typename Stat>
    static float MedianStat(std::span<const Record> list, Stat stat, const Predicate<Record> &predicate = {}) {
        return AggregateStat(list, stat, AggregateType::Median, predicate);
    }
    template <std::derived_from<AggregatableStats> Record, typename Stat>
    static float MaxStat(std::span<const Record> list, Stat stat, const Predicate<Record> &predicate = {}) {
        const std::vector<float> values = Pick(list, stat, predicate);
        return values.empty() ? 0 : *std::max_element(values.begin(), values.end());
    }
    // The standard deviation of a sample. Unlike the functions above, it includes numbers that aren't set, with their
    // default value, normally -1.
    template <std::derived_from<AggregatableStats> Record, typename Stat>
    static float StdDevStat(std::span<const Record> list, Stat stat, const Predicate<Record> &predicate = {}) {
        return AggregateStat(list, stat, AggregateType::StdDev, predicate);
    }
    template <std::derived_from<AggregatableStats> Record, typename Stat>
    static int32_t TotalCountStat(std::span<const Record> list, Stat stat,
                                  const std::function<bool(float)> &valuePredicate = {}) {
        return static_cast<int32_t>(std::ranges::count_if(
            list, [&](const Record &record) { return !valuePredicate || valuePredicate(record.GetStat(stat)); }));
    }
    // Returns the records in which `stat` is set, sorted by its value.
    template <std::derived_from<AggregatableStats> Record, typename Stat>
    static std::vector<const Record *> GetOrderedList(std::span<const Record> list, Stat stat,
                                                      const Predicate<Record> &predicate = {},
                                                      bool descending = false) {
        std::vector<const Record *> ordered;
        for (const Record &record : list) {
            if (record.GetStat(stat) >= 0 && (!predicate || predicate(record)))
                ordered.push_back(&record);
        }
        std::ranges::stable_sort(ordered, [&](const Record *a, const Record *b) {
            return descending ? a->GetStat(stat) > b->GetStat(stat) : a->GetStat(stat) < b->GetStat(stat);
        });
        return ordered;
    }

private:
    template <typename Record, typename Stat>
    static std::vector<float> Pick(std::span<const Record> list, Stat stat, const Predicate<Record> &predicate,
                                   bool takesUnset = false) {
        std::vector<float> values;
        for (const Record &record : list) {
            const float value = record.GetStat(stat);
            if ((takesUnset || value >= 0) && (!predicate || predicate(record)))
                values.push_back(value);
        }
        return values;
    }
    static float Aggregate(std::vector<float> values, AggregateType aggregateType);

    std::vector<float> stats;
};

}
