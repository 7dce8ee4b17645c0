/*
 * Draws blocks at random in proportion to their weights. Entries hold the adjustable weights;
 * Initialize blends in the dynamic ones and turns the entries into ranges, so a changed entry has
 * no effect until the ranges are rebuilt. Draw rolls against the plain weights of the ranges,
 * while their normalized shares serve for thresholds and for the text. The spawner's version can
 * let some draws fail and then asks a fallback factory. Entries and ranges point into the shared
 * settings, which must live as long as they do.
 */
#include "MatchGame/Board/RandomBlockModelFactory.h"

#include "MatchGame/Board/BoardModel.h"

#include "Foundation/Describe.h"
#include "Foundation/Text.h"

#include <cstdio>

namespace MatchGame {

// The body reads settings because given has been moved from. Pointers to its blocks stay valid, as
// the settings are const and held by this object.
RandomBlockModelFactory::RandomBlockModelFactory(std::shared_ptr<const Settings> given) : settings(std::move(given)) {
    for (const BlockWeight &authored : settings->blocks)
        entries.push_back({&authored.block, authored.weight, authored.dynamicWeight, authored.block.enabled});
}

void RandomBlockModelFactory::ResetWeights() {
    for (Entry &entry : entries) {
        if (entry.enabled)
            entry.weight = BlockWeight::DEFAULT_WEIGHT;
    }
    Reinitialize();
}

void RandomBlockModelFactory::Initialize(BoardModel &board, int32_t instanceId, int32_t dynamicRatio) {
    BlockModelFactory::Initialize(board, instanceId, dynamicRatio);
    // Dynamic weights are only used if at least three entries have one.
    int32_t totalDynamicWeight = 0;
    int32_t dynamicEntries = 0;
    for (const Entry &entry : entries) {
        if (entry.enabled) {
            totalDynamicWeight += entry.dynamicWeight;
            dynamicEntries += entry.dynamicWeight > 0;
        }
    }
    const bool isDynamic = totalDynamicWeight > 0 && dynamicEntries >= 3;
    ranges.clear();
    for (const Entry &entry : entries) {
        if (!entry.enabled)
            continue;
        int32_t weight = entry.weight;
        // With a weight of 100, a dynamic weight of 40 and a ratio of 50, this gives 100 - 60 * 50
        // / 100 = 70. A dynamic weight of 0 doesn't count towards the three entries but applies
        // here: at a ratio of 100 the entry then drops out below.
        if (isDynamic && entry.dynamicWeight >= 0)
            weight -= (entry.weight - entry.dynamicWeight) * dynamicRatio / 100;
        if (weight >= 1)
            ranges.push_back({entry.block, weight, 0, true});
    }
    NormalizeWeights();
}

void RandomBlockModelFactory::NormalizeWeights() {
    int64_t sum = 0;
    for (const Range &range : ranges)
        sum += range.weight;
    int32_t total = 0;
    Range *smallest = nullptr;
    for (Range &range : ranges) {
        // Rounds down, and uses 64 bits because weights above 214748 would overflow 32. Three
        // equal weights give 3333 each, 9999 in total; the missing 1 goes to the first of the
        // smallest nonzero shares, which becomes 3334.
        range.normalizedWeight = static_cast<int32_t>(int64_t(range.weight) * 10000 / sum);
        total += range.normalizedWeight;
        if (range.normalizedWeight >= 1 && (!smallest || range.normalizedWeight < smallest->normalizedWeight))
            smallest = &range;
    }
    if (smallest)
        smallest->normalizedWeight += 10000 - total;
}

bool RandomBlockModelFactory::IsEligible(const Range &range, int32_t ignoreWeightThreshold) const {
    // A tiny weight can round to a share of 0, which even a threshold of 0 excludes. Disabled
    // blocks are looked up at each draw, so changes to them count without a new Initialize.
    return range.normalizedWeight > ignoreWeightThreshold && range.enabled &&
           !Board().spawningState.IsBlockDisabled(*range.block);
}

const BlockData *RandomBlockModelFactory::Draw(RandomGenerator &random, int32_t ignoreWeightThreshold,
                                               int32_t maxWeight, bool disableRange) {
    int32_t total = 0;
    for (const Range &range : ranges) {
        if (IsEligible(range, ignoreWeightThreshold))
            total += range.weight;
    }
    // Returns before rolling, so that no random number is used up.
    if (total <= 0)
        return nullptr;
    int32_t roll = random.NextInt(0, std::max(total, maxWeight));
    for (Range &range : ranges) {
        if (!IsEligible(range, ignoreWeightThreshold))
            continue;
        // With weights of 60 and 30 and a maxWeight of 100, a roll of 70 leaves 10 after the first
        // range and -20 after the second, which is drawn. A roll of 95 passes both and gives null.
        roll -= range.weight;
        if (roll >= 0)
            continue;
        if (disableRange)
            range.enabled = false;
        return range.block;
    }
    return nullptr;
}

int32_t RandomBlockModelFactory::GetRandomIndex(RandomGenerator &random, int32_t ignoreWeightThreshold) {
    const BlockData *drawn = Draw(random, ignoreWeightThreshold, 0);
    return drawn ? drawn->FirstVariantIndex() : 0;
}

void RandomBlockModelFactory::GetRandomIndexList(RandomGenerator &random, std::vector<int32_t> &list,
                                                 int32_t ignoreWeightThreshold, bool weighted) {
    list.clear();
    auto add = [&](const BlockData &block) {
        if (!block.variants.empty())
            list.push_back(block.FirstVariantIndex());
    };
    if (!weighted) {
        for (const Range &range : ranges) {
            if (IsEligible(range, ignoreWeightThreshold))
                add(*range.block);
        }
        ShuffleList(list, random);
        return;
    }
    // Draws each range once, until none is left: the last argument, disableRange, takes a drawn range out.
    while (const BlockData *drawn = Draw(random, ignoreWeightThreshold, 0, true))
        add(*drawn);
    // Undoes what the draws above did to the flags; otherwise these ranges would stay out of all
    // later draws.
    for (Range &range : ranges)
        range.enabled = true;
}

void RandomBlockModelFactory::CopyState(const BlockModelFactory &source) {
    BlockModelFactory::CopyState(source);
    // The source must be of this class too. Its settings are taken along because the copied
    // entries and ranges point into them.
    const auto &original = static_cast<const RandomBlockModelFactory &>(source);
    settings = original.settings;
    entries = original.entries;
    ranges = original.ranges;
}

std::string RandomBlockModelFactory::ToString() const {
    std::string text;
    for (const Range &range : ranges) {
        const Ref<BlockDefinition> &kind = range.block->blockDefinition;
        const VariantDefinition *variant = kind ? kind->TryGetVariant(range.block->FirstVariantIndex()) : nullptr;
        // Blocks without such a variant are left out, so the printed shares can add up to less
        // than 100%.
        if (!variant)
            continue;
        char share[16];
        std::snprintf(share, sizeof share, "%.2f%%", range.normalizedWeight / 100.0);
        text += (text.empty() ? "" : " ") + ToUpper(variant->Name().substr(0, 3)) + ": " + share;
    }
    return text;
}

void SetColorWeights(BoardModel &board, const std::optional<std::vector<int32_t>> &weights,
                     const std::optional<std::vector<int32_t>> &dynamicWeights) {
    BlockModelFactory *factory = board.ColorFactory();
    if (!factory || (!weights && !dynamicWeights))
        return;
    auto weightOf = [](const std::optional<std::vector<int32_t>> &given, int32_t color, int32_t old) {
        // Given {50, -1}, colour 0 gets 50, while colour 1 (negative) and colour 2 (beyond the
        // list) keep their old weights.
        const bool isGiven = given && IsInside(color, static_cast<int>(given->size())) && (*given)[color] >= 0;
        return isGiven ? (*given)[color] : old;
    };
    if (auto *colors = dynamic_cast<RandomBlockModelFactory *>(factory)) {
        for (RandomBlockModelFactory::Entry &entry : colors->Entries()) {
            if (!entry.enabled || entry.block->variants.empty())
                continue;
            const int32_t color = entry.block->FirstVariantIndex();
            entry.weight = weightOf(weights, color, entry.weight);
            entry.dynamicWeight = weightOf(dynamicWeights, color, entry.dynamicWeight);
        }
    }
    factory->Reinitialize();
}

const BlockData *SpawnerBlockModelFactory::GetBlockData(RandomGenerator &random) {
    // The constructor stored this class's own Settings in the inherited pointer, which the cast
    // relies on.
    const auto &own = static_cast<const Settings &>(*settings);
    // Must come before Draw: both may use random numbers, and in another order the same seed would give other blocks.
    BlockModelFactory *fallback =
        Board().GetBlockModelFactory(own.fallbackFactoryDefinition.Get(), {FactoryOwner::Kind::Factory, InstanceId()});
    // With weights of 6000 in all and a maxWeight of 10000, four draws in ten go to the fallback.
    if (const BlockData *drawn = Draw(random, 0, own.maxWeight))
        return drawn;
    return fallback ? fallback->GetBlockData(random) : nullptr;
}

void RandomBlockModelFactory::BlockWeight::Describe(TypeDescription<BlockWeight> type) {
    type.Fields<&BlockWeight::block, &BlockWeight::weight, &BlockWeight::dynamicWeight>();
}
void RandomBlockModelFactory::Settings::Describe(TypeDescription<Settings> type) { type.Fields<&Settings::blocks>(); }
DESCRIBED_TYPE(BlockModelFactoryDefinitionOf<RandomBlockModelFactory>, "MatchGame.RandomBlockModelFactoryDefinition")

void SpawnerBlockModelFactory::Settings::Describe(TypeDescription<Settings> type) {
    type.Base<RandomBlockModelFactory::Settings>().Fields<&Settings::fallbackFactoryDefinition, &Settings::maxWeight>();
}
DESCRIBED_TYPE(BlockModelFactoryDefinitionOf<SpawnerBlockModelFactory>, "MatchGame.SpawnerBlockModelFactoryDefinition")

}
