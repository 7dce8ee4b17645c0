#pragma once

#include "Foundation/Random.h"
#include "Foundation/Types.h"

#include <cstddef>
#include <span>
#include <string>

namespace Norvex {

// The random source of everything that must come out the same when it is played again from its seed: levels, payouts,
// opponents, shuffled words. Each one draws from a state of its own, so features never disturb each other.
class Randomizer {
public:
    explicit Randomizer(int32_t seed = 0) { SetSeed(seed); }

    // From the clock, for whoever has no seed yet.
    static int32_t RandomSeed();

    int32_t Seed() const { return seed; }
    // Starts the sequence of the seed from its beginning.
    void SetSeed(int32_t newSeed) {
        seed = newSeed;
        generator.Seed(newSeed);
    }
    // Whoever takes over the state goes on with the same draws.
    const RandomState &State() const { return generator.State(); }
    void SetState(const RandomState &state) { generator.SetState(state); }

    int32_t CreateInt(int32_t minInclusive, int32_t maxExclusive) {
        return generator.NextInt(minInclusive, maxExclusive);
    }
    // From 0 up to, but without, 1.
    float CreateFloat() { return generator.NextFloat(); }
    bool CreateBool() { return CreateInt(0, 2) == 1; }

    // An index, drawn as often as its weight says. Without any weight it is 0.
    size_t RouletteSelect(std::span<const float> weights);

    template <typename List>
    void ShuffleList(List &items) {
        Foundation::ShuffleList(items, generator);
    }

private:
    int32_t seed = 0;
    RandomGenerator generator;
};

// Randomizers that several places share, one for each type or name that stands for their use.
class RandomizerRegistry {
public:
    // The seed counts only for the first one who asks.
    template <typename T>
    static Randomizer &Get(int32_t seed = 0) {
        return Get(Type::Of<T>(), seed);
    }
    static Randomizer &Get(const std::string &id, int32_t seed = 0);

private:
    static Randomizer &Get(const Type &type, int32_t seed);
};

// A seed that was chosen, or 0 for none.
struct Seed {
    int32_t Value = 0;
};

}
