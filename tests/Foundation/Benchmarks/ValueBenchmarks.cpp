/*
 * Measures looking up keys and copying a tree. The lookups run over the same keys in a Dictionary
 * and in an std::unordered_map. For the copies, MakeTree builds a Value and ToVariants turns it
 * into a VariantTree with the same content, so both sides copy equal data. Building happens before
 * the timed loops.
 */
#include "Foundation/Value.h"

#include <benchmark/benchmark.h>

#include <map>
#include <string>
#include <unordered_map>
#include <variant>
#include <vector>

// Each pair of benchmarks does the same work twice: with a Value, and with types of the standard library.

namespace {

// Mixes lengths and shared beginnings: configurationEntry0, level1, level2, level3,
// configurationEntry4 and so on. The index makes each key unique.
std::vector<std::string> Keys(int64_t count) {
    std::vector<std::string> keys;
    for (int64_t index = 0; index < count; ++index)
        keys.push_back((index % 4 == 0 ? "configurationEntry" : "level") + std::to_string(index));
    return keys;
}

void LookUpInDictionary(benchmark::State &state) {
    std::vector<std::string> keys = Keys(state.range(0));
    Dictionary dictionary;
    // The value is the length of the key, 6 for "level1". All keys that are looked up later are
    // present, so misses aren't measured.
    for (const std::string &key : keys)
        dictionary.Set(key, int64_t(key.size()));
    for (auto _ : state)
        for (const std::string &key : keys)
            benchmark::DoNotOptimize(dictionary.Find(key));
    // One iteration looks up all keys. Counting them as items gives a rate per lookup, which can
    // be compared between the sizes.
    state.SetItemsProcessed(state.iterations() * int64_t(keys.size()));
}

void LookUpInUnorderedMap(benchmark::State &state) {
    std::vector<std::string> keys = Keys(state.range(0));
    std::unordered_map<std::string, int64_t> map;
    for (const std::string &key : keys)
        map[key] = int64_t(key.size());
    for (auto _ : state)
        for (const std::string &key : keys)
            benchmark::DoNotOptimize(map.find(key));
    state.SetItemsProcessed(state.iterations() * int64_t(keys.size()));
}

// Declared ahead because the list and the map below are made of trees, while the tree holds a list
// or a map.
struct VariantTree;
using VariantList = std::vector<VariantTree>;
using VariantMap = std::unordered_map<std::string, VariantTree>;
// Lists and maps sit behind pointers, as a tree can't contain itself by value. The unique_ptr
// makes the tree movable but not copyable, so copying goes through Clone.
struct VariantTree {
    std::variant<std::nullptr_t, bool, int64_t, double, std::string, std::unique_ptr<VariantList>,
                 std::unique_ptr<VariantMap>>
        value;

    VariantTree Clone() const;
};

// Copies in depth: for lists and maps it calls itself on the items, while plain values and strings
// are copied as they are.
VariantTree VariantTree::Clone() const {
    return std::visit(
        []<typename T>(const T &held) -> VariantTree {
            if constexpr (std::is_same_v<T, std::unique_ptr<VariantList>>) {
                auto list = std::make_unique<VariantList>();
                // Sets the room aside once, so that growing the vector doesn't add to the measured
                // time.
                list->reserve(held->size());
                for (const VariantTree &item : *held)
                    list->push_back(item.Clone());
                return {std::move(list)};
            } else if constexpr (std::is_same_v<T, std::unique_ptr<VariantMap>>) {
                // The argument is the number of buckets. With as many buckets as entries the map
                // needn't rehash while it is filled.
                auto map = std::make_unique<VariantMap>(held->size());
                for (const auto &[key, item] : *held)
                    map->emplace(key, item.Clone());
                return {std::move(map)};
            } else
                return {held};
        },
        value);
}

// 1,000 levels of ten nodes each: a dictionary with six leaves and a list of two numbers.
constexpr int LevelCount = 1000;

// Gives each level slightly different values. Level 31, for example, has 1 move, a difficulty of
// about 4.43, no bonus and the size 9 by 4.
Value MakeTree() {
    List levels;
    for (int index = 0; index < LevelCount; ++index)
        levels.Add(Dictionary{{"name", "level" + std::to_string(index)},
                              {"description", "The pond behind the old mill " + std::to_string(index)},
                              {"moves", int64_t(index % 30)},
                              {"difficulty", index / 7.0},
                              {"isBonus", index % 10 == 0},
                              {"board", "pond"},
                              {"size", List{int64_t(9), int64_t(index % 9)}}});
    return levels;
}

// Rebuilds the value kind by kind, going down into lists and dictionaries.
VariantTree ToVariants(const Value &value) {
    switch (value.Kind()) {
    case ValueKind::Bool:
        return {value.Get<bool>()};
    case ValueKind::Int64:
        return {value.Get<int64_t>()};
    case ValueKind::Double:
        return {value.Get<double>()};
    case ValueKind::Text:
        return {std::string(value.AsText())};
    case ValueKind::List: {
        auto list = std::make_unique<VariantList>();
        for (const Value &item : value.AsList())
            list->push_back(ToVariants(item));
        return {std::move(list)};
    }
    case ValueKind::Dictionary: {
        auto map = std::make_unique<VariantMap>();
        for (auto [key, item] : value.AsDictionary())
            map->emplace(key, ToVariants(item));
        return {std::move(map)};
    }
    // Kinds without a case above become null.
    default:
        return {nullptr};
    }
}

void CopyValueTree(benchmark::State &state) {
    Value tree = MakeTree();
    // The copy is a temporary that is destroyed within the iteration, so the time includes giving
    // it up again. The same goes for the variant tree below.
    for (auto _ : state)
        benchmark::DoNotOptimize(tree.Clone());
}

void CopyVariantTree(benchmark::State &state) {
    VariantTree tree = ToVariants(MakeTree());
    for (auto _ : state)
        benchmark::DoNotOptimize(tree.Clone());
}

// The sizes reach from a handful of keys to 2000, because small and large dictionaries may compare
// differently.
BENCHMARK(LookUpInDictionary)->Arg(6)->Arg(40)->Arg(2000);
BENCHMARK(LookUpInUnorderedMap)->Arg(6)->Arg(40)->Arg(2000);
BENCHMARK(CopyValueTree);
BENCHMARK(CopyVariantTree);

}
