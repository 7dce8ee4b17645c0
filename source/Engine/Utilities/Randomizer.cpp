/*
 * Picks random indexes by weight, and hands out shared randomizers that are created on first
 * request and kept in one map by type and another by name.
 */
#include "Engine/Utilities/Randomizer.h"

#include "Foundation/ProcessState.h"
#include "Foundation/Time.h"

#include <map>
#include <numeric>

namespace Norvex {

static constinit ProcessWide<std::map<const Type *, Randomizer>> typedPool;
static constinit ProcessWide<std::map<std::string, Randomizer>> namedPool;

// Keeps only the low 32 bits of the clock's ticks, so the seed may be negative.
int32_t Randomizer::RandomSeed() { return int32_t(DateTime::Now().Ticks()); }

size_t Randomizer::RouletteSelect(std::span<const float> weights) {
    // For weights 1 and 3 and a random 0.5, the target is 2. The running sum reaches 1, then 4, so
    // index 1 is chosen.
    const float target = std::accumulate(weights.begin(), weights.end(), 0.0f) * CreateFloat();
    float reached = 0;
    for (size_t i = 0; i < weights.size(); ++i) {
        reached += weights[i];
        // The comparison is strict, so that a leading weight of 0 isn't chosen when the target is
        // 0. If the weights are all 0, nothing passes and the result is 0.
        if (reached > target)
            return i;
    }
    return 0;
}

Randomizer &RandomizerRegistry::Get(const Type &type, int32_t seed) {
    // Map elements don't move, so the returned reference stays valid when other types are added.
    return typedPool.Get().try_emplace(&type, seed).first->second;
}

Randomizer &RandomizerRegistry::Get(const std::string &id, int32_t seed) {
    return namedPool.Get().try_emplace(id, seed).first->second;
}

}
