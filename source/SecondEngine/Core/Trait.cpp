/*
 * Gives each trait a small number when a set first needs to write its value, and uses that number
 * as the index of the value and of its bit in a set. Deleting a trait frees its number, and loops
 * over a set skip numbers that have no trait. Filters compare wanted values with those of a block
 * or a set.
 */
#include "SecondEngine/Core/Trait.h"

#include "Foundation/Describe.h"
#include "SecondEngine/Core/Block.h"

#include <algorithm>

namespace PuzzleGame {

void Trait::Describe(TypeDescription<Trait> type) { type.Base<DataAsset>().Fields<&Trait::defaultValue>(); }
DESCRIBED_TYPE(Trait, "PuzzleGame.Trait")

void TraitValue::Describe(TypeDescription<TraitValue> type) { type.Fields<&TraitValue::trait, &TraitValue::value>(); }

void TraitFilter::Describe(TypeDescription<TraitFilter> type) { type.Fields<&TraitFilter::pairs>(); }

// The trait of each number. The number of a deleted trait is used again as late as possible, when no block stores a
// value of that trait any more.
static constinit std::array<const Trait *, Trait::Capacity> traitsByNumber{};
static constinit int32_t lastTraitNumber = -1;

int32_t Trait::RequireNumber() const {
    // The search begins after the number given out last and wraps around. If that was 5 and its
    // trait is gone, 6 is tried first and 5 last. A trait that already has a number skips the
    // loop.
    for (int32_t tries = 0; number < 0 && tries < Capacity; ++tries) {
        lastTraitNumber = (lastTraitNumber + 1) % Capacity;
        if (!traitsByNumber[size_t(lastTraitNumber)]) {
            number = lastTraitNumber;
            traitsByNumber[size_t(number)] = this;
        }
    }
    if (number < 0)
        throw InvalidOperationError("Blocks can store " + ToText(Capacity) + " traits, so there is none for " + Name());
    return number;
}

Trait::~Trait() {
    if (number >= 0)
        traitsByNumber[size_t(number)] = nullptr;
}

int32_t TraitSet::NextStored(int32_t number) const {
    // A bit can outlive its trait, so the table is checked too. The result is Capacity if nothing
    // is left.
    while (number < Trait::Capacity && (!Has(number) || !traitsByNumber[size_t(number)]))
        ++number;
    return number;
}

TraitSet::Entry TraitSet::Iterator::operator*() const {
    return {const_cast<Trait *>(traitsByNumber[size_t(number)]), const_cast<TraitSet *>(set)->values[size_t(number)]};
}

int32_t &TraitSet::operator[](const Ref<Trait> &trait) {
    // Counted even if the caller only reads, since it could write through the returned reference.
    ++changes;
    const int32_t number = trait->RequireNumber();
    if (!Has(number)) {
        stored[size_t(number) / 64] |= uint64_t(1) << (number % 64);
        // A new entry starts at the default, so incrementing a trait that isn't stored yet by 2,
        // with a default of 3, gives 5.
        values[size_t(number)] = trait->defaultValue;
    }
    return values[size_t(number)];
}

bool TraitSet::TryGetNonDefaultValue(const Ref<Trait> &trait, int32_t &value) const {
    value = GetValue(trait);
    // `value` is set even when this returns false.
    return trait && value != trait->defaultValue;
}

void TraitSet::SetValue(const Ref<Trait> &trait, int32_t value) {
    if (trait)
        (*this)[trait] = value;
}

int32_t TraitSet::IncrementValue(const Ref<Trait> &trait, int32_t delta) { return trait ? (*this)[trait] += delta : 0; }

void TraitSet::SetTraits(const TraitSet &other) {
    ++changes;
    for (size_t part = 0; part < stored.size(); ++part) {
        stored[part] |= other.stored[part];
        // Each round clears the lowest set bit. If the rest is binary 1100 in part 1, the numbers
        // are 66 and then 67. Values that only this set stores stay as they are.
        for (uint64_t rest = other.stored[part]; rest; rest &= rest - 1) {
            const size_t number = part * 64 + size_t(std::countr_zero(rest));
            values[number] = other.values[number];
        }
    }
}

void TraitSet::SetTraits(std::span<const TraitValue> others) {
    for (const TraitValue &other : others)
        SetValue(other.trait, other.value);
}

bool TraitFilter::DidPass(const Block &block) const {
    // A filter without pairs passes every block.
    return std::ranges::all_of(pairs,
                               [&](const TraitValue &pair) { return block.TraitEquals(pair.trait, pair.value); });
}

bool TraitFilter::DidPass(const TraitSet &traits) const {
    return std::ranges::all_of(pairs, [&](const TraitValue &pair) {
        // A trait that the set doesn't store can't fail the filter; only a stored value that
        // differs does.
        return !traits.Stores(pair.trait) || traits.GetValue(pair.trait) == pair.value;
    });
}

}
