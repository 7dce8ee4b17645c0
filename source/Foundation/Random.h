#pragma once

#include <array>
#include <cstdint>
#include <iterator>
#include <utility>

namespace Foundation {

using RandomState = std::array<uint32_t, 4>;

// Draws random numbers by xorshift128 with the shifts 11, 8 and 19. The same seed gives the same numbers on every
// machine and in every version, since boards, payouts and opponents are replayed from stored seeds. To continue a
// sequence elsewhere, copy the generator or only its state.
class RandomGenerator {
public:
    constexpr explicit RandomGenerator(int32_t seed = 0) { Seed(seed); }

    // Starts the sequence of this seed from its beginning.
    constexpr void Seed(int32_t seed) {
        state[0] = static_cast<uint32_t>(seed);
        for (int i = 1; i < 4; i++)
            state[i] = state[i - 1] * 1812433253u + 1;
    }

    constexpr const RandomState &State() const { return state; }
    constexpr void SetState(const RandomState &value) { state = value; }

    constexpr uint32_t NextWord() {
        const uint32_t mixed = state[0] ^ (state[0] << 11);
        const uint32_t last = state[3];
        state = {state[1], state[2], last, last ^ (last >> 19) ^ mixed ^ (mixed >> 8)};
        return state[3];
    }
    // From min up to, but without, max. An empty or reversed range gives min and draws nothing.
    constexpr int32_t NextInt(int32_t min, int32_t max) {
        if (max <= min)
            return min;
        const uint32_t width = static_cast<uint32_t>(max) - static_cast<uint32_t>(min);
        return static_cast<int32_t>(static_cast<uint32_t>(min) + NextWord() % width);
    }
    // From 0 up to, but without, 1.
    constexpr float NextFloat() { return static_cast<float>(NextWord() & 0x7FFFFF) / 8388608.0f; }
    constexpr float NextFloat(float min, float max) { return min + (max - min) * NextFloat(); }

private:
    RandomState state;
};

// Swaps each item, from the last to the second, with one drawn from the items up to and including itself. So there is
// one draw less than items.
template <typename List>
constexpr void ShuffleList(List &items, RandomGenerator &random) {
    for (int32_t i = static_cast<int32_t>(std::size(items)) - 1; i > 0; i--)
        std::swap(items[i], items[random.NextInt(0, i + 1)]);
}

// The generator that everything without a seed of its own draws from, on the main thread only. It starts from an
// unpredictable seed, unless a test sets one.
RandomGenerator &SharedRandom();

}

using namespace Foundation;
