#pragma once

#include "Foundation/Random.h"
#include "Foundation/Types.h"

#include <cstddef>
#include <span>
#include <string>

namespace Norvex {

// Random numbers that can be repeated from a seed, for levels, payouts, opponents and shuffled words. Each randomizer
// has a state of its own, so features don't affect each other.
class Randomizer {
public:
    explicit Randomizer(int32_t seed = 0) { SetSeed(seed); }

    // A new seed from the clock.
    static int32_t RandomSeed();

    int32_t Seed() const { return seed; }
    // Restarts the sequence of random numbers for this seed.
    void SetSeed(int32_t newSeed) {
        seed = newSeed;
        generator.Seed(newSeed);
    }
    // A randomizer with the same state continues with the same numbers.
    const RandomState &State() const { return generator.State(); }
    void SetState(const RandomState &state) { generator.SetState(state); }

    int32_t CreateInt(int32_t minInclusive, int32_t maxExclusive) {
        return generator.NextInt(minInclusive, maxExclusive);
    }
    // At least 0, and less than 1.
    float CreateFloat() { return generator.NextFloat(); }
    bool CreateBool() { return CreateInt(0, 2) == 1; }

    // Returns a random index, with probabilities by weight; 0 if there are no weights.
    size_t RouletteSelect(std::span<const float> weights);

    template <typename List>
    void ShuffleList(List &items) {
        Foundation::ShuffleList(items, generator);
    }

private:
    int32_t seed = 0;
    RandomGenerator generator;
};

// Shared randomizers, one for each type or name.
class RandomizerRegistry {
public:
    // The seed is only used by the first call for each type or name.
    template <typename T>
    static Randomizer &Get(int32_t seed = 0) {
        return Get(Type::Of<T>(), seed);
    }
    static Randomizer &Get(const std::string &id, int32_t seed = 0);

private:
    static Randomizer &Get(const Type &type, int32_t seed);
};

// A chosen seed, or 0 for none.
struct Seed {
    int32_t Value = 0;
};

}
