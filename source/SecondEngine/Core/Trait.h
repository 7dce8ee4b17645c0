#pragma once

#include "Foundation/Asset.h"
#include "Foundation/FieldKinds.h"

#include <array>
#include <bit>
#include <cstdint>
#include <span>
#include <vector>

namespace PuzzleGame {

// A property that blocks and cells can have: a colour, hit points, whether they can be moved. A trait can also name a
// message from a block to its view (see Block::RaiseParameter).
class Trait final : public DataAsset {
public:
    // The number of different traits that all blocks and cells together can store.
    static constexpr int32_t Capacity = 128;

    ~Trait() override;

    // The value for blocks that don't store the trait.
    int32_t DefaultValue() const { return defaultValue; }
    void SetDefaultValue(int32_t value) { defaultValue = value; }

    static void Describe(TypeDescription<Trait> type);

private:
    friend class TraitSet;

    // Returns the trait's number. The first call gives it one.
    int32_t RequireNumber() const;

    int32_t defaultValue = 0;
    mutable int32_t number = -1;
};

struct TraitValue {
    Ref<Trait> trait;
    int32_t value = 0;

    bool operator==(const TraitValue &) const = default;

    static void Describe(TypeDescription<TraitValue> type);
};

// Values of traits, in files { "prototypes/Traits#color": 3 }. A trait that isn't stored has its default value. A null
// trait reads as 0 and is never written, so a rule may leave traits unset that its board doesn't need.
class TraitSet {
public:
    int32_t GetValue(const Ref<Trait> &trait) const {
        const Trait *key = trait.Get();
        return !key ? 0 : Has(key->number) ? values[size_t(key->number)] : key->defaultValue;
    }
    bool GetBool(const Ref<Trait> &trait) const { return GetValue(trait) != 0; }
    bool Stores(const Ref<Trait> &trait) const { return trait && Has(trait.Get()->number); }
    // False where the value is the trait's default, whether or not it is stored.
    bool TryGetNonDefaultValue(const Ref<Trait> &trait, int32_t &value) const;

    void SetValue(const Ref<Trait> &trait, int32_t value);
    // Returns the new value.
    int32_t IncrementValue(const Ref<Trait> &trait, int32_t delta);
    // Store all these values, also in place of those that the set already has.
    void SetTraits(const TraitSet &other);
    void SetTraits(std::span<const TraitValue> others);

    // Grows with every value that is written to any set.
    static uint32_t Changes() { return changes; }

    // A map's interface, for loops and for storing the set in files.
    using key_type = Ref<Trait>;
    using mapped_type = int32_t;
    struct Entry {
        Ref<Trait> first;
        int32_t &second;
        const Entry *operator->() const { return this; }
    };
    class Iterator {
    public:
        Iterator(const TraitSet &set, int32_t number) : set(&set), number(number) {}
        Entry operator*() const;
        Entry operator->() const { return **this; }
        Iterator &operator++() {
            number = set->NextStored(number + 1);
            return *this;
        }
        bool operator==(const Iterator &other) const { return number == other.number; }

    private:
        const TraitSet *set;
        int32_t number;
    };
    Iterator begin() const { return {*this, NextStored(0)}; }
    Iterator end() const { return {*this, Trait::Capacity}; }
    Iterator find(const Ref<Trait> &trait) const { return Stores(trait) ? Iterator(*this, trait->number) : end(); }
    int32_t &operator[](const Ref<Trait> &trait);
    size_t size() const { return size_t(std::popcount(stored[0]) + std::popcount(stored[1])); }
    void clear() { stored = {}; }

private:
    bool Has(int32_t number) const { return number >= 0 && (stored[size_t(number) / 64] >> (number % 64) & 1); }
    int32_t NextStored(int32_t number) const;

    static inline constinit uint32_t changes = 0;

    std::array<uint64_t, Trait::Capacity / 64> stored{};
    // The value of each stored trait, by the trait's number. All other elements are uninitialised.
    std::array<int32_t, Trait::Capacity> values;
};

// The values that the traits of a block or cell must have.
struct TraitFilter {
    std::vector<TraitValue> pairs;

    // Traits that the block doesn't store count with their default values.
    bool DidPass(const class Block &block) const;
    // Traits that the set doesn't store always pass.
    bool DidPass(const TraitSet &traits) const;

    bool operator==(const TraitFilter &) const = default;

    static void Describe(TypeDescription<TraitFilter> type);
};

}
